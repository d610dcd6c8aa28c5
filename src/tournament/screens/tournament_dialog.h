#pragma once

#include "ui/dialogs/presentable_canvas.h"
#include "ui/house/dialog.h"

class CountdownTimer;

constexpr Vec2 kTournamentBoard{1320, 906};

// What the tournament's dialogs share: their sounds, the fairground behind them, and their ways to close.
class TournamentDialog : public PresentableCanvas {
public:
    // With its sound. The completion handler runs when it has gone.
    void CloseDialog() override;

protected:
    // A panel that waits unseen for Open, over the fairground at that brightness or, without one, over the usual fade.
    static house::DialogPanel BuildPanel(SceneObject& root, Vec2 size, float fairgroundLight = 0);
    // Lets a tap beside the panel close it, and says so at the foot of the screen, across from who the rivals are.
    // Returns the label that says so.
    SceneObject& CloseByTapOutside(const house::DialogPanel& panel);

    void Open();
    // Opens it; before the first of them that a player sees, the feature is announced.
    void CheckForNewUnlockState();
    // The completion handler runs inside the call, while the dialog is still fading.
    void CloseAtOnce();
};

// A plaque with a clock over its left end. Its object is the whole piece.
CountdownTimer& AddCountdown(SceneObject& parent, Vec2 position, Vec2 anchorPoint);
CountdownTimer& MakeCountdown(Label& label);
void CountDownTo(CountdownTimer& timer, UtcTime end);

// The evening garden in a gold frame, that wide, with its top that far below the panel's.
SceneObject& AddTournamentWindow(SceneObject& panel, float width, float down);
void AddTurningRays(SceneObject& window);
void AddLaurels(SceneObject& parent, float fromMiddle);
house::StockButton& AddHelpButton(SceneObject& panel, float x);
