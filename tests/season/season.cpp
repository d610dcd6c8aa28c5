/*
 * Lets a seeded player live through a plan's days on a simulated device, and collects what went
 * wrong and how fast the game's features were reached. Each day lived holds one or two sittings of
 * games and lobby visits, which end with the program minimised, quit or killed. Now and then an
 * audit rests until the cloud has caught up, and then compares the books. Signs of a feature come
 * by two ways, notifications and looks at the screen, and meet in one count. Faults gather in the
 * journal and are copied into the outcome at the very end.
 */
#include "season/season.h"

#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_info.h"
#include "round/powerups/powerup_manager.h"
#include "season/audits.h"
#include "season/player.h"
#include "services/purchase_record.h"

namespace season {
namespace {

using namespace std::chrono;
using namespace std::chrono_literals;

constexpr int kDaysToReachAll = 30;
// 16 and 60 make 76 days the shortest season with a watched memory.
constexpr int kFirstCalmDay = 16, kLongestCalm = 60;  // days; a season too short for both doesn't watch the memory
constexpr double kLongestSyncSeconds = 3600;
constexpr const char* kClub = "club.30days";

using Texts = std::vector<std::string>;

bool Shows(const Texts& texts, std::string_view text) { return std::ranges::count(texts, text) > 0; }

// Holding the item isn't enough: its expiration must also lie ahead of the game's moved clock.
bool IsMember(const Texts&) {
    const ItemInstance* club = PlayFabDataStore::InventoryItemForId(kClub);
    return club && club->Expiration > Clock::UtcNow();
}

// The club is paid for in the same way as the store's goods, and says nothing about the store.
bool IsAboutClub(const Notification& notification) {
    // Given a pointer, any_cast returns null for data of another type, so news without a purchase
    // counts as not about the club.
    const auto* purchase = std::any_cast<services::PurchaseEventArgs>(&notification.data);
    return purchase && purchase->productId == kClub;
}

// A feature is reached when the game announces it, or when a look finds that it has come about.
struct Sign {
    const char* feature;
    std::string notification;
    bool (*isSo)(const Texts& onScreen) = nullptr;
};
// Where isSo is null, Listen waits for the notification; otherwise See asks isSo at each look.
// Rows with the same feature add to one count.
const Sign kSigns[] = {
    {"leagues", "LeagueUP"},
    {"challenges", "ChallengeCollected"},
    {"power_ups", PowerupManager::BalanceUpdatedNotification(PowerupType::ReDeal)},
    {"power_ups", PowerupManager::BalanceUpdatedNotification(PowerupType::PointBlocker)},
    {"store", "StoreManagerProductPurchased"},
    {"videos", "AdManager.rewardedVideoCompleted"},
    {"club", {}, IsMember},
    {"profile", {}, [](const Texts& texts) { return Shows(texts, "PLAYER ID"); }},
    {"sign_in", {}, [](const Texts&) { return PlayFabManager::HasLoggedInWithFacebook(); }},
    {"tournaments", "kx:tournamentREcieveReward"},
    // Its farewell, and the filing of its crowns.
    {"season_end", {}, [](const Texts& texts) { return Shows(texts, "SEASON OVER"); }},
    {"season_end", {}, [](const Texts&) { return PlayFabDataStore::userData().contains("tournamentSeasonsStats"); }},
};

std::string whereabouts;

// Two to three weeks before a season ends, which is on the first Friday of every third month.
UtcTime FirstDay(RandomSource& random) {
    // Draws of 2025 and 2 give June 2025, whose first Friday is the 6th; 14 days back, the season
    // starts on 23 May.
    const sys_days end(year(random.Range(2023, 2027)) / (3 * random.Range(1, 5)) / Friday[1]);
    return end - days(random.Range(14, 22));
}

class Life : public Trackable {
public:
    // Members are built in the order of their declaration, so _random gives the first day, then
    // the device's seed, then the player's. Another order would change the season of a given seed.
    explicit Life(const Plan& plan)
        : _plan(plan),
          _random(plan.seed),
          _firstDay(FirstDay(_random)),
          _journal(plan.seed, plan.isVerbose),
          _device(WithSeed(plan.options), _firstDay, _journal, _ledger),
          _player(_device, _journal, _ledger, RandomSource(_random.Bits())) {
        // The zeros let Conclude find the features that never came.
        for (const Sign& sign : kSigns) _outcome.reached[sign.feature] = 0;
        _player.onLook.Add(this, &Life::See);
        _device.onStart.Add(this, &Life::Listen);
    }

