/*
 * Builds the canvas layer on which the cards lie and ties a holder to each container of the table.
 * Card logic works on the containers; the holders' timings decide how long a move takes and how
 * much of it the game waits for. A played card goes from the hand to its play spot, then to the
 * winner's stack, then to the winner's pile, where it fades. The piles have to exist before the
 * trick places, which link the two. Afterwards the layer rearranges itself whenever the screen is
 * resized.
 */
#include "table/view2d/table_cards_2d.h"

#include "engagement/ads/banner_invoker.h"
#include "engine/motion/stock_motion.h"
#include "foundation/core/constants.h"
#include "table/cards/golden_hand_container.h"
#include "table/cards/level_info.h"
#include "table/safe_area_controller.h"
#include "table/so_controller.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/card_animation.h"
#include "table/view2d/user_hand_2d.h"
#include "ui/house/card_picture.h"
#include "ui/house/pieces.h"

namespace {

using house::AddBox;

constexpr float kTrickHeight = 244, kBackHeight = 122;
// A trick card is 244/302 of full size, about 0.81, and a back 122/302, about 0.40.
constexpr float kTrickScale = kTrickHeight / Card2D::kHeight, kBackScale = kBackHeight / Card2D::kHeight;
constexpr float kPlayTime = 0.28f, kRestTime = 0.46f, kGatherTime = 0.1f, kSweepTime = 0.35f;
// The game takes some frames to get from one move to the next. It spends them while the cards are still landing.
constexpr float kHeadStart = 0.1f;
// Nothing waits for a fan to close its gap.
constexpr float kFanHoldsUp = 0.05f;
constexpr float kNarrowestScreen = 1440;
// The opponents' cards stay behind their avatars; a dragged card passes over them.
constexpr int kSeatsOrder = -1, kDragOrder = 9;

// From the middle of the screen, by seat.
constexpr struct Spot {
    // Seat 0 is the human at the bottom; the others follow at the left, the top and the right.
    Vec2 position;
    float tilt;
} kSpots[] = {{{10, -62}, 2}, {{-172, 70}, 7}, {{4, 180}, -3}, {{172, 66}, -6}};
constexpr Vec2 kDeckPosition{0, 100};
// An opponent's fan has its holder this far below the middle of the avatar.
constexpr float kFanDrop = 14;
constexpr float kTrickDropUnderBanner = 64;

// The card played last lies on top.
class PlaySpot2D : public CardContainer2D {
public:
    // Each seat has its own spot, so it is the whole holder that has to rise above its siblings,
    // not the card within it.
    void Stack(SceneObject&) override { Object().SetAsLastSibling(); }
};

// Lies on the winner's spot: the other three cards slide under the one that is there already.
class TrickStack2D : public CardContainer2D {
public:
    void Stack(SceneObject& card) override {
        // A card keeps its place on screen when it changes holders. The winner's own card is thus
        // already at the origin, since its play spot and this stack share position and tilt, while
        // the others are still away and go to the bottom.
        if (card.LocalPosition().Length() > 1) card.SetAsFirstSibling();
        top = Object().Child(Object().ChildCount() - 1);
    }

    Ref<SceneObject> top;
};

// A trick comes in as it was stacked.
class WonPile2D : public CardContainer2D {
public:
    void Stack(SceneObject& card) override {
        // The top card of the stack is left where it is and the rest go below it, so the trick
        // doesn't reshuffle on its way to the pile.
        if (&card != stack->top.Get()) card.SetAsFirstSibling();
    }

