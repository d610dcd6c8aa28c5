#pragma once

#include "challenges/screens/challenge_controller.h"

namespace engine {
class Button;
}

// A challenge that waits to be collected: for a medal, or in the top league for a gem.
class CompletedChallenge : public ChallengeController {
public:
    static void BuildOnCard(SceneObject& root);
    static void BuildInWidget(SceneObject& root);

    void OnFirstFrame() override;
    // The challenge is handed in when its medal has landed. Until then, it can't be collected again.
    void StartCollectChallenge();

private:
    void LoadChallenge() override;
    void PointAtCollectButton();
    void Celebrate();
    void OpenCollectMedalAnimation();
    void OpenMedalAnimationInGame();
    void OfferGem();
    // For when the celebration is over. The view may have gone by then.
    Callback CollectAnimationCompleted();

    Ref<Button> btn;
    Ref<ActiveChallenge> _beingCollected;
};
