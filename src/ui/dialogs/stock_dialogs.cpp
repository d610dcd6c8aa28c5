#include "ui/dialogs/stock_dialogs.h"

#include "foundation/core/window_manager.h"
#include "lobby/lobby_presenter.h"
#include "ui/house/house.h"
#include "ui/widgets/layer_order_tracker.h"

using namespace house;

namespace {

constexpr const char* kConfirmationId = "idConfirmationDialog";
constexpr const char* kErrorId = "idErrorCanvas";
constexpr const char* kSuccessId = "idSuccessfullDialog";
constexpr const char* kInfoId = "idInfoDialog";

constexpr const char* kOfflineText =
    "This feature is unavailable while offline. Please check your internet connection or try again.";

// Hides the lobby's play button, and gives the handler that brings it back.
Callback WithPlayButtonHidden(Callback handler) {
    if (const Ref<LobbyPresenter> lobby = *WindowManager::LobbyPresenter) lobby->HidePlayButton();
    return [handler = std::move(handler)] {
        if (const Ref<LobbyPresenter> lobby = *WindowManager::LobbyPresenter) lobby->ShowPlayButton();
        if (handler) handler();
    };
}

}  // namespace

struct ConfirmationCanvas::Question {
    const char *title, *message, *answer, *emblem;
    bool losesSomething;
};

void ConfirmationCanvas::ShowConfirmationForfeitDialog(Callback ok, Callback cancel, Callback close) {
    Show({"FORFEIT?", "Are you sure you want to forfeit the active game?", "FORFEIT", "hearts_broken", true},
         std::move(ok), std::move(cancel), std::move(close));
}

void ConfirmationCanvas::ShowConfirmationLoadAccData(Callback ok, Callback cancel, Callback close) {
    Show({"LOAD SAVED GAME?", "Are you sure you want to load the saved game?", "LOAD", "cloud_save", false},
         std::move(ok), std::move(cancel), std::move(close));
}

void ConfirmationCanvas::ShowConfirmationLogoutAccData(Callback ok, Callback cancel, Callback close) {
    Show({"SIGN OUT!", "If you sign out now, you would not be able to save your progress.", "SIGN OUT",
          "sign_in_person", true},
         std::move(ok), std::move(cancel), std::move(close));
}

void ConfirmationCanvas::ShowConfirmationCloseAppDialog(Callback ok, Callback cancel, Callback close) {
    Show({"QUIT", "Are you sure you want to quit Hearts?", "OK", "logo", false}, std::move(ok), std::move(cancel),
         std::move(close));
}

void ConfirmationCanvas::Show(const Question& question, Callback ok, Callback cancel, Callback close) {
    ConfirmationCanvas& dialog = *LoadTemplate<ConfirmationCanvas>(kConfirmationId);
    dialog._messageLabel->SetText(question.message);
    dialog._titleTextLabel->SetText(question.title);
    dialog._emblem->sprite = question.emblem;
    dialog._okButton->SetText(question.answer);
    if (question.losesSomething) {
        dialog._titleTextLabel->color = color::RedOnPaper;
        dialog._okButton->SetKind(ButtonKind::Danger);
    }
    dialog._okCallback = std::move(ok);
    dialog._cancelCallback = std::move(cancel);
    dialog.completionHandler = std::move(close);
    dialog.AnimateIn();
}

void ConfirmationCanvas::Build(SceneObject& root) {
    auto& dialog = root.Add<ConfirmationCanvas>();
    DialogPanel panel(root, {960, 450});
    dialog._emblem = panel.Emblem("hearts_broken");
    dialog._titleTextLabel = panel.Title();
    dialog._messageLabel = panel.Text();
    auto buttons = panel.Buttons();
    dialog._cancelButton = buttons.Secondary("CANCEL");
    dialog._okButton = buttons.Primary("OK");
}

void ConfirmationCanvas::OnCreated() {
    _cancelButton->onClick.Add(this, &ConfirmationCanvas::CancelButtonPress);
    _okButton->onClick.Add(this, &ConfirmationCanvas::OkButtonPress);
    Object().KeepAcrossLoads();
    TakeBackKey([this] { _cancelButton->Click(); });
    PresentableCanvas::OnCreated();
}

void ConfirmationCanvas::Answer(const Callback& callback) {
    if (IsClosing()) return;
    if (callback) Guard("the answer to a confirmation", callback);
    CloseDialog();
}

void ErrorCanvas::Show(std::string_view message, Callback handler, Ref<Camera> camera) {
    Callback closed = WithPlayButtonHidden(std::move(handler));
    ErrorCanvas& dialog = *LoadTemplate<ErrorCanvas>(kErrorId);
    LayerOrderTracker::BringToFront(dialog.Object(), std::move(camera));
    dialog.completionHandler = std::move(closed);
    dialog.SetupText(message);
    dialog.AnimateIn();
}

void ErrorCanvas::ShowOfflineConnection(Callback handler) { Show(kOfflineText, std::move(handler)); }

void ErrorCanvas::ShowSynchronizeFail(Callback handler) {
    Show("Something has gone wrong but we’re working on getting it fixed as soon as we can.", std::move(handler));
}

