/*
 * Checks that the events of a hearts game, its table and its shop end up as the right counts in
 * PlayFabManager. The first tests own a StatisticsManager, write results into a game without
 * playing it and post notifications by hand, then read the counts back. The later ones play cards
 * on a TableStage and cut the game off at awkward moments, where a count could get lost or be made
 * twice. The longest one plays a whole game beside an independent Onlooker, whose tally is looked
 * up by words from the challenge titles and compared with the statistic that each challenge names.
 */
#include "backend/catalog_records.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "challenges/statistics/dynamic_statistics_tracking_manager.h"
#include "challenges/statistics/statistic_extension.h"
#include "challenges/statistics/statistic_strategy_utils.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "game/engine/card_commands.h"
#include "game/model/game_event_args.h"
#include "stage/table_stage.h"
#include "store/purchase_manager.h"
#include "support/game_test.h"
#include "table/cards/card.h"
#include "table/cards/card_container.h"
#include "table/cards/level_info.h"
#include "table/hearts_game_events.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using Counts = std::map<std::string, int>;
using Trackers = DynamicStatisticsTrackingManager;

namespace {

// Only the listed keys are checked, so a count that must stay untouched has to be listed with its
// 0. The loop goes on after a mismatch, and the streamed key tells which count was wrong.
void ExpectCounts(const Counts& expected) {
    for (const auto& [key, count] : expected) EXPECT_EQ(PlayFabManager::GetStatistic(key), count) << key;
}

class StatisticsTest : public GameTest {
protected:
    StatisticsTest() { statistics.Initialize(); }

    // The human is the first of the four.
    void EndGame(std::array<int, 4> scores, int round = 4) {
        // The result has to be in the game before the notification goes out, because the game
        // itself is the payload. Scores are picked by seat ID, not by the order of the seats.
        for (PlayerInfo& seat : Game().PlayerInfos()) seat.RestoreScores(0, scores[seat.ID()]);
        Game().SetCurrentRound(round);
        Tell("GameEndedNotification", &Game());
    }
    // The payload travels as std::any, so its exact type matters: an int can't be cast to a struct
    // that a listener looks for.
    void Tell(std::string_view name, std::any data = {}) {
        NotificationManager::PostNotification(this, name, std::move(data));
    }

