#include "tutorial/tips_manager.h"

#include "analytics/ftue_analytics.h"
#include "analytics/variable_manager.h"
#include "challenges/statistics/statistic_strategy_utils.h"
#include "engine/system/preferences.h"
#include "game/engine/hearts_game.h"
#include "game/model/player_controller.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/view2d/card_2d.h"
#include "tutorial/ftue_manager.h"
#include "tutorial/tips.h"
#include "tutorial/tutorial_manager.h"

using enum TipsManager::Counter;

namespace {

constexpr float timeShowTips = 5;
constexpr int kUsualRepeats = 3, kRoundsInPassCycle = 4, kHuman = HeartsGame::HumanPlayerIndex;

HeartsGame& Game() { return PlayerController::Game(); }

const PlayerController& Human() { return Game().GetPlayerInfoByID(kHuman).PlayerController(); }

bool HasRails() {
    const TutorialManager* tutorial = GameHeartsManager::Tutorial();
    return tutorial && tutorial->IsNeedRailTutor();
}

void Darken(const std::vector<Ref<Card2D>>& cards, bool dark) {
    for (const Ref<Card2D>& card : cards)
        if (card) card->SetDarkened(dark);
}

}  // namespace

TipsManager& TipsManager::AddTo(SceneObject& screen) {
    auto& tips = screen.Add<TipsManager>();
    SceneObject& place = BaseTip::AddPlace(screen);
    tips.tipThe2CMustBePlayedFirst = BaseTip::AddTo<OneTipThe2CMustBePlayedFirst>(place);
    tips.tipHighestCardTakesTheTrick = BaseTip::AddTo<OneTipHighestCardTakesTheTrick>(place);
    tips.tipYouWonTheTrick = BaseTip::AddTo<OneTipYouWonTheTrick>(place);
    tips.tipTrickHaveQS = BaseTip::AddTo<OneTipTrickHaveQS>(place);
    tips.tipHumanTakeQSCardOnPass = BaseTip::AddTo<OneTipHumanTakeQSCardOnPass>(place);
    tips.tipChanceToSafelyPlayQS = BaseTip::AddTo<OneTipChanceToSafelyPlayQS>(place);
    tips.tipShowNoHaveStartSuit = BaseTip::AddTo<OneTipShowNoHaveStartSuit>(place);
    tips.tipTryToAvoidAnyHeart = BaseTip::AddTo<OneTipTryToAvoidAnyHeart>(place);
    return tips;
}

void TipsManager::RESET() {
    for (const Counter counter : EnumValues<Counter>()) Preferences::DeleteKey(EnumName(counter));
}

void TipsManager::OnFirstFrame() {
    if (tipYouWonTheTrick) StartRoutine(StartUp());
}

// By then the scene is bound to the application.
Routine TipsManager::StartUp() {
    co_await NextFrame{};
    co_await NextFrame{};
    SetupABVariables();
    SetCountsForTips();
    Initialize();
}

void TipsManager::SetupABVariables() {
    boolAbAddTutExpEnable = VariableManager::GetVariable(ABTestPredefinedVariable::AddTutExpEnable, false);
    intAbAddTutExpRepeat = VariableManager::GetVariable(ABTestPredefinedVariable::AddTutExpRepeats, kUsualRepeats);
    if (intAbAddTutExpRepeat < 1) intAbAddTutExpRepeat = kUsualRepeats;
}

void TipsManager::SetCountsForTips() {
    const auto load = [this](Counter counter, int budget) {
        SetCount(counter, Preferences::GetInt(EnumName(counter), budget));
        return budget;
    };
    load(countShowTipNoPassingThisRound, 1);
    load(countShowTipHighestCardTakesTheTrick, 1);
    if (boolAbAddTutExpEnable || HasRails()) {
        const int budget = boolAbAddTutExpEnable ? intAbAddTutExpRepeat : 1;
        startCountShowTip2CMustBePlayedFirst = load(countShowTip2CMustBePlayedFirst, budget);
        startCountShowYouWonTheTrickNotContainPoint = load(countShowYouWonTheTrickNotContainPoint, budget);
    }
    for (const Counter counter :
         {countShowTipTrickHaveQS, countShowTipHumanTakeQSCardOnPass, countShowTipChanceToSafelyPlayQS,
          countShowNoHaveStartSuit, countShowTryToAvoidAnyHeart})
        load(counter, intAbAddTutExpRepeat);
}

int TipsManager::ShowingsLeft(Counter counter) const {
    const int* count = _counts.Find(counter);
    return count ? *count : 0;
}

void TipsManager::SetCount(Counter counter, int count) {
    Preferences::SetInt(EnumName(counter), count);
    _counts[counter] = count;
}

