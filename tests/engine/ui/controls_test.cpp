#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "engine/ui/widget_test.h"

namespace {

using testing::AllOf, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

struct ControlsTest : WidgetTest {
    template <class T>
    T& Add(Vec2 position = {}, Ref<SceneObject> parent = nullptr) {
        return Box(TypeName<T>(), {400, 100}, position, parent).template Add<T>();
    }
    template <class T>
    std::vector<std::decay_t<T>>& Record(Event<T>& event) {
        auto values = std::make_shared<std::vector<std::decay_t<T>>>();
        event.Add(this, [values](T value) { values->push_back(value); });
        return *values;
    }
    TextField& AddField() {
        auto& field = Add<TextField>();
        SceneObject& line = field.Object().AddChild("Line").Stretch();
        field.SetParts(line.Add<Label>(), line.AddChild("Caret").Place({3, 50}), field.Object().AddChild("Hint"));
        return field;
    }
    Dropdown& AddDropdown(Vec2 position, int options) {
        auto& dropdown = Add<Dropdown>(position);
        dropdown.Object().Add<Mask>();
        dropdown.SetParts(
            {.caption = dropdown.Object().Add<Label>(),
             .dressRow = [](Button& row, const std::string& text, bool) { row.Object().Add<Label>(text); }});
        for (int i = 0; i < options; ++i) dropdown.AddOptions({Format("option {0}", i)});
        return dropdown;
    }
};

TEST_F(ControlsTest, AClickSurvivesListenersThatThrowOrDestroyTheButton) {
    Clock::SetTimeScale(0);
    Ref<Button> button = Add<Button>();
    bool lastRan = false;
    button->onClick.Add(this, [] { throw std::runtime_error("broken"); });
    button->onClick.Add(this, [=] { button->Object().DestroyNow(); });
    button->onClick.Add(this, [&] { lastRan = true; });
    Tap(button->Object());
    EXPECT_FALSE(button);
    EXPECT_TRUE(lastRan);
    EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("broken"), HasSubstr("Canvas/Button"))));
}

TEST_F(ControlsTest, ADeadButtonSwallowsTapsAndADisabledOnePassesThemUp) {
    auto& outer = Add<Button>();
    auto& inner = Add<Button>({}, outer.Object());
    auto& group = inner.Object().Add<CanvasGroup>();
    std::string heard;
    outer.onClick.Add(this, [&] { heard += "outer "; });
    inner.onUsed.Add(this, [&] { heard += "sound "; });
    inner.onClick.Add(this, [&] { heard += "inner "; });
    const auto tap = [&] {
        TapAt(At(0, 0));
        Wait(0.5);  // or the next would be half of a double tap
        return std::exchange(heard, "");
    };
    EXPECT_EQ(tap(), "sound inner ");
    group.interactable = false;
    EXPECT_EQ(tap(), "");
    group.interactable = true;
    inner.SetInteractable(false);
    EXPECT_EQ(tap(), "");
    inner.SetEnabled(false);
    EXPECT_EQ(tap(), "outer ");
    inner.Click();
    EXPECT_EQ(heard, "inner ");
}

TEST_F(ControlsTest, AButtonHiddenUnderTheFingerDoesNotStayPressed) {
    auto& button = Add<Button>();
    const auto& states = Record(button.onStateChanged);
    Input::PointerDown(At(0, 0));
    Frames();
    button.Object().SetActive(false);
    button.SetInteractable(false);
    EXPECT_THAT(states, ElementsAre(ControlState::Pressed, ControlState::Normal, ControlState::Disabled));
}

TEST_F(ControlsTest, ALoneToggleFlipsAndAGroupKeepsExactlyOneOn) {
    auto &first = Add<Toggle>(), &second = Add<Toggle>({0, 200});
    const auto &values = Record(first.onValueChanged), &shown = Record(first.onShownChanged);
    Tap(first.Object());
    Tap(first.Object());
    first.SetOnWithoutNotify(true);
    auto& group = canvas->Add<ToggleGroup>();
    first.SetGroup(group);
    second.SetGroup(group);
    Tap(second.Object());
    Tap(second.Object());
    EXPECT_EQ(group.Chosen().Get(), &second);
    EXPECT_THAT(values, ElementsAre(true, false, false));
    EXPECT_THAT(shown, ElementsAre(true, false, true, false));
}

TEST_F(ControlsTest, ASliderFollowsThePointerButABarDoesNot) {
    auto &slider = Add<Slider>(), &bar = Add<Slider>({0, 200});
    slider.SetParts(slider.Object().AddChild("Fill").Stretch(), slider.Object().AddChild("Knob"));
    bar.SetParts(bar.Object().AddChild("Fill").Stretch());
    TapAt(At(100, 0));
    EXPECT_THAT(slider.Fill()->Size(), IsAt(300, 100));
    EXPECT_THAT(slider.Object().FindChild("Knob")->LocalPosition(), IsAt(100, 0));
    DragFrom(At(0, 0), {900, 0});
    EXPECT_EQ(slider.Value(), 1);
    bar.SetValue(std::nanf(""));
    TapAt(At(100, 200));
    EXPECT_EQ(bar.Value(), 0);
}

