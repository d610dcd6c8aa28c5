/*
 * Plays the human's hand through real pointer input and checks what the player sees and what the
 * game accepts. A test seats a game, waits for the pass or for the human's turn, then taps, holds,
 * drags or cancels by card id. Afterwards it compares the hand of the game model with the card
 * views on the screen. The shared check for a tidy hand ties the two together: whatever happened
 * before, the cards must lie in their slots and no drag may be left over.
 */
#include "engine/ui/graphic.h"
#include "round/animations/animation_manager.h"
#include "stage/table_stage.h"
#include "table/cards/level_info.h"
#include "table/cards/local_hand.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/user_hand_2d.h"

namespace {

using testing::ElementsAre;

class HumanHand : public TableStage {
protected:
    // Diamonds have been led; the human's 2D, 9D and KD may follow.
    void SitDownToFollow() {
        SitDown({.hands = {"2D 9D KD 5H QS", "3D 6H 4S 5S 6S", "4D 7H 7S 8S 9S", "5D 6D 7D 8D 10D"}, .leader = 3});
        Await("my turn", IsTimeToPlay);
        // The turn can begin while cards are still moving; the extra time lets the fan come to
        // rest before places are measured.
        Wait(1.2);
    }
    static Card2D& Twin(std::string_view id) { return *Root().GetCard2dByID(id); }
    static Vec2 PlaceOf(std::string_view id) { return CentreOf(*CardOnScreen(id)); }
    // Exactly one, so a card that was doubled in the hand counts as an error too.
    static bool Holds(std::string_view id) { return std::ranges::count(HandOf(0), id) == 1; }