void TipsManager::Initialize() {
    using Events = HeartsGameEvents;
    _listener.emplace();
    const auto observe = [this](auto& event, auto handler) {
        Hearts::NotificationManager::AddObserverToEvent(event, &*_listener, handler);
    };
    observe(Events::OnCardPlayed, Bind(this, &TipsManager::OnCardPlayed));
    observe(Events::TrickEndFullInfoEventArgs, Bind(this, &TipsManager::OnTrickEndFullInfoEventArgs));
    observe(Events::OnPlayerSwitchToPlay, Bind(this, &TipsManager::OnPlayerSwitchToPlay));
    observe(Events::OnCardsPassed, Bind(this, &TipsManager::ShowTipNoPassingThisRound));
    observe(Events::HumanTakeCardsOnPassEventArgs, Bind(this, &TipsManager::OnHumanTakeCardsOnPassEventArgs));
    observe(Events::OnRoundStartCheck, Bind(this, &TipsManager::OnRoundStart));
    observe(Events::RoundEndEvent, Bind(this, &TipsManager::OnRoundEnd));
}

// The first game's funnel.

void TipsManager::OnRoundStart(Sender, const RoundStartUICheckEventArgs&) {
    using Funnel = FtueAnalytics;
    constexpr std::array kSteps{Funnel::Send_round_1_start, Funnel::Send_round_2_start, Funnel::Send_round_3_start,
                                Funnel::Send_round_4_start, Funnel::Send_round_5_start};
    const int round = Game().CurrentRound();
    if (round >= 1 && round <= std::ssize(kSteps) && FtueManager::IsFtueNow()) kSteps[round - 1]();
    for (const auto& tip : Object().GetAllBelow<BaseTip>(Among::All)) tip->showOnThisRound = false;
}

void TipsManager::OnRoundEnd(Sender, const RoundEndEventArgs&) {
    using Funnel = FtueAnalytics;
    constexpr std::array kSteps{Funnel::Send_round_1_dialog, Funnel::Send_round_2_dialog, Funnel::Send_round_3_over,
                                Funnel::Send_round_4_over, Funnel::Send_round_5_over};
    HeartsGame& game = Game();
    const int round = game.CurrentRound();
    if (round < 1 || round > std::ssize(kSteps) || !FtueManager::IsFtueNow()) return;
    std::vector<int> totals = game.GetPlayerTotalPoints();
    std::ranges::sort(totals);
    kSteps[round - 1](StatisticStrategyUtils::GetPlayerPlacement(game) + 1,
                      game.GetPlayerInfoByID(kHuman).CurrentGameScore(), RankedScores(totals));
}

void TipsManager::OnCardPlayed(Sender, const CardPlayedEventArgs& args) {
    const PlayCardCommand& play = args.PlayCardCommand;
    if (play.PlayerID != kHuman) return;
    if (Game().CurrentTrick() == 0 && play.CardID == "2C") FtueAnalytics::Send_round_1_pass_complete();
    // What they said was about this turn.
    for (const auto& tip : Object().GetAllBelow<BaseTip>()) tip->ForceClose();
}

// When a tip is tried.

void TipsManager::OnTrickEndFullInfoEventArgs(Sender, const TrickEndFullInfoEventArgs& trick) {
    const bool won = trick.TrickWinner == kHuman;
    const bool isFirstWin = ShowingsLeft(countShowYouWonTheTrickNotContainPoint) == intAbAddTutExpRepeat;
    needShowTipYouWonTheTrick = HasRails() && won && (!boolAbAddTutExpEnable || isFirstWin);
    if (HasRails()) ShowTipHighestCardTakesTheTrick(trick);
    if (!boolAbAddTutExpEnable) return;

    needShowTipYouWonTheTrickNotContainPoint = !needShowTipYouWonTheTrick && won && !trick.IsTrickHavePoint();
    if (!needShowTipYouWonTheTrick && !needShowTipYouWonTheTrickNotContainPoint) ShowTryToAvoidAnyHeart(trick);
    ShowTipTrickHaveQS(trick);
}

void TipsManager::OnPlayerSwitchToPlay(Sender sender, const EventArgs&) {
    if (sender != &Human()) return;
    if (HasRails()) {
        ShowTipYouWonTheTrick();
        ShowTip2CMustBePlayedFirst();
    } else if (boolAbAddTutExpEnable) {
        ShowTipYouWonTheTrickNotContainPoint();
    }
    if (!boolAbAddTutExpEnable) return;
    ShowTipChanceToSafelyPlayQS();
    ShowNoHaveStartSuit();
}

// The tips.

void TipsManager::OnHumanTakeCardsOnPassEventArgs(Sender, const HumanTakeCardsOnPassEventArgs& args) {
    if (!boolAbAddTutExpEnable || !args.IsTrickHaveQS()) return;
    if (TryShow(*tipHumanTakeQSCardOnPass, countShowTipHumanTakeQSCardOnPass, LetGameGo())) needWaitTips = true;
}

