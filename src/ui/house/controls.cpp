#include "ui/house/controls.h"

#include "engine/ui/layout.h"
#include "ui/house/buttons.h"

namespace house {
namespace {

constexpr float kTextInset = 28, kSwitchSeconds = 0.16f;

TextStyle FieldText() { return type::Name(40).Aligned(anchor::Left); }

Image& AddKnob(SceneObject& parent, Vec2 position = {}) {
    return AddPicture(parent, "badge_level", {{64, 64}, position});
}

void DimWhenDisabled(Control& control) {
    control.onStateChanged.Add(&control, [&control](ControlState state) {
        for (const Ref<Image>& image : control.Object().GetAllBelow<Image>(Among::All))
            image->gradient = state == ControlState::Disabled ? color::Locked : Color::White();
    });
}

// Gives the ground's object a control that is worked by touching that ground.
template <class T>
T& AddControl(Graphic& ground) {
    ground.takesTouches = true;
    ground.touchMargin = std::max(0.0f, (88 - ground.Object().Size().y) / 2);
    auto& control = ground.Object().Add<T>();
    DimWhenDisabled(control);
    return control;
}

Image& TrackOf(const Image& fill) { return *fill.Object().Parent()->Get<Image>(); }

// A slider moves its fill's anchor within the fill's parent, so the fill gets one of its own size.
SceneObject& FreeFill(Image& fill) {
    SceneObject& lane = AddBox(TrackOf(fill).Object(), "Lane", Box::Fill(fill.Object().OffsetMin()));
    fill.fillAmount = 1;
    fill.Object().SetParent(lane);
    return fill.Object().Stretch();
}

void DressList(SceneObject& list) {
    auto& ground = list.Add<Surface>("row", Surface::kLowShadow);
    ground.takesTouches = true;
}

void DressOption(Button& row, const std::string& text, bool chosen) {
    if (chosen) AddRow(row.Object(), Box::Fill({6, 6}), true);
    AddText(row.Object(), text, FieldText(), Box::Fill({kTextInset, 0}));
    AddClickSound(row);
}

Toggle& AddTab(SceneObject& bar, const std::string& title, float width) {
    SceneObject& tab = AddBox(bar, title, {{width, 80}});
    Image& resting = AddPicture(tab, "button_paper", Box::Fill());
    resting.pictureScale = 80.0f / 116;
    Image& chosen = AddRow(tab, {{0, 20}, {0, -10}, anchor::Centre, {1, 1}}, true);
    AddText(tab, title, type::Title(38), {{-48, 0}, {0, 4}, anchor::Centre, {1, 1}});

    auto& toggle = AddControl<Toggle>(tab.Add<TouchArea>());
    AddClickSound(toggle);
    const auto show = [&resting, &chosen](bool on) {
        resting.Object().SetActive(!on);
        chosen.Object().SetActive(on);
    };
    toggle.onShownChanged.Add(&toggle, show);
    show(false);
    return toggle;
}

}  // namespace

Toggle& AddSwitch(SceneObject& parent, Vec2 position, Vec2 anchorPoint) {
    static constexpr float kTravel = 26;
    Image& fill = AddBar(parent, {{96, 48}, position, anchorPoint});
    fill.sprite = "bar_fill_green";
    auto& toggle = AddControl<Toggle>(TrackOf(fill));
    SceneObject& knob = AddKnob(toggle.Object(), {-kTravel, 0}).Object();
    AddClickSound(toggle);
    toggle.onShownChanged.Add(&toggle, [&fill, &knob](bool on) {
        Tween::KillAll(&knob);
        Tween::Value(&knob, fill.fillAmount, on, kSwitchSeconds, [&fill, &knob](float share) {
            fill.fillAmount = share;
            knob.SetAnchoredPosition({Lerp(-kTravel, kTravel, share), 0});
        }).InRealTime();
    });
    return toggle;
}

Slider& AddSlider(SceneObject& parent, const Box& box) {
    Image& fill = AddBar(parent, box);
    auto& slider = AddControl<Slider>(TrackOf(fill));
    SceneObject& free = FreeFill(fill);
    slider.SetParts(free, AddKnob(AddBox(slider.Object(), "KnobLane", Box::Fill({box.size.y / 2, 0}))).Object());
    return slider;
}

TextField& AddTextField(SceneObject& parent, std::string placeholder, const Box& box) {
    auto& field = AddControl<TextField>(AddRow(parent, box));
    SceneObject& window = AddBox(field.Object(), "Window", Box::Fill({kTextInset, 4})).Add<Mask>().Object();
    Label& hint = AddText(window, std::move(placeholder), FieldText().Colored(color::OnPaperSoft.WithAlpha(0.7f)));
    Label& text = AddText(window, "", FieldText().Fitted(TextFit::Overflow));
    Image& caret = AddPicture(text.Object(), nullptr, {{3, 46}, {}, anchor::Left}, color::OnPaper);
    field.SetParts(text, caret.Object(), hint.Object());
    return field;
}

Dropdown& AddDropdown(SceneObject& parent, const Box& box) {
    auto& dropdown = AddControl<Dropdown>(AddRow(parent, box));
    Label& caption =
        AddText(dropdown.Object(), "", FieldText(), {{-2 * kTextInset - 56, 0}, {-28, 0}, anchor::Centre, {1, 1}});
    AddPicture(dropdown.Object(), "arrow_left", {{44, 44}, {-46, 0}, anchor::Right}, color::OnPaperSoft)
        .Object()
        .SetAngle(90);
    dropdown.SetParts({caption, DressList, DressOption});
    AddClickSound(dropdown);
    return dropdown;
}

std::vector<Ref<Toggle>> AddTabs(SceneObject& panel, const std::vector<std::string>& titles, float tabWidth) {
    SceneObject& bar = AddBox(panel, "Tabs", Box::Band(80, -28));
    bar.Add<HorizontalLayout>(16);
    auto& group = bar.Add<ToggleGroup>();
    std::vector<Ref<Toggle>> tabs;
    for (const std::string& title : titles) {
        Toggle& tab = AddTab(bar, title, tabWidth);
        tab.SetOnWithoutNotify(tabs.empty());
        tab.SetGroup(group);
        tabs.emplace_back(tab);
    }
    return tabs;
}

ScrollView& AddScrollList(SceneObject& parent, const Box& box, Axis axis, float gap) {
    auto& view = AddBox(parent, "List", box).Add<ScrollView>();
    SceneObject& content = view.AddContent(axis);
    if (axis == Vertical) {
        content.Add<VerticalLayout>(gap).stretchAcross = true;
    } else {
        content.Add<HorizontalLayout>(gap, anchor::Left);
    }
    content.Add<SizeFitter>(axis == Vertical ? SizeFitter::Fit::Height : SizeFitter::Fit::Width);
    return view;
}

Scrollbar& AddScrollbar(ScrollView& view) {
    // Not a child of the view, which would clip it.
    const SceneObject& window = view.Object();
    SceneObject& track = window.Parent()->AddChild("Scrollbar");
    track.SetAnchors({window.AnchorMax().x, window.AnchorMin().y}, window.AnchorMax());
    track.SetOffsets({window.OffsetMax().x + 8, window.OffsetMin().y}, window.OffsetMax() + Vec2(20, 0));

    Image& handle = AddPicture(track, "row", Box::Fill(), color::PaperEdge);
    handle.pictureScale = 0.2f;
    handle.takesTouches = true;
    handle.touchMargin = 16;
    auto& bar = track.Add<Scrollbar>();
    bar.handle = handle.Object();
    view.SetBar(Vertical, bar);
    return bar;
}

}  // namespace house
