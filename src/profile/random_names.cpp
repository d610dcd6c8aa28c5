/*
 * Makes up player names by joining a first and a second word, from built-in tables or from a CSV
 * resource. Both ways draw at random and draw again until the name isn't among the refused ones,
 * so each needs at least one name that is allowed. IsRejected also checks the names given to
 * ChangeName.
 */
#include "profile/random_names.h"

#include "engine/system/assets.h"

namespace {

struct FirstWord {
    std::string_view word;
    // Counts from the start of kSecondWords and must not exceed its 43 entries: 42 leaves out
    // "Tractor", 41 also "Weaver".
    int pairs = 42;  // with so many of the second words
    bool standsAlone = false;
};

constexpr FirstWord kFirstWords[] = {{"Amber"},      {"Azure"},      {"Bold", 43},   {"Brave"},
                                     {"Breezy", 41}, {"Bright", 41}, {"Calm", 43},   {"Cheery", 41},
                                     {"Chilly", 41}, {"Clever", 41}, {"Coral"},      {"Cosy"},
                                     {"Crisp"},      {"Dapper", 41}, {"Dizzy"},      {"Frosty", 41},
                                     {"Fuzzy"},      {"Gentle", 41}, {"Giant"},      {"Golden", 41},
                                     {"Grumpy", 39}, {"Happy"},      {"Honey"},      {"Ivory"},
                                     {"Jolly"},      {"Lucky"},      {"Mellow", 41}, {"Merry"},
                                     {"Minty"},      {"Misty"},      {"Old"},        {"Pepper", 41},
                                     {"Plucky", 41}, {"Rosy", 43},   {"Salty"},      {"Silky"},
                                     {"Silly"},      {"Silver", 41}, {"Snowy"},      {"Sour"},
                                     {"Sunny"},      {"Sweet"},      {"Tiny", 43},   {"Velvet", 40, true},
                                     {"Young"}};

// The order matters, since pairs cuts the list off at its end: a word put in the middle changes
// which names come out. The longest pairs, such as "VelvetCaptain", have 13 characters, within the
// 14 that ChangeName takes.
constexpr std::string_view kSecondWords[] = {
    "Badger", "Baker", "Barge",  "Bear",  "Beetle", "Captain", "Clover", "Club",    "Diamond", "Dragon", "Elf",
    "Falcon", "Ferry", "Finch",  "Fox",   "Glider", "Gnome",   "Goat",   "Hare",    "Heart",   "Jester", "Joker",
    "Knight", "Moon",  "Mule",   "Otter", "Owl",    "Panda",   "Pilot",  "Pixie",   "Potter",  "Robin",  "Rocket",
    "Sailor", "Spade", "Tailor", "Troll", "Wagon",  "Witch",   "Wizard", "Unicorn", "Weaver",  "Tractor"};

// Whole names, compared with case. The last two can't be drawn from the tables; they are refused
// when given to ChangeName.
constexpr std::string_view kRejected[] = {"GrumpyGoat", "GrumpyTroll", "GrumpyWitch", "OldGoat",   "OldMule",
                                          "OldTroll",   "OldWitch",    "SaltyWitch",  "SillyMule", "SourTroll",
                                          "SourWitch",  "FatPig",      "UglyToad"};

std::vector<std::string> MakeNames() {
    std::vector<std::string> names;
    for (const FirstWord& first : kFirstWords) {
        for (int i = 0; i < first.pairs; ++i) names.push_back(std::string(first.word).append(kSecondWords[i]));
        if (first.standsAlone) names.emplace_back(first.word);
    }
    return names;
}

// Asking for names changes no seeded deal.
const std::string& AnyOf(const std::vector<std::string>& words) {
    // The list must not be empty, or there is nothing to index.
    return words[Random::Cosmetic().Range(0, static_cast<int>(words.size()))];
}

}  // namespace

const std::vector<std::string>& RandomNames::All() {
    // Built once and kept, so the reference that Draw gets from AnyOf stays valid.
    static const std::vector<std::string> names = MakeNames();
    return names;
}

bool RandomNames::IsRejected(std::string_view name) { return std::ranges::count(kRejected, name) > 0; }

std::string RandomNames::Draw() {
    while (true)
        if (const std::string& name = AnyOf(All()); !IsRejected(name)) return name;
}

CsvResourceNameGenerationStrategy::CsvResourceNameGenerationStrategy(std::string_view csvPath)
    : CsvResourceNameGenerationStrategy(FromText(Assets::ReadText(std::string(csvPath) + ".csv"))) {}

// The columns are read independently: "Red,Fox," and then "Old,,OldFox" give two adjectives, one
// object and one exclusion, which leaves RedFox as the one possible name. A line with fewer than
// three cells throws.
CsvResourceNameGenerationStrategy CsvResourceNameGenerationStrategy::FromText(std::string_view text) {
    CsvResourceNameGenerationStrategy names;
    for (const std::string_view line : Split(text, '\n')) {
        const std::vector<std::string_view> cells = Split(line, ',');
        if (cells.size() < 3) throw std::invalid_argument(Format("names: expected three cells in '{0}'", line));
        if (!cells[0].empty()) names._adjectives.emplace_back(cells[0]);
        if (!cells[1].empty()) names._objects.emplace_back(cells[1]);
        if (!cells[2].empty()) names._exclusions.emplace(cells[2]);
    }
    // One allowed pair is enough for GetRandomName's loop to end; without it the loop would run
    // forever, so the text is refused here.
    for (const std::string& adjective : names._adjectives)
        for (const std::string& object : names._objects)
            if (!names._exclusions.contains(adjective + object)) return names;
    throw std::invalid_argument("names: expected an adjective and an object that may go together");
}

std::string CsvResourceNameGenerationStrategy::GetRandomName() {
    while (true)
        if (std::string name = AnyOf(_adjectives) + AnyOf(_objects); !_exclusions.contains(name)) return name;
}
