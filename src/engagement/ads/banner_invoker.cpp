#include "engagement/ads/banner_invoker.h"

#include "engagement/ads/ad_manager.h"
#include "foundation/core/local_user_settings.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "table/game_instance_manager.h"

void BannerInvoker::OnCreated() {
    if (!bannerMoveObjectTransform) bannerMoveObjectTransform = Object();
    NotificationManager::AddObserver(AdManager::BannerShownNotification, this,
                                     [this](const Notification&) { CheckBannerEligibility(); });
}

void BannerInvoker::OnDestroyed() {
    if (!AdManager::CheckBannersActivated()) return;
    Log::Info("[BannerInvoker] Banner Ads: Finishing...");
    RevertToOriginalUI();
}

void BannerInvoker::CheckBannerEligibility() {
    if (AppController::State() != AppController::ApplicationState::GameInProgress) return;
    if (const auto table = GameInstanceManager::Instance(); !table || !table->CurrentGame()) {
        StartRoutine(CheckAgainLater());
        return;
    }
    const LogChannel& log = AdLogCommand::Instance();
    const bool isActive = AdManager::BannersIsAvailable() && AdManager::CheckBannersActivated();
    log.AddLog(isActive ? "[BannerInvoker] Banner Ads: Enabled!" : "[BannerInvoker] Banner Ads: Disabled");
    if (_positionIsChanged) return log.AddLog("[BannerInvoker] Banner Ads PositionIsChanged :");
    if (isActive || LocalUserSettings::forceDisplayBanners()) AdaptUIForBanner();
}

Routine BannerInvoker::CheckAgainLater() {
    co_await Seconds{1};
    CheckBannerEligibility();
}

float BannerInvoker::GetSpacingValue() const {
    if (useCustomSpacing) return bannerSpacingForObject;
    const float down = -AdManager::GetBannerHeight();
    if (useScaler && CheckForPhone()) return down * positionScalerPhone;
    return useScaler && CheckForIpad() ? down * positionScalerTab : down;
}

void BannerInvoker::AdaptUIForBanner() {
    if (!bannerMoveObjectTransform || !isCanvasObject) return;
    SceneObject& piece = *bannerMoveObjectTransform;
    originalObjectPosition = piece.LocalPosition();
    piece.SetAnchoredPosition(piece.AnchoredPosition() + Vec2(0, GetSpacingValue()));
    piece.SetLocalScale(piece.LocalScale() * bannerScaleForObject);
    _positionIsChanged = true;
}

void BannerInvoker::RevertToOriginalUI() {
    if (std::exchange(_positionIsChanged, false) && bannerMoveObjectTransform)
        bannerMoveObjectTransform->SetLocalPosition(originalObjectPosition);
}

SceneObject& AddPlaceUnderBanner(SceneObject& parent) {
    SceneObject& place = parent.AddChild("UnderBanner").Place({}, {}, anchor::Top);
    place.Add<BannerInvoker>(-AdManager::GetBannerHeight() - 4, 0.9f);
    return place;
}
