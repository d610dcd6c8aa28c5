#include "ai/ai_player_controller.h"

namespace {

const Template aiPlayerController("Controllers/AIPlayerController",
                                  [](SceneObject& root) { root.Add<AIPlayerController>(); });

}  // namespace

void AIPlayerController::SwitchToPass() {
    PlayerController::SwitchToPass();
    SubmitPass(lastCardPassChoices);
}

void AIPlayerController::SwitchToPlay() {
    PlayerController::SwitchToPlay();
    SubmitPlay(lastCardPlayChoice);
}
