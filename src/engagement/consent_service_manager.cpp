#include "engagement/consent_service_manager.h"

#include "analytics/analytics_manager.h"
#include "analytics/system_info_manager.h"
#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "engagement/attribution_manager.h"
#include "engagement/consent_dialogs.h"
#include "engagement/local_notification_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"
#include "services/ads/max_sdk.h"
#include "tutorial/ftue_manager.h"

using Ombrix::SystemInfoManager;
using Places = ConsentServiceABTestStringHolder;
using services::MaxSdkCallbacks;
using services::SdkConfiguration;

namespace {

constexpr int kConsentMark = 42;
constexpr float kSecondsBetweenPrompts = 0.2f;

struct SyntaxABVariableCheck {
    static std::string SyntaxVariableAccept(std::string incomeValue, std::string defaultValue) {
        for (const char* known :
             {Places::NO_IDFA, Places::LOBBY_LOCATION, Places::LOGINSCREEN_LOCATION, Places::PUSH_PRE_IDFA_POSITION,
              Places::PRE_TUTORIAL_POSITION, Places::PUSH_POST_IDFA_POSITION})
            if (incomeValue == known) return incomeValue;
        return defaultValue;
    }
};

class IConsentServiceItem : public Trackable {
public:
    // Shows the prompt or not, and calls back when the flow may go on.
    virtual void ShowConsentPrompt(Callback callback) = 0;
};

// Data protection. The flow doesn't wait for the answer, but game time does.
class GDPRPromptProvider : public IConsentServiceItem {
public:
    GDPRPromptProvider() {
        ServiceLog().AddLog("GDPR Register Event");
        MaxSdkCallbacks::All().OnSdkInitializedEvent.Add(this, &GDPRPromptProvider::OnMaxSdkInitialized);
    }

    void ShowConsentPrompt(Callback callback) override {
        ServiceLog().AddLog("GDPR _canShowGDPRPrompt", _canShowGDPRPrompt);
        _isWanted = true;
        ShowIfDue();
        callback();
    }

private:
    static bool CanShowGDPRPrompt(const SdkConfiguration& configuration) {
        const bool isRequired = configuration.ConsentDialogState == services::ConsentDialogState::Applies;
        ServiceLog().AddLog("GDPR CanShowGDPRPrompt", configuration.ConsentDialogState);
        ServiceLog().AddLog("GDPR isConsentRequired", isRequired);
        return isRequired && !ConsentServiceManager::HasGdprConsent();
    }

    void OnMaxSdkInitialized(const SdkConfiguration& configuration) {
        _canShowGDPRPrompt = CanShowGDPRPrompt(configuration);
        if (_isWanted) ServiceLog().AddLog("GDPR OnSdkInitializedEvent");
        ShowIfDue();
    }

    void ShowIfDue() const {
        if (!_isWanted || !_canShowGDPRPrompt || *_gdprIsShowing || ConsentServiceManager::HasGdprConsent()) return;
        ServiceLog().AddLog("GDPR ShowDialog");
        _gdprIsShowing = true;
        ApplovinGDPRDialog::ShowDialog([] {
            _gdprIsShowing = false;
            ConsentServiceManager::SetHasGdprConsent(true);
            ConsentServiceManager::GdprConsentGiven->InvokeGuarded("GdprConsentGiven");
        });
    }

    static inline Global<bool> _gdprIsShowing;
    bool _canShowGDPRPrompt = false;  // says the ad service, once it has started
    bool _isWanted = false;           // a flow has come this far
};

// Tracking, on iOS.
class IDFAPromptProvider : public IConsentServiceItem {
public:
    explicit IDFAPromptProvider(std::string preAttDialogID) : _preAttDialogID(std::move(preAttDialogID)) {}

    void ShowConsentPrompt(Callback callback) override {
        if (!SystemInfoManager::IsRuntimeIOS()) return callback();
        ServiceLog().AddLog("IDFA ShowConsentPrompt");
        ServiceLog().AddLog("IDFA _preAttDialogID", _preAttDialogID);
        const Callback SendIDFARequest = [callback] {
            AttributionManager::RequestAuthorizationTracking();
            callback();
        };
        if (_preAttDialogID.empty()) return SendIDFARequest();
        ServiceLog().AddLog("PreATT_IDFA Show");
        IDFAPreAttDialogControler::ShowPopup(_preAttDialogID, SendIDFARequest);
    }

private:
    std::string _preAttDialogID;
};

// Notifications, on iOS.
class IOSPushPromptConsentProvider : public IConsentServiceItem {
public:
    void ShowConsentPrompt(Callback callback) override {
        ServiceLog().AddLog("Show Push Prompt");
        if (!SystemInfoManager::IsRuntimeIOS()) return callback();
        ServiceLog().AddLog("Push Prompt iNative START");
        LocalNotificationManager::Register(std::move(callback));
    }
};

using Prompts = std::vector<std::shared_ptr<IConsentServiceItem>>;

std::string NameOf(const IConsentServiceItem& prompt) { return TypeName(typeid(prompt)); }

Routine RunFlow(Prompts prompts, Callback callback) {
    std::string names;
    for (const auto& prompt : prompts) names += NameOf(*prompt) + " => ";
    ServiceLog().AddLog("Consent listOfServices", names);
    for (const auto& prompt : prompts) {
        const auto answered = std::make_shared<WaitForDialogResult>();
        ServiceLog().AddLog("Show service Item " + NameOf(*prompt));
        prompt->ShowConsentPrompt([answered] { answered->Complete(); });
        co_await answered;
        co_await Seconds{kSecondsBetweenPrompts};
    }
    if (callback) callback();
}

}  // namespace

