/*
 * Builds and drives a card's picture on the canvas. Setup ties it to its Card, and
 * SetCardContainer2D hangs it under a holder. Move then asks that holder for slot and scale, and
 * either places the picture at once through Arrive or has Fly tween it there. Taps and drops are
 * passed on to the Card as OnDown and OnUp. The static flags are shared by all cards, so that a
 * drag or a return to the hand holds back input on the others too.
 */
#include "table/view2d/card_2d.h"
#include "round/powerups/re_deal.h"

#include "engine/motion/idle.h"
#include "engine/ui/image.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/constants.h"
#include "foundation/util/ui_tween_helpers.h"
#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "round/animations/animation_manager.h"
#include "table/cards/local_hand.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/so_controller.h"
#include "ui/house/card_picture.h"
#include "ui/house/pieces.h"

namespace {

constexpr float kResumedMoveTime = 0.1f;
constexpr float kOnePosMoveTime = 1, kOnePosStay = 0.8f;
constexpr float kMoveBackTime = 0.5f, kRecoveryTime = 0.5f;

const StyleCards2D& Style() { return SOController::inst().styleCards2D; }

// False when no game is running.
bool GameIsIn(bool (HeartsGame::*state)() const) {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    return game && (game->*state)();
}

Shading Ink(std::string_view suitName, GradientType type) {
    const ColorGradientInfo* colors = Style().GetColorGradient(suitName, type);
    return colors ? Shading::Across(colors->clr1, colors->clr2) : Shading();
}

StateCard SideShownIn(const CardContainer2D& holder) {
    return holder.IsOpenCardContainer() ? StateCard::open : StateCard::close;
}

// Does nothing for a card whose container isn't a Hand.
void TellHand(const Ref<Card>& card, Event<Ref<Card>> Hand::*event) {
    if (const Ref<Hand> hand = card->CurrentContainer().As<Hand>()) ((*hand).*event).Invoke(card);
}

}  // namespace

// Halo, highlight, picture and glow hang under Body, whose width the flip squeezes. The root's
// scale is left to the holder, and the help arrow, being outside Body, isn't squeezed.
void BuildCard2D(SceneObject& root) {
    using house::Box;
    auto& card = root.Place(house::CardPicture::SizeFor(Card2D::kHeight)).Add<Card2D>();
    card._visibility = root.Add<CanvasGroup>();
    card._body = house::AddBox(root, "Body");
    house::AddBox(*card._body, "Halo").Add<Image>("card_mask").Object().SetActive(false);  // its Card drives it
    // The gap keeps the frame apart from a face of the same cream.
    SceneObject& highlight = house::AddBox(*card._body, "Highlight", Box::Fill({-15, -15}));
    card.imgTutorialSelected = highlight.Add<Image>("card_mask", house::color::PaperTop);
    house::AddBox(highlight, "Gap", Box::Fill({8, 8})).Add<Image>("card_mask", house::color::Night);
    card._picture = house::AddBox(*card._body, "Picture").Add<house::CardPicture>();
    card._picture->faceUp = false;

    SceneObject& glow = house::AddBox(*card._body, "Glow");
    glow.Add<Image>("card_mask", house::color::Lilac.WithAlpha(0.6f)).additive = true;
    card.reDealGlowing = glow.Add<CanvasGroup>();

    // Over the strip that shows of a card in a fan.
    SceneObject& above = house::AddBox(root, "Above", {{}, {50, 120}, anchor::TopLeft});
    card.rtHelpArrow = house::AddPicture(above, "help_arrow", {{105, 120}, {}}).Object();
}

const Template card2DTemplate(Card2D::kTemplate, BuildCard2D);

// Also resets the input flags that the cards share, so each new card clears them for the others.
void Card2D::OnCreated() {
    rtHelpArrow->SetActive(false);
    reDealGlowing->alpha = 0;
    SetActiveTutorialSelected(false);
    *staticIsOnBeginDrag = *staticIsClicked = *moveBack = false;
}

void Card2D::OnFirstFrame() {
    if (hardSetupTypeCard) {
        SetupView(hardSuitName, hardRankName, hardRankID);
        _picture->faceUp = true;
    }
    if (hardDarkned) SetDarkened(true);
}