void TipsManager::ShowTipNoPassingThisRound(Sender, const CardsPassedEventArgs&) {
    const HeartsGame& game = Game();
    if (game.CurrentTrick() != 0 || game.CurrentRound() % kRoundsInPassCycle != 0 || game.PassThisRound()) return;
    if (!HasRails() || ShowingsLeft(countShowTipNoPassingThisRound) < 1) return;
    tipHighestCardTakesTheTrick->SetText("<b><color=#F2C50F>No passing</color></b> this round");
    Show(*tipHighestCardTakesTheTrick, countShowTipNoPassingThisRound, LetGameGo());
    needWaitTips = true;  // or the first turn's tip would take its place at once
}

void TipsManager::ShowTipYouWonTheTrick() {
    if (!needShowTipYouWonTheTrick || Game().CurrentTrick() == 0) return;
    if (TryShow(*tipYouWonTheTrick, countShowYouWonTheTrickNotContainPoint)) needShowTipYouWonTheTrick = false;
}

void TipsManager::ShowTipYouWonTheTrickNotContainPoint() {
    if (!needShowTipYouWonTheTrickNotContainPoint || Game().CurrentTrick() == 0) return;
    if (!TryShow(*tipHighestCardTakesTheTrick, countShowYouWonTheTrickNotContainPoint)) return;
    tipHighestCardTakesTheTrick->SetText(OneTipYouWonTheTrick::kText);
    needShowTipYouWonTheTrickNotContainPoint = false;
}

void TipsManager::ShowTip2CMustBePlayedFirst() {
    if (Game().CurrentTrick() == 0 && Human().HandContainerHaveThisCard("2C"))
        TryShow(*tipThe2CMustBePlayedFirst, countShowTip2CMustBePlayedFirst);
}

void TipsManager::ShowTipChanceToSafelyPlayQS() {
    const HeartsGame& game = Game();
    // A king or ace that was thrown on another suit takes nothing, and the queen may not even be playable then.
    const bool isCovered =
        game.GetStartSuitOnTable() == "S" && (game.TableHaveThisCard("KS") || game.TableHaveThisCard("AS"));
    if (isCovered && Human().HandContainerHaveThisCard("QS"))
        TryShow(*tipChanceToSafelyPlayQS, countShowTipChanceToSafelyPlayQS);
}

void TipsManager::ShowNoHaveStartSuit() {
    if (Game().CurrentTrick() == 0) return;  // hearts and the queen of spades aren't allowed yet
    const std::string suit = Game().GetStartSuitOnTable();
    if (suit.empty() || Human().HandContainerHaveThisSuit(suit)) return;
    if (TryShow(*tipShowNoHaveStartSuit, countShowNoHaveStartSuit)) tipShowNoHaveStartSuit->SetSuit(suit);
}

void TipsManager::ShowTipHighestCardTakesTheTrick(const TrickEndFullInfoEventArgs& trick) {
    const Callback onClosed = Bind(this, [this, losers = trick.OtherCard2D] {
        needWaitTips = false;
        Darken(losers, false);
    });
    if (!TryShow(*tipHighestCardTakesTheTrick, countShowTipHighestCardTakesTheTrick, onClosed)) return;
    tipHighestCardTakesTheTrick->SetText(OneTipHighestCardTakesTheTrick::kText);
    needWaitTips = true;
    Darken(trick.OtherCard2D, true);
}

void TipsManager::ShowTryToAvoidAnyHeart(const TrickEndFullInfoEventArgs& trick) {
    if (Game().AreHandsEmpty()) return;  // the scores come before it has been read
    if (trick.TrickWinner == kHuman && trick.IsTrickHavePoint() && !trick.IsTrickHaveQS())
        TryShow(*tipTryToAvoidAnyHeart, countShowTryToAvoidAnyHeart);
}

void TipsManager::ShowTipTrickHaveQS(const TrickEndFullInfoEventArgs& trick) {
    if (!trick.IsTrickHaveQS() || !TryShow(*tipTrickHaveQS, countShowTipTrickHaveQS, LetGameGo())) return;
    needWaitTips = true;
    Timers::After(this, 0.75f * timeShowTips, LetGameGo());
}

bool TipsManager::TryShow(BaseTip& tip, Counter counter, Callback onClosed) {
    if (tip.showOnThisRound || ShowingsLeft(counter) < 1) return false;
    tip.showOnThisRound = true;
    Show(tip, counter, std::move(onClosed));
    return true;
}

void TipsManager::Show(BaseTip& tip, Counter counter, Callback onClosed) {
    SetCount(counter, ShowingsLeft(counter) - 1);
    tip.Open(timeShowTips, std::move(onClosed));
}

Callback TipsManager::LetGameGo() {
    return Bind(this, [this] { needWaitTips = false; });
}
