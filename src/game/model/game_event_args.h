#pragma once

#include "engine/core.h"
#include "game/model/hearts_data_model.h"
#include "game/model/player_info.h"
#include "table/cards/card_list.h"

// The payloads of HeartsGameEvents. Lists of points and placements go by seat.

class Card2D;
class CardData;
class HeartsGame;
class PassCommand;
class PlayCardCommand;

struct HeartsGameInitializedEventArgs {
    Ref<HeartsGame> Game;
};

// Cards.

struct CardsDealtEventArgs {
    ::PlayerHands PlayerHands;
};

struct ReDealStartedEventArgs {
    float FadeInDelay = 0, FadeOutDelay = 0, StepDelay = 0, FadeDuration = 0;
};

struct PlayerPassCardSelectedEventArgs {
    int SelectedCount = 0;
};

struct HumanTakeCardsOnPassEventArgs {
    bool IsTrickHaveQS() const;

    CardList Cards;
};

struct CardsPassedEventArgs {
    const ::PassCommand& PassCommand;
};

struct CardPlayedEventArgs {
    const ::PlayCardCommand& PlayCardCommand;
    bool HeartsBroken = false;  // never set: OnHeartsBroken tells that
};

struct HeartsBrokenEventArgs {
    int PlayerID = 0;
    const CardData* cardData = nullptr;
};

struct SpadeQueenBrokenEventArgs {
    int PlayerID = 0;
    std::string cardId;
};

// Tricks.

struct TrickEndFullInfoEventArgs {
    // Both look at the losers' cards only.
    bool IsTrickHavePoint() const;
    bool IsTrickHaveQS() const;

    int TrickWinner = 0;
    std::vector<Ref<Card2D>> OtherCard2D;  // what the other seats played, in seat order
};

struct SpadeQueenEventArgs {
    int TrickWinner = 0;
};

struct TrickEndEventArgs {
    int TrickWinner = 0;
    std::vector<int> TrickPoints;
    CardList TrickCards;  // the winner's first, then on round the table
};

struct ShootTheMoonEventArgs {
    int TrickWinner = 0;  // the shooter
    int CurrentRound = 0;
    Ref<::HeartsGame> HeartsGame;
};

// Scores.

struct RoundScoreAddedEventArgs {
    int PlayerID = 0, AddAmount = 0, Total = 0;
    Ref<::HeartsGame> HeartsGame;
};

struct RoundScoreSetEventArgs {
    int PlayerID = 0, Points = 0;
};

struct GameScoreUpdatedEventArgs {
    int PlayerID = 0, AddAmount = 0, Total = 0;
};

struct RoundEndEventArgs {
    std::vector<int> RoundPoints, GamePoints;
    std::vector<PlacementInfo> Placements;
};

struct GameEndEventArgs {
    std::vector<int> RoundPoints, GamePoints;
    std::vector<PlacementInfo> Placements;
    Ref<::HeartsGame> HeartsGame;
    bool Forfeited = false;
};

// Checks: which screens should be up now.

struct HUDEventArgs {
    bool ShouldShowHUDUI = false, ShouldShowPauseButton = false;
};

struct PassStateEventArgs {
    bool ShouldShowPassUI = false, ShouldShowGoldenHandUI = false, ShouldShowPauseUI = false;
};

struct PlayStateEventArgs {
    bool ShouldEnterPlayState = false;
    int PlayerID = 0;
};

struct RoundStartUICheckEventArgs {
    bool ShouldShowRoundStartUI = false;
    int RoundNumber = 0;
};

struct RoundOverEventArgs {
    bool ShouldShowRoundOverUI = false;
};

struct GameOverEventArgs {
    bool ShouldShowGameOverUI = false;
};

struct TutorialStartEventArgs {
    bool ShouldShowTutorialStart = false;
};

// Tutorial.

struct TutorialMessageData {
    std::string TutorialMessage = {};  // empty takes the present message away
    float delay = 0;
    int PlayerIndexTrigger = 0;
    bool showTutorialFinger = false;
};

struct TutorialMessageEventArgs {
    ::TutorialMessageData TutorialMessageData;
};
