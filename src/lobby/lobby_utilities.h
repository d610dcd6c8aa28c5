#pragma once

#include "foundation/core/singletons.h"

// Keeps its object, which fills the screen, clear of a notch.
class SafeArea : public Component {
public:
    void OnFirstFrame() override { StartRoutine(Watch()); }
    void ApplySafeArea();

private:
    Routine Watch();

    Rect lastSafeArea;
};

// Writes the player's id into the label on its object.
class PlayFabIdLabel : public Component {
public:
    void OnFirstFrame() override;

private:
    void PlayFabManagerOnLogin();
};

class PlayerInfoManager : public SceneSingleton<PlayerInfoManager> {};
