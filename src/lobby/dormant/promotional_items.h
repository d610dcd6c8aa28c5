#pragma once

#include "backend/play_fab_records.h"
#include "foundation/core/singletons.h"

struct Notification;

struct PromotionalTypeID {
    static constexpr const char *TOURNAMENT = "tournament", *SUBSCRIPTION = "subscription";
    static constexpr const char *INVITE_FRIENDS = "inviteFriends", *IAP_SALE = "iapSale", *FACEBOOK_LOGIN = "fbLogin";
    static constexpr const char *EVENT_PERK = "eventPerk", *CROSS = "cross";
    static constexpr const char *FREE_STORE = "freeStore", *IAP_STORE = "iapStore";
};

enum class PromotionalSystemPriority {
    IapSale = 1,
    EventPerks,
    EventWeekendTournament,
    Subscription,
    LoginFB,
    FreeStore,
    IapStore = FreeStore,
    InviteFriends,
    Cross,
};

// One card of the promotional area.
struct PromotionalTypeData {
    PromotionalTypeData(std::string actionName, int priority)
        : Priority(priority), reactionEventName(std::move(actionName)) {}
    virtual ~PromotionalTypeData() = default;
    virtual const char* PromotionalType() const = 0;
    virtual const char* TemplateName() const = 0;

    const int Priority;             // the lowest comes first
    std::string reactionEventName;  // posted when the card is tapped
};

using Promotion = std::shared_ptr<const PromotionalTypeData>;
using Promotions = std::vector<Promotion>;

struct SubscriptionPromotionalData : PromotionalTypeData {
    using PromotionalTypeData::PromotionalTypeData;
    const char* PromotionalType() const override { return PromotionalTypeID::SUBSCRIPTION; }
    const char* TemplateName() const override { return "PromoCard-SubscriptionCard"; }
};

struct CrossPromotionalData : PromotionalTypeData {
    CrossPromotionalData(std::string actionName, std::string_view crossOfferId, int priority);
    const char* PromotionalType() const override { return PromotionalTypeID::CROSS; }
    const char* TemplateName() const override { return "PromoCard-CrossPromo"; }

    std::string gameName, urlToOpen, buttonLabel;  // empty for an offer that the catalog hasn't got
};

struct EventPerkPromotionalData : PromotionalTypeData {
    EventPerkPromotionalData(std::string actionName, ItemInstance item, int priority)
        : PromotionalTypeData(std::move(actionName), priority), itemData(std::move(item)) {}
    const char* PromotionalType() const override { return PromotionalTypeID::EVENT_PERK; }
    const char* TemplateName() const override { return "PromoCard-EventPerk"; }

    ItemInstance itemData;
};

struct ABTestPromotionalTypesOrder {
    static constexpr const char* DEFAULT = "";
    static const std::string& ConfigID();  // as it was when first asked for
    static bool WithOrderRules() { return ConfigID() != DEFAULT; }
};

// A source of cards of one type.
class PromotionalTypeSystem : public Trackable {
public:
    static constexpr const char* UPDATE_EVENT_NAME = "PromotionalSystemUpdate";

    virtual bool IgnoreAreaMax() const { return false; }
    virtual const char* ID() const = 0;
    int Priority() const { return _priority; }
    void SetPriority(int priority) { _priority = priority; }
    const std::string& ReactionEventName() const { return _reactionEventName; }

    Promotions GetPromotionalItmes(const Promotions& alreadyAdded);
    static void UpdatePromotionalItem();

    const int DefaultPriority;

protected:
    PromotionalTypeSystem(const std::type_info& ownClass, const StringMap& customData, int priority);

    virtual bool CheckOnAddPromotionalItems(const Promotions& /*alreadyAdded*/) const { return true; }
    virtual void ReactionListener(const Notification& notification) = 0;
    virtual Promotions CollectPromotionalItems() = 0;

    std::vector<std::string> _segments;

private:
    std::string _reactionEventName;
    int _priority;
};

// The club's card, which comes first during the club's promotion period.
class SubscriptionPromotionalSystem : public PromotionalTypeSystem {
public:
    SubscriptionPromotionalSystem(const StringMap& customData, int priority);
    const char* ID() const override { return PromotionalTypeID::SUBSCRIPTION; }

private:
    void CheckPriority();
    void OnSubscriptionPromoDurationEnd(const Notification& notification);
    bool CheckOnAddPromotionalItems(const Promotions&) const override;
    void ReactionListener(const Notification& notification) override;
    Promotions CollectPromotionalItems() override;
};

// Chooses the promotional area's cards. The game registers no system and sets no capacity, so there are none.
class PromotionalItemsManager : public Trackable, public SingleToneClass<PromotionalItemsManager> {
public:
    static constexpr const char* NEW_PROMOTIONAL_AREA = "newPromotionalArea";
    static constexpr const char* WasActivatedKey = "NewLobbyWasActivated";

    PromotionalItemsManager();

    void Register(std::unique_ptr<PromotionalTypeSystem> system);
    void SetCapacity(std::size_t cards) { _defaultCapacity = cards; }

    // Answers inside the call: as many cards as the area holds, or none.
    void GetPromotionalItems(const std::function<void(const Promotions&)>& callback);
    bool IsPromoAvailable() const;
    bool WasActivated() const;
    void SetWasActivated(bool activated) const;  // only while the area is active

    void SwitchBannedItem(const std::string& typeId);
    bool CheckOnBanned(const std::string& typeId) const;
    std::vector<std::string> GetAllRegisteredPromotionalTypes() const;
    static void PostUpdateNotification() { PromotionalTypeSystem::UpdatePromotionalItem(); }

    const bool PromotionalAreaIsActive = ABTestPromotionalTypesOrder::WithOrderRules();

private:
    Promotions Collect() const;

    std::size_t _defaultCapacity = 0;
    std::vector<std::unique_ptr<PromotionalTypeSystem>> _registeredChekersSystems;
    Promotions _lastCollectedPromotionalTimes;
    std::vector<std::string> _promoBannedList;
};
