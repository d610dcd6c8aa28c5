#pragma once

#include <deque>
#include <unordered_map>

#include "engine/core.h"
#include "foundation/core/sender.h"
#include "game/engine/card_commands.h"
#include "game/engine/command_stack.h"
#include "game/model/hearts_data_model.h"
#include "game/model/player_info.h"
#include "table/cards/card_list.h"
#include "ui/statemachine/state_machine.h"

class Card2D;
class CardContainer;
class CardData;
class GlobalKnowledge;
class HeartsRules;
class LevelInfo;
class PlayerPawn;
class TransitionFactory;
class TrickHeartsState;

// They nest: Game > Round > Deal, Pass or Trick > Play.
NAMED_ENUM(eHeartsGameStates, Game, Round, Deal, Pass, Play, Trick, qty);

// One game of Hearts. Nothing changes it directly: its states, and the power-ups, add groups of commands, which run
// one at a time, two frames or more apart, whenever nothing on the table is moving or waiting for the player.
// A seat's number is its player id and its index in every list.
class HeartsGame : public Trackable {
public:
    static constexpr const char* SaveTag = "save";        // write the command log when the group has run
    static constexpr const char* undoTag = "undo_point";  // the group begins a turn of the human's
    static constexpr const char* gameSaveFilename = "hearts_save.txt";
    static constexpr int HumanPlayerIndex = 0;

    HeartsGame();
    HeartsGame(const HeartsGame&) = delete;
    ~HeartsGame() override;

    // The factory and the rule book must outlive the game.
    virtual void Initialize(HeartsDataModel model, ::LevelInfo& levelInfo, CardList cards,
                            ::TransitionFactory& transitionFactory, HeartsRules& rules);
    // May be called from a handler of the game's own events.
    virtual void Uninitialize();
    void Update(float deltaTime);

    // Commands.

    template <std::derived_from<GameCommand>... Commands>
    void AddCommandGroup(Commands... commands) {
        AddCommandGroup(std::vector<std::string>(), std::move(commands)...);
    }
    template <std::derived_from<GameCommand>... Commands>
    void AddCommandGroup(std::vector<std::string> tags, Commands... commands) {
        AddCommandGroup(std::make_shared<CommandGroup>(
            std::vector<std::shared_ptr<GameCommand>>{std::make_shared<Commands>(std::move(commands))...},
            std::move(tags)));
    }
    void AddCommandGroup(std::shared_ptr<CommandGroup> commandGroup);
    virtual void AddAction(Callback action, bool runImmediately, float delay);
    void AddAction(std::shared_ptr<CommandGroup> group, GameCommand& command, bool runImmediately, float delay);
    void ClearActions();
    bool CanRunNextAction() const;
    // What its latest call saw: where to look when the table stands still.
    struct Diagnostics {
        bool boolActionQueue = false;  // an action is waiting
        bool boolIsInTransition = false, boolIsPlayingAnimation = false, haveRunAnimation = false;
        bool showFTUE = false, showLoadingScreen = false, waitShowTips = false;
        bool showWindow = false;  // a dialog, menu, store or spinner is up, or was just now
    };
    const Diagnostics& LastDiagnostics() const { return diagnostics; }
    virtual void SaveCommands();
    // Back to the start of the human's previous turn. False, and nothing happens, if there is none or while commands
    // are waiting.
    bool UndoToLastUndoPoint();

    // No further command is begun while an animation is registered.
    void AddAnimation(std::string animationID);
    void RemoveAnimation(std::string_view animationID) { std::erase(animationList, animationID); }
    bool IsPlayingAnimation() const { return !animationList.empty(); }
    bool IsInTransition() const;

    // What the seats hand in. One that the rules refuse is logged and dropped.
    bool OnPassReceived(PassCardCommand command);
    bool OnPlayReceived(PlayCardCommand command);
    void SendPassCardCommand(PassCardCommand command);  // takes the place of an earlier pass of that seat
    void SendPlayCardCommand(PlayCardCommand command) { playCardCommands.push_back(std::move(command)); }
    std::vector<PassCardCommand>& PassCardCommands() { return passCardCommands; }
    std::vector<PlayCardCommand>& PlayCardCommands() { return playCardCommands; }

    // States. The "active" one is the one on top.

