/*
 * Keeps the expected counts of each account and compares them with what the game reports.
 * Experience and medals are held as running totals over all levels and leagues, and the shipped
 * tables convert between such a total and a level or league. A count is a range from least to
 * most, normally of one number. Compare reports a game value outside its range and then takes the
 * game's value over, so later differences are measured from there. The functions at the end read
 * texts, numbers and windows off the screen for the clerks.
 */
#include "season/ledger_books.h"

#include <charconv>

#include "backend/play_fab_manager.h"
#include "engine/system/assets.h"
#include "engine/ui/label.h"
#include "lobby/leagues/league_info.h"

namespace season {
namespace {

using namespace counted;

// Gives the first match, or a shared null value that lives on, so the result may be kept by
// reference and looked into further.
const Json& Find(const Json& list, std::string_view member, std::string_view value) {
    static const Json none;
    for (const Json& item : list.Items())
        if (item[member].ToText() == value) return item;
    return none;
}

const Json::List& LeaguePrices() {
    const Json& sets = shipped::File("title_data/leaguesConfigId")["dataDifficultyLeague"];
    return Find(sets, "difficultyType", shipped::Variable("leaguesConfigId").ToText())["dataLeague"].Items();
}

// The statistic covers the running season, the filed record the others. With 120 now and seasons
// of 300 and 80 on file, the total is 500; without a record only the statistic counts.
int CrownPointsOfAllSeasons() {
    int points = PlayFabManager::GetStatistic("crownPoints");
    const Json filed = Json::Parse(PlayFabManager::GetUserDataByKey("tournamentSeasonsStats").value_or("{}"));
    for (const auto& [season, result] : filed.Members()) points += result["crownPoints"].As<int>();
    return points;
}

}  // namespace

int CountOfGame(const std::string& name) {
    using Game = PlayFabManager;
    if (name == kGems) return Game::CoinBalance();
    if (name == kNewHands || name == kPointBlockers) return Game::GetItemBalance(name);
    // The game holds a level and the points within it, so the cost of the levels passed is added
    // to get a total that doesn't fall back at a new level.
    if (name == kExperience) return shipped::ExperienceToReach(Game::ExperienceLevel()) + Game::ExperiencePoints();
    if (name == kMedals)
        return shipped::MedalsToReach(shipped::LeagueNumber(Game::LeagueInfo().currentId)) +
               Game::LeagueInfo().medalCount;
    if (name == kChallenges) {
        // An id that is listed twice counts once here; repeats come in through the statistic.
        const auto ids = Game::CompletedChallenges();
        return static_cast<int>(std::set(ids.begin(), ids.end()).size()) + Game::GetStatistic("RepeatedChallengeCount");
    }
    return name == kCrownPoints ? CrownPointsOfAllSeasons() : Game::GetStatistic(name);
}

const Json& shipped::File(std::string_view name) { return Assets::Load<Json>(name); }

const Json& shipped::Variable(std::string_view name) {
    return Find(File("variables")["variables"], "name", name)["value"];
}

const Json& shipped::CatalogItem(std::string_view member, std::string_view value) {
    return Find(File("cloud/catalog")["Catalog"], member, value);
}

// Level 1 needs nothing, and levels beyond the table cost as much as its last row. With rows of
// 100 and 200, level 4 needs 100 + 200 + 200 = 500.
int shipped::ExperienceToReach(int level) {
    const Json::List& rows = File("title_data/levelDefinitions")[Variable("levelsTableId").ToText()].Items();
    int experience = 0;
    for (int passed = 0; passed < level - 1; ++passed)
        experience += rows[std::min<std::size_t>(passed, rows.size() - 1)]["xp"].As<int>();
    return experience;
}

// The inverse of ExperienceToReach, where meeting a threshold exactly is enough: with rows of 100
// and 200, an experience of 300 gives level 3, and 299 gives level 2.
int shipped::LevelAt(int experience) {
    int level = 1;
    while (ExperienceToReach(level + 1) <= experience) ++level;
    return level;
}

// League 0 is free, and its row is not added. With costs of 0, 10 and 25, league 2 needs 35
// medals, and 34 medals are still league 1.
int shipped::MedalsToReach(int league) {
    int medals = 0;
    for (int next = 1; next <= league; ++next) medals += LeaguePrices().at(next)["leagueCost"].As<int>();
    return medals;
}

int shipped::LeagueAt(int medals) {
    int league = 0;
    while (league < TopLeague() && MedalsToReach(league + 1) <= medals) ++league;
    return league;
}

// Also the bound that keeps LeagueAt from asking for a row past the end, where at() would throw.
int shipped::TopLeague() { return static_cast<int>(LeaguePrices().size()) - 1; }

// Ids count from 1 and leagues from 0, so an id with the number 3 gives 2. An id without a digit
// makes value() throw.
int shipped::LeagueNumber(std::string_view id) { return FirstNumberIn(id).value() - 1; }

Account::Account() {
    const Json& start = shipped::File("cloud/new_account");
    Set(kGems, start["VirtualCurrency"]["GM"].As<int>());
    for (const Json& item : start["Inventory"].Items()) Set(item["ItemId"].ToText(), item["RemainingUses"].As<int>());
    // Compared also while nothing has been added to them. The table's statistics join with its first game.
    for (const char* name : {kExperience, kMedals, kChallenges, kCrownPoints, "WatchRVCount", "TotalSpentGems",
                             "RMPurchaseCount", "PowerUpUsed_ReDeal", "PowerUpUsed_PointBlocker", "tournamentCount",
                             "tournamentGamesCount", "TotalGameStartedCount", "GameCompletionCounter"})
        Set(name, 0);
}

// Moves both ends, so an uncertainty in the count keeps its width.
void Account::Add(const std::string& name, int amount) {
    counts[name].least += amount;
    counts[name].most += amount;
}

void Account::AddContentsOf(const Json& catalogItem) {
    // Each mention adds one, so a bundle of three lists the same id three times.
    for (const Json& id : catalogItem["Bundle"]["BundledItems"].Items()) Add(id.ToText());
    Add(kGems, catalogItem["Bundle"]["BundledVirtualCurrencies"]["GM"].Or(0));
}

// What was played before the first login becomes that account's.
void Books::SwitchTo(const std::string& owner) {
    // Later switches skip this: a known owner gets the old account back, and an unknown one a
    // fresh Account on first use.
    if (_owner.empty()) _accounts[owner] = Current();
    _owner = owner;
}

std::vector<std::string> Books::Compare() {
    for (auto& [name, own] : Current().counts) {
        const int ofGame = CountOfGame(name);
        if (ofGame < own.least || ofGame > own.most) {
            const std::string expected =
                own.least == own.most ? ToText(own.most) : Format("{0} to {1}", own.least, own.most);
            Complain(Format("{0}: the game has {1}, the player counts {2}", name, ofGame, expected));
        }
        // Taken over whether or not it fitted, so a difference is told once and a range shrinks to
        // one number. A count of 4 to 5 accepts a 5 from the game and goes on as exactly 5.
        own = {ofGame, ofGame};
    }
    return std::exchange(_differences, {});
}

std::vector<std::string> TextsOn(const SceneObject& object) {
    std::vector<std::string> texts;
    for (const Ref<Label>& label : object.GetAllBelow<Label>()) texts.push_back(label->PlainText());
    return texts;
}

// A label has to match as a whole; a text that only contains the words doesn't count.
bool Says(const SceneObject& object, std::string_view text) { return std::ranges::count(TextsOn(object), text) > 0; }

// Reads the first run of digits without sign or separators: "1,500" gives 1. A number too large
// for int leaves the result at 0.
std::optional<int> FirstNumberIn(std::string_view text) {
    const std::size_t start = text.find_first_of("0123456789");
    if (start == text.npos) return std::nullopt;
    int number = 0;
    std::from_chars(text.data() + start, text.data() + text.size(), number);
    return number;
}

// The search begins with the control itself and climbs to the root; null means that it stands in
// no such window.
const SceneObject* WindowAround(const SceneObject& control, std::string_view templateId) {
    for (const SceneObject* object = &control; object; object = object->Parent().Get())
        if (object->Name() == templateId) return object;
    return nullptr;
}

}  // namespace season
