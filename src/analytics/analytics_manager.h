#pragma once

#include <string_view>

// The game's side of analytics. There is no provider to send anything to.
class AnalyticsManager {
public:
    static void SendAnalyticsSkillCheckRound(bool /*isCorrect*/, std::string_view /*cards*/) {}
};