void ErrorCanvas::Build(SceneObject& root) {
    auto& dialog = root.Add<ErrorCanvas>();
    DialogPanel panel(root, {1000, 490});
    panel.Emblem("place_4");
    panel.Title("OH DEAR!");
    dialog._errorMessageLabel = panel.Text();
    dialog._closeButton = panel.Buttons().Primary("OK");
}

void ErrorCanvas::SetupText(std::string_view message) { _errorMessageLabel->SetPlainText(message); }

void ErrorCanvas::OnCreated() {
    _closeButton->onClick.Add(this, &ErrorCanvas::CloseDialog);
    Object().KeepAcrossLoads();
    TakeBackKey([this] { CloseDialog(); });
    PresentableCanvas::OnCreated();
}

void SuccessfulCanvas::Show(std::string_view message, std::string_view title, Callback handler) {
    Callback closed = WithPlayButtonHidden(std::move(handler));
    SuccessfulCanvas& dialog = *LoadTemplate<SuccessfulCanvas>(kSuccessId);
    dialog.completionHandler = std::move(closed);
    dialog.SetupText(message, title);
    dialog.AnimateIn();
}

void SuccessfulCanvas::ShowSuccessfulFbLogin(Callback handler) {
    Show("Signed in with Facebook!", "SUCCESSFUL!", std::move(handler));
}

void SuccessfulCanvas::ShowDisconncectedFbLogin(Callback handler) {
    Show("Signed out from Facebook!", "DISCONNECTED!", std::move(handler));
}

void SuccessfulCanvas::ShowSuccessfulAppleLogin(Callback handler) {
    Show("Signed in with Apple!", "SUCCESSFUL!", std::move(handler));
}

void SuccessfulCanvas::ShowDisconncectedAppleLogin(Callback handler) {
    Show("Signed out from Apple!", "DISCONNECTED!", std::move(handler));
}

void SuccessfulCanvas::Build(SceneObject& root) {
    auto& dialog = root.Add<SuccessfulCanvas>();
    DialogPanel panel(root, {960, 410});
    panel.Emblem("sign_in_person");
    dialog._titleTextLabel = panel.Title();
    dialog._messageLabel = panel.Text();
    dialog._okButton = panel.Buttons().Primary("OK");
}

void SuccessfulCanvas::SetupText(std::string_view message, std::string_view title) {
    _messageLabel->SetText(message);
    _titleTextLabel->SetText(title);
}

void SuccessfulCanvas::OnCreated() {
    _okButton->onClick.Add(this, &SuccessfulCanvas::CloseDialog);
    Object().KeepAcrossLoads();
    TakeBackKey([this] { CloseDialog(); });
    PresentableCanvas::OnCreated();
}

void InfoDialog::Show(std::string message, Callback handler, Ref<Camera> camera) {
    InfoDialog& dialog = *LoadTemplate<InfoDialog>(kInfoId);
    dialog.message = std::move(message);
    dialog.completionHandler = std::move(handler);
    if (camera) dialog.Object().Get<Canvas>()->camera = camera;
}

void InfoDialog::ShowPurchaseInProgress(Callback handler) {
    Show("Your transaction is processing. Please check back later", std::move(handler));
}

void InfoDialog::ShowFeatureOffline(std::string_view, std::string_view, Callback handler, Ref<Camera> camera) {
    Show(kOfflineText, std::move(handler), std::move(camera));
}

void InfoDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<InfoDialog>();
    DialogPanel panel(root, {960, 400});
    panel.Emblem("host");
    dialog.messageLabel = panel.Text();
    panel.Buttons().Primary("OK").onClick.Add(&dialog, &InfoDialog::AnimateOut);
}

void InfoDialog::OnCreated() {
    TakeBackKey([this] { Dismiss(); });
    PresentableCanvas::OnCreated();
}

void InfoDialog::OnFirstFrame() { messageLabel->SetPlainText(message); }

namespace {

const Template confirmationTemplate(kConfirmationId, ConfirmationCanvas::Build);
const Template errorTemplate(kErrorId, ErrorCanvas::Build);
const Template successTemplate(kSuccessId, SuccessfulCanvas::Build);
const Template infoTemplate(kInfoId, InfoDialog::Build);

const Sample stockSamples[] = {
    {kConfirmationId, [](SceneObject&) { ConfirmationCanvas::ShowConfirmationForfeitDialog({}, {}, {}); }},
    {"idConfirmationDialog/load", [](SceneObject&) { ConfirmationCanvas::ShowConfirmationLoadAccData({}, {}, {}); }},
    {"idConfirmationDialog/out", [](SceneObject&) { ConfirmationCanvas::ShowConfirmationLogoutAccData({}, {}, {}); }},
    {"idConfirmationDialog/quit", [](SceneObject&) { ConfirmationCanvas::ShowConfirmationCloseAppDialog({}, {}, {}); }},
    {kErrorId, [](SceneObject&) { ErrorCanvas::ShowOfflineConnection(); }},
    {"idErrorCanvas/long",
     [](SceneObject&) {
         std::string text = "The answer <b>503</b> was not understood.";
         while (text.size() < 350) text += " The service is being looked after, and will be back before long.";
         ErrorCanvas::Show(text);
     }},
    {kSuccessId, [](SceneObject&) { SuccessfulCanvas::ShowDisconncectedFbLogin({}); }},
    {kInfoId, [](SceneObject&) { InfoDialog::ShowPurchaseInProgress(); }},
};

}  // namespace
