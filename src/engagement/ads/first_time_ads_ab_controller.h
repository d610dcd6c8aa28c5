#pragma once

#include "engine/core.h"

class IStatisticsManager;

// Keeps interstitials and the banner from a new player. Each has a remote variable: "9.0" is from the tenth game on,
// "0.3" after the first game's third round.
class FirstTimeAdsABController : public Trackable {
public:
    static constexpr int DefaultGameCount = 2, DefaultRoundCount = 0;  // for a variable that can't be read

    void Initialize(IStatisticsManager& statisticsManager);
    void CheckVariable();

    bool IsFirstShowRoundValid() const { return IsFirstShowRoundValidImpl(_interstitials); }
    bool IsBannerFirstShowRoundValid() const { return IsFirstShowRoundValidImpl(_banner); }

private:
    struct Threshold {
        std::int64_t gameCount = 0;  // the first game is 1
        int roundCount = 0;
    };

    static std::optional<Threshold> ParseConfig(std::string_view text);
    static Threshold CheckVariableInner(std::string_view text, std::string_view kind);
    bool IsFirstShowRoundValidImpl(Threshold threshold) const;

    Threshold _interstitials, _banner;
    Ref<IStatisticsManager> _statisticsManager;
};
