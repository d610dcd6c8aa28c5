/*
 * Seats four players at a table with chosen hands and checks what is told and shown about their
 * cards. One test compares the report on each trick with the cards lying on the table at that
 * moment. The other samples the glow of the human's hand frame by frame.
 */
#include "engine/ui/canvas.h"
#include "stage/table_stage.h"
#include "table/hearts_game_events.h"

namespace {

using ShownCards = TableStage;

TEST_F(ShownCards, AFullTrickTellsWhatTheLosersGaveAway) {
    SitDown({.hands = {"AC KC QC JH", "2C 2D QS 3D", "3C 10H 4D 5D", "4C 6D 7D 8D"}});
    std::vector<std::pair<bool, bool>> told, lying;
    Hearts::NotificationManager::AddObserverToEvent(
        HeartsGameEvents::TrickEndFullInfoEventArgs, this, [&](Sender, const TrickEndFullInfoEventArgs& args) {
            told.emplace_back(args.IsTrickHavePoint(), args.IsTrickHaveQS());
            const bool queen = Game().TableHaveThisCard("QS");
            // QS and 10H are the only point cards dealt to the losers. Both may fall in one trick,
            // so points without the queen aren't demanded below.
            lying.emplace_back(queen || Game().TableHaveThisCard("10H"), queen);
        });
    PlayRound();

    // The human wins every trick, so the jack of hearts is never a loser's card.
    EXPECT_EQ(told, lying);
    EXPECT_THAT(told, testing::IsSupersetOf({std::pair(false, false), std::pair(true, true)}));
}

TEST_F(ShownCards, TheGlowRunsFromTheLastCardToTheFirstAndEndsAtOnce) {
    SitDown({.hands = {"AC KC QC", "2C 2D QS", "3C 10H 4D", "4C 6D 7D"}});
    Await("my turn", IsTimeToPlay);
    std::vector<std::string> stages;  // one mark for each card of the hand
    Game().GetHumanPlayerInfo()->SetCardsGlowing(0.2f, 1, 0.5f, 0.1f);
    for (int frame = 0; frame < 180; ++frame, Frames()) {
        std::string lit;
        for (const std::string& id : HandOf(0))
            lit += CardOnScreen(id)->FindChild("Body")->FindChild("Glow")->Get<CanvasGroup>()->alpha > 0.5f ? '*' : '-';
        // Only changes are kept, so the result doesn't depend on how many frames a stage lasts.
        if (stages.empty() || stages.back() != lit) stages.push_back(lit);
    }
    // Cards going out one after another would add a stage such as "**-" before the last.
    EXPECT_THAT(stages, testing::ElementsAre("---", "--*", "-**", "***", "---"));
}

}  // namespace
