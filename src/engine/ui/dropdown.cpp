/*
 * Holds a clamped index into a list of texts and, while open, a popup tree built anew for each
 * opening. A click builds the popup; a row's click closes it and then sets the value. Changing the
 * options closes the popup first, because its rows carry indices and texts of the old list. Every
 * change of options or parts ends in SetValueWithoutNotify, which restores the range of the index
 * and rewrites the caption.
 */
#include "engine/ui/dropdown.h"

#include "engine/core/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"

namespace engine {
namespace {

constexpr int kAboveEverything = 1'000'000;
constexpr float kMostRowsInSight = 6.5f;  // half a row shows that there are more
constexpr float kListInset = 12;

// The list is placed for one shape of the window.
class DropdownPopup : public Component, public IEscapeHandler {
public:
    void OnCreated() override { Screen::OnResized().Add(this, &DropdownPopup::OnEscape); }
    void OnEscape() override { Object().Destroy(); }
};

}  // namespace

void Dropdown::SetParts(Parts parts) {
    _parts = std::move(parts);
    SetValueWithoutNotify(_value);
}

void Dropdown::AddOptions(const std::vector<std::string>& options) {
    Close();
    _options.insert(_options.end(), options.begin(), options.end());
    SetValueWithoutNotify(_value);
}

void Dropdown::ClearOptions() {
    Close();
    _options.clear();
    SetValueWithoutNotify(0);
}

std::string Dropdown::ChosenText() const { return _options.empty() ? "" : _options[_value]; }

void Dropdown::SetValue(int index) {
    const int before = _value;
    SetValueWithoutNotify(index);
    // Compared after clamping: with three options and the last one chosen, asking for 9 gives 2
    // again and raises nothing.
    if (_value != before) Raise(onValueChanged, _value);
}

void Dropdown::SetValueWithoutNotify(int index) {
    // The size is cast before 1 is taken off, since an unsigned 0 would wrap. Without options the
    // upper limit is -1 and the outer max makes it 0, so ChosenText has to check for an empty
    // list.
    _value = std::max(0, std::min(index, static_cast<int>(_options.size()) - 1));
    if (_parts.caption) _parts.caption->SetText(ChosenText());
}

void Dropdown::OnDeactivated() {
    Control::OnDeactivated();
    Close();
}

void Dropdown::OnPointerClick(const PointerData&) {
    if (TryUse() && !_options.empty()) Open();
}

// On a canvas of its own, so that no mask above the drop-down cuts the list.
void Dropdown::Open() {
    Close();
    _popup = SceneObject::Build("DropdownPopup", nullptr, [this](SceneObject& popup) {
        popup.Add<Canvas>().sortingLayer = kAboveEverything;
        popup.Add<DropdownPopup>();
        // Stands before the list in the tree and so lies behind it: it gets the taps that the list
        // does not cover.
        popup.AddChild("Outside").Stretch().Add<Button>().onClick.Add(this, &Dropdown::Close);
        BuildList(popup.AddChild("List"));
    });
}

void Dropdown::BuildList(SceneObject& list) {
    const Rect box = Object().WorldBounds();
    const int count = static_cast<int>(_options.size());
    const float rowHeight = box.Height();
    const bool downwards = box.Centre().y >= 0;
    // The distance from the drop-down's edge to the screen's edge on the side where the list
    // opens. With a reference height of 1000 and a box from y 100 to 160, the list opens downwards
    // and has 500 + 100 = 600.
    const float room = kReferenceSize.y / 2 + (downwards ? box.min.y : -box.max.y);
    // With rows of 60, three options take 3 * 60 + 24 = 204, and ten take 6.5 * 60 + 24 = 414,
    // unless the room is less.
    const float height = std::min(std::min<float>(count, kMostRowsInSight) * rowHeight + 2 * kListInset, room);
    list.SetPivot(downwards ? anchor::Top : anchor::Bottom);
    list.SetSize({box.Width(), height});
    list.SetAnchoredPosition(box.At(downwards ? anchor::Bottom : anchor::Top));
    if (_parts.dressList) _parts.dressList(list);

    auto& view = list.AddChild("View").Stretch(kListInset).Add<ScrollView>();
    SceneObject& content = view.AddContent(Vertical);
    content.SetSize(Vertical, count * rowHeight);
    for (int index = 0; index < count; ++index) {
        SceneObject& row = content.AddChild("Option");
        row.Place({content.Size().x, rowHeight}, {0, -(index + 0.5f) * rowHeight}, anchor::Top);
        auto& button = row.Add<Button>();
        button.onClick.Add(this, [this, index] {
            Close();
            SetValue(index);
        });
        if (_parts.dressRow) _parts.dressRow(button, _options[index], index == _value);
    }
    // Scrolls in proportion to the chosen index: the first of five options gives 1, the second
    // 0.75, the last 0.
    view.SetNormalizedPosition(Vertical, 1 - InverseLerp(0, count - 1, _value));
}

void Dropdown::Close() {
    // The popup may have destroyed itself already, on escape or a resize, without telling the
    // drop-down.
    if (_popup) _popup->Destroy();
}

}  // namespace engine
