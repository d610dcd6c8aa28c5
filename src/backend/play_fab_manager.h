#pragma once

#include "backend/play_fab_records.h"

// account_records.h
struct GetAccountInfoResult;
struct GetPlayerCombinedInfoRequestParams;
struct GetPlayerCombinedInfoResult;
struct GetPlayerStatisticsResult;
struct GetPlayerTagsResult;
struct GetUserDataResult;
struct JoinedABTests;
struct LoginResult;
struct StatisticValue;
struct UpdateUserTitleDisplayNameResult;
// asset_bundle.h
struct AssetBundle;
struct AssetBundleInfo;
struct GetContentDownloadUrlResult;
class WaitForAssetBundle;
// catalog_records.h
struct CatalogItem;
struct ConsumeItemResult;
struct GetCatalogItemsResult;
struct GetStoreItemsResult;
struct GetUserInventoryResult;
struct ModifyUserVirtualCurrencyResult;
class PlayfabStore;
struct PurchaseItemResult;
struct StartPurchaseResult;
struct StoreItem;
// offer_records.h
struct OfferContainer;
struct OfferCustomData;
struct OfferRequestData;
// script_records.h
struct CollectDailyGoalRewardResult;
struct DropTableResult;

struct ClientConfig;
struct FreeStoreData;
struct LeagueInfo;
struct TitleData;
template <class R, class E>
class WaitForResult;

namespace services {
class CloudSession;
}

// The game's side of the cloud back end. Every read is answered at once from the mirror, PlayFabDataStore; every change
// goes there first and reaches the account once, whenever the cloud can be reached.
//
// Any handler may be empty. It is called once: in a later frame, or inside the call if nothing needs to be sent, as
// when nobody is logged in. What it gets by pointer or reference lasts for that call, unless said otherwise. An answer
// that makes no sense, or that comes after the game has changed to another account, is an error.
class PlayFabManager : public Component {
public:
    enum class State { Initializing, LoggingIn, LoggedIn, Syncing, Idle };

    using Ids = std::vector<std::string>;
    using Items = std::vector<ItemInstance>;
    using Text = std::optional<std::string>;
    template <class... Args>
    using Handler = std::function<void(Args...)>;
    template <class Result>
    using Reply = Handler<const Result*, const PlayFabError*>;  // exactly one of the two
    using ErrorHandler = Handler<const PlayFabError&>;
    using SigninHandler = Handler<const PlayFabSigninResult&>;
    using ScriptHandler = Handler<const ExecuteCloudScriptResult&>;
    using ScriptReply = Reply<ExecuteCloudScriptResult>;
    using ItemsHandler = Handler<const Items&, const Text& /*error*/>;

    static constexpr std::string_view LoginNotification = "playfabLogin";
    static constexpr std::string_view StateChangedNotification = "pfm:stateChanged";
    // From a login with each currency's code, otherwise without data.
    static constexpr std::string_view CurrencyUpdatedNotification = "pfm:currencyUpdated";
    static constexpr std::string_view LeagueUpdatedNotification = "pfm:leagueUpdated";
    static constexpr std::string_view OfferConsumedNotification = "pfm:itemdInstanceConsumed";  // with the ItemInstance
    // With the whole inventory, as Items. The unlocked items are rebuilt only afterwards.
    static constexpr std::string_view InventoryUpdatedNotification = "pfm:inventoryUpdated";
    static constexpr std::string_view SyncCompletedNotification = "pfm:syncCompleted";
    static constexpr std::string_view TitleDataUpdatedNotification = "PlayFabManager.TitleDataUpdated";
    static constexpr std::string_view OnClientLoginNotification = "pfm:onClientLogin";  // with the OnClientLoginResult
    static constexpr const char* MainStoreId = "MainStore";
    static constexpr float SyncTime = 120;  // seconds of game time

    static PlayFabManager& sharedManager();  // the launch scene's; made on first use where there was none

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnPauseChanged(bool paused) override;

    static void SaveStoreForce();  // as happens by itself at the end of every frame
    static ::TitleData& TitleData();

    // --- Login

    // Its handlers are called once, when a login has loaded the player's data; "playfabLogin" follows, if there were
    // any.
    static inline Global<Event<>> onLogin;

