#pragma once

#include "foundation/core/singletons.h"
#include "table/global_game_value.h"
#include "table/style_cards.h"
#include "table/style_cards_2d.h"

// Holds the table's three configuration assets, across scene loads.
class SOController : public SceneSingleton<SOController> {
public:
    static SOController& inst() { return Instance(); }

    SOController();

    const StyleCards& styleCards;
    const StyleCards2D& styleCards2D;
    GlobalGameValue globalGameValue;
};
