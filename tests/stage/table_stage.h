#pragma once

#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "stage/stage.h"
#include "table/game_hearts_manager.h"

struct TableSetup {
    unsigned seed = 1;
    int endScore = 50;
    // By seat, as "2C QS 10H"; without them the cards are dealt. Hands of 13 are still to pass from. Shorter ones, all
    // alike, are what is left of a round, and `leader` is to play.
    std::array<std::string, 4> hands = {};
    int leader = 0;
    std::array<int, 4> gameScores = {};
    int round = 1;  // which also decides where the cards are passed
};

// A person at the table, in seat 0:
//     SitDown({.endScore = 20});
//     PassThreeCards();
//     PlayCard();
// Each step first waits for its turn, and ends the test if that never comes.
class TableStage : public Stage {
protected:
    enum class By { Tap, Drag };

    // Starts the application, and returns when the splash screen has gone.
    void SitDown(const TableSetup& setup = {});
    // Closes the application, or kills it, and starts it again.
    void ComeBack(bool quitProperly = true);

    static HeartsGame& Game();
    static GameHeartsManager& Root() { return *GameHeartsManager::Instance(); }
    static std::vector<std::string> HandOf(int seat);
    static std::vector<std::string> LegalCards();
    static Ref<SceneObject> CardOnScreen(std::string_view id);
    Vec2 PointOnCard(std::string_view id) { return PointOn(CardOnScreen(id)); }  // where it really shows
    // Drags it that far without letting go, and returns where the finger is.
    Vec2 HoldCard(std::string_view id, Vec2 byWorldUnits);

    bool IsTimeToPass() const;
    static bool IsTimeToPlay();
    static bool IsRoundOver();  // its last trick is taken; also at the end of the game
    void Await(std::string_view what, const std::function<bool()>& condition, double seconds = 60);

    void PassThreeCards(std::vector<std::string> ids = {});  // the first three, unless given
    // The first legal card, unless one is given. Returns it, once it has left the hand.
    std::string PlayCard(std::string id = {}, By how = By::Tap);
    // From wherever the round stands to its last trick, with the pass if that is due.
    void PlayRound(By how = By::Tap);
    // From the score board, until the next round is dealt.
    void ContinueToNextRound();
    void PlayToGameEnd(By how = By::Tap);
    // From the game's end through experience, levels and unlocked power-ups, until the podium's buttons can be tapped.
    void GoOnToPodium();

private:
    void GoToTable();

    TableSetup _setup;
};
