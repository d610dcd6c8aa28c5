#include "round/screens/round_start_state_view.h"

#include "engagement/ads/ad_manager.h"
#include "foundation/audio/audio_manager.h"
#include "game/engine/hearts_game.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/so_controller.h"
#include "tutorial/first_game_funel_tracker.h"
#include "ui/house/house.h"

namespace {

constexpr const char* kRoundFormat = "Round {0}";
constexpr int kAnnouncementDepth = 11;
constexpr float kShownSeconds = 1.2f;

bool IsAutoGame() {
    return GameInstanceManager::Instance()->LastRequestedGame()->HeartsDataModel().GameType() == GameType::Auto;
}

const Template roundStart("Views/RoundStartStateView", RoundStartStateView::Build);
const house::Sample roundStartSample("Views/RoundStartStateView", [](SceneObject&) {
    Templates::Instantiate<RoundStartStateView>("Views/RoundStartStateView")->SetActiveModalRound(true);
});

}  // namespace

void RoundStartStateView::Initialize() {
    UIView::Initialize();
    Observe(HeartsGameEvents::OnRoundStartCheck, &RoundStartStateView::OnRoundStart);
}

void RoundStartStateView::OnRoundStart(Sender, const RoundStartUICheckEventArgs& args) {
    if (args.RoundNumber != 1) return StartRound(args);
    const auto afterAd = [this, args](bool displayed) {
        if (displayed) AdManager::PrepareInterstitial(false);
        StartRound(args);
    };
    AdManager::ShowInterstitialAd(Bind(this, afterAd), InterstitialPlacements::PreRoll, false);
}

void RoundStartStateView::StartRound(const RoundStartUICheckEventArgs& args) {
    SetActiveModalRound(true);
    OnAnimationPlayTextAudio();
    if (!args.ShouldShowRoundStartUI || IsAutoGame()) return RemoveGroup(eUIViewGroup::RoundStart);
    FirstGameFunelTracker::AddNumberRound();
    roundText->SetText(Format(kRoundFormat, args.RoundNumber));
    PushGroup(eUIViewGroup::RoundStart);
}

void RoundStartStateView::SetActiveModalRound(bool isActive) {
    const StyleCards2D& style = SOController::inst().styleCards2D;
    moveModalRoundTween.Kill();
    moveModalRoundTween =
        isActive ? Tween::MoveLocal(modalRound, {}, style.GetTimeMoveModalUp()).With(Ease::OutBack)
                 : Tween::MoveLocal(modalRound, startHidePos, style.GetTimeMoveModalDown()).With(Ease::InBack);
}

void RoundStartStateView::OnAnimationPlayTextAudio() { AudioManager::Play(roundTextAudio); }

void RoundStartStateView::OnMoveInExit() {
    backFadeImg = GameHeartsManager::Instance()->hardBlackScreen;
    SetFadeBackImage(false, false);
    SetActiveModalRound(false);
    UIView::OnMoveInExit();
    RemoveGroup(eUIViewGroup::RoundStart);
    if (!IsAutoGame()) Post(HeartsGameEvents::OnRoundStartContinue);
}

void RoundStartStateView::OnMoveOutExit() {
    UIView::OnMoveOutExit();
    if (!GameInstanceManager::IsActiveGameFirstGame()) PushGroup(eUIViewGroup::Passing);
}

void RoundStartStateView::Build(SceneObject& root) {
    using namespace house;
    auto& view = root.Add<RoundStartStateView>();
    view.canvases = {MakeScreen(root)};
    view.DrawAtDepth(kAnnouncementDepth);

    // It comes to rest on the moon, and waits above the screen.
    SceneObject& banner = AddBox(AddBox(root, "Place", {{}, {0, 50}}), "Banner", {{}, {0, 660}});
    SceneObject& heart = AddPicture(banner, "splash_heart", {{216, 240}, {0, 168}}).Object();
    view.modalRound = banner;
    view.roundText = AddRibbon(banner, Format(kRoundFormat, 1), {{820, 176}});

    const Curve beat{{0.3f, 1}, {0.45f, 1.14f, Ease::OutQuad}, {0.75f, 1, Ease::InOutSine}};
    view.AnimateWith(Clip().Scale(heart, beat).Lasting(kShownSeconds),
                     Clip().Lasting(SOController::inst().styleCards2D.GetTimeMoveModalDown()));
}
