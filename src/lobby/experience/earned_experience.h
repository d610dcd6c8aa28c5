#pragma once

// The experience of finished games. It is owed from the frame in which a game is counted; its window grants it, or the
// next lobby, if the player has left before.
class EarnedExperience {
public:
    static int ClubBonusOn(int experience);

    static void Owe(int experience);
    // An account whose data is still to come has no level to add to: these see nothing, and all stays owed.
    static int Owed();
    static void Grant();  // with the gems of the levels that it reaches
};
