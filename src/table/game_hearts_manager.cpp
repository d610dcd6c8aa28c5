#include "table/game_hearts_manager.h"

#include "tutorial/tutorial_manager.h"

TutorialManager* GameHeartsManager::Tutorial() {
    const auto root = Instance();
    return root ? root->tutorialManager.Get() : nullptr;
}

void GameHeartsManager::OnFrame() {
    if (!isPaused) roundAndGameTimer.Update();
}

void GameHeartsManager::SetActiveMenuBtn(bool show) {
    const bool hasMenu = !tutorialManager || !tutorialManager->IsTutorialGame();
    if (menuBtn) menuBtn->SetActive(hasMenu && show);
    mainMenuIsOpen = hasMenu && !show;
}
