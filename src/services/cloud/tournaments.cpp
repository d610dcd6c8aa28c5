// The weekly tournament: a player's entries, their prizes, and the crown points from season to season.
// What the rules forbid is answered in "error", before anything has been written.

#include "services/cloud/player.h"
#include "services/cloud/request.h"
#include "services/cloud/tables.h"
#include "services/cloud/tournament_calendar.h"

namespace services::cloud {
namespace {

constexpr const char *kCrownPoints = "crownPoints", *kEntryKey = "tournamentData",
                     *kSeasonsKey = "tournamentSeasonsStats";
constexpr int kMostPoints = 1'000'000, kHighestScore = 1'000'000'000;
constexpr std::size_t kLongestInfoText = 500;

const Schema tournamentsSchema("tournaments", {
                                                  R"(CREATE TABLE tournament_entries (
        account TEXT NOT NULL REFERENCES accounts, tournament TEXT NOT NULL,
        start INTEGER NOT NULL, finish INTEGER NOT NULL, config TEXT NOT NULL, prizes TEXT NOT NULL,
        score INTEGER NOT NULL, place INTEGER NOT NULL CHECK (place >= 0), reward TEXT NOT NULL,
        paid INTEGER NOT NULL CHECK (NOT paid OR place > 0), PRIMARY KEY (account, tournament)
    ) STRICT, WITHOUT ROWID)",
                                                  R"(CREATE TABLE tournament_players (
        account TEXT PRIMARY KEY REFERENCES accounts, tournament TEXT NOT NULL, info TEXT NOT NULL, season TEXT NOT NULL
    ) STRICT, WITHOUT ROWID)",
                                              });

// A player's last tournament, and what goes with them from one to the next.
struct Entry {
    // The game takes an entry with a place for a prize, and one with a score for a tournament in progress.
    Json ToJson() const {
        return Json::Object{
            {"id", weekend.id},      {"groupId", weekend.id},        {"score", paid ? 0 : score}, {"info", info},
            {"segment", ""},         {"reward", paid ? "" : reward}, {"place", paid ? 0 : place}, {"ab", config},
            {"crownsSeason", season}};
    }

    // Keeps the player out of other tournaments. One that is weeks away doesn't: the clock was ahead then, or is behind
    // now. It comes up again in its time.
    bool IsOpen() const {
        return score != 0 && !paid && (place != 0 || weekend.start <= Clock::UtcNow() + std::chrono::weeks(2));
    }

    Weekend weekend;
    std::string config, prizes;
    int score = 0, place = 0;
    std::string reward;
    bool paid = false;
    Json info;
    std::string season;
};

// The last one joined, unless that is paid or still ahead while another, joined with the clock wrong, is due.
std::optional<Entry> EntryOf(const Player& player) {
    const auto row = FirstRow(
        "SELECT entry.tournament, start, finish, config, prizes, score, place, reward, paid, info, season "
        "FROM tournament_players AS player JOIN tournament_entries AS entry USING (account) WHERE account = ?1 "
        "ORDER BY score <> 0 AND NOT paid AND start <= ?2 DESC, entry.tournament = player.tournament DESC LIMIT 1",
        {player.Id(), StoredNow()});
    if (!row) return std::nullopt;
    return Entry{.weekend = {TextIn(*row, 0), TimeIn(*row, 1), TimeIn(*row, 2)},
                 .config = TextIn(*row, 3),
                 .prizes = TextIn(*row, 4),
                 .score = static_cast<int>(NumberIn(*row, 5)),
                 .place = static_cast<int>(NumberIn(*row, 6)),
                 .reward = TextIn(*row, 7),
                 .paid = NumberIn(*row, 8) != 0,
                 .info = Json::TryParse(TextIn(*row, 9)).value_or(Json::Object()),
                 .season = TextIn(*row, 10)};
}

void Save(Player& player, const Entry& entry) {
    Run("REPLACE INTO tournament_entries VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
        {player.Id(), entry.weekend.id, Stored(entry.weekend.start), Stored(entry.weekend.finish), entry.config,
         entry.prizes, entry.score, entry.place, entry.reward, entry.paid ? 1 : 0});
    Run("REPLACE INTO tournament_players VALUES (?, ?, ?, ?)",
        {player.Id(), entry.weekend.id, entry.info.Dump(), entry.season});
    player.SetData(kEntryKey, entry.ToJson().Dump());  // the game reads it at the login
}

Json Declined(const char* reason) { return Json::Object{{"error", reason}}; }
Json Done() { return Json::Object{{"error", ""}}; }
Json DoneWith(const char* name, Json value) { return Json::Object{{"error", ""}, {name, std::move(value)}}; }

// A name that isn't in the table chooses its first.
template <class T>
T Chosen(const OrderedMap<std::string, T>& table, std::string_view name) {
    if (const T* found = table.Find(name)) return *found;
    return table.empty() ? T() : table.begin()->second;
}

