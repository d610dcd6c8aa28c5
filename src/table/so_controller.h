#pragma once

#include "engine/core.h"
#include "table/global_game_value.h"
#include "table/style_cards.h"
#include "table/style_cards_2d.h"

// Holds the table's three configuration assets, across scene loads. A second one destroys its object.
class SOController : public Component {
public:
    static SOController& inst();  // made on first use if no scene has placed one

    void OnCreated() override;

    const StyleCards& styleCards = StyleCards::Standard();
    const StyleCards2D& styleCards2D = StyleCards2D::Standard();
    GlobalGameValue globalGameValue = GlobalGameValue::Load();
};
