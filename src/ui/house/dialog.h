#pragma once

#include "engine/motion/animator.h"
#include "ui/house/buttons.h"

namespace house {

// Buttons across a panel's lower edge, from left to right; the confirming one comes last. The active ones are centred.
class ButtonRow {
public:
    explicit ButtonRow(SceneObject& panel);

    StockButton& Primary(std::string text) { return Add(ButtonKind::Go, std::move(text)); }
    StockButton& Secondary(std::string text) { return Add(ButtonKind::Paper, std::move(text)); }
    StockButton& Danger(std::string text) { return Add(ButtonKind::Danger, std::move(text)); }
    StockButton& Price(std::string gems);
    StockButton& Add(ButtonKind kind, std::string text);

private:
    SceneObject& _row;
};

// Builds a dialog on `root`: its own canvas, the fade, a lace panel that shrinks on narrow screens, and the stock
// animator (see AddDialogAnimator), which sends `endEvent` when it has closed. Its parts are asked for from the top
// down:
//     DialogPanel panel(root, {960, 450});
//     panel.Emblem("hearts_broken");
//     dialog._title = panel.Title("FORFEIT?", color::RedOnPaper);
//     dialog._message = panel.Text();
//     auto buttons = panel.Buttons();
//     dialog._cancel = buttons.Secondary("CANCEL");
// Questions are 920 to 1060 wide, boards 1220.
class DialogPanel {
public:
    DialogPanel(SceneObject& root, Vec2 size, std::string endEvent = "Dismiss");

    SceneObject& Object() const { return _panel; }  // the parent for everything else on it
    Image& Fade() const { return _fade; }
    Animator& Motion() const { return _animator; }

    // One of these two may straddle the top edge.
    Image& Emblem(Sprite emblem);
    Label& Ribbon(std::string title, float width = 660);

    Label& Title(std::string text = {}, Color color = color::OnPaper);
    // Each takes that height below what came before or, without one, all the room down to the buttons.
    Label& Text(std::string text = {}, float height = 0);
    SceneObject& Content(float height = 0);

    ButtonRow Buttons() const { return ButtonRow(_panel); }
    StockButton& CloseButton() const;  // its object is named "CloseButton"

private:
    Box Take(float height, float inset);

    Image& _fade;
    SceneObject& _panel;
    Animator& _animator;
    float _taken;  // from the top
};

}  // namespace house
