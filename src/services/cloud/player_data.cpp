// What the game reports of a player's progress, and the two exchanges that confirm it.

#include "services/cloud/player.h"
#include "services/cloud/request.h"
#include "services/cloud/tables.h"

namespace services::cloud {
namespace {

constexpr int kKeptEvents = 1000;
constexpr std::size_t kLongestValue = 100'000;
constexpr std::string_view kLeaguePrefix = "difficultyLevel";
// Changes of statistics come without a mark. This is the only one that is a new value and not an addition.
constexpr std::string_view kReplacedStatistic = "LastWinGameInRoundsNumber";
// User data that only the cloud's own functions write.
constexpr std::string_view kOwnKeys[] = {"sessionCount",   "firstSession",          "lastSession",
                                         "leagueType",     "leagueMedals",          "collectedChallenges",
                                         "tournamentData", "tournamentSeasonsStats"};

const Schema progressSchema("progress", {
                                            R"(CREATE TABLE settings (
        account TEXT NOT NULL REFERENCES accounts, name TEXT NOT NULL, json TEXT NOT NULL, PRIMARY KEY (account, name)
    ) STRICT)",
                                            R"(CREATE TABLE events (
        number INTEGER PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts, time INTEGER NOT NULL,
        name TEXT NOT NULL, body TEXT NOT NULL
    ) STRICT)",
                                        });

long long NumberInData(const Player& player, const std::string& key) {
    return ParseInteger(player.Data(key).value_or("")).value_or(0);
}

long long IndexOfLeague(std::string_view type) {
    const bool wellFormed = type.starts_with(kLeaguePrefix) && type.size() == kLeaguePrefix.size() + 2;
    return wellFormed ? ParseInteger(type.substr(kLeaguePrefix.size())).value_or(0) : 0;
}

Json CompletedChallenges(const Player& player) {
    return Json::Parse(player.Data("collectedChallenges").value_or("[]"));
}

// The game decides on leagues and medals, but a device that is behind takes nothing away.
void TakeProgress(Player& player, const Json& progress) {
    const std::string type = Text(progress, "leagueType");
    const std::pair<long long, long long> reported(Whole(progress, "leagueIndex", 1, kLeagues),
                                                   Whole(progress, "leagueMedals", 0));
    if (IndexOfLeague(type) != reported.first) RefuseValue("leagueType", "the league of leagueIndex");
    if (reported >
        std::pair(IndexOfLeague(player.Data("leagueType").value_or("")), NumberInData(player, "leagueMedals"))) {
        player.SetData("leagueType", type);
        player.SetData("leagueMedals", ToText(reported.second));
    }

    const std::vector<std::string> ids = Texts(progress, "challenges");
    if (ids.empty()) return;
    Json completed = CompletedChallenges(player);
    for (const Json id : ids)
        if (std::ranges::count(completed.Items(), id) == 0) completed.Add(id);
    player.SetData("collectedChallenges", completed.Dump());
}

void TakeStatistics(Player& player, const Json& parameter) {
    const bool isNew = player.IsFirstTime("stats", OptionalText(parameter, "statsId"));
    for (const Json& change : OptionalList(parameter, "stats")) {
        const std::string name = Text(change, "key");
        const int value = Whole(change, "value");
        if (!isNew) continue;
        if (name == kReplacedStatistic) {
            player.SetStatistic(name, value);
        } else {
            player.AddToStatistic(name, value);
        }
    }
    for (const Json& score : OptionalList(parameter, "highScores")) {
        const std::string name = Text(score, "key");
        player.SetStatistic(name, std::max(Whole(score, "value"), player.Statistic(name).value_or(kLeastInt)));
    }
}

void TakeSessions(Player& player, const Json& parameter) {
    const bool isNew = player.IsFirstTime("sessions", OptionalText(parameter, "sessionsId"));
    const auto stored = [&](const char* key) { return ParseIsoTime(player.Data(key).value_or("")); };
    for (const Json& session : OptionalList(parameter, "sessions")) {
        const int count = Whole(session, "count", 1);
        const std::optional<UtcTime> date = ParseIsoTime(Text(session, "date"));
        if (!date) RefuseValue("date", "a date and time");
        if (!isNew) continue;
        player.SetData("sessionCount",
                       ToText(std::min<long long>(NumberInData(player, "sessionCount") + count, kMostInt)));
        player.SetData("firstSession", IsoText(std::min(*date, stored("firstSession").value_or(*date))));
        player.SetData("lastSession", IsoText(std::max(*date, stored("lastSession").value_or(*date))));
    }
}

