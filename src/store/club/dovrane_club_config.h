#pragma once

#include "engine/system/json.h"

// The club's products, by their ids in the catalog.
struct DovraneClubConfig {
    std::string basicIAP, newPlayerSale, resubscriptionSale;
    JSON_FIELDS(basicIAP, newPlayerSale, resubscriptionSale)
};
