#pragma once

#include "foundation/core/net_checker_manager.h"
#include "ui/widgets/activity_overlay.h"

// Finds out behind a spinner whether the back end can be reached. The spinner has gone when the answer comes.
inline void ProbeNetwork(std::function<void(bool online)> answer, Ref<Camera> camera = nullptr) {
    NetCheckerManager::CheckNetUpdateWithCallbackStatic(
        [done = ShowActivity(std::move(camera)), answer = std::move(answer)](bool online) {
            done();
            answer(online);
        });
}
