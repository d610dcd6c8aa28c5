#include "round/animations/animation_manager.h"

#include "round/animations/final_score_diagram_animation.h"
#include "round/animations/hearts_2d_broken_animation.h"
#include "round/animations/perfect_round_animation.h"
#include "round/animations/spades_animation_on_card_2d.h"
#include "round/animations/win_text_animation_on_end_round.h"
#include "round/screens/round_screen_view.h"
#include "table/game_hearts_manager.h"
#include "table/view2d/card_2d.h"
#include "ui/house/pieces.h"
#include "ui/house/pop.h"

AnimationManager& AnimationManager::Create(SceneObject& parent) {
    const auto build = [](SceneObject& root) {
        auto& hub = root.Add<AnimationManager>();
        SceneObject& effects = root.AddChild("TableEffects");
        house::MakeScreen(effects, EffectsOrder);
        hub.spadesAnimationOnCard2D = SpadesAnimationOnCard2D::Create(effects);
        hub.hearts2DBrokenAnimation = Hearts2DBrokenAnimation::Create(effects);
        hub.perfectRoundAnimation = PerfectRoundAnimation::Create(effects);
        hub.finalScoreDiagramAnimation = FinalScoreDiagramAnimation::Create(root);
        hub.winTextAnimationOnEndRound = WinTextAnimationOnEndRound::Create(root, hub.finalScoreDiagramAnimation);
        PreparePictures(effects);
    };
    return *SceneObject::Build("AnimationManager", parent, build).Get<AnimationManager>();
}

void AnimationManager::SetWinScore(const std::vector<PlayerScoreInfo>& rows) {
    if (winTextAnimationOnEndRound) winTextAnimationOnEndRound->ShowFinalScore(rows);
}

void AnimationManager::DebugSetWinPlace(int humanPlace, bool onlyDiagram) {
    constexpr std::pair<int, int> kScores[] = {{5, 15}, {16, 30}, {31, 48}, {50, 60}};
    std::vector<PlayerScoreInfo> rows;
    for (int place = 0, opponent = 1; const auto& [least, below] : kScores) {
        const int seat = place == humanPlace ? 0 : opponent++;
        rows.push_back(RoundScreenView::RowOf(seat, Random::Cosmetic().Range(least, below), place++));
    }
    if (!onlyDiagram) return SetWinScore(rows);
    if (finalScoreDiagramAnimation) finalScoreDiagramAnimation->ShowAnimation(rows, humanPlace);
}

void AnimationManager::PreparePictures(const SceneObject& animation) {
    for (const auto& image : animation.GetAllBelow<Image>(Among::All))
        if (image->mode == Image::Mode::Fitted) image->sprite.Prepare(image->Object().Size().y);
}

void AnimationManager::OpenModalInCenter(Ref<CanvasGroup> group) { house::PopOpen(std::move(group)); }

void AnimationManager::OpenModalsInCenter(const Groups& groups) {
    for (const auto& group : groups) house::PopOpen(group);
}

void AnimationManager::CloseModalInCenter(Ref<CanvasGroup> group, Callback closed) {
    house::PopShut(std::move(group), std::move(closed));
}

void AnimationManager::CloseModalsInCenter(Callback closed, const Groups& groups) {
    for (const auto& group : groups) house::PopShut(group, std::exchange(closed, {}));
}

void AnimationManager::OnActivated() {
    if (spadesAnimationOnCard2D) spadesAnimationOnCard2D->Initialize();
    if (perfectRoundAnimation) perfectRoundAnimation->Initialize();
}

void AnimationManager::OnDeactivated() {
    if (spadesAnimationOnCard2D) spadesAnimationOnCard2D->Uninitialize();
}

bool AnimationManager::HaveRunAnimation() const {
    return (spadesAnimationOnCard2D && spadesAnimationOnCard2D->isRun) || testStop ||
           (hearts2DBrokenAnimation && hearts2DBrokenAnimation->isRun);
}

void AnimationManager::ShowSpadesAnimationOnCard2D(std::string_view cardId) {
    const auto table = GameHeartsManager::Instance();
    const auto card = table ? table->GetCard2dByID(cardId) : nullptr;
    if (card && spadesAnimationOnCard2D) spadesAnimationOnCard2D->ShowAnimation(card->Object());
}

void AnimationManager::ShowHearts2DBrokenAnimation() {
    if (hearts2DBrokenAnimation) hearts2DBrokenAnimation->ShowAnim();
}

void AnimationManager::SetGameScoreStateView(Ref<GameScoreStateView> view) {
    if (spadesAnimationOnCard2D) spadesAnimationOnCard2D->gameScoreStateView = std::move(view);
}
