/*
 * Puts up the loading screen and takes it down once two conditions hold. Show loads the template,
 * whose builder creates the pictures and hands them to the SplashLoadScreen component.
 * OnFirstFrame starts Run, which reveals the rings and bar, prepares the lobby's and table's
 * pictures and sends the heart in. Run then waits for both HideSplashScreen and barLoadEnd, in
 * either order. After that the heart moves down, and Release fades the screen and calls the stored
 * action.
 */
#include "table/splash_load_screen.h"

#include "engine/ui/canvas.h"
#include "foundation/core/constants.h"
#include "lobby/lobby_view.h"
#include "lobby/static_timer.h"
#include "round/animations/loading_heart.h"
#include "table/table_pictures.h"
#include "ui/house/house.h"
#include "ui/views/splash_loading_bar.h"

using namespace house;

namespace {

constexpr Vec2 kMoon{0, 88};

Image& AddBackdrop(SceneObject& root, Color tint = {}) {
    Image& backdrop = AddPicture(root, "splash_back", Box::Fill(), tint);
    backdrop.mode = Image::Mode::Covering;
    return backdrop;
}

// 360 makes one whole turn in 60 seconds, and the sign sets the direction. Linear easing keeps the
// speed even where one repeat joins the next.
void AddTurningRing(SceneObject& root, Sprite ring, float degreesAMinute) {
    SceneObject& object = AddPicture(root, ring, {ring.Size(), kMoon}).Object();
    Tween::TurnBy(object, degreesAMinute, 60).With(Ease::Linear).Forever();
}

SplashLoadingBar& AddLoadingBar(SceneObject& root) {
    Image& fill = AddBar(root, {{720, 40}, {0, 104}, anchor::Bottom});
    fill.fillAmount = 1;
    // 28 high in a track of 40 leaves 6 above and below, like the 6 at the left. The left pivot
    // keeps that edge in place when the width changes.
    fill.Object().Place({0, 28}, {6, 0}, anchor::Left).SetPivot(anchor::Left);
    SceneObject& track = *fill.Object().Parent();
    auto& bar = track.Add<SplashLoadingBar>();
    bar.bar = fill.Object();
    bar.text = AddText(track, "", type::OnBar());
    return bar;
}

// The heart's way is measured for a screen 720 high, and ends 120 below its origin.
LoadingHeart& AddLoadingHeart(SceneObject& root) {
    // Turns reference units into this canvas's: a reference height of 1440 would give 0.5, and a
    // canvas 720 high.
    constexpr float kUnit = 720 / kReferenceSize.y;
    SceneObject& canvas = root.AddChild("HeartCanvas");
    auto& scaler = canvas.Add<Canvas>();
    scaler.SetScaler(kReferenceSize * kUnit, 1);
    scaler.sortingOrder = SplashLoadScreen::kSortingOrder;
    // The origin stands 120 above the moon, so the heart, ending 120 below it, comes to rest on
    // the moon.
    SceneObject& object = canvas.AddChild("Origin").Place({}, kMoon * kUnit + Vec2(0, 120)).AddChild("LoadingHeart");

    // Each picture grows from the middle of the heart, which lies below that of the drawing with its crown.
    const auto picture = [&](Sprite sprite, Color tint) -> Image& {
        Image& image = AddPicture(object, sprite, {sprite.Size() * (0.9f * kUnit), {0, -18}}, tint);
        image.Object().SetPivot({0.5f, 0.4f});
        return image;
    };
    auto& heart = object.Add<LoadingHeart>();
    for (auto* ring : {&heart.imgHearts1, &heart.imgHearts2, &heart.imgHearts3})
        *ring = picture("splash_wave", Constants::colorWhiteAlfa);
    heart.imgMainHeart = picture("splash_heart", {});
    return heart;
}

}  // namespace

void BuildSplashLoadScreen(SceneObject& root) {
    auto& splash = root.Add<SplashLoadScreen>();
    MakeScreen(root, SplashLoadScreen::kSortingOrder);
    root.Add<Modal>();
    splash.canvasGroup = root.Add<CanvasGroup>();
    AddBackdrop(root).takesTouches = true;
    SceneObject& covered = AddBox(root, "Covered");
    splash._covered = covered.Add<CanvasGroup>();
    splash._covered->alpha = 0;
    AddTurningRing(covered, "splash_ring_1", -360);
    AddTurningRing(covered, "splash_ring_2", 360);
    AddTurningRing(covered, "splash_ring_3", -360);
    splash.splashLoadingBar = AddLoadingBar(covered);
    splash.imageSplash = AddBackdrop(root, color::MoonShadow);  // as it fades, the moon lights up
    splash.loadingHeart = AddLoadingHeart(root);
}

namespace {

const Template splashTemplate(SplashLoadScreen::kTemplateId, BuildSplashLoadScreen);
const Sample splashSample(
    SplashLoadScreen::kTemplateId,
    [](SceneObject&) {
        SplashLoadScreen::Show();
        Timers::After(nullptr, 0.1f, [] { (*SplashLoadScreen::inst)->splashLoadingBar->UpdateView(0.8f, 8); });
    },
    1.25f);

}  // namespace

void SplashLoadScreen::Show() { LoadTemplate<SplashLoadScreen>(kTemplateId); }

// Only records the request, which Run polls each frame, so a call before the bar is full is kept.
// A later call replaces the action.
void SplashLoadScreen::HideSplashScreen(Callback action) {
    startAction = std::move(action);
    canStartHideSplashScreen = true;
}

// Turns false when Release begins the fade, not when the fade ends.
bool SplashLoadScreen::IsAboutToLeave() { return *inst && (*inst)->canStartHideSplashScreen && !(*inst)->canStartGame; }

void SplashLoadScreen::OnCreated() {
    // A second instance removes itself before it touches inst or the timer.
    if (*inst) return Object().Destroy();
    inst = this;
    Object().KeepAcrossLoads();
    StaticTimer::StartTimer();
}

void SplashLoadScreen::OnFirstFrame() {
    splashLoadingBar->Setup();
    StartRoutine(Run());
}

Routine SplashLoadScreen::Run() {
    co_await Seconds{0.2f};
    _covered->alpha = 1;
    LobbyView::PreparePictures();
    PrepareTablePictures();
    // Awaited, so the heart sets off only after the cover has faded.
    co_await Tween::Tint(imageSplash, Constants::colorBlackAlfa, 0.2f).Ended();
    loadingHeart->StartMove(true, Bind(this, [this] { heartOnScreen = true; }));
    while (!canStartHideSplashScreen || !*barLoadEnd) co_await NextFrame{};
    loadingHeart->MoveDown(Bind(this, &SplashLoadScreen::Release));
}

void SplashLoadScreen::Release() {
    canStartGame = true;
    Tween::Fade(canvasGroup, 0, 0.5f).OnComplete([this] {
        Object().Destroy();
        if (startAction) startAction();
    });
}
