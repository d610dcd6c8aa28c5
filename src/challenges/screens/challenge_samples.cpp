// The challenge's pages in the gallery.

#include "backend/catalog_records.h"
#include "backend/play_fab_data_store.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/challenges_dialog.h"
#include "challenges/screens/in_game_challenge_controller.h"
#include "challenges/statistic_challenge.h"
#include "challenges/statistics/statistics_manager.h"
#include "ui/house/house.h"

namespace {

using enum ChallengeState;

// What the application's root would keep.
class SampleChallenges : public Component {
public:
    void OnCreated() override {
        _goals.Initialize(_statistics);
        PlayFabDataStore::SetDefaultCatalog(
            {{.ItemId = ChallengeManager::ChallengeCompleteItemId(), .VirtualCurrencyPrices = {{"GM", 15}}},
             {.ItemId = ChallengeManager::ChallengeRechargeItemId(), .VirtualCurrencyPrices = {{"GM", 2}}}});
    }

    void Activate(ChallengeState state) {
        _goals.ChallengeManager()->ActivateGeneratedChallenge(Definition(state));
        Advance(state);
    }

    // Beside the manager's.
    ActiveChallenge& Make(ChallengeState state) {
        // Held by pointer, so the references already handed out stay valid when the vector grows.
        _others.push_back(std::make_unique<StatisticChallenge>(Definition(state), _statistics));
        Advance(state);
        return *_others.back();
    }

private:
    static Challenge Definition(ChallengeState state) {
        Challenge challenge;
        // The state's name serves as both the id and the statistic's key, so Advance moves the
        // sample of that state and not its neighbours.
        challenge.id = EnumName(state);
        challenge.title = "Let another player take the queen of spades {n} times";
        // Started and Completed are both defined with 0, so only the amount that Advance adds
        // tells them apart.
        challenge.chargeTime = state == Charging ? 5026 : state == Available ? -1 : 0;
        challenge.parameters = {{"statisticKey", challenge.id}, {"icon", "goal_avoid_queen"}, {"n", "5"}};
        return challenge;
    }
    void Advance(ChallengeState state) {
        // The goal is 5: Completed reaches it, the others stop at 3 of 5.
        _statistics.IncrementStatisticByKey(EnumName(state), state == Completed ? 5 : 3);
    }

    // Declared before the manager and the challenges that are given it, so it is destroyed after
    // them.
    StatisticsManager _statistics;
    GoalsSystemManager _goals;
    std::vector<std::unique_ptr<ActiveChallenge>> _others;
};

SceneObject::Builder DialogIn(ChallengeState state) {
    return [state](SceneObject& page) {
        // The challenge is activated before the dialog opens, so that the card finds one when it
        // is built.
        page.Add<SampleChallenges>().Activate(state);
        ChallengesDialog::Show(ChallengesDialog::From::MainMenu, {});
    };
}

SceneObject::Builder RechargingWith(const char* clubBlock) {
    // The bare pointer is kept until the timer fires, so pass a literal or other text that lives
    // as long.
    return [clubBlock](SceneObject& page) {
        DialogIn(Charging)(page);
        // The dialog builds its card in its first frame, so the Charging view can't be found right
        // away.
        Timers::After(&page, 0.2f,
                      [clubBlock] { SceneObject::FindNamed("Charging")->FindChild(clubBlock)->SetActive(true); });
    };
}

void ShowWidgets(SceneObject& page) {
    auto& samples = page.Add<SampleChallenges>();
    float down = 0;
    for (const ChallengeState state : {Started, Completed, Charging, Available}) {
        auto& widget = InGameChallengeController::AddTo(page);
        // The exchange gives the old offset and stores the next: 0, 176, 352, 528. With widgets
        // 128 high, that leaves gaps of 48.
        widget.Object().SetAnchoredPosition(widget.Object().AnchoredPosition() -
                                            Vec2(0, std::exchange(down, down + 176)));
        // These challenges aren't the manager's active one, so the widget is given its challenge
        // and loaded by hand.
        widget.challenge = samples.Make(state);
        widget.LoadChallenge();
        // Widgets start transparent and wait for the table's HUD event, for which this call stands
        // in.
        widget.SetShown(true);
    }
}

const house::Sample started(ChallengesDialog::kTemplate, DialogIn(Started));
const house::Sample recharging("Challenges/Recharging", DialogIn(Charging));
const house::Sample clubOffer("Challenges/ClubOffer", RechargingWith("ClubOffer"));
const house::Sample clubMember("Challenges/ClubMember", RechargingWith("ClubMember"));
const house::Sample completed("Challenges/Completed", DialogIn(Completed));
const house::Sample widgets("Challenges/AtTheTable", ShowWidgets);

}  // namespace
