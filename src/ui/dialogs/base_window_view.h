#pragma once

#include "ui/dialogs/wait_for_dialog_result.h"
#include "ui/widgets/component_view.h"

// A menu window that fills its parent. Its panel is the first canvas group below it. Its template is built with
// house::DialogPanel or house::ModalScreen, as a ModalKind::Window.
class BaseWindowView : public ComponentView {
public:
    // Activates the window and hides it under that parent.
    void SetupBeforeShow(SceneObject& parent);
    // The view fills the parent, with its panel far below the screen.
    static void HideToUp(SceneObject& view, SceneObject& parent);
    static void OpenInCenter(SceneObject& view, SceneObject& parent);

    // The back key does this while the window is the topmost and can be tapped; without an action, nothing.
    void TakeBackKey(Callback action);
    // Over when the window is destroyed or switched off.
    std::shared_ptr<WaitForDialogResult> Ended() { return WaitForDialogResult::For(this); }

    Ref<SceneObject> GetParent() const { return _parent; }
    SceneObject& rectTransform() const { return Object(); }

private:
    Ref<SceneObject> _parent;
};
