#pragma once

#include "ui/dialogs/popup_manager.h"

class IWindowManager;

struct ReviewUIPopupData : BaseUIPopupData {};

// Decides when to ask for a rating: in the lobby, at most once a level. Whoever says that they are unhappy is never
// asked again; whoever has rated, or put it off too often, not before the next start.
class ReviewManager : public Component, public IUIPopup {
public:
    static constexpr const char* LastReviewedVersionKey = "rm:lastReviewedVersion";

    static ReviewManager& WorkAroundInitialization(IWindowManager& windowManager);

    static bool hasReviewed();
    static int DeclinedCount();
    static int LastLevelDisplayed();
    static bool UserIsUnhappy();
    static bool ShowOnNextOpportunity();
    static std::string TriggerName();
    static bool DeclineCountExceeded();
    static bool IsEnabled();
    static bool ShouldShowReview();
    static bool isReviewSupported();
    static std::string ReviewURL();  // empty where there is no store
    static std::string SurveyURL();
    static void Reset();

    // Whether the dialog opened. So hears the handler: at once, or when the dialog has gone.
    static bool ShowReview(const std::function<void(bool)>& completionHandler, bool force);
    // A moment of success. The first one only arms the prompt; the next queues it.
    void TriggerEventOccurred(const std::string& triggerName);
    static void ForceShowPopup();
    void ForceTriggerEvent() { TriggerEventOccurred("Forced"); }

    void OnFirstFrame() override;

    int GetPriority() const override { return 10; }
    std::shared_ptr<WaitObject> ShowPopup() override;
    void CheckIsCanBeShown(IUIPopupManager& manager) override;

private:
    Routine ShowInLobby(std::shared_ptr<WaitForDialogResult> wait);

    Ref<IWindowManager> _windowManager;
};
