#pragma once

#include "engine/core.h"

namespace season {

// The player's own count of gems, power-ups, experience, medals, crowns and statistics. It lives through all runs of
// the game, and counts from what was played, shown and tapped, never from the game's own sums.
class Ledger : public Trackable {
public:
    Ledger();
    ~Ledger() override;

    // A new program stands, and its first scene is about to be loaded.
    void OnStart();
    void AfterFrame();
    // A finger has come down on this control, with these words on it, and lifts before the next frame.
    void OnTap(SceneObject& control, std::string_view words);
    // The program is about to end.
    void OnEnd(bool isKilled);

    // Something has been paid for with money, and hasn't come yet. It may take a minute and a half.
    bool AwaitsDelivery() const;
    // In the lobby, once all that was pending has reached the cloud: a line for each count from which the game
    // differs. Each difference is told once.
    std::vector<std::string> Audit();

private:
    struct Office;
    std::unique_ptr<Office> _office;
};

}  // namespace season
