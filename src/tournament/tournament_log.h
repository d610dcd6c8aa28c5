#pragma once

#include "foundation/logging/log_channels.h"

namespace Tournament {

struct TournamentLog : LogicLogCommponent<TournamentLog> {
    bool ShowInDebugLog() const override { return true; }
    EnumFeatureType FeatureType() const override { return EnumFeatureType::tournament; }
};

inline const TournamentLog& TournamentTrace() { return TournamentLog::Instance(); }

struct TournamentAnalyticsLog : LogicLogCommponent<TournamentAnalyticsLog> {
    bool ShowInDebugLog() const override { return true; }
    EnumFeatureType FeatureType() const override { return EnumFeatureType::tournament; }
};

}  // namespace Tournament
