#include "store/screens/currency_button.h"

#include "foundation/core/notification_manager.h"
#include "store/currency_manager.h"
#include "ui/widgets/labels.h"

using namespace house;

CurrencyButton& CurrencyButton::AddTo(SceneObject& parent, const Box& box) {
    SceneObject& panel = AddNightPanel(parent, box).Object();
    AddPicture(panel, "gem", {{88, 88}, {30, 0}, anchor::Left});
    auto& counter = panel.Add<CurrencyButton>();
    counter.currencyLabel =
        AddText(panel, "", type::Number().Colored(color::OnNight), {{-92, 60}, {30, 2}, anchor::Centre, {1, 0}});
    return counter;
}

void CurrencyButton::OnFirstFrame() {
    UpdateCurrency();
    NotificationManager::AddObserver(CurrencyManager::BalanceUpdatedNotification, this,
                                     [this](const Notification&) { UpdateCurrency(); });
}

void CurrencyButton::UpdateCurrency() {
    SetTextOnOneLine(*currencyLabel, ToText(CurrencyManager::CurrentBalance()), 50);
}
