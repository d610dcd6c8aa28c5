#pragma once

#include "ui/dormant/menu_panel_view.h"

// Holds the game for as long as it is on screen, whichever way it leaves.
class PauseMenuStateView : public MenuPanelView {
public:
    static constexpr const char* PauseMenuAnimationID = "PauseMenu";

    static void Build(SceneObject& root);

    bool NeedSortOrder() const override { return false; }
    Routine OnEnter(StateMachineCommandArgs args) override;
    Routine OnExit(StateMachineCommandArgs args) override;

    AudioClipData cancelButtonClickedAudio = AudioClipData::Of(eAudioTypes::SFX_ui_pause_resume);

private:
    void OnCancelButtonClicked();

    Ref<Button> cancelButton;
    bool shouldPauseGame = true;
};

// A cover for loading. Whoever fades it reads the two flags to know when that is over.
class LoadingScreenView : public UIView {
public:
    static constexpr const char* loadingAnimatorFadeInBool = "playIntro";
    static constexpr const char* loadingAnimatorFadeOutBool = "playOutro";

    static void Build(SceneObject& root);

    bool HasMoveInAnimation() const override { return false; }
    bool HasMoveOutAnimation() const override { return false; }

    void FadeIn();
    void FadeOut();
    void OnFadeInFinished();
    void OnFadeOutFinished();
    void FinishFadeIn() { FadeInFinished = true; }
    void OnContinueLoading() { FadeInFinished = FadeOutFinished = true; }
    void OnActivateScreen() { loadingScreen->SetActive(true); }
    void OnDeactivateScreen() { loadingScreen->SetActive(false); }
    void PlayLoadingAudio();
    void StopLoadingAudio();

    bool FadeInFinished = false, FadeOutFinished = false;

private:
    Ref<SceneObject> loadingScreen;
    AudioClipData loadingAudio = AudioClipData::Of(eAudioTypes::SFX_ui_loadscreen_loop);
};
