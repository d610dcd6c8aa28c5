#pragma once

#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class CanvasGroup;
}

// Says what challenges are for.
class ChallengeOnboardingDialog : public PresentableCanvas {
public:
    static void Show(Callback completionHandler);
    void CloseDialog() override {}  // its button dismisses it
};

// Moves a hint's arrow and text sideways together.
class ChallengeDialogViewAdjusting : public Component {
public:
    void Adjust() const;

    Ref<SceneObject> _parentForStartGameArrow, _parentForStartGameText;
    float _shiftedPos = 0;
};

// Hides a challenge while a prompt of the system lies over it. The first one made is the instance.
class FTUEChallengeCharging : public Component {
public:
    static inline Global<Ref<FTUEChallengeCharging>> Instance;

    void OnCreated() override;
    void IOSPromptActive() const { SetShown(false); }
    void ResetChargingPopup() const { SetShown(true); }

    Ref<CanvasGroup> challengeCanvas;

private:
    void SetShown(bool shown) const;
};
