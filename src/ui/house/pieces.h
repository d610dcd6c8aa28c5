#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "ui/house/palette.h"

// The stock pieces that all screens are cut from. Each function adds one child to `parent`, on top of the others.
namespace house {

// Where a piece goes: `{{400, 96}, {0, -110}, anchor::Top}` is a size, and its middle from a point of the parent.
struct Box {
    Vec2 size, position;
    Vec2 anchorPoint = anchor::Centre;
    Vec2 span;  // the share of the parent's size that is added to its own

    static constexpr Box Fill(Vec2 inset = {}) { return {inset * -2, {}, anchor::Centre, {1, 1}}; }
    // Across the parent, with its middle that far below the top edge.
    static constexpr Box Band(float height, float down, float inset = 0) {
        return {{-2 * inset, height}, {0, -down}, anchor::Top, {1, 0}};
    }
};

SceneObject& AddBox(SceneObject& parent, std::string name, const Box& box = Box::Fill());
// Fitted in its own proportions; sliced if it has borders.
Image& AddPicture(SceneObject& parent, Sprite sprite, const Box& box, Color tint = {});
Label& AddText(SceneObject& parent, std::string text, const TextStyle& style, const Box& box = Box::Fill());

// Makes `root` a canvas over the whole screen: 1080 high, 1440 to 2400 wide.
Canvas& MakeScreen(SceneObject& root, int sortingOrder = 0);
// For what keeps its distance to a side of the screen: clear of a notch, and further in on very wide screens.
SceneObject& AddSafeArea(SceneObject& screen);
// The same for what gets out of a notch's way by itself.
SceneObject& AddSideArea(SceneObject& screen);
// Darkens what lies behind, and takes its touches.
Image& AddFade(SceneObject& screen);
// A holder of that size in the parent's middle that shrinks as a whole where the parent is too small for it.
SceneObject& AddShrinkingBox(SceneObject& parent, Vec2 size);

// A sliced picture with its shadow and lace. It has no children of its own, so its object can carry a layout.
class Surface : public Image {
public:
    struct Shadow {
        float spread = 0, drop = 0, alpha = 0;
    };
    static constexpr Shadow kHighShadow{34, 16, 0.9f}, kLowShadow{22, 10, 0.55f};

    Surface(Sprite sprite, Shadow shadow, bool laced = false);
    void Draw(Painter& painter) override;

    Shadow shadow;

private:
    void DrawLace(Painter& painter) const;

    Sprite _shadowSprite, _lace;
};

Surface& AddPaperPanel(SceneObject& parent, const Box& box);  // tiles
Surface& AddLacePanel(SceneObject& parent, const Box& box);   // dialogs and boards only
Surface& AddNightPanel(SceneObject& parent, const Box& box);  // seats, bars, plaques
Image& AddRow(SceneObject& parent, const Box& box, bool own = false);

// Of these the label is returned; its object's parent is the whole piece.
Label& AddRibbon(SceneObject& parent, std::string title, const Box& box);  // 128 high
Label& AddPlaque(SceneObject& parent, std::string text, const Box& box);   // gold on night; 60 high on a tile
Label& AddBadge(SceneObject& parent, std::string number);                  // on the top right corner
// Its pointer is on that side: anchor::Bottom, Top, Left or Right.
Label& AddTip(SceneObject& parent, std::string text, const Box& box, Vec2 side = anchor::Bottom);
// At the top of the screen. Moving it in and out is the caller's.
Label& AddToast(SceneObject& screen, std::string text, Sprite icon, float width = 760);

// Returns the fill, empty: set or tween its fillAmount. Its parent is the track, for a text in type::OnBar.
Image& AddBar(SceneObject& parent, const Box& box);
// A heart that beats, also while game time stands still.
SceneObject& AddSpinner(SceneObject& parent, const Box& box);

struct Avatar {
    SceneObject& object;
    Image &frame, &picture;
};
// The box is the frame's circle; ears and crowns stand over it.
Avatar AddAvatar(SceneObject& parent, const Box& box, Sprite picture = "avatar_default", Sprite frame = "frame_plain");

struct Garden {
    SceneObject& object;
    Image& moon;
};
// The table's ground, moon, foliage and fireflies, over the whole parent.
Garden AddGarden(SceneObject& screen);

}  // namespace house
