#include "engagement/rvoffer/rv_offer_popup_controller.h"

#include "engagement/rvoffer/bonus_reward_offer_controller.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/logging/log_channels.h"
#include "tutorial/ftue_manager.h"

namespace {

constexpr float kProposalDelay = 0.5f;

}  // namespace

void RVOfferPopupController::CheckIsCanBeShown(IUIPopupManager& popupManager) {
    const Ref<BonusRewardOfferController> offer = *BonusRewardOfferController::Instance;
    ServiceLogCommand::Instance().AddLog(
        Format("BonusRewardOfferController ShouldWeShowOffer = {0}  IsFtueNow Must be False = {1}",
               offer->ShouldWeShowOffer(), FtueManager::IsFtueNow()));
    _proposal.Cancel();
    if (FtueManager::IsFtueNow() || !NetCheckerManager::InternetConnectonIsAvalible()) return;
    _proposal = Timers::After(this, kProposalDelay, [this, offer, queue = Ref<IUIPopupManager>(popupManager)] {
        if (offer->ShouldWeShowOffer()) queue->ShowPopup(this);
    });
}

std::shared_ptr<WaitObject> RVOfferPopupController::ShowPopup() {
    const auto wait = std::make_shared<WaitForDialogResult>();
    (*BonusRewardOfferController::Instance)->ShowPopup([wait] { wait->Complete(); });
    return wait;
}

void RVOfferPopupController::ClosePopup() { (*BonusRewardOfferController::Instance)->OnDismissClicked(); }
