#pragma once

#include "engine/core/type_name.h"

// The screens of the table, in the order of the screen machine's states. Root is the machine itself.
NAMED_ENUM(eUIView, Root, AreaTitleState, BackgroundState, CollectionState, ContinueWindowState, GameEndRewardState,
           GameEndState, GameScoreState, GameTutorialIntroState, GameTutorialMessageState, GoldenHandState, NavbarState,
           PassState, PauseButtonState, PauseState, PlayState, RoundEndState, RoundStartState, SettingsState,
           TitleState, TutorialFingerState, UndoState);

// Sets of screens that come and go together.
NAMED_ENUM(eUIViewGroup, None, BundleOffer, Collection, ConnectionFailure, ConnectionSpinner, ContinueWindow,
           CurrencyMenu, DailyGoalsMenu, DebugAds, DebugAnimations, DebugGoals, DebugInventory, DebugSelection,
           FreeDiamonds, FullStore, GameEndRewardSelection, GameEndScreen, GameEnd, GameScore, GameTutorialIntro,
           GameTutorialMessage, GoalNotification, GoldenHandAnimation, GoldenHand, InGameFullStore, InGame, LevelUpBox,
           LevelUpMenu, Lobby, NavBar, NewPlayerOffer, PassGoldenHand, Passing, Pass, PauseButton, Pause,
           PlayerLevelProgressionBar, PostGameLobby, PowerUpStore, PrizeBoxMenu, RateUs, RoundEnd, RoundStart,
           SettingsMenu, Title, TutorialFinger, Undo, UnlockPowerUp);
