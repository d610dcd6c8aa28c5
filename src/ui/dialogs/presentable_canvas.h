#pragma once

#include "ui/dialogs/template_registry.h"

// The first of "Prefabs/<class name>" and "Prefabs/Dialogs/<class name>" that exists; empty if neither does.
std::string DialogTemplatePath(const std::type_info& dialogClass);

// The base of every dialog: a panel over whatever is on screen, and over all dialogs before it. Its template is built
// with house::DialogPanel, which opens by itself and calls Dismiss at the end of its closing animation.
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

    // An override calls this last.
    void OnCreated() override;
    // Ends the dialog at once. The completion handler runs once, however often this is called.
    virtual void Dismiss();
    // The dialog's own way to close; for most, AnimateOut.
    virtual void CloseDialog() = 0;

    Callback completionHandler;

protected:
    void AnimateIn();
    // From here on its buttons are dead. Without an animator it is dismissed at once.
    void AnimateOut();
    bool IsClosing() const { return _closing; }
    // The back key does this while the dialog is the topmost to want it, and nothing while it closes. However the
    // dialog ends, the key goes back to whoever lies below.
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
