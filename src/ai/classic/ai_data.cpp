/*
 * Turns the raw configuration of the classic computer players into settings for each level, and
 * builds from them the systems that a seat plays with. Initialize has to run before the lookups,
 * since it expands the modifier lists and fills the difficulty tables from their text. After that
 * a level and a seat give an id, and the id gives a reasoning and a reward system. Malformed
 * tables throw, while an unknown id is logged and replaced.
 */
#include "ai/classic/ai_data.h"

#include "analytics/variable_manager.h"
#include "foundation/util/tsv_parser.h"
#include "game/engine/hearts_game.h"

namespace {

template <class Parse>
auto Cell(const std::vector<std::string>& row, int index, Parse parse) {
    // A row that is too short and a cell that does not parse both end as nullopt, so one check
    // covers them.
    const auto number = index < std::ssize(row) ? parse(row[index]) : std::nullopt;
    if (!number) throw std::invalid_argument(Format("aiData: cell {0} of a table is missing or no number", index));
    return *number;
}

int IntegerCell(const std::vector<std::string>& row, int index) {
    return static_cast<int>(Cell(row, index, ParseInteger));
}

std::shared_ptr<AIReasoningSystem> MakeReasoningSystem(std::string variant, int id, const AIModifiers& entry,
                                                       std::shared_ptr<ProviderAISimulationTreeNode> provider) {
    using enum AIStrategyType;
    // The strategies go in by position, so their order has to match the constructor's: avoid,
    // prevent, shoot.
    return std::make_shared<AIReasoningSystem>(
        std::move(variant), id, entry.ReasoningModifiers,
        AIStrategy(AvoidPoints, entry.AvoidPointsPassModifiers, entry.AvoidPointsPlayModifiers),
        AIStrategy(PreventShootTheMoon, entry.PreventShootTheMoonPassModifiers, entry.PreventShootTheMoonPlayModifiers),
        AIStrategy(ShootTheMoon, entry.ShootTheMoonPassModifiers, entry.ShootTheMoonPlayModifiers),
        std::move(provider));
}

}  // namespace

void AIModifiers::Describe(JsonFields& fields) {
    fields("ID", ID);
    fields("AvoidPointsPassModifiers", AvoidPointsPassModifiers);
    fields("AvoidPointsPlayModifiers", AvoidPointsPlayModifiers);
    fields("PreventShootTheMoonPassModifiers", PreventShootTheMoonPassModifiers);
    fields("PreventShootTheMoonPlayModifiers", PreventShootTheMoonPlayModifiers);
    fields("ShootTheMoonPassModifiers", ShootTheMoonPassModifiers);
    fields("ShootTheMoonPlayModifiers", ShootTheMoonPlayModifiers);
    fields("ReasoningModifiers", ReasoningModifiers)("RewardModifiers", RewardModifiers);
}

void AIData::Describe(JsonFields& fields) {
    fields("AiDifficultyLevelCount", AiDifficultyLevelCount)("RewardModifiersTSV", RewardModifiersTSV);
    fields("DifficultyTable", DifficultyTable)("FtueAIModifiers", FtueAIModifiers)("AIModifiers", AIModifiers);
    fields("maxAiDifficulty", maxAiDifficulty)("FtueStrategyModifiersTSV", FtueStrategyModifiersTSV);
    fields("FtueReasoningModifiersTSV", FtueReasoningModifiersTSV)("FtueRewardModifiersTSV", FtueRewardModifiersTSV);
    fields("StrategyModifiersTSV", StrategyModifiersTSV)("ReasoningModifiersTSV", ReasoningModifiersTSV);
}

void AIData::Initialize(bool /*newData*/) {
    if (RewardModifiersTSV.empty()) throw std::invalid_argument("RewardModifiersTSV");
    if (AIModifiers.empty()) throw std::invalid_argument("AIModifiers");
    if (DifficultyTable.empty()) throw std::invalid_argument("DifficultyTable");

    const auto rows = TSVParser::Parse(GetPropertyVariant("RewardModifiersTSV", RewardModifiersTSV).at(0));
    // The level count comes first because the three steps below loop over it. Copying has to
    // precede the reward ranges, or the first entry would overwrite them.
    maxAiDifficulty = GetPropertyVariant("AiDifficultyLevelCount", AiDifficultyLevelCount);
    CopyFirstEntries();
    ApplyRewardRanges(rows.at(0));
    BuildDifficultyTables();
}

void AIData::CopyFirstEntries() {
    for (auto& [variant, entries] : AIModifiers) {
        // The new list is complete before the assignment, so it can be filled from the list it
        // replaces. Further entries are dropped, and a variant with none throws. A count of 3
        // gives the ids 1, 2 and 3.
        entries = std::vector(maxAiDifficulty, entries.at(0));
        for (int index = 0; index < maxAiDifficulty; ++index) entries[index].ID = index + 1;
    }
}

void AIData::ApplyRewardRanges(const std::vector<std::string>& row) {
    // Position 2 starts at cell 14: the id, then the six bounds in cells 15 to 20. An id that
    // these groups do not name keeps the ranges copied from the first entry. As the loop runs
    // downwards, the lower position wins if an id occurs twice.
    for (int position = maxAiDifficulty - 1; position > 0; --position) {
        for (auto& [variant, entries] : AIModifiers) {
            int cell = position * rewardRangesColumnLength;
            // Ids count from 1 and the list from 0; at() throws for an id outside 1 to
            // maxAiDifficulty.
            AIRewardModifiers& rewards = entries.at(IntegerCell(row, cell) - 1).RewardModifiers;
            for (AIRewardRange* range : {&rewards.PassRange, &rewards.LeadRange, &rewards.FollowRange})
                for (float* bound : {&range->Min, &range->Max})
                    *bound = static_cast<float>(Cell(row, ++cell, ParseNumber));
        }
    }
}