    // The human's score comes first and lower is better: the 20 in kSecond has one score below it,
    // the 50 in kLast has three.
    static constexpr std::array<int, 4> kWon{10, 20, 30, 50}, kSecond{20, 10, 30, 50}, kLast{50, 10, 20, 30};
    StatisticsManager statistics;
};

TEST_F(StatisticsTest, OnlyGainsAndSetValuesAreAnnouncedOnceTheyCanBeRead) {
    std::vector<std::string> heard;
    statistics.OnPositiveIncrementStatistic.Add(this, [&](const std::string& key, int gain) {
        // The value is read back inside the callback, so the text comes out right only if the new
        // value is stored before the event is raised.
        heard.push_back(Format("{0} +{1} = {2}", key, gain, statistics.GetStatisticByKey(key)));
    });
    statistics.OnSetStatistic.Add(this, [&](const std::string& key, std::int64_t value) {
        heard.push_back(Format("{0} set {1} = {2}", key, value, statistics.GetStatisticByKey(key)));
    });
    // A change of 0 is no gain and -5 is a loss, so neither is heard. The loss still counts: 0 + 3
    // + 2 - 5 leaves "a" at 0.
    for (const int change : {0, 3, 2, -5}) statistics.IncrementStatisticByKey("a", change);
    statistics.IncrementStatisticByKey("b", 7);
    statistics.SetStatisticValueByKey("b", 2);
    // High scores are kept apart from plain values: this 9 is not announced and "b" stays at 2.
    statistics.SetHighScoreStatisticValueByKey("b", 9);

    EXPECT_THAT(heard, ElementsAre("a +3 = 3", "a +2 = 5", "b +7 = 7", "b set 2 = 2"));
    ExpectCounts({{"a", 0}, {"b", 2}});
}

TEST_F(StatisticsTest, EqualScoresShareThePlace) {
    Start();
    // The place is the number of players with a strictly lower score, counted from 0. For {45, 30,
    // 30, 60} two scores lie below 45, which gives 2 although those two share the first place.
    const std::pair<std::array<int, 4>, int> cases[] = {
        {{30, 30, 45, 60}, 0}, {{45, 30, 30, 60}, 2}, {{60, 30, 30, 45}, 3}, {{7, 7, 7, 7}, 0}, {{40, 25, 25, 40}, 2}};
    for (const auto& [scores, place] : cases) {
        EndGame(scores);
        EXPECT_EQ(StatisticStrategyUtils::GetPlayerPlacement(Game()), place) << scores[0];
    }
}

TEST_F(StatisticsTest, ResultsAreCountedInAllAndByLeagueAndAForfeitOnlyAsALoss) {
    Start();
    Game().SetLeagueId("difficultyLevel03");
    // The order matters for the runs. The last place leaves both at 0, the win makes them 1 and 1,
    // the second place 2 and 0. The forfeit then adds a third loss, but no completed game, and it
    // leaves the run of 2 alone.
    for (const auto& scores : {kLast, kWon, kSecond}) EndGame(scores);
    Tell("GameForfeitedNotification", &Game());

    ExpectCounts({{"GameCompletionCounter", 3},
                  {"TotalWinCount", 1},
                  {"TotalLoseCount", 3},
                  {"PlaceAtLeast2ndGamesCount", 2},
                  {"PlaceAtLeast2ndGamesInRowCount", 2},
                  {"WinGamesInRowCount", 0}});
    EXPECT_EQ(StatisticExtension::TotalWinCountInLeague(statistics, "difficultyLevel03"), 1);
    EXPECT_EQ(StatisticExtension::TotalLossCountInLeague(statistics, "difficultyLevel03"), 3);
}

TEST_F(StatisticsTest, AShorterRunDoesNotReplaceABestThatWaitsForTheSync) {
    Start();
    // Three wins make a best of 3, the lost game ends that run and the last win starts a new one
    // of 1, which must not overwrite the 3.
    for (const auto& scores : {kWon, kWon, kWon, kLast, kWon}) EndGame(scores);
    ExpectCounts({{"WinGamesInRowCount", 1}});
    EXPECT_EQ(PlayFabManager::GetHighScoreStatistic("WinGamesInRowMaxCount"), 3);
}

TEST_F(StatisticsTest, WinsRememberTheFewestTheMostAndTheLastRounds) {
    Start();
    for (const int rounds : {5, 8, 3, 4}) EndGame(kWon, rounds);
    // A second place is no win. If it were taken for one, its single round would pull the fewest
    // from 3 to 1 and replace the 4 as the last.
    EndGame(kSecond, 1);
    ExpectCounts({{"WinGameInRoundsMinCount", 3}, {"LastWinGameInRoundsNumber", 4}});
    EXPECT_EQ(PlayFabManager::GetHighScoreStatistic("WinGameInRoundsMaxCount"), 8);
}

TEST_F(StatisticsTest, AMoonShotTakesEveryCardAndIsARoundWithoutPoints) {
    DealTheMoon();
    Start();
    PlayUntil([&] { return roundOver || gameOver; });
    // Thirteen tricks bring in the whole deck. Face cards are jacks, queens and kings, 3 in each
    // of 4 suits, so the aces are not among the 12.
    ExpectCounts({{"ShootTheMoonCount", 1},
                  {"WinTricksCount", 13},
                  {"AvoidTricksCount", 0},
                  {"CollectHeartsCount", 13},
                  {"CollectFaceCardsCount", 12},
                  {"TotalPlayRoundCount", 1},
                  {"CollectZeroPointRoundsCount", 1},
                  {"CollectZeroPointRoundsInRowCount", 1}});
}

TEST_F(StatisticsTest, VideosPowerUpsOffersAndGemsAreCountedAndOtherDataIsPassedOver) {
    Tell("AdManager.rewardedVideoCompleted");
    // A video is counted some time after its notification, each on its own. At the first check 2.1
    // seconds have passed since the first video and 1.1 since the second, so the count is 1. One
    // second later the second is in as well.
    Wait(1);
    Tell("AdManager.rewardedVideoCompleted");
    // The 2 that comes along is not added up: the notification counts as one use.
    Tell("ReDealBalanceUpdated", 2);
    Tell("ShowSubscriptionOfferNotification");
    Tell("pfm:currencySpent", PurchaseManager::CurrencySpent{{"CN", 7}, {"GM", 100}});
    // These names are posted with an int in place of their usual data. The gems stay at 100 and
    // the moon count at 0.
    for (const char* name : {"pfm:currencySpent", "TrickCollected", "ShootTheMoonNotification"}) Tell(name, 5);
    Wait(1.1);
    ExpectCounts({{"WatchRVCount", 1},
                  {"PowerUpUsed_ReDeal", 1},
                  {"PowerUpUsed_PointBlocker", 0},
                  {"ShowSubscriptionOfferCount", 1},
                  {"TotalSpentGems", 100},
                  {"ShootTheMoonCount", 0}});
    Wait(1);
    ExpectCounts({{"WatchRVCount", 2}});
}

TEST_F(StatisticsTest, TrackersFallBackToAllTimeAndCountCoinsButNoGems) {
    // With false the tracker of exactly this name is asked for, which is null until it is
    // activated. With true "allTime" steps in for it.
    EXPECT_EQ(Trackers::GetTracker("challenge", false), nullptr);
    EXPECT_EQ(Trackers::GetTracker("challenge", true), Trackers::GetTracker("allTime", false));
    Tell("purchaseCompleted", CatalogItem{.VirtualCurrencyPrices = {{"CN", 250}}});
    Wait(2);
    // The tracker starts here, so neither the 250 coins nor the 2 seconds from before belong to
    // it. The 9 gems paid afterwards are no coins, so it stays at 0.
    Trackers::ActivateTracker("level");
    Tell("purchaseCompleted", CatalogItem{.VirtualCurrencyPrices = {{"GM", 9}}});

    EXPECT_EQ(Trackers::GetTracker("allTime", false)->CoinsSpent, 250);
    EXPECT_EQ(Trackers::GetTracker("level", true)->CoinsSpent, 0);
    EXPECT_EQ(Trackers::GetTracker("level", true)->RealTimePassed(), 0s);
}

using StatisticsAtTableTest = TableStage;

TEST_F(StatisticsAtTableTest, ATrickOfTheHumansCountsBySuitAndFace) {
    // Nobody can follow the king of clubs, so it takes one club, two hearts and one spade. The
    // king is the only face card, and the hearts keep the round from being one without points.
    SitDown({.hands = {"KC", "5H", "9H", "2S"}});
    PlayRound();
    Await("the scores", [] { return PlayFabManager::GetStatistic("TotalPlayRoundCount") > 0; });
    ExpectCounts({{"WinTricksCount", 1},
                  {"CollectClubsCount", 1},
                  {"CollectHeartsCount", 2},
                  {"CollectSpadesCount", 1},
                  {"CollectDiamondsCount", 0},
                  {"CollectFaceCardsCount", 1},
                  {"AvoidHeartsCount", 0},
                  {"CollectZeroPointRoundsCount", 0}});
}

TEST_F(StatisticsAtTableTest, TricksAndTheRoundCountOnceThoughTheGameIsCutOffAfterEach) {
    // Seat 1 leads the ace of spades and the human has to follow with the queen. On the king of
    // spades the human can only throw 5H, which breaks hearts. Both tricks go to seat 1, so the
    // human ends without a point.
    SitDown({.hands = {"QS 5H", "AS KS", "3S 4S", "6S 7S"}, .leader = 1});
    PlayCard("QS");
    Await("the trick", [] { return PlayFabManager::GetStatistic("AvoidTricksCount") == 1; });
    ComeBack(false);
    PlayRound();
    Await("the scores", [] { return PlayFabManager::GetStatistic("TotalPlayRoundCount") > 0; });
    ComeBack(false);
    // The round was already counted before the game was cut off, so this leaves time for a wrong
    // second count to show up.
    Wait(3);
    ExpectCounts({{"AvoidTricksCount", 2},
                  {"AvoidHeartsCount", 1},
                  {"BreakHeartsCount", 1},
                  {"AvoidQueenOfSpadesCount", 1},
                  {"PlayQueenOfSpadesLoseCount", 1},
                  {"WinTricksCount", 0},
                  {"TotalPlayRoundCount", 1},
                  {"CollectZeroPointRoundsCount", 1}});
}

TEST_F(StatisticsAtTableTest, ATrickThatIsCutOffBeforeItIsCollectedStillCounts) {
    SitDown({.hands = {"AS 5H", "2S KS", "3S 4S", "6S 7S"}});
    PlayCard("AS");
    // Tricks are numbered from 0, so 12 is the last. The number moves on while the four cards
    // still lie in CollectContainer, and the assertion below makes sure that the cut falls into
    // this gap.
    Await("the trick's end", [] { return Game().CurrentTrick() == 12; });
    ASSERT_EQ(Game().Pawn(0).CollectContainer().Cards().size(), 4u);
    ComeBack(false);
    ASSERT_THAT(HandOf(0), ElementsAre("5H"));
    ExpectCounts({{"WinTricksCount", 1}, {"CollectSpadesCount", 4}});
}

TEST_F(StatisticsAtTableTest, ALastTrickThatIsPlayedAgainCountsOnce) {
    SitDown({.hands = {"2C", "3H", "4H", "5H"}});
    PlayCard("2C");
    Await("the trick", [] { return PlayFabManager::GetStatistic("WinTricksCount") == 1; });
    // The only trick is open again after the cut and 2C is back in the hand, so the same card and
    // the same trick happen twice for one count.
    ComeBack(false);
    PlayCard("2C");
    Await("the scores", [] { return PlayFabManager::GetStatistic("TotalPlayRoundCount") > 0; });
    ExpectCounts({{"StartRoundWith2ClubsCount", 1}, {"WinTricksCount", 1}, {"CollectHeartsCount", 3}});
}

TEST_F(StatisticsAtTableTest, HeartsThatAreBrokenAgainAfterAKillCountOnce) {
    SitDown({.hands = {"5H 6H", "AS KS", "3S 4S", "6S 7S"}, .leader = 1});
    // Seat 1 leads spades, of which the human has none, so 5H breaks hearts. The first pass cuts
    // the game off right after the card, and the second plays it again.
    for (const bool isCutOff : {true, false}) {
        PlayCard("5H");
        if (isCutOff) ComeBack(false);
    }
    ExpectCounts({{"BreakHeartsCount", 1}});
}

// Somebody who watches the cards fall and keeps a tally under the words of the challenges' titles.
struct Onlooker {
    // Cards have to come in the order of play, since the first one sets the suit. Nothing is
    // counted before the fourth, so a trick that is cut off leaves no trace in the tally.
    void See(int seat, const std::string& card) {
        trick.push_back({seat, card});
        if (trick.size() < 4) return;
        // Only a higher card of the same suit replaces the led one, so a discard never wins: with
        // 5H led, 6H beats it and AS does not.
        Play best = trick[0];
        for (const Play& play : trick)
            if (play.card.back() == best.card.back() && Height(play.card) > Height(best.card)) best = play;
        for (const Play& play : std::exchange(trick, {})) Count(play, best.seat);
        ++tally[best.seat == 0 ? "Take {n} tricks" : "others take {n} tricks"];
    }