void Card2D::OnFrame() {
    if (Input::WasPressed(Key::R) && AppController::IsDebug()) WaitWhenPressStopped();
}

void Card2D::OnPauseChanged(bool paused) {
    // The end of a drag may get lost during a pause, so a card still held afterwards is let go.
    if (!paused) WaitWhenPressStopped();
}

void Card2D::Setup(const CardData& data, Card& card) {
    cardData = &data;
    currentCard3D = card;
    Object().SetName("Card2D " + data.ID());
    // The card waits in the default container until a holder takes it; without a table it stays
    // where it was made.
    if (const auto root = GameHeartsManager::Instance(); root && root->defaultCardContainer2D) {
        Object().SetParent(root->defaultCardContainer2D->Object());
        Object().SetScale(root->defaultCardContainer2D->GetScaleCard2D());
        Object().SetLocalPosition({});
    }
    SetupView(data.Suit().Name(), data.Rank().Name(), data.Rank().ID());
}

void Card2D::SetupView(std::string_view suitName, std::string_view rankName, std::string rankID) {
    _picture->back = Style().GetBackSprite();
    _picture->SetFace({.paper = Style().GetForwardSprite(),
                       .picture = Style().GetBigIcon(suitName, rankName),
                       .suit = Style().GetSmallIcon(suitName),
                       .rank = std::move(rankID),
                       .suitInk = Ink(suitName, GradientType::icon),
                       .rankInk = Ink(suitName, GradientType::text)});
}

// Turning over and changing size are separate tweens, so that neither can cut the other short.
void Card2D::SetStateCard(StateCard newStateCard, bool instant) {
    // Without a holder there is no scale to take.
    if (!currentCardContainer2D) return;
    if (newStateCard < StateCard::none || newStateCard > StateCard::close) throw std::out_of_range("newStateCard");
    const float half = Style().timeRotateCardToContainer / 2;
    Rescale(instant ? 0 : half, Ease::OutQuad);
    // The new side is recorded even if nothing turns. After none, the picture keeps its face, and
    // the next real side counts as a change.
    if (std::exchange(currentStateCard, newStateCard) == newStateCard || newStateCard == StateCard::none) return;

    const auto turn = [this] { _picture->faceUp = currentStateCard == StateCard::open; };
    _flip.Kill();
    if (instant) {
        turn();
        // A flip that was cut short may have left the body narrow.
        _body->SetScale(1);
    } else {
        // The face changes while the card has no width. With a flip time of 0.4, it narrows until
        // 0.2, changes and widens until 0.4.
        _flip = Tween::Sequence(this)
                    .Append(Tween::ScaleAxis(_body, Horizontal, 0, half).With(Ease::InSine))
                    .Call(turn)
                    .Append(Tween::ScaleAxis(_body, Horizontal, 1, half).With(Ease::OutSine));
    }
}

void Card2D::Rescale(float time, Ease ease) {
    const float scale = currentCardContainer2D->GetScaleCard2D();
    // A timed call for the scale already aimed at lets the running tween go on. Fly relies on
    // this: it rescales over the flight's time first, and the timed call that follows from
    // SetStateCard leaves that tween alone. An instant call goes through, to end a tween under
    // way.
    if (time > 0 && std::abs(needScaleCard - scale) < Constants::floatZero) return;
    needScaleCard = scale;
    tweenScale.Kill();
    if (time > 0) {
        tweenScale = Tween::Scale(Object(), scale, time).With(ease);
    } else {
        Object().SetScale(scale);
    }
}

void Card2D::SetDarkened(bool darkened) {
    if (std::exchange(isDarkened, darkened) == darkened) return;
    tweenDarkened.Kill();
    tweenDarkened = Tween::Tint(_picture, darkened ? house::color::MoonShadow : Color(), Style().timeFadeCard2d);
}

void Card2D::SetSelectedInPassState(bool picked, bool refresh) {
    isSelectedInPassPhase = picked;
    _picture->rim = picked;
    // The lift is added in Move, so without a refresh the card stays put until its next move.
    if (refresh) Move(Style().timeMoveCardOnSelect, 0, Ease::OutBack);
}

