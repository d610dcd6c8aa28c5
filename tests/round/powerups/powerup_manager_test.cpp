/*
 * Drives the power-up manager against a fake unlock manager, and the store's parser with raw JSON.
 * Events reach the manager in two ways: through the controller that the fake holds once the
 * fixture is built, and through posted notifications for inventories and for the start and end of
 * a game. What comes out is read from the manager's getters, from the fake's list of requested
 * unlocks and from the back end's flags.
 */
#include "round/powerups/powerup_manager.h"

#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/window_manager.h"
#include "round/powerups/powerup_store_manager.h"
#include "support/engine_test.h"

namespace {

using enum PowerupType;
using testing::ElementsAre;

// A request to unlock goes into pending and stays there until a test moves it to confirmed by
// hand. Either state counts as unlocked, which lets a test tell "asked for" from "acknowledged".
struct Unlocks : IUnlockManager {
    void Register(Ref<IUnlockController> added) override { controller = added; }
    void Unregister(Ref<IUnlockController>) override { controller = nullptr; }
    bool IsUnlocked(UnlockType type) const override { return confirmed.contains(type) || IsPendingUnlock(type); }
    bool IsPendingUnlock(UnlockType type) const override { return std::ranges::count(pending, type) > 0; }
    void UnlockItemByUnlockType(UnlockType type) override { pending.push_back(type); }

    Ref<IUnlockController> controller;
    std::vector<UnlockType> pending;
    std::set<UnlockType> confirmed;
};

// Tests switch executable to choose the refusal they want, and executed has to stay at 0 if a use
// was really refused.
struct CountedReDeal : IPowerUp {
    ::PowerupType PowerupType() const override { return ReDeal; }
    bool IsExecutable() const override { return executable; }
    void Execute() override { ++executed; }

    bool executable = true;
    int executed = 0;
};

class PowerupManagerTest : public EngineTest {
protected:
    PowerupManagerTest() { manager.Initialize(); }

    // Needs a registered controller, so it works only after the fixture's constructor has run.
    void Earn(UnlockType type) { unlocks.controller->ItemIsReadyForUnlock({type}); }
    static void Inventory(std::vector<ItemInstance> items) {
        NotificationManager::PostNotification(nullptr, "pfm:inventoryUpdated", std::move(items));
    }

