/*
 * Keeps a seat's round and game scores and reports changes through its events, except in
 * RestoreScores. Only AddToCurrentRoundScore also passes its total to the save manager, which
 * happens before the event.
 */
#include "game/model/player_info.h"

#include "debug/svh_debug.h"
#include "game/model/player_controller.h"
#include "game/model/save_manager.h"
#include "table/cards/card.h"
#include "table/view2d/card_2d.h"

void PlayerInfo::AddToCurrentRoundScore(int addAmount) {
    currentRoundScore += addAmount;
    // Debug settings replace the total but not the amount: with debugWinPerfectRound, 13 points
    // for seat 0 are reported as 13 added, 0 in total.
    if (const auto debug = *SVHDebug::inst) {
        if (debug->hardPlace) currentRoundScore = debug->GetFakeScoreByPlace(id);
        if (debug->debugWinPerfectRound && id == 0) currentRoundScore = 0;
    }
    SaveManager::Current().UpdatePlayerScoreOnRound(id, currentRoundScore);
    OnRoundScoreAdded.Invoke(id, addAmount, currentRoundScore);
}

void PlayerInfo::SetCurrentRoundScore(int newRoundScore) {
    currentRoundScore = newRoundScore;
    OnRoundScoreSet.Invoke(id, newRoundScore);
}

void PlayerInfo::ResetCurrentRoundScore(int newRoundScore) {
    currentRoundScore = newRoundScore;
    OnRoundScoreReset.Invoke(id, newRoundScore);
}

void PlayerInfo::AddToCurrentGameScore(int addAmount) {
    currentGameScore += addAmount;
    OnGameScoreAdded.Invoke(id, addAmount, currentGameScore);
}

void PlayerInfo::RestoreScores(int roundScore, int gameScore) {
    currentRoundScore = roundScore;
    currentGameScore = gameScore;
}

void PlayerInfo::SetCardsGlowing(float fadeInDelay, float fadeOutDelay, float stepDelay, float fadeDuration) const {
    const CardList& hand = playerController->HandCards();
    // With 13 cards, delays of 0.5, 1 and 0.1 and a fade of 0.2, end is 0.5 + 1.2 + 1 = 2.7. The
    // last card then starts at 0.5 with 2.0 left after its fade, the first at 1.7 with 0.8 left.
    const float end = fadeInDelay + static_cast<float>(std::ssize(hand) - 1) * stepDelay + fadeOutDelay;
    float start = fadeInDelay;
    // A card without a picture still uses up its step.
    for (auto card = hand.rbegin(); card != hand.rend(); ++card, start += stepDelay)
        if (const Ref<Card2D>& picture = (*card)->card2D)
            picture->AnimateGlowing(fadeDuration, start, end - (start + fadeDuration));
}
