// Keeps the score from the cards that are played, and the statistics from that.

#include "foundation/core/notification_manager.h"
#include "game/engine/hearts_game.h"
#include "game/model/game_data.h"
#include "game/model/save_manager.h"
#include "season/ledger_books.h"
#include "table/hearts_game_events.h"
#include "ui/dialogs/stock_dialogs.h"

namespace season {
namespace {

constexpr int kHuman = 0, kAllPoints = 26;
constexpr std::size_t kSeats = 4, kTricks = 13;

char SuitOf(const Play& play) { return play.card.back(); }
std::size_t RankOf(const Play& play) { return std::string_view("234567891JQKA").find(play.card.front()); }
bool IsFace(const Play& play) { return std::string_view("JQK").find(play.card.front()) != std::string_view::npos; }
int CountOf(const Trick& trick, char suit) { return static_cast<int>(std::ranges::count(trick, suit, SuitOf)); }
bool HoldsQueen(const Trick& trick) { return std::ranges::count(trick, "QS", &Play::card) > 0; }

int WinnerOf(const Trick& trick) {
    const auto strength = [&](const Play& play) { return SuitOf(play) == SuitOf(trick[0]) ? RankOf(play) + 1 : 0; };
    return std::ranges::max_element(trick, {}, strength)->seat;
}

Scores PointsTaken(const std::vector<Trick>& tricks) {
    Scores points{};
    for (const Trick& trick : tricks) points[WinnerOf(trick)] += CountOf(trick, 'H') + 13 * HoldsQueen(trick);
    return points;
}

bool IsMoon(const Scores& taken) { return std::ranges::count(taken, kAllPoints) > 0; }

Scores RoundScores(const ScoreSheet& sheet) {
    Scores points = PointsTaken(sheet.tricks);
    if (IsMoon(points))
        for (int& seat : points) seat = kAllPoints - seat;
    return points;
}

Scores GameScores(const ScoreSheet& sheet) {
    Scores scores = RoundScores(sheet);
    for (std::size_t seat = 0; seat < kSeats; ++seat) scores[seat] += sheet.before[seat];
    scores[kHuman] -= sheet.blocked;
    return scores;
}

int MoonsOf(const ScoreSheet& sheet) { return sheet.moons + IsMoon(PointsTaken(sheet.tricks)); }

std::map<std::string, int> StatisticsOf(const Trick& trick) {
    if (WinnerOf(trick) == kHuman)
        return {{"WinTricksCount", 1},
                {"CollectClubsCount", CountOf(trick, 'C')},
                {"CollectDiamondsCount", CountOf(trick, 'D')},
                {"CollectHeartsCount", CountOf(trick, 'H')},
                {"CollectSpadesCount", CountOf(trick, 'S')},
                {"CollectFaceCardsCount", std::ranges::count_if(trick, IsFace)}};
    return {{"AvoidTricksCount", 1},
            {"AvoidHeartsCount", CountOf(trick, 'H')},
            {"AvoidQueenOfSpadesCount", HoldsQueen(trick)},
            {"PlayQueenOfSpadesLoseCount", std::ranges::find(trick, kHuman, &Play::seat)->card == "QS"}};
}

class TableClerk : public Clerk {
public:
    explicit TableClerk(Books& books) : Clerk(books) {
        using Events = HeartsGameEvents;
        Watch(Events::OnGameInitialized, [this](const auto& args) { SitDown(*args.Game); });
        Watch(Events::OnCardsDealt, [this](const auto& args) { OnDeal(args.PlayerHands.at(kHuman).size()); });
        Watch(Events::OnCardPlayed, [this](const auto& args) {
            OnPlay({args.PlayCardCommand.PlayerID, args.PlayCardCommand.CardID});
        });
        Watch(Events::TrickEndEvent, [this](const auto&) { OnTrickOver(); });
        Watch(Events::RoundEndEvent, [this](const auto& args) { OnRoundOver(args.GamePoints, false); });
        Watch(Events::GameEndEvent, [this](const auto& args) { OnRoundOver(args.GamePoints, true); });
        Watch(Events::OnShootTheMoon, [this](const auto&) { CountMoon(); });
        NotificationManager::AddObserver("PointBlockerBalanceUpdated", this, [this](const Notification&) {
            Sheet().blocked = RoundScores(Sheet())[kHuman];
        });
    }

    void OnUsed(SceneObject& control, const std::string& words) override {
        if (words == "FORFEIT" && control.GetAbove<ConfirmationCanvas>() && std::exchange(_isPlaying, false))
            CountResult(false);
    }

    void OnEnd(bool) override { LeaveTable(); }
    void BeforeAudit() override { LeaveTable(); }

private:
    template <class Event, class F>
    void Watch(Event& event, F handler) {
        Hearts::NotificationManager::AddObserverToEvent(event, this,
                                                        [handler](Sender, const auto& args) { handler(args); });
    }

    ScoreSheet& Sheet() const { return Own().sheet; }

