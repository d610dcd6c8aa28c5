#pragma once

// Seconds played in this round and in the whole game.
class RoundAndGameTimer {
public:
    void Update();
    int GetRoundTime() const { return static_cast<int>(currentRoundTime); }
    int GetGameTime() const { return static_cast<int>(currentGameTime); }
    void SetRoundTime(int seconds) { currentRoundTime = static_cast<float>(seconds); }
    void SetGameTime(int seconds) { currentGameTime = static_cast<float>(seconds); }

    bool showDebug = false;  // logs both every three seconds

private:
    float currentRoundTime = 0, currentGameTime = 0, debugTime = 0;
};
