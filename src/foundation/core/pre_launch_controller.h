#pragma once

#include "engine/core.h"

class DebugOnPrelauchScene;
class NewVersionPopup;

// Runs the launch scene: gives the remote variables a few seconds to arrive, then lets the version prompt decide when
// the main scene may begin.
class PreLaunchController : public Component {
public:
    void OnCreated() override;
    void OnFirstFrame() override;

    std::string launchScene;  // the main one
    Ref<NewVersionPopup> newVersionPopup;
    Ref<DebugOnPrelauchScene> debugOnPrelauchScene;

private:
    void CheckVersions() { StartRoutine(CheckVersionsRoutine()); }
    Routine CheckVersionsAfterDelay(float delay);
    Routine CheckVersionsRoutine();
    bool CheckForDebugWaitLoad() const;

    bool _versionCheckCompleted = false;
    double _startTime = 0;
};
