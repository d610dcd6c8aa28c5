/*
 * Checks that the second half of a double tap doesn't act on what the first half has uncovered.
 * Each trap reaches a scene, notes an object there, covers it, and looks for a point where the
 * covering button lies over that object. Two taps then land on this one point, with a short gap,
 * and the trap's own test tells whether the object below has stayed untouched.
 */
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "foundation/core/constants.h"
#include "foundation/core/provider_manager.h"
#include "round/powerups/re_deal.h"
#include "stage/table_stage.h"
#include "ui/dialogs/stock_dialogs.h"

namespace {

class DoubleTap : public TableStage {
protected:
    // The saved game has to be in Preferences before the start, as the trap for it expects the
    // lobby to come up with CONTINUE.
    void EnterLobby(bool hasSavedGame) {
        PrepareAccount();
        if (hasSavedGame) {
            HeartsGameState record;
            record.saveData.gameModeName = "FULL GAME";
            record.saveData.gameModeCount = "quick_and_full_hearts";
            record.saveData.leagueId = "difficultyLevel01";
            Preferences::SetString(SaveManager::keyHeartsGameStateSaveData, Json::From(record).Dump());
        }
        StartLoggedIn();
        Wait(1);
    }
    void RunOutOfNewHands() {
        PrepareAccount({.level = 4, .items = {{"unlock.Redeal", 1}}, .flags = {"PU_Onboard_ReDeal"}});
        SitDown();
        Await("the pass", [this] { return IsTimeToPass(); });
        // The balance is read once, before the loop, so the number of calls is fixed even if the
        // balance changes meanwhile. The empty stock is then awaited only after a reload of the
        // inventory.
        for (int uses = NewHands(); uses > 0; --uses) PlayFabManager::ConsumeItem("powerup.Redeal", {});
        Wait(0.3);
        PlayFabManager::ReloadInventory();
        Await("an empty stock", [] { return NewHands() == 0; });
        Tap(SceneObject::FindNamed("ReDealCard"));
    }
    static int NewHands() { return ProviderManager::GetManager<IPowerupManager>()->GetBalance(PowerupType::ReDeal); }
    static Ref<SceneObject> ButtonOf(const Ref<SceneObject>& part) {
        const Ref<Button> button = part->GetAbove<Button>();
        return button ? &button->Object() : nullptr;
    }
    // Tries the centres of a 20 by 20 grid over the lower object: step 0 gives the shares (0.025,
    // 0.025), step 21 gives (0.075, 0.075). The graphic hit must belong to the upper button, or
    // the first tap would miss it.
    static Vec2 PointOver(const SceneObject& below, const Ref<SceneObject>& above) {
        for (int step = 0; step < 400; ++step) {
            const Vec2 point = below.ToScreen(below.LocalRect().At(Vec2(step % 20 + 0.5f, step / 20 + 0.5f) / 20));
            const Ref<Graphic> hit = GraphicAt(point);
            if (hit && ButtonOf(hit->Object()) == above) return point;
        }
        throw std::runtime_error(above->Path() + " doesn't lie over " + below.Path());
    }
};

TEST_F(DoubleTap, NeverReachesWhatItsFirstHalfHasUncovered) {
    const auto button = [this](const char* text) { return ButtonOf(ObjectWith(text)); };
    const Callback showError = [] { ErrorCanvas::ShowOfflineConnection(); };
    // The objects come from callbacks because they can be looked up only once the scene or the
    // cover is there.
    const struct {
        const char* name;
        Callback arrive;
        std::function<Ref<SceneObject>()> below;
        Callback cover;
        std::function<Ref<SceneObject>()> above;
        std::function<bool()> isUntouched;
    } traps[] = {
        {"RESUME over a card",
         [&] {
             SitDown({.hands = {"2S 3S 4S", "2C 3C 4C", "2D 3D 4D", "9S 9C 9D"}});
         },
         [] { return CardOnScreen("3S"); }, [&] { GoBack(); }, [&] { return button("RESUME"); },
         [] { return HandOf(0).size() == 3; }},
        {"the store over a pack", [&] { RunOutOfNewHands(); }, [&] { return button("20"); }, [&] { Tap("40"); },
         [] { return SceneObject::FindNamed("Outside"); }, [] { return NewHands() == 0; }},
        {"OK over the way to the leagues", [&] { EnterLobby(false); }, [&] { return button("FULL GAME"); }, showError,
         [&] { return button("OK"); }, [&] { return !Shows("BACK"); }},
        {"OK over a saved game", [&] { EnterLobby(true); }, [&] { return button("CONTINUE"); }, showError,
         [&] { return button("OK"); }, [] { return Scenes::CurrentName() == Constants::nameLobbyScene; }},
    };
    for (const auto& trap : traps) {
        Preferences::DeleteAll();
        Restart();
        trap.arrive();
        Wait(1);
        // Looked up while nothing covers it, and kept for both gaps.
        const Ref<SceneObject> below = trap.below();
        // The first tap is meant to remove the cover, so it's put up anew for the second gap.
        // After a failure the scene may have changed, hence the break.
        for (const double gap : {0.1, 0.35}) {
            trap.cover();
            Wait(1);
            const Vec2 point = PointOver(*below, trap.above());
            // Tap would wait before touching the same place again, so the pair goes through TapAt.
            TapAt(point);
            Wait(gap);
            TapAt(point);
            Wait(1.5);
            if (trap.isUntouched()) continue;
            ADD_FAILURE() << trap.name << ", after " << gap;
            break;
        }
    }
}

}  // namespace
