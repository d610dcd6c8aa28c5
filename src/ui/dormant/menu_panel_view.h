#pragma once

#include "foundation/audio/audio_clip_data.h"
#include "ui/views/ui_view.h"

// A screen that is one lace panel over a fade, and sounds as it comes and goes.
class MenuPanelView : public UIView {
public:
    void OnAnimationPlayIntroAudio() const;
    void OnAnimationPlayOutroAudio() const;

    AudioClipData introAudio = AudioClipData::Of(eAudioTypes::SFX_ui_summary_drop);
    AudioClipData outroAudio = AudioClipData::Of(eAudioTypes::SFX_ui_summary_rise);

protected:
    // For the template. Gives the panel.
    SceneObject& BuildPanel(std::string title, Vec2 size);
};

inline AudioClipData MenuClick() { return AudioClipData::Of(eAudioTypes::SFX_ui_click_generic); }

// Whether a press counts now; if so, it has been sounded.
bool AcceptPress(const AudioClipData& click);
