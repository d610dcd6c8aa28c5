// Timed offers: items of the offers' catalog, which lie in the inventory until they are used or run out.

#include "engine/system/assets.h"
#include "services/cloud/player.h"
#include "services/cloud/request.h"
#include "services/cloud/tables.h"

namespace services::cloud {
namespace {

using enum CloudErrorCode;

constexpr const char* kDefaultConfig = "Default";
constexpr std::size_t kLongestMetadata = 1000;
constexpr long long kLastUnixTime = 253'402'300'799;  // of the year 9999

const Schema offersSchema("offers", {R"(CREATE TABLE offer_configs (
        account TEXT PRIMARY KEY REFERENCES accounts, config TEXT NOT NULL
    ) STRICT, WITHOUT ROWID)"});

// What a generic grant gives, by the player's configuration and the offer's type.
struct GenericOffers {
    static const GenericOffers& Get() { return Assets::Load<GenericOffers>("cloud/offers_catalog"); }
    void OnLoaded() const {
        for (const auto& [config, offers] : offersByConfigId)
            for (const auto& [type, id] : offers)
                if (!Catalog::Offers().Find(id)) throw JsonError(Format("{0}: expected an item of this catalog", id));
    }

    OrderedMap<std::string, OrderedMap<std::string, std::string>> offersByConfigId;
    JSON_FIELDS(offersByConfigId)
};

std::vector<ItemInstance> OffersAmong(std::vector<ItemInstance> items) {
    std::erase_if(items, [](const ItemInstance& item) { return item.catalogVersion != Catalog::Offers().version; });
    return items;
}

// Every running offer counts as new, each time: the game forgets them whenever it loads the inventory.
Json ManageOfferQueue(Player& player, const Json&) {
    const std::vector<ItemInstance> expired = OffersAmong(player.ExpiredItems());
    for (const ItemInstance& offer : expired) player.Remove(offer);
    return Json::Object{{"ExpiredOffers", Json::From(expired)},
                        {"NewOffers", Json::From(OffersAmong(player.Inventory()))}};
}

// A running one is left as it is, so a request that is sent again gives nothing more.
ItemInstance GrantOnce(Player& player, const CatalogItem& item, const Json::Object& metadata = {}) {
    const Json* given = metadata.Find("expiration");
    const Json expiration = given ? *given : Json(0);
    if (!expiration.IsInteger() || expiration.As<long long>() < 0 || expiration.As<long long>() > kLastUnixTime)
        RefuseValue("expiration", "a Unix time, or 0");
    if (Json(metadata).Dump().size() > kLongestMetadata) RefuseValue("instanceMetadata", "a few short values");

    for (const ItemInstance& held : player.Inventory())
        if (held.itemId == item.id) return held;
    ItemInstance offer = player.Grant(item).front();
    if (expiration != Json(0)) offer.expiration = UtcTime(std::chrono::seconds(expiration.As<long long>()));
    for (const auto& [name, value] : metadata) offer.customData.Set(name, value.ToText());
    player.Update(offer);
    return offer;
}

Json SetOffersConfigId(Player& player, const Json& parameter) {
    Run("INSERT OR REPLACE INTO offer_configs VALUES (?, ?)", {player.Id(), Text(parameter, "offersConfigId")});
    return Json::Object();
}

Json GrantGenericOffer(Player& player, const Json& parameter) {
    const auto row = FirstRow("SELECT config FROM offer_configs WHERE account = ?", {player.Id()});
    const std::string config = row ? TextIn(*row, 0) : kDefaultConfig;
    const std::string type = Text(parameter["instanceMetadata"], "offerType");
    const auto* offers = GenericOffers::Get().offersByConfigId.Find(config);
    const std::string* id = offers ? offers->Find(type) : nullptr;
    if (!id) throw Refusal(ItemNotFound, Format("{0} has no offer of the type {1}", config, type));
    GrantOnce(player, Catalog::Offers().Item(*id), Members(parameter, "instanceMetadata"));
    return ManageOfferQueue(player, {});
}

Json GrantSpecificOffer(Player& player, const Json& parameter) {
    GrantOnce(player, Catalog::Offers().Item(Text(parameter, "offerId")), Members(parameter, "instanceMetadata"));
    return ManageOfferQueue(player, {});
}

Json GrantDebugOffer(Player& player, const Json& parameter) {
    player.RequireDeveloper();
    Json granted = GrantOnce(player, Catalog::Offers().Item(Text(parameter, "offerId"))).ToJson();
    granted.Set("Result", true);
    return Json::Object{{"ItemGrantResults", Json::List{granted}}};
}

Json ConsumeOffer(Player& player, const Json& parameter) {
    const std::vector<ItemInstance> offers = OffersAmong(player.Inventory());
    const auto offer = std::ranges::find(offers, Text(parameter, "ItemInstanceId"), &ItemInstance::instanceId);
    if (offer == offers.end()) return Json::Object{{"error", "The player has no such offer"}};
    player.Remove(*offer);
    return Json::Object{{"Inventory", Json::From(player.Inventory())}, {"VirtualCurrency", player.AllBalances()}};
}

const Script offerScripts[] = {
    {"setOffersConfigId", SetOffersConfigId},   {"grantGenericOffer", GrantGenericOffer},
    {"grantSpecificOffer", GrantSpecificOffer}, {"onGrantDebugOffer", GrantDebugOffer},
    {"onManageOfferQueue", ManageOfferQueue},   {"onConsumeOffer", ConsumeOffer},
};

}  // namespace
}  // namespace services::cloud
