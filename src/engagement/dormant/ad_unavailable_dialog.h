#pragma once

#include "ui/dialogs/presentable_canvas.h"

// Says that there is no video, and offers one more attempt.
class AdUnavailableDialog : public PresentableCanvas {
public:
    static void Show(Callback handler, Callback tryAgainHandler);

    static void Build(SceneObject& root);
    void TryAgainButtonPress();
    void CloseDialog() override {}

private:
    Callback _tryAgainHandler;
};
