#pragma once

#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_utils.h"

class IStatisticsManager;

NAMED_ENUM(EnumInitializationState, awaiting, locked, initialization, runned);

struct TournamentLog : LogicLogCommponent<TournamentLog> {
    bool ShowInDebugLog() const override { return true; }
    EnumFeatureType FeatureType() const override { return EnumFeatureType::tournament; }
};

// The weekly tournaments, which are locked.
class TournamentManager : public SceneSingleton<TournamentManager> {
public:
    static TournamentManager& CreateSingleton(IStatisticsManager&) {
        LogUtils::Log("Initialize Tournament", "red");
        return Instance();
    }

    EnumInitializationState InitializationState() const { return EnumInitializationState::locked; }
    bool IsJoinedToTournament() const { return false; }
    int PlayerScoreInTournmanet() const { return 0; }  // with the last game's points
    int LastAddedScoreInTournmanet() const { return 0; }
};
