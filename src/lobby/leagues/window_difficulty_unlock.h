#pragma once

#include "lobby/leagues/league.h"
#include "lobby/leagues/league_emblem.h"
#include "tutorial/ftue_object_selected.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class ParticleSystem;
}

// Announces a league that has just opened.
class WindowDifficultyUnlock : public PresentableCanvas, public IFTUESelected {
public:
    static constexpr const char* TemplateId = "idWindowDifficultyUnlock";
    static void Build(SceneObject& root);

    // Calls back when it has closed.
    static Ref<WindowDifficultyUnlock> Show(Callback callback);
    void SetTier(Sprite tierIcon, std::string_view tierName, int diffPower);

    void OnFirstFrame() override;
    void CloseDialog() override { AnimateOut(); }
    void SetFtueStep(TypeFtueTextBlock typeFtueTextBlock, Callback actionComplete) override;
    Ref<SceneObject> GetObjectForSelected() const override { return nullptr; }
    Ref<Button> GetBtnOnSelectedObj() const override { return nullptr; }

    Event<> CollectClicked;

private:
    Routine IEnumShakeIcon();
    void Open();
    void OnCollectClick();

    LeagueEmblem _emblem;
    Ref<Label> _tierName;
    Ref<Button> _collectButton;
    std::vector<Ref<ParticleSystem>> lps;
};

struct WindowDifficultyUnlockPopupData : BaseUIPopupData {
    explicit WindowDifficultyUnlockPopupData(::League league) : League(std::move(league)) {}

    ::League League;
};

// The same, for the popup queue. Without a league it shows nothing.
class WindowDifficultyUnlockPopupController : public BaseUIPopup<WindowDifficultyUnlockPopupData> {
public:
    std::shared_ptr<WaitObject> ShowPopup() override;
    using BaseUIPopup::SetPopupData;
    void SetPopupData(const WindowDifficultyUnlockPopupData* data) override;

private:
    std::optional<WindowDifficultyUnlockPopupData> _popupData;
};
