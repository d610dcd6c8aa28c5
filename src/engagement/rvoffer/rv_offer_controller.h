#pragma once

#include "engagement/rvoffer/rv_offer_config.h"
#include "engine/system/json.h"

NAMED_ENUM(RVOfferTriggerType, ApplicationStart, AfterGameToLobby);

class IDailyCapCounter {
public:
    virtual ~IDailyCapCounter() = default;
    virtual int DailyCapCounter() const = 0;  // offers shown today
    virtual int DailyCapConfig() const = 0;   // the triggers go by the remote variable instead
    virtual bool IsEnabledDailyCapConfig() const = 0;
};

class IOfferAcceptable {
public:
    virtual ~IOfferAcceptable() = default;
    virtual void AcceptSuccess() = 0;  // its video was watched
    virtual void AcceptDecline() = 0;
};

class IOfferResetDataStorage {
public:
    virtual ~IOfferResetDataStorage() = default;
    virtual void ResetStorageData() = 0;
};

class IOfferDisplaying {
public:
    virtual ~IOfferDisplaying() = default;
    virtual void ShowOffer() = 0;
};

// One reason to offer the bonus. It never fires before it has its configuration, which must outlast it.
class IOfferFrequencyTrigger : public Trackable,
                               public IOfferAcceptable,
                               public IOfferResetDataStorage,
                               public IOfferDisplaying {
public:
    virtual RVOfferTriggerType Type() const = 0;
    virtual void InitOfferTrigger(const IRVOfferConfig& config) = 0;
    virtual bool IsOfferTriggered() const = 0;
};

class IRVOfferController : public IOfferAcceptable, public IOfferResetDataStorage, public IDailyCapCounter {
public:
    virtual bool IsABTestAvailable() const = 0;  // it has its configuration
    virtual bool IsCanShowOffer(RVOfferTriggerType type) const = 0;
    virtual void InitOfferConfig(const IRVOfferConfig& config) = 0;
    virtual void RegisterOfferTrigger(std::unique_ptr<IOfferFrequencyTrigger> trigger) = 0;
    virtual void ShowOffer(const std::vector<RVOfferTriggerType>& triggersType) = 0;
    virtual void ResetStorageData(RVOfferTriggerType type) = 0;
    using IOfferResetDataStorage::ResetStorageData;
};

// Fires back in the lobby when enough games have ended since the last offer. Each refusal asks for more of them, until
// a video is watched.
class AfterGameToLobbyTrigger : public IOfferFrequencyTrigger {
public:
    explicit AfterGameToLobbyTrigger(const IDailyCapCounter& dailyCapCounter);

    RVOfferTriggerType Type() const override { return RVOfferTriggerType::AfterGameToLobby; }
    void InitOfferTrigger(const IRVOfferConfig& config) override;
    bool IsOfferTriggered() const override;
    void ShowOffer() override;
    void AcceptSuccess() override;
    void AcceptDecline() override;
    void ResetStorageData() override;

    // These don't save.
    void ResetBaseFrequencyCounter() { _data.BaseFrequencyCounter = 0; }
    void ResetRefusalPenaltyCounter() { _data.RefusalPenaltyCounter = 0; }
    void ResetRefusalPenaltyIndex();

private:
    struct StorageData {
        int BaseFrequencyCounter = 0, RefusalPenaltyCounter = 0, RefusalPenaltyIndex = 0;
        bool IsNeedUseRefuselPenalty = false;
        JSON_FIELDS(BaseFrequencyCounter, RefusalPenaltyCounter, RefusalPenaltyIndex, IsNeedUseRefuselPenalty)
    };

    void OnGameFinishHandler();
    bool TryIncrementBaseFrequencyCounter();
    void IncrementRefusalPenaltyCounter();
    void IncrementRefusalPenaltyIndex();
    int LastPenaltyIndex() const { return static_cast<int>(_refusalPenaltyModificators.size()) - 1; }
    int Penalty() const;
    bool _isBaseFrequencyReady() const;
    bool _isRefusalPenaltyFrequencyReady() const;
    void LoadStorageData();
    void SaveStorageData() const;

    const IRVOfferConfig* _rvOfferConfig = nullptr;
    const IDailyCapCounter& _dailyCapCounter;
    std::vector<int> _refusalPenaltyModificators{0};
    StorageData _data;
};

