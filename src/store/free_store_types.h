#pragma once

#include "engine/core.h"

// Flags: what a visit to the free store came to.
NAMED_ENUM(FreeStuffDialogResult, None = 0, Coins = 1, XP = 2, OfferWall = 4, Dismissed = 8);
NAMED_ENUM(FreeStuffStuffDialogType, Legacy, OfferWall, NoOfferWall);

struct FreeStuffStoreTypeExtensions {
    // Its name in analytics events.
    static const char* Identifier(FreeStuffStuffDialogType type) {
        switch (type) {
            case FreeStuffStuffDialogType::Legacy: return "Legacy";
            case FreeStuffStuffDialogType::OfferWall: return "OW";
            case FreeStuffStuffDialogType::NoOfferWall: return "noOW";
        }
        return "Unknown";
    }
};
