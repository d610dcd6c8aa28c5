#pragma once

#include "store/reward.h"
#include "ui/dialogs/popup_manager.h"

class CollectRewardView;

struct CollectRewardPopupData : BaseUIPopupData {
    explicit CollectRewardPopupData(std::shared_ptr<::Reward> reward) : Reward(std::move(reward)) {}

    std::shared_ptr<::Reward> Reward;
};

// Shows a reward, and grants it when the player collects it, or when its dialog or the game ends without that. It never
// queues itself.
class CollectRewardPopupController : public BaseUIPopup<CollectRewardPopupData> {
public:
    using BaseUIPopup::SetPopupData;

    CollectRewardPopupController();

    // Next after the popup that offered the video. If that was closed under it, the queue may have come to rest.
    static void QueueAfterVideo(std::shared_ptr<Reward> reward, bool isOfferOpen);

    int GetPriority() const override { return -1; }
    std::shared_ptr<WaitObject> ShowPopup() override;
    void SetPopupData(const CollectRewardPopupData* data) override;
    void ClosePopup() override;

private:
    void PayAtQuit();

    std::optional<CollectRewardPopupData> _popupData;
    Ref<CollectRewardView> _view;
};
