#include "ui/dialogs/choice_dialogs.h"

#include "backend/facebook_manager.h"
#include "foundation/core/notification_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"

using namespace house;

namespace {

constexpr const char* kConfirmPath = "Prefabs/ConfirmDialog";
constexpr const char* kResetPath = "Prefabs/ResetDialog";
constexpr const char* kReviewPath = "Prefabs/Dialogs/ReviewMeCanvas";

template <class Result>
void ReportOnce(std::function<void(Result)>& handler, Result result) {
    if (const auto report = std::exchange(handler, {})) Guard("a dialog's handler", [&] { report(result); });
}

SceneObject& AddReviewPage(SceneObject& panel, const char* title, const char* text) {
    SceneObject& page = AddBox(panel, "Page");
    AddText(page, title, type::Title(), Box::Band(100, 166, 60));
    AddText(page, text, type::Body(), Box::Band(150, 278, 70));
    return page;
}

}  // namespace

void ConfirmDialog::Show(std::function<void(bool)> handler) {
    Templates::Instantiate<ConfirmDialog>(kConfirmPath)->completionHandler = std::move(handler);
}

void ConfirmDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<ConfirmDialog>();
    DialogPanel panel(root, {960, 450});
    panel.Emblem("hearts_broken");
    panel.Title("ARE YOU SURE?", color::RedOnPaper);
    panel.Text("You will start again from the beginning. This cannot be undone.");
    auto buttons = panel.Buttons();
    buttons.Secondary("NO").onClick.Add(&dialog, &ConfirmDialog::AnimateOut);
    buttons.Danger("YES").onClick.Add(&dialog, &ConfirmDialog::Reset);
}

void ConfirmDialog::OnCreated() {
    TakeBackKey([this] { AnimateOut(); });
    PresentableCanvas::OnCreated();
}

void ConfirmDialog::Answer(bool confirmed) {
    ReportOnce(completionHandler, confirmed);
    PresentableCanvas::Dismiss();
}

void ResetDialog::Show(std::function<void(bool)> handler) {
    Templates::Instantiate<ResetDialog>(kResetPath)->completionHandler = std::move(handler);
}

void ResetDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<ResetDialog>();
    DialogPanel panel(root, {1060, 450});
    panel.Emblem("two_accounts");
    panel.Title("SIGN IN AGAIN");
    panel.Text("Sign in with Facebook to keep your progress, or reset the game and start afresh.");
    auto buttons = panel.Buttons();
    buttons.Danger("RESET").onClick.Add(&dialog, &ResetDialog::Reset);
    buttons.Primary("TRY AGAIN").onClick.Add(&dialog, &ResetDialog::TryAgain);
}

void ResetDialog::Reset() {
    ConfirmDialog::Show(Bind(this, [this](bool confirmed) {
        if (confirmed) Dismiss(true);
    }));
}

void ResetDialog::TryAgain() {
    if (!std::exchange(_signingIn, true)) FacebookManager::ShowLoginUI(Bind(this, &ResetDialog::OnSignIn));
}

void ResetDialog::OnSignIn(const FacebookSigninResult& result) {
    _signingIn = false;
    if (result.IsError()) {
        ErrorCanvas::Show(result.ErrorMessage());
    } else if (!result.IsCancelled()) {
        Dismiss(false);
    }
}

void ResetDialog::Dismiss(bool success) {
    ReportOnce(completionHandler, success);
    PresentableCanvas::Dismiss();
}

void ResetDialog::CloseDialog() { throw std::logic_error("ResetDialog::CloseDialog is not implemented"); }

Ref<ReviewMeCanvas> ReviewMeCanvas::Show(std::function<void(ReviewResult)> handler) {
    const auto dialog = Templates::Instantiate<ReviewMeCanvas>(kReviewPath);
    dialog->completionHandler = std::move(handler);
    return dialog;
}

void ReviewMeCanvas::Build(SceneObject& root) {
    auto& dialog = root.Add<ReviewMeCanvas>();
    DialogPanel panel(root, {1000, 450});
    panel.Emblem("star_big");

    dialog.greetingsPanel = AddReviewPage(panel.Object(), "HAVING FUN?", "Are you enjoying Hearts so far?");
    ButtonRow greetings(*dialog.greetingsPanel);
    greetings.Secondary("NOT REALLY").onClick.Add(&dialog, &ReviewMeCanvas::UserIsHating);
    greetings.Primary("YES!").onClick.Add(&dialog, &ReviewMeCanvas::UserIsHavingFun);

    dialog.reviewRequestPanel =
        AddReviewPage(panel.Object(), "WONDERFUL!", "Would you tell a friend?\nIt helps others find the game.");
    ButtonRow review(*dialog.reviewRequestPanel);
    review.Secondary("LATER").onClick.Add(&dialog, &ReviewMeCanvas::ReviewLater);
    review.Primary("SURE").onClick.Add(&dialog, &ReviewMeCanvas::ReviewGame);
    dialog.reviewRequestPanel->SetActive(false);

    dialog.surveyRequestPanel =
        AddReviewPage(panel.Object(), "TELL US WHY", "Would you answer a few questions, so that we can do better?");
    ButtonRow survey(*dialog.surveyRequestPanel);
    survey.Secondary("NO THANKS").onClick.Add(&dialog, &ReviewMeCanvas::DeclinedSurvey);
    survey.Primary("SURE").onClick.Add(&dialog, &ReviewMeCanvas::ShowSurvey);
    dialog.surveyRequestPanel->SetActive(false);
}

void ReviewMeCanvas::OnCreated() {
    TakeBackKey([this] { Dismiss(); });
    PresentableCanvas::OnCreated();
}

void ReviewMeCanvas::TurnTo(SceneObject& page) {
    greetingsPanel->SetActive(false);
    page.SetActive(true);
    auto& group = page.GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    Tween::Fade(Ref(group), 1, 0.3f).InRealTime();
}

void ReviewMeCanvas::DismissActions(ReviewResult result) {
    ReportOnce(completionHandler, result);
    NotificationManager::PostNotification(Notification_CheckHint);
    Dismiss();
}

namespace {

const Template confirmTemplate(kConfirmPath, ConfirmDialog::Build);
const Template resetTemplate(kResetPath, ResetDialog::Build);
const Template reviewTemplate(kReviewPath, ReviewMeCanvas::Build);

const Sample choiceSamples[] = {
    {kConfirmPath, [](SceneObject&) { ConfirmDialog::Show({}); }},
    {kResetPath, [](SceneObject&) { ResetDialog::Show({}); }},
    {kReviewPath, [](SceneObject&) { ReviewMeCanvas::Show({}); }},
    {"Prefabs/Dialogs/ReviewMeCanvas/rate", [](SceneObject&) { ReviewMeCanvas::Show({})->UserIsHavingFun(); }},
    {"Prefabs/Dialogs/ReviewMeCanvas/survey", [](SceneObject&) { ReviewMeCanvas::Show({})->UserIsHating(); }},
};

}  // namespace
