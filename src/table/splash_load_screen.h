#pragma once

#include "ui/dialogs/presentable_canvas.h"

class LoadingHeart;
class SplashLoadingBar;
namespace engine {
class CanvasGroup;
class Image;
}  // namespace engine

// The loading screen, from the first frame until the first scene for the player is ready. It outlasts scene loads, and
// a game behind it waits until it is released.
class SplashLoadScreen : public PresentableCanvas {
public:
    static constexpr const char* kTemplateId = "idSpalashLoadingScreen";
    static constexpr int kSortingOrder = 100;  // over every screen, under every dialog

    static inline Global<Ref<SplashLoadScreen>> inst;
    static inline Global<bool> barLoadEnd;

    // Changes nothing while one is up.
    static void Show();
    // It leaves as soon as its bar is full too, and calls the action, if any, when it has faded away.
    void HideSplashScreen(Callback action);
    // Whether one has been told to leave, and still hides the scene.
    static bool IsAboutToLeave();

    void OnCreated() override;
    void OnFirstFrame() override;
    void CloseDialog() override {}

    Ref<SplashLoadingBar> splashLoadingBar;
    bool heartOnScreen = false, canStartGame = false;

private:
    friend void BuildSplashLoadScreen(SceneObject& root);
    Routine Run();
    void Release();

    Ref<CanvasGroup> canvasGroup;
    Ref<CanvasGroup> _covered;  // lies under imageSplash at first, and the first frame needn't wait for it
    Ref<LoadingHeart> loadingHeart;
    Ref<Image> imageSplash;
    Callback startAction;
    bool canStartHideSplashScreen = false;
};