    // Takes the expected slots from the fan itself, for the cards in the container's present
    // order, and compares them on the screen within half a pixel. This works in any window size,
    // but only once the cards have stopped moving.
    static void ExpectTidyHand() {
        const CardList& cards = Game().Pawn(0).HandContainer().Cards();
        const UserHand2D& fan = *Root().userHand2D;
        for (const Ref<Card>& card : cards) {
            const Vec2 slot = fan.Object().ToScreen(fan.GetLocalPositionInContainer(card->CardData(), cards).localPos);
            EXPECT_LT((PlaceOf(card->CardID()) - slot).Length(), 0.5f) << card->CardID();
            EXPECT_NEAR(card->card2D->Object().WorldScale().x, fan.GetScaleCard2D(), 0.001f) << card->CardID();
        }
        // A card left under the drag parent would be drawn outside the fan even if the model still
        // holds it.
        EXPECT_EQ(Root().GetParentForDragCard2d()->ChildCount(), 0);
        EXPECT_FALSE(fan.haveDragCard);
    }
};

TEST_F(HumanHand, EveryDealtCardCanBeReadAndHitInEveryWindow) {
    SitDown();
    Await("the pass", [] { return Game().IsPassActiveState(); });
    for (const Vec2 window : {k16By9, k4By3, Vec2(1728, 1080), k20By9, Vec2(800, 600)}) {
        SetWindow(window);
        Wait(1);
        ExpectTidyHand();
        for (const std::string& id : HandOf(0)) {
            const SceneObject& card = *CardOnScreen(id);
            // Fractions of the card's own area, at the left side around the index. Neighbours
            // overlap in the fan, so this strip is the part that must stay visible and receive the
            // tap.
            for (const Vec2 ofIndex : {Vec2(0.05f, 0.95f), Vec2(0.28f, 0.95f), Vec2(0.17f, 0.57f)}) {
                const Ref<Graphic> hit = GraphicAt(card.ToScreen(card.LocalRect().At(ofIndex)));
                // The topmost graphic must belong to this card; a hit on a neighbour means that
                // the index is covered.
                EXPECT_TRUE(hit && hit->Object().IsBelow(card)) << id << " at " << window.x;
            }
        }
    }
    EXPECT_EQ(Twin(HandOf(0)[0]).GetStateCard(), StateCard::open);
    EXPECT_EQ(Twin(HandOf(1)[0]).GetStateCard(), StateCard::close);
}

TEST_F(HumanHand, PicksRiseAndOneTooManyReplacesTheOldest) {
    SitDown();
    Await("the pass", [] { return Game().IsPassActiveState(); });
    Wait(1);
    auto& hand = dynamic_cast<LocalHand&>(Game().Pawn(0).HandContainer());
    std::vector<std::string> picked;
    hand.onCardsSelected.Add(this, [&](const CardList& cards) { picked = CardIDs(cards); });
    const std::vector<std::string> ids = HandOf(0);
    const float restingY = PlaceOf(ids[0]).y;

    // The picks grow and shrink as 0; then 0, 5; then 0 again, as the second tap on 5 puts it
    // back; then 0, 12; then 0, 12, 1. That fills the three places.
    for (const int i : {0, 5, 5, 12, 1}) {
        Tap(CardOnScreen(ids[i]));
        Wait(0.2);
    }
    EXPECT_THAT(picked, ElementsAre(ids[0], ids[12], ids[1]));
    EXPECT_NEAR(PlaceOf(ids[0]).y - restingY, 64 * Screen::PixelsPerUnit(), 0.1f);

    // With three cards already picked, the press on card 7 goes beyond the limit. After it and the
    // dead tap the two oldest picks, 0 and 12, are gone, and card 0 lies at its resting height
    // again.
    hand.Cards()[7]->OnDown({});
    hand.OnDeadTap({});
    Wait(0.5);
    EXPECT_THAT(picked, ElementsAre(ids[1], ids[7]));
    EXPECT_NEAR(PlaceOf(ids[0]).y, restingY, 0.1f);
}

TEST_F(HumanHand, APickMaySlipAndOnlyATapThatPlaysBlocksDragging) {
    // The hands are chosen so that seat 0 holds 2C and must lead; the three diamonds it passes do
    // not change that.
    SitDown({.hands = {"2C 3C 4C 5C 6C 2D 3D 4D 5D 2H 3H 2S 3S", "7C 8C 9C 6D 7D 8D 4H 5H 6H 7H 4S 5S 6S",
                       "10C JC QC 9D 10D JD 8H 9H 10H 7S 8S 9S 10S", "KC AC QD KD AD JH QH KH AH JS QS KS AS"}});
    Await("the pass", [this] { return IsTimeToPass(); });
    Wait(1);
    // A cancelled press picks nothing, while a finger that slips by 40 before its release still
    // picks 2D.
    HoldCard("5D", {0, 40});
    Input::PointerCancel();
    Input::PointerUp(HoldCard("2D", {0, 40}));
    Frames();
    EXPECT_TRUE(Twin("2D").IsSelectedInPassPhase());
    EXPECT_FALSE(Twin("5D").IsSelectedInPassPhase());
    for (const char* id : {"3D", "4D"}) Tap(CardOnScreen(id));
    Tap("PASS 3/3");
    Await("the opening lead", IsTimeToPlay);
    Wait(0.5);
    Input::PointerUp(HoldCard("2C", {0, 400}));
    ASSERT_TRUE(WaitUntil([] { return !Holds("2C"); }, 0.2));

    // Catches the short time in which the seat is already the current player but may not play yet.
    Await("a moment before my turn", [] { return Game().CurrentTrick() == 1 && Game().CurrentPlayerIndex() == 0; });
    ASSERT_FALSE(IsTimeToPlay());
    const std::string early = LegalCards().front();
    // Lifts the darkening by hand so that the early tap reaches the card. Such a tap plays
    // nothing, so it must not block the drag that follows on the real turn.
    Twin(early).SetDarkFalse();
    Twin(early).OnPointerClick({});
    Await("my turn", IsTimeToPlay);
    Wait(0.5);
    HoldCard(LegalCards().front(), {0, 400});
    EXPECT_TRUE(Twin(LegalCards().front()).IsBeingDragged());
}

TEST_F(HumanHand, OnlyTheCardsReceivedShowThemselvesAboveTheFan) {
    SitDown();
    Await("the pass", [this] { return IsTimeToPass(); });
    const std::vector<std::string> dealt = HandOf(0);
    for (const int i : {0, 6, 12}) Tap(CardOnScreen(dealt[i]));
    Tap("PASS 3/3");
    Await("the new cards", [&] { return HandOf(0) != dealt; });
    Wait(0.7);
    // Three cards have left and three have come, so the count is 13 again.
    EXPECT_THAT(HandOf(0), testing::SizeIs(13));
    for (const std::string& id : HandOf(0)) {
        const Ref<SceneObject> card = CardOnScreen(id);
        const Vec2 slot =
            Root().userHand2D->GetLocalPositionInContainer(*Twin(id).cardData, Game().CardsOf(HandOf(0))).localPos;
        // Compares both ways: a received card must stand more than 120 units above its slot, and a
        // card held since the deal must not.
        EXPECT_EQ(card->LocalPosition().y - slot.y > 120, std::ranges::count(dealt, id) == 0) << id;
    }
    Await("my turn", IsTimeToPlay);
    Wait(0.5);
    ExpectTidyHand();
}

TEST_F(HumanHand, PlayableCardsAreLitAndTheOthersDeaf) {
    SitDownToFollow();
    for (const std::string& id : HandOf(0)) EXPECT_EQ(Twin(id).IsDarkened(), !id.ends_with("D")) << id;
    // Neither a tap nor a long drag may move a card that cannot follow the suit.
    Tap(CardOnScreen("QS"));
    Drag(CardOnScreen("5H"), {0, 500});
    Wait(1);
    ExpectTidyHand();
    EXPECT_EQ(HandOf(0).size(), 5u);

    Tap(CardOnScreen("9D"));
    // The second tap comes before the first card has settled. Only one card may be played, and the
    // rest of the hand goes dark, including the diamonds.
    Tap(CardOnScreen("2D"));
    Wait(0.3);
    EXPECT_THAT(Game().Pawn(0).PlayContainer().CardsId(), ElementsAre("9D"));
    EXPECT_FALSE(Twin("9D").IsDarkened());
    for (const std::string& id : HandOf(0)) EXPECT_TRUE(Twin(id).IsDarkened()) << id;
}

TEST_F(HumanHand, ADraggedCardFollowsTheFingerAndLeavesPromptly) {
    SitDownToFollow();
    const auto gap = [] { return std::abs(PlaceOf("2D").x - PlaceOf("KD").x); };
    const float gapBefore = gap();
    // Remembers the gripped point in the card's own coordinates, so that the check below can tell
    // whether that same point stays under the finger.
    const Vec2 grip = PointOnCard("9D"), onCard = CardOnScreen("9D")->FromScreen(grip);
    const Vec2 held = HoldCard("9D", {-200, 300});
    Wait(0.5);
    const SceneObject& card = *CardOnScreen("9D");
    EXPECT_LT((card.ToScreen(card.LocalRect().Centre() + onCard) - held).Length(), 0.5f);
    // 9D lies between 2D and KD. With it lifted out, the two become neighbours and their distance
    // falls to about one half.
    EXPECT_NEAR(gap(), gapBefore / 2, 12);

    Input::PointerUp(held);
    EXPECT_TRUE(WaitUntil([] { return !Holds("9D"); }, 0.1));
}

TEST_F(HumanHand, ADragThatIsNotADropOnTheTableLeavesAHandThatWorks) {
    SitDownToFollow();
    // Endings that must bring the card back. They receive the finger's last position, since some
    // of them release there and others elsewhere.
    const std::vector<std::pair<const char*, std::function<void(Vec2)>>> endings{
        {"put back",
         [](Vec2 held) {
             Input::PointerUp({held.x, 60});
         }},
        {"below the window",
         [](Vec2) {
             Input::PointerUp({-300, -300});
         }},
        {"cancelled", [](Vec2) { Input::PointerCancel(); }},
        {"release lost",
         [](Vec2) {
             // A new press arrives although the release of the first was never reported; the old
             // drag has to end all the same.
             Input::PointerDown({5, 500}), Input::PointerUp({5, 500});
         }},
        {"paused", [this](Vec2) { Running().SetPaused(true), Running().SetPaused(false); }},
        {"resized",
         [this](Vec2) {
             SetWindow(k4By3), Input::PointerUp({700, 20});
         }},
        {"animation", [this](Vec2 held) {
             // The release lies over the table, where the card would be played, but the animation
             // manager is stopped at that moment.
             AnimationManager::Instance()->testStop = true;
             Input::PointerUp(held);
             Frames();
             AnimationManager::Instance()->testStop = false;
         }}};
    // The same card and the same game serve for the whole list, so an ending that leaves something
    // behind also spoils the next one.
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        const Vec2 held = HoldCard("KD", {0, 400});
        ASSERT_TRUE(Twin("KD").IsBeingDragged());
        end(held);
        Wait(1);
        ASSERT_TRUE(Holds("KD"));
        ExpectTidyHand();
    }
    Input::PointerUp(HoldCard("KD", {0, 400}));
    // After all the failed drags a proper drop must still play, even if the next frame lasts two
    // seconds.
    Running().Step(2);
    Wait(0.1);
    EXPECT_FALSE(Holds("KD"));
}

