#pragma once

#include "analytics/variable_manager.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

// The club's offer on a recharging challenge. There is no club for it to open.
class SubscriptionChallengeChargeButton : public Component {
public:
    SubscriptionChallengeChargeButton(Button& buyButton, Label& label) : _buyButton(buyButton), _label(label) {}

    void OnFirstFrame() override {
        const float share =
            VariableManager::GetVariable(ABTestPredefinedVariable::HeartsClubChallengeTimerReduction, 0.5f);
        _label->SetText(Format("JOIN TO RECHARGE CHALLENGES <color=#FCD937>{0}%</color> FASTER!", share * 100));
    }

private:
    Ref<Button> _buyButton;
    Ref<Label> _label;
};
