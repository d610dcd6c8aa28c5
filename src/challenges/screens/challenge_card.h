#pragma once

#include "engine/core.h"

class ChallengeController;

// Shows the active challenge in the dialog, through a new view whenever its state changes. One that is available is
// started by being looked at.
class ChallengeCard : public Component {
public:
    void OnCreated() override;
    void LoadChallenge();

private:
    void RegisterChallengeNotifications();

    Ref<ChallengeController> _challengeController;
};
