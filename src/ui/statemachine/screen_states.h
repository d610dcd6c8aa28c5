#pragma once

#include "ui/statemachine/ui_view_state.h"

// The screens of the table. A view joins its screen by registering its template: "Views/" and its class name.
using AreaTitleState = UiViewStateOf<class AreaTitleStateView, eTemplateTypes::AreaTitleStateView>;
using BackgroundState = UiViewStateOf<class BackgroundStateView, eTemplateTypes::BackgroundStateView>;
using CollectionState = UiViewStateOf<class CollectionStateView, eTemplateTypes::CollectionStateView>;
using ContinueWindowState = UiViewStateOf<class ContinueWindowStateView, eTemplateTypes::ContinueWindowStateView>;
using GameEndRewardState = UiViewStateOf<class GameEndRewardStateView, eTemplateTypes::GameEndRewardStateView>;
using GameEndScreenState = UiViewStateOf<class GameEndScreenStateView, eTemplateTypes::GameEndScreenStateView>;
using GameScoreState = UiViewStateOf<class GameScoreStateView, eTemplateTypes::GameScoreStateView>;
using GameTutorialIntroState =
    UiViewStateOf<class GameTutorialIntroStateView, eTemplateTypes::GameTutorialIntroStateView>;
using GameTutorialMessageState =
    UiViewStateOf<class GameTutorialMessageStateView, eTemplateTypes::GameTutorialMessageStateView>;
using GoldenHandState = UiViewStateOf<class GoldenHandStateView, eTemplateTypes::GoldenHandStateView>;
using NavbarState = UiViewStateOf<class NavbarStateView, eTemplateTypes::NavbarStateView>;
using PassState = UiViewStateOf<class PassStateView, eTemplateTypes::PassStateView>;
using PauseButtonState = UiViewStateOf<class PauseButtonStateView, eTemplateTypes::PauseButtonStateView>;
using PauseMenuState = UiViewStateOf<class PauseMenuStateView, eTemplateTypes::PauseMenuStateView>;
using PlayState = UiViewStateOf<class PlayStateView, eTemplateTypes::PlayStateView>;
using RoundEndState = UiViewStateOf<class RoundEndStateView, eTemplateTypes::RoundEndStateView>;
using RoundStartState = UiViewStateOf<class RoundStartStateView, eTemplateTypes::RoundStartStateView>;
using SettingsMenuState = UiViewStateOf<class SettingsMenuStateView, eTemplateTypes::SettingsMenuStateView>;
using TitleState = UiViewStateOf<class TitleStateView, eTemplateTypes::TitleStateView>;
using TutorialFingerState = UiViewStateOf<class TutorialFingerStateView, eTemplateTypes::TutorialFingerStateView>;
using UndoState = UiViewStateOf<class UndoStateView, eTemplateTypes::UndoStateView>;
