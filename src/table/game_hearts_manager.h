#pragma once

#include "foundation/core/singletons.h"

class Card2D;
class CardContainer2D;
class TutorialManager;
namespace engine {
class CanvasGroup;
}

// Seconds played in this round and in the whole game.
class RoundAndGameTimer {
public:
    void Update() {
        currentRoundTime += Clock::DeltaTime();
        currentGameTime += Clock::DeltaTime();
    }
    int GetRoundTime() const { return static_cast<int>(currentRoundTime); }
    int GetGameTime() const { return static_cast<int>(currentGameTime); }
    void SetRoundTime(int seconds) { currentRoundTime = static_cast<float>(seconds); }
    void SetGameTime(int seconds) { currentGameTime = static_cast<float>(seconds); }

private:
    float currentRoundTime = 0, currentGameTime = 0;
};

// The root of the game scene. A game also runs without one, and with any of its references empty.
class GameHeartsManager : public Singleton<GameHeartsManager> {
public:
    // Null without a root, and until the scene is bound to the application.
    static TutorialManager* Tutorial();

    void OnFrame() override;
    void OnPauseChanged(bool paused) override { isPaused = paused; }
    void OnFocusChanged(bool focused) override { isPaused = !focused; }

    // Hiding the button counts as opening the menu, except in the tutorial, which has neither.
    void SetActiveMenuBtn(bool show);
    // Dismisses the scene's dialogs and the menu; it has none of either.
    void ClosePopUpsModals() {}
    // The picture for a new card; none, as the cards are not shown.
    Ref<Card2D> GetCard2D() { return nullptr; }

    Ref<CardContainer2D> userHand2D;
    Ref<CanvasGroup> canvasGroupAll2d;
    Ref<SceneObject> menuBtn;
    Ref<TutorialManager> tutorialManager;
    RoundAndGameTimer roundAndGameTimer;
    int AIDifficultyInfo = 1;
    bool mainMenuIsOpen = false;  // holds the game

private:
    bool isPaused = false;
};
