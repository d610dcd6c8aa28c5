#pragma once

#include "tournament/tournament_manager.h"

// What the screens ask about the tournament, the flags of what the player has seen, and the popper's choice of dialog.
class UITournamentManager {
public:
    static constexpr const char* TUTORIAL_HINT_KEY_1 = "kx:tournamentTutorialKey1";
    static constexpr const char* TUTORIAL_HINT_KEY_2 = "kx:tournamentTutorialKey2";
    static constexpr const char* HOWTOPLAY_KEY = "kx:howToplayShown";
    static constexpr const char* GIFT_REWARD_KEY = "kx:GiftReward";
    static constexpr const char* PLAYER_RECIEVE_REWARD = "kx:tournamentREcieveReward";  // a notification

    static ::TournamentManager& TournamentManager() { return ::TournamentManager::Instance(); }
    static bool TurnamentEnabled() { return TournamentManager().TournamentData() != nullptr; }
    // Without a tournament it is isNew, which no tournament ever is.
    static Tournament::EnumTournamentState TournamentState();
    static bool ShowTournamentIntro();
    static bool IsTurnamentStateInnactive();
    static bool TournamentLockAndNotJoined();
    // Those that the player's final place wins; 0 without one.
    static int CrownPointsOfFinalPlace();
    // -1 below the first crown, and without crowns.
    static int CrownLevel(int crownPoints);
    static int PlayerCrownLevel() { return CrownLevel(TournamentManager().CrownPoints()); }

    static bool IsTutorialShown() { return TournamentManager().FTUEWasShown(); }
    static void TutorialFinish() { TournamentManager().PassFTUE(); }
    static bool IsHowToPlayShownState() { return Flag(HOWTOPLAY_KEY); }
    static void SetHowToPlayShownState(bool shown) { SetFlag(HOWTOPLAY_KEY, shown); }
    static bool IsGiftPopupShown() { return Flag(GIFT_REWARD_KEY); }
    static void SetGiftPopupShown(bool shown) { SetFlag(GIFT_REWARD_KEY, shown); }
    static bool IsTutorialHintOneShown() { return Flag(TUTORIAL_HINT_KEY_1); }
    static bool IsTutorialHintTwoShown() { return Flag(TUTORIAL_HINT_KEY_2); }
    static void HintOneShown() { SetFlag(TUTORIAL_HINT_KEY_1, true); }
    static void HintTwoShown() { SetFlag(TUTORIAL_HINT_KEY_2, true); }

    static void PlayerRecieveReward();
    // These two call back when what they show has gone, or at once if there is nothing to show.
    static void ShowHint(Callback callback);
    static void PopperButtonPress(Callback callback);
    // The first time how to play, with the callback; later the hint, without it.
    static void TutorialShow(Callback callback);

    // Calls `refresh` whenever the tournament or the player's part in it may have changed, while the observer lives.
    static void Follow(Trackable* observer, const Callback& refresh);

private:
    static bool Flag(const char* key);
    static void SetFlag(const char* key, bool set);
};

enum class TournamentPopupType { HowToPlay, InfoDialog, LeaderboardTable, Reward, NoReward, CoomingSoon, SeasonDialog };

// The dialogs' resource paths. They are opened by their ids.
struct TournamentTemplateContainer {
    static std::string GetTemplatePathByType(TournamentPopupType type);

    // Without the folder that they share.
    static std::string GetHowToPlayPath(bool withCrowns);
    static std::string GetInfoPath(bool withCrowns);
    static std::string GetLeaderboardPath(bool withCrowns);
    static std::string GetRewardPath(bool withCrowns);
    static std::string GetNoRewardPath(bool withCrowns);
    static std::string GetComingSoonPath() { return "Crown/UICrownSeasonEndDialog"; }
    static std::string GetSeasonDialogPath() { return "Crown/UICrownSeasonDialog"; }

    static std::string GetGameOverAnimation() { return "Prefabs/Leaderboard/Other/LeaderboardGameOverAnimationPanel"; }
};
