#include "engagement/rvoffer/rv_offer_controller.h"

#include "analytics/variable_getters.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/event_names.h"
#include "table/game_instance_manager.h"
#include "tutorial/ftue_manager.h"

using ApplicationState = AppController::ApplicationState;

namespace {

constexpr const char* kControllerKey = "RvOfferController";
constexpr const char* kAfterGameKey = "GameToLobbyTrigger";
constexpr const char* kOpenKey = "ApplicationOfferTrigger";

// "[Class][Operation] what happened"
template <class T>
std::string Line(const T*, std::string_view rest) {
    return Format("[{0}]{1}", TypeName<T>(), rest);
}

template <class T>
bool Explain(const T* trigger, std::string_view why, bool answer) {
    ServiceLogCommand::Instance().AddLog(Line(trigger, Format("[IsOfferTriggered] {0}", why)));
    return answer;
}

bool IsToday(std::optional<UtcTime> time) {
    using std::chrono::days, std::chrono::floor;
    return time && floor<days>(*time) == floor<days>(Clock::UtcNow());
}

ApplicationState PreviousState() { return AppController::SharedController()->previousState(); }

// False if nothing is stored. What can't be read is logged, and changes nothing.
template <class Record>
bool Load(const char* key, Record& record) {
    const std::string text = Preferences::GetString(key);
    if (!text.empty()) Guard(key, [&] { record = Json::Parse(text).As<Record>(); });
    return !text.empty();
}

}  // namespace

// After a game

AfterGameToLobbyTrigger::AfterGameToLobbyTrigger(const IDailyCapCounter& dailyCapCounter)
    : _dailyCapCounter(dailyCapCounter) {
    for (const char* name :
         {StatisticEventsHolder::GameEndedNotification, StatisticEventsHolder::GameForfeitedNotification})
        NotificationManager::AddObserver(name, this, [this](const Notification&) { OnGameFinishHandler(); });
}

void AfterGameToLobbyTrigger::InitOfferTrigger(const IRVOfferConfig& config) {
    Log::Info(Line(this, "[InitOfferTrigger] Config: False, "));
    _rvOfferConfig = &config;
    const auto& penalties = config.RefusalPenaltyVariable;
    _refusalPenaltyModificators = penalties.IsVariableEnabled ? penalties.VariableValue : std::vector{0};
    LoadStorageData();
}

void AfterGameToLobbyTrigger::OnGameFinishHandler() {
    // Before the login the stored counters aren't loaded, and saving would wipe them.
    if (FtueManager::IsFtueNow() || !_rvOfferConfig) return;
    if (!TryIncrementBaseFrequencyCounter()) IncrementRefusalPenaltyCounter();
    SaveStorageData();
}

bool AfterGameToLobbyTrigger::TryIncrementBaseFrequencyCounter() {
    if (_data.BaseFrequencyCounter > _rvOfferConfig->BaseFrequencyVariable.VariableValue) return false;
    ++_data.BaseFrequencyCounter;
    return true;
}

void AfterGameToLobbyTrigger::IncrementRefusalPenaltyCounter() {
    if (_data.IsNeedUseRefuselPenalty && _data.RefusalPenaltyCounter <= Penalty()) ++_data.RefusalPenaltyCounter;
}

// The table may have become shorter since the index was stored.
int AfterGameToLobbyTrigger::Penalty() const {
    return _refusalPenaltyModificators[std::clamp(_data.RefusalPenaltyIndex, 0, LastPenaltyIndex())];
}