TEST_F(HumanHand, ADropThatTheSeatRefusesComesBack) {
    SitDownToFollow();
    // Makes the card draggable although it may not be played, so the refusal has to come from the
    // seat and not from the view.
    Twin("QS").SetDarkFalse();
    const Vec2 held = HoldCard("QS", {0, 400});
    ASSERT_TRUE(Twin("QS").IsBeingDragged());
    Input::PointerUp(held);
    Wait(1);
    ASSERT_TRUE(Holds("QS"));
    ExpectTidyHand();
    // The refusal must not use up the turn: a legal card can still be dragged out.
    PlayCard("2D", By::Drag);
}

TEST_F(HumanHand, ALongPressIsNoTapAndInDoubleTapModeOnlyTheSecondTapPlays) {
    SitDownToFollow();
    auto& hand = dynamic_cast<LocalHand&>(Game().Pawn(0).HandContainer());
    int cancelled = 0;
    hand.onCardDragCancelled.Add(this, [&](const auto&) { ++cancelled; });
    const Ref<Card> card = Game().Deck().at("KD");
    card->OnDown({});
    Wait(0.3);
    card->OnUp({});
    // Holding for 0.3 seconds and letting go counts as a cancelled drag; the five cards counted
    // below show that KD was not played.
    EXPECT_EQ(cancelled, 1);

    hand.PlayState().OnCardSelectionTypeChanged(CardSelectionType::DoubleTap);
    // The first taps on KD, 2D and 9D only move the choice. The second one in a row on 9D plays
    // it, so there are still five cards before the last tap.
    for (const char* id : {"KD", "2D", "9D", "9D"}) {
        ASSERT_EQ(HandOf(0).size(), 5u);
        Tap(CardOnScreen(id));
        Wait(0.3);
    }
    EXPECT_FALSE(Holds("9D"));
}

