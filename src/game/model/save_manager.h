#pragma once

#include "engine/core.h"
#include "foundation/core/sender.h"
#include "game/model/game_data.h"
#include "game/model/hearts_data_model.h"

struct HeartsBrokenEventArgs;
struct ShootTheMoonEventArgs;
struct SpadeQueenEventArgs;

NAMED_ENUM(PlacePlayerOnTable, down, left, across, right);  // equal to the seat's number
enum class TypeContainer { handContainer, tricksContainer, playContainer, collectContainer };
NAMED_ENUM(SaveStateGame, none, passState, gameState, roundScoreState, gameScoreState);

// One seat of the saved game.
struct PlayerContainers {
    // Only hands and won cards are saved; another type throws.
    void SetContainerByType(TypeContainer type, std::vector<std::string> cardsId);
    const std::vector<std::string>& GetContainerByType(TypeContainer type) const;
    void Describe(JsonFields& fields);

    PlacePlayerOnTable placePlayerOnTable = PlacePlayerOnTable::down;
    std::vector<std::string> handContainer;
    int scoreOnRound = 0;
    int scoreOnGame = 0;  // before this round
    bool takedQueenSpades = false;
    std::vector<std::string> tricksContainer;
};

struct SaveData {
    void Describe(JsonFields& fields);

    std::string leagueId = GameInfoForPlay::FirstLeagueId, gameModeName, gameModeCount;
    int round = 1, trick = 0;
    bool isHeartsBroken = false, shotTheMoon = false;
    int shotTheMoonCount = 0;  // in the whole game, by anybody
    int currentPlayerIndex = 0;
    SaveStateGame saveStateGame = SaveStateGame::none;
    PassDirection passDirection = PassDirection::Left;
    std::vector<PlayerContainers> listPlayerContainers;  // by seat
    int gameTime = 0, roundTime = 0;                     // seconds
};

struct HeartsGameState {
    HeartsGameState();  // of a game about to begin, in the mode and league of the hand-off record

    void AddPlayerContainers();
    void ClearRoundData();
    PlayerContainers& GetPlayerContainersByPlacePlayer(PlacePlayerOnTable place);
    // A card in a hand is not among the won ones. False if a card is in two hands.
    bool BandAidFixDupeTrickCards();
    int GetPlayerScore() const;  // the human's, this round included
    void Describe(JsonFields& fields);

    SaveData saveData;
};

struct SaveGameShortInfo {
    bool haveSaveData = false;
    std::string gameModeCount, gameModeName, leagueId = GameInfoForPlay::FirstLeagueId;
    int playerScore = -1;
};

// Keeps the game in the preferences as it stood before the pass, at the start of the current trick or between two
// rounds, so that it can go on after the application was closed or killed. Before Initialize and after ClearGameInfo
// there is no record: setters do nothing, and readers answer as for a new game.
class SaveManager : public Component {
public:
    static constexpr const char* keyHeartsGameStateSaveData = "keyHeartsGameStateSaveData";
    static inline Global<Ref<SaveManager>> inst;

    // The scene's; where there is none, one that never has a record.
    static SaveManager& Current();
    static std::string GetJson();
    static SaveGameShortInfo GetSaveGameShortInfo();
    static void ClearGameInfoStatic();

    void OnCreated() override { inst = this; }
    // Loads the saved game. One that can't be read, or can't be played on, counts as none.
    void Initialize();
    void ClearGameInfo() { ClearGameInfoStatic(); }
    // For a game that is over: nothing is left to resume, but the record can still be read.
    void EraseStoredGame();

    bool GetHaveSaveGame() const { return haveSaveGame; }
    bool GetIsGameLoadState() const { return haveSaveGame && isGameLoadState; }  // a game is being resumed
    bool GetIsRoundLoadState() const { return isRoundLoadState; }                // ... after its pass
    bool GetIsRoundLoadStateAndHaveSaveGame() const { return haveSaveGame && isRoundLoadState; }
    void SetIsGameLoadState(bool value) { isGameLoadState = value; }
    void SetIsRoundLoadState(bool value) { isRoundLoadState = value; }
    // With the human's first card a resumed game becomes a game like any other.
    void EndResume();

    // These write at once.
    void SetSaveStateGame(SaveStateGame state);
    void SetPassDirection(PassDirection direction);
    void SetRound(int round);
    void SetTrick(int trick);
    void UpdateTurnPlayerIndex(int currentPlayerIndex);
    void UpdatePlayerScoreOnRound(int playerId, int score);
    void AddPlayerScoreOnGame(int playerId, int scoreToAdd);  // never below 0
    void ClearRoundInfo(const std::vector<int>& gameScores);  // the scores with the round just ended
    // These are stored with the next write.
    void SetHeartsBroken(bool broken);
    void UpdatePlayerCardsInHandOnEndLvl(PlacePlayerOnTable placePlayer, TypeContainer typeContainer,
                                         std::vector<std::string> cardsId);

    // Once a round's last trick is played, only the trick number is stored until the game's trick counter is reset.
    void SaveDataGame();
    // Whatever `change` writes is stored in one go at its end, so that no half-made state can ever be loaded.
    void SaveAsOne(const Callback& change);

    // For taking a trick back: what is stored now, and the return to it.
    std::string Checkpoint() const { return heartsGameState ? GetJson() : ""; }
    void Rewind(const std::string& checkpoint);

    PassDirection GetPassDirection() const { return Data().passDirection; }
    int GetRound() const { return Data().round; }
    int GetTrick() const { return Data().trick; }
    SaveStateGame GetStateSaveGame() const { return Data().saveStateGame; }
    int GetCurrentPlayerIndex() const { return Data().currentPlayerIndex; }
    bool GetShootTheMoon() const { return Data().shotTheMoon; }
    int GetShootTheMoonCount() const { return Data().shotTheMoonCount; }
    bool GetIsHeartsBroken() const { return Data().isHeartsBroken; }
    int GetGameTime() const { return Data().gameTime; }
    int GetRoundTime() const { return Data().roundTime; }
    const PlayerContainers& GetPlayerContainerById(int playerId) const;
    int GetPlayerScoreOnRound(int playerId) const { return GetPlayerContainerById(playerId).scoreOnRound; }
    int GetPlayerScoreOnGame(int playerId) const { return GetPlayerContainerById(playerId).scoreOnGame; }
    PlayerHands GetDictionaryCardsPlayerByTypeContainer(TypeContainer type) const;

    bool IsSaveEnabled = true;

private:
    static constexpr int dontSaveTrick = 14;

    const SaveData& Data() const;
    void Write(const std::function<void(SaveData&)>& change);
    void LoadStateGame();
    static void HardSaveOnlyTrick();
    void SetOnHeartsBroken(Sender, const HeartsBrokenEventArgs&);
    void SetOnSpadeQueenTake(Sender, const SpadeQueenEventArgs& args);
    void SetOnShootTheMoon(Sender, const ShootTheMoonEventArgs& args);

    std::optional<HeartsGameState> heartsGameState;
    bool haveSaveGame = false, isRoundLoadState = false, isGameLoadState = false;
};