    static bool IsLoggedIn();  // true before the player's data has been loaded
    static bool IsSafeToMakeRequest() { return IsLoggedIn(); }
    static std::string PlayFabId();  // empty before a login
    static bool IsNewAccount();
    static void LinkedToAlreadyCreatedAccount();
    static bool HasLoggedInWithFacebook();
    static void SetHasLoggedInWithFacebook(bool value);
    static void ClearFacebookLogin() { SetHasLoggedInWithFacebook(false); }
    static bool HasLoginIdentifier();
    static bool CanAutoLogin() { return HasLoggedInWithFacebook() || HasLoginIdentifier(); }

    // With the device's custom id, unless logged in already.
    static std::shared_ptr<WaitForPlayFabCompletion> Signin();
    static Routine Login(SigninHandler handler);
    // If this reaches another account than the mirror's, the mirror starts again from nothing.
    static void LoginWithCustomID(const std::string& titleId, bool createAccount, const std::string& identifier,
                                  SigninHandler handler);
    static void ReloginLoginWithCustomID(const std::string& customID, bool createAccount, SigninHandler handler);
    static GetPlayerCombinedInfoRequestParams StandardInfoRequestParams();

    // For requests that have no call here.
    static const services::CloudSession& Session();

    // --- Linked accounts

    static void GetAccountInfo(Handler<const GetAccountInfoResult&> resultCallback, ErrorHandler errorCallback);
    static void LinkFacebookID(const std::string& accessToken, bool forceLink,
                               Handler<const EmptyResult&> resultCallback, ErrorHandler errorCallback);
    static void LinkApple(const std::string& accessToken, bool forceLink, Handler<const EmptyResult&> resultCallback,
                          ErrorHandler errorCallback);
    static void UnlinkFacebookAccount(Handler<const EmptyResult&> resultCallback, ErrorHandler errorCallback);
    // These two visit an account on a session of its own, while the game goes on with the one it has. The visit lasts
    // until EndVisit or the next login with a custom id.
    static void LoginWithFacebookID(const std::string& accessToken,
                                    const GetPlayerCombinedInfoRequestParams& infoRequestParameters,
                                    Handler<const LoginResult&> resultCallback, ErrorHandler errorCallback);
    static void LoginWithApple(const std::string& appleIdentityToken,
                               const GetPlayerCombinedInfoRequestParams& infoRequestParameters,
                               Handler<const LoginResult&> resultCallback, ErrorHandler errorCallback);
    static void EndVisit();
    // Takes the id from whoever has it, for the visited account, or without a visit for the game's.
    static void LinkCustomID(const std::string& customID, Handler<const EmptyResult&> resultCallback,
                             ErrorHandler errorCallback);

    // --- Loading and synchronising

    // Loads everything again, as after a login. The handler is called whether or not that went well.
    static void StartLoadUserData(Callback handler);
    static void UpdateUserData(Callback handler) { StartLoadUserData(std::move(handler)); }
    static Routine LoadUserData(Callback handler);
    static void GetPlayerEvents(Callback handler);
    // Asks for a pass now. The handler is called at the end of the one under way, or else of the next, however it went.
    static void Sync(Callback handler = {});
    static void SetSyncPaused(bool paused);  // no pass begins meanwhile
    static int clientVersion();

    // --- Settings, flags and user data

    static Json GetValue(std::string_view settingName);  // null if absent
    static bool HasValue(std::string_view settingName);
    static int GetIntValue(std::string_view settingName);
    static bool GetBoolValue(std::string_view settingName);
    static Text GetStringValue(std::string_view settingName);
    template <class T>
    static T GetObjectValue(std::string_view settingName) {
        const Text text = GetStringValue(settingName);
        return text ? Json::Parse(*text).As<T>() : T{};
    }
    static void SetIntValue(std::string_view settingName, int value);
    static void SetBoolValue(std::string_view settingName, bool value);
    static void SetObjectValue(std::string_view settingName, const Json& value);

    static bool GetFlag(std::string_view flagName);
    static void SetFlag(std::string_view flagName, bool value);

