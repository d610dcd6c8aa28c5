#include "store/collect_reward_popup_controller.h"

#include "foundation/audio/sound_manager.h"
#include "store/screens/store_cards.h"
#include "ui/dialogs/presentable_canvas.h"
#include "ui/house/house.h"

using namespace house;

class CollectRewardView : public PresentableCanvas {
public:
    static constexpr const char* kTemplateId = "idCollectRewardsView";

    static void Build(SceneObject& root) {
        auto& view = root.Add<CollectRewardView>();
        root.Add<PlaySoundOnAwake>("RewardShown");
        DialogPanel panel(root, {920, 680});
        AddTurningRays(panel.Object(), {{520, 520}, {0, -274}, anchor::Top}, color::Gold);
        panel.Ribbon("YOUR REWARD", 760);
        Clip& opening = *panel.Motion().State("Show").clip;
        const auto add = [&](Sprite picture, Ref<SceneObject>& container, Ref<Label>& amount) {
            container = AddBox(panel.Object(), "Reward");
            SceneObject& image = AddPicture(*container, picture, {{380, 330}, {0, -274}, anchor::Top}).Object();
            opening.Scale(image, {{0, 0.4f}, {0.34f, 1, Ease::OutBack}});
            amount = AddText(*container, "", type::Number(104), Box::Band(110, 506, 60));
        };
        add("gems_2", view._gemRewardContainer, view._gemsCountText);
        add("xp_double", view._doubleExpRewardContainer, view._doubleExpTimeText);
        add("bundle_redeal_small", view._reDealContainer, view._reDealCountText);
        add("bundle_points_blocker_small", view._pointBlockerContainer, view._pointBlockerCountText);
        view._collectButton = panel.Buttons().Primary("COLLECT").Sparkling();
    }

    void OnCreated() override {
        PresentableCanvas::OnCreated();
        AllOff();
        _collectButton->onClick.Add(this, &CollectRewardView::Collect);
    }

    void Show(std::shared_ptr<Reward> reward, Callback handler = {}) {
        _reward = std::move(reward);
        completionHandler = std::move(handler);
        switch (_reward->type) {
            case RewardType::Coins: ShowLoadCoinReward(); break;
            case RewardType::XPBonus: ShowExpReward(); break;
            case RewardType::ReDeal: ShowReDeal(); break;
            case RewardType::PointBlocker: ShowPointBlocker(); break;
            default: break;
        }
        AnimateIn();
    }

    // The reward is earned already: whoever goes without a tap gets it too.
    void CloseDialog() override {
        Pay();
        AnimateOut();
    }
    void OnDestroyed() override { Pay(); }

private:
    void Collect() {
        SoundManager::PlaySound("RewardCollected");
        CloseDialog();
    }
    void Pay() {
        if (const auto reward = std::exchange(_reward, nullptr))
            Guard("collecting a reward", [&] { reward->Collect(); });
    }

    void AllOff() {
        for (const auto& container :
             {_reDealContainer, _gemRewardContainer, _doubleExpRewardContainer, _pointBlockerContainer})
            container->SetActive(false);
    }
    void ShowPanel(SceneObject& container, Label& label, std::string_view format, int amount) {
        AllOff();
        container.SetActive(true);
        label.SetText(Format(format, amount));
    }
    void ShowLoadCoinReward() { ShowPanel(*_gemRewardContainer, *_gemsCountText, "+{0}", _reward->amount()); }
    void ShowExpReward() {
        ShowPanel(*_doubleExpRewardContainer, *_doubleExpTimeText, "{0} HR", _reward->amount() / 60);
    }
    void ShowReDeal() { ShowPanel(*_reDealContainer, *_reDealCountText, "+{0}", _reward->amount()); }
    void ShowPointBlocker() { ShowPanel(*_pointBlockerContainer, *_pointBlockerCountText, "+{0}", _reward->amount()); }

    Ref<Button> _collectButton;
    Ref<SceneObject> _reDealContainer, _gemRewardContainer, _doubleExpRewardContainer, _pointBlockerContainer;
    Ref<Label> _gemsCountText, _doubleExpTimeText, _reDealCountText, _pointBlockerCountText;
    std::shared_ptr<Reward> _reward;
};

namespace {

Ref<CollectRewardView> ShowView(std::shared_ptr<Reward> reward) {
    const auto view = TemplateRegistry::GetNewObjectByType<CollectRewardView>(CollectRewardView::kTemplateId);
    view->Show(std::move(reward));
    return view;
}

// For a player without an account, who can't be paid.
struct SampleGems : CoinReward {
    using CoinReward::CoinReward;
    void Collect() override {}
};

const Template viewTemplate(CollectRewardView::kTemplateId, CollectRewardView::Build);
const Sample rewardSamples[] = {
    {CollectRewardView::kTemplateId, [](SceneObject&) { ShowView(std::make_shared<SampleGems>(3)); }},
    {"CollectDoubleExperience", [](SceneObject&) { ShowView(std::make_shared<XPBonusReward>(60)); }},
};

}  // namespace

CollectRewardPopupController::CollectRewardPopupController() {
    // Not in OnQuit, which may still queue the reward of a video that was watched.
    Program::OnSuspending().Add(this, [this] {
        if (Program::WantsToQuit()) PayAtQuit();
    });
}

void CollectRewardPopupController::PayAtQuit() {
    ClosePopup();
    const auto waiting = std::exchange(_popupData, std::nullopt);
    if (waiting && waiting->Reward) waiting->Reward->Collect();
}

void CollectRewardPopupController::QueueAfterVideo(std::shared_ptr<Reward> reward, bool isOfferOpen) {
    const auto popup = std::make_shared<CollectRewardPopupController>();
    popup->SetPopupData(CollectRewardPopupData(std::move(reward)));
    PopupManager& queue = *PopupManager::Instance();
    isOfferOpen ? queue.SetPopupAtFirst(popup) : queue.ShowPopup(popup);
}

std::shared_ptr<WaitObject> CollectRewardPopupController::ShowPopup() {
    if (!_popupData || !_popupData->Reward) return nullptr;
    _view = ShowView(std::exchange(_popupData, std::nullopt)->Reward);
    return _view->Ended();
}

void CollectRewardPopupController::SetPopupData(const CollectRewardPopupData* data) {
    _popupData = data ? std::optional(*data) : std::nullopt;
}

void CollectRewardPopupController::ClosePopup() {
    if (_view) _view->CloseDialog();
}
