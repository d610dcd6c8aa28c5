#pragma once

#include "ui/dialogs/popup_manager.h"

class ConsentServiceFlow;

struct ConsentServiceABTestStringHolder {
    // The places at which the player can be asked.
    static constexpr const char* LOGINSCREEN_LOCATION = "LoginScreen";  // also the first frame
    static constexpr const char* LOBBY_LOCATION = "StartLobby";
    static constexpr const char* PRE_TUTORIAL_POSITION = "PostTutorial";
    static constexpr const char* NO_IDFA = "NoIDFA";
    // Where the question for notifications stands beside that for tracking.
    static constexpr const char* PUSH_PRE_IDFA_POSITION = "PreIDFA";
    static constexpr const char* PUSH_POST_IDFA_POSITION = "PostIDFA";
    static constexpr const char* EMPTY = "";
};

// Asks for the agreements that ads and notifications need. On this platform that is one dialog, once, where the ad
// service says that it applies. It is made before that service starts.
class ConsentServiceManager {
public:
    static constexpr const char* LEGACY_DIALOG_STATE_KEY = "MAX_DIALOG_SHOWN";
    static inline Global<Event<>> GdprConsentGiven;

    ConsentServiceManager() { Initialize(); }

    // Shows that place's prompts in turn. The callback comes inside the call if there are none.
    static void ShowConsentFlowByPlace(std::string_view location, const Callback& callback = {});
    static bool HasGdprConsent() { return LegacyConsentDialogShown(); }
    static void SetHasGdprConsent(bool value);
    static bool LegacyConsentDialogShown();
    static void PromptConsentFlowEvent();  // on iOS, reports the answers once

private:
    static ConsentServiceFlow& Initialize();
};

struct ConsentPopupData : BaseUIPopupData {};

// Runs the lobby's prompts, before its other popups.
class ConsentPopupController : public BaseUIPopup<ConsentPopupData> {
public:
    int GetPriority() const override { return 8; }
    std::shared_ptr<WaitObject> ShowPopup() override;
    void CheckIsCanBeShown(IUIPopupManager& manager) override;
};
