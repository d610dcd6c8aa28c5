#pragma once

#include "lobby/experience/after_game_window.h"
#include "ui/widgets/presenters.h"

namespace engine {
class CanvasGroup;
class Label;
class ParticleSystem;
}  // namespace engine

// A new level and its gems, which came with the experience.
class PlayerLevelUpView : public AfterGameWindow {
public:
    static constexpr const char* TemplateId = "idWindowPlayerLevelUp";
    static void Build(SceneObject& root);

    PlayerLevelUpView() : AfterGameWindow(AdManager::RewardedAdLocation::OFFER_LEVELUP_COINS) {}

    static int GemsForLevel();

    // `actionOk` runs once, when it is collected.
    void Show(int lvl, int exp, Callback actionOk);

private:
    void BuildStars(SceneObject& parent);
    void OnAdsWatched(bool success, int amount) override;
    void SetWaitingForVideo(bool waiting) override;
    void OfferVideo(bool offered);
    void RaiseStars();
    void OnCollectClickOk();

    Callback _actionOk;
    Ref<Label> _levelText, rewardedText, rewardedAdsText;
    Ref<SceneObject> _bigStar;
    std::vector<Ref<SceneObject>> _stars;
    std::vector<Ref<ParticleSystem>> _particles;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Button> _skipAdButton, _adsBtn, _collectBtn;
    int reward = 2, adsReward = 2;
};

struct IPlayerLevelUpDataModel {};
class PlayerLevelUpPresenter : public BasePresenter<IPlayerLevelUpDataModel, PlayerLevelUpView> {};
