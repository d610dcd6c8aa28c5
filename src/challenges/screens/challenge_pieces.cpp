/*
 * Builds the parts that challenge views are assembled from and places them by fixed measures. On
 * the card, Begin prepares the view's object and its animator, and window, page and button row are
 * then hung on that object. The widget's parts go on the view's object in the same way. Labels,
 * bars and images that change later are stored in the view's fields and start out empty or with a
 * stock picture.
 */
#include "challenges/screens/challenge_pieces.h"

#include "challenges/screens/challenge_controller.h"
#include "challenges/screens/progress_bar.h"
#include "engine/motion/stock_motion.h"
#include "engine/ui/layout.h"

using namespace house;

namespace {

// Leaving the Close state means that the fade out has run its course, so the view is dismissed
// only then. The search upward includes the animator's own object, which is where Begin finds the
// controller.
class ChallengeConrollerAnimationBehavior : public StateBehaviour {
    void OnStateExit(Animator& animator, const AnimatorState&) override {
        animator.Object().GetAbove<ChallengeController>()->Dismiss();
    }
};

void AddBar(ChallengeController& view, SceneObject& parent, const Box& box, float textSize) {
    view.progressBar = ProgressBar::AddTo(parent, box);
    // The label is a child of the bar, so the bar has to be made first.
    view.progressLabel = AddText(view.progressBar->Object(), "", type::OnBar(textSize).Fitted(TextFit::Overflow));
}

}  // namespace

namespace challenge_card {

// The window covers 50 to 454 of the panel's 1180 and the page 486 to 1130, which leaves 32
// between them. Both reach from 100 to 612 below the top.
constexpr Vec2 kWindowSize{404, 512}, kPageSize{644, 512};
constexpr float kInset = 50, kMiddle = -356;

void Begin(ChallengeController& view) {
    SceneObject& root = view.Object().Stretch();
    auto& animator = root.Add<Animator>();
    // Real time keeps the fades running even while game time stands still.
    animator.timeBase = TimeBase::Real;
    // Still(0) holds a clip at its first moment: a fade in is invisible there, a fade out fully
    // visible.
    animator.AddState("Hidden", FadeIn(root).Still(0));
    animator.AddState("Show", FadeIn(root));
    animator.AddState("Shown", FadeOut(root).Still(0));
    animator.AddState("Close", FadeOut(root)).Then("Closed").Add<ChallengeConrollerAnimationBehavior>();
    animator.AddState("Closed");
    // Close and Closed are left out, so a second trigger can't start the fade again.
    for (const char* trigger : {"trig-close", "Trig-Exit"})
        for (const char* from : {"Hidden", "Show", "Shown"}) animator.Go(from, "Close").On(trigger);
    animator.Go("Hidden", "Show").On("trig-show");
}

SceneObject& AddWindow(ChallengeController& view, Sprite window, std::string caption) {
    SceneObject& frame =
        AddPicture(view.Object(), window, {kWindowSize, {kInset + kWindowSize.x / 2, kMiddle}, anchor::TopLeft})
            .Object();
    AddText(frame, std::move(caption), type::Title(46).Colored(color::OnNight), Box::Band(70, 436, 30));
    // The box has no size of its own; what is put into it is placed around this point, 186 below
    // the window's top.
    return AddBox(frame, "Moon", {{}, {0, -186}, anchor::Top});
}

SceneObject& AddRewardWindow(ChallengeController& view, Sprite window) {
    SceneObject& moon = AddWindow(view, window, "REWARD");
    view._rewardImage = AddPicture(moon, "medal_large", {{260, 312}, {0, -22}});
    view.largeMedal = "medal_large";
    return moon;
}

SceneObject& AddPage(ChallengeController& view) {
    return AddRow(view.Object(), {kPageSize, {-kInset - kPageSize.x / 2, kMiddle}, anchor::TopRight}).Object();
}

Image& AddProgressPage(ChallengeController& view, Sprite picture) {
    SceneObject& page = AddPage(view);
    view.descriptionLabel = AddText(page, "", type::Body(44).Fitted(TextFit::Block), Box::Band(176, 296, 40));
    AddBar(view, page, {{532, 64}, {0, -436}, anchor::Top}, 44);
    SceneObject& medallion = AddPicture(page, "medallion", {{176, 176}, {0, -114}, anchor::Top}).Object();
    return AddPicture(medallion, picture, {{124, 124}, {0, 3}});
}

SceneObject& AddButtonRow(ChallengeController& view) {
    SceneObject& row = AddBox(view.Object(), "Buttons", {{0, kButton}, {0, 2}, anchor::Bottom, {1, 0}});
    row.Add<HorizontalLayout>(16);
    return row;
}

}  // namespace challenge_card

namespace challenge_widget {

// Text runs from 104 to 504 in a widget 520 wide. The icon ends at 96, 8 before it.
constexpr float kTextLeft = 104, kTextWidth = 400;

Image& AddIcon(ChallengeController& view, Sprite icon) {
    return AddPicture(view.Object(), icon, {{88, 100}, {52, 2}, anchor::Left});
}

Label& AddLine(ChallengeController& view, std::string text, const TextStyle& style, float down, float height) {
    Label& label = AddText(view.Object(), std::move(text), style.Aligned(anchor::Left),
                           {{kTextWidth, height}, {kTextLeft + kTextWidth / 2, -down}, anchor::TopLeft});
    label.format.lineSpacing = 1.1f;
    return label;
}

void AddProgress(ChallengeController& view) {
    view._rewardImage = AddIcon(view, "medal");
    view.descriptionLabel = AddLine(view, "", type::Body(28).Colored(color::OnNight).Fitted(TextFit::Block), 42, 64);
    // The bar ends at 104 + 232 = 336, and AddAction's button begins at 520 - 92 - 84 = 344, so
    // they stay 8 apart.
    AddBar(view, view.Object(), {{232, 32}, {kTextLeft + 116, -94}, anchor::TopLeft}, 30);
}

StockButton& AddAction(ChallengeController& view, ButtonKind kind, std::string text) {
    return AddButton(view.Object(), kind, std::move(text), {{168, kBarButton}, {-92, 12}, anchor::BottomRight});
}

}  // namespace challenge_widget
