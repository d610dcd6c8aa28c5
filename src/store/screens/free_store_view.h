#pragma once

#include "ui/dialogs/presentable_canvas.h"

struct ActivePerk;
namespace engine {
class Button;
class Label;
}  // namespace engine
namespace house {
struct Box;
}

// Two things to watch a video for. While experience is doubled, that one shows its time instead.
class FreeStoreView : public PresentableCanvas {
public:
    static constexpr const char* ExpNotActiveDescription = "Double XP for 1 hour!";
    static constexpr const char* ExpActiveDescription = "Double XP Renewal";

    static void Build(SceneObject& root);

    void Init(int gemsCount, std::shared_ptr<ActivePerk> boostExpPerk);
    void SetBonusExpState(std::shared_ptr<ActivePerk> boostExpPerk);
    void UpdateTimer();

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override { UpdateTimer(); }
    void CloseDialog() override;

    Event<> WatchForGemsClicked, WatchForExpClicked;
    Event<> DialogClosed;  // once, as it begins to close

private:
    void BuildGemOffer(SceneObject& offer);
    void BuildExperienceOffer(SceneObject& offer);

    Ref<Button> _watchForGemsButton, _watchForExpButton, _dismissButton;
    Ref<Label> _earnGemsText, _gemsCountText, _doubleExpDescription, _timeLeftText;
    Ref<SceneObject> _expExpampleContainer, _timerContainer, _watchIcon;
    std::shared_ptr<ActivePerk> _boostExpPerk;
};

// A plaque that counts down the doubled experience, and is hidden without it.
class DoubleExpTimer : public Component {
public:
    static void AddTo(SceneObject& parent, const house::Box& box);

    void OnFrame() override;

private:
    Ref<Label> _timer;
};
