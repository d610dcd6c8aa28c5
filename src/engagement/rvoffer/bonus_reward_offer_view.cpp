#include "engagement/rvoffer/bonus_reward_offer_view.h"

#include "engine/system/assets.h"
#include "engine/text/rich_text.h"
#include "foundation/audio/sound_manager.h"
#include "store/screens/store_cards.h"
#include "ui/house/house.h"
#include "ui/widgets/button_behaviours.h"

using namespace house;

namespace {

void ShowSample(RewardType type, int amount) {
    const RewardItemAssetData& look = *BonusRewardOfferConfig::Get().For(type, amount);
    Templates::Instantiate<BonusRewardOfferView>(BonusRewardOfferView::TemplateId)
        ->Show(look.iconSprite, look.rewardItemName, amount, {});
}

const Template viewTemplate(BonusRewardOfferView::TemplateId, BonusRewardOfferView::Build);
const Sample samples[] = {
    {BonusRewardOfferView::TemplateId, [](SceneObject&) { ShowSample(RewardType::Coins, 5); }},
    {"idBonusRewardOfferView/power-up", [](SceneObject&) { ShowSample(RewardType::PointBlocker, 1); }},
};

}  // namespace

const BonusRewardOfferConfig& BonusRewardOfferConfig::Get() {
    static Global<std::optional<BonusRewardOfferConfig>> config;
    if (!*config) config = Assets::Load<Json>("client_values")["BonusRewardOfferConfig"].As<BonusRewardOfferConfig>();
    return **config;
}

const RewardItemAssetData* BonusRewardOfferConfig::GetRewardAssetData(RewardType rewardType) const {
    for (const RewardItemAssetData& entry : rewardItemAssetDatas)
        if (entry.rewardType == rewardType) return &entry;
    return nullptr;
}

const RewardItemAssetData* BonusRewardOfferConfig::For(RewardType rewardType, int amount) const {
    if (rewardType != RewardType::Coins) return GetRewardAssetData(rewardType);
    const RewardItemAssetData *smallest = nullptr, *reached = nullptr;
    for (const RewardItemAssetData& heap : rewardItemAssetDatas) {
        if (heap.rewardType != RewardType::Coins) continue;
        if (!smallest || heap.maxAmount < smallest->maxAmount) smallest = &heap;
        if (heap.maxAmount <= amount && (!reached || heap.maxAmount >= reached->maxAmount)) reached = &heap;
    }
    return reached ? reached : smallest;
}

void BonusRewardOfferView::Build(SceneObject& root) {
    auto& view = root.Add<BonusRewardOfferView>();
    DialogPanel panel(root, {960, 680});
    const Vec2 middle{0, -274};
    AddTurningRays(panel.Object(), {{520, 520}, middle, anchor::Top}, color::Gold);
    view._rewardIcon = AddPicture(panel.Object(), {}, {{380, 340}, middle, anchor::Top});
    panel.Ribbon("BONUS!");
    view._rewardText = AddText(panel.Object(), "", type::Body(), Box::Band(80, 520, 70));

    auto buttons = panel.Buttons();
    StockButton& _watchButton = buttons.Primary("WATCH");
    _watchButton.SetSymbol("watch");
    _watchButton.onClick.Add(&view, [&view] { view.WatchAdClicked.Invoke(); });
    StockButton& _collectButton = buttons.Primary("COLLECT");
    _collectButton.onClick.Add(&view, [&view] { view.CollectClicked.Invoke(); });
    _collectButton.Object().SetActive(false);
    _watchButton.Object().SetSize(Horizontal, 500);

    StockButton& close = panel.CloseButton();
    const Callback dismiss = [&view] { view.DismissClicked.Invoke(); };
    root.Add<DismissButton>(close, close.Object(), 0).Click.Add(&view, dismiss);
    view.TakeBackKey(dismiss);
}

void BonusRewardOfferView::Show(const std::string& icon, const std::string& rewardName, int rewardsCount,
                                Callback callback) {
    _rewardIcon->sprite = icon;
    // Pure red shouts on paper.
    _rewardText->SetText(
        ReplaceAll(Format(GetRewardTextPattern, EscapeTags(rewardName), rewardsCount), "=red", "=#C21E40"));
    completionHandler = std::move(callback);
    AnimateIn();
    SoundManager::PlaySound("DialogOpen");
    _rewardIcon->Object().SetScale(0.5f);
    Tween::Scale(_rewardIcon->Object(), 1, 0.5f).With(Ease::OutBack).InRealTime();
}

void BonusRewardOfferView::CloseDialog() {
    AnimateOut();
    if (const Callback closed = std::exchange(completionHandler, {})) closed();
}