bool AfterGameToLobbyTrigger::IsOfferTriggered() const {
    Log::Info(Line(this, "[IsOfferTriggered] ?"));
    const bool _isWasInTheGame =
        PreviousState() == ApplicationState::GameInProgress && !GameInstanceManager::RunningGame();
    if (!_isWasInTheGame) return Explain(this, "Was not in the game", false);
    if (FtueManager::IsFtueNow()) return false;
    if (!_rvOfferConfig) return Explain(this, "For some reason _rvOfferConfig is null", false);

    const auto& cap = _rvOfferConfig->DailyCapVariable;
    if (cap.IsVariableEnabled && cap.VariableValue > 0 && _dailyCapCounter.DailyCapCounter() >= cap.VariableValue)
        return false;
    Explain(this, "daily cap true", true);

    if (_data.IsNeedUseRefuselPenalty) {
        const bool isReady = _isRefusalPenaltyFrequencyReady();
        return Explain(this, Format("with refusal penalty ready or not? :{0}", isReady), isReady);
    }
    const bool isReady = _isBaseFrequencyReady();
    return Explain(this, Format("without refusal penalty ready or not?: {0}", isReady), isReady);
}

bool AfterGameToLobbyTrigger::_isBaseFrequencyReady() const {
    const auto& base = _rvOfferConfig->BaseFrequencyVariable;
    return base.IsVariableEnabled && _data.BaseFrequencyCounter > base.VariableValue;
}

bool AfterGameToLobbyTrigger::_isRefusalPenaltyFrequencyReady() const {
    const auto& base = _rvOfferConfig->BaseFrequencyVariable;
    return base.IsVariableEnabled && _rvOfferConfig->RefusalPenaltyVariable.IsVariableEnabled &&
           _data.BaseFrequencyCounter - base.VariableValue > Penalty() - _data.RefusalPenaltyCounter;
}

void AfterGameToLobbyTrigger::ShowOffer() {
    Log::Info(Line(this, "[ShowOffer] OK"));
    ResetRefusalPenaltyCounter();
    ResetBaseFrequencyCounter();
    SaveStorageData();
}

void AfterGameToLobbyTrigger::AcceptSuccess() {
    Log::Info(Line(this, "[AcceptSuccess] OK"));
    ResetRefusalPenaltyIndex();
    SaveStorageData();
}

void AfterGameToLobbyTrigger::AcceptDecline() {
    Log::Info(Line(this, "[AcceptDecline] OK"));
    IncrementRefusalPenaltyIndex();
    SaveStorageData();
}

void AfterGameToLobbyTrigger::IncrementRefusalPenaltyIndex() {
    if (!_rvOfferConfig || !_rvOfferConfig->RefusalPenaltyVariable.IsVariableEnabled) {
        ResetRefusalPenaltyCounter();
        ResetRefusalPenaltyIndex();
    } else if (std::exchange(_data.IsNeedUseRefuselPenalty, true) && _data.RefusalPenaltyIndex < LastPenaltyIndex()) {
        ++_data.RefusalPenaltyIndex;
    }
}

void AfterGameToLobbyTrigger::ResetRefusalPenaltyIndex() {
    _data.RefusalPenaltyIndex = 0;
    _data.IsNeedUseRefuselPenalty = false;
}

void AfterGameToLobbyTrigger::LoadStorageData() {
    if (!Load(kAfterGameKey, _data)) Log::Info(Line(this, "[SetDataFromStorage] There is no data"));
}

void AfterGameToLobbyTrigger::SaveStorageData() const {
    if (_rvOfferConfig) Preferences::SetString(kAfterGameKey, Json::From(_data).Dump());
}

void AfterGameToLobbyTrigger::ResetStorageData() {
    _data = {};
    Preferences::SetString(kAfterGameKey, "");
}

// At the start

ApplicationOpenTrigger::ApplicationOpenTrigger(const IDailyCapCounter& dailyCapCounter)
    : _showOfferDateTime(ParseIsoTime(Preferences::GetString(kOpenKey))), _dailyCapCounter(dailyCapCounter) {}

ApplicationOpenTriggerState ApplicationOpenTrigger::ParseState(const std::string& text) {
    return ParseApplicationOpenTriggerState(text).value_or(ApplicationOpenTriggerState::None);
}