    ::StateMachine& StateMachine() { return stateMachine; }
    State& GetState(eHeartsGameStates state) const { return *heartsGameStates.at(static_cast<int>(state)); }
    ::TrickHeartsState& TrickHeartsState() const;
    bool IsGameActiveState() const { return IsOnTop(eHeartsGameStates::Game); }
    bool IsRoundActiveState() const { return IsOnTop(eHeartsGameStates::Round); }
    bool IsDealActiveState() const { return IsOnTop(eHeartsGameStates::Deal); }
    bool IsPassActiveState() const { return IsOnTop(eHeartsGameStates::Pass); }
    bool IsPlayActiveState() const { return IsOnTop(eHeartsGameStates::Play); }
    bool IsTrickActiveState() const { return IsOnTop(eHeartsGameStates::Trick); }

    // Which screens should be up; `redo` while history is being replayed.

    virtual bool ShouldShowPassUI(bool redo) const;
    virtual bool ShouldShowHUDUI(bool redo) const = 0;
    virtual bool ShouldShowPauseUI(bool redo) const;
    virtual bool ShouldShowPlayUI(bool redo) const;
    virtual bool ShouldShowRoundOverUI(bool redo) const = 0;
    virtual bool ShouldShowGameOverUI(bool redo) const = 0;
    virtual bool ShouldShowTutorialStartUI(bool redo) const;
    virtual bool ShouldShowRoundStartUI(bool redo) const;
    virtual bool ShouldShowGoldenHandUI(bool /*redo*/) const { return false; }

    // Each posts those answers as its check event.
    void PostHUDCheck(Sender sender, bool redo = false) const;
    void PostPassStateCheck(Sender sender, bool redo = false) const;
    void PostPlayStateCheck(Sender sender, bool redo = false) const;
    void PostRoundStartCheck(Sender sender, bool redo = false) const;
    void PostOverChecks(Sender sender, bool redo = false) const;  // round over, then game over
    void PostTutorialStartCheck(Sender sender, bool redo = false) const;

    // What the game is made of.

    const HeartsDataModel& Model() const { return model; }
    ::LevelInfo& LevelInfo() const { return *levelInfo; }
    HeartsRules& Rules() const { return *rules; }
    ::TransitionFactory& TransitionFactory() const { return *transitionFactory; }
    const ::CommandStack& CommandStack() const { return commandStack; }
    const CardList& Cards() const { return cards; }
    const std::unordered_map<std::string, Ref<Card>>& Deck() const { return deck; }  // every card, by id
    CardList CardsOf(const std::vector<std::string>& cardIDs) const;                 // an unknown id throws
    float GameStartTime() const { return gameStartTime; }                            // real time
    const std::string& LeagueId() const { return _leagueId; }
    void SetLeagueId(std::string leagueId) { _leagueId = std::move(leagueId); }

    // Where it stands.

    int CurrentRound() const { return currentRound; }              // the first is 1
    int CurrentTrick() const { return currentTrick; }              // tricks completed in this round
    int CurrentPlayerIndex() const { return currentPlayerIndex; }  // -1 before the first trick
    bool HasDealt() const { return hasDealt; }
    bool IsHeartsBroken() const { return isHeartsBroken; }
    bool HasMoonBeenShot() const { return hasMoonBeenShot; }
    void SetCurrentRound(int round) { currentRound = round; }
    void SetCurrentTrick(int trick) { currentTrick = trick; }
    void SetCurrentPlayerIndex(int seat) { currentPlayerIndex = seat; }
    void SetHasDealt(bool dealt) { hasDealt = dealt; }
    void SetIsHeartsBroken(bool broken) { isHeartsBroken = broken; }
    void SetHasMoonBeenShot(bool shot) { hasMoonBeenShot = shot; }

    // Seats and hands.

