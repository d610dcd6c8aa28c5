#include "round/animations/animation_manager.h"
#include "round/animations/final_score_diagram_animation.h"
#include "round/screens/player_score_info.h"
#include "tournament/tournament_scoring_animation.h"
#include "ui/house/pieces.h"
#include "ui/house/sample.h"

namespace {

using house::Sample;

// The players stand in the order of their places.
std::vector<PlayerScoreInfo> Rows(int humanPlace, std::vector<std::string> others = {"Clementine", "Otto", "Barnaby"},
                                  std::array<int, 4> scores = {21, 34, 45, 56}) {
    std::vector<Sprite> avatars{"avatar_hare", "avatar_badger", "avatar_owl"};
    others.insert(others.begin() + humanPlace, "Player");
    avatars.insert(avatars.begin() + humanPlace, "avatar_fox");
    std::vector<PlayerScoreInfo> rows;
    for (int place = 0; place < 4; ++place) {
        const bool human = place == humanPlace;
        rows.push_back(
            {others[place], scores[place], place, human, avatars[place], human ? "frame_rose" : "frame_plain"});
    }
    return rows;
}

template <int Place>
void ShowBanner(SceneObject& canvas) {
    house::AddFade(canvas).color.a *= 0.8f;
    AnimationManager::Create(canvas).SetWinScore(Rows(Place));
}

template <int Place>
void ShowDiagram(SceneObject& canvas) {
    FinalScoreDiagramAnimation::Create(canvas).ShowAnimation(Rows(Place), Place);
}

void ShowTournamentDiagram(SceneObject& canvas) {
    SceneObject& diagram = FinalScoreDiagramAnimation::Create(canvas).Object();
    diagram.Get<FinalScoreDiagramAnimation>()->ShowAnimation(Rows(1), 1);
    TournamentScoringAnimation::AddTo(diagram).MoveIconToAttachPosAnim(
        diagram.FindChild("TournamentScore")->LocalPosition(), 0.3f, 12'400);
}

void ShowCrowdedDiagram(SceneObject& canvas) {
    const auto rows =
        Rows(2, {"Wilhelmina Featherstone", "Александра Великолепная III", "WWWWWWWWWWWWWWW"}, {0, 88, 88, 124});
    FinalScoreDiagramAnimation::Create(canvas).ShowAnimation(rows, 2);
}

const Sample gameEndSamples[] = {
    {"game_end/banner_1", ShowBanner<0>, 2.6f},
    {"game_end/banner_2", ShowBanner<1>, 2},
    {"game_end/banner_3", ShowBanner<2>, 2},
    {"game_end/banner_4", ShowBanner<3>, 2.6f},
    {"game_end/diagram_1", ShowDiagram<0>, 3.5f},
    {"game_end/diagram_2", ShowDiagram<1>, 3},
    {"game_end/diagram_4", ShowDiagram<3>, 3},
    {"game_end/diagram_crowded", ShowCrowdedDiagram, 3},
    {"game_end/diagram_tournament", ShowTournamentDiagram, 3},
};

}  // namespace
