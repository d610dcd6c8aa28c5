#pragma once

#include "foundation/audio/audio_types.h"
#include "table/hearts_game_events.h"
#include "tutorial/move_arrow_for_tutor.h"
#include "ui/statemachine/ui_events.h"
#include "ui/views/ui_view.h"

class Hand;
class HeartsGame;
class UserHand2D;

// What the screens of a round share: they hear the game's checks, ask for groups of screens, and tell the game when to
// go on. Whatever they observe ends with them.
class RoundScreenView : public UIView {
protected:
    static HeartsGame& Game();
    static Hand& HumanHand();
    static UserHand2D& HumanHand2D();
    static bool IsTutorialGame();

    template <class Args, class Self>
    void Observe(INotificationEvent<Args>& event, void (Self::*handler)(Sender, const Args&)) {
        Hearts::NotificationManager::AddObserverToEvent(event, static_cast<Self*>(this), handler);
    }
    template <class Args>
    void Post(INotificationEvent<Args>& event, const std::type_identity_t<Args>& args = {}) {
        Hearts::NotificationManager::PostEventNotification(event, this, args);
    }
    void PushGroup(eUIViewGroup group);
    void AdvanceToGroup(eUIViewGroup group);
    void RemoveGroup(eUIViewGroup group, std::vector<RoutineFactory> afterwards = {});

    void SendFtueStep(const char* source);
    void PlayOnEvent(std::string clipEvent, eAudioTypes audio);

    // For templates: a canvas over the whole screen, which keeps that place in the drawing order.
    void MakeScreenAtDepth(int depth);
    // For templates: a hidden arrow, to the right of the button and pointing at it.
    void AddHelpArrow(SceneObject& button);
    void ShowHelpArrow(bool shown);

private:
    Ref<SceneObject> rtHelpArrow;
    MoveArrowForTutor moveArrowForTutor;
};
