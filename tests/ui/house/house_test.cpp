/*
 * Builds screens and dialogs from the house widgets and checks their cost per frame, their layout
 * and their answer to touch. Cost is measured by counting heap allocations around a piece of work.
 * The layout and touch tests change the screen size, the clock or the pointer, let some frames
 * pass, and then read bounds and pictures. The dialog tests share one builder, which leaves
 * references to the panel and both buttons in the fixture.
 */
#include "ui/house/house.h"

#include "engine/draw/renderer.h"
#include "game/rules/card_data.h"
#include "support/engine_test.h"
#include "ui/house/card_picture.h"
#include "ui/house/controls.h"

// The address sanitizer's.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, std::size_t),
                                                         void (*)(const volatile void*));

namespace {

using namespace house;

// The hook runs on whichever thread allocates, so each thread counts for itself. Work done on
// other threads is not seen, and no lock is needed.
thread_local int allocations = 0;

int AllocationsDuring(const Callback& work) {
    // Static, so the hooks go in once, at the first call. They stay in place and the counter runs
    // on between calls, which is why only the difference is returned.
    [[maybe_unused]] static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});
    const int before = allocations;
    work();
    return allocations - before;
}

class HouseTest : public EngineTest {
protected:
    // Returns the root of the dialog. The panel and row helpers end with the lambda, so tests
    // reach the parts through the fixture's references.
    SceneObject& OpenDialog(Vec2 size) {
        return SceneObject::Build("Dialog", nullptr, [&](SceneObject& root) {
            DialogPanel dialog(root, size, {.endEvent = ""});
            dialog.Title("QUIT");
            dialog.Text("Are you <b>sure</b>?");
            ButtonRow buttons = dialog.Buttons();
            cancel = buttons.Secondary("CANCEL");
            buy = buttons.Price("240");
            panel = dialog.Object();
        });
    }

    Ref<SceneObject> panel;
    Ref<StockButton> cancel, buy;
};

TEST_F(HouseTest, AFrameInWhichNothingChangesAllocatesNothing) {
    Screen::Resize({320, 180});
    Renderer& renderer = Renderer::OpenOffscreen();
    SceneObject& table = MakeScreen(SceneObject::Create("Table")).Object();
    AddCard(AddSafeArea(table), &CardCatalog::Card("7H"), 302).Object().SetAngle(7);
    AddTextField(table, "Your name", {{500, 88}});
    AddText(*AddScrollList(table, {{400, 300}}).Content(), "Наталья", type::Name(), {{0, 96}});
    OpenDialog({960, 450});
    // Lets opening movements finish and caches fill, so that what is measured later is a screen at
    // rest.
    for (int i = 0; i < 30; ++i) Frames(), renderer.Present();
    Renderer::Capture();  // waits for every picture

    // Proves that the counter works: a changed text must allocate. Without this, the zeros
    // expected below would also pass if the hooks never ran.
    ASSERT_GT(AllocationsDuring([&] { buy->SetText("1240"), Frames(2); }), 0);
    for (int i = 0; i < 3; ++i) {
        // Kept outside the measured work, so only the frame itself has to be free of allocations.
        renderer.Present();
        EXPECT_EQ(AllocationsDuring([&] { Frames(); }), 0);
    }
}

TEST_F(HouseTest, AGrowingTextIsNotRasterisedAnewInEveryFrame) {
    Screen::Resize({320, 180});
    Renderer& renderer = Renderer::OpenOffscreen();
    SceneObject& text = AddText(MakeScreen(SceneObject::Create("Screen")).Object(), "GREAT!", type::Title()).Object();
    int costlyFrames = 0;
    for (int i = 0; i < 40; ++i) {
        text.SetScale(0.5f + i * 0.04f);
        // An allocation serves as the sign of new rasterising. The scale grows from 0.5 to 0.5 +
        // 39 * 0.04 = 2.06, and at most five of the 40 frames may pay for it.
        costlyFrames += AllocationsDuring([&] { Frames(); }) > 0;
        renderer.Present();
    }
    EXPECT_LE(costlyFrames, 5);
}

TEST_F(HouseTest, AWideBoardShrinksOnlyWhereTheScreenIsNarrow) {
    OpenDialog({1500, 700});
    Wait(0.5);
    EXPECT_NEAR(panel->WorldBounds().Width(), 1500, 0.1);
    Screen::Resize({1024, 768});
    Frames(2);
    // The layout is 1080 units high, so a 1024 x 768 screen is 1024 / 768 * 1080 = 1440 wide. With
    // 80 kept free, 1360 is left for a board of 1500.
    EXPECT_THAT(panel->WorldBounds().Width(), testing::AllOf(testing::Gt(1250), testing::Le(1440 - 80)));
}

TEST_F(HouseTest, ADialogTakesEveryTouchAndCentresTheButtonsThatAreLeft) {
    SceneObject& dialog = OpenDialog({960, 450});
    Wait(0.5);
    // Even in the corner, away from the board, a touch lands on something of the dialog's and not
    // on what lies behind.
    EXPECT_TRUE(GraphicAt({1, 1})->Object().IsBelow(dialog));
    EXPECT_LT(cancel->Object().WorldBounds().max.x, buy->Object().WorldBounds().min.x);
    cancel->Object().SetActive(false);
    Frames();
    EXPECT_NEAR(buy->Object().WorldPosition().x, 0, 0.1);
}

TEST_F(HouseTest, AButtonDisabledUnderTheFingerComesUpGreyAlsoWhileTimeStandsStill) {
    // The waits below still have to carry the opening and the press to their end, so the widgets
    // must not depend on scaled time.
    Clock::SetTimeScale(0);
    OpenDialog({960, 450});
    Wait(0.5);
    const auto picture = [&] { return buy->Object().Get<Image>()->sprite.Name(); };
    const float resting = buy->Content().AnchoredPosition().y;

    Input::PointerDown(buy->Object().ToScreen({}));
    Wait(0.2);
    EXPECT_EQ(picture(), "button_gold_down");
    EXPECT_LT(buy->Content().AnchoredPosition().y, resting - 7);

    // The pointer is still down here and is never released. Disabling alone must change the
    // picture and bring the content back to its resting height.
    buy->SetInteractable(false);
    Wait(0.2);
    EXPECT_EQ(picture(), "button_off");
    EXPECT_FLOAT_EQ(buy->Content().AnchoredPosition().y, resting);
}

TEST_F(HouseTest, SideThingsKeepClearOfANotchAndMoveInOnVeryWideScreens) {
    const SceneObject& safe = AddSafeArea(MakeScreen(SceneObject::Create("Screen")).Object());
    // At 1080 units high, 540 pixels give 2 units per pixel: 1200 pixels reach from -1200 to 1200
    // and the notch of 30 takes 60 on the left. The very wide screen adds 70 on both sides, giving
    // -1070 and 1130.
    const struct {
        Vec2 pixels;
        float notch, left, right;
    } cases[] = {{{1920, 1080}, 0, -960, 960}, {{1200, 540}, 30, -1200 + 60 + 70, 1200 - 70}};
    for (const auto& [pixels, notch, left, right] : cases) {
        Screen::Resize(pixels, notch);
        Frames(2);
        EXPECT_NEAR(safe.WorldBounds().min.x, left, 0.1);
        EXPECT_NEAR(safe.WorldBounds().max.x, right, 0.1);
    }
}

}  // namespace
