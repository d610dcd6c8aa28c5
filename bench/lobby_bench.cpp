#include <set>

#include "bench.h"
#include "challenges/screens/challenges_dialog.h"
#include "engine/draw/renderer.h"
#include "engine/ui/button.h"
#include "foundation/core/constants.h"
#include "foundation/core/launch_scene.h"
#include "lobby/cards/item_promo.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/lobby_view.h"
#include "lobby/medals/medal_animations.h"
#include "lobby/promotion/scroll_rect_snap_cs.h"
#include "rest.h"
#include "returning_player.h"
#include "store/screens/store_canvas.h"
#include "store/store_manager.h"
#include "table/splash_load_screen.h"

namespace {

using bench::Measurement;

// Once a frame from the start of the application, until it says yes.
bool HasArrived() {
    if (Clock::RealTime() > 60) throw std::runtime_error("the start doesn't lead to the lobby");
    ChallengesDialog::displayCount = 1;  // or it would open over the lobby
    return SceneObject::Find<LobbyView>() && !*SplashLoadScreen::inst;
}

// Also the club's and the tournament's, whatever the day and however few ads this player has seen.
bool HasArrivedToAllCards() {
    if (!HasArrived()) return false;
    for (const Ref<SceneObject>& card : SceneObject::Find<GamePromoParentView>()->Object().Children())
        card->SetActive(true);
    return true;
}

// The carousel must have paged through all three cards, or the figure is of something else.
class CardsSeen : public Trackable {
public:
    void Follow() {
        const Ref<ScrollRectSnapCs> carousel = SceneObject::Find<ScrollRectSnapCs>();
        carousel->OnScrollEndedEvent.Add(this, [this, carousel] { _names.insert(carousel->CurrentCard()->Name()); });
    }
    void Check() const {
        if (_names.size() != 3) throw std::runtime_error(Format("the carousel showed {0} of 3 cards", _names.size()));
    }

private:
    std::set<std::string> _names;
};

class Visit {
public:
    explicit Visit(const bench::ScratchHome& home) : _program(home.Options()) {
        Log::PrintFrom(LogKind::Error);
        Screen::Resize(kReferenceSize);
        bench::BecomeReturningPlayer();
        StartApplication();
        while (!HasArrivedToAllCards()) Frame();
        Watch(1);
    }

    std::optional<double> Frame() { return bench::DrawnFrameCost(_program, _renderer, bench::kFrame); }
    // What each drawn frame cost, in milliseconds.
    std::vector<double> Watch(double seconds) {
        std::vector<double> costs;
        for (const double end = Clock::RealTime() + seconds; Clock::RealTime() < end;)
            if (const std::optional<double> cost = Frame()) costs.push_back(*cost);
        return costs;
    }

private:
    Program _program;
    Renderer& _renderer = bench::OpenWithoutRasteriser();
};

// Each frame on the way counts with what it cost, or with the time until the next one is due if that is more.
const Measurement toTable("lobby_to_table", [] {
    const bench::ScratchHome home;
    std::vector<double> runs;
    for (int run = 0; run < 5; ++run) {
        Visit visit(home);
        const Vec2 play = SceneObject::Find<LobbyView>()->playBtn->Object().ToScreen({});
        Input::PointerDown(play);
        Input::PointerUp(play);
        double& waited = runs.emplace_back();
        while (Scenes::CurrentName() != Constants::nameGameHeartsScene) {
            waited += std::max(bench::kFrame * 1000, bench::Milliseconds([&] { visit.Frame(); }));
            if (waited > 30'000) throw std::runtime_error("PLAY doesn't lead to the table");
        }
    }
    bench::Report("lobby_to_table_ms", bench::Percentile(runs, 0.5), "ms");
});

// From the tap to the first drawn frame that has all its cards. The first visit fills the picture cache, and is left
// out.
const Measurement storeOpen("store_open", [] {
    const bench::ScratchHome home;
    std::vector<double> runs;
    for (int run = 0; run < 6; ++run) {
        Visit visit(home);
        if (!StoreManager::IsReady()) throw std::runtime_error("the store has no products");
        const Vec2 gems = SceneObject::Find<LobbyView>()->coinBtn->Object().ToScreen({});
        Input::PointerDown(gems);
        Input::PointerUp(gems);
        double waited = 0;
        for (Ref<StoreCanvas> store; !store || store->StoreItemButtons().empty();
             store = SceneObject::Find<StoreCanvas>()) {
            waited += std::max(bench::kFrame * 1000, bench::Milliseconds([&] { visit.Frame(); }));
            if (waited > 30'000) throw std::runtime_error("the gems don't lead to the store");
        }
        visit.Watch(1);
        if (run > 0) runs.push_back(waited);
    }
    bench::Report("store_open_ms", bench::Percentile(runs, 0.5), "ms");
});

// The worse of the carousel paging, and a medal that flies and opens a league.
const Measurement lobbyFrame("lobby_frame", [] {
    const bench::ScratchHome home;
    Visit visit(home);
    CardsSeen cards;
    cards.Follow();
    const double paging = bench::Percentile(visit.Watch(15), 0.99);
    cards.Check();

    AddMedalAnimationDialog::Show(
        [] { LeagueManager::AddMedals(1, LeagueManager::AddMedalSource::DifficultyPurchase); });
    bench::Report("lobby_frame_p99_ms", std::max(paging, bench::Percentile(visit.Watch(5), 0.99)), "ms");
});

void MeasureLobbyRest() {
    CardsSeen cards;
    const double percent = bench::RestCpuPercent([&cards] {
        if (!HasArrivedToAllCards()) return false;
        cards.Follow();
        return true;
    });
    cards.Check();
    bench::Report("lobby_rest_cpu_percent", percent, "%");
}

const Measurement rest("lobby_rest", MeasureLobbyRest, Measurement::OwnProcess);

}  // namespace
