#pragma once

#include "engine/text/rich_text.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/label.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"

namespace engine {
class ScrollView;
}

// What the tabs of the debug console are made of.
namespace console {

// A long text to scroll through. Only the lines in sight are set, so it may change many times in every frame.
class LogView : public Component {
public:
    static LogView& AddTo(SceneObject& box);

    const std::string& Text() const { return _text; }
    void SetText(std::string text);
    void ScrollToTop();

    void OnLateFrame() override;

    bool hasTags = true;      // only colours count
    bool followsEnd = false;  // unless the reader has scrolled away from it

private:
    struct Line {
        std::size_t begin, end;
    };

    void BreakLines();
    void ShowLinesInSight();
    std::string Tagged(Line line) const;

    Ref<ScrollView> _view;
    std::vector<Ref<Label>> _labels;
    std::string _text;
    std::vector<StyledLetter> _letters;
    std::vector<Line> _lines;
    Vec2 _brokenFor;  // the view's size; none after a new text
    int _firstShown = -1;
};

// Fills rows of four columns from left to right, each control taking one column unless told otherwise:
//     form.Heading("PROGRESS");
//     form.Button("+50 XP", AddXP50);
//     _name = form.Wide(2).Field("Name");
// A control's object is named by its text. Actions end with the control, so they may capture the tab.
class Form {
public:
    static constexpr float kColumns = 4, kRowHeight = 64, kRowGap = 8;

    explicit Form(SceneObject& box);
    static Form Scrolling(SceneObject& box);

    Form& Wide(float columns);  // for the next control
    Form& InSamePlace();        // the next control is shown in turns with the last
    void Skip() { Cell(); }
    void EndRow() { _row = nullptr; }

    engine::Button& Button(std::string text, Callback action);
    engine::Button& Danger(std::string text, Callback action);
    TextField& Field(std::string placeholder);
    Toggle& Switch(std::string text);
    Dropdown& Choice(std::string name, const std::vector<std::string>& options = {});
    Label& Text(std::string text = {});
    Label& Caption(std::string text);
    Label& Fact(std::string caption, std::string value = {});  // the value
    SceneObject& Cell();

    // These take the whole width.
    void Heading(std::string text);
    Label& Paragraph(std::string text = {});  // as high as its text
    SceneObject& Panel(int rows);             // darker ground, for a form of its own
    LogView& Log();                           // all the height that is left, in a form that doesn't scroll

    SceneObject& Object() const { return _box; }

private:
    SceneObject& _box;
    SceneObject *_row = nullptr, *_cell = nullptr;
    float _taken = 0, _nextWidth = 1;
    bool _samePlace = false;
};

TextStyle Lettering();
// A plain key with a label, filling the box.
Button& AddKey(SceneObject& box, std::string text);
Label& CaptionOf(const Button& key);

void SortIgnoringCase(std::vector<std::string>& texts);
std::optional<float> ParseFloat(std::string_view text);
std::optional<int> WholeNumberIn(const TextField& field);  // logs an error if there is none

}  // namespace console