void Card2D::AnimateGlowing(float fadeDuration, float inDelay, float outDelay) {
    UiTweenHelpers::FadeThereAndBack(reDealGlowing, 0, 1, inDelay, outDelay, fadeDuration).With(Ease::InOutQuad);
}

void Card2D::SetActiveTutorialSelected(bool show) {
    thisCardIsFlash = show;
    // The wish is recorded, but the highlight is shown only during the pass. Hiding works in any
    // state.
    if (show && !GameIsIn(&HeartsGame::IsPassActiveState)) return;
    imgTutorialSelected->Object().SetActive(show);
    imgTutorialSelected->SetAlpha(0);
    if (show) Tween::Fade(imgTutorialSelected, 1, 0.5f);
}

void Card2D::SetActiveHelpArrow(bool show) {
    rtHelpArrow->SetActive(show);
    const Ref<SceneObject> parent = Object().Parent();
    // Among 13 children, this is the one at index 11.
    const bool secondToLast = parent && Object().SiblingIndex() == parent->ChildCount() - 2;
    moveArrowForTutor.SetupArrow(*rtHelpArrow, {secondToLast ? 45.0f : 5.0f, -88}, {0, 1, 0}, 24);
}

void Card2D::SetCardContainer2D(Ref<CardContainer2D> holder) {
    // Comes before the change of holder, as LetGo clears haveDragCard on the one that held the
    // card.
    if (isOnBeginDrag) LetGo();
    // Read from the old holder, so a card's first holder never counts as a handover.
    const bool handedOver = currentCardContainer2D && !currentCardContainer2D->IsFastCardContainer();
    currentCardContainer2D = std::move(holder);
    SetSelectedInPassState(false, false);
    _atOnePos.Cancel();
    if (!currentCardContainer2D) return StopMoving();

    // Asks for a stop at the holder's single point, which the next Move uses up.
    goToOnePos = currentCardContainer2D->haveTwoPointForCard && handedOver && GameInstanceManager::RunningGame() &&
                 !GameIsIn(&HeartsGame::IsPlayActiveState);
    _picture->takesTouches = currentCardContainer2D->IsUserHand();
    HangUnder(currentCardContainer2D->Object());
}

// What was under way was measured in the old parent's space.
void Card2D::HangUnder(SceneObject& parent) {
    StopMoving();
    tweenScale.Kill();
    Object().SetParent(parent, Keep::PlaceOnScreen);
    // Keeping the place on screen may change the local scale. Rescale must compare with the new
    // value, or it could skip a change that is needed.
    needScaleCard = Object().LocalScale().y;
}

void Card2D::StopMoving() {
    _start.Cancel();
    _release.Cancel();
    for (const Tween& tween : {tweenMove, tweenRotate, _fade}) tween.Kill();
    // Otherwise Move would take a stopped flight to the same slot for one still under way, and
    // skip it.
    _aim.reset();
    isInTransition = false;
}

void Card2D::MoveCard2D(const CardList& cards, float time, float wait, bool reorder) {
    if (!currentCardContainer2D || isOnBeginDrag) return;
    // Kept for moves that bring no list of their own, such as HardMove.
    lastCards = cards;
    Move(time, wait, currentCardContainer2D->easeMove.value_or(Style().easeMoveCard));
    if (reorder) currentCardContainer2D->Stack(Object());
}

void Card2D::HardMove() { Move(Style().timeRotateCardToContainer, 0, Style().easeMoveCard); }