    static Text GetUserDataByKey(std::string_view key);
    static void UpdateCachedUserDataEntry(const std::string& key, const std::string& value);
    static void SetUserData(const StringMap& data, Handler<bool> handler = {});
    static void UpdateUserData(const StringMap& data, Reply<EmptyResult> handler);  // leaves the mirror alone
    static void GetUserData(Handler<const GetUserDataResult&> handler);             // not called after an error
    static OrderedMap<std::string, ::JoinedABTests> JoinedABTests();
    static ClientConfig clientConfig();
    static void SetClientConfig(const ClientConfig& value);
    static void UpdateUserName(const std::string& newName, Handler<const UpdateUserTitleDisplayNameResult&> handler,
                               ErrorHandler errorHandler);

    static void GetPlayerTags(Reply<GetPlayerTagsResult> handler);
    static bool HasPlayerTag(std::string_view tagName);  // a name without a point matches the end of a tag

    // --- Progress: what is confirmed, together with what is pending

    static int GetStatistic(std::string_view key);
    static void IncrementStatistic(std::string_view key, int value);
    // The cloud adds what it is sent, except to the few statistics that it knows to be set.
    static void SetStatisticValue(std::string_view key, int value);
    static int GetHighScoreStatistic(std::string_view key);
    static void SetHighScoreStatistic(std::string_view key, int value);  // replaces a higher one that is pending

    static int sessionCount();
    static void RecordSession(UtcTime date);
    static UtcTime FirstSessionDateTime();

    static int ExperienceLevel();
    static int ExperiencePoints();
    static void UpdateExperience(int level, int points);
    static void UpdatePlayerExperience();
    static void LogLevelUp(int level, int xp);

    static void CompleteChallenge(const std::string& challengeId);
    static bool HasCompletedChallenge(std::string_view challengeId);
    static Ids CompletedChallenges();  // an id may be there twice

    static ::LeagueInfo& LeagueInfo();
    static void LeagueAddMedals(int count);
    static void LeagueLevelUp(const std::string& id);
    static void LeagueReset(const std::string& current, const std::string& next);

    static Ids UnlockedItems();
    // The handler hears whether the back end has confirmed it. Either way it is unlocked from now on.
    static void UnlockItem(const std::string& id, Handler<bool> handler = {});
    static void UnlockItems(const Ids& ids, Handler<bool> handler = {});
    static void ProcessUnlockQueue();

    // --- Player events. Without a login they wait, in memory, and their handler is dropped.

    static void LogEvent(const std::string& eventName, Json::Object args = {});
    static void LogEvent(const std::string& name, Json::Object parameters, Reply<EmptyResult> handler);
    static const std::vector<WriteClientPlayerEventRequest>& PendingEvents();

    // --- Currencies

    static int CoinBalance() { return CurrencyBalance("GM"); }
    static int CurrencyBalance(std::string_view currencyType);
    static CurrencyMap CaptureCurrency();
    // These four change the mirror only.
    static void UpdateCurrencies(const std::optional<CurrencyMap>& virtualCurrencies);
    static void UpdateCurrency(const std::string& id, int value);
    static void ModifierCurrency(const CurrencyMap& modifieredData);
    static void SingleModifierCurrency(const std::string& key, int value) { ModifierCurrency({{key, value}}); }

    static void SyncCurrency(Handler<bool> handler = {});  // whether the balances are fresh
    static void GetUserVirtualCurrencies(Reply<GetPlayerCombinedInfoResult> handler);
    static void AddUserVirtualCurrency(const std::string& currency, int amount,
                                       Reply<ModifyUserVirtualCurrencyResult> handler);
    static void SubtractUserVirtualCurrency(const std::string& currency, int amount,
                                            Reply<ModifyUserVirtualCurrencyResult> handler);
    static void ReconcileCurrencyChanges(const CurrencyMap& currencies);  // tops the balances up to these

    // Earned gems. They are kept until the cloud has them, and the balance changes only then.
    static void LogCoinReward(const std::string& source, int amount);
    static void CollectCoinReward(int amount);

    // --- Inventory

    static int GetItemBalance(std::string_view itemID);
    static int GoldenHandBalance();
    static bool IsPurchased(std::string_view id);
    static Ids& PurchasedItems();
    static void UpdateInventory(const Items& inventory);  // the mirror only

    static void ReloadInventory(ItemsHandler handler = {});  // and the balances
    static void GetUserInventory(Reply<GetUserInventoryResult> handler);
    static void GetItemFromUserInventory(const std::string& itemId, Handler<const ItemInstance*> handler);
    static void ConsumeItem(std::string_view itemID, Handler<const Text& /*error*/> handler);  // one use
    static void ConsumeGoldenHand(Handler<const Text& /*error*/> handler);
    static void ConsumeInventoryItem(int count, const std::string& itemInstanceId, Reply<ConsumeItemResult> handler);