void AIData::BuildDifficultyTables() {
    for (auto& [variant, table] : DifficultyTable) {
        const std::vector<std::string> row = TSVParser::Parse(table.TableTSV).at(0);
        // Levels already in the map would otherwise count as duplicates below.
        table.Table.clear();
        for (int position = 0; position < maxAiDifficulty; ++position) {
            // Here position 0 is read too. Position 1 starts at cell 5 with the level, and cells 6
            // to 9 hold the ids of seats 0 to 3.
            int cell = position * difficultyTableColumnLength;
            const int level = IntegerCell(row, cell);
            if (table.Table.contains(level)) throw std::invalid_argument(Format("aiData: level {0} twice", level));
            for (int& id : table.Table[level]) id = IntegerCell(row, ++cell);
        }
    }
}

const AIModifiers* AIData::GetAIModifiers(int id) const {
    const auto* entries = AIModifiers.Find(liveTestKey);
    if (!entries) {
        Log::Error(MissingVariant("AIModifiers", liveTestKey));
        return nullptr;
    }
    if (entries->size() == 1) return &entries->front();
    const auto found = std::ranges::find(*entries, id, &::AIModifiers::ID);
    if (found != entries->end()) return &*found;
    Log::Error(Format("No AI modifiers with matching ID: {0}", id));
    return nullptr;
}

const AIModifiers& AIData::UsableModifiers(int id) const {
    // Static, so that a reference to it stays valid after the return. It serves only if the live
    // variant is missing or has no entries.
    static const ::AIModifiers empty;
    if (const ::AIModifiers* entry = GetAIModifiers(id)) return *entry;
    const auto* entries = AIModifiers.Find(liveTestKey);
    return entries && !entries->empty() ? entries->front() : empty;
}

std::shared_ptr<AIReasoningSystem> AIData::GetAIReasoningSystem(int id) const {
    const ::AIModifiers& entry = UsableModifiers(id);
    // The system carries the ID of the entry that was used, which after a fallback can differ from
    // the id asked for.
    return MakeReasoningSystem(liveTestKey, entry.ID, entry, _nodeProvider);
}

std::shared_ptr<AIRewardSystem> AIData::GetAIRewardSystem(int id) const {
    const ::AIModifiers& entry = UsableModifiers(id);
    return std::make_shared<AIRewardSystem>(entry.ID, entry.RewardModifiers);
}

const AIModifiers& AIData::FtueModifiers() const { return GetPropertyVariant("FtueAIModifiers", FtueAIModifiers); }

std::shared_ptr<AIReasoningSystem> AIData::GetFTUEAIReasoningSystem(int id, int playerID) const {
    if (playerID == HeartsGame::HumanPlayerIndex) return GetAIReasoningSystem(id);
    // For the opponents the id asked for is ignored; they get 0, which no copied level has.
    return MakeReasoningSystem(defaultVariant, 0, FtueModifiers(), _nodeProvider);
}

std::shared_ptr<AIRewardSystem> AIData::GetFTUEAIRewardSystem(int id, int playerID) const {
    if (playerID == HeartsGame::HumanPlayerIndex) return GetAIRewardSystem(id);
    return std::make_shared<AIRewardSystem>(0, FtueModifiers().RewardModifiers);
}

const AIDifficultyTable& AIData::PlacementTable() const {
    const std::string variant = VariableManager::GetAIDifficultyPlacementTable(defaultVariant);
    return GetPropertyVariant("DifficultyTable", DifficultyTable, variant);
}

int AIData::GetAIForDifficultyLevel(int difficultyLevel, int playerID) const {
    Log::Info(Format("difficultyLevel {0}   playerID {1}", difficultyLevel, playerID));
    // at() throws for a level that the table lacks and for a seat outside 0 to 3.
    return PlacementTable().Table.at(difficultyLevel).at(playerID);
}

int AIData::GetDifficultyAdjustment(int placement, int playerLevel) const {
    if (placement < gamePlacementForfeit || placement > gamePlacementFourth) return 0;
    const AIDifficultyTable& table = PlacementTable();
    // In the order of the placement constants, which start at -1: a forfeit has index 0, first
    // place 1 and fourth place 4.
    const std::array byPlacement{&table.ForfeitGame, &table.Place1stInGame, &table.Place2ndInGame,
                                 &table.Place3rdInGame, &table.Place4thInGame};
    const AIDifficultyAdjustment& adjustment = *byPlacement[placement - gamePlacementForfeit];

    const auto& ranges = adjustment.LevelRanges;
    // Searched from the back, so the last of several overlapping ranges wins: with 1 to 10 and 5
    // to 20, level 7 takes the second.
    const auto odds = std::find_if(ranges.rbegin(), ranges.rend(), [&](const AILevelRangeOdds& range) {
        return range.MinLevel <= playerLevel && playerLevel <= range.MaxLevel;
    });
    // The draw happens only if a range matched. Odds of 25 let the adjustment through when the
    // draw is at most 25.
    return odds != ranges.rend() && Random::Range(0.f, 100.f) <= odds->Odds ? adjustment.DifficultyAdjustment : 0;
}
