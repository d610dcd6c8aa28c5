#include "ui/house/buttons.h"

#include "foundation/audio/sound_manager.h"

namespace house {
namespace {

constexpr float kButtonArtHeight = 116, kLip = 12, kSink = 8;
constexpr float kDownSeconds = 0.07f, kUpSeconds = 0.12f;

struct Look {
    const char *up, *down;
    Color text;
    Color breath = text;  // where the text's gradient ends
    Color outline = Color::Clear();
};

// In the order of ButtonKind.
constexpr Look kLooks[] = {
    {"button_go", "button_go_down", Color::White(), Color::Hex(0xE9FFC9), color::GreenLip},
    {"button_paper", "button_paper_down", Color::Hex(0x6B3E1E), color::OnPaper},
    {"button_danger", "button_danger_down", Color::White(), Color::Hex(0xFFDDD8), Color::Hex(0x7C0D29)},
    {"button_gold", "button_gold_down", color::OnGold, Color::Hex(0x5E2A08)},
    {"panel_night", "panel_night", color::OnNight},
};
constexpr Look kOff{"button_off", "button_off", color::Disabled};
constexpr Look kNightOff{"panel_night", "panel_night", color::Disabled};

const Look& LookOf(ButtonKind kind, ControlState state) {
    if (kind == ButtonKind::Off) return kOff;
    if (state != ControlState::Disabled) return kLooks[static_cast<int>(kind)];
    return kind == ButtonKind::Night ? kNightOff : kOff;
}

// Where the face's middle lies above the button's, in units of the art.
float FaceHeight(ButtonKind kind) { return kind == ButtonKind::Night ? 3 : kLip / 2; }

Tween WithPressEase(const Tween& tween, bool pressed) {
    return tween.With(pressed ? Ease::OutQuad : Ease::OutBack).InRealTime();
}

}  // namespace

// A picture that can wear the outline of the text beside it.
class ButtonIcon : public Image {
public:
    ButtonIcon() { mode = Mode::Fitted; }

    void Draw(Painter& painter) override {
        constexpr int kCopies = 12;
        if (outlineWidth > 0 && sprite) {
            const Rect rect = Object().LocalRect();
            const Vec2 size = sprite.Size() * std::min(rect.Width() / sprite.Size().x, rect.Height() / sprite.Size().y);
            for (int i = 0; i < kCopies; ++i) {
                const float angle = 2 * kPi * i / kCopies;
                const Vec2 shift = Vec2(std::cos(angle), std::sin(angle)) * outlineWidth;
                painter.Picture(sprite, Rect::Around(rect.Centre() + shift, size), outlineColor);
            }
        }
        Image::Draw(painter);
    }

