#include "round/powerups/powerup_store_manager.h"

#include "analytics/variable_manager.h"
#include "backend/catalog_records.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/logging/log_utils.h"
#include "foundation/util/event_names.h"
#include "round/powerups/choose_powerup_pack_view.h"
#include "store/purchase_manager.h"
#include "store/purchase_success_dialog.h"

namespace {

QuickStoreType PowerUpToStoreType(PowerupType type) {
    return type == PowerupType::PointBlocker ? QuickStoreType::PointBlocker : QuickStoreType::ReDeal;
}

}  // namespace

PowerupStoreManager& PowerupStoreManager::Current() {
    return *AppController::SharedController()->providerManager->PowerupStoreManager;
}

void PowerupStoreManager::Initialize() {
    if (PlayFabManager::IsLoggedIn()) {
        Load();
    } else {
        PlayFabManager::onLogin->Add(this, &PowerupStoreManager::Load);
    }
    const auto retry = [this](const Notification&) { RetryFailedLoad(); };
    NotificationManager::AddObserver(GamePlayEventsHolder::GameStarted, this, retry);
    NotificationManager::AddObserver(PlayFabManager::SyncCompletedNotification, this, retry);
    LogUtils::Log("Initialize PowerStoreMAnager", "red");
}

std::string PowerupStoreManager::GetStoreId(StoreType storeType, PowerupType powerupType) {
    if (powerupType == PowerupType::None) throw std::out_of_range("powerupType");
    const bool quick = storeType == StoreType::Quick;
    return Format("{0}.{1}.{2}", quick ? "QuickStore" : "LowBalance", powerupType,
                  VariableManager::GetVariable(quick ? "powerupQuickStoreId" : "powerupLowBalanceStoreId", "Default"));
}

void PowerupStoreManager::Load() {
    std::vector<std::string> ids;
    for (const StoreType storeType : {StoreType::LowBalance, StoreType::Quick})
        for (const PowerupType type : {PowerupType::PointBlocker, PowerupType::ReDeal})
            ids.push_back(GetStoreId(storeType, type));
    const auto onStores = [this, ids](const std::vector<const PlayfabStore*>& stores) {
        // The packs are read from the catalog, which may have failed to come with the login.
        PlayFabManager::GetDefaultCatalog(Bind(this, [this, ids, stores](const std::vector<CatalogItem>* catalog) {
            if (catalog) OnStoresLoaded(ids, stores);
            _hasFailed = !_isReady;
        }));
    };
    PlayFabManager::GetStores(ids, Bind(this, onStores));
}

void PowerupStoreManager::RetryFailedLoad() {
    if (PlayFabManager::IsLoggedIn() && std::exchange(_hasFailed, false)) Load();
}

void PowerupStoreManager::OnStoresLoaded(const std::vector<std::string>& wanted,
                                         const std::vector<const PlayfabStore*>& stores) {
    if (stores.size() != wanted.size()) {
        std::vector<std::string> received;
        for (const PlayfabStore* store : stores) received.push_back(store->storeId());
        return Log::Error(
            Format("Not found some store(s)\nWant: {0}\nReceived: {1}", Join(wanted, ", "), Join(received, ", ")));
    }
    _storesConfigs.clear();
    for (const PlayfabStore* store : stores) {
        StoreType storeType;
        if (!ParseEnumInAnonymousJson(store->storeDefinition.MarketingData["Metadata"].Dump(), "Type", storeType))
            return;
        for (const StoreItem& item : store->items())
            if (const auto pack = ReadPack(*store, item)) _storesConfigs[{storeType, pack->Type}].push_back(*pack);
    }
    _isReady = true;
}

// A pack is a bundle that lists its power-up once for each copy. Anything else is logged and left out.
std::optional<PowerupPackConfig> PowerupStoreManager::ReadPack(const PlayfabStore& store, const StoreItem& item) {
    const CatalogItem* bundle = PlayFabDataStore::GetItemFromDefaultCatalog(item.ItemId);
    const bool hasContent = bundle && bundle->Bundle && !bundle->Bundle->BundledItems.empty();
    const CatalogItem* powerup =
        hasContent ? PlayFabDataStore::GetItemFromDefaultCatalog(bundle->Bundle->BundledItems.front()) : nullptr;

    PowerupPackConfig pack{.Id = item.ItemId, .StoreId = store.storeId()};
    if (powerup && !(ParseEnumInAnonymousJson(powerup->CustomData, "rewardType", pack.Type) &&
                     ParseEnumInAnonymousJson(item.CustomData.Dump(), "Icon", pack.IconSize)))
        return std::nullopt;
    if (pack.Type == PowerupType::None || item.VirtualCurrencyPrices.empty()) {
        Log::Error(Format("{0} in {1} is no pack of power-ups with a price", item.ItemId, store.storeId()));
        return std::nullopt;
    }
    pack.PowerupName = PowerupTypeExtension::ToNameString(pack.Type);
    pack.PowerupsCount = static_cast<unsigned>(bundle->Bundle->BundledItems.size());
    pack.Price = item.VirtualCurrencyPrices.begin()->second;
    return pack;
}

void PowerupStoreManager::ShowStore(PowerupType type, StoreType storeType, Ref<Camera> camera) {
    if (type == PowerupType::None) return Log::Error("Attempt to open store for None powerup type");
    if (!_isReady) {
        Log::Error("Store not ready!");
        return RetryFailedLoad();
    }
    if (_powerupManager->GetBalance(type) != 0) return Log::Error(Format("Balance of [{0}] not 0!", type));

    _view = PresentableCanvas::LoadTemplate<ChoosePowerupPackView>(ChoosePowerupPackView::kTemplate);
    _view->BuyClicked.Add(this, &PowerupStoreManager::Buy);
    _view->Closed.Add(this, [this] { _view = nullptr; });
    _view->Show(_storesConfigs[{storeType, type}], std::move(camera));
}

void PowerupStoreManager::Buy(const PowerupPackConfig& pack) {
    if (!_view) return;
    const Ref<Camera> camera = _view->UsingCamera();
    const Callback close = Bind(_view.Get(), &ChoosePowerupPackView::CloseDialog);
    const auto onAnswer = [pack, camera, close](bool bought) {
        if (!bought) return close();
        PowerupManager::ReloadBalances();
        PurchaseSuccessDialog::Show(
            {}, PowerUpToStoreType(pack.Type), static_cast<int>(pack.PowerupsCount), [close](bool) { close(); },
            camera);
    };
    PurchaseManager::PurchaseItemInStoreByGems(pack.StoreId, pack.Id, 1, onAnswer, camera);
}
