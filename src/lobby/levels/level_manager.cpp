#include "lobby/levels/level_manager.h"

#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "challenges/statistics/dynamic_statistics_tracking_manager.h"
#include "foundation/core/notification_manager.h"

namespace {

constexpr std::int64_t kLargest = std::numeric_limits<int>::max();
constexpr std::int64_t kSlack = 10;  // experience further than this above its level's threshold is damaged

void Store(int level, std::int64_t points, const char* notification) {
    PlayFabManager::UpdateExperience(level, static_cast<int>(points));
    NotificationManager::PostNotification(notification);
}

void AnnounceLevel() {
    NotificationManager::PostNotification(LevelManager::LevelUpdatedNotificaton);
    DynamicStatisticsTrackingManager::ActivateTracker(DynamicStatisticsTrackingManager::LEVEL);
}

}  // namespace

int LevelManager::level() { return std::max(1, PlayFabManager::ExperienceLevel()); }

int LevelManager::awardedXP() { return PlayFabManager::ExperiencePoints(); }

std::vector<LevelDefinition> LevelManager::ChooseTable() {
    const auto& tables = PlayFabManager::TitleData().levelDefinitions;
    if (!tables) throw std::invalid_argument("Missing level tables: levelDefinitions");
    if (tables->empty()) throw std::invalid_argument("Empty level table list");
    if (!tables->contains(DEFAULT_LEVEL_TABLE_ID))
        Log::Warning(
            Format("Level tables 'levelDefinitions' missing default identifier '{0}'", DEFAULT_LEVEL_TABLE_ID));

    std::string tableId = VariableManager::GetVariable(ABTestPredefinedVariable::LevelsTableId, DEFAULT_LEVEL_TABLE_ID);
    const auto hasRows = [&] { return tables->contains(tableId) && !tables->at(tableId).empty(); };
    if (tableId != DEFAULT_LEVEL_TABLE_ID && !hasRows()) {
        Log::Warning(
            Format("[LevelManager] Could not find table '{0}'. Reverting to '{1}'", tableId, DEFAULT_LEVEL_TABLE_ID));
        tableId = DEFAULT_LEVEL_TABLE_ID;
    }
    if (!hasRows()) throw std::invalid_argument(Format("The level table '{0}' has no rows", tableId));

    std::vector<LevelDefinition> table = tables->at(tableId);
    for (LevelDefinition& row : table) row.xpThreshold = std::max(1, row.xpThreshold);
    return table;
}

const std::vector<LevelDefinition>& LevelManager::levels() {
    if (_levels->empty()) _levels = ChooseTable();
    return *_levels;
}

const LevelDefinition& LevelManager::GetDefinitionForLevel(int l) {
    return levels()[std::clamp(l, 1, static_cast<int>(levels().size())) - 1];
}

const LevelDefinition& LevelManager::GetLevelDefinitionByLvl(int lvl) {
    const auto found = std::ranges::find(levels(), lvl, &LevelDefinition::level);
    return found == levels().end() ? levels().back() : *found;
}

void LevelManager::AddExperience(std::int64_t points, const std::function<void(bool, std::int64_t)>& handler) {
    const int before = level();
    int reached = before;
    std::int64_t xp = awardedXP();
    if (points >= 1 && points < kLargest) {
        if (xp < 0 || xp > xpThreshold() + kSlack) xp = 0;
        for (xp += points; xp >= ThresholdForLevel(reached) && reached < kLargest;) {
            xp -= ThresholdForLevel(reached);
            newLvlForLevelUpNow = ++reached;
            NotificationManager::PostNotification(LevelUpNowNotificaton);
        }
    }
    PlayFabManager::UpdateExperience(reached, static_cast<int>(xp));
    if (handler) handler(reached > before, awardedXP());
    NotificationManager::PostNotification(ExperienceUpdatedNotifiation);
    if (reached > before) AnnounceLevel();
}

bool LevelManager::CheckXPAndLevelUp() {
    if (!isReadyToLevelUp()) return false;
    DynamicStatisticsTrackingManager::ActivateTracker(DynamicStatisticsTrackingManager::LEVEL);
    Store(level() + 1, awardedXP() - xpThreshold(), ExperienceUpdatedNotifiation);
    NotificationManager::PostNotification(LevelUpdatedNotificaton);
    return true;
}

void LevelManager::RemoveExperience(std::int64_t points) {
    Store(level(), std::clamp<std::int64_t>(awardedXP() - points, 0, kLargest), ExperienceUpdatedNotifiation);
}

void LevelManager::SetZeroExperience() { Store(level(), 0, ExperienceUpdatedNotifiation); }

void LevelManager::IncrementLevel() { Store(level() + 1, 0, LevelUpdatedNotificaton); }

void LevelManager::DecrementLevel() { Store(std::max(level() - 1, 1), 0, LevelUpdatedNotificaton); }

int LevelManager::CheckExpByOverflow(std::int64_t addXpPoint, std::string_view) {
    return addXpPoint < kLargest ? static_cast<int>(addXpPoint) : 0;
}

int LevelManager::CheckExpByOverflowSync(std::int64_t addXpPoint, int currentLevel, std::string_view,
                                         const std::function<void(bool)>& handler) {
    const std::int64_t most = std::min(ThresholdForLevel(currentLevel) + kSlack, kLargest);
    const bool refused = addXpPoint > most || addXpPoint < -most;
    if (handler) handler(refused);
    return refused ? 0 : static_cast<int>(addXpPoint);
}