    bool isSymbol = false;
    float outlineWidth = 0;
    Color outlineColor;
};

void StockButton::SetKind(ButtonKind kind) {
    _kind = kind;
    const float height = Object().Size().y;
    _surface->pictureScale = kind == ButtonKind::Night ? std::min(1.0f, height / 104) : height / kButtonArtHeight;
    _sinking.Kill();
    _content->SetAnchoredPosition({0, FaceHeight(kind) * height / kButtonArtHeight});
    Dress();
}

Image& StockButton::SetIcon(Sprite icon, Vec2 size) {
    if (size == Vec2()) size = Vec2(0.6f, 0.6f) * Object().Size().y;
    if (!_icon) _icon = AddBox(*_content, "Icon", {size}).Add<ButtonIcon>();
    _icon->sprite = icon;
    _icon->Object().SetSize(size);
    _icon->isSymbol = false;
    Dress();
    return *_icon;
}

Image& StockButton::SetSymbol(Sprite symbol, Vec2 size) {
    SetIcon(symbol, size);
    _icon->isSymbol = true;
    Dress();
    return *_icon;
}

StockButton& StockButton::Sparkling() {
    const float unit = Object().Size().y / kButton;
    _sparkles = AddBox(Object(), "Sparkles");
    for (const Box& box : {Box{{52, 52}, {24, -14}, anchor::TopLeft}, Box{{30, 30}, {-64, -4}, anchor::TopRight},
                           Box{{44, 44}, {-30, 34}, anchor::BottomRight}})
        AddPicture(*_sparkles, "sparkle", {box.size * unit, box.position * unit, box.anchorPoint},
                   Color::Hex(0xFFF6D0));
    Dress();
    return *this;
}

StockButton& StockButton::Silent() {
    onUsed.Remove(_click);
    return *this;
}

void StockButton::Dress() {
    const bool off = _shown == ControlState::Disabled || _kind == ButtonKind::Off;
    const Look& look = LookOf(_kind, _shown);
    _surface->sprite = _shown == ControlState::Pressed ? look.down : look.up;
    _surface->shadow = off ? Surface::Shadow() : Surface::kLowShadow;
    _caption->gradient = Shading::Down(look.text, look.breath);
    _caption->outline = {look.outline.a > 0 ? 0.075f : 0, look.outline};
    if (_icon) {
        // Symbols are drawn in the cream that night paper asks for.
        const Color ink = look.text == color::OnNight ? Color::White() : look.text;
        _icon->gradient = _icon->isSymbol ? ink : off ? color::Locked : Color::White();
        _icon->outlineWidth = _icon->isSymbol ? _caption->outline.width * _caption->format.size : 0;
        _icon->outlineColor = look.outline;
    }
    if (_sparkles) _sparkles->SetActive(!off);
}

void StockButton::Show(ControlState state) {
    const bool pressed = state == ControlState::Pressed;
    const bool moves = pressed != (std::exchange(_shown, state) == ControlState::Pressed);
    Dress();
    if (!moves) return;
    const float y = (FaceHeight(_kind) - (pressed ? kSink : 0)) * Object().Size().y / kButtonArtHeight;
    _sinking.Kill();
    _sinking = WithPressEase(Tween::MoveY(_content, y, pressed ? kDownSeconds : kUpSeconds), pressed);
}

// Icon and text are centred together, whatever the text becomes.
void StockButton::OnLateFrame() {
    if (!_icon) return;
    const Vec2 size = Object().Size();
    const bool alone = _caption->Text().empty() || !_icon->Object().ActiveSelf();
    const float beside = alone ? 0 : _icon->Object().Size().x + size.y * 0.12f;
    SceneObject& text = _caption->Object();
    text.SetOffsets({Margin() + beside, 0}, {-Margin(), 0});
    const float width = alone ? 0 : _caption->TextBounds().Width() + size.y * 0.12f;
    _icon->Object().SetAnchoredPosition({-width / 2, 0});
}

float StockButton::Margin() const { return Object().Size().y * 0.26f; }

StockButton& AddButton(SceneObject& parent, ButtonKind kind, std::string text, const Box& box) {
    SceneObject& object = AddBox(parent, text.empty() ? "Button" : text, box);
    auto& surface = object.Add<Surface>(kOff.up, Surface::kLowShadow);
    surface.takesTouches = true;
    surface.touchMargin = std::max(0.0f, (88 - box.size.y) / 2);

    auto& button = object.Add<StockButton>();
    const float textSize = box.size.y >= kMainButton ? 104 : box.size.y * 0.47f;
    button._surface = surface;
    button._content = AddBox(object, "Content");
    button._caption = AddText(*button._content, std::move(text), type::Title(textSize).Colored(Color::White()),
                              Box::Fill({button.Margin(), 0}));
    button._caption->format.lineSpacing = 0.9f;
    button._click = AddClickSound(button);
    button.onStateChanged.Add(&button, &StockButton::Show);
    button.SetKind(kind);
    return button;
}

StockButton& AddSymbolButton(SceneObject& parent, ButtonKind kind, Sprite symbol, const Box& box) {
    StockButton& button = AddButton(parent, kind, "", box);
    button.Object().SetName(symbol.Name());
    button.SetSymbol(symbol, Vec2(1, 1) * box.size.y * (kind == ButtonKind::Night ? 0.76f : 0.56f));
    return button;
}

Button& MakeTappable(SceneObject& piece) {
    auto& button = piece.Add<Button>();
    AddClickSound(button);
    button.onStateChanged.Add(&button, [&piece, giving = Tween(), down = false](ControlState state) mutable {
        const bool pressed = state == ControlState::Pressed;
        if (std::exchange(down, pressed) == pressed) return;
        giving.Kill();
        giving = WithPressEase(Tween::Scale(piece, pressed ? 0.96f : 1, pressed ? kDownSeconds : kUpSeconds), pressed);
    });
    return button;
}

Subscription AddClickSound(Control& control) {
    return control.onUsed.Add(nullptr, [] { SoundManager::PlaySound("GeneralUiClick"); });
}

}  // namespace house
