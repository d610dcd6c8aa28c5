/*
 * Runs the real window loop on SDL's offscreen driver and checks which pixels appear and where
 * clicks and touches land. A test queues its steps beforehand; RunThrough() then performs them one
 * by one from inside the loop, reading pixels back through the window's own renderer. Input sent
 * in one step is therefore judged in a later one.
 */
#include "engine/window/window.h"

#include <SDL.h>

#include <deque>

#include "engine/draw/pixels.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "support/engine_test.h"

namespace {

constexpr int kWidth = 640, kScreenHeight = 480;
constexpr Pixel kBlack{0, 0, 0, 255}, kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255};

// A real window, on a display that nobody sees. Points are its pixels, y down.
class InAWindow : public EngineTest {
protected:
    InAWindow() {
        // The hints for the driver and the signals must precede the window, whose creation starts
        // SDL's video. The override priority also beats a driver named in the environment.
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        window.emplace(Running(), "", Vec2(kWidth, 900));
        SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");  // makes a touch screen
        SDL_Event shown{};
        // Peeking leaves the event in the queue for the window's own loop; it is needed here for
        // the window's id.
        SDL_PeepEvents(&shown, 1, SDL_PEEKEVENT, SDL_WINDOWEVENT, SDL_WINDOWEVENT);
        _renderer = SDL_GetRenderer(SDL_GetWindowFromID(shown.window.windowID));
    }
    // Hints belong to the whole process, so the next test would inherit this one.
    ~InAWindow() override { SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0"); }

    // Each step comes when the picture has been at rest for some frames.
    void RunThrough(std::deque<Callback> steps) {
        // Needs at least one step, since front() is called before the check for an empty queue.
        // The steps are held by reference and must outlive the loop.
        window->onFrameShown.Add(this, [&] {
            if (Clock::FrameCount() % 6 != 0) return;
            steps.front()();
            steps.pop_front();
            if (steps.empty()) Program::Quit();
        });
        window->Run();
    }
    Pixel At(int x, int y) const {
        const SDL_Rect point{x, y, 1, 1};
        Pixel pixel;
        SDL_RenderReadPixels(_renderer, &point, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
        return {pixel.r, pixel.g, pixel.b, 255};
    }
    static void Click(int x, int y) {
        for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
            SDL_Event event{.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = x, .y = y}};
            SDL_PushEvent(&event);
        }
    }
    // SDL gives finger positions as fractions of the window, hence the division by its current
    // height.
    static void Touch(float x, float y, int windowHeight) {
        for (const Uint32 type : {SDL_FINGERDOWN, SDL_FINGERUP}) {
            SDL_Event event{
                .tfinger = {.type = type, .touchId = SDL_MOUSE_TOUCHID, .x = x / kWidth, .y = y / windowHeight}};
            SDL_PushEvent(&event);
        }
    }

    std::optional<Window> window;

private:
    // Borrowed from the window, which must outlive its use.
    SDL_Renderer* _renderer;
};

TEST_F(InAWindow, ANarrowOneShowsTheWholeScreenBetweenBlackBarsAndIsTappedWhereItShows) {
    SceneObject& screen = SceneObject::Create("Canvas").Add<Canvas>().Object();
    screen.AddChild("Ground").Place({4000, 4000}).Add<Image>(nullptr, Color{0, 1, 0, 1});
    // In the top left corner, of which it shows 40 pixels each way.
    SceneObject& corner = screen.AddChild("Corner").Place({180, 180}, {}, anchor::TopLeft);
    corner.Add<Image>(nullptr, Color{1, 0, 0, 1}).takesTouches = true;
    int taps = 0;
    corner.Add<Button>().onClick.Add(this, [&] { ++taps; });

    std::deque<Callback> steps;
    for (const int height : {900, 600, kScreenHeight}) {
        // A height of 900 leaves bars of (900 - 480) / 2 = 210 above and below, 600 leaves 60, and
        // 480 none.
        const int top = (height - kScreenHeight) / 2, bottom = top + kScreenHeight;
        steps.push_back([=, this] { window->Resize(Vec2(kWidth, height)); });
        steps.push_back([=, this] {
            SCOPED_TRACE(height);
            EXPECT_EQ(At(0, top), kRed);
            EXPECT_EQ(At(0, top + 42), kGreen);
            EXPECT_EQ(At(kWidth - 1, bottom - 1), kGreen);
            if (top == 0) return;
            for (const int y : {0, top - 1, bottom, height - 1}) EXPECT_EQ(At(0, y), kBlack) << y;
        });
        // The corner is centred on the screen's edge, so half of it lies under the upper bar. A
        // tap 5 pixels into the bar is inside its rectangle and still must not count; 35 pixels
        // below the edge hits, and 45 is past the 40 that show.
        for (const auto& [y, hits] : {std::pair{top - 5, 0}, {top + 35, 1}, {top + 45, 0}}) {
            if (y < 0) continue;
            steps.push_back([=] { Click(20, y); });
            // Reading the count also clears it, so the finger sent next is judged apart from the
            // click.
            steps.push_back([=, &taps] {
                EXPECT_EQ(std::exchange(taps, 0), hits) << "a click at " << y << " of " << height;
                Touch(20, y, height);
            });
            steps.push_back(
                [=, &taps] { EXPECT_EQ(std::exchange(taps, 0), hits) << "a finger at " << y << " of " << height; });
        }
    }
    RunThrough(std::move(steps));
}

}  // namespace
