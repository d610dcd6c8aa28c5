/*
 * Edits a line of UTF-8 text at a caret that is kept as a byte offset. Selection starts and ends
 * the editing; typed text and keys arrive separately, and both change the text through Edit, which
 * updates the label and placeholder, moves the caret and then raises onValueChanged. MoveCaret
 * also slides the label, so it has to run after the label has its new text.
 */
#include "engine/ui/text_field.h"

#include "engine/motion/idle.h"
#include "engine/system/unicode.h"
#include "engine/ui/label.h"

namespace engine {
namespace {

constexpr double kBlinkSeconds = 1.06;

// In UTF-8 the bytes after a character's first have the form 10xxxxxx. The caret must not stop in
// front of one, or an edit would cut a character in two.
bool BeginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

// In "aé", which is three bytes long, this goes from 3 past the second byte of "é" to 1. At 0 it
// stays.
std::size_t Before(std::string_view text, std::size_t at) {
    while (at > 0 && !BeginsCharacter(text[--at])) {
    }
    return at;
}

std::size_t After(std::string_view text, std::size_t at) {
    while (at < text.size() && ++at < text.size() && !BeginsCharacter(text[at])) {
    }
    return at;
}

bool IsControlCharacter(char32_t point) { return point < 0x20 || (point >= 0x7F && point < 0xA0); }

}  // namespace

void TextField::SetParts(Ref<Label> label, Ref<SceneObject> caret, Ref<SceneObject> placeholder) {
    _label = std::move(label);
    _caret = std::move(caret);
    _placeholder = std::move(placeholder);
    _label->format.richText = false;
    _label->format.fit = TextFit::Overflow;
    _label->format.alignment = anchor::Left;
    _caret->SetAnchors({0, _caret->AnchorMin().y}, {0, _caret->AnchorMax().y});
    _caret->SetActive(_editing);
    Edit(_text, _text.size());
}

void TextField::SetText(std::string text) {
    const std::size_t end = text.size();
    Edit(std::move(text), end);
}

void TextField::Suggest(std::string text) {
    SetText(std::move(text));
    // Set last, because Edit, which SetText calls, clears it.
    _isSuggestion = true;
}

void TextField::OnFrame() {
    if (!_editing) return;
    if (!AcceptsInput()) return Input::Select(nullptr);
    // Lit for the first half of each period since the caret last moved, so it stays visible during
    // typing. While the engine rests it is simply left on.
    if (_caret)
        _caret->SetActive(Idle::IsResting() ||
                          std::fmod(Clock::RealTime() - _caretMovedAt, kBlinkSeconds) < kBlinkSeconds / 2);
}

void TextField::OnDeactivated() {
    Control::OnDeactivated();
    if (Input::Selected().Get() == &Object()) Input::Select(nullptr);
    // Cleared only after the deselection, because OnDeselect raises onEndEdit only if it still
    // finds this set.
    _editing = false;
    if (_caret) _caret->SetActive(false);
}

void TextField::OnPointerDown(const PointerData& pointer) {
    Control::OnPointerDown(pointer);
    if (_editing && _label) MoveCaret(_label->OffsetAt(_label->Object().FromScreen(pointer.position)));
}

void TextField::OnSelect() {
    if (!AcceptsInput()) return Input::Select(nullptr);
    _editing = true;
    MoveCaret(_text.size());
}

void TextField::OnDeselect() {
    // The exchange lets onEndEdit be raised once for each editing, even if another deselection
    // follows.
    if (!std::exchange(_editing, false)) return;
    if (_caret) _caret->SetActive(false);
    MoveCaret(0);
    Raise(onEndEdit, std::string(_text));
}

void TextField::OnTyped(std::string_view text) {
    std::u32string points = Unicode::Decode(text);
    std::erase_if(points, [this](char32_t point) {
        return IsControlCharacter(point) || (acceptsCharacter && !acceptsCharacter(point));
    });
    if (_isSuggestion && !points.empty()) Edit({}, 0);
    // Counted in characters, not bytes: with a limit of 10 and 8 present, a paste of 5 adds its
    // first 2. SetText may have gone over the limit, which leaves no room rather than a negative
    // one.
    const int room = std::max(0, characterLimit - static_cast<int>(Unicode::Length(_text)));
    const std::string taken = Unicode::Encode(points.substr(0, room));
    Edit(std::string(_text).insert(_caretAt, taken), _caretAt + taken.size());
}

void TextField::OnKey(Key key) {
    const std::size_t before = Before(_text, _caretAt), after = After(_text, _caretAt);
    _isSuggestion &= key == Key::Enter || key == Key::Escape;
    switch (key) {
        case Key::Enter: return Submit();
        case Key::Escape: return Input::Select(nullptr);
        case Key::Backspace: return Edit(std::string(_text).erase(before, _caretAt - before), before);
        case Key::Delete: return Edit(std::string(_text).erase(_caretAt, after - _caretAt), _caretAt);
        case Key::Left: return MoveCaret(before);
        case Key::Right: return MoveCaret(after);
        case Key::Home: return MoveCaret(0);
        case Key::End: return MoveCaret(_text.size());
        default: return;
    }
}

void TextField::Submit() {
    // A handler of onEndEdit may destroy the field, so the reference is checked before onSubmit is
    // raised.
    const Ref<TextField> self(*this);
    Input::Select(nullptr);
    if (self) Raise(onSubmit);
}

void TextField::Edit(std::string text, std::size_t caretAt) {
    // `text` keeps its own copy for the handlers below, so one that edits the field again doesn't
    // change the string the others receive.
    const bool changed = std::exchange(_text, text) != text;
    _isSuggestion = false;
    if (_label) _label->SetText(_text);
    if (_placeholder) _placeholder->SetActive(_text.empty());
    MoveCaret(_editing ? caretAt : 0);
    if (changed) Raise(onValueChanged, text);
}

// The label slides no further than it takes to keep the caret in sight.
void TextField::MoveCaret(std::size_t to) {
    _caretAt = to;
    _caretMovedAt = Clock::RealTime();
    if (!_label) return;
    SceneObject& line = _label->Object();
    const float x = WidthUpTo(to), room = std::max(0.0f, line.Size().x - _caret->Size().x);
    // Keeps the present slide unless shortened text would leave a gap at the right; the next line
    // brings the caret into sight. With room for 200 and text 500 wide, a caret at 500 slides the
    // label by 300. Moving back to 350 leaves it there, and moving to 250 reduces it to 250.
    const float needed = std::min(-line.AnchoredPosition().x, WidthUpTo(_text.size()) - room);
    const float slid = std::max(0.0f, std::clamp(needed, x - room, x));
    line.SetAnchoredPosition({-slid, line.AnchoredPosition().y});
    _caret->SetAnchoredPosition({x + _caret->Size().x * _caret->Pivot().x, _caret->AnchoredPosition().y});
}

float TextField::WidthUpTo(std::size_t end) const {
    return _label->CaretAt(end).x - _label->Object().LocalRect().min.x;
}

}  // namespace engine
