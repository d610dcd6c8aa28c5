#include "tutorial/dormant/tutorial_finger_state_view.h"

#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/hand.h"
#include "table/view2d/card_2d.h"
#include "ui/house/pieces.h"
#include "ui/house/sample.h"

namespace {

constexpr float fadeDuration = 0.15f;
constexpr int kOrder = 12;  // over the raised hand and the round's screens
constexpr Vec2 offsetFromCards{-60, 90}, offsetFromPassButton{220, -10};
constexpr const char* kTemplate = "Views/TutorialFingerStateView";

const Template finger(kTemplate, TutorialFingerStateView::Build);
const house::Sample fingerSample(kTemplate, [](SceneObject&) {
    Templates::Instantiate<TutorialFingerStateView>(kTemplate)->PointAtScreenPosition({}, {});
});

}  // namespace

void TutorialFingerStateView::Build(SceneObject& root) {
    auto& view = root.Add<TutorialFingerStateView>();
    view.canvases = {house::MakeScreen(root, kOrder)};
    view.rectTransform = house::AddBox(root, "Finger", {});
    view.icon = house::AddPicture(*view.rectTransform, "finger", {{135, 165}, {35, -62}});
    view.SetAlpha(0);
}

void TutorialFingerStateView::Initialize() {
    using Self = TutorialFingerStateView;
    UIView::Initialize();
    Observe(HeartsGameEvents::OnTutorialMessage, &Self::OnTutorialMessage);
    Observe(HeartsGameEvents::OnCardsPassed, &Self::OnCardsPassed);
    Observe(HeartsGameEvents::OnPassStateCheck, &Self::OnPassStateCheck);
    Observe(HeartsGameEvents::OnPlayStart, &Self::OnPlayStart);
    Observe(HeartsGameEvents::OnGameInitialized, &Self::OnGameInitialized);
    Observe(UIEvents::OnSetTutorialFingerVisible, &Self::OnSetTutorialFingerVisible);
    Observe(UIEvents::OnSetTutorialFingerPosition, &Self::OnSetTutorialFingerPosition);
}

void TutorialFingerStateView::SetSortOrder(int sortOrder) { UIView::SetSortOrder(std::max(sortOrder, kOrder)); }

float TutorialFingerStateView::Alpha() const { return icon->color.a; }

void TutorialFingerStateView::SetAlpha(float alpha) {
    icon->SetAlpha(alpha);
    icon->SetEnabled(alpha > 0);
}

void TutorialFingerStateView::OnFrame() {
    SetAlpha(visible ? Clamp01(Alpha() + Clock::DeltaTime() / fadeDuration) : 0);
}

void TutorialFingerStateView::SetFingerIsVisible(bool isVisible) {
    constexpr auto group = eUIViewGroup::TutorialFinger;
    if (std::exchange(visible, isVisible) == isVisible) return;
    Post(isVisible ? UIEvents::OnUIViewGroupPushRequest : UIEvents::OnUIViewGroupRemoveRequest, {View, group, group});
}

void TutorialFingerStateView::PointAtCard(Ref<Card> card) {
    targetCard = card;
    PointAtWorldPosition((card->card2D ? card->card2D->Object() : card->Object()).WorldPosition(), offsetFromCards);
}

// Its canvas is as high as the world, and has the same middle.
void TutorialFingerStateView::PointAtWorldPosition(Vec3 world, Vec2 offset) {
    PointAtScreenPosition(world.XY(), offset);
}

void TutorialFingerStateView::PointAtScreenPosition(Vec2 position, Vec2 offset) {
    SetFingerIsVisible(true);
    rectTransform->SetAnchoredPosition(position + offset);
}

void TutorialFingerStateView::OnGameInitialized(Sender, const HeartsGameInitializedEventArgs&) {
    HumanHand().onCardsSelected.Add(this, &TutorialFingerStateView::OnCardsSelected);
    HumanHand().onCardDragStarted.Add(this, &TutorialFingerStateView::OnCardDragStarted);
    HumanHand().onCardDragCancelled.Add(this, &TutorialFingerStateView::OnCardDragCanceled);
}

void TutorialFingerStateView::OnTutorialMessage(Sender, const TutorialMessageEventArgs& args) {
    pendingMessage = args.TutorialMessageData;
}

void TutorialFingerStateView::OnSetTutorialFingerVisible(Sender, const SetTutorialFingerVisibleEventArgs& args) {
    SetFingerIsVisible(args.IsVisible);
}

void TutorialFingerStateView::OnSetTutorialFingerPosition(Sender, const SetTutorialFingerPositionEventArgs& args) {
    PointAtScreenPosition(args.Position, args.Offset);
}

void TutorialFingerStateView::OnPlayStart(Sender, const EventArgs&) {
    HeartsGame& game = Game();
    const int seat = game.CurrentPlayerIndex();
    if (!pendingMessage.showTutorialFinger || !game.GetPlayerInfoByID(seat).IsHuman()) return;
    if (const Ref<Card> forced = game.Rules().GetForcedCardToPlay(HumanHand().Cards(), seat)) PointAtCard(forced);
}

void TutorialFingerStateView::OnPassStateCheck(Sender, const PassStateEventArgs& args) {
    if (args.ShouldShowPassUI)
        passTutorialCards = Game().Rules().GetForcedCardsToPass(HumanHand().Cards(), HeartsGame::HumanPlayerIndex);
}

void TutorialFingerStateView::OnCardsPassed(Sender, const CardsPassedEventArgs&) {
    if (!std::exchange(passTutorialCards, {}).empty()) SetFingerIsVisible(false);
}

void TutorialFingerStateView::OnCardsSelected(const CardList& cards) {
    if (targetCard && !cards.empty() && cards.front() == targetCard) {
        targetCard = nullptr;
        SetFingerIsVisible(false);
    }
    if (passTutorialCards.empty()) return;
    if (cards.size() != passTutorialCards.size()) return SetFingerIsVisible(false);
    PointAtWorldPosition((*PassButtonRectTransform)->WorldPosition(), offsetFromPassButton);
}

void TutorialFingerStateView::OnCardDragStarted(Ref<Card>) {
    if (targetCard) SetFingerIsVisible(false);
}

void TutorialFingerStateView::OnCardDragCanceled(Ref<Card>) {
    if (targetCard) SetFingerIsVisible(true);
}
