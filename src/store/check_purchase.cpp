#include "store/check_purchase.h"

#include "foundation/core/app_controller.h"
#include "round/powerups/choose_powerup_pack_view.h"
#include "round/powerups/points_blocker.h"
#include "round/screens/round_end_state_view.h"
#include "store/currency_manager.h"
#include "store/purchase_manager.h"
#include "store/screens/store_canvas.h"
#include "store/ui_store_controler.h"
#include "table/game_hearts_manager.h"
#include "table/table_cameras.h"

namespace {

// The camera on which the store lies above what the table shows now; null where any will do.
const char* NameOfCameraAtTable() {
    if (*PointsBlockerPowerUpView::IsActivePointBlockerButton || *RoundEndStateView::IsActive)
        return TableCameras::kRoundOver;
    const auto game = SceneObject::Find<GameHeartsManager>();
    return game && game->isPassActiveState() ? TableCameras::kOverlay : nullptr;
}

// The packs of power-ups stay open below it, and wait for the gems.
void OpenStoreAtTable(std::string_view source) {
    for (const Ref<PresentableCanvas>& dialog : SceneObject::FindAll<PresentableCanvas>())
        if (dialog && !dialog.As<ChoosePowerupPackView>()) Guard("closing a dialog", [&] { dialog->CloseDialog(); });
    Ref<Camera> camera;
    if (const char* name = NameOfCameraAtTable()) {
        camera = TableCameras::Find(name);
        if (!camera) return;
    }
    StoreCanvas::Show({}, {}, false, camera, std::string(source));
}

}  // namespace

int CheckPurchase::CostForQuantity(const PriceMap* prices, int quantity) {
    const unsigned* price = prices ? prices->Find(PurchaseManager::GemsCurrencyID) : nullptr;
    if (!price) return -1;
    return static_cast<int>(std::clamp<std::int64_t>(std::int64_t{*price} * quantity, -1, INT32_MAX));
}

PurchaseResult CheckPurchase::CheckFunds(int totalCost) {
    const bool enough = totalCost >= 0 && totalCost <= CurrencyManager::CurrentBalance();
    return enough ? PurchaseResult::Success() : PurchaseResult::InsufficientFunds();
}

void CheckPurchase::HandleError(std::string_view source) {
    if (AppController::State() == AppController::ApplicationState::GameInProgress) return OpenStoreAtTable(source);
    const auto store = std::make_shared<UIStoreControler>();
    store->SetupStore({}, std::string(source));
    _popupManager.ShowPopupWithClosePrevious(store);
}