void TakeSettings(Player& player, const Json& parameter) {
    if (parameter["settings"].IsNull()) return;
    for (const auto& [name, value] : Members(parameter, "settings")) {
        RequireName("settings", name);
        if (value.IsList() || value.IsObject()) RefuseValue(name, "a number, a truth value or a text");
        Run("INSERT OR REPLACE INTO settings VALUES (?, ?, ?)", {player.Id(), name, value.Dump()});
    }
}

Json AllSettings(const Player& player) {
    Json settings = Json::Object();
    for (const Row& row : Run("SELECT name, json FROM settings WHERE account = ? ORDER BY name", {player.Id()}))
        settings.Set(TextIn(row, 0), Json::Parse(TextIn(row, 1)));
    return settings;
}

// The game empties its tables before it takes these two answers in, so every map in them is whole.

Json ClientLogin(Player& player, const Json& parameter) {
    TakeProgress(player, parameter["challenges"]);
    TakeStatistics(player, parameter);
    Json answer;
    answer.Set("Statistics", player.AllStatistics());
    answer.Set("UserData", player.AllData());
    answer.Set("UserInventory", Json::From(player.Inventory()));
    answer.Set("OffersCatalog", Catalog::Offers().served);
    answer.Set("UserVirtualCurrency", player.AllBalances());
    return answer;
}

Json SyncClient(Player& player, const Json& parameter) {
    TakeSettings(player, parameter);
    TakeProgress(player, parameter["progress"]);
    TakeStatistics(player, parameter);
    TakeSessions(player, parameter);

    Json progress = Json::Object{{"leagueType", Json::From(player.Data("leagueType"))},
                                 {"leagueMedals", NumberInData(player, "leagueMedals")},
                                 {"level", player.Statistic("experienceLevel").value_or(1)},
                                 {"experiencePoints", player.Statistic("experiencePoints").value_or(0)}};
    progress.Set("completedChallenges", CompletedChallenges(player));
    Json answer;
    answer.Set("settings", AllSettings(player));
    answer.Set("progress", std::move(progress));
    answer.Set("sessions", Json::Object{{"count", NumberInData(player, "sessionCount")},
                                        {"firstSession", Json::From(player.Data("firstSession"))},
                                        {"lastSession", Json::From(player.Data("lastSession"))}});
    answer.Set("Statistics", player.AllStatistics());
    return answer;
}

Json UpdateUserData(Player& player, const Json& request) {
    for (const auto& [key, value] : Members(request, "Data")) {
        RequireName("Data", key);
        if (std::ranges::count(kOwnKeys, key) > 0) throw Refusal(CloudErrorCode::NotAuthorized, key + " is read-only");
        if (value.IsNull()) {
            player.RemoveData(key);
        } else if (value.IsText() && value.ToText().size() <= kLongestValue) {
            player.SetData(key, value.ToText());
        } else {
            RefuseValue(key, Format("a text of at most {0} bytes", kLongestValue));
        }
    }
    return {};
}

Json UpdateStatistics(Player& player, const Json& request) {
    for (const Json& update : List(request, "Statistics"))
        player.SetStatistic(Text(update, "StatisticName"), Whole(update, "Value"));
    return {};
}

Json WriteEvent(Player& player, const Json& request) {
    const Json& body = request["Body"];
    if ((!body.IsNull() && !body.IsObject()) || body.Dump().size() > kLongestValue)
        RefuseValue("Body", "a small object");
    const long long number =
        NumberIn(Run("INSERT INTO events (account, time, name, body) VALUES (?, ?, ?, ?) RETURNING number",
                     {player.Id(), StoredNow(), Text(request, "EventName"), body.Dump()})
                     .at(0),
                 0);
    Run("DELETE FROM events WHERE number <= ?", {number - kKeptEvents});
    return Json::Object{{"EventId", ToText(number)}};
}

const Request progressRequests[] = {
    {"UpdateUserData", UpdateUserData},
    {"UpdatePlayerStatistics", UpdateStatistics},
    {"WritePlayerEvent", WriteEvent},
};

const Script progressScripts[] = {
    {"onClientLogin2", ClientLogin},
    {"onSyncClient", SyncClient},
    // Nothing happens here while the game is closed.
    {"getEventsToRecord",
     [](Player&, const Json&) -> Json {
         return Json::Object{{"events", Json::List()}};
     }},
};

}  // namespace
}  // namespace services::cloud