void ApplicationOpenTrigger::InitOfferTrigger(const IRVOfferConfig& config) {
    _rvOfferConfig = &config;
    const auto& when = config.OpenAppVariable;
    _triggerState = when.IsVariableEnabled ? when.VariableValue : ApplicationOpenTriggerState::None;
}

bool ApplicationOpenTrigger::IsOfferTriggered() const {
    Log::Info(Line(this, "[IsOfferTriggered] ?"));
    if (PreviousState() != ApplicationState::Loading && PreviousState() != ApplicationState::LoadingFinished)
        return Explain(this, "application did not was opened", false);
    if (FtueManager::IsFtueNow()) return false;
    switch (_triggerState) {
        case ApplicationOpenTriggerState::EverySession:
            return Explain(this, "Check for Every Session", CheckForEverySession());
        case ApplicationOpenTriggerState::EveryDay: return Explain(this, "Check for Every Day", CheckForEveryDay());
        default: return Explain(this, "No trigger, cause variaple blank or NO", false);
    }
}

bool ApplicationOpenTrigger::CheckForEveryDay() const { return !IsToday(_showOfferDateTime); }

bool ApplicationOpenTrigger::CheckForEverySession() const {
    const auto& cap = _rvOfferConfig->DailyCapVariable;
    return cap.IsVariableEnabled && (cap.VariableValue == 0 || _dailyCapCounter.DailyCapCounter() < cap.VariableValue);
}

void ApplicationOpenTrigger::ShowOffer() {
    _showOfferDateTime = Clock::UtcNow();
    Preferences::SetString(kOpenKey, IsoText(*_showOfferDateTime));
}

void ApplicationOpenTrigger::ResetStorageData() {
    _showOfferDateTime.reset();
    Preferences::SetString(kOpenKey, "");
}

// The controller

RVOfferController::RVOfferController() { Load(kControllerKey, _data); }

int RVOfferController::DailyCapCounter() const {
    return IsToday(ParseIsoTime(_data.ShowOfferTimer)) ? _data.DailyCapCounter : 0;
}

void RVOfferController::RegisterOfferTrigger(std::unique_ptr<IOfferFrequencyTrigger> trigger) {
    Log::Info(Line(this, Format("[RegisterOfferTrigger] type: {0}, ", trigger->Type())));
    _offerFrequencyTriggers.push_back(std::move(trigger));
}

IOfferFrequencyTrigger* RVOfferController::TriggerOf(RVOfferTriggerType type) const {
    IOfferFrequencyTrigger* latest = nullptr;
    for (const auto& trigger : _offerFrequencyTriggers)
        if (trigger->Type() == type) latest = trigger.get();
    return latest;
}

void RVOfferController::InitOfferConfig(const IRVOfferConfig& config) {
    Log::Info(Line(this, "[InitOfferTrigger] Config: False, "));
    _rvOfferConfig = &config;
    for (const auto& trigger : _offerFrequencyTriggers) trigger->InitOfferTrigger(config);
    ParseDailyCapConfig("");
}

bool RVOfferController::IsCanShowOffer(RVOfferTriggerType type) const {
    Log::Info(Format("[IsCanShowOffer] RV: rvOfferType: {0}, _rvOfferTriggers count: {1}", type,
                     _offerFrequencyTriggers.size()));
    return TriggerOf(type) && TriggerOf(type)->IsOfferTriggered();
}

void RVOfferController::ShowOffer(const std::vector<RVOfferTriggerType>& triggersType) {
    for (const auto& trigger : _offerFrequencyTriggers)
        if (std::ranges::count(triggersType, trigger->Type()) > 0) trigger->ShowOffer();
    IncrementDailyCap();
    SetOfferShowData();
}

void RVOfferController::IncrementDailyCap() {
    ResetDailyCapCounter();
    if (_rvOfferConfig && _data.DailyCapCounter < _rvOfferConfig->DailyCapVariable.VariableValue)
        ++_data.DailyCapCounter;
}

