#pragma once

#include "ui/house/buttons.h"

class ChallengeController;

// What the views of a challenge are cut from. Each function also binds what it makes to the view.

// In the dialog: a window on the left, a page on the right, buttons across the lower edge.
namespace challenge_card {

constexpr Vec2 kPanelSize{1180, 716};

// Makes the view's object fill the panel, and fade in and out.
void Begin(ChallengeController& view);
// Returns the middle of the window's moon.
SceneObject& AddWindow(ChallengeController& view, Sprite window, std::string caption);
// The same with the reward on it.
SceneObject& AddRewardWindow(ChallengeController& view, Sprite window);
SceneObject& AddPage(ChallengeController& view);
// A page with the challenge's description and progress. Returns the picture above them.
Image& AddProgressPage(ChallengeController& view, Sprite picture);
SceneObject& AddButtonRow(ChallengeController& view);

}  // namespace challenge_card

// At the table: a picture on the left, two lines beside it, a button over the lower edge.
namespace challenge_widget {

constexpr Vec2 kSize{520, 128};

Image& AddIcon(ChallengeController& view, Sprite icon);
// From the picture to the right edge, with its middle that far below the top.
Label& AddLine(ChallengeController& view, std::string text, const TextStyle& style, float down, float height);
// The reward, the challenge's description and its progress.
void AddProgress(ChallengeController& view);
house::StockButton& AddAction(ChallengeController& view, house::ButtonKind kind, std::string text);

}  // namespace challenge_widget
