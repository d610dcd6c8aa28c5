#include <fstream>
#include <thread>

#include "engine/draw/raster_jobs.h"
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

TEST_F(Drawing, TheLeastThatABarHoldsIsARoundDot) {
    Image& fill = NewCanvas(0).Object().AddChild("fill").Place({400, 40}).Add<Image>("bar_fill");
    for (const float amount : {0.0f, 0.001f}) {
        fill.fillAmount = amount;
        const Pixels picture = Renderer::Capture();
        EXPECT_EQ(At(picture, {-180, -10}).r > 200, amount > 0);
        EXPECT_EQ(At(picture, {-158, 0}).r, 0);
    }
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

    for (const std::size_t size : {std::filesystem::file_size(cached.front()), std::size_t{4}}) {
        Restart();
        std::ofstream(cached.front()) << std::string(size, 'x');
        EXPECT_EQ(showCard(), first) << size;
    }
}

// Frames as a window would get them, held against the plain drawing of everything.
class SparingFrames : public Drawing {
protected:
    SparingFrames() {
        for (const char* layer : {"table_ground", "table_moon", "paper_grain"})
            back = canvas.AddChild(layer).Stretch().Add<Image>(layer);
    }

    int Drawn(int frames) {
        int drawn = 0;
        for (; frames > 0; --frames) {
            Frames();
            drawn += renderer.Present();
        }
        return drawn;
    }
    void Drift(int frames) {
        for (; frames > 0; --frames) {
            mote.Object().SetAngle(7 * Clock::FrameCount());
            ASSERT_EQ(Drawn(1), 1);
        }
    }
    int WrongPixels() {
        const Pixels shown = renderer.LastFrame(), plain = Renderer::Capture();
        int wrong = 0;
        for (int y = 0; y < plain.Height(); ++y) {
            for (int x = 0; x < plain.Width(); ++x) {
                const Pixel a = shown.At(x, y), b = plain.At(x, y);
                wrong += std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) > 3;
            }
        }
        return wrong;
    }

    Renderer& renderer = Renderer::OpenOffscreen();
    SceneObject& canvas = NewCanvas(0).Object();
    SceneObject& front = NewCanvas(1).Object();
    Image& mote = front.AddChild("mote").Place({40, 40}, {-800, 400}).Add<Image>(nullptr, kRed);
    Ref<Image> back;
};

TEST_F(SparingFrames, OnlyAChangeIsDrawnAndEveryChangeIs) {
    SceneObject& holder = front.AddChild("holder").Place({300, 300});
    Image& photo = Square(holder, "photo");
    const auto photograph = [&](Pixel color) {
        photo.sprite = nullptr;  // first, so that the next may well get its address
        photo.sprite = Sprite::FromPixels(Pixels(8, 8, color), "photo");
    };
    const std::pair<const char*, Callback> changes[] = {
        {"a picture arrives",
         [&] {
             photograph({0, 0, 255, 255});
         }},
        {"another of the same size",
         [&] {
             photograph({0, 255, 0, 255});
         }},
        {"a tint", [&] { photo.SetAlpha(0.5f); }},
        {"a glow", [&] { photo.additive = true; }},
        {"a mask", [&] { holder.Add<Mask>(); }},
        {"the last thing goes", [&] { holder.SetActive(false); }},
        {"a composed layer changes", [&] { Drift(8), back->color = kGreen; }},
        {"a composed layer goes", [&] { Drift(8), back->SetEnabled(false); }},
        {"the window is exposed", [&] { renderer.Refresh(); }},
    };
    for (const auto& [what, change] : changes) {
        Drawn(6);
        EXPECT_EQ(Drawn(3), 0) << "before " << what;
        change();
        EXPECT_EQ(Drawn(1), 1) << what;
        EXPECT_EQ(WrongPixels(), 0) << what;
    }

    Drift(8);
    Screen::Resize({490, 270});
    Drift(8);
    EXPECT_EQ(WrongPixels(), 0) << "after a resize";
}

