#pragma once

// Follows a new player through the first games. For a player who is past them, no step is reported.
class FirstGameFunelTracker {
public:
    static void OpenFirstGame() {}
    static void AddNumberRound() {}
    static void SelectFreeCard() {}
    static void ClickPass() {}
    static void SeeRoundResults() {}
    static void CloseRoundResults() {}
    static void SeeMatchOverResults() {}
    static void ClickNewGameOnMatchOverResults() {}
};
