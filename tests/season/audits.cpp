/*
 * Looks for slow damage in a long run of the game. The mirror on the device and the account in the
 * cloud are both turned into facts, maps from the same names to texts, so that comparing them is
 * comparing two maps. MemoryWatch and StorageWatch collect named counts from sample to sample, and
 * judge at the end which of them keep growing. Findings come back as readable lines, and an empty
 * list means that there are none.
 */
#include "season/audits.h"

#include <malloc.h>
#include <sqlite3.h>

#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "engine/audio/audio_clip.h"
#include "engine/draw/sprite.h"
#include "lobby/leagues/league_info.h"
#include "services/analytics/local_stream.h"
#include "services/cloud/player.h"
#include "services/cloud/tables.h"

namespace season {
namespace {

namespace cloud = services::cloud;
namespace fs = std::filesystem;
using Store = PlayFabDataStore;
using Facts = std::map<std::string, std::string>;

// Caches and buffers fill during the first games of a run. After those, a count wanders with what is on screen, so two
// stretches are compared by their medians. Without a leak those differ by a few, and the heap's by up to 400 kB: the
// pictures of people met for the first time, buffers that have doubled, and the season's own records.
constexpr std::size_t kWarmUpGames = 12, kGamesCompared = 20, kGamesApart = 40;
// The first is in kB, the second a plain number. A median has to rise by more than this to be
// reported.
constexpr double kHeapNoise = 500, kCountNoise = 8;
// Both the key of the count and the beginning of its line in the findings, hence the comma at the
// end.
constexpr const char* kHeap = "heap, in kB,";

constexpr std::size_t kFewestSamples = 30;  // before, what is new to the player still adds its own
// No count can pass this. As a name with a bound isn't tested for growth either, such an entry may
// rise freely.
constexpr double kAny = std::numeric_limits<double>::infinity();

// What may fill up, by the beginning of its name, and how far.
constexpr std::pair<std::string_view, double> kBounds[] = {
    {"file Analytics/Streams/", services::LocalStream::kFileSize / 1000},
    {"cloud table events", 1000},
    {"cloud table handled", 3 * 2000},  // ids of statistics, sessions and rewards
    // A line for each statistic and each item of the catalog.
    {"cloud table statistics", 200},
    {"preference pfm:statistics", 60},
    {"preference pfm:inventory", 100},
    // Flags and counters: one for each thing that was new to the player once, which may be late.
    {"preference numbers", 120},
    // A record for each purchase, tournament or challenge.
    {"cloud table purchases", kAny},
    {"cloud table tournament_entries", kAny},
    {"preference pfm:completedChallenges", kAny},
    {"preference pfm:userData", kAny},
};

// Not what has run out, nor the receipts for what is used up as it is bought, which the mirror keeps until its next
// load.
void AddItems(Facts& facts, const std::vector<ItemInstance>& items) {
    for (const ItemInstance& item : items) {
        if (item.Expiration && *item.Expiration <= Clock::UtcNow()) continue;
        if (cloud::Catalog::Named(item.CatalogVersion).Item(item.ItemId).holding == cloud::Holding::None) continue;
        // The date goes before the uses, and an item with neither is just "set". Both sides pass
        // through here, so equal items give equal texts.
        facts["item " + item.ItemId] = item.Expiration      ? "held until " + IsoText(*item.Expiration)
                                       : item.RemainingUses ? ToText(*item.RemainingUses)
                                                            : "set";
    }
}

// Zeros are left out, so a number that is 0 on one side and absent on the other makes no
// difference.
void AddNumbers(Facts& facts, const std::string& kind, const Json& numbers) {
    for (const auto& [name, value] : numbers.Members())
        if (value.As<int>() != 0) facts[kind + " " + name] = value.Dump();
}

void AddMarks(Facts& facts, const std::string& kind, const std::vector<std::string>& names) {
    for (const std::string& name : names) facts[kind + " " + name] = "set";
}

Facts OnDevice() {
    Facts facts;
    AddNumbers(facts, "statistic", Json::From(Store::statistics()));
    // These two come from the manager and replace what the statistics above may hold under the
    // same names.
    AddNumbers(facts, "statistic",
               Json::Object{{"experienceLevel", PlayFabManager::ExperienceLevel()},
                            {"experiencePoints", PlayFabManager::ExperiencePoints()}});
    // AddNumbers skips a zero instead of writing it, so an older value from the statistics would
    // otherwise stay.
    if (PlayFabManager::ExperiencePoints() == 0) facts.erase("statistic experiencePoints");
    AddNumbers(facts, "balance", Json::From(Store::currencies()));
    AddItems(facts, Store::inventory());
    // Shares its keys with the inventory, so an unlocked item reads "set" whatever was entered for
    // it before.
    AddMarks(facts, "item", Store::unlockedItems());
    for (const auto& [name, value] : Store::settings()) facts["setting " + name] = value.Dump();
    AddMarks(facts, "challenge", Store::completedChallenges());
    for (const auto& [name, isSet] : Store::userFlags())
        if (isSet) facts["flag " + name] = "set";
    facts["league"] = Format("{0} with {1} medals", Store::leagueInfo().currentId, Store::leagueInfo().medalCount);
    facts["sessions"] = ToText(Store::sessionInfo().count);
    facts["name"] = Store::playerProfile().value_or(PlayerProfileModel()).DisplayName;
    return facts;
}

Facts InCloud() {
    Facts facts;
    // One transaction for all the reads, so that they show the account at a single moment.
    cloud::InTransaction([&] {
        const cloud::Player player(Store::Owner());
        const auto list = [&](const char* key) {
            return Json::Parse(player.Data(key).value_or("[]")).As<std::vector<std::string>>();
        };
        // Set first, so that a stored level replaces it. An account without one counts as level 1.
        facts["statistic experienceLevel"] = "1";
        AddNumbers(facts, "statistic", player.AllStatistics());
        AddNumbers(facts, "balance", player.AllBalances());
        // Goes through JSON to become the type that the device uses, so AddItems can serve both.
        AddItems(facts, Json::From(player.Inventory()).As<std::vector<ItemInstance>>());
        for (const cloud::Row& row : cloud::Run("SELECT name, json FROM settings WHERE account = ?", {player.Id()}))
            facts["setting " + cloud::TextIn(row, 0)] = cloud::TextIn(row, 1);
        AddMarks(facts, "challenge", list("collectedChallenges"));
        AddMarks(facts, "flag", list("flags"));
        facts["league"] = Format("{0} with {1} medals", player.Data("leagueType").value_or(""),
                                 player.Data("leagueMedals").value_or("0"));
        facts["sessions"] = player.Data("sessionCount").value_or("0");
        facts["name"] = player.DisplayName();
    });
    return facts;
}

void CountPreferences(const fs::path& file, Counts& counts) {
    // SQLite calls this for each row with the columns as text. It takes a plain function pointer,
    // so the lambda can't capture, and the counts come in through the first argument.
    const auto take = [](void* into, int, char** row, char**) {
        Counts& counted = *static_cast<Counts*>(into);
        ++counted[row[2] == std::string_view("text") ? "preference texts" : "preference numbers"];
        // Whole hundreds only: a length of 250 counts as 2, and one below 100 as 0, so small
        // changes don't show.
        counted[Format("preference {0}, in 100 bytes", row[0])] = std::atoi(row[1]) / 100;
        // Anything but 0 would end the query.
        return 0;
    };
    sqlite3* database = nullptr;
    sqlite3_open_v2(file.c_str(), &database, SQLITE_OPEN_READONLY, nullptr);
    const int result =
        sqlite3_exec(database, "SELECT key, length(value), typeof(value) FROM preferences", take, &counts, nullptr);
    // Closed before the result is judged, so the exception doesn't leave the database open.
    sqlite3_close(database);
    if (result != SQLITE_OK) throw std::runtime_error("the preferences can't be read");
}

Counts InMemory() {
    // A sound or drawing stays once it has been used, which would look like growth for weeks.
    const fs::path art = Program::Options().assetsFolder / "art";
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(art))
        if (entry.path().extension() == ".svg")
            Sprite(entry.path().lexically_relative(art).replace_extension().string()).Size();
    const fs::path& generated = Program::Options().generatedFolder;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(generated))
        if (entry.path().extension() == ".wav")
            AudioClip::Load(entry.path().lexically_relative(generated).replace_extension());
    const struct mallinfo2 heap = mallinfo2();  // large blocks are mapped, and counted apart
    return {{"objects", Census::trackables},
            {"listeners", Census::listeners},
            {"routines", Census::routines},
            {"timers", Census::timers},
            // Without the databases' page caches, which have a limit of their own.
            {kHeap, (heap.uordblks + heap.hblkhd - sqlite3_memory_used()) / 1000}};
}

