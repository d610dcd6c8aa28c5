#pragma once

#include "engine/core.h"

// Fills the challenges dialog with its one card, in its first frame.
class ClassicGoalsPopupController : public Component {
public:
    enum class Source { Open, MainMenu, InGame, GameOver, MainMenuButton };

    static constexpr std::string_view ChallengeOpenDialogNotification = "elc:challengesOpenDialog";

    void OnFirstFrame() override;
    void ClearChallenges() { challengesPanel->DestroyChildren(); }
    void LoadChallenges();

    Source source = Source::Open;  // decides how a collected challenge is celebrated
    Ref<SceneObject> challengesPanel;
};
