#pragma once

#include "foundation/core/sender.h"
#include "foundation/core/singletons.h"

class BaseTip;
class OneTipShowNoHaveStartSuit;
struct CardPlayedEventArgs;
struct CardsPassedEventArgs;
struct EventArgs;
struct HumanTakeCardsOnPassEventArgs;
struct RoundEndEventArgs;
struct RoundStartUICheckEventArgs;
struct TrickEndFullInfoEventArgs;

// Tips at the table, in any game: each at most once a round, and only so many times on one device. It also reports the
// rounds of a new player's first game.
class TipsManager : public Singleton<TipsManager> {
public:
    // Each has the showings that are left stored under its name.
    NESTED_NAMED_ENUM(Counter, countShowTipNoPassingThisRound, countShowTipHighestCardTakesTheTrick,
                      countShowTip2CMustBePlayedFirst, countShowYouWonTheTrickNotContainPoint, countShowTipTrickHaveQS,
                      countShowTipHumanTakeQSCardOnPass, countShowTipChanceToSafelyPlayQS, countShowNoHaveStartSuit,
                      countShowTryToAvoidAnyHeart);

    // With its tips, while the scene is being built.
    static TipsManager& AddTo(SceneObject& screen);
    // The next game scene has every tip again.
    static void RESET();

    void OnFirstFrame() override;
    void OnDeactivated() override { _listener.reset(); }

    int ShowingsLeft(Counter counter) const;

    bool needWaitTips = false;  // holds the game
    bool boolAbAddTutExpEnable = false;
    int intAbAddTutExpRepeat = 0;
    int startCountShowTip2CMustBePlayedFirst = 0, startCountShowYouWonTheTrickNotContainPoint = 0;

private:
    Routine StartUp();
    void SetupABVariables();
    void SetCountsForTips();
    void SetCount(Counter counter, int count);
    void Initialize();

    void OnRoundStart(Sender, const RoundStartUICheckEventArgs&);
    void OnRoundEnd(Sender, const RoundEndEventArgs&);
    void OnCardPlayed(Sender, const CardPlayedEventArgs& args);
    void OnTrickEndFullInfoEventArgs(Sender, const TrickEndFullInfoEventArgs& trick);
    void OnPlayerSwitchToPlay(Sender sender, const EventArgs&);
    void OnHumanTakeCardsOnPassEventArgs(Sender, const HumanTakeCardsOnPassEventArgs& args);
    void ShowTipNoPassingThisRound(Sender, const CardsPassedEventArgs&);

    void ShowTipYouWonTheTrick();
    void ShowTipYouWonTheTrickNotContainPoint();
    void ShowTip2CMustBePlayedFirst();
    void ShowTipChanceToSafelyPlayQS();
    void ShowNoHaveStartSuit();
    void ShowTipHighestCardTakesTheTrick(const TrickEndFullInfoEventArgs& trick);
    void ShowTryToAvoidAnyHeart(const TrickEndFullInfoEventArgs& trick);
    void ShowTipTrickHaveQS(const TrickEndFullInfoEventArgs& trick);

    // False if it is used up, for this round or for good.
    bool TryShow(BaseTip& tip, Counter counter, Callback onClosed = {});
    void Show(BaseTip& tip, Counter counter, Callback onClosed = {});
    Callback LetGameGo();

    Ref<BaseTip> tipThe2CMustBePlayedFirst, tipHighestCardTakesTheTrick, tipYouWonTheTrick, tipTrickHaveQS;
    Ref<BaseTip> tipHumanTakeQSCardOnPass, tipChanceToSafelyPlayQS, tipTryToAvoidAnyHeart;
    Ref<OneTipShowNoHaveStartSuit> tipShowNoHaveStartSuit;

    std::optional<Trackable> _listener;  // owns the subscriptions
    OrderedMap<Counter, int> _counts;
    bool needShowTipYouWonTheTrick = false, needShowTipYouWonTheTrickNotContainPoint = false;
};
