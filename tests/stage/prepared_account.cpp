/*
 * Gives a test a ready account, in the cloud and on the device alike. It logs in with the device's
 * custom ID, fills the cloud's player from the Account, and then copies that player into the local
 * store, so the cloud must be filled first. Marks in Preferences and local values then quieten
 * what would interrupt a test. StartAtTable relies on this being done before the application
 * starts.
 */
#include "backend/authorization_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/storage_manager.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_info.h"
#include "services/cloud/cloud_session.h"
#include "services/cloud/player.h"
#include "services/cloud/tables.h"
#include "services/local_network.h"
#include "stage/stage.h"
#include "tutorial/tips_manager.h"
#include "tutorial/tutorial_manager.h"

namespace {

namespace cloud = services::cloud;
using Store = PlayFabDataStore;

void FillInCloud(cloud::Player& player, const Account& account) {
    // Credit takes a difference: with a balance of 50 and 20 gems wanted, it's given -30.
    player.Credit(cloud::kGems, account.gems - player.Balance(cloud::kGems));
    player.SetStatistic("experienceLevel", account.level);
    player.SetStatistic("experiencePoints", account.experience);
    for (const char* name : {"TotalGameStartedCount", "GameCompletionCounter"})
        player.SetStatistic(name, account.games);
    // These come after the fixed names, so that a test can give its own value for one of them.
    for (const auto& [name, value] : account.statistics) player.SetStatistic(name, value);
    // A count of 2 means two grants of the same catalogue item; a count of 0 grants nothing.
    for (const auto& [id, count] : account.items)
        for (int i = 0; i < count; ++i) player.Grant(cloud::Catalog::Main().Item(id));
    player.SetData("leagueType", EnumName(LeagueType{account.league}));
    player.SetData("leagueMedals", ToText(account.medals));
    player.SetData("flags", Json::From(account.flags).Dump());
    player.SetData("sessionCount", "1");
    if (account.developer) cloud::Run("INSERT INTO tags VALUES (?, 'Debug')", {player.Id()});
}

// Marks the table and hands it back by reference, so that a write and its mark stay in one
// expression.
template <class Table>
Table& Changed(Table& table) {
    Store::MarkDirty(table);
    return table;
}

// As the last run would have left it.
void FillMirror(const cloud::Player& player, const Account& account) {
    Store::ClaimFor(player.Id());
    player.AllStatistics().ReadInto(Changed(Store::statistics()));
    player.AllBalances().ReadInto(Changed(Store::currencies()));
    Changed(Store::sessionInfo()) = {
        .count = 1, .experienceLevel = account.level, .experiencePoints = account.experience};
    // The cloud holds the flags as one JSON text, the mirror as a map from name to true; both must
    // be filled from the same account.
    for (const std::string& flag : account.flags) Changed(Store::userFlags())[flag] = true;
    Store::SetUserData(player.AllData().As<UserDataMap>());
    Store::SetLeagueInfo(LeagueInfo(LeagueType{account.league}, account.medals));
    Store::SetPlayerTags(player.Tags());
    PlayFabManager::UpdateInventory(Json::From(player.Inventory()).As<PlayFabManager::Items>());
    // Comes last, so that the tables filled above are part of what is saved.
    PlayFabManager::SaveStoreForce();
}

// Nothing comes up by itself: the player won't rate the game, and the next ad and free store are years away.
void SettleOnDevice() {
    StorageManager::SetLocalValue("rm:userUnhappy", true);
    StorageManager::SetLocalValue("fsc:lastSessionDisplayed", 1'000'000);
    Preferences::SetString("adManager:exitTime", IsoText(Clock::UtcNow()));
    Preferences::SetFloat("adManager:timeBeforeLastInter", 1e9f);
}

void PutFirstGamesBehind() {
    for (const char* mark : {TutorialManager::IS_TUTORIAL_GAME, TutorialManager::NEED_INCREMENT_TUTOR,
                             TutorialManager::IS_SKILL_CHECK_ROUND, "KeyFtueForFunelTracker"})
        Preferences::SetInt(mark, 1);
    // Goes through the whole enum, so a tip added to it later is covered without a change here.
    for (const auto tip : EnumValues<TipsManager::Counter>()) Preferences::SetInt(EnumName(tip), 0);
}

}  // namespace

void Stage::PrepareAccount(const Account& account) {
    using namespace services;
    AuthorizationManager::Instance().CheckOnGenerateCustomID();
    // A test may have set the cloud's host to fail before it prepares the account. The login is
    // sent under a working condition, and the test's own condition is put back afterwards.
    const Condition condition = LocalNetwork::ConditionOf(CloudSession::kHost);
    LocalNetwork::SetCondition(CloudSession::kHost, Condition::Working);
    const CloudSession session;
    session.Send("LoginWithCustomID", Json::Object{{"TitleId", CloudSession::TitleId(false)},
                                                   {"CustomId", AuthorizationManager::CustomID()},
                                                   {"CreateAccount", true}});
    LocalNetwork::SetCondition(CloudSession::kHost, condition);
    Frames();
    if (!session.IsLoggedIn()) throw std::runtime_error("the cloud has made no account");

    // The mirror is filled inside the same transaction, from the player that has just been
    // changed.
    cloud::InTransaction([&] {
        cloud::Player player(session.PlayerId());
        FillInCloud(player, account);
        FillMirror(player, account);
    });
    SettleOnDevice();
    PutFirstGamesBehind();
}
