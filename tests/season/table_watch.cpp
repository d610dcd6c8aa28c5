/*
 * Reports cards played and rounds or games ended while a flag forbids them. AfterFrame sets the
 * flag from the game and its windows, so an event is judged by the state after the frame before.
 */
#include "season/table_watch.h"

#include "game/engine/hearts_game.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "ui/house/modal.h"

namespace season {
namespace {

bool IsWindowUp() {
    return std::ranges::any_of(SceneObject::FindAll<Modal>(),
                               [](const Ref<Modal>& modal) { return modal->content && modal->IsUp(); });
}

}  // namespace

void TableWatch::Start(std::function<void(const std::string&)> onFault) {
    _mustStand = false;
    const auto forbid = [&](auto& event, const char* what) {
        Hearts::NotificationManager::AddObserverToEvent(event, this, [this, onFault, what](auto&&...) {
            if (_mustStand) onFault(Format("behind a window {0}", what));
        });
    };
    forbid(HeartsGameEvents::OnCardPlayed, "a card is played");
    forbid(HeartsGameEvents::RoundEndEvent, "a round ends");
    forbid(HeartsGameEvents::GameEndEvent, "a game ends");
}

// Once set, the flag stays while the window is up, even if the game could run an action again;
// otherwise that very action would go unreported.
void TableWatch::AfterFrame() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    // From the moment when nothing is left of what was taken before the window came.
    _mustStand = game && IsWindowUp() && (_mustStand || !game->CanRunNextAction());
}

}  // namespace season
