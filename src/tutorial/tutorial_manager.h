#pragma once

#include "game/model/hearts_data_model.h"
#include "tutorial/arrow_help_on_pass_state.h"

// Scripts a new player's first two games: the guided one, and the skill check, whose first pass shows what was learnt.
// Which of them is due is read anew at every question, from marks that are kept on the device and in the account.
class TutorialManager : public Trackable {
public:
    using CardCodes = std::vector<std::string>;

    static constexpr const char* IS_TUTORIAL_GAME = "isTutorialGame";
    static constexpr const char* NEED_INCREMENT_TUTOR = "needIncrementTutor";
    static constexpr const char* IS_SKILL_CHECK_ROUND = "skillCheckRound";

    TutorialManager();
    // Before any question. The opponents' hands are drawn here, once for the whole run.
    void Initialize();

    bool IsTutorialGame() const;
    void SetEndTutorialGame() const;
    bool IsSkillCheckRound() const;
    void SetEndSkillCheckRound() const;
    // Whether the first games have fixed deals, marked cards and the basic tips.
    bool IsNeedRailTutor() const;

    // Whether the tutorial game is still to be counted among the games started.
    static bool NeedIncrementTutorial();
    static void SetDontIncrementTutorial();

    // For the running game's round; none, or no cards, where that round has no script.
    std::optional<PlayerHands> GetPlayerHands() const;
    bool IsNeedCardForReceived(int idPlayer) const;
    CardCodes GetCardForReceivedById(int playerId) const;
    void SelectedOnPassStateCheck() const;
    void HideSelectedOnPassStateCheck() const;

    static CardCodes CardsForSelectedRound(int round);  // what the human is meant to pass
    const PlayerHands& GeCardsForSkillCheckRound() const { return cardsForSkillCheckRound; }

    PlayerHands cardsForSkillCheckRound;
    ::ArrowHelpOnPassState ArrowHelpOnPassState;

private:
    void CheckVariableTypeRailsTutorial();
    bool IsOnRails() const { return IsTutorialGame() && IsNeedRailTutor(); }

    std::string typeRailsTutorial;
    std::vector<PlayerHands> cardsForRounds;
};
