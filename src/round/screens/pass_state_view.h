#pragma once

#include "foundation/audio/audio_clip_data.h"
#include "round/screens/round_screen_view.h"
#include "ui/house/buttons.h"

class ReDealPowerUpView;

// The panel over the table while the human chooses the cards to pass. Where there is nothing to choose (a round without
// passing or re-deal, a game resumed after its pass, a pass phase that is over already) it shows nothing and leaves.
class PassStateView : public RoundScreenView {
public:
    static void Build(SceneObject& root);

    void Initialize() override;
    void SetSortOrder(int sortOrder) override;
    Routine OnEnter(StateMachineCommandArgs args) override;
    Routine OnExit(StateMachineCommandArgs args) override;

    // The panel steps aside while a re-deal changes the hand.
    void ReDealStarted();
    void ReDealEnded();

    // The look alone, without a game.
    void OpenPanel();
    void ShowChoice(PassDirection direction, int cardAmount, int passCardCount);

private:
    void OnPassStateCheck(Sender, const PassStateEventArgs& args);
    void OnPassCardSelected(Sender, const PlayerPassCardSelectedEventArgs& args);
    void OnPassButtonClicked();
    void OnContinueButtonClicked();
    void OnResized();

    static bool IsPassOver();
    static bool HasChoice();
    bool IsReady() const;
    void Ask();
    void SetupReDeal();
    void ClosePanel(Callback closed);
    void SetPassButton(int cardAmount);
    void OnPassCompleted(bool isPass);
    void OnPanelClosed(bool isPass);
    void OnSkipPass();
    void FadePanel(float alpha);

    Ref<CanvasGroup> canvasGroup, fadeCanvasGroup;
    Ref<house::StockButton> passButton, continueButton;
    Ref<ReDealPowerUpView> redealPowerupView;
    Ref<Image> imgArrow;
    Ref<Label> passBigText;
    // Quiet, since the cards swish off just after it.
    AudioClipData passButtonClickedAudio{.volume = 0.5f, .audioClips = {"SFX_ui_generic_text_movement"}};
    Ref<SceneObject> tipsRectTransform;
    Ref<CanvasGroup> tipsSelectThisCard;

    int _selectedCardAmount = 0;  // cards can be picked before the panel is up
    bool _isAsking = false;       // the panel is up, and hasn't been answered
};
