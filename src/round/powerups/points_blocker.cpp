#include "round/powerups/points_blocker.h"

#include "engine/motion/particles.h"
#include "game/model/save_manager.h"
#include "round/powerups/powerup_store_manager.h"
#include "table/table_cameras.h"
#include "ui/house/house.h"

using namespace house;

void PointsBlockerPowerup::Execute() { SaveManager::Current().AddPlayerScoreOnGame(playerId, -points); }

PointsBlockerPowerUpView& PointsBlockerPowerUpView::Build(SceneObject& root, SceneObject& cardHolder) {
    root.SetActive(false);
    auto& view = root.Add<PointsBlockerPowerUpView>();
    view._canvasGroup = root.Add<CanvasGroup>();

    SceneObject& card = AddBox(cardHolder, "PointBlockerCard", {{160, 223}});
    card.SetAngle(-8);
    AddPicture(card, "glow", {{380, 420}}, color::Gold.WithAlpha(0.45f));
    AddPicture(card, "powerup_points_blocker", Box::Fill()).takesTouches = true;
    view._pickUpButton = MakeTappable(card);
    view._pickUpButton->onClick.Add(&view, &PointsBlockerPowerUpView::OnPickUpClicked);
    view.pickUpButtonParticles = AddCardSparkles(card);
    view.SetSmallCard(card, anchor::TopRight);
    view.BuildPickedUpCard(AddBox(root, "Flight", {}).Add<PowerUpCardAnimation>());
    return view;
}

void PointsBlockerPowerUpView::OnActivated() {
    PowerUpCardView::OnActivated();
    IsActivePointBlockerButton = true;
}

void PointsBlockerPowerUpView::SetPointsToBlockText(int roundPoints) {
    _useButton->SetText(Format(kBlockFormat, roundPoints));
}

void PointsBlockerPowerUpView::AccentToButton() { pickUpButtonParticles->Play(); }

void PointsBlockerPowerUpView::OnPickUpClicked() {
    if (Balance() > 0) return PickUp();
    if (!_locked) PowerupStoreManager::Current().ShowQuickStore(PowerupType::PointBlocker, TableCameras::RoundOver());
}

void PointsBlockerPowerUpView::HideAsActivated(float duration) {
    _locked = true;
    Tween::Fade(_canvasGroup, 0, duration).OnComplete([this] {
        Object().SetActive(false);
        _canvasGroup->alpha = 1;
    });
}

PointsBlockerActivateAnimation& PointsBlockerActivateAnimation::AddTo(SceneObject& parent,
                                                                      const std::array<Vec2, 4>& targets) {
    constexpr float kShown = 0.3f, kLanded = 0.75f;
    SceneObject& root = AddBox(parent, "BlockerLaunch");
    auto& launch = root.Add<PointsBlockerActivateAnimation>();
    launch.Expose("OnStartedUpdating", &PointsBlockerActivateAnimation::OnStartedUpdating);
    SceneObject& shield = AddPicture(root, "powerup_points_blocker_icon", {{360, 360}}).Object();

    auto& animator = root.Add<Animator>();
    animator.AddState("Idle", Clip().Alpha(shield, Curve::Constant(0)));
    int place = 0;
    for (const Vec2 target : targets) {
        const std::string state = Format("Launch{0}", ++place);
        const Clip flight = Clip()
                                .Alpha(shield, {{0, 0}, {0.12f, 1}})
                                .Scale(shield, {{0, 0.7f}, {kShown, 1, Ease::OutBack}, {kLanded, 0.5f, Ease::InQuad}})
                                .X(shield, {{kShown, 0}, {kLanded, target.x, Ease::InOutQuad}})
                                .Y(shield, {{kShown, 110}, {kLanded, target.y, Ease::InBack}})
                                .Event(kLanded, "OnStartedUpdating")
                                .Lasting(kLanded + 0.1f);  // until the row's own shield shows
        animator.AddState(state, flight).Then("Idle");
        animator.Go("Idle", state).On("Launch").If("Place", static_cast<float>(place));
    }
    shield.GetOrAdd<CanvasGroup>().alpha = 0;
    return launch;
}

void PointsBlockerActivateAnimation::PlayAnimation(int place) {
    Animator& animator = *Object().Get<Animator>();
    animator.SetInteger("Place", place);
    animator.SetTrigger("Launch");
}
