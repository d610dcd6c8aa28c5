#include "store/dormant/store_widgets.h"

#include "backend/offer_records.h"
#include "backend/play_fab_manager.h"
#include "engine/system/system.h"
#include "engine/text/rich_text.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "store/purchase_manager.h"
#include "store/reward.h"
#include "store/store_manager.h"
#include "store/ui_store_controler.h"
#include "ui/dialogs/stock_dialogs.h"

void StoreButton::OnFirstFrame() { Object().Get<Button>()->onClick.Add(this, &StoreButton::ShowStore); }

void StoreButton::ShowStore() {
    if (!PlayFabManager::IsSafeToMakeRequest())
        return InfoDialog::ShowFeatureOffline("StoreButton", "!PlayFabManager.IsSafeToMakeRequest");
    Object().Get<Button>()->SetInteractable(false);
    UIStoreControler::ShowMainStoreCanvas(Bind(this, &StoreButton::EnableButton));
}

void StoreButton::EnableButton() { Object().Get<Button>()->SetInteractable(true); }

void RestorePurchaiseButton::OnCreated() {
    Object().Get<Button>()->onClick.Add(this, &RestorePurchaiseButton::RestorePurchaiseButtonPress);
}

void RestorePurchaiseButton::RestorePurchaiseButtonPress() { PurchaseManager::RestorePurchase(); }

void UrllOfferButton::OnFirstFrame() {
    const auto data = PlayFabManager::GetOfferCustomData(itemInstance ? &*itemInstance : nullptr);
    if (!data || !data->openUrl) return;
    urlToOpen = data->openUrl->url;
    buttonLabel->SetPlainText(data->openUrl->buttonText);
}

void UrllOfferButton::PurchaseProduct() { System::OpenUrl(urlToOpen); }

void OldOfferPriceText::OnFirstFrame() {
    const std::string price = StoreManager::PriceText(oldOfferID);
    for (const Ref<Label>& label : {oldPriceLabel, oldPriceLabelPro})
        if (label) label->SetPlainText(price);
}

std::optional<std::string> StoreBonusLabel::CheckForBonusText(const OfferCustomData& data) const {
    if (data.bonusText.empty() && data.bonusText2.empty()) return std::nullopt;
    return useText2 ? data.bonusText2 : data.bonusText;
}

void StoreBonusLabel::UpdateBonusLabel(const OfferCustomData& data) {
    const std::string text = CheckForBonusText(data).value_or("");
    Object().SetActive(!text.empty());
    if (!text.empty()) SetBonusText(text);
}

void StoreBonusLabel::SetBonusText(std::string_view text) {
    for (const Ref<Label>& label : {bonusTextPro, bonusText})
        if (label) label->SetText(Format(ReplaceAll(bonusTextFormat, "\\n", "\n"), EscapeTags(text)));
}

void StoreDiscountLabel::SetDiscountText(const std::optional<std::string>& discountText) {
    Object().SetActive(discountText.has_value());
    if (discountText) bannerLabel->SetPlainText(singleLine ? ReplaceAll(*discountText, "\n", " ") : *discountText);
}

void XPRewardControl::SetReward(std::shared_ptr<XPBonusReward> reward) {
    _reward = std::move(reward);
    UpdateReward();
}

void XPRewardControl::UpdateReward() { _rewardLabel->SetText(Format("{0} HRS", _reward->amount() / 60)); }
