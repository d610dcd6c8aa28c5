#pragma once

#include "engine/input/input.h"
#include "ui/dialogs/base_window_view.h"

namespace engine {
class CanvasGroup;
class Image;
class Label;
}  // namespace engine

// A few words beside the trick. It takes no touches, and goes with the next one, the next tip or its time.
class BaseTip : public BaseWindowView, public ISelectHandler {
public:
    // The middle right of the table, where the tips are made and shown.
    static SceneObject& AddPlace(SceneObject& screen);
    template <class Tip>
    static Tip& AddTo(SceneObject& place) {
        Tip& tip = place.AddChild(TypeName<Tip>()).template Add<Tip>();
        tip.Build(Tip::kText);
        return tip;
    }

    // A showing that is still under way is completed first.
    void Open(float timeToHide, Callback onComplete);
    void ForceClose();
    void SetText(std::string_view str);
    void SetAnchorY(float y);

    void OnActivated() override { Input::Select(Object()); }
    void OnDeselect() override { ForceClose(); }

    bool showOnThisRound = false;

protected:
    void Build(std::string_view words);

    Ref<Label> text;
    Ref<SceneObject> back;

private:
    void AwaitToHide(float timeToHide, Callback onComplete);
    void CloseTip();
    void Complete();

    Ref<CanvasGroup> _canvasGroup;
    Callback _onComplete;
    TimerHandle _awaiter;
};

struct OneTipThe2CMustBePlayedFirst : BaseTip {
    static constexpr const char* kText = "The <b><color=#F2C50F>two of clubs</color></b> must be played first";
};

struct OneTipHighestCardTakesTheTrick : BaseTip {
    static constexpr const char* kText =
        "The <b><color=#F2C50F>highest card</color></b> of the original suit played takes the trick";
};

struct OneTipYouWonTheTrick : BaseTip {
    static constexpr const char* kText =
        "You won the trick - <b><color=#F2C50F>choose</color></b> a card to lead the next trick";
};

struct OneTipTrickHaveQS : BaseTip {
    static constexpr const char* kText =
        "The <b><color=#F2C50F>queen of spades</color></b> costs whoever takes her 13 points";
};

struct OneTipHumanTakeQSCardOnPass : BaseTip {
    static constexpr const char* kText =
        "You were passed the <b><color=#F2C50F>queen of spades</color></b>. Take care!";
};

struct OneTipChanceToSafelyPlayQS : BaseTip {
    static constexpr const char* kText =
        "A higher spade is out: play your <b><color=#F2C50F>queen</color></b> safely now";
};

struct OneTipTryToAvoidAnyHeart : BaseTip {
    static constexpr const char* kText = "Try to <b><color=#F2C50F>avoid hearts</color></b>: each one costs 1 point";
};

class OneTipShowNoHaveStartSuit : public BaseTip {
public:
    static constexpr const char* kText = "You have none of this suit: play <b><color=#F2C50F>any card</color></b>";

    void Build(std::string_view words);
    void SetSuit(std::string_view suit);  // "C", "D", "S" or "H"; anything else changes nothing

private:
    Ref<Image> suitImg;
};

// A plain line in a tip's place, which stays until its owner takes it away.
class OneTipsText : public BaseWindowView {
public:
    static OneTipsText& AddTo(SceneObject& place);
    void SetText(std::string_view str);
    void SetAnchorY(float y) { back->SetAnchoredPosition({0, y}); }

private:
    Ref<Label> text;
    Ref<SceneObject> back;
};
