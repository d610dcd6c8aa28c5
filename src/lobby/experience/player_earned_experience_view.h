#pragma once

#include "lobby/experience/after_game_window.h"

class IPowerupManager;
namespace engine {
class Image;
class Label;
}  // namespace engine

// The part of the bar's way that lies within one level.
struct InfoAddExp {
    int lvl = 1;
    bool fullAdded = false;  // it reaches the threshold
    int exp = 0;             // at its end
    int maxExp = 1;
    bool showed = false;  // its level-up
    int startExp = 0;     // how far the bar has come
};

// The experience that a game has earned. What is owed is granted at once; the bar only shows it, and opens the level-up
// window at each level on its way. The power-ups that have been earned are unlocked as it closes.
class PlayerEarnedExperienceView : public AfterGameWindow {
public:
    static constexpr const char* TemplateId = "idPlayerEarnedExperience";
    static constexpr const char* DelayBeforeEarnedExtraXpKey = "DelayBeforeEarnedExtraXp";
    static void Build(SceneObject& root);

    PlayerEarnedExperienceView() : AfterGameWindow(AdManager::RewardedAdLocation::OFFER_XP_BONUS) {}

    // Calls back once, when it closes. The first place is 0.
    void Setup(Callback actionAfterEndAddExp, int place, int addExp);
    void ShowLevelUp(int lvl, int exp, Callback actionOk);
    void SetButtonsActive(bool active);

    void OnCreated() override;

    // For trying the bar out: nothing is granted.
    void AddTEstExp() { CreateListInfoAddExp(testExp); }
    void TEstShowCurrentIndex() { StartRoutine(ShowCurrentIndex()); }
    int testExp = 0;

private:
    friend struct ExperienceSample;

    void BuildRows();
    void BuildTotal();
    void BuildBar();
    void BuildClubCard(SceneObject& screen);

    void ShowClubBonus(int bonus);
    void ShowTotal();
    void FitPanel();
    void UpdateSubscriptionButton();

    void Earn(int more);
    void Grant(int amount, int onBar);
    void CreateListInfoAddExp(int amount);
    void ShowCurrentProgress(float delay);
    Routine FollowChain(float delay);
    Routine ShowCurrentIndex();
    void SetFilling(float share);

    void OnAdsWatched(bool success, int amount) override;
    void SetWaitingForVideo(bool waiting) override;
    void OnSubscriptionActivate();
    void OnContinueClicked();
    void OnGameEnd();
    void UnlockNextPowerUp();
    void CloseView();

    std::vector<InfoAddExp> listInfoAddExp;  // only the last is not full
    Callback _actionAfterEndAddExp;

    Ref<SceneObject> _panel, _rows, _bonusExpContainer, _clubBonusContainer, _doubleExpBudge, _levelStar;
    Ref<SceneObject> _buttonsContainer, _subscriptionBtnContainer;
    std::array<Ref<SceneObject>, 2> _sprigs;
    Ref<Label> _placeText, _expPlace, _bonusExpCountText, _subscriptionBonusXpText, _totalExpReward, _levelText;
    Ref<Image> _placeIcon, _normalExpSlider, _extraExpSlider, _extraExpFillImage, _highlight;
    Ref<Button> _continueButton, _adsButton;
    float _fullFillTime = 2;

    Ref<IPowerupManager> _powerupManager;
    RoutineHandle _progress;
    std::size_t currentIndexInBigList = 0;
    int totalAddExp = 0, corePlace = 0;
    int _notOnBar = 0;  // of what has been granted
    bool doubleXpTaken = false, _subscriptionBonusAdded = false, _ending = false;
};
