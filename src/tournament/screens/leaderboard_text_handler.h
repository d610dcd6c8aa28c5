#pragma once

#include <string>

// The texts of the tournament screens, and the sounds and triggers that their dialogs share.
struct LeaderboardTextHandler {
    using Text = const char*;

    static constexpr Text GIFT_TITLE = "WELCOME GIFT";
    static constexpr Text REWARD_TITLE = "WEEKEND TOURNAMENT";
    static constexpr Text USER_PLACE_TEXT = "#{0}";
    static constexpr Text NO_REWARD_TEXT = "You placed {0} of {1}!";
    static constexpr Text WELCOME_GIFT_TEXT = "Welcome to the Weekend Tournament!";
    static constexpr Text REWARD_DESCRIPTION_TEXT = "Your place is {0} of {1}! \n Collect your prize!";
    static constexpr Text CROWN_REWARD_DESCRIPTION_TEXT = "You placed {0} of {1}! Collect your prizes!";
    static constexpr Text CONDITION_DESCRIPTION_TEXT =
        "Complete a game to join the weekend tournament \nand begin your Crown Collection!";
    static constexpr Text CROWN_CONDITION_DESCRIPTION_TEXT =
        "Complete a game to join the weekend tournament \n and begin your Crown Collection!";
    static constexpr Text ANNOUN_DESCRIPTION_TEXT =
        "The Weekend Tournament is starting soon. \n The earlier you join, the more competitive you will be!";
    static constexpr Text INTRO_DESCRIPTION_TEXT = CROWN_CONDITION_DESCRIPTION_TEXT;
    static constexpr Text INTRO_NEWSEASON_DESCRIPTION_TEXT =
        "The new Crown Season has started! Complete in the weekend tournament to earn Crowns!";
    static constexpr Text POPPER_START_TEXT = "NEW";
    static constexpr Text POPPER_FINISH_TEXT = "FINISHED";
    static constexpr Text POPPER_SCORES_TEXT = "SCORES";
    static constexpr Text POPPER_EMPTY_TEXT = "-";
    static constexpr Text HINT_ONE_TEXT = "New tournament has begun!";
    static constexpr Text HINT_TWO_TEXT = "Check out your rank and prizes!";
    static constexpr Text LOCK_STATE = "LVL {0}";
    static constexpr Text LOCK_HINT_TEXT = "Reach level {0} to join!";
    static constexpr Text OFFLINE_STATE = "OFFLINE";
    static constexpr Text SOUND_CLOSE = "DialogClose", SOUND_OPEN = "DialogOpen";
    static constexpr Text ANIMATION_CLOSE = "trig-dissmis", ANIMATION_SHOW = "trig-show";

    static std::string GetPlaceEnd();
    static std::string GetTotalPlayerCount();
    static std::string GetUserPlace();
    static std::string GetRewardDescription();
    static std::string GetNoRewardDescription();
    static std::string GetWelcomeGiftDescription() { return WELCOME_GIFT_TEXT; }
    static std::string GetLockText();
    static std::string GetLockHintText();
};
