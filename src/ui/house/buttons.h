#pragma once

#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "ui/house/pieces.h"

namespace house {

class ButtonIcon;

enum class ButtonKind {
    Go,      // the one next step; at most one on a screen
    Paper,   // everything else
    Danger,  // losing something
    Gold,    // paying
    Night,   // always there: menu, gear
    Off,     // not ready yet: looks disabled, but can be tapped
};

// Heights: in a bar, on a tile, on screens and dialogs, a screen's main button.
constexpr float kBarButton = 64, kTileButton = 96, kButton = 126, kMainButton = 168;

// A button that looks pressed and disabled by itself, and clicks.
class StockButton : public Button {
public:
    void SetKind(ButtonKind kind);
    Label& Caption() const { return *_caption; }
    void SetText(std::string_view text) { _caption->SetText(text); }
    // Left of the text, or alone in the middle. An icon keeps its colours; a symbol takes the text's.
    Image& SetIcon(Sprite icon, Vec2 size = {});
    Image& SetSymbol(Sprite symbol, Vec2 size = {});
    // Sparkles on its corners whenever it is interactable.
    StockButton& Sparkling();
    // For one whose listener makes the sound.
    StockButton& Silent();
    // What sinks with a press; further parts of its face go in here.
    SceneObject& Content() const { return *_content; }

    void OnLateFrame() override;

private:
    friend StockButton& AddButton(SceneObject&, ButtonKind, std::string, const Box&);
    float Margin() const;
    void Dress();
    void Show(ControlState state);

    ButtonKind _kind = ButtonKind::Paper;
    ControlState _shown = ControlState::Normal;
    Ref<Surface> _surface;
    Ref<SceneObject> _content, _sparkles;
    Ref<Label> _caption;
    Ref<ButtonIcon> _icon;
    Subscription _click = Subscription::None;
    Tween _sinking;
};

// The box gives its height outright; it is at least 2.8 times as wide.
StockButton& AddButton(SceneObject& parent, ButtonKind kind, std::string text, const Box& box);
// A square one: "menu", "gear", "close", "arrow_back", "plus".
StockButton& AddSymbolButton(SceneObject& parent, ButtonKind kind, Sprite symbol, const Box& box);
// Makes a tile, an avatar or any other piece a button that gives way a little under the finger.
Button& MakeTappable(SceneObject& piece);

Subscription AddClickSound(Control& control);

}  // namespace house
