#pragma once

#include "engine/core.h"
#include "foundation/core/sender.h"
#include "game/engine/card_commands.h"
#include "table/cards/card_list.h"

class AIReasoningSystem;
class AIRewardSystem;
class KnowledgeRepresentationModel;
class PlayerPawn;
struct PassStateEventArgs;
struct PlayStateEventArgs;

// Decides for one seat. The game's checks call SwitchToPass, SwitchToPlay or SwitchToIdle. The base only works out
// what a classic computer player would choose; handing a choice in is up to the deriving class.
class PlayerController : public Component {
public:
    virtual void Initialize(int playerID, PlayerPawn& pawn, std::shared_ptr<KnowledgeRepresentationModel> krModel,
                            std::shared_ptr<AIReasoningSystem> reasoningSystem,
                            std::shared_ptr<AIRewardSystem> rewardSystem);
    virtual void Uninitialize();
    virtual void UpdatePlayerController(float /*deltaTime*/) {}
    virtual void SwitchToIdle() {}
    virtual void SwitchToPass();  // fills LastCardPassChoices
    virtual void SwitchToPlay();  // fills LastCardPlayChoice, and posts OnPlayerSwitchToPlay
    virtual void Disable();       // idle, and the seat's cards stop where they are

    static HeartsGame& Game();  // throws while none is running
    int PlayerID() const { return playerID; }
    PlayerPawn& Pawn() const { return *pawn; }
    const CardList& HandCards() const;
    const std::string& LastCardPlayChoice() const { return lastCardPlayChoice; }
    const std::vector<std::string>& LastCardPassChoices() const { return lastCardPassChoices; }
    // Null while the seat isn't bound.
    KnowledgeRepresentationModel* KRModel() const { return krModel.get(); }
    AIReasoningSystem* ReasoningSystem() const { return reasoningSystem.get(); }
    AIRewardSystem* RewardSystem() const { return rewardSystem.get(); }

    bool HandContainerHaveThisCard(std::string_view cardID) const;
    bool HandContainerHaveThisSuit(std::string_view suitName) const;
    bool PlayContainerHaveThisCard(std::string_view cardID) const;

    // The way to the game, which answers whether it has accepted the move.
    std::function<bool(PassCardCommand)> onPassCards;
    std::function<bool(PlayCardCommand)> onPlayCard;

protected:
    // What the tutorial or its rule book makes this seat pass or play; empty if it is free to choose.
    std::vector<std::string> ForcedPass() const;
    std::string ForcedPlay() const;
    // For computer seats, which aren't asked twice: if the game refuses, the first cards that it accepts go instead.
    void SubmitPass(std::vector<std::string> cardIDs);
    void SubmitPlay(std::string cardID);

    int playerID = -1;
    std::string lastCardPlayChoice;
    std::vector<std::string> lastCardPassChoices;

private:
    void OnPassStateCheck(Sender, const PassStateEventArgs& args);
    void OnPlayStateCheck(Sender, const PlayStateEventArgs& args);

    Ref<PlayerPawn> pawn;
    std::shared_ptr<KnowledgeRepresentationModel> krModel;
    std::shared_ptr<AIReasoningSystem> reasoningSystem;
    std::shared_ptr<AIRewardSystem> rewardSystem;
};
