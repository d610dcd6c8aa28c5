#pragma once

#include "ui/house/pieces.h"

// The owl who shows a new player round, and what she speaks from.
namespace host {

// A half figure: `foot` is the middle of her lower edge, which stands on a panel's or the screen's.
Image& AddFigure(SceneObject& parent, float width, Vec2 foot, Vec2 anchorPoint);
// Its tail is at the lower left. The label's object's parent is the whole bubble.
Label& AddSpeechBubble(SceneObject& parent, std::string text, const house::Box& box);
// Night paper over the whole parent; she looks over its edge.
Label& AddNightTip(SceneObject& parent, std::string text);

}  // namespace host
