#pragma once

#include "engine/motion/animator.h"
#include "ui/house/buttons.h"
#include "ui/house/modal.h"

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

// What opens and closes something modal.
enum class ModalKind {
    Dialog,  // a PresentableCanvas: the stock animator (see AddDialogAnimator) opens it by itself
    Window,  // a BaseWindowView: it fills the parent that it is given, and OpenInCenter pops it in
    Plain,   // nothing: a spinner, or a screen that brings its own animator
};

struct ModalStyle {
    ModalKind kind = ModalKind::Dialog;
    Color shade = color::Fade;         // even a clear backdrop takes the touches
    std::string endEvent = "Dismiss";  // what a dialog's animator sends when it has closed
    bool startsClosed = false;         // a dialog that is kept, and waits unseen for AnimateIn
};

// The one way to build something modal on `root`: a canvas over all before it, a backdrop that keeps touches and the
// back key from what lies under it (see Modal), and an empty content that answers neither while it opens or closes.
class ModalScreen {
public:
    // The content fills the screen, and fades in.
    explicit ModalScreen(SceneObject& root, ModalStyle style = {});
    // The content has that size and pops in. It shrinks where the screen is too small, also if it grows later.
    ModalScreen(SceneObject& root, Vec2 size, ModalStyle style = {});

    SceneObject& Object() const { return _content; }  // the parent for everything on it; has the canvas group
    Image& Fade() const { return _fade; }
    Animator& Motion() const { return *_root.Get<Animator>(); }  // a dialog's

private:
    void MakeModal(ModalStyle style, bool pops);

    SceneObject& _root;
    Image& _fade;
    SceneObject& _content;
};

// A modal screen whose content is a lace panel. Its parts are asked for from the top down:
//     DialogPanel panel(root, {960, 450});  // a window: panel(root, {960, 450}, {ModalKind::Window})
//     panel.Emblem("hearts_broken");
//     dialog._title = panel.Title("FORFEIT?", color::RedOnPaper);
//     dialog._message = panel.Text();
//     auto buttons = panel.Buttons();
//     dialog._cancel = buttons.Secondary("CANCEL");
// Questions are 920 to 1060 wide, boards 1220.
class DialogPanel : public ModalScreen {
public:
    DialogPanel(SceneObject& root, Vec2 size, ModalStyle style = {});

    // One of these two may straddle the top edge.
    Image& Emblem(Sprite emblem);
    Label& Ribbon(std::string title, float width = 660);

    Label& Title(std::string text = {}, Color color = color::OnPaper);
    // Each takes that height below what came before or, without one, all the room down to the buttons. A text
    // that takes all the room makes the panel higher rather than run out of it.
    Label& Text(std::string text = {}, float height = 0);
    SceneObject& Content(float height = 0);

    ButtonRow Buttons() const { return ButtonRow(Object()); }
    StockButton& CloseButton() const;  // its object is named "CloseButton"

private:
    Box Take(float height, float inset);

    float _taken;  // from the top
};

}  // namespace house