void Card2D::Move(float time, float wait, Ease ease) {
    if (!currentCardContainer2D || isOnBeginDrag) return;
    CardContainer2D& holder = *currentCardContainer2D;
    // A card that was dragged still hangs under the drag parent and returns to its holder here.
    if (Object().Parent().Get() != &holder.Object()) HangUnder(holder.Object());

    wait += holder.timeRest;
    if (holder.IsFastCardContainer()) time = wait = 0;
    // With a wait of 0.2, HardMove comes at 1.0, while the one-second flight to the single point
    // would last until 1.2. The card thus turns off to its own slot shortly before it gets there.
    if (std::exchange(goToOnePos, false))
        _atOnePos = Timers::After(this, wait + kOnePosStay, Bind(this, &Card2D::HardMove), TimeBase::Game);
    const bool singlePoint = _atOnePos.IsPending();
    if (singlePoint) time = kOnePosMoveTime;
    // Comes last and so wins, even over the zero time of a fast container.
    if (SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame()) time = kResumedMoveTime;

    Aim aim{holder.GetLocalPositionInContainer(*cardData, lastCards, singlePoint), holder.GetScaleCard2D()};
    if (isSelectedInPassPhase) aim.slot.localPos.y += Style().offSetInPassState;
    // The card is already there or on its way, so repeated calls don't start the flight again. A
    // pick for the pass changes the slot's height and gets through.
    if (aim == _aim) return;
    StopMoving();
    // Set after StopMoving, which clears it.
    _aim = aim;
    // Without a flight time, the wait is dropped as well.
    if (std::abs(time) < Constants::floatZero) return Arrive(aim);
    isInTransition = true;
    _start = Timers::After(
        this, wait, [=, this] { Fly(aim, time, ease); }, TimeBase::Game);
}

void Card2D::Arrive(const Aim& aim) {
    const CardContainer2D& holder = *currentCardContainer2D;
    SetStateCard(SideShownIn(holder), true);
    Object().SetLocalPosition(aim.slot.localPos);
    _picture->shadowDistance = holder.shadowDistance;
    _visibility->alpha = !holder.hidesCards;
}

void Card2D::Fly(const Aim& aim, float time, Ease ease) {
    const CardContainer2D& holder = *currentCardContainer2D;
    const auto release = [this] { isInTransition = false; };
    Idle::Wake();
    Rescale(time, holder.easeScale.value_or(ease));
    SetStateCard(SideShownIn(holder), false);
    _picture->shadowDistance = holder.shadowDistance;
    if (holder.hidesCards) {
        // The card fades in the last tenth of the flight: with a time of 0.5, from 0.45 to 0.5.
        _fade = Tween::Fade(_visibility, 0, 0.1f * time).Delay(0.9f * time);
    } else {
        _visibility->alpha = 1;
    }
    // Ends at four fifths of the flight, so that the card has its final angle before it lands.
    tweenRotate = Tween::Turn(Object(), aim.slot.localAngle.z, 0.8f * time).With(Ease::Linear);
    tweenMove = Tween::MoveLocal(Object(), aim.slot.localPos, time).With(ease).OnComplete(release);
    // The flag is cleared by whichever comes first, the holder's fixed time or the end of the
    // flight.
    if (holder.hardTimeTransition) _release = Timers::After(this, holder.timeTransition, release, TimeBase::Game);
}

// Doesn't ask whether this card is being dragged, since OnDrag and OnEndDrag also depend on the
// answer.
bool Card2D::TakesInput() const {
    const auto animations = AnimationManager::Instance();
    return currentCardContainer2D && currentCardContainer2D->IsUserHand() && !isDarkened && !*moveBack &&
           !(animations && animations->HaveRunAnimation());
}

bool Card2D::MayBePlayed() const {
    if (!TakesInput() || !GameIsIn(&HeartsGame::IsPlayActiveState)) return false;
    const Ref<LocalHand> hand = currentCard3D->CurrentContainer().As<LocalHand>();
    return hand && hand->IsChoosingPlay();
}

void Card2D::OnPointerClick(const PointerData&) {
    if (!TakesInput() || isOnBeginDrag || *staticIsOnBeginDrag) return;
    const bool wasChoosing = MayBePlayed();
    DoCardMove();
    // A play shows by its effect: the hand was choosing before the tap and no longer is. The flag
    // then keeps OnBeginDrag from starting a drag on any card until OnCreated clears it.
    if (wasChoosing && !MayBePlayed()) staticIsClicked = true;
}

// Both in one instant: a long frame between them would make the hand take the tap for a drag.
void Card2D::DoCardMove() {
    currentCard3D->OnDown({});
    currentCard3D->OnUp({});
}

