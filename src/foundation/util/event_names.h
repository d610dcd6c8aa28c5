/*
 * Gathers the text constants by which events are sent and recognised, grouped by the part of the
 * game they concern. The holders have static members only, so no object of them is needed. Some
 * names travel on the bus, while others name analytics events, and similar names in two groups are
 * still separate events. The compiler checks neither that a sender and a listener use the same
 * name nor that they agree on the data, so a change to either has to be made on both sides. The
 * constants are plain pointers: compare them as text, for instance through std::string_view,
 * because == between two pointers compares addresses.
 */
#pragma once

// Names on the string bus. Beside a name stands the data that it carries.

struct SystemEventsHolder {
    static constexpr const char* ApplicationStarted = "ApplicationStarted";
    static constexpr const char* ApplicationPause = "ApplicationPause";  // bool: going to the background
    static constexpr const char* ApplicationQuit = "ApplicationQuit";
    // The value is spelt differently from the constant, so use the constant and not a literal
    // typed from its name.
    static constexpr const char* NoAdsPurchased = "NoAdsPurchaised";
    static constexpr const char* UserProfileUpdated = "UserProfileUpdated";
    static constexpr const char* PowerupUsed = "PowerupUsed";
};

struct StatisticEventsHolder {
    // Not the same event as GamePlayEventsHolder::GameEnded, which has another text and carries
    // the human's result instead of the game.
    static constexpr const char* GameEndedNotification = "GameEndedNotification";            // HeartsGame*
    static constexpr const char* GameForfeitedNotification = "GameForfeitedNotification";    // HeartsGame*
    static constexpr const char* RoundCompletedNotification = "RoundCompletedNotification";  // HeartsGame*
    // Sends the card as text, unlike the neighbours that pass a pointer to the game.
    static constexpr const char* PlayCardNotification = "PlayCardNotification";              // std::string, as "QS"
    // The event is sent for other players as well, so a listener interested in the human has to
    // look at the flag. The same goes for PlayerBreakHeartsPlayed.
    static constexpr const char* ShootTheMoonNotification = "ShootTheMoonNotification";      // bool: by the human
    static constexpr const char* TrickCollected = "TrickCollected";                          // HeartsGame*
    static constexpr const char* PlayerBreakHeartsPlayed = "PlayerBreakHeartsPlayed";        // bool: by the human
    static constexpr const char* FtueStepNotification = "FtueStepNotification";              // FtueAnalyticData
};

struct GamePlayEventsHolder {
    // GameStarted and NewGameStarted are two texts, so listening to one doesn't bring the other.
    static constexpr const char* GameStarted = "GameStarted";
    static constexpr const char* NewGameStarted = "NewGameStarted";
    static constexpr const char* GameEnded = "GameEnded";  // the human's game result
    static constexpr const char* RoundEnded = "RoundEnded";
    static constexpr const char* RoundSummaryShown = "RoundSummaryShown";
    // Here the text is longer than the constant's name; a search for "Move" in quotes won't find
    // it.
    static constexpr const char* Move = "MoveNotification";
};

struct GameProcessNotificationsHolder {
    // The event alone doesn't mean that the video was watched: false is a possible value, so read
    // the flag before acting on it.
    static constexpr const char* RvDoubleXpNotification = "RvDoubleXpNotification";  // bool: the video was watched
};

// Names of analytics events.
struct GameProcessEventsHolder {
    static constexpr const char* BreakHearts = "BreakHearts";
    static constexpr const char* CollectSpades = "CollectSpades";
    static constexpr const char* CollectClubs = "CollectClubs";
    static constexpr const char* CollectDiamonds = "CollectDiamonds";
    static constexpr const char* CollectHearts = "CollectHearts";
    static constexpr const char* CollectFace = "CollectFace";
    // Differs from Collect0 below only by its ending, as Win1and2Row does from Win1and2. Take care
    // to pick the right one of each pair.
    static constexpr const char* Collect0RoundsRow = "Collect0RoundsRow";
    static constexpr const char* Collect0 = "Collect0";
    // The analytics name; the bus uses ShootTheMoonNotification for its own event.
    static constexpr const char* ShootTheMoon = "ShootTheMoon";
    static constexpr const char* QoSNoTrick = "QoSNoTrick";
    static constexpr const char* WinRow = "WinRow";
    static constexpr const char* StartRound = "StartRound";
    static constexpr const char* Win1and2 = "Win1and2";
    static constexpr const char* Win1and2Row = "Win1and2Row";
    static constexpr const char* WatchRV = "WatchRV";
    static constexpr const char* WinInRounds = "WinInRounds";
    // From here on the texts carry a prefix that the constants leave out, so the text can't be
    // derived from the constant's name.
    static constexpr const char* GameOver = "eng_gameOver";
    static constexpr const char* RvViewAttempt = "mon_rvViewAttempt";
    static constexpr const char* LevelAchieved = "eng_levelAchieved";
    static constexpr const char* AdRvCompleted = "ad_rv_completed";
};

