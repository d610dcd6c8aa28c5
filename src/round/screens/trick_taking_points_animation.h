#pragma once

#include "engine/core.h"
#include "foundation/core/sender.h"
#include "foundation/util/transition_curves.h"

class TrickTakingPointsText;
struct RoundScoreAddedEventArgs;

// Flies the points of a trick to the seat that took it, and those of a moon shot from the shooter to the others.
// Where the round's end or a moon shot comes next, the game is held until they have landed.
class TrickTakingPointsAnimation : public Component {
public:
    static constexpr const char* PointsTextAnimationID = "PointsTextAnimation";

    struct AnimationSettings {
        Ref<SceneObject> pointsTextStart;
        std::vector<Ref<SceneObject>> pointsTextStops;  // an empty last one stands for the seat
        float pointsTextTotalDuration = 0;
        std::vector<float> pointsTextDurationsPercs;
        TransitionCurves pointsTextPositionCurves;
        Curve pointsTextRotationCurve;
        TransitionCurves pointsTextScaleCurves;
        Curve pointsTextOpacityCurve;
    };

    // `scoreBoards` are the landing points, by seat.
    static TrickTakingPointsAnimation& Create(SceneObject& canvas, std::vector<Ref<SceneObject>> scoreBoards);

    // Between these two it follows the game. The second drops what is in the air, and lets the game go.
    void Initialize();
    void Uninitialize();
    void OnDeactivated() override { Uninitialize(); }

    void DoShootTheMoonStartAnimation(int shooter);

    // Seat, added amount, total; each may be empty.
    std::function<void(int, int, int)> SetPlayerRoundScore, IncrementPlayerRoundScore;
    Event<> OnShootTheMoonAnimationFinished;

private:
    using Badges = std::vector<Ref<TrickTakingPointsText>>;

    static bool SkipAnimations();
    static void PlayTakePointsAudio(int seat, int points);

    void OnPlayerRoundScoreUpdated(Sender, const RoundScoreAddedEventArgs& args);
    void DoShootTheMoonEndAnimation();
    // A badge for each of the seats; whoever gets none has the points at once.
    Badges PreparePointsTexts(int points, const std::vector<int>& seats, const AnimationSettings& settings);
    Ref<TrickTakingPointsText> GetAvailablePointsText();
    void PlayQueuedAnimation(const AnimationSettings& settings, Badges badges);
    Routine Fly(Ref<TrickTakingPointsText> badge, float delay);
    void Credit(int seat, int points);
    bool IsAllAnimationsEnded() const;
    void OnAllAnimationsEnded(const AnimationSettings& settings);

    AnimationSettings avoidPointsSettings, shootTheMoonStartSettings, shootTheMoonEndSettings;
    std::vector<Ref<SceneObject>> scoreBoards;
    Badges pointsTexts;
    int shootTheMoonPlayerID = -1;
};