    // --- Catalogs and stores. The default catalog, its items and the stores are fetched once, and last.

    static void GetDefaultCatalog(Handler<const std::vector<CatalogItem>*> handler);  // null after an error
    static void GetDefaultCatalogItem(const std::string& itemId, Handler<const CatalogItem*> handler);
    static void GetDefaultCatalogItem(const StoreItem& storeItem,
                                      Handler<const StoreItem&, const CatalogItem*> handler);
    static void GetRealMoneyCatalogItems(Handler<const std::vector<CatalogItem>&> handler);  // none after an error
    static void GetRealMoneyCatalogItemIds(Handler<const Ids&> handler);
    static void GetRealMoneyCatalogItem(const std::string& itemId, Handler<const CatalogItem*> handler);
    // These two fetch every time; no catalog means the default one. After an error the item is a blank one, not null.
    static void GetCatalogItems(const Text& catalog, Reply<GetCatalogItemsResult> handler);
    static void GetCatalogItem(const Text& catalogID, const std::string& itemID, Handler<const CatalogItem*> handler);

    using Stores = std::vector<const PlayfabStore*>;
    static void GetStoreItems(const std::string& storeId, Reply<GetStoreItemsResult> handler);
    static void GetStore(const std::string& storeIdentifier, Handler<const PlayfabStore*> handler);
    static void GetStores(const Ids& storeIdentifiers, Handler<const Stores&> handler);  // without those that failed
    static std::string GetFacebookPurchaseItemURL(const CatalogItem& item);
    static std::string GetFacebookPurchaseItemURL(const PlayfabStore& store, const StoreItem& item);

    // --- Purchases with gems. They refresh the balance; putting the items into the mirror is up to the caller.

    static void PurchaseItem(const std::string& storeId, const std::string& itemId, const std::string& currency,
                             int quantity, int price, ItemsHandler handler);
    static void PurchaseItem(const std::string& storeId, const std::string& itemId, const std::string& currency,
                             int price, Reply<PurchaseItemResult> handler);
    static void StartPurchase(int quantity, const std::string& itemId, Reply<StartPurchaseResult> handler);
    static void PayForPurchase(const StartPurchaseResult& startPurchaseResult, Reply<EmptyResult> handler);
    static void ConfirmPurchase(const std::string& orderId, Reply<PurchaseItemResult> handler);
    static int GetAdditionalCoinsRequired(const StoreItem& storeItem);
    static void DumpPurchases();

    // --- Offers

    using GrantHandler = Handler<const OfferRequestData&, const OfferContainer*, bool /*success*/>;
    static Items& Offers();
    // Until the next load.
    static const CatalogItem* CatalogItemForOffer(const ItemInstance& offer);
    static const CatalogItem* CatalogItemForOfferByID(std::string_view offerID);
    static std::optional<OfferCustomData> GetOfferCustomData(const ItemInstance* offer);
    static void ConsumeOffer(const ItemInstance& offer);
    static void DismissOffer(const ItemInstance& offer);
    static void RemoveOffer(const ItemInstance& offer);
    static void GrantGenericOfferCommand(const OfferRequestData& offerRequestData, GrantHandler offerContainerCallback);
    static void GrantSpecificOfferCommand(const OfferRequestData& offerRequestData,
                                          GrantHandler offerContainerCallback);
    // The handlers of these two aren't called after an error.
    static void SetOfferConfigIdCommand(const std::string& offersConfigId, Callback callback);
    static void ManageOfferQueue(Handler<const OfferContainer&> offerContainerCallback);
    // For developers.
    static void GrantOffer(const std::string& offerId, ItemsHandler handler);
    static std::shared_ptr<WaitForResult<Items, std::string>> GrantOffer(const std::string& offerId);

    // --- Cloud scripts. One that fails answers with an Error in its result, and so does any without a login.

