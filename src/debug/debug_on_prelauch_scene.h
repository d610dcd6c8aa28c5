#pragma once

namespace engine {
class Button;
class Image;
}  // namespace engine

// The launch scene's debug panel. The shipped scene has it without buttons, and then it shows nothing.
class DebugOnPrelauchScene : public Component {
public:
    static void BuildWithButtons(SceneObject& root);

    void OnFirstFrame() override;

    bool isDebugWaitFlagEnabled = false;  // holds the launch, in debug mode, until "Continue"

private:
    void OnClickDebug();
    void OnClickContinue();

    Ref<Button> debugButton, continueButton;
    Ref<Image> back;
};