// Each place's prompts, in the order that the remote variables ask for.
class ConsentServiceFlow {
public:
    ConsentServiceFlow() {
        ServiceLog().AddLog("ConsentServiceFlow platform", SystemInfoManager::Platform());
        ServiceLog().AddLog(Format("VERSION CHECK = {0}", false));
        InitDefaultFlow();
    }

    static std::string GetPushSyntaxCheckedVariable() { return PlaceIn(ABTestPredefinedVariable::PushRequestLocation); }
    static std::string CheckIDFASyntaxVariable() { return PlaceIn(ABTestPredefinedVariable::IDFA_PromptLocation); }
    static std::string PrePromptId() {
        return VariableManager::GetVariable(ABTestPredefinedVariable::IDFA_PrePrompt_DialogID, Places::EMPTY);
    }

    const Prompts* GetConsentFlowByLocation(const std::string& location) const {
        return placesPromptDictionary.Find(location);
    }

private:
    static std::string PlaceIn(ABTestPredefinedVariable variable) {
        const char* usual = Places::LOGINSCREEN_LOCATION;
        return SyntaxABVariableCheck::SyntaxVariableAccept(VariableManager::GetVariable(variable, usual), usual);
    }

    void InitDefaultFlow() {
        AddItemToFlowList(Places::LOGINSCREEN_LOCATION, std::make_shared<IDFAPromptProvider>(PrePromptId()));
        InitPushNotificationLobbyPlace();
        AddItemToFlowList(Places::LOGINSCREEN_LOCATION, std::make_shared<GDPRPromptProvider>());
    }

    void InitPushNotificationLobbyPlace() {
        const std::string position = GetPushSyntaxCheckedVariable();
        const auto prompt = std::make_shared<IOSPushPromptConsentProvider>();
        if (position == Places::PUSH_PRE_IDFA_POSITION) {
            ServiceLog().AddLog("InitPushNotificationPlace - PUSH_PRE_IDFA_POSITION");
            InsertItemToFlowList(0, CheckIDFASyntaxVariable(), prompt);
        } else if (position == Places::PUSH_POST_IDFA_POSITION) {
            ServiceLog().AddLog("InitPushNotificationPlace - PUSH_POST_IDFA_POSITION");
            AddItemToFlowList(CheckIDFASyntaxVariable(), prompt);
        } else {
            ServiceLog().AddLog("PUSH TESTInitPushNotificationPlace - IDFA_PromptLocation");
            InsertItemToFlowList(0, Places::LOGINSCREEN_LOCATION, prompt);
        }
    }

    Prompts& GetListFlowFromDictionaryByLocation(const std::string& location) {
        return placesPromptDictionary[location];
    }
    void AddItemToFlowList(const std::string& location, Prompts::value_type item) {
        GetListFlowFromDictionaryByLocation(location).push_back(std::move(item));
    }
    void InsertItemToFlowList(int index, const std::string& location, Prompts::value_type item) {
        Prompts& prompts = GetListFlowFromDictionaryByLocation(location);
        prompts.insert(prompts.begin() + index, std::move(item));
    }

    OrderedMap<std::string, Prompts> placesPromptDictionary;
};

ConsentServiceFlow& ConsentServiceManager::Initialize() {
    static Global<ConsentServiceFlow> _consentServiceFlow;
    return *_consentServiceFlow;
}

void ConsentServiceManager::ShowConsentFlowByPlace(std::string_view location, const Callback& callback) {
    if (const Prompts* prompts = Initialize().GetConsentFlowByLocation(std::string(location))) {
        RoutineHost::Instance().StartRoutine(RunFlow(*prompts, callback));
    } else if (callback) {
        callback();
    }
}

bool ConsentServiceManager::LegacyConsentDialogShown() {
    return Preferences::GetInt(LEGACY_DIALOG_STATE_KEY) == kConsentMark;
}

void ConsentServiceManager::SetHasGdprConsent(bool value) {
    Preferences::SetInt(LEGACY_DIALOG_STATE_KEY, value ? kConsentMark : 0);
}

void ConsentServiceManager::PromptConsentFlowEvent() {
    constexpr const char* kSentFlag = "ConsentEventSended";
    if (!SystemInfoManager::IsRuntimeIOS() || PlayFabManager::GetFlag(kSentFlag)) return;
    const bool allowsPush = PlayFabManager::GetFlag("lnm:didRegisterForNotifications") ||
                            LocalNotificationManager::IsRegistered() ||
                            !LocalNotificationManager::DeviceToken().empty();
    AnalyticsManager::LogEvent("ftuePromptResult",
                               {{"idfaPromptLocation", ConsentServiceFlow::CheckIDFASyntaxVariable()},
                                {"pushPromptLocation", ConsentServiceFlow::GetPushSyntaxCheckedVariable()},
                                {"preATTPromptID", ConsentServiceFlow::PrePromptId()},
                                {"idfaPromptResult", AttributionManager::IsAuthorized()},
                                {"pushPromptResult", allowsPush},
                                {"gdprPromptResult", HasGdprConsent()}});
    PlayFabManager::SetFlag(kSentFlag, true);
}

void ConsentPopupController::CheckIsCanBeShown(IUIPopupManager& manager) {
    if (!FtueManager::IsFtueNow()) manager.SetPopupWaitList(this);
}

std::shared_ptr<WaitObject> ConsentPopupController::ShowPopup() {
    const auto wait = std::make_shared<WaitForDialogResult>();
    ConsentServiceManager::ShowConsentFlowByPlace(Places::LOBBY_LOCATION, [wait] { wait->Complete(); });
    return wait;
}
