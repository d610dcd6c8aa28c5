#pragma once

#include "backend/catalog_records.h"
#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

struct RewardItemAssetData {
    RewardType rewardType{};
    std::string iconSprite, rewardItemName;
    int maxAmount = 1;
    JSON_FIELDS(rewardType, iconSprite, rewardItemName, maxAmount)
};

// The picture and name of each kind of bonus.
struct BonusRewardOfferConfig {
    static const BonusRewardOfferConfig& Get();

    const RewardItemAssetData* GetRewardAssetData(RewardType rewardType) const;  // the first, or null
    // For gems, the largest heap that the amount reaches, or else the smallest.
    const RewardItemAssetData* For(RewardType rewardType, int amount) const;

    std::vector<RewardItemAssetData> rewardItemAssetDatas;
    JSON_FIELDS(rewardItemAssetDatas)
};

class BonusRewardOfferView : public PresentableCanvas {
public:
    static constexpr const char* TemplateId = "idBonusRewardOfferView";
    static constexpr const char* GetRewardTextPattern =
        "Watch video and get <color=red><size=50>{1}</size></color> {0}";

    static void Build(SceneObject& root);
    // The callback is called as soon as it begins to close.
    void Show(const std::string& icon, const std::string& rewardName, int rewardsCount, Callback callback);
    void CloseDialog() override;

    Event<> DismissClicked, WatchAdClicked, CollectClicked;

private:
    Ref<Image> _rewardIcon;
    Ref<Label> _rewardText;
};
