// The lobby and the table are empty until the whole application has started, so their pages start it.

#include "challenges/screens/challenges_dialog.h"
#include "engine/ui/button.h"
#include "foundation/core/constants.h"
#include "foundation/core/launch_scene.h"
#include "lobby/lobby_view.h"
#include "returning_player.h"
#include "ui/house/sample.h"

namespace {

void StartAsReturningPlayer() {
    bench::BecomeReturningPlayer();
    ChallengesDialog::displayCount = 1;  // or it would open over the lobby
    StartApplication();
}

void PlayFromLobby() {
    if (const auto lobby = SceneObject::Find<LobbyView>()) return lobby->playBtn->Click();
    Timers::After(nullptr, 0.5f, PlayFromLobby);
}

const house::Sample lobbyPage(
    Constants::nameLobbyScene, [](SceneObject&) { StartAsReturningPlayer(); }, 6);
const house::Sample tablePage(
    Constants::nameGameHeartsScene,
    [](SceneObject&) {
        StartAsReturningPlayer();
        PlayFromLobby();
    },
    14);

}  // namespace
