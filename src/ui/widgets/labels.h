#pragma once

#include "engine/core.h"

namespace engine {
class Label;
}

// For a label that must stay on its line: it shrinks from that size to three quarters of it, and is then squeezed.
void SetTextOnOneLine(Label& label, std::string_view text, float size);

// Counts down on its label, if it has one, and ends on "Ready".
class CountdownTimer : public Component {
public:
    Duration timeRemaining() const { return finishTime - Clock::UtcNow(); }  // negative after the end
    void SetTimeRemaining(Duration remaining);
    bool DisableUpdate() const { return disableUpdate; }
    void SetDisableUpdate(bool state) { disableUpdate = state; }
    void RestartTimer() { disableUpdate = false; }

    void OnFrame() override;

    UtcTime finishTime;
    Ref<Label> countLabelPro;
    bool isLessHourPattern = false;  // minutes and seconds in the last hour
    std::string formatTimePatternDefault = "{0}:{1:D2}:{2:D2}";
    std::string formatTimePatternDayHour = "{0}D:{1}H";
    std::string formatTimePatternLessHour = "{0:D2}M:{1:D2}S";

private:
    std::string TextFor(std::int64_t seconds) const;

    bool disableUpdate = false;
    std::int64_t lastValue = -1;
};

class CoinRewardLabel : public Component {
public:
    void SetAmount(std::int64_t amount);

    Ref<Label> coinLabel;
};

// Writes the game's version on the label beside it.
class BundleVersionLabel : public Component {
public:
    std::string GetVersion() const;
    void OnFirstFrame() override;

    std::string versionPrefixText;
};
