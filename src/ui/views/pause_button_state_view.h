#pragma once

#include "foundation/audio/audio_clip_data.h"
#include "table/safe_area_controller.h"
#include "ui/views/ui_view.h"

struct HUDEventArgs;

// The button in the table's corner that opens the game's menu. It comes and goes with the game's HUD checks.
class PauseButtonStateView : public UIView {
public:
    static void Build(SceneObject& root);

    bool NeedSortOrder() const override { return false; }
    void Initialize() override;
    void Uninitialize() override;

    Ref<Button> pauseButton;
    AudioClipData pauseButtonClickedAudio = AudioClipData::Of(eAudioTypes::SFX_ui_pause);

private:
    void ActionTypeSafeArea(TypeSafeArea type);
    void OnHUDCheck(Sender sender, const HUDEventArgs& args);
    void OnPauseButtonClicked();

    Ref<SceneObject> rectButton;
    Tween _widening;
};