    Outcome Live() {
        // Some weeks without a restart show what piles up in memory.
        _wantsCalm = _plan.days >= kFirstCalmDay + kLongestCalm;
        // With 90 days the calm begins no later than day 30, so at least 60 days are left for
        // counting.
        const int firstCalmDay = _random.Range(kFirstCalmDay, _plan.days - kLongestCalm);
        const double lavishness = _random.Range(0.02f, 0.3f);
        for (int day = 1; day <= _plan.days; day += Chance(0.12) ? _random.Range(2, day < 25 ? 4 : 9) : 1) {
            _journal.BeginDay(_day = day);
            // Replaces the last screen of the day before, so that a crash before the first look is
            // told with the right day.
            whereabouts = _journal.Whereabouts() + "; before the first look";
            _player.mayBeKilled = day < firstCalmDay || !_wantsCalm;
            // From day 21 a player who has never bought gets money on each day lived, so that the
            // store isn't missed through bad luck.
            if (Chance(lavishness) || (day > 20 && _outcome.reached["store"] == 0)) _player.GetPocketMoney();
            if (Chance(0.03)) _player.SaveUpForClub();
            // Starts fall up to five hours after 7:00 and 17:00, so the morning's comes before the
            // evening's.
            for (const int hour : {7, 17})
                if (hour == 17 || Chance(0.4))
                    Sit(_firstDay + days(day - 1) + minutes(60 * hour + _random.Range(0, 300)));
        }
        // The last sitting left the program minimised, quit or killed, so it is opened once more
        // for a final audit.
        _device.Open();
        Attempt([this] { Audit(); });
        Conclude();
        return _outcome;
    }

private:
    ProgramOptions WithSeed(ProgramOptions options) {
        options.seed = _random.Bits();
        return options;
    }
    bool Chance(double share) { return _random.Fraction() < share; }
    void Faults(const std::vector<std::string>& lines) {
        for (const std::string& line : lines) _journal.Fault(line);
    }

    void Sit(UtcTime time) {
        _device.SleepUntil(time);
        _device.Open();
        Attempt([this] {
            for (int games = _random.Range(1, 5); games > 0; --games) {
                _player.PlayGame();
                ++_outcome.pace["games"];
                // At the table, which unlike the lobby doesn't fill up as the player gets on.
                if (!_player.mayBeKilled && _wantsCalm) CountMemory();
                if (Chance(0.25)) continue;
                _player.GoToLobby();
                if (Chance(0.6)) _player.LookAround(_random.Range(3, 30));
            }
            if (Chance(0.6)) Audit();
        });
        // Must come before the program goes away; Attempt leaves one open even after a failure.
        NotePace();
        // In the calm the run has to survive, since a new one empties the memory watch.
        if (!_player.mayBeKilled || Chance(0.3)) return _device.Minimise();
        Chance(0.5) ? _device.Quit() : _device.Kill();
    }

    // Catches only Stuck; other exceptions end the season. The remaining deeds are dropped, and
    // the program is killed and opened anew, so that the caller goes on with a running one.
    void Attempt(const Callback& deeds) {
        try {
            deeds();
        } catch (const Player::Stuck& stuck) {
            _journal.Fault(Format("{0} (day {1})", stuck.what(), _day));
            _device.Kill();
            _device.Open();
        }
    }

    // The player rests in the lobby, with all services working, until the cloud has everything.
    void Audit() {
        _journal.Note("rest");
        _device.MendServices();
        _player.isClumsy = false;
        const double end = _device.Uptime() + kLongestSyncSeconds;
        const auto isQuiet = [this] {
            return PlayFabManager::IsLoggedIn() && PendingQueues().empty() && !_ledger.AwaitsDelivery();
        };
        // Experience waits in no queue: a pass that finds the cloud behind sends it again.
        const auto isEven = [] { return MirrorDifferences().empty(); };
        // One pass is made even if all is settled at once. The second GoToLobby clears whatever
        // came up during the wait.
        do {
            _player.GoToLobby();
            _player.Wait(PlayFabManager::SyncTime + 5, 0.25);
            _player.GoToLobby();
            _player.Wait(1, 0.25);  // for an upload under way
        } while (!(isQuiet() && isEven()) && _device.Uptime() < end);
        _player.isClumsy = true;
        // Without a login, or with something pending, the comparisons below would only report
        // consequences, so the cause stands alone.
        if (!PlayFabManager::IsLoggedIn()) return _journal.Fault("no login in an hour with all services working");
        if (!isQuiet())
            return _journal.Fault("still pending after an hour: " +
                                  (_ledger.AwaitsDelivery() ? "a purchase" : Join(PendingQueues(), ", ")));

        Faults(MirrorDifferences());
        Faults(_ledger.Audit());
        // Measured with empty queues, so that waiting data doesn't pass for growth.
        _stored.Count(_device.DataFolder());
        _outcome.storedMegabytes = std::max(_outcome.storedMegabytes, MegabytesIn(_device.DataFolder()));
    }

