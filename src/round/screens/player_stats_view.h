#pragma once

#include "engine/core.h"
#include "engine/motion/curve.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

class TransformInterpolator;

// One seat's name and scores: at the table, on the round's board and at the game's end. Whoever builds a panel sets
// the parts that it has; any may be missing.
class PlayerStatsView : public Component {
public:
    void OnFirstFrame() override;
    void OnFrame() override;

    void SetPlayerName(std::string_view name);
    void SetPlayerGameScore(int points);
    void SetTotalGameScore(int endScore);  // "/50"
    // Counts up or down to the total, unless it is instant or only one away.
    void SetPlayerRoundScore(int total, bool instant);
    void IncrementPlayerRoundScore(int points, bool instant) { SetPlayerRoundScore(points, instant); }
    void SetScoreTextColor(Color color);
    void SetTotalScoreTextColor(Color color);

    void SetCrown();  // the one of its Placement, if that has one
    void DisableCrowns();
    void DisableSpades();  // does nothing while a saved round is being resumed

    SceneObject& RectTransform() const { return Object(); }
    Ref<::TransformInterpolator> TransformInterpolator() const { return transformInterpolator; }
    Ref<Image> GetSpadeOnUI() const { return spadeOnUI; }
    int RoundPoints() const { return roundPoints; }
    int GamePoints() const { return gamePoints; }
    void SetGamePoints(int points) { gamePoints = points; }  // without showing them

    Ref<::TransformInterpolator> transformInterpolator;
    Ref<Label> playerNameLabel, roundPointsLabel, gamePointsLabel, gameTotalScoreText;
    Ref<SceneObject> firstPlaceCrown, secondPlaceCrown;
    Ref<Image> spadeOnUI;
    Curve incrementCurve{{0, 0}, {0.3f, 0.55f}, {1, 1}};
    float incrementTime = 0.6f;

    int PlayerID = 0;
    int Placement = 0;  // 0 is first
    bool showSpades = false;
    Event<int> onRoundPointsShown;  // whenever the label's number changes

private:
    void ShowRoundPoints(int points);
    void HideSpade();

    int roundPoints = 0, gamePoints = 0;
    int _shownRoundPoints = 0;
    bool isIncrementing = false;
    float incrementTimeElapsed = 0;
    int incrementStartPoints = 0;
};
