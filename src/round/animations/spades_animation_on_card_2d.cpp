#include "round/animations/spades_animation_on_card_2d.h"

#include "engine/motion/tween.h"
#include "foundation/core/constants.h"
#include "round/animations/animation_manager.h"
#include "round/screens/game_score_state_view.h"
#include "round/screens/player_stats_view.h"
#include "table/hearts_game_events.h"
#include "ui/house/house.h"

using Bus = Hearts::NotificationManager;

namespace {

constexpr float kSpadeLeadIn = 0.5f, kLinger = 2;
constexpr float timeToBig = 0.35f, timeToHide = 0.45f, factor = 0.9f;
constexpr float listTimewait[] = {0, 0.08f, 0.16f, 0.24f};
constexpr Vec2 kPlacesOnCard[] = {{0.1f, 0.5f}, {0.9f, 0.5f}, {0.5f, 0.9f}, {0.5f, 0.1f}};

constexpr float kIconDelay = 0.8f;
constexpr float startScale = 2.6f, smallScale = 0.85f, finalScale = 1;
constexpr float timeOneSpadeUI = 0.22f, timeTwoSpadeUI = 0.14f, timeColor = 0.15f;
constexpr Ease easeSpadeUI = Ease::InQuad;

const house::Sample spadeSample(
    "table/queen_of_spades",
    [](SceneObject& canvas) {
        SceneObject& card = house::AddPicture(canvas, "card_face", {{174, 244}, {0, -50}}).Object();
        house::AddPicture(card, "card_spades_queen", house::Box::Fill());
        auto& animation = SpadesAnimationOnCard2D::Create(canvas);
        animation.testCard = card;
        animation.Test();
    },
    0.9f);

}  // namespace

SpadesAnimationOnCard2D& SpadesAnimationOnCard2D::Create(SceneObject& canvas) {
    SceneObject& root = house::AddBox(canvas, "SpadesOnCard", {});
    root.SetActive(false);
    auto& animation = root.Add<SpadesAnimationOnCard2D>();
    for (const Vec2 place : kPlacesOnCard)
        animation.listSpades.emplace_back(house::AddPicture(root, "spade_big", {{92, 92}, {}, place}));
    return animation;
}

void SpadesAnimationOnCard2D::Initialize() {
    using Self = SpadesAnimationOnCard2D;
    Bus::AddObserverToEvent(HeartsGameEvents::BrokenSpadeQueenEvent, this, &Self::OnBrokenSpadeQueenEvent);
    Bus::AddObserverToEvent(HeartsGameEvents::SpadeQueenTakeEvent, this, &Self::OnSpadeQueenTake);
}

void SpadesAnimationOnCard2D::Uninitialize() {
    using Self = SpadesAnimationOnCard2D;
    Bus::RemoveObserverFromEvent(HeartsGameEvents::BrokenSpadeQueenEvent, this, &Self::OnBrokenSpadeQueenEvent);
    Bus::RemoveObserverFromEvent(HeartsGameEvents::SpadeQueenTakeEvent, this, &Self::OnSpadeQueenTake);
}

// It lies over the card, not below it in the tree, where the trick's other cards would cover the spades.
void SpadesAnimationOnCard2D::OnLateFrame() {
    if (!_card) return;
    const Vec3 scale = _card->WorldScale();
    Object().SetSize(_card->Size() * Vec2(scale.x, scale.y) / Object().WorldScale().y);
    Object().SetWorldPosition(_card->ToWorld(_card->LocalRect().Centre()));
    Object().SetWorldRotation(_card->WorldRotation());
}

void SpadesAnimationOnCard2D::ShowAnimation(SceneObject& card) {
    isRun = true;
    _card = card;
    Object().SetActive(true);

    Tween::KillAll(this);
    const TweenSequence timeline = Tween::Sequence(this);
    float start = 0;
    for (std::size_t i = 0; i < listSpades.size(); ++i) {
        Image& spade = *listSpades[i];
        spade.color = Color();
        spade.Object().SetScale(0);
        start = kSpadeLeadIn + listTimewait[i];
        timeline.Insert(start, Tween::Scale(spade.Object(), 1, timeToBig).With(Ease::OutBack))
            .Insert(start + timeToBig * factor, Tween::Tint(spade, Constants::colorWhiteAlfa, timeToHide));
    }
    timeline.CallAt(start + timeToBig * factor, [this] { isRun = false; }).CallAt(start + kLinger, [this] {
        Object().SetActive(false);
    });
}

void SpadesAnimationOnCard2D::Test() {
    if (testCard) ShowAnimation(*testCard);
}

void SpadesAnimationOnCard2D::AnimationSpadeOnUI(Image& icon, bool hardFast) {
    SceneObject& object = icon.Object();
    Tween::KillAll(&icon);
    object.SetScale(hardFast ? finalScale : startScale);
    icon.color = hardFast ? Color() : Constants::colorWhiteAlfa;
    object.SetActive(true);
    if (hardFast) return;
    Tween::Sequence(&icon)
        .Append(Tween::Scale(object, smallScale, timeOneSpadeUI).With(easeSpadeUI))
        .Join(Tween::Tint(icon, Color(), timeColor).With(easeSpadeUI))
        .Append(Tween::Scale(object, finalScale, timeTwoSpadeUI));
}

void SpadesAnimationOnCard2D::OnBrokenSpadeQueenEvent(Sender, const SpadeQueenBrokenEventArgs& args) {
    AnimationManager::Instance()->ShowSpadesAnimationOnCard2D(args.cardId);
}

void SpadesAnimationOnCard2D::OnSpadeQueenTake(Sender, const SpadeQueenEventArgs& args) {
    if (!gameScoreStateView) return;
    const Ref<Image> icon = gameScoreStateView->GetPlayerStatsView(args.TrickWinner).GetSpadeOnUI();
    Timers::After(icon.Get(), kIconDelay, [icon] { AnimationSpadeOnUI(*icon, false); });
}
