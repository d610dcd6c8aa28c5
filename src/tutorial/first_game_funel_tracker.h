#pragma once

// Follows a new player through the first five games, in the first run of an installation that has a game. In any later
// run, nothing is reported.
class FirstGameFunelTracker {
public:
    static void OpenFirstGame();  // with every game scene
    static void AddNumberRound();
    static void OpenTutorModal();
    static void CloseTutorModal();
    static void SelectFreeCard();  // the pass screen opens
    static void ClickPass();
    static void SeeRoundResults();
    static void CloseRoundResults();
    static void SeeMatchOverResults();
    static void ClickNewGameOnMatchOverResults();  // towards the lobby too
};
