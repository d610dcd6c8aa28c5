#include <fstream>
#include <sstream>

#include "engine/draw/pixels.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/widget_test.h"

namespace {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::ThrowsMessage;

struct StageTest : WidgetTest {
    Button& AddButton(const std::string& text, Vec2 position = {}) {
        SceneObject& object = Box(text, {300, 100}, position);
        object.AddChild("Text").Stretch().Add<Label>(text);
        auto& button = object.Add<Button>();
        button.onClick.Add(this, [this, text] { tapped.push_back(text); });
        return button;
    }
    std::vector<std::string> tapped;
};

TEST_F(StageTest, ATapThatNoPlayerCouldMakeFailsAndSaysWhy) {
    AddButton("PLAY");
    AddButton("SHOP", {0, 300}).SetInteractable(false);
    Box("Spinner", {400, 200}).Add<TouchArea>();
    for (const auto& [text, why] : {std::pair{"QUIT", R"(isn't there; on screen: "PLAY", "SHOP")"},
                                    {"PLAY", "covered by Canvas/Spinner"},
                                    {"SHOP", "doesn't accept taps"}})
        EXPECT_THAT([&] { Tap(text); }, ThrowsMessage<std::runtime_error>(HasSubstr(why)));
    EXPECT_THAT(tapped, IsEmpty());
}

TEST_F(StageTest, ATapWaitsForItsButtonAndFindsThePartThatShows) {
    SetWindow(k4By3 / 2);
    Ref<SceneObject> lower = AddButton("LOWER").Object();
    AddButton("UPPER", {40, 0});
    lower->SetActive(false);
    Timers::After(this, 1, [=] { lower->SetActive(true); });
    Tap("LOWER");
    EXPECT_THAT(tapped, ElementsAre("LOWER"));
}

TEST_F(StageTest, OnlyWhatCanBeSeenIsRead) {
    const auto write = [&](const char* text) -> SceneObject& { return Box(text, {200, 50}).Add<Label>(text).Object(); };
    write("<b>You</b>\nwin");
    write("faded").Add<CanvasGroup>().alpha = 0;
    write("shrunk").SetScale(0);
    write("parked").SetAnchoredPosition({0, -3000});
    write("inactive").SetActive(false);
    EXPECT_THAT(Texts(), ElementsAre("You win"));
    EXPECT_FALSE(WaitFor("parked", 0.1));
    EXPECT_FALSE(WaitUntilGone("You win", 0.1));
}

TEST_F(StageTest, TheGameStartsWithSomethingOnScreen) {
    Start();
    EXPECT_FALSE(ShownGraphics().empty());
}

TEST_F(StageTest, APictureShowsTheWindowAsItIs) {
    SetWindow({192, 108});
    Box("Red", {400, 400}, {-700, 300}).Add<Image>(Sprite(), Color::Hex(0xFF0000));
    std::ostringstream bytes;
    bytes << std::ifstream(SavePicture("stage"), std::ios::binary).rdbuf();
    const Pixels picture = Pixels::Decode(bytes.str()).value();
    EXPECT_EQ(picture.Width(), 192);
    EXPECT_EQ(picture.At(26, 24), (Pixel{255, 0, 0, 255}));
}

}  // namespace
