#include "backend/account_records.h"
#include "backend/catalog_records.h"
#include "backend/manager/requests.h"
#include "foundation/core/notification_manager.h"

using namespace play_fab;

namespace {

Json::Object AmountRequest(const std::string& currency, int amount) {
    return {{"VirtualCurrency", currency}, {"Amount", amount}};
}

}  // namespace

int PlayFabManager::CurrencyBalance(std::string_view currencyType) {
    return ValueOf(Store::currencies(), currencyType);
}

CurrencyMap PlayFabManager::CaptureCurrency() { return Store::currencies(); }

void PlayFabManager::UpdateCurrencies(const std::optional<CurrencyMap>& virtualCurrencies) {
    if (!virtualCurrencies) return;
    for (const auto& [code, balance] : *virtualCurrencies) Change(Store::currencies())[code] = balance;
    NotificationManager::PostNotification(CurrencyUpdatedNotification);
}

void PlayFabManager::UpdateCurrency(const std::string& id, int value) { UpdateCurrencies(CurrencyMap{{id, value}}); }

void PlayFabManager::ModifierCurrency(const CurrencyMap& modifieredData) {
    CurrencyMap balances;
    for (const auto& [code, change] : modifieredData) balances[code] = std::max(0, Sum(CurrencyBalance(code), change));
    UpdateCurrencies(balances);
}

void PlayFabManager::SyncCurrency(Handler<bool> handler) {
    DebugLog("SyncCurrency");
    GetUserVirtualCurrencies([handler](const GetPlayerCombinedInfoResult* result, const PlayFabError* error) {
        if (error) Log::Error("ERROR: " + error->ErrorMessage);
        result ? UpdateCurrencies(result->InfoResultPayload.UserVirtualCurrency) : ReloadAfterNextPass();
        Inform(handler, !error);
    });
}

void PlayFabManager::GetUserVirtualCurrencies(Reply<GetPlayerCombinedInfoResult> handler) {
    GetUserCombinedInfo({.GetUserVirtualCurrency = true}, std::move(handler));
}

void PlayFabManager::AddUserVirtualCurrency(const std::string& currency, int amount,
                                            Reply<ModifyUserVirtualCurrencyResult> handler) {
    SendIfLoggedIn("AddUserVirtualCurrency", AmountRequest(currency, amount), std::move(handler));
}

void PlayFabManager::SubtractUserVirtualCurrency(const std::string& currency, int amount,
                                                 Reply<ModifyUserVirtualCurrencyResult> handler) {
    SendIfLoggedIn("SubtractUserVirtualCurrency", AmountRequest(currency, amount), std::move(handler));
}

void PlayFabManager::ReconcileCurrencyChanges(const CurrencyMap& currencies) {
    const auto onAnswer = [](const ModifyUserVirtualCurrencyResult* result, const PlayFabError*) {
        if (!result) return Log::Error("Unable to adjust player currency in NoAccountFound scenario");
        UpdateCurrency(result->VirtualCurrency, result->Balance);
    };
    for (const auto& [code, amount] : currencies)
        if (const int* balance = Store::currencies().Find(code); balance && *balance < amount)
            AddUserVirtualCurrency(code, amount - *balance, onAnswer);
}