Counts OnDisk(const fs::path& dataFolder) {
    Counts counts;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(dataFolder)) {
        const std::string name = entry.path().lexically_relative(dataFolder);
        // Adds 1 or 0. Folders count as well, while an .old.jsonl file is left out here but still
        // gets its size below.
        counts["files"] += !name.ends_with(".old.jsonl");
        // Databases, and files beside them with .db in the name, are skipped by size. Their
        // contents are counted by rows and values further down.
        if (entry.is_regular_file() && name.find(".db") == std::string::npos)
            counts["file " + name + ", in kB"] = entry.file_size() / 1000;
    }
    cloud::InTransaction([&] {
        for (const cloud::Row& row : cloud::Run("SELECT name FROM sqlite_schema WHERE type = 'table'")) {
            // The name of a table can't be bound as a parameter, so it is put into the text. It
            // comes from the schema itself.
            const std::string sql = "SELECT count(*) FROM " + cloud::TextIn(row, 0);
            // A count gives a row for an empty table too, so there is always a first one to read.
            counts["cloud table " + cloud::TextIn(row, 0)] = cloud::NumberIn(*cloud::FirstRow(sql.c_str()), 0);
        }
    });
    CountPreferences(dataFolder / "preferences.db", counts);
    return counts;
}

}  // namespace