void Card2D::OnBeginDrag(const PointerData& pointer) {
    if (isOnBeginDrag || *staticIsOnBeginDrag || *staticIsClicked || !MayBePlayed()) return;
    staticIsOnBeginDrag = isOnBeginDrag = true;
    // With the pivot under the finger, OnDrag can set the card's position to the finger's without
    // a jump. It is measured while the card still has its old parent.
    RecalculationPivot(Object().FromScreen(pointer.pressPosition));
    HangUnder(*GameHeartsManager::Instance()->GetParentForDragCard2d());
    // Started after HangUnder, which would kill it.
    tweenRotate = Tween::Turn(Object(), 0, Style().timeRotateCardToContainer).With(Ease::Linear);
    TellHand(currentCard3D, &Hand::onCardDragStarted);
}

void Card2D::OnDrag(const PointerData& pointer) {
    if (!isOnBeginDrag || !MayBePlayed()) return;
    SceneObject& object = Object();
    const Vec2 finger = object.Parent()->FromScreen(pointer.position);
    object.SetLocalPosition(finger);
    // With the finger at 100, a lower edge 150 below the pivot and a scale of 0.8, the edge lies
    // at -20. If deltaYhandUser is 50, that is above -50 and the card is leaving the hand.
    const float lowerEdge = finger.y + object.LocalRect().min.y * object.LocalScale().y;
    const bool leaving = lowerEdge > -Style().deltaYhandUser;
    // The holder is told only when the card crosses the line, not at every movement of the finger.
    if (std::exchange(currentCardContainer2D->haveDragCard, leaving) != leaving)
        currentCardContainer2D->OnCardsChanged();
}

void Card2D::OnEndDrag(const PointerData& pointer) {
    // haveDragCard is read here because StopDragging clears it through LetGo before it acts.
    if (isOnBeginDrag) return StopDragging(currentCardContainer2D->haveDragCard && !pointer.cancelled && MayBePlayed());
    // Nothing is dragged while picking for the pass: this was a tap that slipped.
    if (!pointer.cancelled && GameIsIn(&HeartsGame::IsPassActiveState)) OnPointerClick(pointer);
}

void Card2D::StopDragging(bool play) {
    // Must come first: Move refuses a card that is still being dragged.
    LetGo();
    play ? DoCardMove() : TellHand(currentCard3D, &Hand::onCardDragCancelled);
    // One that the seat has taken waits where it was dropped until the game moves it.
    if (!play || MayBePlayed()) currentCardContainer2D->OnCardsChanged();

    *staticIsOnBeginDrag = *moveBack = true;
    // Until then neither taps nor new drags are taken, on any card.
    Timers::After(this, kMoveBackTime, [] { *staticIsOnBeginDrag = *moveBack = false; });
}

void Card2D::LetGo() {
    // Needs a holder, whose mark is cleared along with the card's own.
    staticIsOnBeginDrag = isOnBeginDrag = currentCardContainer2D->haveDragCard = false;
    ResetPivot();
}

void Card2D::WaitWhenPressStopped() {
    if (!isOnBeginDrag || *ReDealPowerUpView::Processing) return;
    Timers::After(this, kRecoveryTime, [this] {
        // The drag may have ended in the usual way during the wait.
        if (!isOnBeginDrag) return;
        LetGo();
        TellHand(currentCard3D, &Hand::onCardDragCancelled);
        currentCardContainer2D->OnCardsChanged();
    });
}

// The card stays where it is on screen.
void Card2D::RecalculationPivot(Vec2 localPoint) {
    SceneObject& object = Object();
    const Rect rect = object.LocalRect();
    // In a rect from -50 to 50, a press at x = 25 gives a pivot of 0.75.
    const Vec2 pivot{InverseLerp(rect.min.x, rect.max.x, localPoint.x),
                     InverseLerp(rect.min.y, rect.max.y, localPoint.y)};
    // Noted before the pivot changes, because that shifts the card; putting the same point back in
    // its place undoes the shift.
    const Vec3 place = object.ToWorld(rect.At(pivot));
    object.SetPivot(pivot);
    object.SetWorldPosition(place);
}

void Card2D::ResetPivot() { RecalculationPivot(Object().LocalRect().Centre()); }
