#include "round/powerups/power_up_card.h"

#include "backend/play_fab_manager.h"
#include "engine/motion/particles.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "round/powerups/unlock_powerup_view.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"
#include "ui/widgets/probe_network.h"

using namespace house;

namespace {

constexpr Vec2 kBigCard{460, 640};
constexpr Vec2 kThroughShowPoint{420, 60}, kThroughHidePoint{300, -160};

IPowerupManager& Powerups() { return *ProviderManager::GetManager<IPowerupManager>(); }

TrailData AddTrail(SceneObject& card) {
    auto& trail = AddBox(card, "Trail", {}).Add<Trail>();
    trail.additive = true;
    trail.startColor = color::LilacLight.WithAlpha(0.7f);
    trail.endColor = color::Lilac.WithAlpha(0);
    const TrailCurves dying{{{0, 150}, {0.7f, 150}, {1, 0}}, Curve::Constant(0)};
    return {.trail = trail, .show = dying, .hide = dying, .reDeal = {{{0, 0}, {1, 170}}, Curve::Constant(0)}};
}

}  // namespace

Label& AddCountBadge(SceneObject& parent, const Box& box) {
    return AddText(AddPicture(parent, "badge_level", box).Object(), "",
                   type::Number(box.size.y * 0.48f).Colored(color::OnGold), Box::Fill(box.size * 0.16f));
}

ParticleSystem& AddCardSparkles(SceneObject& card) {
    auto& sparkles = AddBox(card, "Sparkles").Add<ParticleSystem>();
    sparkles.sprites = {"sparkle"};
    sparkles.colors = {color::GoldLight, color::Paper};
    sparkles.burst = 14;
    sparkles.speed = {80, 240};
    sparkles.drag = 2;
    return sparkles;
}

void UsePowerUpIfOnline(std::shared_ptr<IPowerUp> powerUp, Ref<Camera> camera, IPowerupManager::UsageCallback answer) {
    const auto use = [=](bool online) {
        if (!online) {
            InfoDialog::ShowFeatureOffline("ReDealPowerUpView", "", {}, camera);
            return answer(PowerUpUsageInfo::AsError(powerUp, "offline"));
        }
        // Nobody leaves the table between the payment and the effect.
        Powerups().UsePowerUp(powerUp, [answer, overlay = ActivityOverlay::Show(camera)](const PowerUpUsageInfo& info) {
            if (overlay) overlay->Dismiss();
            answer(info);
        });
    };
    Powerups().IsAvailable() ? ProbeNetwork(use, camera) : use(false);
}

void PowerUpCardView::OnCreated() {
    NotificationManager::AddObserver(PlayFabManager::InventoryUpdatedNotification, this,
                                     [this](const Notification&) { ShowBalance(Balance()); });
    ShowBalance(Balance());
    UnlockPowerupView::FetchName(_type, *_nameText);
}

void PowerUpCardView::OnActivated() {
    _locked = false;
    _fader->Object().SetActive(false);
    cardAnimation->Object().SetActive(false);
    _smallCard->SetActive(true);
}

void PowerUpCardView::ShowSample(bool pickedUp) {
    Object().SetActive(true);
    ShowBalance(3);
    if (pickedUp) PickUp();
}

int PowerUpCardView::Balance() const {
    const auto powerups = ProviderManager::GetManager<IPowerupManager>();
    return powerups ? powerups->GetBalance(_type) : 0;
}

void PowerUpCardView::ShowBalance(int balance) {
    for (const Ref<Label>& text : _countTexts) text->SetText(balance < 1 ? "+" : ToText(balance));
}

void PowerUpCardView::PickUp() {
    if (std::exchange(_locked, true)) return;
    AudioManager::Play(eAudioTypes::SFX_powerups_points_blocker_01_start_sparkle);
    _smallCard->SetActive(false);
    _fader->alpha = 0;
    _fader->Object().SetActive(true);
    Tween::Fade(_fader, 1, timeToPickUpSec);
    cardAnimation->smallSize = _smallCard->Size() * (_smallCard->WorldScale().y / Object().WorldScale().y);
    cardAnimation->Show(PlaceOf(*_smallCard), kThroughShowPoint, showPoint, _smallCard->Angle(), 0, timeToPickUpSec,
                        [this] { _locked = false; });
}

void PowerUpCardView::PutBack() {
    if (std::exchange(_locked, true)) return;
    Tween::Fade(_fader, 0, timeToHideSec);
    cardAnimation->Hide(kThroughHidePoint, PlaceOf(*_smallCard), _smallCard->Angle(), timeToHideSec,
                        _additionalItemsHideTime, timeToCloseCardAfterHide, [this] {
                            _smallCard->SetActive(true);
                            _fader->Object().SetActive(false);
                            _locked = false;
                        });
}

void PowerUpCardView::SetSmallCard(SceneObject& card, Vec2 badgePlace) {
    _smallCard = card;
    Label& count = AddCountBadge(card, {{76, 76}, {0, -6}, badgePlace});
    _countTexts.emplace_back(count);
    card.Add<PowerUpCardAdditionalElementsController>().additionalElements = {count.Object().Parent()->Get<Image>(),
                                                                              count};
}

void PowerUpCardView::BuildPickedUpCard(PowerUpCardAnimation& flight) {
    Image& shade = AddFade(Object());
    shade.color = color::Ink.WithAlpha(0.85f);
    _fader = shade.Object().Add<CanvasGroup>();
    shade.Object().Add<Button>().onClick.Add(this, &PowerUpCardView::PutBack);
    Modal::Of(shade.Object()).TakeBackKey([this] { PutBack(); });

    const UnlockPowerUpViewData look = UnlockPowerUpViewDataContainer::Get(_type).value();
    cardAnimation = flight;
    flight.Object().SetAsLastSibling();
    flight.bigSize = kBigCard;
    flight.trailsData = {AddTrail(flight.Object())};
    flight.face = AddBox(flight.Object(), "Face", {kBigCard});
    SceneObject& behind = AddBox(*flight.face, "Behind");
    Tween::Spin(AddPicture(behind, "rays", {{1100, 1100}}, color::Gold).Object(), -360, 10)
        .With(Ease::Linear)
        .Forever();
    flight.image = AddPicture(*flight.face, look.icon, Box::Fill());
    flight.image->takesTouches = true;
    SceneObject& extras = AddBox(*flight.face, "Extras");
    flight.enableOnShow = {behind.Add<CanvasGroup>(), extras.Add<CanvasGroup>()};

    _nameText = AddText(extras, look.popupName, type::Title(58).Colored(color::Gold), {{338, 76}, {0, -220}});
    _countTexts.emplace_back(AddCountBadge(extras, {{112, 112}, {6, -14}, anchor::TopLeft}));
    AddSymbolButton(extras, ButtonKind::Paper, "close", {{88, 88}, {-4, -4}, anchor::TopRight})
        .onClick.Add(this, &PowerUpCardView::PutBack);
    AddText(AddNightPanel(extras, {{640, 128}, {0, -406}}).Object(), look.popupDescription,
            type::Body(38).Colored(color::OnNight), Box::Fill({70, 12}));
    _useButton = AddButton(extras, ButtonKind::Go, "USE", {{560, kButton}, {0, -557}}).Silent();
    _useButton->onClick.Add(this, [this] {
        if (!_locked) OnUseClicked();
    });
}
