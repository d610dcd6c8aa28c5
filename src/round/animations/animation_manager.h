#pragma once

#include "engine/ui/canvas.h"
#include "foundation/core/singletons.h"

class FinalScoreDiagramAnimation;
class GameScoreStateView;
class Hearts2DBrokenAnimation;
class PerfectRoundAnimation;
class SpadesAnimationOnCard2D;
class WinTextAnimationOnEndRound;
struct PlayerScoreInfo;

// The hub of the table's animations. A game also runs without one, and with any of its references empty.
class AnimationManager : public Singleton<AnimationManager> {
public:
    using Groups = std::vector<Ref<CanvasGroup>>;
    static constexpr int EffectsOrder = 9;  // over the seats and the raised hand, under every dialog

    // The hub with all its animations, on canvases of their own.
    static AnimationManager& Create(SceneObject& parent);

    // Has the pictures below that object made in the background, so that their animation starts without a stutter.
    static void PreparePictures(const SceneObject& animation);

    // The table's panels pop as every window does (see ui/house/pop.h).
    static void OpenModalInCenter(Ref<CanvasGroup> group);
    static void OpenModalsInCenter(const Groups& groups);
    static void CloseModalInCenter(Ref<CanvasGroup> group, Callback closed = {});
    static void CloseModalsInCenter(Callback closed, const Groups& groups);  // `closed` goes to the first

    void OnActivated() override;
    void OnDeactivated() override;

    // While true, the game begins no further command and the cards ignore touches.
    bool HaveRunAnimation() const;

    void ShowSpadesAnimationOnCard2D(std::string_view cardId);
    void ShowHearts2DBrokenAnimation();
    void SetGameScoreStateView(Ref<GameScoreStateView> view);
    // Starts the place banner, which leads on to the diagram.
    void SetWinScore(const std::vector<PlayerScoreInfo>& rows);
    // For developers: the same with made-up scores, which earn nothing.
    void DebugSetWin1Place(bool onlyDiagram) { DebugSetWinPlace(0, onlyDiagram); }
    void DebugSetWin2Place(bool onlyDiagram) { DebugSetWinPlace(1, onlyDiagram); }
    void DebugSetWin3Place(bool onlyDiagram) { DebugSetWinPlace(2, onlyDiagram); }
    void DebugSetWin4Place(bool onlyDiagram) { DebugSetWinPlace(3, onlyDiagram); }

    Ref<PerfectRoundAnimation> GetPerfectRoundAnimation() const { return perfectRoundAnimation; }
    Ref<SpadesAnimationOnCard2D> GetSpadesAnimationOnCard2D() const { return spadesAnimationOnCard2D; }
    Ref<FinalScoreDiagramAnimation> GetFinalScoreDiagramAnimation() const { return finalScoreDiagramAnimation; }
    Ref<WinTextAnimationOnEndRound> GetWinTextAnimationOnEndRound() const { return winTextAnimationOnEndRound; }

    Ref<SpadesAnimationOnCard2D> spadesAnimationOnCard2D;
    Ref<Hearts2DBrokenAnimation> hearts2DBrokenAnimation;
    Ref<FinalScoreDiagramAnimation> finalScoreDiagramAnimation;
    Ref<WinTextAnimationOnEndRound> winTextAnimationOnEndRound;
    Ref<PerfectRoundAnimation> perfectRoundAnimation;
    bool testStop = false;  // for developers: freezes the table

private:
    void DebugSetWinPlace(int humanPlace, bool onlyDiagram);
};
