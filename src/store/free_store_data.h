#pragma once

#include "engine/system/json.h"

// What a video earns in one variant of the free store.
struct FreeStoreData {
    int HardCurrency = 0;   // gems
    int DoubleExpTime = 0;  // minutes
    JSON_FIELDS(HardCurrency, DoubleExpTime)
};
