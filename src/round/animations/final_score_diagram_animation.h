#pragma once

#include "engine/motion/particles.h"
#include "engine/ui/image.h"
#include "round/screens/player_score_info.h"
#include "tournament/tournament_scoring_animation.h"
#include "tutorial/move_arrow_for_tutor.h"

class OneColumn;
namespace engine {
class AudioSource;
class Label;
}  // namespace engine

// Slides its object in. Every reset drops it by `delta` from wherever it is; the slide always ends at its rest.
class MoveBackAnimation : public Component {
public:
    MoveBackAnimation(float delta, float timeShow, Ease ease) : delta(delta), timeShow(timeShow), ease(ease) {}

    void Setup();  // takes the present position as its rest
    void Resets();
    void ShowAnimation();

private:
    float delta, timeShow;
    Ease ease;
    Vec2 startPos;
};

// One or two lines, each with a second label as its shadow.
class OneText : public Component {
public:
    void Setup(std::string_view str, std::string_view str1);

    Ref<Label> mainText, shadowText;
    Ref<Label> mainText1, shadowText1;  // both, or neither
};

// The podium at a game's end, with the two ways on. It is inactive until the place banner begins.
class FinalScoreDiagramAnimation : public Component {
public:
    static constexpr float waitFirst = 0.4f;

    static FinalScoreDiagramAnimation& Create(SceneObject& parent);

    // Hides all of it, before the frame of its activation is drawn.
    void OnCreated() override;
    // One row for each place; `place` is the human's, 0 for the first.
    void ShowAnimation(const std::vector<PlayerScoreInfo>& rows, int place);

    // Only the first of these calls counts.
    void GoToLobby();
    void StartNewGame();

    std::vector<Ref<OneColumn>> listOneColumn;  // by place
    Ref<SceneObject> particles;
    Ref<ParticleSystem> particle2, particle3;

private:
    using SlideIns = std::vector<Ref<MoveBackAnimation>>;

    void Build();
    void BuildChart();
    void BuildButtons();
    SlideIns AllSlideIns() const;

    void Resets();
    void SetEmission(int rate);
    void ShowHelpArrow();
    void ShowDecorations(int place);
    void ShowColumns(int place);
    void ShowTournamentScore();
    void FlyTournamentPoints(int place);

    Ref<SceneObject> parentFullTable, scoringAnimationAttachPos, rtHelpArrow;
    Ref<Image> leftFade, rightFade, backSpotLight;
    Ref<MoveBackAnimation> leftBunting, rightBunting, fullTable;
    Ref<SceneObject> tutorialButtonsContainer, nonTutorialButtonsContainer;
    SlideIns tutorialButtonAnimations, nonTutorialButtonAnimations;
    std::vector<Ref<ParticleSystem>> listParticles;
    Ref<AudioSource> audioSource;
    MoveArrowForTutor moveArrowForTutor;
    Ref<TournamentScoringAnimation> _scoringAnimation;
    bool _left = false;
};
