/*
 * Gives the round's screens their shared helpers: it builds score rows from seats, reaches the
 * running game and the human's hand, and posts requests to change view groups. Those requests
 * carry the screen's own View and CurrentViewGroup, and the change itself is left to whoever
 * handles the event. The help arrow has an order to keep: AddHelpArrow stores the object that
 * ShowHelpArrow then uses.
 */
#include "round/screens/round_screen_view.h"

#include "analytics/analytics_data.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "table/cards/hand.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/view2d/user_hand_2d.h"
#include "tutorial/tutorial_manager.h"
#include "ui/house/pieces.h"

// Works without a game or table too: the name or pictures then keep their defaults, while score,
// place and the human flag are still set.
PlayerScoreInfo RoundScreenView::RowOf(int seat, int score, int place) {
    PlayerScoreInfo row{{}, score, place, seat == HeartsGame::HumanPlayerIndex};
    row.index = seat;
    if (const auto games = GameInstanceManager::Instance(); games && games->LastRequestedGame())
        row.namePlayer = games->LastRequestedGame()->HeartsDataModel().Players().at(seat).DisplayName();
    // With three avatars loaded, seat 3 fails the test (3 < 3) and goes without pictures, so
    // avatars is not read past its end.
    if (const auto table = GameHeartsManager::Instance(); table && seat < std::ssize(table->avatars)) {
        row.avatar = table->avatars[seat];
        row.backFrame = table->backFrame.at(seat);
    }
    return row;
}

void RoundScreenView::Uninitialize() {
    UIView::Uninitialize();
    // The exchange empties the list before the first callback runs, so a second Uninitialize does
    // not stop the same observers again.
    for (const Callback& stop : std::exchange(_stopObserving, {})) stop();
}

HeartsGame& RoundScreenView::Game() { return *Ref(GameInstanceManager::RunningGame()); }

Hand& RoundScreenView::HumanHand() { return Game().Pawn(HeartsGame::HumanPlayerIndex).HandContainer(); }

UserHand2D& RoundScreenView::HumanHand2D() { return *GameHeartsManager::Instance()->userHand2D; }

bool RoundScreenView::IsResumedAfterPass() { return SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame(); }

bool RoundScreenView::IsResumedWithQueen(int seat) {
    // The saved queen flag counts only while the round is being resumed from a save.
    return IsResumedAfterPass() && SaveManager::Current().GetPlayerContainerById(seat).takedQueenSpades;
}

void RoundScreenView::PushGroup(eUIViewGroup group) {
    Post(UIEvents::OnUIViewGroupPushRequest, {View, CurrentViewGroup, group});
}

void RoundScreenView::AdvanceToGroup(eUIViewGroup group) {
    Post(UIEvents::OnUIViewGroupAdvanceRequest, {View, CurrentViewGroup, group});
}

void RoundScreenView::RemoveGroup(eUIViewGroup group, std::vector<RoutineFactory> afterwards) {
    Post(UIEvents::OnUIViewGroupRemoveRequest, {View, CurrentViewGroup, group, std::move(afterwards)});
}

void RoundScreenView::SendFtueStep(const char* source) {
    NotificationManager::PostNotification(
        this, StatisticEventsHolder::FtueStepNotification,
        FtueAnalyticData{Game().CurrentRound(), source, FtueStatisticEventNameHolder::Game});
}

void RoundScreenView::PlayOnEvent(std::string clipEvent, eAudioTypes audio) {
    // The clip is captured by value, as the callback runs after this call has returned.
    Expose(std::move(clipEvent), [audio] { AudioManager::Play(audio); });
}

void RoundScreenView::AddHelpArrow(SceneObject& button) {
    SceneObject& beside = house::AddBox(button, "HelpArrow", {{}, {88, 6}, anchor::Right});
    rtHelpArrow = house::AddPicture(beside, "help_arrow", {{98, 112}}).Object();
    rtHelpArrow->SetAngle(-90);
    rtHelpArrow->SetActive(false);
}

void RoundScreenView::ShowHelpArrow(bool shown) {
    rtHelpArrow->SetActive(shown);
    if (shown) moveArrowForTutor.SetupArrow(*rtHelpArrow, {-15, 0}, {1, 0, 0}, 60);
}
