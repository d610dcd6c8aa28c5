#pragma once

#include "engine/core.h"
#include "engine/ui/canvas.h"

// Shows the rules before the first game, and connects the pass screen with its help.
class TutorialOnGameScene : public Component {
public:
    static constexpr const char* keyTutorFTUE = "TutorFTUE";
    static inline Global<Ref<TutorialOnGameScene>> inst;

    void OnCreated() override;
    // Opens the slides if they are due, and lets the game go if not.
    void StartFromController();
    static bool NeedShowTutorialSlides();
    void SetPlayerSeeSlides();
    static void ResetSlides();  // on the device only

    int countCardSelectedOnPassState() const { return _countCardSelectedOnPassState; }
    void SetCountCardSelectedOnPassState(int count);
    Event<int> actionCountCardSelectedOnPassState;

    Ref<SceneObject> parentForTutor;
    Ref<CanvasGroup> tipsSelectThisCard;  // the pass screen's
    bool isPlayerNotSeeSlidesBefore = false;
    bool isPlayerSeeNowSlides = false;  // holds the game, from the scene's start

private:
    int _countCardSelectedOnPassState = 0;
};
