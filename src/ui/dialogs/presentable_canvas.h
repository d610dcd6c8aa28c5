#pragma once

#include "ui/dialogs/template_registry.h"
#include "ui/dialogs/wait_for_dialog_result.h"

// The first of "Prefabs/<class name>" and "Prefabs/Dialogs/<class name>" that exists; empty if neither does.
std::string DialogTemplatePath(const std::type_info& dialogClass);

// The base of every dialog: a panel over whatever is on screen, and over all dialogs before it. Its template is built
// with house::DialogPanel or house::ModalScreen, which opens by itself and calls Dismiss when it has closed.
class PresentableCanvas : public Component {
public:
    static constexpr const char* ShowTrigger = "trig-show";
    static constexpr const char* DismissTrigger = "trig-dissmis";

    PresentableCanvas() { Expose("Dismiss", &PresentableCanvas::Dismiss); }

    // Each gives none if there is no such template.
    template <class T>
    static Ref<T> LoadTemplate(const std::string& templateId) {
        return TemplateRegistry::GetNewObjectByType<T>(templateId);
    }
    template <class T>
    static Ref<T> LoadTemplate() {
        const std::string path = DialogTemplatePath(typeid(T));
        return path.empty() ? nullptr : LoadTemplate<T>(path);
    }

    // Puts the dialog in front of all others. An override calls it, unless the dialog has a place of its own.
    void OnCreated() override;
    // Ends the dialog at once. The completion handler runs once, however often this is called.
    virtual void Dismiss();
    // The dialog's own way to close; for most, AnimateOut.
    virtual void CloseDialog() = 0;

    // Over when the dialog is, in whatever way. What a popup gives the queue, and what a routine awaits.
    std::shared_ptr<WaitForDialogResult> Ended() { return WaitForDialogResult::For(this); }

    // Only Dismiss calls it: not the end of the scene, nor DeleteCanvas.
    Callback completionHandler;

protected:
    // Also opens a dialog again that is closing, or whose own Dismiss has kept it.
    void AnimateIn();
    // From here on its buttons are dead. Without an animator it is dismissed at once.
    void AnimateOut();
    bool IsClosing() const { return _closing; }
    // The back key does this while the dialog is the topmost, and nothing while it opens or closes; without an action,
    // nothing at all. However the dialog ends, the key goes back to whoever lies below.
    void TakeBackKey(Callback action);

private:
    bool _closing = false;
};

// The same for a panel without a canvas of its own.
class PresentableSceneObject : public Component {
public:
    template <class T>
    static Ref<T> LoadTemplate(const std::string& path) {
        return Templates::Instantiate<T>(path);
    }
    template <class T>
    static Ref<T> LoadTemplate() {
        return LoadTemplate<T>(DialogTemplatePath(typeid(T)));
    }

    virtual void Dismiss() = 0;
    void DestroyAfterDismiss();
};
