#include "ui/house/dialog.h"

#include "engine/motion/stock_motion.h"
#include "engine/ui/layout.h"

namespace house {
namespace {

constexpr float kInset = 60, kButtonGap = 32, kButtonOverhang = 53;
constexpr float kButtonRoom = kButton - kButtonOverhang + 24;
// What stands over a panel's edges must stay on the screen with it.
constexpr Vec2 kOverhang{60, 120};

Image& StartScreen(SceneObject& root) {
    MakeScreen(root);
    return AddFade(root);
}

SceneObject& AddPanel(SceneObject& root, Vec2 size) {
    Surface& panel = AddLacePanel(AddShrinkingBox(root, size + kOverhang), {size});
    panel.takesTouches = true;
    return panel.Object();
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

DialogPanel::DialogPanel(SceneObject& root, Vec2 size, std::string endEvent)
    : _fade(StartScreen(root)),
      _panel(AddPanel(root, size)),
      _animator(AddDialogAnimator(root, _panel, _fade, std::move(endEvent))),
      _taken(kInset) {
    // The second half of a double tap must not answer a dialog that the first has opened.
    const Ref<CanvasGroup> group = _panel.Get<CanvasGroup>();
    _animator.State("Show").OnEnter([group] { group->takesTouches = false; }).OnExit([group] {
        group->takesTouches = true;
    });
}

Image& DialogPanel::Emblem(Sprite emblem) {
    _taken = 116;
    return AddPicture(_panel, emblem, {{236, 236}, {}, anchor::Top});
}

Label& DialogPanel::Ribbon(std::string title, float width) {
    _taken = 96;
    return AddRibbon(_panel, std::move(title), {{width, 128}, {0, -10}, anchor::Top});
}

Label& DialogPanel::Title(std::string text, Color color) {
    Label& title = AddText(_panel, std::move(text), type::Title().Colored(color), Take(100, kInset));
    _taken -= 12;  // capitals leave the foot of their line empty
    return title;
}

Label& DialogPanel::Text(std::string text, float height) {
    return AddText(_panel, std::move(text), type::Body(), Take(height, kInset + 10));
}

SceneObject& DialogPanel::Content(float height) { return AddBox(_panel, "Content", Take(height, 50)); }

StockButton& DialogPanel::CloseButton() const {
    StockButton& button = AddSymbolButton(_panel, ButtonKind::Paper, "close", {{88, 88}, {-8, -8}, anchor::TopRight});
    button.Object().SetName("CloseButton");
    return button;
}

Box DialogPanel::Take(float height, float inset) {
    if (height == 0) height = _panel.Size().y - kButtonRoom - _taken;
    _taken += height;
    return Box::Band(height, _taken - height / 2, inset);
}

}  // namespace house
