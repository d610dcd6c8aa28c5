/*
 * Gathers fixed values for use across the game, such as scene names, messages and animation
 * triggers, and adds one check of the window's shape. All of it is static, so no instance is
 * needed.
 */
#pragma once

#include "engine/core.h"

class Constants {
public:
    // Invisible like colorBlackAlfa, but a fade that raises only the alpha shows white from this
    // one and black from the other.
    static constexpr Color colorWhiteAlfa{1, 1, 1, 0};
    static constexpr Color colorBlackAlfa{0, 0, 0, 0};
    static constexpr float floatZero = 0.0001f;

    // HeartsSceneManager compares against these two names to decide whether a load waits for the
    // splash bar and lifts a veil.
    static constexpr const char* nameLobbyScene = "Lobby";
    static constexpr const char* nameGameHeartsScene = "GameHearts";

    static constexpr const char* thisBlockIsUnderDevelopment = "This block is under development.";
    static constexpr const char* pleaseTryAgainLater = "Please Try Again Later";
    static constexpr const char* unavailableWhileOffline =
        "THIS FEATURE IS UNAVAILABLE WHILE OFFLINE. PLEASE CHECK YOUR INTERNET CONNECTION OR TRY AGAIN.";

    static constexpr const char* debugAlwaysBestCardsOnHand = "debugAlwaysBestCardsOnHand";
    static constexpr const char* ShowPopupAnimationTrigger = "trig-show";
    static constexpr const char* ClosePopupAnimationTrigger = "trig-dissmis";
    static constexpr int MedalCoast = 25;  // shown until the catalog's price has arrived

    // At most 3:2, as the window is now.
    static bool isLowAspectRatio();
};
