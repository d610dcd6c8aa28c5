/*
 * Draws golden hands from two text tables. Initialize must parse them first, as Load does: one
 * table gives the chance of each hand type by player level, the other says for each card how it
 * takes part in each type. GetNewGoldenHandIDs then draws a type, takes that type's certain cards,
 * draws more by weight without putting any back, and fills what is still open with random cards.
 */
#include "game/rules/golden_hand_data.h"

#include <ranges>

#include "engine/system/assets.h"
#include "foundation/util/tsv_parser.h"
#include "game/engine/hearts_game.h"
#include "game/rules/card_data.h"
#include "table/game_instance_manager.h"

namespace {

constexpr std::size_t StartingRow = 1, StartingColumn = 1, MinLevelRow = 1, CardIDRow = 0;
constexpr int kLevelOfEveryPlayer = 42;
constexpr std::size_t kHandSize = 13;

using Row = std::vector<std::string>;

// Drops the header and rows with fewer than two cells, such as blank lines, so that callers can
// read the first two columns without a check.
std::vector<Row> DataRows(std::string_view text) {
    std::vector<Row> rows = TSVParser::Parse(text);
    rows.erase(rows.begin(), rows.begin() + std::min(StartingRow, rows.size()));
    std::erase_if(rows, [](const Row& row) { return row.size() < 2; });
    return rows;
}

template <class Number>
Number Checked(std::optional<Number> parsed, std::string_view cell) {
    if (!parsed) throw std::invalid_argument(Format("golden hand table: expected a number, found \"{0}\"", cell));
    return *parsed;
}

int Integer(std::string_view cell) { return static_cast<int>(Checked(ParseInteger(cell), cell)); }

struct Candidate {
    std::string cardID;
    int weight;
};

// Needs at least one candidate, and weights above 0. With weights 3 and 2, the draw is 0 to 4: 0
// to 3 stop at the first candidate, while 4 leaves 1 after subtracting 3 and stops at the second.
std::string TakeOne(std::vector<Candidate>& candidates) {
    int total = 0;
    for (const Candidate& candidate : candidates) total += candidate.weight;
    // The first candidate has one chance more than its weight, the last one less.
    auto picked = candidates.begin();
    for (int rest = Random::Range(0, total); rest > picked->weight; ++picked) rest -= picked->weight;
    std::string cardID = std::move(picked->cardID);
    candidates.erase(picked);
    return cardID;
}

// Draws again when the card is already held. This ends because a hand short of 13 cards can't hold
// all 52.
void FillWithAnyCards(std::vector<std::string>& hand) {
    while (hand.size() < kHandSize) {
        const std::string& cardID = CardCatalog::Cards()[Random::Range(0, kCardCount)].ID();
        if (std::ranges::find(hand, cardID) == hand.end()) hand.push_back(cardID);
    }
}

}  // namespace

GoldenHandData GoldenHandData::Load() {
    GoldenHandData data = Assets::Load<GoldenHandData>("golden_hand");
    data.Initialize(true);
    return data;
}

void GoldenHandData::Initialize(bool) {
    typeProbabilities.clear();
    for (const Row& row : DataRows(typeProbabilityTSV)) {
        TypeProbabilityData& record = typeProbabilities.emplace_back();
        record.MinimumApplicableLevel = Integer(row[MinLevelRow]);
        for (const std::string& cell : row | std::views::drop(MinLevelRow + 1))
            record.Probabilities.push_back(Checked(ParseNumber(cell), cell));
    }
    cardProbabilities.clear();
    for (const Row& row : DataRows(cardProbabilityTSV))
        cardProbabilities.push_back({row[CardIDRow], Row(row.begin() + StartingColumn, row.end())});
}

// Searches from the bottom, so rows should be in ascending order of level. With rows for 1, 10 and
// 50, level 42 gets the row for 10.
const GoldenHandData::TypeProbabilityData& GoldenHandData::GetTypeProbabilityDataByPlayerLevel(int playerLevel) const {
    for (const TypeProbabilityData& row : typeProbabilities | std::views::reverse)
        if (row.MinimumApplicableLevel <= playerLevel) return row;
    throw std::runtime_error(
        "No applicable golden hand type probability was found. There is something wrong with the data.");
}

// Walks the running sum of the percentages. For 70, 20 and 10, a draw of 75 passes 70 and stops at
// 90, which is type 1. If the percentages add up to less than the draw, type 0 is the answer.
int GoldenHandData::DrawType() const {
    const std::vector<double>& percentages = GetTypeProbabilityDataByPlayerLevel(kLevelOfEveryPlayer).Probabilities;
    const double drawn = Random::Range(0.0f, 100.0f);
    double sum = 0;
    for (int type = 0; type < std::ssize(percentages); ++type) {
        sum += percentages[type];
        if (drawn <= sum) return type;
    }
    return 0;
}

std::vector<std::string> GoldenHandData::GetNewGoldenHandIDs() const {
    const int type = DrawType();
    if (HeartsGame* game = GameInstanceManager::RunningGame()) game->SetGoldenHandUsedThisRound(std::to_string(type));

    std::vector<std::string> hand;
    std::vector<Candidate> candidates;
    for (const CardProbabilityData& card : cardProbabilities) {
        // A row with too few columns for the drawn type throws here.
        const std::string& entry = card.Probabilities.at(type);
        if (entry == AutoIncludeCardID) {
            hand.push_back(card.CardID);
        } else if (const int weight = Integer(entry); weight > 0) {
            candidates.push_back({card.CardID, weight});
        }
    }
    while (hand.size() < kHandSize && !candidates.empty()) hand.push_back(TakeOne(candidates));
    FillWithAnyCards(hand);
    return hand;
}
