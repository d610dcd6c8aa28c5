#include "tournament/dormant/tournament_play_now_buttons_controller.h"

#include "engine/motion/animator.h"
#include "tournament/screens/ui_tournament_manager.h"

using Tournament::EnumTournamentState;

TournamentPlayNowButtonsController::TournamentPlayNowButtonsController(SceneObject& playNowButtons, SceneObject& prompt)
    : playNowButtonsContainer(playNowButtons), tapToContinue(prompt) {}

void TournamentPlayNowButtonsController::OnCreated() {
    UITournamentManager::Follow(this, [this] { UpdateState(); });
}

void TournamentPlayNowButtonsController::UpdateState() {
    const EnumTournamentState state = UITournamentManager::TournamentState();
    const bool counts = state == EnumTournamentState::activate || state == EnumTournamentState::locked;
    playNowButtonsContainer->SetActive(counts);
    tapToContinue->SetActive(!counts);
    if (const auto animator = tapToContinue->Get<Animator>()) animator->SetEnabled(!counts);
}