void RVOfferController::SetOfferShowData() {
    if (!IsToday(ParseIsoTime(_data.ShowOfferTimer))) _data.ShowOfferTimer = IsoText(Clock::UtcNow());
    Preferences::SetString(kControllerKey, Json::From(_data).Dump());
}

void RVOfferController::AcceptSuccess() {
    for (const auto& trigger : _offerFrequencyTriggers) trigger->AcceptSuccess();
}

void RVOfferController::AcceptDecline() {
    for (const auto& trigger : _offerFrequencyTriggers) trigger->AcceptDecline();
}

void RVOfferController::ResetStorageData(RVOfferTriggerType type) {
    if (IOfferFrequencyTrigger* trigger = TriggerOf(type)) trigger->ResetStorageData();
}

void RVOfferController::ResetStorageData() {
    _data = {};
    Preferences::SetString(kControllerKey, "");
}

// The way in

void ABTestReturnToLobbyOfferFrequency::Initialize() {
    _sharedInstance = this;
    PrepareRVOfferTriggerVariables();
    NotificationManager::AddObserver(PlayFabManager::LoginNotification, this,
                                     [this](const Notification&) { UserLoginHandler(); });
    if (PlayFabManager::IsLoggedIn()) UserLoginHandler();
}

void ABTestReturnToLobbyOfferFrequency::PrepareRVOfferTriggerVariables() {
    OpenAppVariable = RVOfferVariableFactory::CreateAppOpenVariable();
    BaseFrequencyVariable = RVOfferVariableFactory::CreateBaseFrequencyVariable();
    RefusalPenaltyVariable = RVOfferVariableFactory::CreateRefusalPenaltyVariable();
    DailyCapVariable = RVOfferVariableFactory::CreateDailyCapVariable();
    _rvOfferController.RegisterOfferTrigger(std::make_unique<AfterGameToLobbyTrigger>(_rvOfferController));
    _rvOfferController.RegisterOfferTrigger(std::make_unique<ApplicationOpenTrigger>(_rvOfferController));
}

void ABTestReturnToLobbyOfferFrequency::UserLoginHandler() {
    Log::Info(Line(this, "[UserLoginHandler] OK"));
    OpenAppVariable.InitVariable(AB_RVOfferAppOpen::GetRVOfferAppOpen());
    BaseFrequencyVariable.InitVariable(AB_rvOfferBaseFrequency::GetRVOfferBaseFrequency());
    RefusalPenaltyVariable.InitVariable(AB_rvOfferRefusalPenalty::GetRvOfferRefusalPenalty());
    DailyCapVariable.InitVariable(AB_rvOfferDailyCap::GetRvOfferDailyCap());
    _rvOfferController.InitOfferConfig(*this);
}

bool ABTestReturnToLobbyOfferFrequency::CanShowOffer() {
    return *_sharedInstance && (Rule().IsCanShowOffer(RVOfferTriggerType::ApplicationStart) ||
                                Rule().IsCanShowOffer(RVOfferTriggerType::AfterGameToLobby));
}

void ABTestReturnToLobbyOfferFrequency::TestTriggerApplicationStart() {
    Log::Info(Line(this, "[TestTriggerApplicationStart] OK"));
    if (!_rvOfferController.IsCanShowOffer(RVOfferTriggerType::ApplicationStart))
        return Log::Info(Line(this, "[TestTriggerApplicationStart] No trigger"));
    Log::Info(Line(this, "[TestTriggerApplicationStart] Can show offer"));
    _rvOfferController.ShowOffer({RVOfferTriggerType::ApplicationStart});
}

void ABTestReturnToLobbyOfferFrequency::ResetApplicationOpenTriggerStorageData() {
    _rvOfferController.ResetStorageData(RVOfferTriggerType::ApplicationStart);
}

void ABTestReturnToLobbyOfferFrequency::ResetToLobbyTriggerStorageData() {
    _rvOfferController.ResetStorageData(RVOfferTriggerType::AfterGameToLobby);
}
