#include "round/powerups/rewind_effect.h"

#include "foundation/audio/audio_manager.h"
#include "ui/house/pieces.h"
#include "ui/house/sample.h"

namespace {

constexpr int kOverTheTable = 20;

const Template rewindEffect(RewindEffectManager::kTemplate, RewindEffectManager::Build);
const house::Sample rewindSample(RewindEffectManager::kTemplate, [](SceneObject&) {
    Templates::Instantiate(RewindEffectManager::kTemplate);
    RewindEffectManager::StartRewind();
});

}  // namespace

void RewindDistort::OnFrame() {
    _strength = Random::Cosmetic().Range(intensityMin, intensityMax);
    _scrolled += scrollSpeed * Clock::DeltaTime();
}

void RewindDistort::ProcessImage(Painter& painter) const {
    constexpr float kPitch = 270, kBand = 70;
    const Rect screen = Object().LocalRect();
    const Color light = house::color::LilacLight.WithAlpha(_strength);
    for (float y = screen.min.y - kPitch + std::fmod(_scrolled, kPitch); y < screen.max.y; y += kPitch)
        painter.Quad(nullptr, {{screen.min.x, y}, {screen.max.x, y + kBand}}, Painter::kWhole,
                     Shading::Down(light, light.WithAlpha(0)));
}

void RewindEffectManager::Build(SceneObject& root) {
    house::MakeScreen(root, kOverTheTable);
    auto& manager = root.Add<RewindEffectManager>();
    manager.effects = {house::AddBox(root, "Distortion").Add<RewindDistort>()};
}

void RewindEffectManager::OnActivated() {
    if (*sharedManager) return Object().Destroy();
    sharedManager = this;
    for (const auto& effect : effects) effect->SetEnabled(false);
}

void RewindEffectManager::OnDeactivated() {
    if (sharedManager->Get() == this) sharedManager = nullptr;
}

void RewindEffectManager::Switch(bool on) {
    const Ref<RewindEffectManager> manager = *sharedManager;
    if (!manager) return Log::Error("RewindEffectManager: no manager in scene");
    if (on) {
        AudioManager::Play(manager->sound);
    } else {
        AudioManager::Stop(manager->sound);
    }
    for (const auto& effect : manager->effects) effect->SetEnabled(on);
}
