#pragma once

#include "ui/dialogs/popup_manager.h"
#include "ui/dialogs/presentable_canvas.h"

class AddMedalAnimEvents;
class ItemUnlockProgressBlock;
class OneMedalInProgress;
namespace engine {
class Animator;
class Clip;
class Image;
class ParticleSystem;
}  // namespace engine

// A medal is stamped in the middle of the screen and flies to its slot in a strip. It only shows: granting the medal is
// up to the completion handler.
class MedalDialog : public PresentableCanvas {
public:
    // The flight. Without a free slot the medal vanishes where it is.
    void OnAttachMedalToProgressBlock();

protected:
    // On `screen`, with the clip that its events are still to be added to.
    Clip BuildMedal(SceneObject& screen, SceneObject& light);
    void Animate(Clip clip, AddMedalAnimEvents& events);
    void Begin(Callback completion);

    Ref<ItemUnlockProgressBlock> _progressBlock;

private:
    void Land(Ref<OneMedalInProgress> slot);

    Ref<AddMedalAnimEvents> _addMedalAnimEvents;
    Ref<Animator> _animator;
    Ref<SceneObject> _content;
    Ref<ParticleSystem> _trail;
};

// In the lobby, to the lobby's strip.
class AddMedalAnimationDialog : public MedalDialog {
public:
    static Ref<AddMedalAnimationDialog> Show(Callback completionHandler);
    static void Build(SceneObject& root);

    void CloseDialog() override { Dismiss(); }
};

// Over a game, to a strip of its own. It lets the game go on when it has faded.
class AddMedalAnimationInGameDialog : public MedalDialog {
public:
    static void Show(Callback completionHandler);
    static void Build(SceneObject& root);

    void SetupMedalProgressBlock();
    void ShowMedalPanel();
    // Runs the completion handler now, and ends 2.6 seconds later.
    void CloseDialog() override;
    void Dismiss() override;

private:
    void Finish();

    Ref<Image> faderImage;
    bool _leaving = false;
};

struct AddMedalAnimationData : BaseUIPopupData {};

// The lobby's medal, for the popup queue.
class AddAnimationDialogUIController : public BaseUIPopup<AddMedalAnimationData> {
public:
    AddAnimationDialogUIController& SetupAnimation(Callback completionCallback);

    std::shared_ptr<WaitObject> ShowPopup() override;

private:
    Event<> _completionCallback;
};
