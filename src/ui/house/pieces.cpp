/*
 * Pieces are built by nesting: AddBox turns a Box into a placed child, and the other functions put
 * an image, label or surface on it and add further children inside. Later children lie over
 * earlier ones, so the order of the calls is the order of the layers. Many pieces derive one scale
 * from the height or width of their box and apply it to text, insets and picture alike, which
 * needs a box with a fixed size in that direction. Margins and shrinking holders are measured
 * again on each late frame, so they follow a changing screen or parent.
 */
#include "ui/house/pieces.h"

#include "engine/motion/idle.h"
#include "engine/motion/stock_motion.h"

namespace house {
namespace {

constexpr float kPanelLip = 9;

class SideMargins : public Component {
public:
    explicit SideMargins(bool avoidsNotch) : _avoidsNotch(avoidsNotch) {}

    void OnCreated() override { OnLateFrame(); }
    void OnLateFrame() override {
        const Vec2 screen = Object().Parent()->Size();
        // Screen gives pixels, offsets are in the parent's units. With a parent 2400 by 1080 on
        // 1200 pixels, one pixel is 2 units; a safe area from pixel 50 to 1200 gives 50 * 2 + 70 =
        // 170 on the left and -70 on the right, the 70 because 2400 is at least twice 1080.
        const float unitsPerPixel = screen.x / Screen::Width();
        const float extra = screen.x >= 2 * screen.y ? 70 : 0;
        const Rect safe = _avoidsNotch ? Screen::SafeArea() : Rect{{}, Screen::Size()};
        Object().SetOffsets({safe.min.x * unitsPerPixel + extra, 0},
                            {(safe.max.x - Screen::Width()) * unitsPerPixel - extra, 0});
    }

private:
    bool _avoidsNotch;
};

class ShrinkToFit : public Component {
public:
    void OnCreated() override { OnLateFrame(); }
    void OnLateFrame() override {
        // Leaves 40 free on either side but nothing above and below. In a parent 1440 wide, a box
        // of 1600 gets the scale 1360 / 1600 = 0.85, unless its height asks for less.
        const Vec2 room = Object().Parent()->Size() - Vec2(80, 0), size = Object().Size();
        // A parent without room yet would give a scale of zero or below, so the last one stays.
        // The 1 in the list keeps a small box from being enlarged.
        if (room.x > 0 && room.y > 0) Object().SetScale(std::min({1.0f, room.x / size.x, room.y / size.y}));
    }
};

// The point that far along a rectangle with round corners, counter-clockwise from the foot of its right side.
Vec2 AlongOutline(Rect rect, float radius, float distance) {
    // The middles of the four corner arcs. The straight sides run between them, pushed outwards by
    // the radius.
    const Rect centres = rect.Grown(-radius);
    const Vec2 corners[] = {centres.At(anchor::BottomRight), centres.max, centres.At(anchor::TopLeft), centres.min};
    const float arc = radius * kPi / 2;
    // A direction in quarter turns: 0 is right, 1 up, 2 left, 3 down. A straight side uses its own
    // number; an arc adds the share already covered, so the middle of the first arc is 0.5, or 45
    // degrees.
    const auto outwards = [&](float quarters) {
        return Vec2(std::cos(quarters * kPi / 2), std::sin(quarters * kPi / 2)) * radius;
    };
    // Ends only because each side and arc uses up some of the distance. A distance beyond one full
    // round simply starts another, which DrawLace relies on; a negative one would land before the
    // first side.
    for (int side = 0;; ++side) {
        const Vec2 from = corners[side % 4], to = corners[(side + 1) % 4];
        const float straight = (to - from).Length();
        if (distance < straight) return Lerp(from, to, distance / straight) + outwards(side);
        distance -= straight;
        if (distance < arc) return to + outwards(side + distance / arc);
        distance -= arc;
    }
}

class Fireflies : public Graphic {
public:
    Fireflies() {
        additive = true;
        color = Color::Hex(0xFFB040);
    }

