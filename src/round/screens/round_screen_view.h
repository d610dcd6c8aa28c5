#pragma once

#include "foundation/audio/audio_types.h"
#include "round/screens/player_score_info.h"
#include "table/hearts_game_events.h"
#include "tutorial/move_arrow_for_tutor.h"
#include "ui/statemachine/ui_events.h"
#include "ui/views/ui_view.h"

class Hand;
class HeartsGame;
class UserHand2D;

// What the screens of a round share: they hear the game's checks, ask for groups of screens, and tell the game when to
// go on.
class RoundScreenView : public UIView {
public:
    // A row with the name and pictures of that seat; they are empty where there is no game or no table.
    static PlayerScoreInfo RowOf(int seat, int score = 0, int place = 0);

    void Uninitialize() override;  // ends whatever it observes

protected:
    static constexpr int kSeats = 4;

    static HeartsGame& Game();
    static Hand& HumanHand();
    static UserHand2D& HumanHand2D();
    static bool IsResumedAfterPass();
    static bool IsResumedWithQueen(int seat);

    template <class Args, class Self>
    void Observe(INotificationEvent<Args>& event, void (Self::*handler)(Sender, const Args&)) {
        Self* const self = static_cast<Self*>(this);
        Hearts::NotificationManager::AddObserverToEvent(event, self, handler);
        _stopObserving.emplace_back(
            [&event, self, handler] { Hearts::NotificationManager::RemoveObserverFromEvent(event, self, handler); });
    }
    template <class Args>
    void Post(INotificationEvent<Args>& event, const std::type_identity_t<Args>& args = {}) {
        Hearts::NotificationManager::PostGuarded(event, this, args);
    }
    void PushGroup(eUIViewGroup group);
    void AdvanceToGroup(eUIViewGroup group);
    void RemoveGroup(eUIViewGroup group, std::vector<RoutineFactory> afterwards = {});

    void SendFtueStep(const char* source);
    void PlayOnEvent(std::string clipEvent, eAudioTypes audio);

    // For templates: a hidden arrow, to the right of the button and pointing at it.
    void AddHelpArrow(SceneObject& button);
    void ShowHelpArrow(bool shown);

private:
    std::vector<Callback> _stopObserving;
    Ref<SceneObject> rtHelpArrow;
    MoveArrowForTutor moveArrowForTutor;
};