    Ref<TrickStack2D> stack;
};

template <class Holder>
Holder& AddMirror(SceneObject& parent, std::string name, CardContainer& container, Vec2 position, float cardScale) {
    auto& holder = AddBox(parent, std::move(name), {{}, position}).Add<Holder>();
    holder.scaleCard2D = cardScale;
    holder.Setup(container);
    // The link goes both ways: the holder asks the container to lay out its cards, and the
    // container finds its holder here.
    container.cardContainer2D = holder;
    return holder;
}

SceneObject& AddSortedLayer(SceneObject& parent, std::string name, int sortingOrder) {
    auto& canvas = AddBox(parent, std::move(name)).Add<Canvas>(Canvas::Nested);
    // Without this the layer would be drawn by its place among its siblings and the sorting order
    // would have no effect.
    canvas.overrideSorting = true;
    canvas.sortingOrder = sortingOrder;
    return canvas.Object();
}

void HoldUpTheGameFor(CardContainer2D& holder, float seconds) {
    holder.hardTimeTransition = true;
    holder.timeTransition = seconds;
}

void SetMoveTime(CardContainer2D& holder, float seconds) {
    holder.hardTimeMove = true;
    holder.timeMove = seconds;
}

void AddCardSpots(SceneObject& layer) {
    SceneObject::Build("CardSpots", layer, [](SceneObject& spots) {
        for (const Spot& spot : kSpots)
            house::AddPicture(spots, "suit_hearts", {{56, 56}, spot.position}, house::color::Ink.WithAlpha(0.12f));
        // The trick layer has an invoker with the same drop, so the marks and the cards on them
        // stay lined up.
        spots.Add<BannerInvoker>(-kTrickDropUnderBanner);
        spots.Add<CardSpotsAnimation>(AddViewAnimator(spots, FadeIn(spots), FadeOut(spots)));
    });
}

void AddTrickPlaces(SceneObject& trick, const PlayerPawn& pawn, int seat) {
    const Spot& spot = kSpots[seat];
    auto& play =
        AddMirror<PlaySpot2D>(trick, Format("Play {0}", seat), pawn.PlayContainer(), spot.position, kTrickScale);
    play.Object().SetAngle(spot.tilt);
    play.easeScale = Ease::OutBack;
    SetMoveTime(play, kPlayTime);
    // The card flies for 0.28 s, but the game goes on after 0.18 s.
    HoldUpTheGameFor(play, kPlayTime - kHeadStart);

    // Same position and tilt as the play spot, so the winning card doesn't move when the trick is
    // gathered. The full trick lies still for 0.46 s, then the others slide over in 0.1 s.
    auto& collect = AddMirror<TrickStack2D>(trick, Format("Collect {0}", seat), pawn.CollectContainer(), spot.position,
                                            kTrickScale);
    collect.Object().SetAngle(spot.tilt);
    collect.timeRest = kRestTime;
    collect.easeMove = Ease::InOutQuad;
    SetMoveTime(collect, kGatherTime);
    // The pile needs this stack to know which card was on top. The cast relies on AddWonPile
    // having run for this pawn.
    pawn.TricksContainer().cardContainer2D.As<WonPile2D>()->stack = collect;
}

void AddWonPile(SceneObject& seat, const PlayerPawn& pawn, Vec2 avatar) {
    auto& pile = AddMirror<WonPile2D>(seat, "Tricks", pawn.TricksContainer(), avatar, 0.4f * kTrickScale);
    pile.easeMove = Ease::InCubic;
    pile.hidesCards = true;
    pile.shadowDistance = 0.5f;
    SetMoveTime(pile, kSweepTime);
    // The sweep takes 0.35 s and the game waits for 0.25 s of it.
    HoldUpTheGameFor(pile, kSweepTime - kHeadStart);
}

// The human's fan in small. A fan lies half a distance to the right of its holder.
void AddOpponent(SceneObject& seat, const PlayerPawn& pawn) {
    // The holder's position is in the seat's units while the fan inside is scaled down, so the
    // distance is scaled here as well.
    const float distance = SOController::inst().styleCards2D.GetDistanceBetweenPlayerCard2D() * kBackScale;
    auto& hand = AddMirror<OtherPlayerHand2D>(seat, "Hand", pawn.HandContainer(), {-distance / 2, 0}, 1);
    hand.Object().SetScale(kBackScale);
    hand.shadowDistance = 0.5f;
    HoldUpTheGameFor(hand, kFanHoldsUp);
    // The holder is below the middle of the avatar by this drop, so going up by it puts the pile
    // right behind the avatar.
    AddWonPile(seat, pawn, {0, kFanDrop});
}

// The safe area's positions count double.
SceneObject& AddSideSeat(SceneObject& sides, const PlayerPawn& pawn, Vec2 corner, Vec2 atRest) {
    // The offset points inwards from either corner: to the right from the left one, to the left
    // from the right one.
    SceneObject& zero = AddBox(sides, "Side", {{}, {corner.x == 0 ? 310.0f : -310.0f, -470}, corner});
    zero.SetScale(2);
    SceneObject& seat = AddBox(zero, "Seat", {{}, atRest});
    // Undoes the doubling, so the cards have their normal size and just the seat's position counts
    // double.
    seat.SetScale(0.5f);
    AddOpponent(seat, pawn);
    return seat;
}

UserHand2D& AddUserHand(SceneObject& layer, Hand& container) {
    auto& hand = AddMirror<UserHand2D>(layer, "UserHand", container, {}, 1);
    hand.Object().SetAnchor(anchor::Bottom);
    hand.onePos = AddBox(layer, "PassedCards", {{}, {0, 150}});
    hand.haveTwoPointForCard = true;
    HoldUpTheGameFor(hand, kFanHoldsUp);
    return hand;
}

}  // namespace