// What still waits in one of these can show up as a difference in MirrorDifferences, because the
// cloud doesn't have it yet.
std::vector<std::string> PendingQueues() {
    const std::pair<const char*, std::size_t> queues[] = {
        {"settings", Store::settingsQueue().size()},        {"requests", Store::cloudRequestQueue().size()},
        {"flags", Store::userFlagQueue().size()},           {"sessions", Store::sessionQueue().size()},
        {"statistics", Store::statisticsQueue().size()},    {"high scores", Store::highScoreQueue().size()},
        {"unlocks", Store::unlockedItemQueue().size()},     {"challenges", Store::challengeQueue().size()},
        {"events", PlayFabManager::PendingEvents().size()},
    };
    std::vector<std::string> pending;
    for (const auto& [name, length] : queues)
        if (length > 0) pending.emplace_back(name);
    return pending;
}

std::vector<std::string> MirrorDifferences() {
    Facts device = OnDevice(), account = InCloud();
    // Gives the device each name that only the account has, so the loop below goes through the
    // names of both sides. A flag set only in the cloud is then "none" on the device.
    for (const auto& [name, value] : account) device.try_emplace(name, "none");
    std::vector<std::string> differences;
    // An entry that is there stays as it is, and a missing one becomes "none", so no name has to
    // be looked up twice.
    for (const auto& [name, value] : device)
        if (const std::string& other = account.try_emplace(name, "none").first->second; value != other)
            differences.push_back(Format("{0} is {1} on the device and {2} in the cloud", name, value, other));
    return differences;
}

void MemoryWatch::Count() { _games.push_back(InMemory()); }

// 12 + 40 + 20 = 72 games, the end of the later stretch.
bool MemoryWatch::HasSeenEnough() const { return _games.size() >= kWarmUpGames + kGamesApart + kGamesCompared; }

// Counting from 0, compares games 12 to 31 with games 52 to 71. What comes after those has no
// influence.
std::vector<std::string> MemoryWatch::Judge() const {
    std::vector<std::string> findings;
    for (const auto& count : _games.front()) {
        const std::string& name = count.first;
        const auto usualFrom = [&](std::size_t first) {
            std::vector<double> values;
            // Each game must have every name of the first, which holds because InMemory gives the
            // same five each time.
            for (const Counts& game : std::span(_games).subspan(first, kGamesCompared)) values.push_back(game.at(name));
            std::ranges::sort(values);
            // Of the 20 sorted values this is the eleventh, the upper of the two in the middle. A
            // few unusual games don't move it.
            return values[values.size() / 2];
        };
        const double early = usualFrom(kWarmUpGames), late = usualFrom(kWarmUpGames + kGamesApart);
        // Only a rise counts. Listeners that go from 100 to 108 pass, and 109 is reported.
        if (late - early > (name == kHeap ? kHeapNoise : kCountNoise))
            findings.push_back(Format("{0} grows from {1} to {2} in {3} games", name, early, late, kGamesApart));
    }
    return findings;
}

void StorageWatch::Count(const fs::path& dataFolder) {
    ++_taken;
    // A name seen before has one sample fewer than _taken and gets the new count. A new name has
    // none, and its first count fills all the earlier places too, so that its mere appearance
    // doesn't look like growth.
    for (const auto& [name, count] : OnDisk(dataFolder)) _samples[name].resize(_taken, count);
    // What was there before and is missing now counts as 0. This also keeps all the lists equally
    // long, which the line above relies on.
    for (auto& [name, samples] : _samples) samples.resize(_taken, 0);
}

std::vector<std::string> StorageWatch::Judge() const {
    std::vector<std::string> findings;
    // Rounded down, so one or two samples at the end may belong to no third. The bounds still look
    // at them.
    const std::size_t third = _taken / 3;
    for (const auto& [name, samples] : _samples) {
        // By prefix, so one entry covers a whole family of names, and the first that fits decides.
        const auto bound = std::ranges::find_if(kBounds, [&](const auto& of) { return name.starts_with(of.first); });
        if (bound != std::end(kBounds)) {
            if (const double most = std::ranges::max(samples); most > bound->second)
                findings.push_back(Format("{0} has reached {1}", name, most));
        } else if (_taken >= kFewestSamples) {
            // The lowest value of a third, so that a store which fills and is emptied again is
            // judged by what remains.
            const auto low = [&](int part) {
                return std::ranges::min(std::span(samples).subspan(part * third, third));
            };
            const double early = low(1) - low(0), late = low(2) - low(1);
            // The second rise must be more than half the first. Low points of 10, 20 and 26 rise
            // by 10 and 6 and are reported, while 10, 20 and 25 count as levelling off.
            if (early > 1 && late > 1 && late > early / 2)
                findings.push_back(Format("{0} grows: {1}, {2}, {3}", name, low(0), low(1), low(2)));
        }
    }
    return findings;
}

double MegabytesIn(const fs::path& folder) {
    double bytes = 0;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) bytes += entry.file_size();
    // A megabyte is 2 to the power of 20 bytes here, while the counts above take 1000 bytes for a
    // kB.
    return bytes / (1 << 20);
}

}  // namespace season
