#pragma once

#include "challenges/screens/challenge_controller.h"

namespace engine {
class Button;
}

// A started challenge: what to do, how far it has come, and the price of having it done.
class InProgressChallenge : public ChallengeController {
public:
    static void BuildOnCard(SceneObject& root);
    // For one that begins while the player looks on.
    static void BuildNewOnCard(SceneObject& root);
    static void BuildInWidget(SceneObject& root);

    void OnFirstFrame() override;
    void OnFrame() override;
    void CheckInternetForSkipCoins();
    void SkipCoins(bool isInternetAvailable);

private:
    void LoadChallenge() override;
    bool IsStarted() const;
    void CheckForDisableSkipButton();
    void PointAtCloseButton();

    Ref<Image> _goalImage;
    Ref<Button> skipCoinsButton;
    Ref<Label> skipCoinsText;
};
