#pragma once

#include "engine/core.h"

struct ClassicGoalsPopupController {
    enum class Source { Open, MainMenu, InGame, GameOver, MainMenuButton };
};

// The player's challenges. While there are none, it closes without having been seen.
class ChallengesDialog {
public:
    static void Show(ClassicGoalsPopupController::Source, const Callback& completion) {
        if (completion) completion();
    }
};