// The first-time funnel: its numbered steps, the sources that report them, and the two scenes.
struct FtueStatisticEventNameHolder {
    // The numbers run from 001 to 021 without a gap and are padded to three digits, so sorting the
    // names as text keeps the order of the steps. A step put in between would mean renumbering
    // those after it, which changes their names.
    static constexpr const char* FTUE_ShowLoginScreen = "001_FTUE_ShowLoginScreen";
    static constexpr const char* FTUE_ShowRules = "002_FTUE_ShowRules";
    static constexpr const char* FTUE_R1_StartPass = "003_FTUE_R1_StartPass";
    static constexpr const char* FTUE_R1_StartPlay = "004_FTUE_R1_StartPlay";
    static constexpr const char* FTUE_R1_RoundOver = "005_FTUE_R1_RoundOver";
    static constexpr const char* FTUE_R2_StartPass = "006_FTUE_R2_StartPass";
    static constexpr const char* FTUE_R2_StartPlay = "007_FTUE_R2_StartPlay";
    static constexpr const char* FTUE_R2_RoundOver = "008_FTUE_R2_RoundOver";
    // The third round has this step alone; the next number already belongs to the end of the game.
    static constexpr const char* FTUE_R3_StartPass = "009_FTUE_R3_StartPass";
    static constexpr const char* FTUE_G1_GameOver = "010_FTUE_G1_GameOver";
    static constexpr const char* FTUE_G1_DismissEarnedXP = "011_FTUE_G1_DismissEarnedXP";
    static constexpr const char* FTUE_G1_DismissGameSummary = "012_FTUE_G1_DismissGameSummary";
    static constexpr const char* FTUE_Lobby_DismissLoginScreen = "013_FTUE_Lobby_DismissLoginScreen";
    static constexpr const char* FTUE_Lobby_CollectedMedal = "014_FTUE_Lobby_CollectedMedal";
    static constexpr const char* FTUE_Lobby_CollectedDifficulty = "015_FTUE_Lobby_CollectedDifficulty";
    static constexpr const char* FTUE_Lobby_FinishRecharge = "016_FTUE_Lobby_FinishRecharge";
    static constexpr const char* FTUE_Lobby_CreatedName = "017_FTUE_Lobby_CreatedName";
    static constexpr const char* FTUE_Lobby_TappedPlayHearts = "018_FTUE_Lobby_TappedPlayHearts";
    // The second game's steps carry G2 in front of the round, which keeps them apart from steps
    // 003 to 005 of the first.
    static constexpr const char* FTUE_G2_R1_StartPass = "019_FTUE_G2_R1_StartPass";
    static constexpr const char* FTUE_G2_R1_StartPlay = "020_FTUE_G2_R1_StartPlay";
    static constexpr const char* FTUE_G2_R1_RoundOver = "021_FTUE_G2_R1_RoundOver";

    // A source has no number, game or round. Fourteen sources stand for twenty-one steps, so some
    // need more knowledge to find the step.
    static constexpr const char* SourceLoginScreen = "LoginScreen";
    static constexpr const char* SourceShowRules = "ShowRules";
    // Fits four steps: 003, 006, 009 and 019. StartPlay and RoundOver fit three each.
    static constexpr const char* SourceStartPass = "StartPass";
    static constexpr const char* SourceStartPlay = "StartPlay";
    static constexpr const char* SourceRoundOver = "RoundOver";
    // Not to be confused with GameProcessEventsHolder::GameOver, whose text is "eng_gameOver".
    static constexpr const char* SourceGameOver = "GameOver";
    static constexpr const char* SourceDismissEarnedXP = "DismissEarnedXP";
    static constexpr const char* SourceDismissGameSummary = "DismissGameSummary";
    // Belongs to step 013 in the lobby, whereas LoginScreen belongs to step 001.
    static constexpr const char* SourceDismissLoginScreen = "DismissLoginScreen";
    static constexpr const char* SourceCollectedMedal = "CollectedMedal";
    static constexpr const char* SourceCollectedDifficulty = "CollectedDifficulty";
    static constexpr const char* SourceFinishRecharge = "FinishRecharge";
    static constexpr const char* SourceCreatedName = "CreatedName";
    static constexpr const char* SourceTappedPlayHearts = "TappedPlayHearts";

    static constexpr const char* Common = "Common";
    static constexpr const char* Game = "Game";
};
