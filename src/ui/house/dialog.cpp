#include "ui/house/dialog.h"

#include "engine/motion/stock_motion.h"
#include "engine/ui/layout.h"
#include "ui/widgets/layer_order_tracker.h"

namespace house {
namespace {

constexpr float kInset = 60, kButtonGap = 32, kButtonOverhang = 53;
constexpr float kButtonRoom = kButton - kButtonOverhang + 24;
// What stands over a panel's edges must stay on the screen with it.
constexpr Vec2 kOverhang{60, 120};
constexpr float kHighestPanel = 880;  // at its full size
constexpr float kAirRoundText = 40;
constexpr float kWindowFadeSeconds = 0.2f;

class HolderOfPanel : public Component {
public:
    explicit HolderOfPanel(SceneObject& panel) : _panel(panel) {}
    void OnFrame() override { Object().SetSize(_panel->Size() + kOverhang); }

private:
    Ref<SceneObject> _panel;
};

// For a label that is too long even at its smallest size.
class RoomForText : public Component {
public:
    RoomForText(Label& label, SceneObject& panel) : _label(label), _panel(panel) {}

    void OnFrame() override {
        const Vec2 room = Object().Size();
        const float excess = _label->TextBounds().Height() - room.y;
        if (excess <= 1) return;
        const float atFullSize = _label->PreferredHeight(room.x) + kAirRoundText - room.y;
        const float more = std::max(excess, std::min(atFullSize, kHighestPanel - _panel->Size().y));
        _panel->SetSize(Vertical, _panel->Size().y + more);
        Object().SetSize(Vertical, room.y + more);
        Object().SetAnchoredPosition(Object().AnchoredPosition() - Vec2(0, more / 2));
    }

private:
    Ref<Label> _label;
    Ref<SceneObject> _panel;
};

Image& StartScreen(SceneObject& root, const ModalStyle& style) {
    if (style.kind == ModalKind::Window) {
        auto& canvas = root.Add<Canvas>(Canvas::Nested);
        canvas.overrideSorting = true;
        canvas.sortingOrder = LayerOrderTracker::NextOrderInLayer();
    } else {
        MakeScreen(root);  // a dialog takes its order as it is created
    }
    Image& fade = AddFade(root);
    fade.color = style.shade;
    return fade;
}

// The holder's scale is the screen's business and the panel's the animation's; the one between them is free.
SceneObject& AddPanel(SceneObject& root, Vec2 size) {
    SceneObject& holder = AddShrinkingBox(root, size + kOverhang);
    SceneObject& panel = AddBox(AddBox(holder, "ScaleParent"), "Panel", {size});
    holder.Add<HolderOfPanel>(panel);
    return panel;
}

void StartClosed(Animator& animator, Image& fade) {
    fade.SetEnabled(false);
    animator.AddState("Closed", animator.State("Show").clip->Still(0));
    animator.State("Show").OnEnter([&fade] { fade.SetEnabled(true); });
    animator.Go("Closed", "Show").On("trig-show");
    animator.Play("Closed");
}

}  // namespace

ButtonRow::ButtonRow(SceneObject& panel)
    : _row(AddBox(panel, "Buttons",
                  {{-2 * kInset, kButton}, {0, kButton / 2 - kButtonOverhang}, anchor::Bottom, {1, 0}})) {
    _row.Add<HorizontalLayout>(kButtonGap);
}

StockButton& ButtonRow::Add(ButtonKind kind, std::string text) {
    StockButton& button = AddButton(_row, kind, std::move(text), {{0, kButton}});
    const int count = _row.ChildCount();
    const float width = std::min(500.0f, (_row.Size().x - kButtonGap * (count - 1)) / count);
    for (SceneObject* each : _row.ChildSpan()) each->SetSize(Horizontal, width);
    return button;
}

StockButton& ButtonRow::Price(std::string gems) {
    StockButton& button = Add(ButtonKind::Gold, std::move(gems));
    button.SetIcon("gem");
    return button;
}

ModalScreen::ModalScreen(SceneObject& root, ModalStyle style)
    : _root(root), _fade(StartScreen(root, style)), _content(AddBox(root, "Content")) {
    MakeModal(std::move(style), false);
}

ModalScreen::ModalScreen(SceneObject& root, Vec2 size, ModalStyle style)
    : _root(root), _fade(StartScreen(root, style)), _content(AddPanel(root, size)) {
    MakeModal(std::move(style), true);
}

void ModalScreen::MakeModal(ModalStyle style, bool pops) {
    Modal& modal = Modal::Of(_root);
    modal.backdrop = _fade;
    modal.content = _content.Add<CanvasGroup>();
    if (style.kind == ModalKind::Window)
        Tween::Fade(_fade, std::exchange(_fade.color.a, 0), kWindowFadeSeconds).InRealTime();
    if (style.kind != ModalKind::Dialog) return;

    Animator& animator = AddDialogAnimator(_root, _content, _fade, std::move(style.endEvent), pops);
    // One that comes by itself must not be answered by a tap that was meant for what it covers.
    modal.DeafDuring(animator.State("Show"));
    animator.State("Dismissed").OnExit([&modal] { modal.onReopened.Invoke(); });
    if (style.startsClosed) StartClosed(animator, _fade);
}

DialogPanel::DialogPanel(SceneObject& root, Vec2 size, ModalStyle style)
    : ModalScreen(root, size, std::move(style)), _taken(kInset) {
    Object().Add<Surface>("panel_paper", Surface::kHighShadow, true).takesTouches = true;
}

Image& DialogPanel::Emblem(Sprite emblem) {
    _taken = 116;
    return AddPicture(Object(), emblem, {{236, 236}, {}, anchor::Top});
}

Label& DialogPanel::Ribbon(std::string title, float width) {
    _taken = 96;
    return AddRibbon(Object(), std::move(title), {{width, 128}, {0, -10}, anchor::Top});
}

Label& DialogPanel::Title(std::string text, Color color) {
    Label& title = AddText(Object(), std::move(text), type::Title().Colored(color), Take(100, kInset));
    _taken -= 12;  // capitals leave the foot of their line empty
    return title;
}

Label& DialogPanel::Text(std::string text, float height) {
    Label& label = AddText(Object(), std::move(text), type::Body(), Take(height, kInset + 10));
    if (height == 0) label.Object().Add<RoomForText>(label, Object());
    return label;
}

SceneObject& DialogPanel::Content(float height) { return AddBox(Object(), "Content", Take(height, 50)); }

StockButton& DialogPanel::CloseButton() const {
    StockButton& button = AddSymbolButton(Object(), ButtonKind::Paper, "close", {{88, 88}, {-8, -8}, anchor::TopRight});
    button.Object().SetName("CloseButton");
    return button;
}

Box DialogPanel::Take(float height, float inset) {
    if (height == 0) height = Object().Size().y - kButtonRoom - _taken;
    _taken += height;
    return Box::Band(height, _taken - height / 2, inset);
}

}  // namespace house
