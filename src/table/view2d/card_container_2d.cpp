/*
 * Works out where a card lies in its holder. The card's place is counted in the list first, then
 * turned into a distance along the row, and the arc adds height and tilt for that place. Holders
 * with no distance between cards skip all this and stack them at the origin. Derived holders
 * change the distance or the whole row, but can share the counting and the arc.
 */
#include "table/view2d/card_container_2d.h"

#include "foundation/core/constants.h"
#include "game/model/save_manager.h"
#include "table/cards/card_container.h"
#include "table/so_controller.h"
#include "table/view2d/card_2d.h"

Vec3 Card2DMathUtils::GetCircleOffSetForCard(int k, int n, const StyleCards2D& style) {
    // Both ends come out equally far from the middle. Of 13 cards, places 0 and 12 are 6 steps
    // away and place 6 is 0; of 4, the steps are 2, 1, 1, 2.
    const int stepsFromMiddle = 2 * k < n ? n / 2 - k : k - n / 2 + (n % 2 == 0);
    // Six steps give 1 - 6/8 = 0.25. Up to 17 cards this stays at 0 or above; with 18 the ends
    // drop below the holder.
    const float height = 1 - static_cast<float>(stepsFromMiddle) / MaxCard;
    return {0, EaseUtils::Ease(style.easeTypeCardArc, 0, height < 0 ? -1 : 1, height) * style.radiusOffset, 0};
}

Vec3 Card2DMathUtils::GetAngleArcCard(int k, int n, const StyleCards2D& style) {
    // Of 13 cards, place 0 gets 6/8 of the style's angle, place 6 none and place 12 -6/8.
    return {0, 0, static_cast<float>(n / 2 - k) / MaxCard * style.angleArcCards};
}

Vec3 Card2DMathUtils::GetCardUpAxis(int k, int n, const StyleCards2D& style) {
    const float tilt = Radians(GetAngleArcCard(k, n, style).z);
    return {std::sin(tilt), std::cos(tilt), 0};
}

void CardContainer2D::OnCreated() {
    if (disableOnStart) Timers::After(this, 1, [this] { Object().SetActive(false); });
}

void CardContainer2D::Setup(Ref<CardContainer> container) {
    cardContainer = std::move(container);
    if (onePos) delta = onePos->LocalPosition().XY();
}

void CardContainer2D::OnCardsChanged() {
    if (cardContainer) cardContainer->UpdateCard2D();
}

float CardContainer2D::GetTimeMoveCardToContainer() const {
    // While a saved round is being restored, the cards are put in place without a flight.
    return SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame() ? 0 : timeMove;
}

CardPosAndAngleInfo CardContainer2D::GetLocalPositionInContainer(const CardData& data, const CardList& cards,
                                                                 bool singlePoint) const {
    const float distance = GetDistanceBetweenCard2D();
    if (std::abs(distance) < Constants::floatZero) return {};
    const std::optional<Place> place = FindPlace(data, cards);
    if (!place) return {};
    // With 13 cards the offsets run from 6.5 distances at place 0 down to -5.5 at place 12, so the
    // middle card is half a distance right of the centre.
    return SlotAt(*place, {distance * (place->count / 2.0f - place->index), 0}, singlePoint);
}

std::optional<CardContainer2D::Place> CardContainer2D::FindPlace(const CardData& data, const CardList& cards) const {
    const int count = static_cast<int>(cards.size()) - haveDragCard;
    // Counting runs from the back of the list, so the last card gets count - 1. A held card is
    // skipped and takes no number: with the third of five held, the others get 3, 2, 1 and 0, and
    // asking for the held one finds nothing.
    int index = count;
    for (auto card = cards.rbegin(); card != cards.rend(); ++card) {
        if (haveDragCard && (*card)->card2D && (*card)->card2D->IsBeingDragged()) continue;
        --index;
        if ((*card)->CardID() == data.ID()) return Place{index, count};
    }
    return std::nullopt;
}

CardPosAndAngleInfo CardContainer2D::SlotAt(Place place, Vec2 offset, bool singlePoint) const {
    const StyleCards2D& style = SOController::inst().styleCards2D;
    const Vec2 position = offset - Vec2(Object().Size().x / 2, 0) +
                          Card2DMathUtils::GetCircleOffSetForCard(place.index, place.count, style).XY();
    if (singlePoint) return {position + delta, {}};
    return {position, Card2DMathUtils::GetAngleArcCard(place.index, place.count, style)};
}

float OtherPlayerHand2D::GetDistanceBetweenCard2D() const {
    return SOController::inst().styleCards2D.GetDistanceBetweenPlayerCard2D();
}