    WindowManager windows;
    Unlocks unlocks;
    // Declared after the two objects it is built from, so it is also destroyed before them.
    PowerupManager manager{windows, unlocks};
};

TEST_F(PowerupManagerTest, BalancesAreThoseOfTheLastInstanceInTheLastInventory) {
    // The second ReDeal entry replaces the first, giving 5 and not 3 + 5 = 8. The PointBlocker
    // entry has the wrong class and the last one has no power-up's id, so neither adds a balance.
    Inventory({{"powerup.Redeal", "PowerUp", 3},
               {"powerup.Redeal", "PowerUp", 5},
               {"powerup.PointBlocker", "Bundle", 7},
               {"golden.hand", "PowerUp", 9}});
    // A post without a list must leave the balances as they are, or the 5 below would be lost.
    NotificationManager::PostNotification("pfm:inventoryUpdated");
    EXPECT_EQ(manager.GetBalance(ReDeal), 5);
    EXPECT_EQ(manager.GetBalance(PointBlocker), 0);

    // Each inventory is taken as complete: ReDeal is absent here and so falls back to 0.
    Inventory({{"powerup.PointBlocker", "PowerUp", 2}});
    EXPECT_EQ(manager.GetBalance(ReDeal), 0);
    EXPECT_EQ(manager.GetBalance(PointBlocker), 2);
}

TEST_F(PowerupManagerTest, EarnedOnesWaitOnceEachAndAreCollectedInOrder) {
    // Nothing has been earned yet, so this request must not unlock anything.
    manager.UnlockPowerUp(ReDeal);
    // DailyGoal belongs to no power-up and the second ReDeal is already waiting, so four events
    // leave two entries.
    for (const UnlockType type :
         {UnlockType::ReDeal, UnlockType::DailyGoal, UnlockType::PointBlocker, UnlockType::ReDeal})
        Earn(type);
    EXPECT_THAT(manager.PowerUpsToUnlock(), ElementsAre(ReDeal, PointBlocker));
    EXPECT_FALSE(manager.IsUnlocked(ReDeal));

    manager.UnlockAllPowerUpsToUnlock();
    // Earning it again after the unlock was requested must not queue it a second time.
    Earn(UnlockType::ReDeal);
    EXPECT_THAT(unlocks.pending, ElementsAre(UnlockType::ReDeal, UnlockType::PointBlocker));
    EXPECT_THAT(manager.PowerUpsToUnlock(), ElementsAre());
}

TEST_F(PowerupManagerTest, AGameCollectsWhatWaitsAndTheMarkStaysUntilTheBackEndConfirms) {
    Earn(UnlockType::ReDeal);
    // The start of a game requests the unlock. The end of the game finds it still pending, so the
    // offline mark has to survive.
    NotificationManager::PostNotification("GameStarted");
    NotificationManager::PostNotification("GameEndedNotification");
    EXPECT_TRUE(manager.IsUnlocked(ReDeal));
    EXPECT_TRUE(manager.IsMarkedAsUnlockedOffline(ReDeal));
    EXPECT_FALSE(manager.IsMarkedAsUnlockedOffline(PointBlocker));

    // Plays the back end's answer: the type moves from pending to confirmed, and the next end of a
    // game drops the mark.
    unlocks.pending.clear();
    unlocks.confirmed = {UnlockType::ReDeal};
    NotificationManager::PostNotification("GameEndedNotification");
    EXPECT_FALSE(manager.IsMarkedAsUnlockedOffline(ReDeal));
}

TEST_F(PowerupManagerTest, OnboardingCountsFromThisDeviceOrTheAccount) {
    PlayFabManager::SetFlag("PU_Onboard_ReDeal", true);
    EXPECT_TRUE(manager.IsOnboardingShown(ReDeal));
    EXPECT_FALSE(manager.IsOnboardingShown(PointBlocker));

    manager.OnboardingWasShown(PointBlocker);
    EXPECT_TRUE(PlayFabManager::GetFlag("PU_Onboard_PointBlocker"));
    // With the account's flag withdrawn, only the record on the device can still answer yes.
    PlayFabManager::SetFlag("PU_Onboard_PointBlocker", false);
    EXPECT_TRUE(manager.IsOnboardingShown(PointBlocker));
}

TEST_F(PowerupManagerTest, AUseThatIsRefusedOrWouldBeWastedHasNoEffect) {
    const auto reDeal = manager.GetPowerUp<CountedReDeal>();
    std::vector<std::string> errors;
    // No inventory was posted, so the executable pass fails on the missing item. The other pass
    // reports that it can't be used now, which shows that this reason wins when both apply.
    for (const bool executable : {true, false}) {
        reDeal->executable = executable;
        manager.UsePowerUp(reDeal, [&](const PowerUpUsageInfo& use) {
            EXPECT_FALSE(use.IsActivated());
            errors.push_back(use.Error.value());
        });
        // An empty callback must be accepted on both refusal paths.
        manager.UsePowerUp(reDeal, {});
    }
    EXPECT_THAT(errors, ElementsAre("Could not load requested item", "It can't be used now"));
    EXPECT_EQ(reDeal->executed, 0);
}

TEST_F(PowerupManagerTest, TheStoreReadsATypeByItsExactNameOrNumber) {
    const std::pair<const char*, PowerupType> cases[] = {
        {R"({"type": "ReDeal"})", ReDeal}, {R"({"type": 1})", PointBlocker}, {R"({"type": "redeal"})", None},
        {R"({"type": null})", None},       {R"({"kind": "ReDeal"})", None},  {"ReDeal", None}};
    for (const auto& [json, expected] : cases) {
        // Starts at a value other than None, so a failed parse passes only if it overwrites the
        // result.
        PowerupType type = PointBlocker;
        EXPECT_EQ(PowerupStoreManager::ParseEnumInAnonymousJson(json, "type", type), expected != None) << json;
        EXPECT_EQ(type, expected) << json;
    }
    // One logged error for each of the four inputs that yield None.
    EXPECT_EQ(TakeErrors().size(), 4u);
}

}  // namespace
