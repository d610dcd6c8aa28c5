#pragma once

#include "ui/dialogs/presentable_canvas.h"

class FacebookSigninResult;

// Each of these reports to a handler of its own type, once at most.

// Yes or no to a reset. Every way of closing but the confirming button says no.
class ConfirmDialog : public PresentableCanvas {
public:
    static void Show(std::function<void(bool)> handler);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void Reset() { Answer(true); }
    void Dismiss() override { Answer(false); }
    void CloseDialog() override {}

private:
    void Answer(bool confirmed);

    std::function<void(bool)> completionHandler;
};

// Reports true for a confirmed reset, and false once the player has signed in to Facebook again.
class ResetDialog : public PresentableCanvas {
public:
    static void Show(std::function<void(bool)> handler);

    static void Build(SceneObject& root);
    void Reset();
    void TryAgain();
    using PresentableCanvas::Dismiss;
    void Dismiss(bool success);
    void CloseDialog() override;  // throws: only its two buttons close it

private:
    void OnSignIn(const FacebookSigninResult& result);

    std::function<void(bool)> completionHandler;
    bool _signingIn = false;
};

// Asks whether the player is having fun, then for a review or for a survey. The back key closes it without a result;
// the handler of PresentableCanvas runs either way.
class ReviewMeCanvas : public PresentableCanvas {
public:
    enum class ReviewResult { Now, Later, Survey, DeclinedSurvey };
    static constexpr const char* Notification_CheckHint = "CheckHint";

    static Ref<ReviewMeCanvas> Show(std::function<void(ReviewResult)> handler);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void CloseDialog() override {}

    void UserIsHavingFun() { TurnTo(*reviewRequestPanel); }
    void UserIsHating() { TurnTo(*surveyRequestPanel); }
    void ReviewGame() { DismissActions(ReviewResult::Now); }
    void ReviewLater() { DismissActions(ReviewResult::Later); }
    void ShowSurvey() { DismissActions(ReviewResult::Survey); }
    void DeclinedSurvey() { DismissActions(ReviewResult::DeclinedSurvey); }

private:
    void TurnTo(SceneObject& page);
    void DismissActions(ReviewResult result);

    Ref<SceneObject> greetingsPanel, reviewRequestPanel, surveyRequestPanel;
    std::function<void(ReviewResult)> completionHandler;
};
