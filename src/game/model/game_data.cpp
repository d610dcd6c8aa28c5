/*
 * Fills the shared game info for either a tutorial or a new default game. Both paths first take
 * the mode and league from SetupFirstMode, then set their own flags and an end score that a test
 * variable can change.
 */
#include "game/model/game_data.h"

#include "analytics/variable_getters.h"
#include "analytics/variable_manager.h"

namespace {

int EndScore(ABTestPredefinedVariable variable, int usual) {
    const int score = VariableManager::GetVariable(variable, usual);
    // A configured 0 or -5 gives way to the usual score, while 1 is kept.
    return score < 1 ? usual : score;
}

GameInfoForPlay& SetupFirstMode() {
    GameData::currentGameInfoEndGame->haveInfoEndGame = false;
    GameInfoForPlay& info = *GameData::currentGameInfoForPlay;
    info.gameModeCount =
        VariableManager::GetVariable(ABTestPredefinedVariable::GameModeCount, AB_gameModeCount::full_hearts_only);
    // The count is checked before its names are looked up, since front() needs a list that isn't
    // empty.
    AB_gameModeCount::CheckForCorrect(info.gameModeCount);
    info.gameModeName = AB_gameModeCount::GetNameGameModeByABvar(info.gameModeCount).front();
    info.leagueId = GameInfoForPlay::FirstLeagueId;
    return info;
}

}  // namespace

void GameData::SetupTutorialGameValue() {
    GameInfoForPlay& info = SetupFirstMode();
    info.isNewGame = false;
    info.isTutorialGame = true;
    info.maxScore = EndScore(ABTestPredefinedVariable::GameEndScore_Ftue, 50);
}

void GameData::SetupDefaultValue() {
    GameInfoForPlay& info = SetupFirstMode();
    info.isNewGame = true;
    info.maxScore = EndScoreOfMode(info.gameModeName);
}

int GameData::EndScoreOfMode(std::string_view gameModeName) {
    using enum ABTestPredefinedVariable;
    if (gameModeName == AB_gameModeCount::quick_game) return EndScore(GameEndScore_Quick, 25);
    return EndScore(gameModeName == AB_gameModeCount::full_game ? GameEndScore_Full : Game_EndScore, 50);
}
