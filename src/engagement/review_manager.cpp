/*
 * Decides when to ask the player for a review, shows the dialog and stores the answer on the
 * device. There are two ways to it: the lobby's popup queue, through CheckIsCanBeShown and
 * ShowPopup, and game events, through TriggerEventOccurred. ShowReview makes the final check and
 * records the level, and OnAnswer records the result. As the state lives in local values, it
 * outlasts the run; OnFirstFrame looks at it before it listens to any event.
 */
#include "engagement/review_manager.h"

#include "analytics/ombrix_analytics.h"
#include "analytics/system_info_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"
#include "foundation/core/window_manager.h"
#include "lobby/levels/level_manager.h"
#include "services/service_settings.h"
#include "tutorial/ftue_manager.h"
#include "ui/dialogs/choice_dialogs.h"
#include "ui/platform/local_page.h"

using Ombrix::Analytics;
using Ombrix::SystemInfoManager;

namespace {

constexpr const char* kLaterCountKey = "rm:laterCount";
constexpr const char* kLastLevelKey = "rm:lastLevelDisplayed";
constexpr const char* kUnhappyKey = "rm:userUnhappy";
constexpr const char* kShowNowKey = "rm:showNow";
constexpr const char* kTriggerNameKey = "rm:triggerName";

// Two different medal events share one trigger name.
constexpr std::pair<const char*, const char*> kTriggerByNotification[] = {
    {"ChallengeCollected", "MedalCollected"},
    {"LeagueAddedMedal", "MedalCollected"},
    {LevelManager::LevelUpdatedNotificaton, "LevelUp"},
};

// Runs only when a button is chosen. Leaving by the back key keeps the trigger's name and counts
// as no answer, though ShowReview has already stored the level.
void OnAnswer(ReviewMeCanvas::ReviewResult answer) {
    using enum ReviewMeCanvas::ReviewResult;
    StorageManager::ClearLocalValues({kTriggerNameKey});
    switch (answer) {
        case Now:
            // Without a store page no link is opened, but the version is stored all the same, so
            // hasReviewed becomes true.
            if (const std::string url = ReviewManager::ReviewURL(); !url.empty()) OpenLink(url);
            return StorageManager::SetLocalValue(ReviewManager::LastReviewedVersionKey,
                                                 SystemInfoManager::BundleVersion());
        case Later: return StorageManager::SetLocalValue(kLaterCountKey, ReviewManager::DeclinedCount() + 1);
        // Taking the survey marks the player as unhappy, just as declining it does.
        case Survey: OpenLink(ReviewManager::SurveyURL()); [[fallthrough]];
        case DeclinedSurvey: return StorageManager::SetLocalValue(kUnhappyKey, true);
    }
}

}  // namespace

// TriggerEventOccurred shows its popup through _windowManager, so the manager has to be made here,
// where that is set.
ReviewManager& ReviewManager::WorkAroundInitialization(IWindowManager& windowManager) {
    auto& manager = SceneObject::Create("ReviewManager").Add<ReviewManager>();
    manager.Object().KeepAcrossLoads();
    manager._windowManager = windowManager;
    return manager;
}

bool ReviewManager::hasReviewed() { return StorageManager::HasLocalValues({LastReviewedVersionKey}); }
int ReviewManager::DeclinedCount() { return StorageManager::LocalValue<int>(kLaterCountKey); }
int ReviewManager::LastLevelDisplayed() { return StorageManager::LocalValue<int>(kLastLevelKey); }
bool ReviewManager::UserIsUnhappy() { return StorageManager::LocalValue<bool>(kUnhappyKey); }
bool ReviewManager::ShowOnNextOpportunity() { return StorageManager::LocalValue<bool>(kShowNowKey); }

// Nothing is stored before the first trigger or after an answer; both give "Unknown".
std::string ReviewManager::TriggerName() {
    return StorageManager::LocalValue<std::optional<std::string>>(kTriggerNameKey).value_or("Unknown");
}

bool ReviewManager::DeclineCountExceeded() {
    return DeclinedCount() >= Analytics::GetVariable("reviewMeDeclineCap", 4);
}

// Covers what holds for triggers as well as for showing. The level last used and an earlier review
// matter only to ShouldShowReview.
bool ReviewManager::IsEnabled() {
    return !UserIsUnhappy() && LevelManager::level() >= Analytics::GetVariable("reviewMeLevelRequirement", 1) &&
           !DeclineCountExceeded();
}

bool ReviewManager::ShouldShowReview() {
    // At most one unforced prompt per level: shown at level 7, it can't come again before the
    // level changes.
    return IsEnabled() && LastLevelDisplayed() != LevelManager::level() && !hasReviewed();
}

