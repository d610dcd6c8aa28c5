#include "store/offers/tournament_offer_activator.h"

#include "analytics/analytics_manager.h"
#include "analytics/variable_manager.h"
#include "backend/account_keys.h"
#include "backend/offer_records.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/date_utils.h"
#include "store/offers/active_offer_provider.h"
#include "store/offers/special_offer_manager_v2.h"
#include "tournament/tournament_manager.h"

using std::chrono::days;
using enum TournamentOfferState;

namespace {

constexpr const char* kOnboardingKey = "IsOnBoardingOfferShownKey";
constexpr int kOnboardingShown = 42;

const AccountKeys tournamentOfferKeys({TournamentOfferActivator::TournamentOfferStorageKey, kOnboardingKey,
                                       TournamentOfferStatisticManager::TournamentOfferStatisticKey});

struct OfferStorageData {
    TournamentOfferState State = None;
    int NextOfferAdjustmentValue = 0, CooldownValue = 0;
    std::optional<std::string> tournamentID;
    JSON_FIELDS(State, NextOfferAdjustmentValue, CooldownValue, tournamentID)
};

void Trace(std::string_view step, std::string_view text = "OK") {
    Log::Info(Format("[TournamentOfferActivator][{0}] {1}", step, text));
}

void TraceTournament(std::string_view step) {
    if (const auto* tournament = TournamentManager::Instance().TournamentData())
        Trace(step, Format("OK, state: {0}", tournament->State()));
}

std::string CurrentTournamentId() {
    const auto* tournament = TournamentManager::Instance().TournamentData();
    return tournament ? tournament->TournamentID() : "";
}

// By its name or its number.
bool IsTournamentType(const std::string& text) {
    if (const auto type = ParseEnum<EnumGrandOfferType>(text)) return *type == EnumGrandOfferType::TournamentOffer;
    if (const auto number = ParseInteger(text)) return *number == int(EnumGrandOfferType::TournamentOffer);
    Log::Info(Format("Tournament Offer UpdateActiveOfferItemInstance Error = {0}", "unknown type " + text));
    return false;
}

}  // namespace

TournamentOfferStatisticManager::TournamentOfferStatisticManager() {
    NotificationManager::AddObserver(
        TournamentOfferActivator::TournamentOfferActivatedEvent, this,
        [this](const Notification& news) { OnTournamentOfferActivatedHandler(news.Data<UtcTime>()); });
    AccountKeys::OnSwitched->Add(this, &TournamentOfferStatisticManager::LoadLastOfferActivationDate);
    LoadLastOfferActivationDate();
}

void TournamentOfferStatisticManager::LoadLastOfferActivationDate() {
    _lastActivatedOfferDate = kZeroDate;
    if (!Preferences::HasKey(TournamentOfferStatisticKey)) return;
    const std::string text = Preferences::GetString(TournamentOfferStatisticKey);
    Log::Info("[TournamentOfferStatisticManager][LoadLastOffeActivationDate] OK, data Raw: " + text);
    _lastActivatedOfferDate = ParseIsoTime(text).value_or(kZeroDate);
}

void TournamentOfferStatisticManager::OnTournamentOfferActivatedHandler(UtcTime date) {
    Log::Info("[TournamentOfferStatisticManager][OnTournamentOfferActivatedHandler] OK, data Raw: " + IsoText(date));
    Save(date);
}

void TournamentOfferStatisticManager::SetTestLastOfferData(int dayLast) {
    Save(std::max<UtcTime>(kZeroDate, _lastActivatedOfferDate - days(dayLast)));
}

void TournamentOfferStatisticManager::Save(UtcTime date) {
    _lastActivatedOfferDate = date;
    Preferences::SetString(TournamentOfferStatisticKey, IsoText(date));
}

int TournamentOfferStatisticManager::DaysAmountPassedSinceLastOfferActivation() const {
    return static_cast<int>((floor<days>(Clock::UtcNow()) - floor<days>(_lastActivatedOfferDate)).count());
}

void TournamentOfferActivator::Init() {
    _tournamentOfferStatisticManager.emplace();
    const auto observe = [this](std::string_view name, void (TournamentOfferActivator::*handler)()) {
        NotificationManager::AddObserver(name, this, [this, handler](const Notification&) { (this->*handler)(); });
    };
    observe("ts:DataWasUpdated", &TournamentOfferActivator::OnTournamentDataWasUpdated);
    observe("ts:stateWasChanged", &TournamentOfferActivator::OnTournamentStateWasChanged);
    observe(OfferNotifications::OfferCreatedNotification, &TournamentOfferActivator::CheckStateInner);
    observe(OfferNotifications::OfferExpiredNotification, &TournamentOfferActivator::CheckStateInner);
    NotificationManager::AddObserver(PlayFabManager::OfferConsumedNotification, this, [this](const Notification& news) {
        if (const auto* item = std::any_cast<ItemInstance>(&news.data)) OnOfferWasBuyedHandler(*item);
    });
    _isTournamentOfferEnabled =
        VariableManager::GetVariable("crownTourneyOfferEnabled", TournamentOfferEnabledByDefault);
    ShouldShowOfferDialogAfterLeaderboard = VariableManager::GetVariable("crownTourneyOpenOnDismissLeaderboard", false);
    AccountKeys::OnSwitched->Add(this, &TournamentOfferActivator::LoadOfferData);
    UpdateActiveOfferItemInstance();
    LoadOfferData();
    UpdateOfferState();
}

void TournamentOfferActivator::SetTestLastOfferData(int dayLast) {
    if (_tournamentOfferStatisticManager) _tournamentOfferStatisticManager->SetTestLastOfferData(dayLast);
}

