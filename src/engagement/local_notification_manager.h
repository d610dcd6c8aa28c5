#pragma once

#include "foundation/logging/log_utils.h"

// Reminders that the device shows while the game is closed. None is scheduled.
class LocalNotificationManager {
public:
    static void CreateSingleton() { LogUtils::Log("Initialize LocalNotificaton", "red"); }
};
