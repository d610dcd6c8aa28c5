#include "store/offers/local_offers.h"

#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "engagement/local_notification_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/date_utils.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_info.h"
#include "store/offers/offer_data_extractor.h"
#include "store/offers/special_offer_manager_v2.h"
#include "store/offers/tournament_offer_activator.h"
#include "tournament/tournament_manager.h"

namespace {

constexpr std::chrono::hours kLengthWithoutTournament(12);

class SaleExpireNotification : public LocalPushNotification::ILocalPushNotifierObject {
public:
    SaleExpireNotification(std::string id, std::string offerName, int offsetSeconds, LocalTime expireDate)
        : _id(std::move(id)), _offerName(std::move(offerName)), _offset(offsetSeconds), _expireDate(expireDate) {}

    std::string Title() const override { return _offerName; }
    std::string Message() const override {
        return _offerName + " is expiring soon. Hurry up to get your HOT DEAL! 💸💸💸";
    }
    std::string Ticker() const override { return "Sale expires in " + FormatDate(UtcTime(_offset), "HH:mm:ss") + "!"; }
    LocalTime ScheduledDate() const override { return _expireDate - _offset; }
    std::string NotificationID() const override { return "SaleExpire_" + _id; }

private:
    std::string _id, _offerName;
    std::chrono::seconds _offset;
    LocalTime _expireDate;
};

}  // namespace

std::vector<int> ABTestVariableHelper::GetArrayValueFromABTestVariable(ABTestPredefinedVariable variable,
                                                                       std::vector<int> fallback) {
    try {
        const auto values = Json::Parse(VariableManager::GetVariable(variable, "")).As<std::vector<int>>();
        return values.empty() ? fallback : values;
    } catch (const JsonError&) {
        return fallback;
    }
}

std::string LocalOfferBase::ExtraData(std::string templateId) {
    RevampedInstanceExtraData data{.prefabId = std::move(templateId)};
    if (const League* league = PlayFabManager::LeagueInfo().current()) data.difficulty = league->difficulty;
    return Json::From(data).Dump();
}

void LocalOfferBase::ChangeFlagState(EnumGrandOfferType type) {
    if (type == enumGrandOfferType) Preferences::SetInt(PreferenceKey(), 1);
}

bool LocalOfferBase::CheckOnAddedOffer() const { return Preferences::HasKey(PreferenceKey()); }

void LocalOfferBase::SendRequestGrandGenericOffer(const RevampedInstanceCustomData& metadata) {
    SpecialOfferManagerV2::SendRequestGenericNewOffer(metadata);
}

void LocalOfferBase::SendRequestGrandSpecialOffer(const RevampedInstanceCustomData& metadata,
                                                  const std::string& offerId) {
    SpecialOfferManagerV2::SendRequestSpecialNewOffer(metadata, offerId);
}

TournamentOffer::TournamentOffer(TournamentOfferActivator& activator)
    : LocalOfferBase(EnumGrandOfferType::TournamentOffer) {
    NotificationManager::AddObserver(TournamentOfferActivator::TournamentOfferActivatedEvent, this,
                                     [this](const Notification&) { GrantOffer(); });
    activator.Init();
}

void TournamentOffer::GrantOffer() {
    SendRequestGrandGenericOffer(
        {enumGrandOfferType, TITLE_OVERRIDE, GetExpirationTime(), ExtraData(TemplateID()), PopperIcon});
}

std::int64_t TournamentOffer::GetExpirationTime() {
    const auto* tournament = TournamentManager::Instance().TournamentData();
    return DateTimeHelper::ToUnixTimestamp(tournament ? tournament->FinishDate()
                                                      : Clock::UtcNow() + kLengthWithoutTournament);
}

OfferExpirationProvider::OfferExpirationProvider() {
    NotificationManager::AddObserver(
        OfferNotifications::OfferCreatedNotification, this,
        [this](const Notification& news) { ScheduleNotificationForOffer(news.Data<ItemInstance>()); });
    NotificationManager::AddObserver(OfferNotifications::OffersUpdatedNotification, this,
                                     [this](const Notification&) { ScheduleNotificationForExistingOffers(); });
}

void OfferExpirationProvider::ScheduleNotificationForExistingOffers() {
    for (const ItemInstance& offer : SpecialOfferManagerV2::ActiveOffers()) ScheduleNotificationForOffer(offer);
}

void OfferExpirationProvider::ScheduleNotificationForOffer(const ItemInstance& offer) {
    if (!PlayFabManager::IsLoggedIn())
        PlayFabManager::onLogin->Add(this, [this, offer] { ScheduleNotificationForOffer(offer); });
    const int secondsBefore = VariableManager::GetVariable("saleExpireNotification", 0);
    if (secondsBefore < 1) return;
    OfferDataExtractor data(offer);
    try {
        data.Extract();
    } catch (const std::exception& error) {
        return Log::Warning(Format("Got NRE during extracting offer data: {0}\n{1}", error.what(), offer.ItemId));
    }
    if (const std::optional<LocalTime> end = data.GetExpireTimeLocal())
        LocalNotificationManager::AddNotificationObject(std::make_shared<SaleExpireNotification>(
            offer.ItemInstanceId, data.GetTitleLabelText(), secondsBefore, *end));
}
