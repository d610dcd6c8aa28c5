/*
 * Makes the controls that the debug console's tabs are built from, and shows long logs. Form hands
 * out cells: Cell opens a new row when the next control no longer fits, and the controls put
 * themselves into the cell it returns, while paragraphs, panels and logs end the row and take the
 * full width. Wide and InSamePlace leave a note that the next call of Cell uses up. LogView stores
 * its text until late in the frame, then breaks it into lines for the present width and puts those
 * in sight into a set of reused labels.
 */
#include "debug/form.h"

#include "engine/system/unicode.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "foundation/util/extensions.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"

using namespace house;

namespace console {
namespace {

constexpr Color kKey = Color::Hex(0x2C6678), kWell = color::Ink.WithAlpha(0.5f);
constexpr float kTextSize = 28, kHalfGap = 8, kInset = 16, kCaptionWidth = 196;
constexpr float kLogTextSize = 24, kLogLineHeight = 30;
constexpr float kLogLetterWidth = 12;  // above the average; a line of wider letters shrinks

Image& AddGround(SceneObject& box, Color tint, const Box& place = Box::Fill()) {
    Image& ground = AddPicture(box, "row", place, tint);
    ground.pictureScale = 0.5f;
    return ground;
}

// Gives it a label that reads as its name does.
void AutoNamedButton(SceneObject& key) {
    AddText(key, key.Name(), Lettering().Aligned(anchor::Centre), Box::Fill({kInset, 0}));
}

template <class T>
T& Shrunk(T& control, std::string name) {
    SceneObject& object = control.Object();
    object.SetName(std::move(name));
    object.Get<Image>()->pictureScale = 0.5f;
    // Cells lie only 16 apart across and 8 down, so a margin could reach into a neighbour.
    object.Get<Image>()->touchMargin = 0;
    for (const Ref<Label>& label : object.GetAllBelow<Label>(Among::All)) {
        label->format.size = kTextSize;
        label->format.smallestSize = 0;
        label->format.font.clear();
    }
    return control;
}

void DressList(SceneObject& list) { list.Add<Surface>("row", Surface::kLowShadow).takesTouches = true; }

void DressOption(Button& row, const std::string& text, bool chosen) {
    if (chosen) AddGround(row.Object(), color::GoldLight, Box::Fill({6, 4}));
    AddText(row.Object(), text, Lettering().Colored(color::OnPaper), Box::Fill({28, 0}));
    AddClickSound(row);
}

// Paler, since pure red can't be read on this ground.
std::string OpeningTag(Color color) {
    // A channel runs from 100 to 255 instead of from 0, so pure red comes out as #FF6464.
    const auto byte = [](float share) { return static_cast<int>(std::lround(Lerp(100.0f, 255.0f, share))); };
    return Format("<color=#{0:X2}{1:X2}{2:X2}>", byte(color.r), byte(color.g), byte(color.b));
}

}  // namespace

TextStyle Lettering() {
    return {{.size = kTextSize, .alignment = anchor::Left, .fit = TextFit::Line, .lineSpacing = 1, .richText = false},
            color::OnNight};
}

Button& AddKey(SceneObject& box, std::string text) {
    Image& ground = AddGround(box, kKey);
    ground.takesTouches = true;
    SceneObject& key = ground.Object();
    // The name has to be set first, since AutoNamedButton takes the label's text from it.
    key.SetName(std::move(text));
    AutoNamedButton(key);
    auto& button = key.Add<Button>();
    auto& group = key.Add<CanvasGroup>();
    // The group dims the ground and its label together in every state but Normal. It is held by
    // reference, which works because it sits on the same object as the button.
    button.onStateChanged.Add(&button,
                              [&group](ControlState state) { group.alpha = state == ControlState::Normal ? 1 : 0.5f; });
    AddClickSound(button);
    return button;
}

// The key must have a label below it, as AddKey gives it; the result is dereferenced without a
// test.
Label& CaptionOf(const Button& key) { return *key.Object().GetBelow<Label>(Among::All); }

void SortIgnoringCase(std::vector<std::string>& texts) {
    // Upper case serves only for comparing, and the texts keep their spelling. Those that differ
    // in case alone come in no fixed order.
    std::ranges::sort(texts, {}, [](const std::string& text) { return Unicode::ToUpper(text); });
}

std::optional<float> ParseFloat(std::string_view text) {
    const std::optional<double> number = ParseNumber(text);
    // Written as a negated <= so that NaN, which fails every such comparison, is turned away along
    // with numbers too large for a float, such as 1e39.
    if (!number || !(std::abs(*number) <= std::numeric_limits<float>::max())) return std::nullopt;
    return static_cast<float>(*number);
}

std::optional<int> WholeNumberIn(const TextField& field) {
    const std::optional<int> number = ParseInt(field.Text());
    if (!number) engine::Log::Error(Format("{0}: \"{1}\" is no whole number", field.Object().Name(), field.Text()));
    return number;
}

// --- Form

Form::Form(SceneObject& box) : _box(box) {
    // Panel has already given its box a layout with padding; GetOrAdd keeps that one.
    auto& layout = box.GetOrAdd<VerticalLayout>();
    layout.spacing = kRowGap;
    layout.stretchAcross = true;
}

Form Form::Scrolling(SceneObject& box) {
    ScrollView& view = AddScrollList(box, Box::Fill());
    AddScrollbar(view);
    return Form(*view.Content());
}

Form& Form::Wide(float columns) {
    _nextWidth = columns;
    return *this;
}

Form& Form::InSamePlace() {
    _samePlace = true;
    return *this;
}

SceneObject& Form::Cell() {
    // Good for one control only. A cell must have been made before, since _cell starts as null.
    if (std::exchange(_samePlace, false)) return *_cell;
    const float width = std::exchange(_nextWidth, 1.0f);
    // With three columns taken, a control of two would need five and starts a new row. The 0.01
    // forgives rounding, so that three controls of 4 / 3 columns still share one.
    if (!_row || _taken + width > kColumns + 0.01f) {
        _row = &AddBox(_box, "Row", Box::Band(kRowHeight, 0));
        _taken = 0;
    }
    _cell = &_row->AddChild("Cell");
    // Anchors are shares of the row: a control of two columns after one of one spans 0.25 to 0.75,
    // whatever the row's width.
    _cell->SetAnchors({_taken / kColumns, 0}, {(_taken + width) / kColumns, 1});
    _cell->SetOffsets({kHalfGap, 0}, {-kHalfGap, 0});
    _taken += width;
    return *_cell;
}

Button& Form::Button(std::string text, Callback action) {
    engine::Button& key = AddKey(Cell(), std::move(text));
    key.onClick.Add(&key, std::move(action));
    return key;
}

Button& Form::Danger(std::string text, Callback action) {
    engine::Button& key = Button(std::move(text), std::move(action));
    key.Object().Get<Image>()->color = color::RedDeep;
    return key;
}

TextField& Form::Field(std::string placeholder) {
    return Shrunk(AddTextField(Cell(), placeholder, Box::Fill()), placeholder);
}

Toggle& Form::Switch(std::string text) {
    constexpr float kWidth = 140;
    Toggle& toggle = AddSwitch(Cell(), {56, 0}, anchor::Left);
    toggle.Object().SetName(text);
    toggle.Object().Get<Image>()->touchMargin = kHalfGap;
    // Centred 140 / 2 + 16 = 86 past the switch's right edge, the text begins 16 beyond it.
    AddText(toggle.Object(), std::move(text), Lettering().Fitted(TextFit::Overflow),
            {{kWidth, kRowHeight}, {kWidth / 2 + kInset, 0}, anchor::Right})
        .takesTouches = true;
    return toggle;
}

Dropdown& Form::Choice(std::string name, const std::vector<std::string>& options) {
    Dropdown& dropdown = Shrunk(AddDropdown(Cell(), Box::Fill()), std::move(name));
    dropdown.SetParts({dropdown.Object().GetBelow<Label>(Among::All), DressList, DressOption});
    dropdown.AddOptions(options);
    return dropdown;
}

Label& Form::Text(std::string text) { return AddText(Cell(), std::move(text), Lettering()); }

Label& Form::Caption(std::string text) {
    return AddText(Cell(), std::move(text), Lettering().Colored(color::OnNightSoft));
}

Label& Form::Fact(std::string caption, std::string value) {
    Caption(std::move(caption));
    Label& label = InSamePlace().Text(std::move(value));
    // The value lies over the caption in the same cell, so a caption has 196 before the two meet.
    label.Object().SetOffsets({kCaptionWidth, 0}, {});
    return label;
}

void Form::Heading(std::string text) {
    Wide(kColumns).Caption(std::move(text)).Object().SetOffsets({}, {0, -10});
    // The full-width cell has opened a row of its own, so the lower height affects no other
    // control, and the next one finds the row full.
    _row->SetSize(Vertical, 46);
}

Label& Form::Paragraph(std::string text) {
    // Forgets the open row; otherwise later controls would fill it up and appear above the
    // paragraph.
    EndRow();
    SceneObject& holder = AddBox(_box, "Paragraph", Box::Band(0, 0));
    // The temporary Form is there for its constructor, which gives the holder its layout.
    Form(holder).Object().Get<VerticalLayout>()->padding = {kHalfGap, kHalfGap, kHalfGap, kHalfGap};
    holder.Add<SizeFitter>(SizeFitter::Fit::Height);
    Label& label =
        AddText(holder, std::move(text), Lettering().Aligned(anchor::TopLeft).Fitted(TextFit::Wrap), Box::Band(0, 0));
    label.format.lineSpacing = 1.25f;
    label.Object().Add<SizeFitter>(SizeFitter::Fit::Height);
    return label;
}

SceneObject& Form::Panel(int rows) {
    EndRow();
    // Three rows come to 3 * 72 - 8 + 2 * 16 = 240: the rows, the two gaps between them and the
    // padding at both ends.
    SceneObject& panel = AddBox(_box, "Panel", Box::Band(rows * (kRowHeight + kRowGap) - kRowGap + 2 * kInset, 0));
    // The ground is a child like the rows, so the layout has to ignore it or it would get a place
    // among them.
    AddGround(panel, kWell, Box::Fill({kHalfGap, 0})).Object().Add<LayoutElement>().ignored = true;
    panel.Add<VerticalLayout>().padding = {kInset, kInset, kInset, kInset};
    return panel;
}

LogView& Form::Log() {
    EndRow();
    SceneObject& rest = AddBox(_box, "Log", Box::Band(0, 0));
    auto& element = rest.Add<LayoutElement>();
    element.preferredSize.y = 0;
    element.flexible = 1;
    return LogView::AddTo(AddGround(rest, kWell, Box::Fill({kHalfGap, 0})).Object());
}

// --- LogView

LogView& LogView::AddTo(SceneObject& box) {
    // The view is 48 narrower than its box and moved 8 to the left, which leaves 16 free on the
    // left and 32 on the right.
    auto& view =
        AddBox(box, "Lines", {{-3 * kInset, -kInset}, {-kHalfGap, 0}, anchor::Centre, {1, 1}}).Add<ScrollView>();
    view.AddContent(Vertical);
    AddScrollbar(view);
    auto& log = view.Object().Add<LogView>();
    log._view = view;
    return log;
}

void LogView::SetText(std::string text) {
    _text = std::move(text);
    // OnLateFrame never gets past a size of zero, so this can't equal the view's size there and
    // the lines are broken again, once for however many texts were set before.
    _brokenFor = {};
}

void LogView::ScrollToTop() {
    _view->StopMovement();
    // Normalized positions run from 1 at the top to 0 at the end.
    _view->SetNormalizedPosition(Vertical, 1);
}

void LogView::OnLateFrame() {
    const Vec2 size = Object().Size();
    if (size.x <= 0 || size.y <= 0) return;  // not laid out yet
    if (_brokenFor != size) {
        SceneObject& content = *_view->Content();
        // Has to be asked before the content gets its new height. A view of 300 over 900 of
        // content is at the end when scrolled by 600; one unit less still counts, and so does
        // content shorter than the view.
        const bool wasAtEnd = content.AnchoredPosition().y + size.y >= content.Size().y - 1;
        _brokenFor = size;
        // No line has this number, so ShowLinesInSight fills its labels again even if the first
        // line in sight is the same.
        _firstShown = -1;
        BreakLines();
        content.SetSize(Vertical, static_cast<float>(_lines.size()) * kLogLineHeight);
        if (followsEnd && wasAtEnd && !_view->IsDragging()) _view->SetNormalizedPosition(Vertical, 0);
    }
    ShowLinesInSight();
}

// By counting letters: measuring the whole text is what takes too long.
void LogView::BreakLines() {
    _letters = ReadLetters(_text, hasTags);
    _lines.clear();
    // A view 600 wide takes 50 letters to a line. With less than one, the loop below would never
    // move on.
    const std::size_t longest = std::max(1.0f, Object().Size().x / kLogLetterWidth);
    for (std::size_t begin = 0; begin < _letters.size();) {
        std::size_t end = begin, afterSpace = begin;
        for (; end < _letters.size() && end - begin < longest && _letters[end].letter != '\n'; ++end)
            if (_letters[end].letter == ' ') afterSpace = end + 1;
        const bool isWhole = end == _letters.size() || _letters[end].letter == '\n';
        // Breaks after the last space only if more than half a line stays. With 50 letters to a
        // line, a space as the 40th ends the line there; if the last one is the 10th, the word is
        // cut at 50.
        if (!isWhole && afterSpace > begin + longest / 2) end = afterSpace;
        _lines.push_back({begin, end});
        // Steps over the newline, which belongs to neither line. After the last letter this goes
        // one past the end, which also stops the loop.
        begin = end + isWhole;
    }
}

void LogView::ShowLinesInSight() {
    SceneObject& content = *_view->Content();
    const int first = std::max(0, static_cast<int>(content.AnchoredPosition().y / kLogLineHeight));
    if (std::exchange(_firstShown, first) == first) return;

    TextStyle style = Lettering().Sized(kLogTextSize);
    style.format.richText = true;
    // One label more than fits, since the first and last lines may both be partly in sight: a
    // height of 300 needs 11. Labels are only added, so a view that shrinks keeps its spare ones.
    while (_labels.size() < Object().Size().y / kLogLineHeight + 1)
        _labels.emplace_back(AddText(content, "", style, Box::Band(kLogLineHeight, 0)));
    // A line keeps its label for as long as it is in sight.
    for (std::size_t line = first; line < first + _labels.size(); ++line) {
        Label& label = *_labels[line % _labels.size()];
        label.SetText(line < _lines.size() ? Tagged(_lines[line]) : "");
        label.Object().SetAnchoredPosition({0, -(static_cast<float>(line) + 0.5f) * kLogLineHeight});
    }
}

// A colour may have begun on an earlier line, so every coloured run gets its own pair of tags
// within this one.
std::string LogView::Tagged(Line line) const {
    std::string text;
    for (std::size_t at = line.begin; at < line.end;) {
        const std::optional<Color> color = _letters[at].color;
        std::u32string run;
        for (; at < line.end && _letters[at].color == color; ++at) run += _letters[at].letter;
        // These labels read tags, so whatever looks like one in the letters is escaped before the
        // real ones go round it.
        const std::string plain = EscapeTags(Unicode::Encode(run));
        text += color ? OpeningTag(*color) + plain + "</color>" : plain;
    }
    return text;
}

}  // namespace console