    struct Play {
        int seat;
        std::string card;
    };
    // A ten begins with '1', which therefore stands between 9 and J. The result runs from 0 for a
    // two to 12 for an ace.
    static std::size_t Height(const std::string& card) { return std::string_view("234567891JQKA").find(card[0]); }

    void Count(const Play& play, int taker) {
        const char suit = play.card.back();
        const bool queen = play.card == "QS", byMe = play.seat == 0, mine = taker == 0;
        // Adding false still creates the entry with 0, so a challenge for something that never
        // happened finds its line too.
        tally["others take {n} hearts"] += !mine && suit == 'H';
        tally["another player take the queen"] += !mine && queen;
        tally["Lose a trick in which you play the queen"] += !mine && queen && byMe;
        tally["{n} clubs in your"] += mine && suit == 'C';
        tally["{n} diamonds in your"] += mine && suit == 'D';
        tally["{n} spades in your"] += mine && suit == 'S';
        tally["jacks, queens or kings"] += mine && std::string_view("JQK").find(play.card[0]) != std::string::npos;
        tally["with the two of clubs"] += byMe && play.card == "2C";
        // The order of the conditions matters: the first heart of a round sets the flag whoever
        // plays it, and only then is the player looked at.
        tally["who breaks hearts"] += suit == 'H' && !std::exchange(heartsBroken, true) && byMe;
        points[taker] += queen ? 13 : suit == 'H';
        // The 52nd counted card ends a round. The lines below then settle it and clear the points
        // and the broken hearts for the next.
        if (++cards % 52 != 0) return;
        ++tally["Play {n} rounds"];
        // If somebody has all 26 points, only the shooter's round is one without points: {26, 0,
        // 0, 0} counts for the human, {0, 26, 0, 0} does not.
        tally["with no points"] += std::ranges::count(points, 26) ? points[0] == 26 : points[0] == 0;
        points = {};
        heartsBroken = false;
    }

