/*
 * Checks the saved game from both sides: where play goes on after a kill at a chosen moment, and
 * what the stored text holds. The usual path is to start, play to some trick, note the position,
 * resume and compare. Other tests change the save or the settings by hand, or read the text
 * directly, to cover damaged saves, cleared and finished games and the short information shown
 * outside a game.
 */
#include "analytics/variable_manager.h"
#include "foundation/core/provider_manager.h"
#include "game/engine/hearts_states.h"
#include "support/game_test.h"
#include "support/unlocked_powerups.h"

namespace {

using testing::ElementsAre;

class SavedGame : public GameTest {
protected:
    // Stops as soon as play is active, so that the position can be compared with one noted at the
    // start of a trick.
    void ResumeUntilFirstLead(bool quitProperly = false) {
        Resume(quitProperly);
        PlayUntil([] { return Game().IsPlayActiveState(); });
    }
};

TEST_F(SavedGame, KilledInAnyTrickItGoesOnFromThatTricksStart) {
    Start();
    PlayUntilTrick(2, 0);
    for (int trick = 0; trick < 13; ++trick) {
        PlayUntilTrick(2, trick);
        const Position start = Now();
        // With a card down from each of the four seats, every hand differs from the noted one, so
        // only a real return to the trick's start can match.
        PlayUntil([] { return std::ranges::none_of(Now().played, &std::multiset<std::string>::empty); });
        // One trick of the thirteen is left through a proper quit, which has to lead to the same
        // position as a kill.
        ResumeUntilFirstLead(trick == 5);
        ASSERT_EQ(Now(), start);
    }

    // The round ends as it would have, and the cycle of passes goes on.
    PlayUntil([&] { return roundOver; });
    // Noted before the next round begins; the third round must show the same scores, both as it
    // runs and after a resume.
    const std::vector<int> scores = Game().GetPlayerGamePoints();
    PlayUntilTrick(3, 0);
    EXPECT_EQ(Game().CurrentPassDirection(), PassDirection::Across);
    const Position third = Now();
    EXPECT_EQ(third.gamePoints, scores);
    ResumeUntilFirstLead();
    EXPECT_EQ(Now(), third);
}

TEST_F(SavedGame, KilledBeforeThePassItHasTheSameDealToPassFrom) {
    Start();
    PlayUntil([] { return Game().CurrentRound() == 2 && Game().IsPassActiveState(); });
    Position dealt = Now();
    Resume();
    PlayUntil([] { return Game().IsPassActiveState(); });
    // While passing, a resumed game gives the turn to the round's starting player, whoever had it
    // at the cut. The other fields must match as they were.
    dealt.turn = Game().GetRoundStartPlayerID();
    EXPECT_EQ(Now(), dealt);
    EXPECT_EQ(Game().CurrentPassDirection(), PassDirection::Right);
    PlayUntilTrick(3, 0);
}

TEST_F(SavedGame, KilledAsSoonAsARoundHasBeenCountedItBeginsTheNext) {
    Start();
    PlayUntil([&] { return roundOver; });
    const std::vector<int> scores = Game().GetPlayerGamePoints();
    // The short info adds the round's points to the game's. If 5 points were still kept for the
    // round after being counted, it would show 5 too many.
    EXPECT_EQ(SaveManager::GetSaveGameShortInfo().playerScore, scores[0]);

    ResumeUntilFirstLead();
    EXPECT_EQ(Game().CurrentRound(), 2);
    EXPECT_EQ(Game().CurrentPassDirection(), PassDirection::Right);
    EXPECT_EQ(Game().GetPlayerGamePoints(), scores);
    EXPECT_TRUE(Game().IsFirstTrick());
    PlayUntilTrick(3, 0);
}

TEST_F(SavedGame, OnceItsEndIsAnnouncedNothingIsLeftToResume) {
    model.SetGameEndScore(1);
    Start();
    // Holds no value until the event comes, so an event that never came isn't taken for an empty
    // save.
    std::optional<std::string> stored;
    On(HeartsGameEvents::GameEndEvent, [&](const auto&) { stored = SaveManager::GetJson(); });
    PlayUntil([&] { return gameOver; });
    EXPECT_EQ(stored, "");
    // Gives the game time to finish its work after the announcement; a save written in that time
    // would show up after the restart.
    Wait(1);
    RestartWithoutQuit();
    EXPECT_FALSE(SaveManager::GetSaveGameShortInfo().haveSaveData);
}

TEST_F(SavedGame, AMoonShotCountsOnceWheneverTheGameIsKilled) {
    // In the order in which a game reaches them. At each, a resumed game could count the shot a
    // second time or miss it.
    const std::function<bool()> moments[] = {
        [] { return Game().GetPlayerRoundPoints()[0] == 26; },  // won, but not yet collected
        [] { return Game().HasMoonBeenShot(); },
        [] { return Game().AreHandsEmpty() && Game().IsRoundActiveState(); },  // played out, but not yet counted
    };
    for (const auto& moment : moments) {
        // Each moment gets a game of its own, without the save of the one before.
        SaveManager::ClearGameInfoStatic();
        DealTheMoon();
        TakeHumanSeat();
        Start();
        // Hearts first, so that the shot is made with tricks still to come.
        const auto playing = [](const std::function<bool()>& done) {
            // The condition is copied because the argument may be a temporary that is gone when
            // PlayUntil calls this. Each call offers the held cards in the listed order, and the
            // first legal one is played: under a lead of 2C, the hearts and QS are refused and AC
            // goes.
            return [done] {
                if (Game().IsPlayersTurn())
                    for (const char* id :
                         {"AH", "KH", "QH", "JH", "QS", "AC", "KC", "QC", "AS", "KS", "AD", "KD", "QD"})
                        if (Now().hands[0].contains(id)) Select({id});
                return done();
            };
        };
        PlayUntil(playing([] { return Game().IsPlayersTurn(); }));
        // From the second trick on AH can then be led at once, without waiting for somebody to
        // discard a heart.
        Game().SetIsHeartsBroken(true);
        PlayUntil(playing(moment));
        Resume();
        PlayUntil(playing([&] { return roundOver; }));
        EXPECT_THAT(Game().GetPlayerGamePoints(), ElementsAre(0, 26, 26, 26));
        EXPECT_EQ(SaveManager::Current().GetShootTheMoonCount(), 1);
    }
}

TEST_F(SavedGame, AMoonShotNotYetCollectedStaysTheShootersWhoeverTakesTheNextTrick) {
    Start();
    PlayUntilTrick(1, 11);
    // Puts the save into the gap between winning the last point and marking the shot: 26 points
    // for seat 1 and none for the others.
    for (int seat = 0; seat < 4; ++seat) SaveManager::Current().UpdatePlayerScoreOnRound(seat, seat == 1 ? 26 : 0);
    Preferences::SetInt("IsTestFlightBuildOverride", 1);
    Preferences::Flush();
    Resume();
    // Seat 2 is made to win the next trick, so that the shooter and the trick's winner are
    // different seats and can't be mixed up.
    Game().TrickHeartsState().SetTrickWinnerDebug(2);
    int shooter = -1;
    On(HeartsGameEvents::OnShootTheMoon, [&](const auto& args) { shooter = args.TrickWinner; });
    PlayUntilTrick(1, 12);
    EXPECT_EQ(Game().CurrentPlayerIndex(), 2);
    EXPECT_EQ(shooter, 1);
    // Once the shot has been dealt with, the shooter's 26 round points are gone.
    EXPECT_EQ(Game().GetPlayerRoundPoints()[1], 0);
}

TEST_F(SavedGame, AResumedRoundDoesNotWaitForTheOfferOfANewHand) {
    Start();
    PlayUntilTrick(1, 3);
    Resume();
    UnlockedPowerups powerups;
    // Registered after the resume, so that only the resumed round meets it. Reaching the next
    // trick is the whole check, for a round waiting for an answer would not get there.
    ProviderManager::RegisterManager<IPowerupManager>(powerups.manager);
    PlayUntilTrick(1, 4);
}

TEST_F(SavedGame, OneThatMakesNoSenseIsANewGame) {
    Start();
    PlayUntilTrick(1, 3);
    const std::string sound = SaveManager::GetJson();
    const auto quoted = [](const std::string& id) { return '"' + id + '"'; };
    const std::string mine = quoted(HandOf(0)[0]), theirs = quoted(HandOf(1)[0]);

    // Each text breaks something else: half a text, wrong shapes, an unknown card in place of a
    // real one or beside it, one card in two hands, a player index from 10 to 13, numbers near
    // overflow or out of range, two seats in one place. A replacement that found nothing would
    // leave the save sound, and the first expectation in the loop would fail.
    for (const std::string& text :
         {sound.substr(0, sound.size() / 2), std::string("{}"), std::string("[1]"), ReplaceAll(sound, mine, "\"1X\""),
          ReplaceAll(sound, mine, theirs), ReplaceAll(sound, mine, mine + ",\"1X\""),
          ReplaceAll(sound, "\"currentPlayerIndex\":", "\"currentPlayerIndex\":1"),
          ReplaceAll(sound, "\"round\":1", "\"round\":2147483647"),
          ReplaceAll(sound, "\"scoreOnGame\":0", "\"scoreOnGame\":2147483647"),
          ReplaceAll(sound, "\"shotTheMoonCount\":0", "\"shotTheMoonCount\":-1"),
          ReplaceAll(sound, "\"passDirection\":0", "\"passDirection\":7"),
          ReplaceAll(sound, "\"placePlayerOnTable\":3", "\"placePlayerOnTable\":2")}) {
        SCOPED_TRACE(text);
        Preferences::SetString(SaveManager::keyHeartsGameStateSaveData, text);
        EXPECT_FALSE(SaveManager::GetSaveGameShortInfo().haveSaveData);
        Start();
        // Each is also content with an empty list, so a text that logs no error passes.
        EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("two different hand containers")));
        PlayUntil([] { return Game().IsPlayActiveState(); });
        EXPECT_EQ(HandOf(0).size(), 13u);
    }
}

