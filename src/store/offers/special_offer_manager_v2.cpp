#include "store/offers/special_offer_manager_v2.h"

#include "analytics/ombrix_analytics.h"
#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/guid.h"
#include "store/offers/active_offer_provider.h"
#include "store/offers/local_offers.h"
#include "store/offers/offer_data_extractor.h"
#include "store/offers/tournament_offer_activator.h"

namespace {

const AccountKeys requestKeys({OfferRequestContainer::SAVE_KEY});

// One that names no time has run out.
bool ExpirationTimeFinished(const ItemInstance& offer) {
    const std::optional<UtcTime> end = FormatExpirationTime(offer);
    return !end || *end < Clock::UtcNow();
}

bool CheckForFrendlyOfferClass(const ItemInstance& offer) {
    return ActiveOfferProvider::CheckForRevampedSaleOfferClass(offer) ||
           ActiveOfferProvider::CheckForLegacySaleOfferClass(offer);
}

bool IsAmong(const std::vector<ItemInstance>& offers, const ItemInstance& offer) {
    return std::ranges::count(offers, offer.ItemInstanceId, &ItemInstance::ItemInstanceId) > 0;
}

void SendOffersConfigId() {
    const std::string id = Ombrix::Analytics::GetVariable("offersConfigId", "Default");
    PlayFabManager::SetOfferConfigIdCommand(id, [id] { ServiceLog().AddLog("SetLogiOfferCommand ", id); });
}

void StoreQueue(const std::vector<OfferRequestData>& queue) {
    Preferences::SetString(OfferRequestContainer::SAVE_KEY, Json::From(queue).Dump());
}

}  // namespace

// The queue.

OfferRequestContainer::OfferRequestContainer(SpecialOfferManagerV2& owner) : specialOfferManagerV2(owner) {
    AccountKeys::OnSwitchLoaded->Add(this, [this] { SendRequest(); });
    SendRequest();
}

std::vector<OfferRequestData> OfferRequestContainer::GetOfferRequestQueue() {
    std::vector<OfferRequestData> offerRequestQueue;
    const auto read = [&] { Json::Parse(Preferences::GetString(SAVE_KEY, "[]")).ReadInto(offerRequestQueue); };
    if (Guard("reading the requests for offers", read)) return offerRequestQueue;
    Preferences::DeleteKey(SAVE_KEY);
    return {};
}

void OfferRequestContainer::SetRequestQueue(const RevampedInstanceCustomData& metadata,
                                            std::optional<std::string> offerId, bool isSpecific) {
    SetOfferRequestQueue({metadata, std::move(offerId), isSpecific, NewGuid()});
    const std::vector<OfferRequestData> queue = GetOfferRequestQueue();
    ServiceLog().AddLog("SetRequestQueue ", queue);
    if (queue.size() == 1) SendRequest();
}

void OfferRequestContainer::SetOfferRequestQueue(const OfferRequestData& request) {
    std::vector<OfferRequestData> queue = GetOfferRequestQueue();
    queue.push_back(request);
    StoreQueue(queue);
}

void OfferRequestContainer::RemoveOfferRequestQueue(const OfferRequestData& request) {
    std::vector<OfferRequestData> queue = GetOfferRequestQueue();
    if (std::erase_if(queue, [&](const OfferRequestData& other) { return other.id == request.id; })) StoreQueue(queue);
}

void OfferRequestContainer::SendRequest() {
    const std::vector<OfferRequestData> queue = GetOfferRequestQueue();
    ServiceLog().AddLog("SendRequest ", queue);
    if (queue.empty()) return;
    NetCheckerManager::Instance().CheckNetUpdateWithCallback(
        Bind(this, [this, request = queue.back()](bool isOnline) { SendRequest(request, isOnline); }));
}

void OfferRequestContainer::SendRequest(const OfferRequestData& request, bool isOnline) {
    ServiceLog().AddLog("CheckNetUpdateWithCallback ", isOnline);
    const auto onAnswer = Bind(this, &OfferRequestContainer::OfferRequestCallback);
    if (!isOnline) {
        ServiceLog().AddLog("SendOfferV2Request RunAfterDelay ", false);
        AppController::RunAfterDelay(timeDelayForNextRequest, Bind(this, [this] { SendRequest(); }));
    } else if (request.isSpecific) {
        ServiceLog().AddLog("SendRequestSpecificNewOffer ", request);
        PlayFabManager::GrantSpecificOfferCommand(request, onAnswer);
    } else {
        ServiceLog().AddLog("SendRequestGenericNewOffer ", request);
        PlayFabManager::GrantGenericOfferCommand(request, onAnswer);
    }
}

void OfferRequestContainer::OfferRequestCallback(const OfferRequestData& request, const OfferContainer* container,
                                                 bool state) {
    ServiceLog().AddLog("OfferRequestCallback state", state);
    ServiceLog().AddLog("OfferRequestCallback ", request);
    if (container && state) {
        specialOfferManagerV2.CheckOfferState(*container);
        RemoveOfferRequestQueue(request);
    } else {
        CheckForFailRequest(request);
    }
    ServiceLog().AddLog("OfferRequestCallback SendRequest");
    SendRequest();
}

void OfferRequestContainer::CheckForFailRequest(const OfferRequestData& request) {
    const int failures = Preferences::GetInt(request.id);
    if (failures < failAttemptCount) return Preferences::SetInt(request.id, failures + 1);
    Preferences::DeleteKey(request.id);
    RemoveOfferRequestQueue(request);
}

// The manager.

SpecialOfferManagerV2::SpecialOfferManagerV2() = default;
SpecialOfferManagerV2::~SpecialOfferManagerV2() = default;

