#pragma once

#include "engine/core/type_name.h"

// The rows of data/templates.json. To a screen state, the first means "no template".
NAMED_ENUM(eTemplateTypes, AIPlayerController, AreaTitleStateView, BackgroundStateView, BundleOfferStateView, BuyButton,
           Card, CollectionStateView, ConnectionFailureStateView, ConnectionSpinnerStateView, ContinueWindowStateView,
           CurrencyStateView, DailyGoalsStateView, DebugAdStateView, DebugAnimationsStateView, DebugBackendStateView,
           DebugCardAnimationsStateView, DebugCommandsStateView, DebugGoalsStateView, DebugIAPStateView,
           DebugInventoryStateView, DebugLoadGameStateView, DebugPlayerControllerLogsStateView, DebugPopupStateView,
           DebugPrizeBoxStateView, DebugSelectionStateView, DebugStateMachineView, DiscountTag, DiscountTimer,
           ExitButton, FreeDiamondsStateView, FullStoreStateView, GameEndRewardStateView, GameEndScreenStateView,
           GameScoreStateView, GameTutorialIntroStateView, GameTutorialMessageStateView, GoalNotificationStateView,
           GoldenHandStateView, LevelUpBoxStateView, LocalPlayerController, NavbarStateView, NewPlayerOfferStateView,
           NodeUI, OriginalPrice, PassStateView, PauseButtonStateView, PauseMenuStateView,
           PlayerProgressionBarStateView, PlayStateView, PowerUpStoreStateView, PrizeBoxStateView, RateUsStateView,
           RoundEndStateView, RoundStartStateView, SettingsMenuStateView, TitleStateView, TutorialFingerStateView,
           UIStoreBundle, UIStoreBundledItem, UIStoreOfferBundle, UIStoreSingleBundle, UndoStateView,
           UnlockPowerUpStateView);
