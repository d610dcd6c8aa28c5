#include <fstream>

#include "engine/draw/renderer.h"
#include "engine/ui/image.h"
#include "support/engine_test.h"

namespace {

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1};

class Drawing : public EngineTest {
protected:
    Drawing() { Screen::Resize({480, 270}); }

    static Canvas& NewCanvas(int order) {
        Canvas& canvas = SceneObject::Create("Canvas").Add<Canvas>();
        canvas.sortingOrder = order;
        return canvas;
    }
    static Image& Square(SceneObject& parent, std::string name, Color color = {}) {
        Image& image = parent.AddChild(std::move(name)).Place({400, 400}).Add<Image>(nullptr, color);
        image.takesTouches = true;
        return image;
    }
    static std::string HitAt(Vec2 worldPoint) {
        const Ref<Graphic> hit = GraphicAt(Screen::FromWorld(worldPoint));
        return hit ? hit->Object().Name() : "";
    }
    static Pixel At(const Pixels& picture, Vec2 worldPoint) {
        const Vec2 point = Screen::FromWorld(worldPoint);
        return picture.At(static_cast<int>(point.x), picture.Height() - 1 - static_cast<int>(point.y));
    }
};

TEST_F(Drawing, TheTopMostIsHitByLayerThenCameraOrOrderThenTree) {
    Canvas& high = NewCanvas(7);
    Canvas& low = NewCanvas(2);
    Square(high.Object(), "under");
    Square(high.Object(), "high");
    Canvas& lifted = Square(low.Object(), "lifted").Object().Add<Canvas>(Canvas::Nested);
    Square(low.Object(), "low");
    lifted.sortingOrder = 8;
    low.camera = Camera::Main();
    EXPECT_EQ(HitAt({}), "high");
    lifted.overrideSorting = true;
    EXPECT_EQ(HitAt({}), "lifted");
    low.camera = Spawn<Camera>();
    low.camera->depth = 9;
    EXPECT_EQ(HitAt({}), "low");
    high.sortingLayer = 1;
    EXPECT_EQ(HitAt({}), "high");
}

TEST_F(Drawing, TouchesRespectTurnsMasksAndFadedGroups) {
    SceneObject& canvas = NewCanvas(0).Object();
    Square(canvas, "behind");
    SceneObject& holder = canvas.AddChild("holder").Place({100, 1000});
    Square(holder, "turned").Object().SetAngle(45);
    EXPECT_EQ(HitAt({250, 0}), "turned");
    EXPECT_EQ(HitAt({190, 190}), "behind");
    holder.Add<Mask>();
    EXPECT_EQ(HitAt({100, 0}), "behind");
    EXPECT_EQ(HitAt({40, 0}), "turned");
    holder.Add<CanvasGroup>().alpha = 0;
    EXPECT_EQ(HitAt({40, 0}), "behind");
}

TEST_F(Drawing, ACanvasMatchesTheHeightOrTheWidthOfAResizedScreen) {
    Canvas& byHeight = NewCanvas(0);
    Canvas& byWidth = NewCanvas(0);
    byWidth.SetScaler(kReferenceSize, 0);
    Screen::Resize({800, 600});
    EXPECT_EQ(byHeight.Object().Size(), Vec2(1440, 1080));
    EXPECT_EQ(byWidth.Object().Size(), Vec2(1920, 1440));
    EXPECT_EQ(byWidth.Object().ToScreen({960, 720}), Vec2(800, 600));
}

TEST_F(Drawing, BlendsClipsAndSlicesWithoutADisplay) {
    SceneObject& canvas = NewCanvas(0).Object();
    Square(canvas, "red", kRed);
    SceneObject& holder = canvas.AddChild("holder").Place({1000, 200}, {0, 100});
    holder.Add<Mask>();
    holder.Add<CanvasGroup>().alpha = 0.5f;
    Square(holder, "green", kGreen);
    canvas.AddChild("panel").Place({600, 900}, {600, 0}).Add<Image>("panel_paper");

    const Pixels picture = Renderer::Capture();
    EXPECT_EQ(At(picture, {0, -50}), (Pixel{255, 0, 0, 255}));
    EXPECT_NEAR(At(picture, {0, 50}).r, 127, 2);
    EXPECT_NEAR(At(picture, {0, 50}).g, 127, 2);
    EXPECT_EQ(At(picture, {0, 250}), (Pixel{0, 0, 0, 255}));
    EXPECT_EQ(At(picture, {302, 448}), (Pixel{0, 0, 0, 255})) << "the corner is round";
    EXPECT_GT(At(picture, {308, 400}).r, 200) << "and no rounder for the panel being large";
}

TEST_F(Drawing, AMissingPictureIsLoggedOnceAndShowsAPlaceholder) {
    SceneObject& canvas = NewCanvas(0).Object();
    Square(canvas, "one").sprite = "no_such_rose";
    Square(canvas, "two").sprite = "no_such_rose";
    EXPECT_EQ(At(Renderer::Capture(), {-150, 150}), (Pixel{255, 0, 255, 255}));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("the picture \"no_such_rose\" is missing")));
}

TEST_F(Drawing, APictureWhoseSizeIsNoNumberSpoilsNoOther) {
    SceneObject& canvas = NewCanvas(0).Object();
    canvas.AddChild("card").Place({NAN, NAN}).Add<Image>("card_back");
    Square(canvas, "square", kRed);
    EXPECT_EQ(At(Renderer::Capture(), {}), (Pixel{255, 0, 0, 255}));
}

TEST_F(Drawing, AGrowingPictureIsRasterisedOnceAndADamagedCacheIsMadeAnew) {
    const auto showCard = [&] {
        Screen::Resize({480, 270});
        Renderer::OpenOffscreen();
        SceneObject& card = NewCanvas(0).Object().AddChild("card").Place({500, 700});
        card.Add<Image>("card_back");
        for (int frame = 1; frame <= 12; ++frame) {
            card.SetScale(frame / 12.0f);
            Frames();
        }
        return At(Renderer::Capture(), {100, 100});
    };
    const Pixel first = showCard();
    const std::vector<std::filesystem::path> cached(
        std::filesystem::directory_iterator(options.cacheFolder / "pictures"), {});
    ASSERT_EQ(cached.size(), 1u);

    Restart();
    std::ofstream(cached.front()) << "torn";
    EXPECT_EQ(showCard(), first);
}

}  // namespace