TEST_F(HumanHand, ATrickRestsThenVanishesAtItsTaker) {
    SitDownToFollow();
    // KD is the highest diamond dealt, so the human takes this trick.
    PlayCard("KD");
    Await("the trick", [] { return Game().Pawn(0).CollectContainer().Cards().size() == 4; });
    const Vec2 lying = PlaceOf("4D");
    Wait(0.45);
    // The trick lies still for a while so that it can be seen before it is swept away.
    EXPECT_LT((PlaceOf("4D") - lying).Length(), 0.1f);
    Await("the sweep", [] { return Game().Pawn(0).CollectContainer().Cards().empty(); });
    // Index 3 is the last of four, so the winning card is drawn over the others on their way.
    EXPECT_EQ(CardOnScreen("KD")->SiblingIndex(), 3);

    ASSERT_TRUE(WaitUntil(IsTimeToPlay, 1));
    // The swept cards end at the pile of the seat that took them, and after that nothing of them
    // may be drawn.
    EXPECT_LT((PlaceOf("4D") - CentreOf(Game().Pawn(0).TricksContainer().cardContainer2D->Object())).Length(), 1);
    for (const Shown& shown : ShownGraphics()) EXPECT_FALSE(shown.graphic->Object().IsBelow(*CardOnScreen("4D")));
}

// Whatever a finger does to the cards, and whenever, the round goes on.
TEST_F(HumanHand, CannotBeWedged) {
    SitDown({.seed = 7, .round = 4});
    // Both the deal and the moves come from fixed seeds, so a failure can be repeated.
    RandomSource dice(3);
    // Reaches up to a tenth of the window beyond its left, right and lower edges, as a finger may
    // leave the window.
    const auto anywhere = [&] { return Screen::Size() * Vec2(dice.Range(-0.1f, 1.1f), dice.Range(-0.1f, 0.8f)); };
    Await("the first trick", [] { return Game().IsPlayActiveState(); });
    // Stops with two cards left, so that there is still something to play afterwards, or after 600
    // moves if the game makes no progress.
    for (int move = 0; move < 600 && HandOf(0).size() > 2; ++move) {
        const std::vector<std::string> ids = HandOf(0);
        const SceneObject& card = *CardOnScreen(ids[dice.Range(0, static_cast<int>(ids.size()))]);
        const Vec2 onCard = card.ToScreen(card.LocalRect().At({0.15f, 0.8f}));
        switch (dice.Range(0, 8)) {
            case 0: TapAt(onCard), TapAt(onCard); break;
            case 1: Input::PointerUp(anywhere()); break;
            case 2: Input::PointerCancel(); break;
            case 3: Running().Step(2); break;
            case 4: SetWindow(std::array{k4By3, k16By9, k20By9}[dice.Range(0, 3)]); break;
            case 5: Running().SetPaused(true), Running().SetPaused(false); break;
            // Two of the eight numbers end here. The finger stays down, so later moves meet a drag
            // that is still open.
            default: Input::PointerDown(onCard), Input::PointerMove(anywhere());
        }
        Frames(dice.Range(1, 12));
    }
    // At least six of the 13 cards must have been played, or the random moves would have shown
    // little.
    EXPECT_LT(HandOf(0).size(), 8u);
    // Ends a press that may still be open, as the hand cannot be tidy while a card is held.
    Input::PointerCancel();
    Wait(1);
    Await("my turn", IsTimeToPlay);
    Wait(0.6);
    ExpectTidyHand();
    PlayRound();
}

}  // namespace