bool ReviewManager::isReviewSupported() {
    return SystemInfoManager::IsRuntimePlatform(RuntimePlatform::Android, RuntimePlatform::IPhonePlayer);
}

// The two Android stores are opened by their own link schemes, iOS by the page from the settings.
// Elsewhere the result is empty, which OnAnswer checks.
std::string ReviewManager::ReviewURL() {
    if (SystemInfoManager::IsAmazonStore()) return "amzn://apps/android?p=" + SystemInfoManager::BundleIdentifier();
    if (SystemInfoManager::IsGooglePlay()) return "market://details?id=" + SystemInfoManager::BundleIdentifier();
    if (!SystemInfoManager::IsBuildIOS()) return {};
    // From iOS 10 on, the link leads straight to writing a review.
    return services::SettingsOf("links")["appStorePage"].ToText() +
           (SystemInfoManager::ApiLevel() >= 10 ? "?action=write-review" : "");
}

std::string ReviewManager::SurveyURL() { return services::SettingsOf("links")["survey"].ToText(); }

// Leaves the unhappy mark alone, so that a player who has it isn't asked again.
void ReviewManager::Reset() {
    StorageManager::ClearLocalValues({LastReviewedVersionKey});
    for (const char* key : {kLaterCountKey, kLastLevelKey}) StorageManager::SetLocalValue(key, 0);
}

void ReviewManager::OnFirstFrame() {
    // Without observers no event can trigger a popup in this run.
    if (UserIsUnhappy()) return;
    if (hasReviewed() || DeclineCountExceeded()) Reset();
    for (const auto& [notification, trigger] : kTriggerByNotification)
        NotificationManager::AddObserver(notification, this, [this, trigger = trigger](const Notification&) {
            const float chance = Analytics::GetVariable("reviewMeShowNextChance", 0.5f);
            // The chance is drawn anew for each event, and only while prompts are enabled. With
            // 0.5, about every second event counts.
            if (IsEnabled() && Random::Cosmetic().Range(0.0f, 1.0f) <= chance) TriggerEventOccurred(trigger);
        });
}

// The first event only sets the flag; the next one, even in a later run, finds it set and asks for
// the popup. ShowReview clears the flag once the dialog is shown.
void ReviewManager::TriggerEventOccurred(const std::string& triggerName) {
    StorageManager::SetLocalValue(kTriggerNameKey, triggerName);
    if (ShowOnNextOpportunity()) return _windowManager->ShowPopup(ReviewUIPopupData());
    StorageManager::SetLocalValue(kShowNowKey, true);
}

// Joins the lobby's queue by its own conditions, whether or not an event has set the flag.
void ReviewManager::CheckIsCanBeShown(IUIPopupManager& manager) {
    if (ShouldShowReview() && !FtueManager::IsFtueNow()) manager.SetPopupWaitList(this);
}

std::shared_ptr<WaitObject> ReviewManager::ShowPopup() {
    const auto wait = std::make_shared<WaitForDialogResult>();
    StartRoutine(ShowInLobby(wait));
    return wait;
}

// The wait is taken by value, so the routine keeps it alive while it is suspended.
Routine ReviewManager::ShowInLobby(std::shared_ptr<WaitForDialogResult> wait) {
    using enum AppController::ApplicationState;
    while (AppController::State() != MainMenu) {
        if (AppController::State() == GameInProgress) co_return;  // back in the lobby, it is queued anew
        co_await RealSeconds{0.01f};
    }
    // ShowReview calls back when the dialog closes, or at once if it refuses. Either way the wait
    // completes and the popup queue can go on.
    ShowReview([wait](bool) { wait->Complete(); }, false);
}

// Force passes over the level, the cap and earlier answers, but never over the tutorial. The
// callback gets false if nothing was shown, and true once the dialog is done.
bool ReviewManager::ShowReview(const std::function<void(bool)>& completionHandler, bool force) {
    if (FtueManager::IsFtueNow() || (!force && !ShouldShowReview())) {
        if (completionHandler) completionHandler(false);
        return false;
    }
    // Stored when the dialog opens, not with the answer, so that closing it without one also uses
    // up this level.
    StorageManager::SetLocalValue(kLastLevelKey, LevelManager::level());
    StorageManager::SetLocalValue(kShowNowKey, false);
    PresentableCanvas& dialog = *ReviewMeCanvas::Show(OnAnswer);
    // Not with the answer: the back key gives none.
    if (completionHandler) dialog.completionHandler = [completionHandler] { completionHandler(true); };
    return true;
}

void ReviewManager::ForceShowPopup() {
    ShowReview([](bool) { Log::Info("Forced ReviewManager to pop-up!"); }, true);
}