int Gems(const std::string& amount) { return static_cast<int>(ParseInteger(amount).value_or(0)); }

int PointsIn(const Json& parameter) {
    const auto points = ParseInteger(Text(parameter, "score"));
    if (!points || *points < -kMostPoints || *points > kMostPoints) RefuseValue("score", "a game's points as a text");
    return static_cast<int>(*points);
}

Json InfoIn(const Json& info) {
    const auto text = [&info](const char* name) {
        const bool isBlank = info[name].IsNull() || info[name] == Json("");
        return isBlank ? "" : Text(info, name, kLongestInfoText);
    };
    return Json::Object{{"avatar", text("avatar")},
                        {"name", text("name")},
                        {"league", Whole(info, "league")},
                        {"crownPoints", Whole(info, "crownPoints")},
                        {"portraitJson", text("portraitJson")}};
}

// Once for each "reportId".
void AddPoints(Player& player, Entry& entry, const Json& parameter) {
    const int points = PointsIn(parameter);
    if (player.IsFirstTime("tournamentPoints", OptionalText(parameter, "reportId")))
        entry.score = std::clamp(entry.score + points, -kHighestScore, kHighestScore);
}

// In the game's own order. Once there is a place, a clock that is set back changes nothing.
std::vector<Standing> Table(const Player& player, const Entry& entry) {
    const UtcTime time = entry.place != 0 ? entry.weekend.finish : Clock::UtcNow();
    std::vector<Standing> table = RivalsAt(entry.weekend, time, entry.info["name"].ToText());
    table.push_back({player.Id(), entry.info, entry.score});
    std::sort(table.begin(), table.end(), [](const Standing& a, const Standing& b) {
        return a.score != b.score ? a.score > b.score : a.id < b.id;
    });
    return table;
}

// With its place and prize if it is over. A score of 0 is the game's sign for not having taken part.
std::optional<Entry> RankedEntryOf(Player& player) {
    std::optional<Entry> entry = EntryOf(player);
    if (!entry || entry->place != 0 || entry->score == 0 || Clock::UtcNow() < entry->weekend.finish) return entry;
    for (const Standing& row : Table(player, *entry)) {
        ++entry->place;
        if (row.id == player.Id()) break;
    }
    const std::vector<std::string> prizes = Chosen(TournamentSetup::Get().rewards, entry->prizes).finish;
    if (entry->place <= std::ssize(prizes)) entry->reward = prizes[entry->place - 1];
    Save(player, *entry);
    return entry;
}

Json GetTournamentData(Player&, const Json& parameter) {
    const TournamentSetup& setup = TournamentSetup::Get();
    const TournamentConfig* config = setup.configs.Find(Text(parameter, "ab"));
    if (!config) return Declined("There is no such tournament");

    Json answer = Json::From(*config);
    if (const Weekend weekend = Weekend::Latest(config->schedule, Clock::UtcNow()); Clock::UtcNow() < weekend.finish) {
        answer.Set("runned", Json::Object{{"id", weekend.id},
                                          {"startTime", Stored(weekend.start) / 1000},
                                          {"finishTime", Stored(weekend.finish) / 1000}});
    }
    answer.Set("reward", Json::From(Chosen(setup.rewards, OptionalText(parameter, "rewardsConfigId"))));
    answer.Set("experience", Chosen(setup.experience, OptionalText(parameter, "experience")));
    if (const CrownRules* crowns = setup.crowns.Find(OptionalText(parameter, "crownConfigId")))
        answer.Set("crowns", Json::From(*crowns));
    answer.Set("seasons", Season::ListedAt(Clock::UtcNow()).Dump());
    answer.Set("error", "");
    return answer;
}

// Joining again only adds the points. A game that was played before the lock may arrive until the finish.
Json Join(Player& player, const Json& parameter) {
    const UtcTime now = Clock::UtcNow();
    const std::string configName = Text(parameter, "ab");
    const TournamentConfig* config = TournamentSetup::Get().configs.Find(configName);
    if (!config) return Declined("There is no such tournament");
    const Weekend weekend = Weekend::Latest(config->schedule, now);
    if (weekend.id != Text(parameter, "id") || now >= weekend.finish) return Declined("This tournament isn't running");
    const auto before = FirstRow("SELECT place FROM tournament_entries WHERE account = ? AND tournament = ?",
                                 {player.Id(), weekend.id});
    if (before && NumberIn(*before, 0) != 0) return Declined("This tournament has been played");
    const UtcTime playedAt = std::min(now, ParseIsoTime(OptionalText(parameter, "playedAt")).value_or(now));
    if (!before && playedAt > weekend.finish - std::chrono::seconds(config->schedule.lockCoolDown))
        return Declined("It is too late to join");

    std::optional<Entry> entry = EntryOf(player);
    if (!entry || entry->weekend.id != weekend.id) {
        if (entry && entry->IsOpen()) return Declined("Another tournament hasn't been collected");
        const std::string season = entry ? entry->season : "";
        entry.emplace();
        entry->weekend = weekend;
        entry->config = configName;
        entry->prizes = OptionalText(parameter, "rewardsConfigId");
        entry->season = season;
    }
    if (entry->season.empty() || !player.Statistic(kCrownPoints)) entry->season = Season::At(now).Id();
    if (!before) player.AddGems(Gems(Chosen(TournamentSetup::Get().rewards, entry->prizes).entry));
    entry->info = InfoIn(parameter["info"]);
    AddPoints(player, *entry, parameter);
    Save(player, *entry);
    return DoneWith("data", entry->ToJson());
}

