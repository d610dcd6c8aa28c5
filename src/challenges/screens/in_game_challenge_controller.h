#pragma once

#include "challenges/active_challenge.h"
#include "engine/motion/tween.h"
#include "foundation/core/sender.h"

class ChallengeController;
struct HUDEventArgs;
namespace engine {
class CanvasGroup;
}

// The challenge in the table's top right corner. It comes and goes with the scores.
class InGameChallengeController : public Component {
public:
    static InGameChallengeController& AddTo(SceneObject& screen);

    void OnCreated() override;
    void OnFrame() override;
    void LoadChallenge();
    void SetShown(bool shown);

    Ref<ActiveChallenge> challenge;

private:
    static void Build(SceneObject& root);
    void OnHUDCheck(Sender, const HUDEventArgs& args);
    void ShowChallengeObject(Ref<ChallengeController> view);

    Ref<SceneObject> fadePanelRect;
    Ref<ChallengeController> inProgressChallenge, completedChallenge, rechargingChallenge, availableChallenge;
    Ref<CanvasGroup> _group;
    std::optional<ChallengeState> _shownState;
    Tween _fading;
};
