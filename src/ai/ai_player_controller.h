#pragma once

#include "game/model/player_controller.h"

// A computer's seat: "Controllers/AIPlayerController". It answers inside the call.
class AIPlayerController : public PlayerController {
public:
    void SwitchToPass() override;
    void SwitchToPlay() override;
};
