/*
 * Fills four gallery pages with procedural shapes, layouts, moving effects and controls caught
 * while open. Each page is a function that receives an empty screen and adds objects to it; the
 * Sample constants at the end pair these functions with names, and the gallery finds them through
 * Sample::All(). The first three functions lay out their exhibits with a Sheet, which hands back
 * one box for each caption. The objects belong to the screen and go on moving after the function
 * has returned.
 */
#include "engine/ui/layout.h"
#include "foundation/dormant/small_components.h"
#include "foundation/util/ui_tween_helpers.h"
#include "ui/dormant/procedural_graphics.h"
#include "ui/house/controls.h"
#include "ui/house/sample.h"
#include "ui/widgets/effects.h"
#include "ui/widgets/flow_layout.h"

namespace {

using namespace house;

// Captioned tiles in a grid.
class Sheet {
public:
    // Nine tiles make 3 by 3, which takes 3 * 420 + 2 * 28 = 1316 by 3 * 310 + 2 * 28 = 986 and so
    // fits even a 1440 x 1080 screen. A tenth would start a row that doesn't fit.
    explicit Sheet(SceneObject& screen) : _grid(AddBox(screen, "Sheet")) {
        _grid.Add<GridLayout>(Vec2(420, 310), Vec2(28, 28), 3).alignment = anchor::Centre;
    }
    // Returns the box for the exhibit, not the tile around it: what a caller adds stays clear of
    // the caption, because the box sits 26 above the middle. The panel gets no size here, as the
    // grid gives it one.
    SceneObject& Tile(std::string caption) {
        SceneObject& tile = AddNightPanel(_grid, {}).Object();
        AddText(tile, std::move(caption), type::Body(30).Colored(color::OnNight), {{380, 40}, {0, 42}, anchor::Bottom});
        return AddBox(tile, "Exhibit", {{340, 190}, {0, 26}});
    }

private:
    // The screen owns the grid, so a Sheet may go out of scope as soon as its tiles are filled.
    SceneObject& _grid;
};

void ShowShapes(SceneObject& screen) {
    Sheet sheet(screen);
    const auto gradient = [&](const char* caption, GradientType type) -> GradientFill& {
        auto& fill = sheet.Tile(caption).Add<GradientFill>();
        fill.gradientType = type;
        fill.color = color::Gold;
        fill.endColor = color::Mulberry;
        return fill;
    };
    gradient("Linear, down", GradientType::Linear);
    gradient("Linear, left", GradientType::Linear).direction = GradientDirection::Left;
    gradient("Bar", GradientType::Bar);
    gradient("Radial", GradientType::Radial);
    gradient("Diagonal", GradientType::Diagonal);

    auto& arc = sheet.Tile("Arc").Add<Arc>();
    arc.color = color::Gold;
    arc.fillColor = color::Red;
    // The same band twice: with a multiplier of 0 the bar stays straight, with 50 it bends.
    for (const float rise : {0, 50}) {
        SceneObject& band = AddBox(sheet.Tile(rise > 0 ? "Curved glow bar" : "Glow bar"), "Band", Box::Fill({0, 50}));
        auto& glow = band.Add<GlowBar>();
        glow.startColor = color::Gold;
        glow.endColor = color::Gold.WithAlpha(0);
        band.Add<CurvedElement>().curveMultiplier = rise;
    }
    AddText(sheet.Tile("Two-colour gradient"), "Hearts", type::Title().Colored({}), {{340, 100}})
        .Object()
        .Add<UIEffects::Gradient>()
        .SetColors({"", color::GoldLight, color::Red});
}

void ShowLayouts(SceneObject& screen) {
    Sheet sheet(screen);
    // The hearts grow by 16 each, so three measure 40, 56 and 72, and uneven sizes make the
    // alignment visible. The faint image behind them shows how large the area is, which matters
    // where a layout resizes it.
    const auto hearts = [&](const char* caption, int count = 3) -> SceneObject& {
        SceneObject& area = sheet.Tile(caption);
        area.Add<Image>(Sprite(), color::Paper.WithAlpha(0.12f));
        for (int i = 0; i < count; ++i) AddPicture(area, "heart_token", {Vec2(1, 1) * (40.0f + 16 * i)});
        return area;
    };
    using enum FlowLayout::AlignmentType;
    hearts("Row").Add<HorizontalLayout>(12);
    hearts("Column, top right").Add<VerticalLayout>(4, anchor::TopRight);
    hearts("Grid", 7).Add<GridLayout>(Vec2(70, 70), Vec2(12, 12));
    hearts("Flow, bottom left").Add<HorizontalFlowLayout>().SetAlignment(BottomLeft);
    // A column aligned to the bottom puts its first child lowest, so the smallest heart is at the
    // foot.
    hearts("Flow, upwards").Add<VerticalFlowLayout>().SetAlignment(BottomCenter);
    hearts("Flow, resized").Add<HorizontalFlowLayout>().autoResize = true;
}

// The gems start at the lower left, drift at their own speed, and turn towards the larger gem at
// the upper right when 0.7 s of their lives are left. The source and the target share one parent,
// so both positions are in the same coordinates.
void AddFlyingGems(SceneObject& area) {
    SceneObject& source = AddBox(area, "Gems", {{40, 40}, {-120, -50}});
    auto& gems = source.Add<ParticleSystem>();
    gems.sprites = {"gem"};
    gems.looping = true;
    gems.rate = 14;
    gems.speed = {30, 70};
    gems.Play();
    auto& mover = source.Add<ParticleMoveToPosition>();
    mover.Target = AddPicture(area, "gem", {{70, 70}, {130, 55}}).Object();
    mover.delay = 0.7f;
    mover.speed = 5;
}

void ShowEffects(SceneObject& screen) {
    Sheet sheet(screen);
    const auto token = [&](const char* caption) -> Image& {
        return AddPicture(sheet.Tile(caption), "heart_token", {{130, 130}});
    };
    token("Turn").Object().Add<TurnAnimation>().speed = 40;
    token("Rotate").Object().Add<RotateAnimation>().speed = {0, 60, 0};
    token("Rock").Object().Add<VacillationAnimation>(0.4f, 25.0f, Vec2(0.5f, 0.6f));
    auto& shrink = token("Scale along a curve").Object().Add<ShrinkAnimation>();
    shrink.curve = {{0, 1}, {0.5f, 0.5f, Ease::OutQuad}, {1, 1, Ease::OutBack}};
    shrink.loop = true;
    Image& faded = token("Fade in");
    // The fader only raises the alpha, so the token must start invisible for the fade to be seen.
    faded.SetAlpha(0);
    faded.Object().Add<FaderActive>().faderImage = faded;
    auto& group = token("There and back").Object().Add<CanvasGroup>();
    UiTweenHelpers::FadeThereAndBack(group, 0.1f, 1, 0.3f, 0.3f, 0.6f).With(Ease::Linear).Forever();

    // The moving box carries the trail, and the heart fills it as a child, so one tween moves
    // both.
    SceneObject& flying = AddBox(sheet.Tile("Path and trail"), "Flying", {{60, 60}, {-140, -60}});
    AddPicture(flying, "heart_token", Box::Fill());
    flying.Add<Trail>().time = 0.7f;
    UiTweenHelpers::AnchoredPath(flying, {{140, -60}, {-80, 120}, {80, 120}}, 1.5f, PathType::CubicBezier)
        .Forever(Loop::ThereAndBack);
    AddFlyingGems(sheet.Tile("Particles to a target"));

    SceneObject& rate = sheet.Tile("Frames a second");
    rate.Add<FpsCounter>();
    rate.Add<FpsDisplay>(AddText(rate, "", type::Number().Colored(color::Gold)));
    Layout::RebuildNow(screen);  // the gems take their aim before the first layout step
}

void ShowOpenControls(SceneObject& screen) {
    SceneObject& panel = AddPaperPanel(screen, {{1240, 860}}).Object();
    Dropdown& dropdown = AddDropdown(panel, {{520, 88}, {-290, 320}});
    for (int round = 1; round <= 12; ++round) dropdown.AddOptions({Format("Round {0}", round)});
    dropdown.SetValue(4);
    TextField& field = AddTextField(panel, "Your name", {{520, 88}, {290, 320}});
    field.SetText("A name far too long for this field, Наталья");
    // The controls open a moment later, when the page has already been laid out. The lambda
    // outlives this function; that works because dropdown and field are references to objects in
    // the scene, and capturing them reaches those objects. A plain local variable used in here
    // would be gone by then.
    Timers::After(&panel, 0.1f, [&] {
        dropdown.OnPointerClick({});
        field.BeginEditing();
    });
}

const Sample shapes("sheet/shapes", ShowShapes);
const Sample layouts("sheet/layouts", ShowLayouts);
const Sample effects("sheet/effects", ShowEffects);
// Pictured after 0.3 s, which leaves 0.2 s after the controls open. A shorter time than 0.1 s
// would show them closed.
const Sample openControls("sheet/controls_open", ShowOpenControls, 0.3f);

}  // namespace
