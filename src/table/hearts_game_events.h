/*
 * Gives the code that runs a game and the code that shows it a common set of notification
 * channels. Each member is static inline, which makes it one object for the whole program, reached
 * by name without an instance of the struct. The template argument fixes what a handler receives;
 * several channels share one argument type, so the channel itself tells what happened. The
 * declarations enforce no order between channels: the order described at the struct rests on the
 * code that posts them.
 */
#pragma once

#include "foundation/core/notification_event.h"
#include "game/model/game_event_args.h"

// Every step of a game that anybody else must see.
//
// A round ends with RoundEndEvent, or the last one with GameEndEvent; then come an empty OnTutorialMessage,
// GameEndScoresSetEvent (after every round), OnHUDCheck, OnRoundOverCheck and OnGameOverCheck. So a screen that opens
// on a check has the scores already. When OnCardPlayed is posted, the turn has moved on to the next seat.
struct HeartsGameEvents {
    static inline INotificationEvent<HeartsGameInitializedEventArgs> OnGameInitialized;
    static inline INotificationEvent<HeartsBrokenEventArgs> OnHeartsBroken;
    static inline INotificationEvent<GameScoreUpdatedEventArgs> OnPlayerGameScoreAdded;
    static inline INotificationEvent<RoundScoreAddedEventArgs> OnPlayerRoundScoreAdded;
    // Set and reset carry the same argument type, so a handler shared by both can't tell them
    // apart by type.
    static inline INotificationEvent<RoundScoreSetEventArgs> OnPlayerRoundScoreSet;
    static inline INotificationEvent<RoundScoreSetEventArgs> OnPlayerRoundScoreReset;
    static inline INotificationEvent<EventArgs> OnPlayStart;
    static inline INotificationEvent<EventArgs> OnPlayerPassConfirmed;
    static inline INotificationEvent<PlayerPassCardSelectedEventArgs> OnPlayerPassCardSelected;
    static inline INotificationEvent<EventArgs> OnStartNewRound;
    static inline INotificationEvent<EventArgs> OnRoundStartContinue;
    static inline INotificationEvent<EventArgs> OnRoundEndContinue;
    static inline INotificationEvent<CardsDealtEventArgs> OnCardsDealt;
    static inline INotificationEvent<CardsPassedEventArgs> OnCardsPassed;
    static inline INotificationEvent<CardPlayedEventArgs> OnCardPlayed;
    static inline INotificationEvent<ShootTheMoonEventArgs> OnShootTheMoon;
    static inline INotificationEvent<TutorialMessageEventArgs> OnTutorialMessage;
    static inline INotificationEvent<EventArgs> OnContinueNonPassingRound;
    static inline INotificationEvent<EventArgs> OnPlayerSwitchToPlay;
    static inline INotificationEvent<GameEndEventArgs> GameEndEvent;
    static inline INotificationEvent<RoundEndEventArgs> RoundEndEvent;
    static inline INotificationEvent<TrickEndEventArgs> TrickEndEvent;
    // Shares its argument type with GameEndEvent but comes after every round, so receiving it
    // doesn't by itself mean that the game is over.
    static inline INotificationEvent<GameEndEventArgs> GameEndScoresSetEvent;
    static inline INotificationEvent<EventArgs> GoldenHandUsedEvent;
    static inline INotificationEvent<EventArgs> GoldenHandAnimationStartEvent;
    static inline INotificationEvent<HUDEventArgs> OnHUDCheck;
    static inline INotificationEvent<PassStateEventArgs> OnPassStateCheck;
    static inline INotificationEvent<PlayStateEventArgs> OnPlayStateCheck;
    static inline INotificationEvent<RoundOverEventArgs> OnRoundOverCheck;
    static inline INotificationEvent<GameOverEventArgs> OnGameOverCheck;
    static inline INotificationEvent<TutorialStartEventArgs> OnTutorialStartCheck;
    static inline INotificationEvent<RoundStartUICheckEventArgs> OnRoundStartCheck;
    static inline INotificationEvent<ReDealStartedEventArgs> OnReDealStarted;
    static inline INotificationEvent<SpadeQueenEventArgs> SpadeQueenTakeEvent;
    static inline INotificationEvent<SpadeQueenBrokenEventArgs> BrokenSpadeQueenEvent;
    // This member and the next have the names of their argument types. The leading :: picks the
    // global type, since inside the struct the plain name means the member.
    static inline INotificationEvent<::TrickEndFullInfoEventArgs> TrickEndFullInfoEventArgs;
    static inline INotificationEvent<::HumanTakeCardsOnPassEventArgs> HumanTakeCardsOnPassEventArgs;
};
