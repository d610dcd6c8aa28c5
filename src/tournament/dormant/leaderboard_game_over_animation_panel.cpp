#include "tournament/dormant/leaderboard_game_over_animation_panel.h"

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "tournament/tournament_manager.h"
#include "ui/house/pieces.h"
#include "ui/house/sample.h"

using namespace house;
using Panel = LeaderboardGameOverAnimationPanel;

namespace {

constexpr const char* kPath = "Prefabs/Leaderboard/Other/LeaderboardGameOverAnimationPanel";

const Template panelTemplate(kPath, Panel::Build);
const Sample sample(kPath, [](SceneObject& screen) { Panel::ShowLeaderboardAnimation(screen); });

}  // namespace

void Panel::Build(SceneObject& root) {
    MakeScreen(root);
    auto& panel = root.Add<Panel>();
    panel.addscore = TournamentManager::Instance().LastAddedScoreInTournmanet();

    SceneObject& plaque = AddNightPanel(root, {{620, 240}}).Object();
    const auto add = [&plaque](const TextStyle& style, Vec2 position) -> Label& {
        return AddText(plaque, "", style, {{210, 90}, position});
    };
    AddPicture(plaque, "heart_gold", {{124, 124}, {-210, 34}});
    panel.currentLeaderboardCount = add(type::Number().Colored(color::Gold), {-30, 34});
    panel.leaderboardGameResultScore = add(type::Number(56).Colored(color::OnNight), {180, 34});
    panel.playerScore = add(type::Body(32).Colored(color::OnNight), {-130, -66});
    panel.opponentScore = add(type::Body(32).Colored(color::OnNight), {130, -66});

    Animator& animator = *(panel.gameOverLeaderboardAnimator = root.Add<Animator>());
    animator.AddState("Idle");
    animator.AddState("GameOverScore",
                      Clip().Scale(plaque, {{0, 0}, {0.3f, 1, Ease::OutBack}}).Event(0.6f, "StartAnimationScoreAdd"));
    panel.Expose("StartAnimationScoreAdd", &Panel::StartAnimationScoreAdd);
}

Ref<Panel> Panel::ShowLeaderboardAnimation(SceneObject& parent) {
    const auto panel = LoadTemplate<Panel>(kPath);
    panel->SetParent(parent);
    panel->InitData();
    panel->StartLeaderboardScoreAnimation();
    return panel;
}

void Panel::SetParent(SceneObject& parent) {
    Object().SetParent(parent);
    Object().Stretch().SetScale(1);
}

void Panel::InitData() {
    currentScore = TournamentManager::Instance().PlayerScoreInTournmanet() - addscore;
    for (const auto& label : {playerScore, opponentScore}) label->SetText("Not Done");
    currentLeaderboardCount->SetText(ToText(currentScore));
    leaderboardGameResultScore->SetText(ToText(addscore));
}

void Panel::StartLeaderboardScoreAnimation() {
    TournamentLog::Instance().AddLog("Tournament Add Score Animation Started");
    gameOverLeaderboardAnimator->Play("GameOverScore");
}

void Panel::StartAnimationScoreAdd() {
    const auto count = [this](Ref<Label> label, int from, int to) {
        Tween::Value(this, static_cast<float>(from), static_cast<float>(to), 0.5f,
                     [label](float value) { label->SetText(ToText(static_cast<long long>(value))); });
    };
    count(currentLeaderboardCount, currentScore, currentScore + addscore);
    count(leaderboardGameResultScore, addscore, 0);
}
