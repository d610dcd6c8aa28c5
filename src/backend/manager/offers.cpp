#include "backend/manager/requests.h"
#include "backend/offer_records.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/routine_host.h"
#include "foundation/logging/log_channels.h"

using namespace play_fab;

namespace {

using Items = PlayFabManager::Items;

void UseUp(const char* what, const ItemInstance& offer, int uses) {
    const auto onAnswer = [what, offer](const ConsumeItemResult* result, const PlayFabError* error) {
        if (error) return Log::Error(Format("{0} {1} failed: {2}", what, offer.ItemId, error->ErrorMessage));
        if (result->RemainingUses != 0) return;
        std::erase_if(Change(Store::offers()),
                      [&](const ItemInstance& other) { return other.ItemInstanceId == offer.ItemInstanceId; });
    };
    PlayFabManager::ConsumeInventoryItem(uses, offer.ItemInstanceId, onAnswer);
}

void RequestOffer(const char* script, const OfferRequestData& request, const Json::Object& more,
                  const PlayFabManager::GrantHandler& handler) {
    Json::Object parameters{{"instanceMetadata", Json::From(request.revampedInstanceCustomData, {.enumNames = true})}};
    for (const auto& [name, value] : more) parameters[name] = value;
    RunScript(NamedScript(script, parameters),
              Reading<OfferContainer>([request, handler](const OfferContainer* container, const PlayFabError*) {
                  Inform(handler, request, container, container != nullptr);
              }));
}

// The inventory's instances of what was granted.
void FetchGranted(const Store::Ids& instanceIds, const PlayFabManager::ItemsHandler& handler) {
    PlayFabManager::ReloadInventory([=](const Items& inventory, const PlayFabManager::Text& error) {
        Items granted;
        for (const std::string& id : instanceIds)
            if (const auto item = std::ranges::find(inventory, id, &ItemInstance::ItemInstanceId);
                item != inventory.end())
                granted.push_back(*item);
        Inform(handler, granted, error);
    });
}

}  // namespace

Items& PlayFabManager::Offers() { return Store::offers(); }

const CatalogItem* PlayFabManager::CatalogItemForOffer(const ItemInstance& offer) {
    return CatalogItemForOfferByID(offer.ItemId);
}

const CatalogItem* PlayFabManager::CatalogItemForOfferByID(std::string_view offerID) {
    return offerID.empty() ? nullptr : FindItem(Store::offersCatalog(), offerID);
}

std::optional<OfferCustomData> PlayFabManager::GetOfferCustomData(const ItemInstance* offer) {
    if (!offer) Log::Error("Can not find item for null offer");
    const CatalogItem* item = offer ? CatalogItemForOffer(*offer) : nullptr;
    if (!item || item->CustomData.empty()) return std::nullopt;
    return OfferCustomData::Parse(item->CustomData);
}

void PlayFabManager::ConsumeOffer(const ItemInstance& offer) {
    Log::Info("ConsumeOffer: " + offer.ItemInstanceId);
    const auto onAnswer = [offer](const ExecuteCloudScriptResult& answer) {
        if (answer.Error)
            return Log::Error(Format("ConsumeOffer failed: {0}, {1}", answer.Error->Message, answer.Logs.Dump()));
        const auto result = answer.FunctionResult.As<OnConsumeOfferResult>();
        if (result.error) return;
        if (result.Inventory) UpdateInventory(*result.Inventory);
        UpdateCurrencies(result.VirtualCurrency);
        NotificationManager::PostNotification(nullptr, OfferConsumedNotification, offer);
    };
    ExecuteCloudScript("onConsumeOffer", Json::Object{{"ItemInstanceId", offer.ItemInstanceId}}, onAnswer);
}

void PlayFabManager::DismissOffer(const ItemInstance& offer) { UseUp("DismissOffer", offer, 1); }

void PlayFabManager::RemoveOffer(const ItemInstance& offer) {
    UseUp("RemoveOffer", offer, offer.RemainingUses.value_or(1));
}

void PlayFabManager::SetOfferConfigIdCommand(const std::string& offersConfigId, Callback callback) {
    const auto onAnswer = [callback](const ExecuteCloudScriptResult& answer) {
        if (!answer.Error) return Inform(callback);
        ServiceLogCommand::Instance().AddLog("SetOfferConfigIdCommand Error ", answer.Error->Message);
    };
    ExecuteCloudScript("setOffersConfigId", Json::Object{{"offersConfigId", offersConfigId}}, onAnswer);
}

void PlayFabManager::GrantGenericOfferCommand(const OfferRequestData& offerRequestData,
                                              GrantHandler offerContainerCallback) {
    RequestOffer("grantGenericOffer", offerRequestData, {}, offerContainerCallback);
}

void PlayFabManager::GrantSpecificOfferCommand(const OfferRequestData& offerRequestData,
                                               GrantHandler offerContainerCallback) {
    RequestOffer("grantSpecificOffer", offerRequestData, {{"offerId", Json::From(offerRequestData.offerId)}},
                 offerContainerCallback);
}

void PlayFabManager::ManageOfferQueue(Handler<const OfferContainer&> offerContainerCallback) {
    ExecuteCloudScript("onManageOfferQueue", {}, [offerContainerCallback](const ExecuteCloudScriptResult& answer) {
        if (answer.Error) return Log::Info("onManageOfferQueue Error " + answer.Error->Message);
        if (answer.FunctionResult.IsNull()) return;
        Log::Info(answer.FunctionResult.Dump());
        Inform(offerContainerCallback, answer.FunctionResult.As<OfferContainer>());
    });
}

void PlayFabManager::GrantOffer(const std::string& offerId, ItemsHandler handler) {
    const auto fail = [handler](const std::string& why) {
        Log::Error(why);
        Inform(handler, Items(), why);
    };
    const auto onResult = [=](const OnGrantOfferResult* result, const PlayFabError* error) {
        if (error) return Inform(handler, Items(), error->ErrorMessage);
        if (result->error) return fail(*result->error);
        Ids instanceIds;
        for (const GrantedItemInstance& grant : result->ItemGrantResults)
            if (grant.Result) instanceIds.push_back(grant.ItemInstanceId);
        if (instanceIds.empty()) return Inform(handler, Items(), "No items granted");
        FetchGranted(instanceIds, handler);
    };
    ExecuteCloudScript("onGrantDebugOffer", Json::Object{{"offerId", offerId}},
                       [=](const ExecuteCloudScriptResult& answer) {
                           if (answer.Error) return fail(answer.Error->Error);
                           ReadAndInform<OnGrantOfferResult>(answer.FunctionResult, onResult);
                       });
}

std::shared_ptr<WaitForResult<Items, std::string>> PlayFabManager::GrantOffer(const std::string& offerId) {
    auto wait = std::make_shared<WaitForResult<Items, std::string>>();
    GrantOffer(offerId, [wait](const Items& items, const Text& error) {
        error ? wait->Complete(*error) : wait->Complete(items);
    });
    return wait;
}
