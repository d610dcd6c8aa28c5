// What a player gets without buying it.

#include "engine/system/assets.h"
#include "services/cloud/player.h"
#include "services/cloud/request.h"
#include "services/cloud/tables.h"

namespace services::cloud {
namespace {

using enum CloudErrorCode;

constexpr int kLargestReward = 1'000'000, kMostItems = 1000;
constexpr std::size_t kMostUnlocks = 500;
constexpr const char* kGiftTable = "BonusRewardDropTableDefaultGems";

Json BalanceAnswer(int before, int after) {
    return Json::Object{{"VirtualCurrency", kGems}, {"BalanceChange", after - before}, {"Balance", after}};
}

int AmountOfGems(const Json& request) {
    if (Text(request, "VirtualCurrency") != kGems) throw Refusal(WrongVirtualCurrency, "There is no such currency");
    return Whole(request, "Amount", 0, kLargestReward);
}

Json AddCurrency(Player& player, const Json& request) {
    const int before = player.Balance(kGems);
    return BalanceAnswer(before, player.AddGems(AmountOfGems(request)));
}

Json SubtractCurrency(Player& player, const Json& request) {
    const int before = player.Balance(kGems);
    return BalanceAnswer(before, player.Spend({kGems, AmountOfGems(request)}));
}

// Adds gems that were earned in the game, once for each "rewardId".
Json CollectCoinReward(Player& player, const Json& parameter) {
    const int amount = Whole(parameter, "amount", 0, kLargestReward), before = player.Balance(kGems);
    const bool isNew = player.IsFirstTime("reward", OptionalText(parameter, "rewardId"));
    return BalanceAnswer(before, isNew ? player.AddGems(amount) : before);
}

Json LogCoinReward(Player& player, const Json& parameter) {
    Text(parameter, "source");
    return CollectCoinReward(player, parameter);
}

// The level's gems come as a coin reward.
Json LogLevelUp(Player& player, const Json& parameter) {
    Whole(parameter, "level", 1);
    Whole(parameter, "xp", 0);
    return BalanceAnswer(player.Balance(kGems), player.Balance(kGems));
}

// One, or an "amount" of them; once for each "rewardId".
Json GrantItem(Player& player, const Json& parameter) {
    const CatalogItem& item = Catalog::Main().Item(Text(parameter, "itemId"));
    if (item.prices.contains(kRealMoney)) player.RequireDeveloper();
    const int amount = parameter.Contains("amount") ? Whole(parameter, "amount", 1, kMostItems) : 1;
    std::vector<ItemInstance> granted;
    if (player.IsFirstTime("reward", OptionalText(parameter, "rewardId")))
        for (int unit = 0; unit < amount; ++unit) granted = player.Grant(item);
    return Json::Object{{"Items", Json::From(granted)}};
}

Json UnlockItems(Player& player, const Json& parameter) {
    const std::vector<std::string> ids = Texts(parameter, "unlockIds");
    if (ids.size() > kMostUnlocks) throw Refusal(LimitExceeded, "Too many items at once");
    for (const std::string& id : ids) {
        const CatalogItem& item = Catalog::Main().Item(id);
        if (item.itemClass != "Unlockable") throw Refusal(ItemNotFound, id + " can't be unlocked");
        player.Grant(item);
    }
    return Json::Object();
}

Json EvaluateDropTable(Player&, const Json& parameter) {
    return Json::Object{{"ResultItemId", DrawFromDropTable(Text(parameter, "tableID")).id}};
}

Json GiftOnce(Player& player, const std::string& kind, const std::string& occasion) {
    if (!player.IsFirstTime(kind, occasion)) throw Refusal(LimitExceeded, "This reward has been collected");
    return Json::Object{{"grantedItemId", player.Grant(DrawFromDropTable(kGiftTable)).front().itemId}};
}

long long DayNumber() { return std::chrono::floor<std::chrono::days>(Clock::UtcNow()).time_since_epoch().count(); }

Json CollectDailyGoalReward(Player& player, const Json&) { return GiftOnce(player, "dailyGoal", ToText(DayNumber())); }

Json CollectWeeklyGoalReward(Player& player, const Json&) {
    constexpr int kDaysFromMondayTo1970 = 3;
    return GiftOnce(player, "weeklyGoal", ToText((DayNumber() + kDaysFromMondayTo1970) / 7));
}

Json CollectFacebookLoginReward(Player& player, const Json& parameter) {
    Text(parameter, "rewardId");
    if (!FirstRow("SELECT 1 FROM links WHERE account = ? AND kind = 'facebook'", {player.Id()}))
        throw Refusal(AccountNotLinked, "The account is not linked to Facebook");
    return GiftOnce(player, "link", "facebook");
}

// The parameter is the variant's name itself.
Json GetFreeStoreVariant(Player&, const Json& variant) {
    if (!variant.IsText()) RefuseValue("the parameter", "a text");
    return Assets::Load<Json>("title_data/freeStoreData")[variant.ToText()];
}

const Request rewardRequests[] = {
    {"AddUserVirtualCurrency", AddCurrency},
    {"SubtractUserVirtualCurrency", SubtractCurrency},
};

const Script rewardScripts[] = {
    {"onLogCoinReward", LogCoinReward},
    {"onCollectCoinReward", CollectCoinReward},
    {"onLogLevelUp", LogLevelUp},
    {"grantItem", GrantItem},
    {"onUnlockItems", UnlockItems},
    {"evaluateDropTable", EvaluateDropTable},
    {"collectDailyGoalReward", CollectDailyGoalReward},
    {"onCollectWeeklyGoalReward", CollectWeeklyGoalReward},
    {"onCollectFacebookLoginReward", CollectFacebookLoginReward},
    {"getFreeStoreVariantData", GetFreeStoreVariant},
};

}  // namespace
}  // namespace services::cloud
