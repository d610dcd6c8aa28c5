#include "tutorial/arrow_help_on_pass_state.h"

#include "foundation/core/routine_host.h"
#include "game/engine/hearts_game.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_2d.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_on_game_scene.h"
#include "ui/house/pop.h"

namespace {

constexpr int kCardsToPass = 3, kLastGuidedPass = 3;

Ref<CanvasGroup> SelectThisCardTip() {
    const Ref<TutorialOnGameScene> scene = *TutorialOnGameScene::inst;
    return scene ? scene->tipsSelectThisCard : nullptr;
}

// Left of the arrow, where a suggested card is the last to rise.
void PutTipBeside(const SceneObject& card) {
    constexpr float kGap = 8;
    const auto tip = SelectThisCardTip();
    if (!tip) return;
    SceneObject& place = *tip->Object().Parent();
    const Rect rect = card.LocalRect();
    const float cardLeft = place.Parent()->FromScreen(card.ToScreen({rect.min.x, rect.max.y})).x;
    place.SetLocalPosition({cardLeft - kGap - place.Size().x / 2, 0, 0});
}

}  // namespace

void ArrowHelpOnPassState::Enable() {
    isEnable = true;
    RoutineHost::Instance().StartRoutine(WaitForTable());
}

Routine ArrowHelpOnPassState::WaitForTable() {
    while (!GameHeartsManager::Instance() || !*TutorialOnGameScene::inst) co_await NextFrame{};
    currentTime = timeWaitShowArrowOnCards;
    SetState(StateHelperInGame::wait);
    GameHeartsManager::Instance()->actionUpdate.Add(this, &ArrowHelpOnPassState::Update);
    (*TutorialOnGameScene::inst)->actionCountCardSelectedOnPassState.Add(this, [this](int count) {
        countCardSelectedOnPassState = count;
        Hide();
    });
}

void ArrowHelpOnPassState::SetState(StateHelperInGame newState) {
    if (newState < StateHelperInGame::none || newState > StateHelperInGame::wait) throw std::out_of_range("newState");
    if (std::exchange(state, newState) == newState) return;
    if (state == StateHelperInGame::show) Show();
    if (state == StateHelperInGame::wait) Hide();
}

void ArrowHelpOnPassState::Update() {
    if (countCardSelectedOnPassState == kCardsToPass || !GameHeartsManager::Instance()->isPassActiveState()) return;
    if (!GameHeartsManager::IsTutorialGame()) return;
    if (state == StateHelperInGame::wait) currentTime -= Clock::DeltaTime();
    if (Input::IsPointerHeld() || Input::WasPointerPressed()) {
        currentTime = timeWaitShowArrowOnCards;
        SetState(StateHelperInGame::wait);
    } else if (currentTime < 0) {
        SetState(StateHelperInGame::show);
    }
}

void ArrowHelpOnPassState::Show() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game || game->CurrentRound() > kLastGuidedPass) return;
    if (const auto tip = SelectThisCardTip()) house::PopOpen(tip);
    FindNeedCardForArrow(game->CurrentRound());
}

void ArrowHelpOnPassState::Hide() {
    if (const auto tip = SelectThisCardTip()) house::PopShut(tip);
    const auto table = GameHeartsManager::Instance();
    if (!table) return;
    for (const Ref<Card2D>& card : table->GetAllCard2D())
        if (card && card->thisCardIsFlash) card->SetActiveHelpArrow(false);
}

void ArrowHelpOnPassState::FindNeedCardForArrow(int currentRound) {
    for (const std::string& code : TutorialManager::CardsForSelectedRound(currentRound)) {
        const Ref<Card2D> card = GameHeartsManager::Instance()->GetCard2dByID(code);
        if (!card || !card->thisCardIsFlash || card->IsSelectedInPassPhase()) continue;
        PutTipBeside(card->Object());
        return card->SetActiveHelpArrow(true);
    }
}
