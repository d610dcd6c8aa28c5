#pragma once

#include <map>

#include "ai/classic/ai_reasoning_system.h"
#include "ai/classic/ai_reward_system.h"
#include "ai/classic/simulation_providers.h"
#include "backend/play_fab_data.h"

// How a classic seat plays at one difficulty. A copy shares the modifier objects.
struct AIModifiers {
    void Describe(JsonFields& fields);

    int ID = 0;
    AIStrategyModifiers AvoidPointsPassModifiers, AvoidPointsPlayModifiers;
    AIStrategyModifiers PreventShootTheMoonPassModifiers, PreventShootTheMoonPlayModifiers;
    AIStrategyModifiers ShootTheMoonPassModifiers, ShootTheMoonPlayModifiers;
    AIReasoningModifiers ReasoningModifiers;
    AIRewardModifiers RewardModifiers;
};

struct AILevelRangeOdds {
    int MinLevel = 0, MaxLevel = 0;
    float Odds = 0;  // percent
    JSON_FIELDS(MinLevel, MaxLevel, Odds)
};

struct AIDifficultyAdjustment {
    std::vector<AILevelRangeOdds> LevelRanges;
    int DifficultyAdjustment = 0;
    JSON_FIELDS(LevelRanges, DifficultyAdjustment)
};

struct AIDifficultyTable {
    std::string TableTSV;                     // one row; for each level, its number and the four seats' ids
    std::map<int, std::array<int, 4>> Table;  // the same, once initialised
    AIDifficultyAdjustment Place1stInGame, Place2ndInGame, Place3rdInGame, Place4thInGame, ForfeitGame;
    JSON_FIELDS(TableTSV, Table, Place1stInGame, Place2ndInGame, Place3rdInGame, Place4thInGame, ForfeitGame)
};

// The title data's "aiData": the configuration of the classic computer players. To be read with type names.
class AIData : public PlayFabData {
public:
    static constexpr const char* liveTestKey = "livetest3";  // the variant of AIModifiers that seats are built from
    static constexpr int gamePlacementFirst = 0, gamePlacementSecond = 1, gamePlacementThird = 2;
    static constexpr int gamePlacementFourth = 3, gamePlacementForfeit = -1;

    void Describe(JsonFields& fields);
    // Makes one entry for each level out of each variant's first, and applies the two tables. Throws if something is
    // missing or malformed.
    void Initialize(bool newData) override;

    // An only entry serves every id. Null, with an error in the log, if there is none.
    const ::AIModifiers* GetAIModifiers(int id) const;
    // Without an entry of that id these take the first, or else an empty one: a seat can always be built.
    std::shared_ptr<AIReasoningSystem> GetAIReasoningSystem(int id) const;
    std::shared_ptr<AIRewardSystem> GetAIRewardSystem(int id) const;
    // For a first game, in which the human's opponents follow FtueAIModifiers.
    std::shared_ptr<AIReasoningSystem> GetFTUEAIReasoningSystem(int id, int playerID) const;
    std::shared_ptr<AIRewardSystem> GetFTUEAIRewardSystem(int id, int playerID) const;

    int GetAIForDifficultyLevel(int difficultyLevel, int playerID) const;
    // By chance, the change of difficulty after a game; 0 where the table has nothing for that place and level.
    int GetDifficultyAdjustment(int placement, int playerLevel) const;

    Variants<int> AiDifficultyLevelCount;
    // The first text is one row; for each level, its id and the least and most for a pass, a lead and a follow. The
    // row's first group is not read.
    Variants<std::vector<std::string>> RewardModifiersTSV;
    Variants<AIDifficultyTable> DifficultyTable;
    Variants<::AIModifiers> FtueAIModifiers;
    Variants<std::vector<::AIModifiers>> AIModifiers;
    int maxAiDifficulty = 0;
    // Part of the format; nothing looks at them.
    Variants<std::string> FtueStrategyModifiersTSV, FtueReasoningModifiersTSV, FtueRewardModifiersTSV;
    Variants<std::vector<std::string>> StrategyModifiersTSV, ReasoningModifiersTSV;

private:
    static constexpr int rewardRangesColumnLength = 7, difficultyTableColumnLength = 5;

    void CopyFirstEntries();
    void ApplyRewardRanges(const std::vector<std::string>& row);
    void BuildDifficultyTables();
    const ::AIModifiers& UsableModifiers(int id) const;
    const ::AIModifiers& FtueModifiers() const;
    const AIDifficultyTable& PlacementTable() const;

    std::shared_ptr<ProviderAISimulationTreeNode> _nodeProvider = std::make_shared<ProviderAISimulationTreeNode>();
};

struct UserAIData : PlayFabData {
    static constexpr const char* AIDifficultyUploadID = "AIDifficulty";

    int AIDifficulty = 4;
    JSON_FIELDS(AIDifficulty)
};