bool TournamentOfferActivator::IsOnBoardingOfferShown() {
    return Preferences::GetInt(kOnboardingKey) == kOnboardingShown;
}

void TournamentOfferActivator::SetIsOnBoardingOfferShown(bool shown) {
    Preferences::SetInt(kOnboardingKey, shown ? kOnboardingShown : 0);
}

bool TournamentOfferActivator::IsPlayerCanBeJoinedToTournament() {
    return TournamentManager::Instance().CanBeJoinedToTournament();
}

bool TournamentOfferActivator::IsTournamentOfferShouldPassedByCooldown() const {
    return _offerState == Deactivated && _concreteGrantCooldownListValue &&
           _tournamentOfferStatisticManager->DaysAmountPassedSinceLastOfferActivation() <
               *_concreteGrantCooldownListValue;
}

bool TournamentOfferActivator::IsTournamentNeedToBeDeactivated() {
    if (!ActiveOfferContent) UpdateActiveOfferItemInstance();
    return !ActiveOfferContent;
}

void TournamentOfferActivator::UpdateActiveOfferItemInstance() {
    ActiveOfferContent.reset();
    for (const ItemInstance& offer : ActiveOfferProvider::GetAvailableOffers()) {
        const std::string* type = offer.CustomData.Find(OfferTypeKey);
        if (!type || !IsTournamentType(*type)) continue;
        ActiveOfferContent = offer;
        return;
    }
}

void TournamentOfferActivator::UpdateOfferState() { _offerState = ActiveOfferContent ? Activated : Deactivated; }

void TournamentOfferActivator::OnTournamentDataWasUpdated() {
    TraceTournament("OnTournamentDataWasUpdated");
    LogUtils::Log("OnTournamentDataWasUpdated", "green");
    CheckStateInner();
    // A tournament that is under way at the start is announced just before it can be joined, and not again.
    if (!TournamentManager::Instance().TournamentData()) Timers::After(this, 0.1f, [this] { CheckStateInner(); });
}

void TournamentOfferActivator::OnTournamentStateWasChanged() {
    TraceTournament("OnTournamentStateWasChanged");
    CheckStateInner();
}

void TournamentOfferActivator::CheckStateInner() {
    Trace("CheckStateInner");
    UpdateActiveOfferItemInstance();
    UpdateOfferState();
    ActiveOfferContent ? CheckForDeactivation() : CheckForActivation();
}

void TournamentOfferActivator::CheckForDeactivation() {
    Trace("CheckForDeactivation");
    if (IsTournamentNeedToBeDeactivated()) DeactivateOffer();
}

void TournamentOfferActivator::CheckForActivation() {
    constexpr std::string_view step = "CheckForActivation";
    if (!_isTournamentOfferEnabled) return Trace(step, "_isTournamentOfferEnabled is False");
    if (IsTournamentOfferShouldPassedByCooldown()) return;
    if (!IsPlayerCanBeJoinedToTournament()) return Trace(step, "_isPlayerCanBeJoinedToTournament is False");
    Trace(step, "Everything ok, activate the Offer");
    if (CanGrantOfferInCurrentActiveTournament()) ActivateOffer();
}

bool TournamentOfferActivator::CanGrantOfferInCurrentActiveTournament() const {
    return _grantedOfferTournamentId.empty() || _grantedOfferTournamentId != CurrentTournamentId();
}

void TournamentOfferActivator::ActivateOffer() {
    _offerState = Activated;
    _grantedOfferTournamentId = CurrentTournamentId();
    NotificationManager::PostNotification(this, TournamentOfferActivatedEvent, Clock::UtcNow());
    ProcessAbTestVariables();
    SaveOfferData();
}

void TournamentOfferActivator::ProcessAbTestVariables() {
    _concreteGrantCooldownListValue = _offerGrantCooldownList[Random::Range(0, int(_offerGrantCooldownList.size()))];
}

void TournamentOfferActivator::DeactivateOffer() {
    _offerState = Deactivated;
    SaveOfferData();
}

void TournamentOfferActivator::OnOfferWasBuyedHandler(const ItemInstance& item) {
    const std::string* type = item.CustomData.Find(OfferTypeKey);
    if (!type || *type != TournamentOfferTypeKey) return;
    DeactivateOffer();
    LogAnalytic(item);
}

void TournamentOfferActivator::LogAnalytic(const ItemInstance& item) {
    Trace("LogAnalytic");
    if (!item.PurchaseDate) return;
    const std::chrono::duration<double, std::chrono::minutes::period> age = Clock::UtcNow() - *item.PurchaseDate;
    AnalyticsManager::LogEvent("tournamentOfferPurchased", {{"purchaseTimeMinutes", age.count()}});
}

void TournamentOfferActivator::LoadOfferData() {
    _grantedOfferTournamentId.clear();
    if (!Preferences::HasKey(TournamentOfferStorageKey)) return;
    Guard("reading the state of the tournament's offer", [this] {
        const auto stored = Json::Parse(Preferences::GetString(TournamentOfferStorageKey)).As<OfferStorageData>();
        _concreteGrantCooldownListValue = stored.CooldownValue;
        _concreteNextOfferSizeValue = stored.NextOfferAdjustmentValue;
        _grantedOfferTournamentId = stored.tournamentID.value_or("");
        _offerState = stored.State;
    });
}

void TournamentOfferActivator::SaveOfferData() const {
    OfferStorageData data{_offerState, _concreteNextOfferSizeValue.value_or(0),
                          _concreteGrantCooldownListValue.value_or(0), std::nullopt};
    if (!_grantedOfferTournamentId.empty()) data.tournamentID = _grantedOfferTournamentId;
    Preferences::SetString(TournamentOfferStorageKey, Json::From(data).Dump());
}
