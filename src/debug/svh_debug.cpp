/*
 * Makes up scores that put the human, in seat 0, into a chosen place from 0 to 3.
 */
#include "debug/svh_debug.h"

#include "game/model/game_data.h"

void SVHDebug::SetPlace(int place) {
    _place = place;
    hardPlace = place != -1;
}

int SVHDebug::GetFakeScoreByPlace(int seat) const {
    if (_place < 0 || _place > 3 || seat < 0 || seat > 3) return 0;
    const int endScore = GameData::currentGameInfoForPlay->maxScore;
    const auto share = [&](float fraction) { return static_cast<int>(fraction * static_cast<float>(endScore)); };

    // Only the loser passes the end score: the human if place 3 is chosen, otherwise seat 3.
    const int loser = _place == 3 ? 0 : 3;
    if (seat == loser) return endScore + 5;
    if (_place == 3) {
        // The ranges don't overlap, so seats 1 to 3 keep their order.
        constexpr std::pair<float, float> kRanges[] = {{0.01f, 0.05f}, {0.15f, 0.25f}, {0.35f, 0.55f}};
        return share(Random::Range(kRanges[seat - 1].first, kRanges[seat - 1].second));
    }
    // The human changes places with the seat of that number.
    const int place = seat == 0 ? _place : seat == _place ? 0 : seat;
    // For place 2 and an end score of 100, seats 0, 1 and 2 get 50, 25 and 0.
    return share(0.25f * static_cast<float>(place));
}
