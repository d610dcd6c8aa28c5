#pragma once

#include "foundation/logging/log_utils.h"
#include "game/model/hearts_data_model.h"
#include "tutorial/arrow_help_on_pass_state.h"

// Scripts a new player's first two games. It answers as for a player who is past them.
class TutorialManager : public Trackable {
public:
    void Initialize() { LogUtils::Log("Initialize Tutorial Manager", "red"); }
    void SetEndTutorialGame() {}

    bool IsTutorialGame() const { return false; }
    bool IsNeedRailTutor() const { return false; }
    std::optional<PlayerHands> GetPlayerHands() const { return std::nullopt; }
    bool IsNeedCardForReceived(int /*idPlayer*/) const { return false; }
    std::vector<std::string> GetCardForReceivedById(int /*playerId*/) const { return {}; }
    void SelectedOnPassStateCheck() {}
    void HideSelectedOnPassStateCheck() {}

    // Whether the tutorial game is still to be counted among the games started.
    static bool NeedIncrementTutorial() { return false; }
    static void SetDontIncrementTutorial() {}

    bool IsSkillCheckRound() const { return false; }
    void SetEndSkillCheckRound() {}

    PlayerHands cardsForSkillCheckRound;
    ::ArrowHelpOnPassState ArrowHelpOnPassState;
};