// Fires at the first visit to the lobby: in every run, or once a day.
class ApplicationOpenTrigger : public IOfferFrequencyTrigger {
public:
    explicit ApplicationOpenTrigger(const IDailyCapCounter& dailyCapCounter);

    static ApplicationOpenTriggerState ParseState(const std::string& text);

    RVOfferTriggerType Type() const override { return RVOfferTriggerType::ApplicationStart; }
    void InitOfferTrigger(const IRVOfferConfig& config) override;
    bool IsOfferTriggered() const override;
    void ShowOffer() override;
    void AcceptSuccess() override {}
    void AcceptDecline() override {}
    void ResetStorageData() override;
    bool CheckForEveryDay() const;

private:
    bool CheckForEverySession() const;

    const IRVOfferConfig* _rvOfferConfig = nullptr;
    ApplicationOpenTriggerState _triggerState = ApplicationOpenTriggerState::None;
    std::optional<UtcTime> _showOfferDateTime;
    const IDailyCapCounter& _dailyCapCounter;
};

// Counts a day's offers, and tells its triggers how each one ended.
class RVOfferController : public IRVOfferController {
public:
    RVOfferController();

    void RegisterOfferTrigger(std::unique_ptr<IOfferFrequencyTrigger> trigger) override;
    void InitOfferConfig(const IRVOfferConfig& config) override;
    bool IsABTestAvailable() const override { return _rvOfferConfig != nullptr; }

    bool IsCanShowOffer(RVOfferTriggerType type) const override;
    void ShowOffer(const std::vector<RVOfferTriggerType>& triggersType) override;
    void ShowOffer() { ShowOffer(EnumValues<RVOfferTriggerType>()); }
    void AcceptSuccess() override;
    void AcceptDecline() override;

    int DailyCapCounter() const override;
    int DailyCapConfig() const override { return _dailyCapConfig.VariableValue; }
    bool IsEnabledDailyCapConfig() const override { return _dailyCapConfig.IsVariableEnabled; }
    void ParseDailyCapConfig(const std::string& text) { _dailyCapConfig.InitVariable(text); }
    void ResetDailyCapCounter() { _data.DailyCapCounter = DailyCapCounter(); }  // unless the last offer was today's
    void ResetStorageData(RVOfferTriggerType type) override;
    void ResetStorageData() override;  // its own

private:
    struct StorageData {
        int DailyCapCounter = 0;
        std::string ShowOfferTimer;  // the first offer of its day
        JSON_FIELDS(DailyCapCounter, ShowOfferTimer)
    };

    IOfferFrequencyTrigger* TriggerOf(RVOfferTriggerType type) const;
    void IncrementDailyCap();
    void SetOfferShowData();

    const IRVOfferConfig* _rvOfferConfig = nullptr;
    std::vector<std::unique_ptr<IOfferFrequencyTrigger>> _offerFrequencyTriggers;
    RVOfferDailyCapVariable _dailyCapConfig;
    StorageData _data;
};

// The way to the rule above, which gets its variables at the login.
class ABTestReturnToLobbyOfferFrequency : public Trackable, public IRVOfferConfig {
public:
    void Initialize();

    static bool CanShowOffer();
    // Only after CanShowOffer has said yes.
    static void ShowOffer() { Rule().ShowOffer(); }
    static void AcceptSuccess() { Rule().AcceptSuccess(); }
    static void AcceptDecline() { Rule().AcceptDecline(); }

    // For a developer.
    void TestTriggerApplicationStart();
    void TestCallAcceptSuccess() { _rvOfferController.AcceptSuccess(); }
    void TestCallAcceptDecline() { _rvOfferController.AcceptDecline(); }
    void ResetApplicationOpenTriggerStorageData();
    void ResetToLobbyTriggerStorageData();
    void ResetRvControllerStorageData() { _rvOfferController.ResetStorageData(); }

private:
    static RVOfferController& Rule() { return (*_sharedInstance)->_rvOfferController; }
    void PrepareRVOfferTriggerVariables();
    void UserLoginHandler();

    static inline Global<Ref<ABTestReturnToLobbyOfferFrequency>> _sharedInstance;

    RVOfferController _rvOfferController;
};
