#pragma once

#include "store/screens/store_item_button.h"

// Small parts for any card or screen that has to do with buying. No screen has one yet.

struct OfferCustomData;
class XPBonusReward;

// Its object's button opens the store, and is dead until that has closed.
class StoreButton : public Component {
public:
    void OnFirstFrame() override;
    void ShowStore();

private:
    void EnableButton();
};

// Its object's button asks for earlier purchases to be delivered again.
class RestorePurchaiseButton : public Component {
public:
    void OnCreated() override;
    void RestorePurchaiseButtonPress();
};

// The card of an offer that sells nothing, but opens a web address.
class UrllOfferButton : public StoreItemButton {
public:
    void OnFirstFrame() override;
    void PurchaseProduct() override;

    Ref<Label> buttonLabel;

private:
    std::string urlToOpen;
};

// The price of another product, to set an offer's against. Either label may be absent.
class OldOfferPriceText : public Component {
public:
    void OnFirstFrame() override;

    std::string oldOfferID;
    Ref<Label> oldPriceLabel, oldPriceLabelPro;
};

// One of an offer's two bonus texts; hidden if that one is empty. Either label may be absent.
class StoreBonusLabel : public Component {
public:
    std::optional<std::string> CheckForBonusText(const OfferCustomData& data) const;  // none if both are empty
    void UpdateBonusLabel(const OfferCustomData& data);
    void SetBonusText(std::string_view text);

    Ref<Label> bonusTextPro, bonusText;
    std::string bonusTextFormat = "{0}";  // a backslash and an n break the line
    bool useText2 = false;
};

class StoreDiscountLabel : public Component {
public:
    void SetDiscountText(const std::optional<std::string>& discountText);  // none hides it

    Ref<Label> bannerLabel;
    bool singleLine = false;
};

// How many whole hours of double experience a reward is.
class XPRewardControl : public Component {
public:
    void SetReward(std::shared_ptr<XPBonusReward> reward);
    void UpdateReward();

    Ref<Label> _rewardLabel;

private:
    std::shared_ptr<XPBonusReward> _reward;
};