    // A ScriptHandler hears of a request that didn't get through as the script error "CloudScriptHTTPRequestError".
    // What Bind returns fits both kinds of handler: name the kind, as in `ScriptReply(Bind(this, &Shop::OnAnswer))`.
    static void ExecuteCloudScript(const std::string& action, Json parameters, ScriptHandler handler);
    static void ExecuteCloudScript(const ExecuteCloudScriptRequest& request, ScriptHandler handler);
    static void ExecuteCloudScript(const ExecuteCloudScriptRequest& request, ScriptReply handler);
    // From keys and values in turn. An odd count is logged and gives an empty map; a repeated key throws.
    static Json::Object Parameters(const Json::List& args);
    static StringMap StringParameters(const std::vector<std::string>& args);
    static PlayFabError NotLoggedInError();

    static void GetUserCombinedInfo(const GetPlayerCombinedInfoRequestParams& request,
                                    Reply<GetPlayerCombinedInfoResult> handler);
    static void GetUserCombinedInfo(Reply<GetPlayerCombinedInfoResult> handler);
    static void GetUserStatistics(Reply<GetPlayerStatisticsResult> handler);
    static void UpdateUserStatistics(const std::vector<StatisticValue>& stats, Reply<EmptyResult> handler);

    // In these four a script that failed is an error like any other.
    using GoalRewardWait = std::shared_ptr<WaitForPlayFabResult<CollectDailyGoalRewardResult>>;
    static GoalRewardWait GetDailyGoalReward();
    static GoalRewardWait GetweeklyGoalReward();
    static void EvaluateRandomResultTable(const std::string& tableID, Reply<DropTableResult> callback);
    static void GrantItem(const std::string& itemId, Handler<const std::string&, const PlayFabError*> callback);

    static void GetActiveTournament(const std::string& commandName, const std::string& abTestVersion,
                                    const std::string& abExperienceVersion, const Text& abCrownsVersion,
                                    const Text& rewardsConfigId, ScriptReply callBack);
    static void GetTournamentData(const std::string& commandName, const std::string& abTestVersion,
                                  ScriptReply callBack);
    static void JoinTournament(const std::string& commandName, const std::string& abTestVersion,
                               const std::string& tournamentId, const Text& rewardsConfigId, std::int64_t score,
                               Json info, ScriptReply callBack);
    static void UpdateTournamentSeason(const std::string& commandName, const std::string& crownsSeason, int crownPoints,
                                       ScriptReply callBack);
    static void ModifyTournamentScore(const std::string& commandName, std::int64_t score, ScriptReply callBack);
    static void GetTournamentParticipants(const std::string& commandName, ScriptReply callBack);
    static void UpdatePlayerInfo(const std::string& commandName, Json info, ScriptReply callBack);
    static void GetTournamentReward(const std::string& commandName, const Text& abCrownsVersion, ScriptReply callBack);
    static void TestTournamentRequest(const std::string& commandName, Json tournamentSettings, ScriptReply callBack);

    static void PiggyBankCheck(const std::string& commandName, const std::string& piggyBankVersion,
                               ScriptReply callBack);
    static void PiggyBankCollectCoins(const std::string& commandName, int addingPiggyBankCurrency,
                                      ScriptReply callBack);
    static void PiggyBankBreakOpen(const std::string& commandName, ScriptReply callBack);
    static void GetFacebookLoginReward(const std::string& rewardID, ScriptReply callBack);
    static void GetFreeStoreDataVariant(const std::string& variantName,
                                        Handler<const FreeStoreData*, const ScriptExecutionError*> callback);
    static void GetABTestVariableValues(const std::string& commandName, ScriptReply callBack);
    static void Reset(Callback completionHandler);

    // --- Push messages and the install

    static void OnGCMReady(bool status);
    static void OnGCMRegistration(const std::string& token);
    static void RegisterForIOSNotifications(const std::string& hexToken, Reply<EmptyResult> handler);
    static void RegisterForAndroidNotifications(Reply<EmptyResult> handler);
    static void SendTestNotification();
    static void AttributeInstall();

    // --- Downloadable art. One load at a time; a bundle is downloaded once, and lasts.

    static void GetAssetBundle(const std::optional<AssetBundleInfo>& info, Handler<const AssetBundle*> handler);
    static std::shared_ptr<WaitForAssetBundle> GetAssetBundle(const std::optional<AssetBundleInfo>& info);
    static void GetContentDownloadUrl(const std::string& key, Reply<GetContentDownloadUrlResult> handler);
};