    void CountMemory() {
        // exchange returns the run counted last: when Runs goes from 4 to 5 it gives 4, which
        // differs from 5, and the counts start afresh. Numbers of two runs don't mix.
        if (std::exchange(_countedRun, _device.Runs()) != _device.Runs()) _memory = {};
        _memory.Count();
        if (!_memory.HasSeenEnough()) return;
        Faults(_memory.Judge());
        // One verdict is enough: counting stops, and from the next day lived the player may be
        // killed again.
        _wantsCalm = false;
    }

    void See(const Texts& texts) {
        whereabouts = _journal.Whereabouts() + "; last seen: " + Join(texts, " | ");
        // Counts appearances, not looks: a sign that holds for five looks on end counts once, and
        // again only after a look without it.
        for (const Sign& sign : kSigns) {
            if (!sign.isSo || !sign.isSo(texts)) {
                _inSight.erase(&sign);
            } else if (_inSight.insert(&sign).second) {
                Reach(sign);
            }
        }
    }

    void Listen() {
        for (const Sign& sign : kSigns)
            if (!sign.isSo)
                NotificationManager::AddObserver(sign.notification, this, [this, &sign](const Notification& news) {
                    if (!IsAboutClub(news)) Reach(sign);
                });
    }

    void Reach(const Sign& sign) {
        ++_outcome.reached[sign.feature];
        _journal.Note(std::string("reached ") + sign.feature);
        NoteFirst(sign.feature);
    }

    void NoteFirst(const std::string& milestone) {
        if (const std::string key = "day_of_first_" + milestone; !_outcome.pace.contains(key))
            _outcome.pace[key] = _day;
    }

    void NotePace() {
        const std::string& id = PlayFabDataStore::leagueInfo().currentId;
        // An id ending in 07 gives league 7; an ending that is no number counts as 1.
        const int league = ParseInteger(id.substr(id.size() - 2)).value_or(1);
        for (const int mark : {2, 6, 12})
            if (league >= mark) NoteFirst(Format("league_{0}", mark));
        // Overwritten at each sitting until then, so a player who is away on day 14 leaves the
        // level of the sitting before.
        if (_day <= 14) _outcome.pace["level_on_day_14"] = PlayFabManager::ExperienceLevel();
        _outcome.pace["last_level"] = PlayFabManager::ExperienceLevel();
        _outcome.pace["last_league"] = league;
        _outcome.pace["last_gems"] = PlayFabManager::CoinBalance();
    }

    void Conclude() {
        // Still true only if CountMemory never reached a verdict. Every fault has to be in the
        // journal before it is copied below.
        if (_wantsCalm) _journal.Fault("too few games without a restart to judge the memory");
        Faults(_stored.Judge());
        for (const auto& [feature, count] : _outcome.reached)
            if (count == 0 && _plan.days >= kDaysToReachAll) _journal.Fault("never reached: " + feature);
        _outcome.pace["starts"] = _device.Runs();
        _outcome.faults = _journal.Faults();
        _outcome.fingerprint = _journal.Fingerprint();
    }

    // The player keeps references to the journal, the ledger and the device, which are therefore
    // declared before it and destroyed after it.
    const Plan _plan;
    RandomSource _random;
    const UtcTime _firstDay;
    Journal _journal;
    Ledger _ledger;
    Device _device;
    Player _player;
    int _day = 0, _countedRun = 0;
    bool _wantsCalm = false;
    MemoryWatch _memory;
    StorageWatch _stored;
    std::set<const Sign*> _inSight;
    Outcome _outcome;
};

}  // namespace

Outcome Live(const Plan& plan) { return Life(plan).Live(); }

// The pointer holds only until the next look or day changes the text.
const char* Whereabouts() { return whereabouts.c_str(); }

}  // namespace season
