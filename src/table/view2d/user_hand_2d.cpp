/*
 * Lays out the human's hand, in which active cards can take more room than darkened ones and stand
 * out above them. For each card it adds up the natural widths, squeezes the spacing if the row is
 * too wide, and measures the card's place leftwards from the right end. The Prepare methods choose
 * the rules for a phase of the game; they just set fields, so the cards move at the next layout.
 */
#include "table/view2d/user_hand_2d.h"

#include "engine/ui/canvas.h"
#include "foundation/core/constants.h"
#include "game/engine/hearts_game.h"
#include "table/cards/card.h"
#include "table/game_instance_manager.h"
#include "table/so_controller.h"
#include "table/view2d/card_2d.h"

namespace {

// Of the distance between cards, where the New Hand card has to fit in too.
constexpr float kTightShare = 0.94f;

// A card without a twin counts as active.
bool IsDarkened(const Card& card) { return card.card2D && card.card2D->IsDarkened(); }

bool IsFullHand(const CardList& cards) {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    return game && std::ssize(cards) == game->Model().CardsPerPlayer();
}

}  // namespace

float UserHand2D::CardScale() { return Constants::isLowAspectRatio() ? 0.85f : 1; }

void UserHand2D::OnCreated() {
    CardContainer2D::OnCreated();
    canvasOverride = Object().Add<Canvas>(Canvas::Nested);
}

void UserHand2D::PrepareHandForPassing(bool hasReDealCard) {
    // Goes first, because it resets the offset and the tightness that are set below. Active cards
    // get their extra room during the pass but aren't raised.
    Prepare(0, true, false);
    isTight = hasReDealCard && Constants::isLowAspectRatio();
    // Read after isTight is set, so that the shift is half of the narrowed distance.
    if (isTight) containerOffsetX = -GetDistanceBetweenCard2D() / 2;
}

void UserHand2D::PrepareHandForPlay() {
    Prepare(SOController::inst().styleCards2D.GetUserContainerOffsetX(), true, true);
}

void UserHand2D::Prepare(float offsetX, bool spaceForActive, bool raiseForActive) {
    containerOffsetX = offsetX;
    isTight = false;
    useSpaceForActive = spaceForActive;
    useRaiseForActive = raiseForActive;
}

void UserHand2D::SetCanvasOrderInLayer(int order, bool overrideSorting) {
    // The canvas is added in OnCreated, so this can't be called before then.
    canvasOverride->sortingOrder = order;
    canvasOverride->overrideSorting = overrideSorting;
}

float UserHand2D::GetDistanceBetweenCard2D() const {
    return SOController::inst().styleCards2D.GetMinDistanceBetweenUserCard2D() * (isTight ? kTightShare : 1);
}

float UserHand2D::GetDistanceBetweenCard2D(bool darkened) const {
    return darkened || !useSpaceForActive ? GetDistanceBetweenCard2D()
                                          : AB_CardsAssitants::GetDistanceBetweenActiveCards2D();
}

float UserHand2D::GetMinDistanceBetweenCard2D() const {
    // The factor must not exceed 1: this is the lower bound of a clamp whose upper bound is the
    // plain distance.
    return AB_CardsAssitants::GetMultiplyMinDistanceBetweenCards2D() * GetDistanceBetweenCard2D();
}

float UserHand2D::GetCurrentCardsInHandWidth(const CardList& cards) const {
    const Spacing natural{GetDistanceBetweenCard2D(true), GetDistanceBetweenCard2D(false)};
    float width = 0;
    for (const Ref<Card>& card : cards) width += natural.Of(*card);
    return width;
}

CardPosAndAngleInfo UserHand2D::GetLocalPositionInContainer(const CardData& data, const CardList& cards,
                                                            bool singlePoint) const {
    const float distance = GetDistanceBetweenCard2D();
    const std::optional<Place> place = FindPlace(data, cards);
    if (!place || std::abs(distance) < Constants::floatZero) return {};

    // The row may be as wide as if all its cards lay at the plain distance; extra room for active
    // cards has to come out of that.
    const Spacing spacing = CalculateCardsOffsets(cards, distance * place->count, GetCurrentCardsInHandWidth(cards));
    Vec2 offset{GetMostRightPoint(cards, spacing) - GetCardPositionOffsetX(cards, place->index, spacing), 0};
    if (useRaiseForActive && !IsDarkened(**std::ranges::find(cards, data.ID(), &Card::CardID)))
        offset += Card2DMathUtils::GetCardUpAxis(place->index, place->count, SOController::inst().styleCards2D).XY() *
                  AB_CardsAssitants::GetOffsetYActiveCards2D();
    return SlotAt(*place, offset, singlePoint);
}

float UserHand2D::Spacing::Of(const Card& card) const { return IsDarkened(card) ? darkened : active; }

// The darkened cards make room for the active ones; where that isn't enough, those move closer together.
UserHand2D::Spacing UserHand2D::CalculateCardsOffsets(const CardList& cards, float limit, float naturalWidth) const {
    Spacing spacing{GetDistanceBetweenCard2D(true), GetDistanceBetweenCard2D(false)};
    const auto darkened = std::ranges::count_if(cards, [](const Ref<Card>& card) { return IsDarkened(*card); });
    const auto active = std::ssize(cards) - darkened;
    // With no active cards there is nothing to make room for.
    if (naturalWidth <= limit || active < 1) return spacing;

    // Say the distances are 60 and 80 and the limit for 13 cards is 780. Four active cards take
    // 320, which leaves 460 for nine darkened ones, about 51 each. Ten active cards would need
    // 800, so nothing is left.
    if (const float rest = limit - spacing.active * active; rest <= 0) {
        const bool plain = darkened == 0 && IsFullHand(cards);
        // A full hand with nothing darkened falls back to the plain distance, the same for all.
        // Otherwise the active cards give up half of their extra room: 80 becomes 70.
        spacing.active = plain ? spacing.darkened : (spacing.active + spacing.darkened) / 2;
    } else if (darkened > 0) {
        // The lower bound keeps darkened cards from vanishing under each other, even if the row
        // then exceeds the limit.
        spacing.darkened = std::clamp(rest / darkened, GetMinDistanceBetweenCard2D(), spacing.darkened);
    }
    return spacing;
}

float UserHand2D::GetMostRightPoint(const CardList& cards, Spacing spacing) const {
    float width = 0;
    for (const Ref<Card>& card : cards) width += spacing.IsEven() ? spacing.darkened : spacing.Of(*card);
    // The row is centred on the holder and then shifted by the phase's offset.
    return width / 2 + containerOffsetX;
}

float UserHand2D::GetCardPositionOffsetX(const CardList& cards, int place, Spacing spacing) const {
    // At a distance of 60 and no shift, 13 cards have their right point at 390; place 0 lies there
    // and place 12 at 390 - 720 = -330.
    if (spacing.IsEven()) return place * spacing.darkened;
    float offset = 0;
    // With uneven spacing a card's offset depends on which of the cards before it are darkened, so
    // the widths are added up one by one, its own included.
    for (int i = cardOffsetXStartIndex; i <= place; ++i) offset += spacing.Of(*cards[i]);
    return offset;
}
