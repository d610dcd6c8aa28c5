#pragma once

#include "engine/core.h"

namespace engine {
class AnimatorState;
class CanvasGroup;
class Graphic;
}  // namespace engine

// On the root of every dialog, window and spinner; house::ModalScreen puts it there. The back key goes the way of a
// finger: it never reaches what lies under the backdrop, and is answered only while the content can be tapped.
class Modal : public Component {
public:
    // The one on that root. Whatever was built without one gets one that is up for as long as it is active.
    static Modal& Of(SceneObject& root) { return root.GetOrAdd<Modal>(); }

    // What the back key does here. Without an action it does nothing.
    void TakeBackKey(Callback action) { _back = std::move(action); }

    // From the start of its opening to the end of its closing.
    bool IsUp() const;
    // Up, and neither opening nor closing.
    bool AcceptsInput() const;
    // Neither taps nor the back key are answered while an animator is in that state.
    void DeafDuring(AnimatorState& state);

    void OnActivated() override;

    Event<> onReopened;  // a dialog that had closed and was kept
    Ref<Graphic> backdrop;
    Ref<CanvasGroup> content;

private:
    Callback _back;
};
