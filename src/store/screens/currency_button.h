#pragma once

#include "ui/house/pieces.h"

// Shows the gems that the player has.
class CurrencyButton : public Component {
public:
    static CurrencyButton& AddTo(SceneObject& parent, const house::Box& box);

    void OnFirstFrame() override;
    void UpdateCurrency();

    Ref<Label> currencyLabel;
};