void PrepareCardPictures() {
    // The human's cards are 302 high, or 256.7 on a low aspect ratio. These heights have to follow
    // the scales used by the holders.
    for (const float height : {Card2D::kHeight * UserHand2D::CardScale(), kTrickHeight})
        house::CardPicture::Prepare(height);
    Sprite("card_back").Prepare(kBackHeight);
}

TableCards2D& AddTableCards(SceneObject& canvas, const LevelInfo& table) {
    PrepareCardPictures();

    const SceneObject& built = SceneObject::Build("Cards", canvas, [&table](SceneObject& layer) {
        const auto& players = table.Players();
        // OnCreated arranges the layer through _sides and userHand2D, so both have to be set
        // within this builder.
        auto& cards = layer.Stretch().Add<TableCards2D>();
        cards.canvasGroupAll2d = layer.Add<CanvasGroup>();
        AddCardSpots(layer);
        cards.defaultCardContainer2D = AddBox(layer, "NewCards", {{}, kDeckPosition}).Add<CardContainer2D>();
        cards.defaultCardContainer2D->disableOnStart = true;
        // The shadows of a whole deck would add up to a black rim.
        AddMirror<StartDeskHand>(layer, "Deck", table.DeckContainer(), kDeckPosition, kTrickScale).shadowDistance = 0;

        SceneObject& sides = AddSortedLayer(layer, "Seats", kSeatsOrder);
        cards._sides = sides;
        AddWonPile(AddBox(sides, "Seat", {{}, {140, -690}, anchor::TopLeft}), *players[0], {});
        SceneObject& left = AddSideSeat(sides, *players[1], anchor::TopLeft, SafeAreaController::kLeftAtRest);
        AddOpponent(AddBox(AddPlaceUnderBanner(sides), "Seat", {{}, {0, -92 - kFanDrop}}), *players[2]);
        SceneObject& right = AddSideSeat(sides, *players[3], anchor::TopRight, SafeAreaController::kRightAtRest);
        layer.Add<SafeAreaController>(left, right);

        cards.userHand2D = AddUserHand(layer, players[0]->HandContainer());
        // Added after the hand, so that played cards are drawn over it as long as the hand's
        // canvas doesn't override its sorting.
        SceneObject& trick = AddBox(layer, "Trick");
        trick.Add<BannerInvoker>(-kTrickDropUnderBanner);
        // Comes after the seats, because each place looks up the pile that was made there.
        for (int seat = 0; seat < std::ssize(players); ++seat) AddTrickPlaces(trick, *players[seat], seat);
        AddMirror<CardContainer2D>(layer, "GoldenHand", table.GoldenHandContainer(), kDeckPosition, 1);

        cards.parentForDragCard2d = AddSortedLayer(layer, "Dragged", kDragOrder);
    });
    return *built.Get<TableCards2D>();
}

void TableCards2D::OnCreated() {
    Arrange();
    Screen::OnResized().Add(this, [this] {
        Arrange();
        // Moving the holder doesn't lay out its cards, and their spacing can depend on the aspect
        // ratio.
        userHand2D->OnCardsChanged();
    });
}

void TableCards2D::Arrange() {
    // The screen's width in the canvas's reference units, whatever the window's real size.
    const float width = kReferenceSize.y * Screen::Aspect();
    const float inset = Screen::Aspect() >= 2 ? 70 : 0;
    _sides->SetOffsets({inset, 0}, {-inset, 0});

    // The arc lifts the middle card by its radius.
    const float scale = std::min(1.0f, width / kNarrowestScreen);
    const float middleCard = Constants::isLowAspectRatio() ? 104 : 132;
    // Half a distance to the left makes up for the fan's lean to the right, and taking off the
    // radius puts the middle card itself at the wanted height.
    const Vec2 position{-userHand2D->GetDistanceBetweenCard2D() / 2,
                        middleCard - SOController::inst().styleCards2D.radiusOffset};
    userHand2D->Object().SetScale(scale);
    // The position isn't affected by the holder's own scale, but the arc's lift inside it is.
    // Scaling both leaves the middle card at exactly middleCard * scale.
    userHand2D->Object().SetAnchoredPosition(position * scale);
}
