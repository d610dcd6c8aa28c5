#include "lobby/dormant/promotional_items.h"

#include "analytics/variable_manager.h"
#include "backend/offer_records.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "store/club/club_promo.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/subscription_manual_controller.h"

CrossPromotionalData::CrossPromotionalData(std::string actionName, std::string_view crossOfferId, int priority)
    : PromotionalTypeData(std::move(actionName), priority) {
    const CatalogItem* catalogItem = PlayFabManager::CatalogItemForOfferByID(crossOfferId);
    if (!catalogItem) return;
    gameName = catalogItem->ItemId;
    Guard("a promotion's link", [&] {
        const OpenUrl link = OfferCustomData::Parse(catalogItem->CustomData).openUrl.value_or(OpenUrl());
        urlToOpen = link.url;
        buttonLabel = link.buttonText;
    });
}

const std::string& ABTestPromotionalTypesOrder::ConfigID() {
    static Global<std::optional<std::string>> id;
    if (!*id) id = VariableManager::GetVariable(ABTestPredefinedVariable::PromotionalAreaConfig, DEFAULT);
    return **id;
}

PromotionalTypeSystem::PromotionalTypeSystem(const std::type_info& ownClass, const StringMap& customData, int priority)
    : DefaultPriority(priority), _reactionEventName(TypeName(ownClass) + "_Reaction"), _priority(priority) {
    if (const std::string* segments = customData.Find("segmetns"))
        for (const std::string_view segment : Split(*segments, ';')) _segments.emplace_back(segment);
    NotificationManager::AddObserver(_reactionEventName, this, &PromotionalTypeSystem::ReactionListener);
}

Promotions PromotionalTypeSystem::GetPromotionalItmes(const Promotions& alreadyAdded) {
    return CheckOnAddPromotionalItems(alreadyAdded) ? CollectPromotionalItems() : Promotions();
}

void PromotionalTypeSystem::UpdatePromotionalItem() { NotificationManager::PostNotification(UPDATE_EVENT_NAME); }

SubscriptionPromotionalSystem::SubscriptionPromotionalSystem(const StringMap& customData, int priority)
    : PromotionalTypeSystem(typeid(SubscriptionPromotionalSystem), customData, priority) {
    NotificationManager::AddObserver(SubscriptionManualController::SubscriptionWasBuyed, this,
                                     [](const Notification&) { UpdatePromotionalItem(); });
    CheckPriority();
}

void SubscriptionPromotionalSystem::CheckPriority() {
    const bool promoted = SubscriptionManagerAuxiliaryGetters::PromoDurationActive();
    SetPriority(promoted ? 1 : DefaultPriority);
    if (promoted)
        NotificationManager::AddObserver(SubscriptionPromoDurationController::PromoDurationEndEvent, this,
                                         &SubscriptionPromotionalSystem::OnSubscriptionPromoDurationEnd);
}

void SubscriptionPromotionalSystem::OnSubscriptionPromoDurationEnd(const Notification& notification) {
    NotificationManager::RemoveObserver(this, notification.name);
    CheckPriority();
}

bool SubscriptionPromotionalSystem::CheckOnAddPromotionalItems(const Promotions&) const {
    return SubscriptionManagerAuxiliaryGetters::IsSubscriptionsActivated() &&
           !ClubSubscriptionManager::Instance()->SubscriptionInfoController().IsSubscribed();
}

void SubscriptionPromotionalSystem::ReactionListener(const Notification& notification) {
    Log::Info(Format("{0} catch reaction event", notification.name));
}

Promotions SubscriptionPromotionalSystem::CollectPromotionalItems() {
    return {std::make_shared<SubscriptionPromotionalData>(ReactionEventName(), Priority())};
}

PromotionalItemsManager::PromotionalItemsManager() {
    NotificationManager::AddObserver(ClubSubscriptionManager::SubscriptionUpdateEvent, this,
                                     [](const Notification&) { PostUpdateNotification(); });
}

void PromotionalItemsManager::Register(std::unique_ptr<PromotionalTypeSystem> system) {
    _registeredChekersSystems.push_back(std::move(system));
}

void PromotionalItemsManager::GetPromotionalItems(const std::function<void(const Promotions&)>& callback) {
    if (!ABTestPromotionalTypesOrder::WithOrderRules()) return callback({});
    Promotions collected = Collect();
    if (PlayFabManager::HasValue(NEW_PROMOTIONAL_AREA)) _lastCollectedPromotionalTimes = std::move(collected);
    callback(_lastCollectedPromotionalTimes);
}

Promotions PromotionalItemsManager::Collect() const {
    if (!WasActivated()) return {};
    Promotions cards;
    for (const auto& system : _registeredChekersSystems)
        if (!CheckOnBanned(system->ID()))
            for (Promotion& card : system->GetPromotionalItmes(_lastCollectedPromotionalTimes))
                cards.push_back(std::move(card));
    std::ranges::sort(cards, {}, &PromotionalTypeData::Priority);
    cards.resize(cards.size() >= _defaultCapacity ? _defaultCapacity : 0);
    return cards;
}

bool PromotionalItemsManager::IsPromoAvailable() const {
    return _defaultCapacity > 0 && _lastCollectedPromotionalTimes.size() >= _defaultCapacity;
}

bool PromotionalItemsManager::WasActivated() const { return Preferences::GetInt(WasActivatedKey) != 0; }

void PromotionalItemsManager::SetWasActivated(bool activated) const {
    if (PromotionalAreaIsActive) Preferences::SetInt(WasActivatedKey, activated);
}

void PromotionalItemsManager::SwitchBannedItem(const std::string& typeId) {
    if (std::erase(_promoBannedList, typeId) == 0) _promoBannedList.push_back(typeId);
    PostUpdateNotification();
}

bool PromotionalItemsManager::CheckOnBanned(const std::string& typeId) const {
    return std::ranges::count(_promoBannedList, typeId) > 0;
}

std::vector<std::string> PromotionalItemsManager::GetAllRegisteredPromotionalTypes() const {
    std::vector<std::string> ids;
    for (const auto& system : _registeredChekersSystems)
        if (std::ranges::count(ids, system->ID()) == 0) ids.emplace_back(system->ID());
    return ids;
}
