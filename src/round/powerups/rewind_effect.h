#pragma once

#include "engine/core.h"
#include "engine/ui/graphic.h"
#include "foundation/audio/audio_clip_data.h"

// Drawn over the finished picture, while it is enabled.
class PostProcessingEffect : public Graphic {};

// Flickering bands that run up the screen, as on a tape wound back.
class RewindDistort : public PostProcessingEffect {
public:
    void OnFrame() override;
    void Draw(Painter& painter) override { ProcessImage(painter); }
    void ProcessImage(Painter& painter) const;

    float intensityMin = 0.1f, intensityMax = 0.3f;
    float scrollSpeed = 900;

private:
    float _strength = 0, _scrolled = 0;
};

// Switches the rewind's sound and effects. Only the first one in a scene serves; without one, each call logs an error.
class RewindEffectManager : public Component {
public:
    static constexpr const char* kTemplate = "Prefabs/RewindEffect";

    static void Build(SceneObject& root);
    static void StartRewind() { Switch(true); }
    static void EndRewind() { Switch(false); }

    void OnActivated() override;
    void OnDeactivated() override;

private:
    static void Switch(bool on);

    static inline Global<Ref<RewindEffectManager>> sharedManager;
    std::vector<Ref<PostProcessingEffect>> effects;
    AudioClipData sound = AudioClipData::Of(eAudioTypes::SFX_powerups_undo_02_rewind);
};
