#include "foundation/core/launch_scene.h"

#include "engine/core.h"
#include "engine/ui/image.h"
#include "foundation/audio/sound_manager.h"

namespace {

const Scene launch("Launch", [](SceneObject& scene) {
    scene.AddChild("SoundManager").Add<SoundManager>();
    SceneObject& splash = scene.AddChild("Splash");
    splash.Add<Canvas>();
    splash.AddChild("Back").Stretch().Add<Image>("splash_back").mode = Image::Mode::Covering;
    splash.AddChild("Heart").Place({360, 400}, {0, 60}).Add<Image>("splash_heart");
});

}  // namespace

void StartApplication() { Scenes::Load("Launch"); }
