#pragma once

#include "engine/core.h"
#include "lobby/levels/level_definition.h"

// The player's level, from 1, and the experience earned within it. The back end's mirror keeps both.
class LevelManager {
public:
    static constexpr const char* LevelUpNowNotificaton = "LevelUpNow";  // for each level, before it is stored
    static constexpr const char* LevelUpdatedNotificaton = "LevelUpdated";
    static constexpr const char* ExperienceUpdatedNotifiation = "ExperienceUpdated";
    static constexpr const char* DEFAULT_LEVEL_TABLE_ID = "default";

    static inline Global<int> newLvlForLevelUpNow;

    static int level();
    static int awardedXP();
    static int xpThreshold() { return ThresholdForLevel(level()); }
    static int ThresholdForLevel(int l) { return GetDefinitionForLevel(l).xpThreshold; }
    static bool isReadyToLevelUp() { return awardedXP() >= xpThreshold(); }

    // Chosen on first use. Never empty, and no threshold is below 1. Throws if the title data has no table to give.
    static const std::vector<LevelDefinition>& levels();
    static std::vector<LevelDefinition> ChooseTable();  // as the remote configuration has it now
    // By position and by the row's own number. Past the end, both give the last row.
    static const LevelDefinition& GetDefinitionForLevel(int l);
    static const LevelDefinition& GetLevelDefinitionByLvl(int lvl);

    // Passes as many levels as the points reach. The handler hears whether there was one, and the experience now.
    static void AddExperience(std::int64_t points, const std::function<void(bool, std::int64_t)>& handler = {});
    static bool CheckXPAndLevelUp();
    static void RemoveExperience(std::int64_t points);
    static void SetZeroExperience();
    static void IncrementLevel();
    static void DecrementLevel();

    static void CheckExpByDifficulty(std::int64_t /*addXpPoint*/) {}
    static int CheckExpByOverflow(std::int64_t addXpPoint, std::string_view eventPlace);
    // The server's experience, or 0 if that can't be true of the level. The handler hears whether it was refused.
    static int CheckExpByOverflowSync(std::int64_t addXpPoint, int currentLevel, std::string_view eventPlace,
                                      const std::function<void(bool)>& handler = {});

private:
    static inline Global<std::vector<LevelDefinition>> _levels;
};
