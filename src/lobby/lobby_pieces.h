#pragma once

#include "engine/motion/tween.h"
#include "ui/house/pieces.h"

namespace engine {
class Button;
class ScrollView;
}  // namespace engine

constexpr Vec2 kLobbyTile{440, 560};
constexpr Vec2 kMedallionButton{196, 200};

// One of the round buttons along the lobby's lower edge. Badges go on `medallion`.
struct MedallionButton {
    Button& button;
    SceneObject& medallion;
    Image& picture;
    Label& caption;
};
// In the parent's middle, kMedallionButton large.
MedallionButton AddMedallionButton(SceneObject& parent, Sprite picture, std::string caption);

// Two backs and the ace of hearts, that high.
void AddCardFan(SceneObject& parent, float height, Vec2 position);

// Fades and pops the object in, after waiting unseen for that long.
void PopUp(SceneObject& object, float delay = 0);

// For a horizontal view: how far its content must move left to bring that x of it as near the middle as it can get.
float ScrollToCentre(const ScrollView& view, float contentX);
// Glides there. The player can't drag meanwhile.
Tween GlideToCentre(ScrollView& view, float contentX);