void SpecialOfferManagerV2::OnCreated() {
    if (*sharedManager) {
        Log::Warning("Duplicate SpecialOfferManager found, deleting copy");
        return Object().Destroy();
    }
    Object().KeepAcrossLoads();
    sharedManager = this;
    NotificationManager::AddObserver(PlayFabManager::InventoryUpdatedNotification, this,
                                     [this](const Notification&) { SetupOfferActiveList(); });
}

void SpecialOfferManagerV2::OnFirstFrame() { StartRoutine(InitializeAfterLogin()); }

Routine SpecialOfferManagerV2::InitializeAfterLogin() {
    while (!PlayFabManager::IsLoggedIn() || !*Ombrix::Analytics::isReady) co_await NextFrame{};
    Initialize();
}

void SpecialOfferManagerV2::Initialize() {
    offerExpirationProvider = std::make_unique<OfferExpirationProvider>();
    offerRequestContainer = std::make_unique<OfferRequestContainer>(*this);
    _activeOfferProvider = std::make_unique<ActiveOfferProvider>();
    InitLocalOfferProvider();
    SendOffersConfigId();
    AccountKeys::OnSwitchLoaded->Add(this, SendOffersConfigId);
}

void SpecialOfferManagerV2::InitLocalOfferProvider() {
    localOfferProvider.push_back(std::make_unique<TournamentOffer>(TournamentOfferActivator::Instance()));
}

const std::vector<ItemInstance>& SpecialOfferManagerV2::ActiveOffers() {
    static const std::vector<ItemInstance> none;
    return *sharedManager ? (*sharedManager)->activeOffers : none;
}

OfferRequestContainer& SpecialOfferManagerV2::Requests() {
    if (*sharedManager && (*sharedManager)->offerRequestContainer) return *(*sharedManager)->offerRequestContainer;
    throw std::logic_error("An offer can't be asked for before the login");
}

void SpecialOfferManagerV2::SendRequestGenericNewOffer(const RevampedInstanceCustomData& metadata) {
    Requests().SetRequestQueue(metadata, std::nullopt, false);
}

void SpecialOfferManagerV2::SendRequestSpecialNewOffer(const RevampedInstanceCustomData& metadata,
                                                       const std::string& offerId) {
    ServiceLog().AddLog("SendRequestSpecialNewOffer ", offerId);
    Requests().SetRequestQueue(metadata, offerId, true);
}

void SpecialOfferManagerV2::DebugCallGrantOffer() {
    SendRequestGenericNewOffer({.offerType = EnumGrandOfferType::DUS,
                                .titleOverride = "TEST TITLE OVERRIDE",
                                .extraData = LocalOfferBase::ExtraData("CommonOffer")});
}

void SpecialOfferManagerV2::ManageOfferQueue() {
    PlayFabManager::ManageOfferQueue(Bind(sharedManager->Get(), &SpecialOfferManagerV2::CheckOfferState));
}

void SpecialOfferManagerV2::CheckOfferState(const OfferContainer& container) {
    for (const ItemInstance& offer : container.NewOffers) AddActiveOffer(offer);
    if (!updateCorotine) updateCorotine = StartRoutine(OfferStateUpdate());
}

// Here and below the loops run over copies: whoever hears of a change may make another.
void SpecialOfferManagerV2::SetupOfferActiveList() {
    for (const ItemInstance& offer : std::vector(activeOffers))
        if (!IsAmong(PlayFabManager::Offers(), offer)) RemoveActiveOffer(offer, false);
    for (const ItemInstance& offer : std::vector(PlayFabManager::Offers()))
        if (CheckForFrendlyOfferClass(offer) && !ExpirationTimeFinished(offer)) AddActiveOffer(offer);
    ManageOfferQueue();
    NotificationManager::PostNotification(this, OfferNotifications::OffersUpdatedNotification);
}

void SpecialOfferManagerV2::AddActiveOffer(const ItemInstance& offer) {
    if (IsAmong(activeOffers, offer)) return;
    activeOffers.push_back(offer);
    ServiceLog().AddLog("CheckOfferState OfferCreatedNotification ", offer.ItemId);
    Guard("reading an offer's type", [&] { CheckOfferProviderState(offer); });
    NotificationManager::PostNotification(this, OfferNotifications::OfferCreatedNotification, offer);
}

void SpecialOfferManagerV2::CheckOfferProviderState(const ItemInstance& offer) {
    if (offer.CustomData.empty()) return;
    const EnumGrandOfferType type = RevampedInstanceCustomData::Parse(offer.CustomData).offerType;
    for (const auto& source : localOfferProvider) source->ChangeFlagState(type);
}

void SpecialOfferManagerV2::RemoveActiveOffer(const ItemInstance& offer, bool isExpiredTime) {
    std::erase_if(activeOffers,
                  [&](const ItemInstance& other) { return other.ItemInstanceId == offer.ItemInstanceId; });
    NotificationManager::PostNotification(this, OfferNotifications::OfferExpiredNotification, offer.ItemInstanceId);
    ServiceLog().AddLog("CheckOfferState OfferExpiredNotification ", offer.ItemInstanceId);
    if (isExpiredTime)
        NotificationManager::PostNotification(this, OfferNotifications::OfferTimeExpiredNotificationByID, offer.ItemId);
}

Routine SpecialOfferManagerV2::OfferStateUpdate() {
    constexpr Seconds offerStateUpdateDelay{1};
    while (!activeOffers.empty()) {
        CheckForExpire();
        co_await offerStateUpdateDelay;
    }
}

void SpecialOfferManagerV2::CheckForExpire() {
    for (const ItemInstance& offer : std::vector(activeOffers))
        if (ExpirationTimeFinished(offer)) RemoveActiveOffer(offer, true);
}