    void OnActivated() override { Idle::Wake(); }
    void Draw(Painter& painter) override {
        struct Firefly {
            Vec2 home;  // in fractions of the garden
            float size, pace;
        };
        static constexpr Firefly kSwarm[] = {{{0.204f, 0.78f}, 90, 0.31f},  {{0.352f, 0.915f}, 54, 0.43f},
                                             {{0.657f, 0.905f}, 62, 0.37f}, {{0.785f, 0.82f}, 70, 0.27f},
                                             {{0.275f, 0.41f}, 66, 0.23f},  {{0.725f, 0.385f}, 80, 0.34f}};
        for (const auto& [home, size, pace] : kSwarm) {
            // The size also serves as an offset, so that the fireflies are out of step from the
            // start. Each drifts up to 36 sideways and 22 up or down, at different rates, and its
            // brightness swings between 0.5 and 1.
            const double phase = Idle::Time() * pace + size;
            const Vec2 drift(36 * std::sin(phase), 22 * std::sin(phase * 1.7));
            const float brightness = 0.75f + 0.25f * std::sin(phase * 4.3);
            painter.Picture(_glow, Rect::Around(Object().LocalRect().At(home) + drift, {size, size}),
                            Color().WithAlpha(brightness));
        }
    }

private:
    Sprite _glow = "glow";
};

// Unlike AddPicture, leaves the image's mode alone, so the picture isn't fitted to its own
// proportions.
Image& AddStretched(SceneObject& parent, Sprite sprite, const Box& box) {
    return AddBox(parent, sprite.Name(), box).Add<Image>(sprite);
}

}  // namespace

SceneObject& AddBox(SceneObject& parent, std::string name, const Box& box) {
    SceneObject& object = parent.AddChild(std::move(name)).Place(box.size, box.position);
    // A span of 1 around the centre gives anchors 0 and 1, so the object follows its parent and
    // the box's size is only added: Fill({20, 4}) is the parent less 40 by 8. With a span of 0
    // both anchors meet and the size is absolute.
    object.SetAnchors(box.anchorPoint - box.span / 2, box.anchorPoint + box.span / 2);
    return object;
}

Image& AddPicture(SceneObject& parent, Sprite sprite, const Box& box, Color tint) {
    auto& image = AddBox(parent, sprite ? sprite.Name() : "Picture", box).Add<Image>(sprite, tint);
    // A sliced picture can fill a box of any shape, so only the others are fitted.
    if (image.mode != Image::Mode::Sliced) image.mode = Image::Mode::Fitted;
    return image;
}

Label& AddText(SceneObject& parent, std::string text, const TextStyle& style, const Box& box) {
    return AddBox(parent, "Text", box).Add<Label>(std::move(text), style);
}

Canvas& MakeScreen(SceneObject& root, int sortingOrder) {
    auto& canvas = root.GetOrAdd<Canvas>();
    canvas.sortingOrder = sortingOrder;
    canvas.Fit();
    return canvas;
}

SceneObject& AddSafeArea(SceneObject& screen) { return AddBox(screen, "SafeArea").Add<SideMargins>(true).Object(); }

SceneObject& AddSideArea(SceneObject& screen) { return AddBox(screen, "SideArea").Add<SideMargins>(false).Object(); }

Image& AddFade(SceneObject& screen) {
    auto& fade = AddBox(screen, "Fade").Add<Image>(nullptr, color::Fade);
    fade.takesTouches = true;
    return fade;
}

SceneObject& AddShrinkingBox(SceneObject& parent, Vec2 size) {
    return AddBox(parent, "Holder", {size}).Add<ShrinkToFit>().Object();
}

Surface::Surface(Sprite sprite, Shadow shadow, bool laced)
    : Image(sprite), shadow(shadow), _shadowSprite("panel_shadow"), _lace(laced ? "lace" : "") {}

// The shadow and the lace come first, so that the panel covers their inner part. A 400 by 100
// panel with kHighShadow gets a shadow of 468 by 168, lowered by 16: it shows 18 above and 50
// below.
void Surface::Draw(Painter& painter) {
    if (shadow.alpha > 0) {
        const Rect rect = Object().LocalRect().Grown(shadow.spread);
        painter.SlicedPicture(_shadowSprite, Rect::Around(rect.Centre() - Vec2(0, shadow.drop), rect.Size()), 1,
                              Color().WithAlpha(shadow.alpha));
    }
    if (_lace) DrawLace(painter);
    Image::Draw(painter);
}

void Surface::DrawLace(Painter& painter) const {
    constexpr float kRadius = 47, kPitch = 37;
    Rect outline = Object().LocalRect().Grown(7);
    // The lace follows the paper and not the lip beneath it, so the lower edge moves up.
    outline.min.y += kPanelLip;
    // A panel too small for four corners of this radius goes without lace; its straight sides
    // would have negative lengths.
    if (outline.Grown(-kRadius).IsEmpty()) return;
    // The perimeter with its corners rounded. A panel of 960 by 450 has an outline of 974 by 455
    // and a length of about 2777, which gives 75 pieces. Spreading the length over that whole
    // number closes the ring without a gap.
    const float length = 2 * (outline.Width() + outline.Height()) - (8 - 2 * kPi) * kRadius;
    const int count = std::lround(length / kPitch);
    // Counted from the middle of the top edge, so that left and right are mirror images.
    const float start = outline.Height() + outline.Width() / 2 - (3 - kPi / 2) * kRadius;
    for (int i = 0; i < count; ++i) {
        const Vec2 centre = AlongOutline(outline, kRadius, start + length * i / count);
        painter.Picture(_lace, Rect::Around(centre, {46, 46}), color::PaperTop);
    }
}

Surface& AddPaperPanel(SceneObject& parent, const Box& box) {
    return AddBox(parent, "Panel", box).Add<Surface>("panel_paper", Surface::kLowShadow);
}

Surface& AddLacePanel(SceneObject& parent, const Box& box) {
    return AddBox(parent, "Panel", box).Add<Surface>("panel_paper", Surface::kHighShadow, true);
}

Surface& AddNightPanel(SceneObject& parent, const Box& box) {
    auto& panel = AddBox(parent, "Panel", box).Add<Surface>("panel_night", Surface::kLowShadow);
    // A bar 88 high gets about 0.85, a plaque 60 high the minimum of 0.6. With a vertical span,
    // size.y is only a difference from the parent's height and says nothing about the scale.
    if (box.span.y == 0) panel.pictureScale = std::clamp(box.size.y / 104, 0.6f, 1.0f);
    return panel;
}

Image& AddRow(SceneObject& parent, const Box& box, bool own) {
    return AddPicture(parent, own ? "row_own" : "row", box);
}

Label& AddRibbon(SceneObject& parent, std::string title, const Box& box) {
    Image& ribbon = AddPicture(parent, "ribbon", box);
    // A ribbon 96 high has the scale 0.75, and so text of 57 in a band 60 high.
    const float scale = ribbon.pictureScale = box.size.y / 128;
    return AddText(ribbon.Object(), std::move(title), type::Outlined(76 * scale, color::MulberryDeep),
                   Box::Band(80 * scale, 51 * scale, 72 * scale));
}

Label& AddPlaque(SceneObject& parent, std::string text, const Box& box) {
    Box inside = Box::Fill({20, 4});
    inside.position.y = 2;
    return AddText(AddNightPanel(parent, box).Object(), std::move(text),
                   type::Title(std::max(30.0f, box.size.y * 0.6f)).Colored(color::Gold), inside);
}

Label& AddBadge(SceneObject& parent, std::string number) {
    // The middle lies 10 inside the corner, so the dot stands out by 12 on both sides.
    Image& dot = AddPicture(parent, "badge_dot", {{44, 44}, {-10, -10}, anchor::TopRight});
    return AddText(dot.Object(), std::move(number), type::Number(30).Colored(Color::White()).Fitted(TextFit::Overflow));
}

Label& AddTip(SceneObject& parent, std::string text, const Box& box, Vec2 side) {
    Surface& panel = AddPaperPanel(parent, box);
    panel.pictureScale = 0.6f;
    // The pointer's foot covers the panel's edge and lip.
    const Vec2 outwards = (side - anchor::Centre) * 2;
    // The lower edge has the lip, so there the pointer is pushed out less.
    const float reach = side == anchor::Bottom ? 2 : 6;
    // The picture points down unturned: for Bottom the angle is -90 + 90 = 0, for Right 0 + 90 =
    // 90.
    AddPicture(panel.Object(), "tip_pointer", {{36, 24}, outwards * reach, side})
        .Object()
        .SetAngle(Degrees(std::atan2(outwards.y, outwards.x)) + 90);
    Box inside = Box::Fill({32, 18});
    inside.position.y = 3;
    return AddText(panel.Object(), std::move(text), type::Body(32), inside);
}

Label& AddToast(SceneObject& screen, std::string text, Sprite icon, float width) {
    SceneObject& toast = AddNightPanel(screen, {{width, 88}, {0, -72}, anchor::Top}).Object();
    AddPicture(toast, icon, {{96, 96}, {56, 6}, anchor::Left});
    // At a width of 760 the text runs from 120 to 732, which clears the icon's right edge at 104
    // by 16.
    return AddText(toast, std::move(text), type::Body(32).Colored(color::OnNight).Aligned(anchor::Left),
                   {{width - 148, 76}, {46, 3}});
}

Image& AddBar(SceneObject& parent, const Box& box) {
    const float scale = box.size.y / 40;
    Image& track = AddPicture(parent, "bar_track", box);
    Image& fill = AddPicture(track.Object(), "bar_fill", Box::Fill(Vec2(6, 6) * scale));
    track.pictureScale = fill.pictureScale = scale;
    fill.fillAmount = 0;
    return fill;
}

SceneObject& AddSpinner(SceneObject& parent, const Box& box) {
    SceneObject& spinner = AddBox(parent, "Spinner", box);
    // The beat works on a child, which leaves the outer box to whoever places the spinner.
    SceneObject::Build("Heart", spinner, [](SceneObject& heart) {
        heart.Stretch().Add<Image>("heart_token");
        heart.Add<KeepAwake>();
        auto& animator = heart.Add<Animator>();
        animator.timeBase = TimeBase::Real;
        animator.AddState("Beat", Heartbeat(heart));
    });
    return spinner;
}

Avatar AddAvatar(SceneObject& parent, const Box& box, Sprite picture, Sprite frame) {
    // In the art, 240 square, the circle is 204 wide and lies 16 below the middle.
    const float scale = box.size.x / 204;
    // A box 102 wide halves the art to 120 square and raises it by 8, so that the circle fills the
    // box.
    const Box art{Vec2(240, 240) * scale, {0, 16 * scale}};
    SceneObject& avatar = AddBox(parent, "Avatar", box);
    // Braces are evaluated from left to right, so the frame is added first and the picture lies
    // over it. Reordering Avatar's members would swap the layers.
    return {avatar, AddPicture(avatar, frame, art), AddPicture(avatar, picture, art)};
}

Garden AddGarden(SceneObject& screen) {
    SceneObject& garden = AddBox(screen, "Garden");
    AddStretched(garden, "table_ground", Box::Fill());
    Image& moon = AddStretched(garden, "table_moon", {{1000, 1000}, {0, 100}});
    // Half its width in from the side, so its outer edge is flush with the screen's; the span of 1
    // makes it as high as the parent.
    AddStretched(garden, "table_left", {{760, 0}, {380, 0}, anchor::Left, {0, 1}});
    AddStretched(garden, "table_right", {{760, 0}, {-380, 0}, anchor::Right, {0, 1}}).Object().SetScale(-1, 1);
    AddStretched(garden, "paper_grain", Box::Fill()).mode = Image::Mode::Tiled;
    AddBox(garden, "Fireflies").Add<Fireflies>();
    return {garden, moon};
}

}  // namespace house
