#pragma once

#include "engine/ui/label.h"
#include "foundation/audio/audio_clip_data.h"
#include "round/screens/round_screen_view.h"

// The banner that names a round while its cards are dealt. It leaves by itself, and brings up the pass screen.
class RoundStartStateView : public RoundScreenView {
public:
    static void Build(SceneObject& root);

    void OnCreated() override { startHidePos = modalRound->LocalPosition(); }
    void Initialize() override;
    bool NeedSortOrder() const override { return false; }

    void SetActiveModalRound(bool isActive);

protected:
    void OnMoveInExit() override;
    void OnMoveOutExit() override;

private:
    void OnRoundStart(Sender, const RoundStartUICheckEventArgs& args);
    void StartRound(const RoundStartUICheckEventArgs& args);
    void OnAnimationPlayTextAudio();

    Vec3 startHidePos;
    Ref<SceneObject> modalRound;
    Ref<Label> roundText;
    AudioClipData roundTextAudio = AudioClipData::Of(eAudioTypes::SFX_ui_round_start_text);
    Tween moveModalRoundTween;
};