    void SitDown(const HeartsGame& game) {
        LeaveTable();
        _isPlaying = true;
        const GameInfoForPlay& asked = *GameData::currentGameInfoForPlay;
        // The guided game counts once, however often it has to be begun.
        if (asked.isNewGame || Own()["TotalGameStartedCount"] == 0) Own().Add("TotalGameStartedCount");
        if (asked.isNewGame || !SaveManager::Current().GetIsGameLoadState())
            Sheet() = {.league = asked.leagueId, .endScore = game.Model().GameEndScore()};
    }

    void LeaveTable() { _trick.clear(); }

    // A resumed round goes on from the last trick that was saved. What is played again doesn't count again.
    void OnDeal(std::size_t cards) {
        ScoreSheet& sheet = Sheet();
        if (cards == kTricks && sheet.tricks.size() == kTricks)
            sheet = {sheet.league, sheet.endScore, sheet.rounds + 1, MoonsOf(sheet), GameScores(sheet)};
        if (kTricks - cards > sheet.tricks.size())
            return books.Complain(
                Format("a round goes on with {0} cards after {1} tricks", cards, sheet.tricks.size()));
        sheet.tricks.resize(kTricks - cards);
    }

    void OnPlay(Play play) {
        const auto holdsHearts = [](const Trick& trick) { return CountOf(trick, 'H') > 0; };
        const bool areHeartsBroken = holdsHearts(_trick) || std::ranges::any_of(Sheet().tricks, holdsHearts);
        CountOnce("BreakHeartsCount", play.seat == kHuman && SuitOf(play) == 'H' && !areHeartsBroken);
        CountOnce("StartRoundWith2ClubsCount", play.seat == kHuman && play.card == "2C");
        _trick.push_back(std::move(play));
    }

    void OnTrickOver() {
        const bool isLast = Sheet().tricks.size() + 1 == kTricks;
        if (!isLast || Sheet().counted.insert("the last trick").second)
            for (const auto& [name, amount] : StatisticsOf(_trick)) Own().Add(name, amount);
        Sheet().tricks.push_back(std::exchange(_trick, {}));
    }

    void CountMoon() const { CountOnce("ShootTheMoonCount", PointsTaken(Sheet().tricks)[kHuman] == kAllPoints); }

    void CountOnce(const std::string& name, bool happens) const {
        Own().Add(name, happens && Sheet().counted.insert(name).second);
    }

    void OnRoundOver(const std::vector<int>& shownScores, bool endsGame) {
        CountMoon();
        const int points = RoundScores(Sheet())[kHuman];
        Own().Add("TotalPlayRoundCount");
        Own().Add("TotalRoundPoints", points);
        Own().Add("CollectZeroPointRoundsCount", points == 0);
        CountRun("CollectZeroPointRoundsInRow", points == 0);

        const Scores scores = GameScores(Sheet());
        if (!std::ranges::equal(scores, shownScores) || endsGame != (std::ranges::max(scores) >= Sheet().endScore)) {
            books.Complain(Format("the game to {0} {1} at {2}, the player counts {3}", Sheet().endScore,
                                  endsGame ? "ends" : "goes on", Json::From(shownScores).Dump(),
                                  Json::From(scores).Dump()));
            for (std::size_t seat = 0; seat < kSeats; ++seat) Sheet().before[seat] += shownScores[seat] - scores[seat];
        }
        if (endsGame) OnGameOver(GameScores(Sheet()));
    }

    void OnGameOver(const Scores& scores) {
        _isPlaying = false;
        const int place = static_cast<int>(std::ranges::count_if(scores, [&](int s) { return s < scores[kHuman]; }));
        Own().Add("GameCompletionCounter");
        CountResult(place == 0);
        Own().Add("PlaceAtLeast2ndGamesCount", place <= 1);
        CountRun("PlaceAtLeast2ndGamesInRow", place <= 1);
        CountRun("WinGamesInRow", place == 0);
        if (place == 0) CountRoundsOfWin(Sheet().rounds + 1);
        books.onGameOver.Invoke({Sheet(), scores, place, MoonsOf(Sheet())});
    }

    void CountResult(bool won) const {
        Own().Add("TotalWinCount", won);
        Own().Add("TotalLoseCount", !won);
        Own().Add("TotalWinCountLeague_" + Sheet().league, won);
        Own().Add("TotalLossCountLeague_" + Sheet().league, !won);
    }

    void CountRun(const std::string& name, bool goesOn) const {
        Own().Set(name + "Count", goesOn ? Own()[name + "Count"] + 1 : 0);
        Own().Raise(name + "MaxCount", Own()[name + "Count"]);
    }

    void CountRoundsOfWin(int rounds) const {
        const int fewest = Own()["WinGameInRoundsMinCount"];
        Own().Set("WinGameInRoundsMinCount", fewest == 0 ? rounds : std::min(fewest, rounds));
        Own().Raise("WinGameInRoundsMaxCount", rounds);
        Own().Set("LastWinGameInRoundsNumber", rounds);
    }

    bool _isPlaying = false;
    Trick _trick;
};

}  // namespace

std::unique_ptr<Clerk> MakeTableClerk(Books& books) { return std::make_unique<TableClerk>(books); }

}  // namespace season