Json Score(Player& player, const Json& parameter) {
    std::optional<Entry> entry = EntryOf(player);
    const std::string id = OptionalText(parameter, "id");
    if (!entry || (!id.empty() && id != entry->weekend.id)) return Declined("The player hasn't joined");
    if (entry->place != 0 || Clock::UtcNow() < entry->weekend.start || Clock::UtcNow() >= entry->weekend.finish)
        return Declined("This tournament isn't running");
    AddPoints(player, *entry, parameter);
    Save(player, *entry);
    return DoneWith("score", entry->score);
}

Json GetTable(Player& player, const Json&) {
    const std::optional<Entry> entry = EntryOf(player);
    return DoneWith("data", entry ? Json::From(Table(player, *entry)) : Json::List());
}

Json GetEntry(Player& player, const Json&) {
    std::optional<Entry> entry = RankedEntryOf(player);
    if (entry && !entry->IsOpen()) entry->score = 0;
    return DoneWith("data", Json::From(entry));
}

// With nothing left to pay it succeeds too, so that it can be sent again.
Json Out(Player& player, const Json& parameter) {
    std::optional<Entry> entry = RankedEntryOf(player);
    if (!entry || entry->paid) return Done();
    if (entry->place == 0) return Declined("This tournament isn't over");
    player.AddGems(Gems(entry->reward));
    if (const CrownRules* crowns = TournamentSetup::Get().crowns.Find(OptionalText(parameter, "crownConfigId")))
        player.AddToStatistic(kCrownPoints, crowns->PointsFor(entry->place));
    entry->paid = true;
    Save(player, *entry);
    return Done();
}

// Each season keeps its own points, whatever the game says they are: the current one's in the statistic, the others'
// filed. So nothing is lost when the clock is set to another season, and back.
Json SwitchSeason(Player& player, const Json&) {
    std::optional<Entry> entry = EntryOf(player);
    if (!entry) return Declined("The player hasn't joined");
    const std::string season = Season::At(Clock::UtcNow()).Id();
    if (entry->season == season) return Done();
    const Row played =
        *FirstRow("SELECT min(start), max(start) FROM tournament_entries WHERE account = ?", {player.Id()});
    // With the clock set back to before all that they have played, the player keeps their crowns in sight.
    if (Clock::UtcNow() < TimeIn(played, 0)) return Declined("The player's first tournament is still to come");

    Json filed = Json::TryParse(player.Data(kSeasonsKey).value_or("")).value_or(Json());
    if (!filed.IsObject()) filed = Json::Object();
    int crownPoints = filed[season][kCrownPoints].Or(0);
    filed.Members().erase(season);
    const int formerPoints = player.Statistic(kCrownPoints).value_or(0);
    const std::optional<Season> former = Season::Named(entry->season);
    if (former && former->Start() > std::max(Clock::UtcNow(), TimeIn(played, 1))) {
        // Nothing has been played in a season that is still to come: they were won before it.
        crownPoints += formerPoints;
    } else {
        filed.Set(entry->season, Json::Object{{kCrownPoints, formerPoints}});
    }
    player.SetData(kSeasonsKey, filed.Dump());
    player.SetStatistic(kCrownPoints, crownPoints);
    entry->season = season;
    entry->info.Set(kCrownPoints, crownPoints);
    Save(player, *entry);
    return Done();
}

Json SetInfo(Player& player, const Json& info) {
    std::optional<Entry> entry = EntryOf(player);
    if (!entry) return Declined("The player hasn't joined");
    entry->info = InfoIn(info);
    Save(player, *entry);
    return Done();
}

Json RankNow(Player& player, const Json&) {
    player.RequireDeveloper();
    return Json::From(RankedEntryOf(player)).Dump();
}

const Script tournamentScripts[] = {
    {"onGetTournamentData", GetTournamentData},
    {"onJoinTournament", Join},
    {"onScoreTournament", Score},
    {"onGetTournament", GetTable},
    {"onGetPlayerTournamentData", GetEntry},
    {"onOutTournament", Out},
    {"onSwitchCrownsSeason", SwitchSeason},
    {"onInfoTournament", SetInfo},
    {"handlerTournaments", RankNow},
};

}  // namespace
}  // namespace services::cloud
