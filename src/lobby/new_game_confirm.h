#pragma once

#include "lobby/window_models.h"
#include "ui/dialogs/base_window_view.h"
#include "ui/widgets/presenters.h"

namespace engine {
class Button;
class CanvasGroup;
}  // namespace engine

struct WindowNewGameConfirmModel : BaseWindowModel {
    Callback actionStart, actionCancel;
};

// Asks before a new game takes the place of the saved one. The back key cancels.
class WindowNewGameConfirmView : public BaseWindowView {
public:
    static void Build(SceneObject& root);

    Ref<Button> startBtn, cancelBtn, closeBtn;
    Ref<CanvasGroup> canvasGroup;
};

class WindowNewGameConfirmPresenter : public BasePresenter<WindowNewGameConfirmModel, WindowNewGameConfirmView> {
public:
    void Close();

private:
    void DoSetView() override;
};