TEST_F(SparingFrames, StillLayersAreComposedAndCoveredPartsLeftOutWithoutChangingThePicture) {
    Drift(1);
    EXPECT_GT(renderer.Overdraw(), 3.5);
    Drift(8);
    EXPECT_NEAR(renderer.Overdraw(), 1, 0.01);

    std::vector<Ref<Image>> fan;
    for (int i = 0; i < 9; ++i) {
        fan.emplace_back(front.AddChild("card").Place({500, 700}, {i * 130.f - 520, 0}).Add<Image>("card_back"));
        fan.back()->Object().SetAngle(12 - 3 * i);
    }
    Drift(1);
    EXPECT_LT(renderer.Overdraw(), 2) << "2.5 with all of every card";
    EXPECT_EQ(WrongPixels(), 0);

    // None of these covers what lies under it as a plain card does.
    fan[1]->SetAlpha(0.9f);
    fan[2]->gradient = {kRed, kGreen, kGreen, kRed};
    fan[4]->additive = true;
    fan[5]->Object().SetScale(-1, 1);
    fan[6]->Object().SetAngle(50);
    SceneObject& slit = front.AddChild("slit").Place({100, 1000}, {500, 0});
    slit.Add<Mask>();
    fan[8]->Object().SetParent(slit, Keep::PlaceOnScreen);
    Drift(8);
    EXPECT_EQ(WrongPixels(), 0);
}

// What is put off so that no frame takes long.
class QuickFrames : public Drawing {
protected:
    // Uses up the time of each frame, and counts them.
    struct Dear : Graphic {
        void Draw(Painter&) override {
            std::this_thread::sleep_for(Entrances::kTimeOfAFrame * 2);
            ++frames;
        }
        int frames = 0;
    };
};

TEST_F(QuickFrames, WhatFadesOrSlidesInMayComeTwoFramesLateButNothingElseIsEverMissing) {
    Renderer::OpenOffscreen();
    SceneObject& canvas = NewCanvas(0).Object();
    const auto add = [&](float alpha) -> Dear& {
        SceneObject& object = canvas.AddChild("dear");
        object.Add<CanvasGroup>().alpha = alpha;
        return object.Add<Dear>();
    };
    add(1);
    Dear &plain = add(1), &leaving = add(1), &fading = add(0.2f), &faint = add(0.2f);
    const auto drawn = [&] { return std::array{plain.frames, leaving.frames, fading.frames, faint.frames}; };
    Frames();
    EXPECT_EQ(drawn(), (std::array{1, 1, 0, 0}));
    leaving.Object().Get<CanvasGroup>()->alpha = 0.2f;
    fading.Object().Get<CanvasGroup>()->alpha = 0.6f;
    Frames();
    EXPECT_EQ(drawn(), (std::array{2, 2, 1, 0}));
    Frames(3);
    EXPECT_EQ(drawn(), (std::array{5, 5, 4, 3}));

    Dear &outside = add(1), &atTheEdge = add(1);
    outside.Object().Place({400, 400}, {0, -3000});
    atTheEdge.Object().Place({400, 400}, {0, -700});
    Frames();
    EXPECT_EQ(outside.frames, 0);
    EXPECT_EQ(atTheEdge.frames, 1);
}

TEST_F(QuickFrames, ASketchStandsInForALargePictureOnlyUntilThatHasOnceBeenMade) {
    const auto open = [&]() -> Renderer& {
        Screen::Resize({1200, 540});
        NewCanvas(0).Object().AddChild("back").Stretch().Add<Image>("lobby_back");
        Renderer& renderer = Renderer::OpenOffscreen();
        Frames();
        return renderer;
    };
    const auto meanDifference = [](const Pixels& a, const Pixels& b) {
        double sum = 0;
        for (int y = 0; y < a.Height(); ++y)
            for (int x = 0; x < a.Width(); ++x) sum += std::abs(a.At(x, y).b - b.At(x, y).b);
        return sum / (a.Width() * a.Height());
    };

    Renderer& renderer = open();
    const Pixels sketch = renderer.LastFrame();
    while (RasterJob::AreAnyUnderWay()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Frames();
    const Pixels finished = renderer.LastFrame(), exact = Renderer::Capture();
    EXPECT_GT(meanDifference(sketch, exact), 0);
    EXPECT_LT(meanDifference(sketch, exact), 3);
    EXPECT_EQ(meanDifference(finished, exact), 0);

    Restart();
    EXPECT_EQ(meanDifference(open().LastFrame(), exact), 0);
}

}  // namespace
