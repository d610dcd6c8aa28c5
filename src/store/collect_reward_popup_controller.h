#pragma once

#include "store/reward.h"
#include "ui/dialogs/idle_popup.h"

struct CollectRewardPopupData : BaseUIPopupData {
    explicit CollectRewardPopupData(std::shared_ptr<::Reward> reward) : Reward(std::move(reward)) {}

    std::shared_ptr<::Reward> Reward;
};

class CollectRewardPopupController : public IdlePopup<CollectRewardPopupData> {};