    int PlayerCount() const { return static_cast<int>(model.players.size()); }
    std::vector<PlayerInfo>& PlayerInfos() { return playerInfos; }
    const std::vector<PlayerInfo>& PlayerInfos() const { return playerInfos; }
    PlayerInfo& GetPlayerInfoByID(int playerID) { return playerInfos.at(playerID); }
    const PlayerInfo* GetHumanPlayerInfo() const;  // null among computers
    PlayerPawn& Pawn(int playerID) const;
    bool AreHandsEmpty() const;
    int GetPlayerIDWithCard(const CardData& cardData) const;  // -1 if it is in no hand
    int GetRoundStartPlayerID() const;
    bool IsPlayersTurn() const { return currentPlayerIndex == HumanPlayerIndex && IsPlayActiveState(); }
    PlayerHands GetExistingPlayerHandStrings(const CardContainer& humanHandContainer) const;
    PlayerHands GetPlayerHandStringsAfterGoldenHand() const;

    // The trick on the table.

    int LeadPlayerID(int currentPlayerID) const;    // that seat itself while the table is empty
    Ref<Card> LeadCard(int currentPlayerID) const;  // none while the table is empty
    int GetTrickWinner() const;                     // once every seat has played
    bool IsFirstTrick() const;
    bool TableHaveThisCard(std::string_view cardID) const;
    std::string GetStartSuitOnTable() const;  // of the first computer seat that has played, or empty
    std::vector<Ref<Card2D>> GetOtherCard2D(int trickWinner) const;

    // Points.

    std::vector<int> GetPlayerRoundPoints() const;
    std::vector<int> GetPlayerGamePoints() const;
    std::vector<int> GetPlayerTotalPoints() const;
    bool AnyPlayerAtShootTheMoonScore() const;
    bool IsGameOver() const;
    static std::vector<PlacementInfo> GetPlacements(const std::vector<int>& scores);

    // Passing: left, right, across, not at all, and round again. A round resumed after its pass has None.

    PassDirection CurrentPassDirection() const { return passDirection; }
    void SetCurrentPassDirection(PassDirection direction) { passDirection = direction; }
    bool PassThisRound() const { return passDirection != PassDirection::None; }
    int GetPassPlayerID(int playerID) const;  // -1 in a round without passing
    void IncrementPassDirection();            // in the saved game too
    void DecrementPassDirection();

    // Power-ups.

    std::string GoldenHandUsedThisRound() const;  // its type, or empty
    int UndoCountThisRound() const;
    bool PointsBlockerUsedThisRound() const;
    void SetGoldenHandUsedThisRound(std::string type) { model.goldenHandsUsed[currentRound] = std::move(type); }
    void SetUndoCountThisRound(int count) { model.undosUsed[currentRound] = count; }
    void SetPointsBlockerUsedThisRound() { model.pointBlockersUsed[currentRound] = 1; }
    bool HasUsedAnyPowerUp() const;

protected:
    // Makes the next seat's controller and binds it to its place at the table.
    PlayerInfo& AddSeat();
    bool IsRoundBeingPlayed() const { return IsPlayActiveState() || IsTrickActiveState() || IsPassActiveState(); }

    ::CommandStack commandStack;

private:
    struct ActionItem {
        Callback action;
        float delay;
    };

    bool IsOnTop(eHeartsGameStates state) const;
    void RunDelayedAction(float deltaTime);
    void SetNeedPassDirection();

    Ref<::LevelInfo> levelInfo;
    HeartsDataModel model;
    HeartsRules* rules = nullptr;
    ::TransitionFactory* transitionFactory = nullptr;
    CardList cards;
    std::unordered_map<std::string, Ref<Card>> deck;
    std::vector<PlayerInfo> playerInfos;
    std::shared_ptr<GlobalKnowledge> globalKnowledge;

    std::array<std::unique_ptr<State>, static_cast<int>(eHeartsGameStates::qty)> heartsGameStates;
    ::StateMachine stateMachine;
    std::vector<PassCardCommand> passCardCommands;
    std::vector<PlayCardCommand> playCardCommands;

    std::deque<ActionItem> actionQueue;
    std::optional<ActionItem> delayedAction;  // taken from the queue, and waiting out its delay
    float actionDelayTimer = 0;
    int framesToWaitForWindow = 0;
    std::vector<std::string> animationList;
    mutable Diagnostics diagnostics;

    int currentRound = 0, currentTrick = 0, currentPlayerIndex = -1;
    bool hasDealt = false, isHeartsBroken = false, hasMoonBeenShot = false;
    PassDirection passDirection = PassDirection::Left;
    float gameStartTime = 0;
    std::string _leagueId;
};
