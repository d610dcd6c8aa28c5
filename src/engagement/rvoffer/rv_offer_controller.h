#pragma once

#include "engagement/rvoffer/rv_offer_config.h"
#include "engine/system/json.h"

NAMED_ENUM(RVOfferTriggerType, ApplicationStart, AfterGameToLobby);

class IDailyCapCounter {
public:
    virtual ~IDailyCapCounter() = default;
    virtual int DailyCapCounter() const = 0;  // offers shown today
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

// One reason to offer the bonus. It never fires before it has its configuration, which must outlast it.
class IOfferFrequencyTrigger : public Trackable, public IOfferAcceptable, public IOfferResetDataStorage {
public:
    virtual RVOfferTriggerType Type() const = 0;
    virtual void InitOfferTrigger(const IRVOfferConfig& config) = 0;
    virtual bool IsOfferTriggered() const = 0;
    virtual void ShowOffer() = 0;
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

// Counts a day's offers, and tells its triggers how each one ended. A new day is noticed at the next start.
class RVOfferController : public IDailyCapCounter, public IOfferAcceptable, public IOfferResetDataStorage {
public:
    RVOfferController();

    void RegisterOfferTrigger(std::unique_ptr<IOfferFrequencyTrigger> trigger);
    void InitOfferConfig(const IRVOfferConfig& config);
    bool IsABTestAvailable() const { return _rvOfferConfig != nullptr; }

    bool IsCanShowOffer(RVOfferTriggerType type) const;
    void ShowOffer(const std::vector<RVOfferTriggerType>& triggersType = EnumValues<RVOfferTriggerType>());
    void AcceptSuccess() override;
    void AcceptDecline() override;

    int DailyCapCounter() const override { return _data.DailyCapCounter; }
    void ResetDailyCapCounter();  // unless the last offer was today's
    void ResetStorageData(RVOfferTriggerType type);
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
