// The weekends: points for games, the gift for joining, gems and crown points for the place.

#include "foundation/core/notification_manager.h"
#include "season/ledger_books.h"
#include "tournament/screens/reward_leaderboard_dialog.h"
#include "tournament/tournament_manager.h"

namespace season {
namespace {

using namespace counted;
using namespace std::chrono;

const Json& Rules(std::string_view part, std::string_view variable) {
    return shipped::File("tournaments")[part][shipped::Variable(variable).ToText()];
}
const Json& Config() { return Rules("configs", "tournamentConfigId"); }
const Json& Prizes() { return Rules("rewards", "tournamentRewardsConfigId"); }
int GemsFor(int place) { return Prizes()["finish"][place - 1].Or(0); }
int CrownPointsFor(int place) { return Rules("crowns", "tournamentCrownConfigId")["rewards"][place - 1].Or(0); }

// Of the tournament that began last.
UtcTime LatestFinish() {
    const Json& schedule = Config()["schedule"];
    const hours hour(schedule["h"].As<int>());
    const sys_days today = floor<days>(Clock::UtcNow() - hour);
    const sys_days start = today - (weekday(today) - weekday(schedule["d"].As<unsigned>()));
    return start + hour + seconds(schedule["duration"].As<int>());
}

int PointsOf(const Books::GameResult& game) {
    const auto value = [](const std::string& name) { return shipped::Variable("tournamentScore" + name).As<double>(); };
    const int own = game.scores[0], others = game.scores[1] + game.scores[2] + game.scores[3];
    return game.sheet.endScore - static_cast<int>(value("PlayerMultiplier") * own) +
           static_cast<int>(value("OpponentMultiplier") * others) +
           static_cast<int>(value("ZeroPointsBonus") * (own == 0) + value("ShootMoonBonus") * game.moons);
}

// Points wait on the device until the finish; those that haven't reached the cloud by then are lost, and with all of
// them the entry.
class TournamentClerk : public Clerk {
public:
    explicit TournamentClerk(Books& books) : Clerk(books) {
        books.onGameOver.Add(this, &TournamentClerk::OnGameOver);
        NotificationManager::AddObserver(Tournament::TournamentNotifications::TOURNAMENT_JOIN, this,
                                         [this](const Notification&) { Join(); });
    }

    void OnOpened(SceneObject& window) override {
        const bool isPrize = window.Get<RewardLeaderboardDialog>() && window.FindChild("Place")->ActiveSelf();
        if (isPrize || window.Get<NoRewardLeaderboardDialog>()) OnPlaceShown(window);
    }

    void BeforeAudit() override {
        const TournamentManager& game = TournamentManager::Instance();
        if (const TournamentEntry* entry = Running();
            entry && game.TournamentData() && !game.IsInFinishedTournament()) {
            Join();
            if (const int shown = game.PlayerScoreInTournmanet(); shown != entry->points)
                books.Complain(
                    Format("tournament points: the game has {0}, the player counts {1}", shown, entry->points));
            Running()->points = game.PlayerScoreInTournmanet();
        }
        // A prize that the cloud didn't hear of before a run ended comes up again.
        if (game.TournamentData() && !game.IsInFinishedTournament()) CountPrizes();
    }

private:
    TournamentEntry* Running() const {
        auto& entries = Own().tournaments;
        return !entries.empty() && Clock::UtcNow() < entries.back().finish ? &entries.back() : nullptr;
    }

    // The player takes part from the unlock level on, if this run has heard of the tournament and holds no prize back.
    bool TakesPart() const {
        const TournamentManager& game = TournamentManager::Instance();
        if (shipped::LevelAt(Own()[kExperience]) < Config()["unlockLevel"].As<int>()) return false;
        const UtcTime now = Clock::UtcNow(), finish = LatestFinish();
        if (!game.TournamentData() || !game.IsTurnamentRunned() || now >= finish) return false;
        if (Running()) return true;
        const bool isUncollected = game.IsJoinedToTournament() || game.CheckOnReward();
        const Json& schedule = Config()["schedule"];
        return !isUncollected && now > finish - seconds(schedule["duration"].As<int>()) + kTimeToOpen &&
               now <= finish - seconds(schedule["lockCoolDown"].As<int>());
    }

    void OnGameOver(const Books::GameResult& game) {
        if (!TakesPart()) return;
        if (!Running()) Own().tournaments.push_back({.finish = LatestFinish()});
        const int points = PointsOf(game);
        Running()->points += points;
        Own().Add("tournamentGamesCount");
        Own().Add("tournamentPoints-Total", points);
        Own().Raise("tournamentPoints-BestGame", points);
    }

    void Join() {
        if (Running() && !std::exchange(Running()->hasJoined, true)) Own().Add(kGems, Prizes()["entry"].As<int>());
    }

    // The place is the cloud's to decide.
    void OnPlaceShown(const SceneObject& window) {
        const auto numberOn = [](const SceneObject& object) {
            return FirstNumberIn(::Join(TextsOn(object), " ")).value_or(0);
        };
        const auto prize = [&](const char* name) {
            return window.FindChild(name) ? numberOn(*window.FindChild(name)) : 0;
        };
        const int place = numberOn(window), gems = prize("Gems"), crownPoints = prize("CrownPoints");
        const auto isOver = [](const TournamentEntry& entry) {
            return entry.hasJoined && Clock::UtcNow() >= entry.finish;
        };
        auto& entries = Own().tournaments;
        const auto entry = std::find_if(entries.rbegin(), entries.rend(), isOver);
        if (entry == entries.rend() || place < 1) return books.Complain(Format("place {0} in no tournament", place));
        if (gems != GemsFor(place) || crownPoints != CrownPointsFor(place))
            books.Complain(Format("place {0} is shown with {1} gems and {2} crown points", place, gems, crownPoints));
        if (std::exchange(entry->place, place) != 0) return;
        Own().Add("tournamentCount");
        constexpr const char* kMetals[] = {"Gold", "Silver", "Bronze"};
        if (place <= std::ssize(kMetals)) Own().Add(Format("tournamentLeaderboard{0}Count", kMetals[place - 1]));
    }

    void CountPrizes() {
        std::erase_if(Own().tournaments, [this](const TournamentEntry& entry) {
            if (Clock::UtcNow() < entry.finish + kTimeToRank && entry.place == 0) return false;
            if (entry.place == 0) {
                if (entry.hasJoined)
                    books.Complain(Format("the tournament until {0} gave no place", IsoText(entry.finish)));
                return true;
            }
            Own().Add(kGems, GemsFor(entry.place));
            Own().Add(kCrownPoints, CrownPointsFor(entry.place));
            return true;
        });
    }

    static constexpr minutes kTimeToOpen{1};  // until then it is still announced
    static constexpr minutes kTimeToRank{5};
};

}  // namespace

std::unique_ptr<Clerk> MakeTournamentClerk(Books& books) { return std::make_unique<TournamentClerk>(books); }

}  // namespace season