TEST_F(ControlsTest, AFieldFiltersLimitsAndEditsWholeCharacters) {
    TextField& field = AddField();
    field.characterLimit = 5;
    field.acceptsCharacter = [](char32_t point) { return point != ' '; };
    Tap(field.Object());
    Type("Ж \n红<b>xyz");
    EXPECT_TRUE(Shows("Ж红<b>"));
    EXPECT_FALSE(field.Object().FindChild("Hint")->ActiveSelf());
    for (const Key key :
         {Key::Home, Key::Backspace, Key::Delete, Key::Right, Key::Backspace, Key::End, Key::Delete, Key::Left})
        Press(key);
    Type("é");
    EXPECT_EQ(field.Text(), "<bé>");
    TapAt(At(-199, 0));
    Type("1");
    EXPECT_EQ(field.Text(), "1<bé>");
}

TEST_F(ControlsTest, TypingReplacesASuggestionThatThePlayerHasNotTouched) {
    const std::pair<std::vector<Key>, std::string> cases[] = {
        {{}, "Anna"}, {{Key::Left}, "PeppeAnnar"}, {{Key::Backspace}, "PeppeAnna"}};
    for (const auto& [keys, result] : cases) {
        TextField& field = AddField();
        field.Suggest("Pepper");
        Tap(field.Object());
        for (const Key key : keys) Press(key);
        Type("An");
        Type("na");
        EXPECT_EQ(field.Text(), result);
        field.Object().Destroy();
    }
}

TEST_F(ControlsTest, EditingEndsOnceHoweverItEndsAndKeepsItsKeysToItself) {
    TextField& field = AddField();
    field.SetText("Ada");
    const auto& ended = Record(field.onEndEdit);
    std::vector<std::size_t> submittedAfter;
    field.onSubmit.Add(this, [&] { submittedAfter.push_back(ended.size()); });
    Tap(field.Object());
    Press(Key::Enter);
    Tap(field.Object());
    TapAt(At(0, 400));
    Tap(field.Object());
    GoBack();
    EXPECT_FALSE(Input::WasBackReleased());
    EXPECT_THAT(ended, ElementsAre("Ada", "Ada", "Ada"));
    EXPECT_THAT(submittedAfter, ElementsAre(1));
    GoBack();
    EXPECT_TRUE(Input::WasBackReleased());

    Tap(field.Object());
    field.Object().SetActive(false);
    field.Object().SetActive(true);
    EXPECT_FALSE(Input::WantsTyping());
    field.SetInteractable(false);
    TapAt(At(0, 0));
    EXPECT_FALSE(Input::WantsTyping());
}

TEST_F(ControlsTest, TheCaretOfALongTextStaysInTheField) {
    TextField& field = AddField();
    const auto caretX = [&] { return field.Object().FindChild("Caret")->WorldPosition().x; };
    Tap(field.Object());
    Type(std::string(60, 'W'));
    EXPECT_NEAR(caretX(), 200, 3);
    Press(Key::Backspace);
    EXPECT_NEAR(caretX(), 200, 3);
    Press(Key::Home);
    EXPECT_NEAR(caretX(), -200, 3);
}

TEST_F(ControlsTest, ADropdownOpensOnScreenAtItsChoiceAndReportsANewOne) {
    for (const float y : {450, -450}) {
        Dropdown& dropdown = AddDropdown({0, y}, 30);
        const auto& chosen = Record(dropdown.onValueChanged);
        dropdown.SetValueWithoutNotify(99);
        Tap("option 29");
        EXPECT_FALSE(Shows("option 0"));
        Tap("option 25");
        EXPECT_THAT(Texts(), ElementsAre("option 25"));
        Tap("option 25");
        TapAt(At(800, 0));
        EXPECT_THAT(Texts(), ElementsAre("option 25"));
        EXPECT_THAT(chosen, ElementsAre(25));
        Tap("option 25");
        dropdown.Object().Destroy();
        EXPECT_THAT(Texts(), IsEmpty());
    }
}

TEST_F(ControlsTest, AnOpenDropdownClosesAtAResizeAndAtEscapeWhichItKeepsToItself) {
    AddDropdown({}, 3);
    Tap("option 0");
    SetWindow(k4By3);
    EXPECT_FALSE(Shows("option 1"));

    Tap("option 0");
    ASSERT_TRUE(Shows("option 1"));
    for (const bool open : {true, false}) {
        Input::KeyDown(Key::Escape);
        Input::KeyUp(Key::Escape);
        Frames();
        EXPECT_EQ(Input::WasBackReleased(), !open);
        EXPECT_FALSE(Shows("option 1"));
    }
}

}  // namespace