    Counts tally;
    std::vector<Play> trick;
    std::array<int, 4> points{};
    int cards = 0;
    bool heartsBroken = false;
};

// The lowest, or the most dangerous when the suit can't be followed.
std::string CautiousCard(const std::vector<std::string>& legal, const std::vector<Onlooker::Play>& trick) {
    // When the led suit can be followed, the legal cards are all of that suit, so the first one
    // speaks for the rest.
    if (trick.empty() || trick[0].card.back() == legal[0].back()) return std::ranges::min(legal, {}, Onlooker::Height);
    // The queen of spades weighs 10 + 40 = 50, hearts 20 to 32 and other cards at most 12, so she
    // is thrown first, then the highest heart.
    return std::ranges::max(legal, {}, [](const std::string& card) {
        return Onlooker::Height(card) + (card == "QS" ? 40 : card.back() == 'H' ? 20 : 0);
    });
}

TEST_F(StatisticsAtTableTest, EveryChallengeCountsWhatItsTitleSaysAlsoInAResumedGame) {
    Onlooker onlooker;
    const auto watch = [&] {
        Hearts::NotificationManager::AddObserverToEvent(
            HeartsGameEvents::OnCardPlayed, this, [&](Sender, const CardPlayedEventArgs& args) {
                onlooker.See(args.PlayCardCommand.PlayerID, args.PlayCardCommand.CardID);
            });
    };
    PrepareAccount({.games = 3});
    SitDown({.seed = 5, .endScore = 40});  // a game in which everything asked for happens
    watch();
    PassThreeCards();
    for (int i = 0; i < 4; ++i) PlayCard();
    Await("my turn", IsTimeToPlay);
    ComeBack(false);
    Await("my turn", IsTimeToPlay);
    // The trick that was cut off is played again.
    onlooker.trick.clear();
    // These cards fell before the watch was put on again. Going up from seat 1 gives the order of
    // play, because whoever plays before the human sits between the leader and seat 0.
    for (int seat = 1; seat < 4; ++seat)
        for (const std::string& card : CardIDs(Game().Pawn(seat).PlayContainer().Cards())) onlooker.See(seat, card);
    watch();
    while (true) {
        Await("something to do", [this] { return IsTimeToPass() || IsTimeToPlay() || IsRoundOver(); });
        if (IsTimeToPass()) {
            PassThreeCards();
        } else if (IsTimeToPlay()) {
            PlayCard(CautiousCard(LegalCards(), onlooker.trick));
        }
        if (!IsRoundOver()) continue;
        Await("the round's end", [this] { return Game().IsGameOver() || CanTap("CONTINUE"); });
        if (Game().IsGameOver()) break;
        ContinueToNextRound();
        Await("the deal", [] { return !Game().AreHandsEmpty(); });
    }
    Wait(1);

    const std::vector<int> scores = Game().GetPlayerGamePoints();
    const auto ahead = std::ranges::count_if(scores, [&](int score) { return score < scores[0]; });
    Counts& tally = onlooker.tally;
    tally["first or second"] = ahead <= 1;
    tally["Win a game"] = ahead == 0;
    // Three games come with the account and this one is added. The "$" marks the end of a title,
    // so these words match only where the title ends with them.
    tally["Finish a game$"] = tally["Finish {n} games$"] = 3 + 1;
    const ChallengeGroup& group = *ChallengeManager::Instance()->Challenges();
    for (const auto* list : {&group.standard, &group.random})
        for (const Challenge& challenge : *list) {
            const auto seen = std::ranges::find_if(
                tally, [&](const auto& line) { return (challenge.title + "$").find(line.first) != std::string::npos; });
            // A title that contains none of the tally's words ends the test, so a challenge with a
            // new kind of title needs its own line in the tally.
            ASSERT_NE(seen, tally.end()) << "The Onlooker has yet to count: " << challenge.title;
            EXPECT_EQ(PlayFabManager::GetStatistic(challenge.parameters.at("statisticKey")), seen->second)
                << challenge.title;
        }
}

TEST_F(StatisticsAtTableTest, AFinishedGameAddsItsTimeToEveryTrackerForGood) {
    // The ace takes four hearts, which brings seat 1 from 49 to 53 and ends the game after one
    // trick.
    SitDown({.hands = {"2H", "AH", "3H", "4H"}, .gameScores = {0, 49, 0, 0}});
    Await("the turn", IsTimeToPlay);
    Trackers::ActivateTracker("challenge");
    Root().roundAndGameTimer.SetGameTime(300);
    PlayToGameEnd();
    ComeBack(false);
    for (const char* name : {"allTime", "challenge"}) {
        const Duration played = Trackers::GetTracker(name, false)->GameTimePassed;
        EXPECT_TRUE(played >= 300s && played < 315s) << name << " " << played.count();
    }
}

}  // namespace
