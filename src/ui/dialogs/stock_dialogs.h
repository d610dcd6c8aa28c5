#pragma once

#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Button;
class Camera;
class Image;
class Label;
}  // namespace engine
namespace house {
class StockButton;
}

// Every callback here may be empty, and the back key closes each dialog. The first three dialogs stay through a scene
// change.

// A question. Either answer closes it, and the back key answers "cancel"; `close` comes when it has gone.
class ConfirmationCanvas : public PresentableCanvas {
public:
    static void ShowConfirmationForfeitDialog(Callback ok, Callback cancel, Callback close);
    static void ShowConfirmationLoadAccData(Callback ok, Callback cancel, Callback close);
    static void ShowConfirmationLogoutAccData(Callback ok, Callback cancel, Callback close);
    static void ShowConfirmationCloseAppDialog(Callback ok, Callback cancel, Callback close);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void CloseDialog() override { AnimateOut(); }

private:
    struct Question;
    static void Show(const Question& question, Callback ok, Callback cancel, Callback close);
    void OkButtonPress() { Answer(_okCallback); }
    void CancelButtonPress() { Answer(_cancelCallback); }
    void Answer(const Callback& callback);

    Ref<Label> _titleTextLabel, _messageLabel;
    Ref<Image> _emblem;
    Ref<house::StockButton> _okButton, _cancelButton;
    Callback _okCallback, _cancelCallback;
};

// The lobby's play button is hidden while this one or the next is open.
class ErrorCanvas : public PresentableCanvas {
public:
    static void Show(std::string_view message, Callback handler = {}, Ref<Camera> camera = nullptr);
    static void ShowOfflineConnection(Callback handler = {});
    static void ShowSynchronizeFail(Callback handler = {});

    static void Build(SceneObject& root);
    void SetupText(std::string_view message);
    void OnCreated() override;
    void CloseDialog() override { AnimateOut(); }

private:
    Ref<Label> _errorMessageLabel;
    Ref<Button> _closeButton;
};

// The outcome of signing in or out.
class SuccessfulCanvas : public PresentableCanvas {
public:
    static void Show(std::string_view message, std::string_view title, Callback handler);
    static void ShowSuccessfulFbLogin(Callback handler);
    static void ShowDisconncectedFbLogin(Callback handler);
    static void ShowSuccessfulAppleLogin(Callback handler);
    static void ShowDisconncectedAppleLogin(Callback handler);

    static void Build(SceneObject& root);
    void SetupText(std::string_view message, std::string_view title);
    void OnCreated() override;
    void CloseDialog() override { AnimateOut(); }

private:
    Ref<Label> _titleTextLabel, _messageLabel;
    Ref<Button> _okButton;
};

class InfoDialog : public PresentableCanvas {
public:
    static void Show(std::string message, Callback handler = {}, Ref<Camera> camera = nullptr);
    static void ShowPurchaseInProgress(Callback handler = {});
    // The player is told neither the source nor the error.
    static void ShowFeatureOffline(std::string_view source, std::string_view error, Callback handler = {},
                                   Ref<Camera> camera = nullptr);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void OnFirstFrame() override;
    void CloseDialog() override {}

    std::string message;

private:
    Ref<Label> messageLabel;
};