TEST_F(SavedGame, OnceClearedItStaysClearedThoughTheGameRunsOn) {
    Start();
    PlayUntilTrick(1, 3);
    SaveManager::ClearGameInfoStatic();
    // The rest of the round, a new deal and another trick go by, and none of them may write a save
    // again.
    PlayUntilTrick(2, 1);
    EXPECT_EQ(SaveManager::GetJson(), "");
}

TEST_F(SavedGame, AnUnknownSetOfModesIsTheUsualOne) {
    VariableManager::Pin("gameModeCount", std::string("three_modes"));
    // Has to follow the pin, because the defaults are chosen from the pinned value.
    GameData::SetupDefaultValue();
    Start();
    PlayUntilTrick(1, 0);
    EXPECT_EQ(SaveManager::GetSaveGameShortInfo().gameModeCount, "full_hearts_only");
    EXPECT_EQ(SaveManager::GetSaveGameShortInfo().gameModeName, "PLAY HEARTS");
}

TEST_F(SavedGame, KeepsItsFormatAndTellsTheLobbyWhatItIs) {
    VariableManager::Pin("gameModeCount", std::string("quick_and_full_hearts"));
    GameData::SetupDefaultValue();
    EXPECT_EQ(GameData::currentGameInfoForPlay->maxScore, 25);
    SaveManager& save = Spawn<SaveManager>();
    save.Initialize();
    save.AddPlayerScoreOnGame(0, 12);
    save.UpdatePlayerScoreOnRound(0, 5);
    // A loss greater than the score ends at 0: the text below has 0 for seat 1, not -20.
    save.AddPlayerScoreOnGame(1, -20);

    // Pins the names and the order of the fields, so that a change to the stored format can't go
    // unnoticed. The comparison ends within seat 1, after the clamped score.
    EXPECT_THAT(
        SaveManager::GetJson(),
        testing::StartsWith(
            R"({"saveData":{"leagueId":"difficultyLevel01","gameModeName":"QUICK GAME",)"
            R"("gameModeCount":"quick_and_full_hearts","round":1,"trick":0,"isHeartsBroken":false,"shotTheMoon":false,)"
            R"("shotTheMoonCount":0,"currentPlayerIndex":0,"saveStateGame":0,"passDirection":0,"listPlayerContainers":)"
            R"([{"placePlayerOnTable":0,"handContainer":[],"scoreOnRound":5,"scoreOnGame":12,"takedQueenSpades":false,)"
            R"("tricksContainer":[]},{"placePlayerOnTable":1,"handContainer":[],"scoreOnRound":0,"scoreOnGame":0,)"));
    const SaveGameShortInfo info = SaveManager::GetSaveGameShortInfo();
    EXPECT_EQ(info.gameModeName, "QUICK GAME");
    // 12 points from the game and 5 from the round.
    EXPECT_EQ(info.playerScore, 17);
}

}  // namespace
