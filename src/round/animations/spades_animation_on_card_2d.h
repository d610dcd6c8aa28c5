#pragma once

#include "engine/core.h"
#include "engine/ui/image.h"
#include "foundation/core/sender.h"

class GameScoreStateView;
struct SpadeQueenBrokenEventArgs;
struct SpadeQueenEventArgs;

// Marks the queen of spades twice: on her card when she is played, and on the seat that takes her.
class SpadesAnimationOnCard2D : public Component {
public:
    static SpadesAnimationOnCard2D& Create(SceneObject& canvas);
    static void AnimationSpadeOnUI(Image& icon, bool hardFast);

    void Initialize();
    void Uninitialize();
    void OnLateFrame() override;

    // Four spades pop out of that rectangle, and move with it.
    void ShowAnimation(SceneObject& card);
    void Test();  // for developers: the same on `testCard`, if there is one

    bool isRun = false;  // holds the game, until the last spade begins to fade
    Ref<GameScoreStateView> gameScoreStateView;
    Ref<SceneObject> testCard;

private:
    void OnBrokenSpadeQueenEvent(Sender, const SpadeQueenBrokenEventArgs& args);
    void OnSpadeQueenTake(Sender, const SpadeQueenEventArgs& args);

    Ref<SceneObject> _card;
    std::vector<Ref<Image>> listSpades;
};
