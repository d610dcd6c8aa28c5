#include "tutorial/tutorial_on_game_scene.h"

#include "analytics/variable_getters.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "table/game_hearts_manager.h"
#include "tutorial/ftue_manager.h"
#include "tutorial/tutorial_ftue_modal.h"

void TutorialOnGameScene::OnCreated() {
    isPlayerSeeNowSlides = true;
    inst = this;
}

void TutorialOnGameScene::StartFromController() {
    isPlayerNotSeeSlidesBefore = NeedShowTutorialSlides();
    const bool hasSlides =
        AB_typeTutorialSlides::GetTypeTutorialSlides() != AB_typeTutorialSlides::AB_typeTutorialSlides_disable;
    if (isPlayerNotSeeSlidesBefore && hasSlides && GameHeartsManager::IsTutorialGame()) {
        TutorialFTUEModal::Open(*parentForTutor);
    } else {
        SetPlayerSeeSlides();
    }
}

bool TutorialOnGameScene::NeedShowTutorialSlides() {
    if (!Preferences::HasKey(keyTutorFTUE)) return !PlayFabManager::GetFlag(keyTutorFTUE);
    FtueManager::SaveFlag(keyTutorFTUE);
    return false;
}

void TutorialOnGameScene::SetPlayerSeeSlides() {
    FtueManager::SaveFlag(keyTutorFTUE);
    isPlayerSeeNowSlides = false;
}

void TutorialOnGameScene::ResetSlides() { Preferences::DeleteKey(keyTutorFTUE); }

void TutorialOnGameScene::SetCountCardSelectedOnPassState(int count) {
    _countCardSelectedOnPassState = count;
    actionCountCardSelectedOnPassState.Invoke(count);
}
