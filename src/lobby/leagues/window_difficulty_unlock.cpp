#include "lobby/leagues/window_difficulty_unlock.h"

#include "analytics/ftue_analytics.h"
#include "engine/motion/idle.h"
#include "engine/system/unicode.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/window_manager.h"
#include "lobby/lobby_presenter.h"
#include "lobby/resources_helper.h"
#include "lobby/reward_pieces.h"
#include "tutorial/ftue_manager.h"
#include "ui/house/house.h"

using namespace house;

namespace {

const Template window(WindowDifficultyUnlock::TemplateId, WindowDifficultyUnlock::Build);
const Sample unlockSample(WindowDifficultyUnlock::TemplateId, [](SceneObject&) {
    WindowDifficultyUnlock::Show({})->SetTier("league_sunflower", "SUNFLOWER", 6);
});

}  // namespace

void WindowDifficultyUnlock::Build(SceneObject& root) {
    auto& dialog = root.Add<WindowDifficultyUnlock>();
    DialogPanel panel(root, {920, 800});
    SceneObject& paper = panel.Object();
    panel.Ribbon("NEW DIFFICULTY!", 790);
    AddPicture(paper, "window_wide_dusk", {{816, 264}, {0, -308}, anchor::Top});
    dialog._emblem = AddEmblemInLaurels(paper, {{350, 350}, {0, -300}, anchor::Top});
    dialog._tierName = AddText(paper, "", type::Title(), Box::Band(110, 574, 60));
    AddText(paper, "Stronger opponents, more experience", type::Body(), Box::Band(56, 664, 60));
    dialog._collectButton = panel.Buttons().Primary("COLLECT").Sparkling();
    dialog._collectButton->onClick.Add(&dialog, &WindowDifficultyUnlock::OnCollectClick);

    SceneObject& behind = AddBox(root, "Confetti");
    behind.SetSiblingIndex(1);  // between the fade and the panel
    dialog.lps = AddConfetti(behind, {470, -160});
    dialog.lps.emplace_back(AddSparkleBurst(paper, 300, {0, 70}));
}

Ref<WindowDifficultyUnlock> WindowDifficultyUnlock::Show(Callback callback) {
    const auto dialog = LoadTemplate<WindowDifficultyUnlock>(TemplateId);
    dialog->completionHandler = std::move(callback);
    dialog->AnimateIn();
    return dialog;
}

void WindowDifficultyUnlock::SetTier(Sprite tierIcon, std::string_view tierName, int diffPower) {
    _emblem.Show(std::move(tierIcon), diffPower);
    _tierName->SetPlainText(tierName);
}

void WindowDifficultyUnlock::OnFirstFrame() {
    StartRoutine(IEnumShakeIcon());
    Timers::After(this, 0.2f, [this] { Open(); });
    if (FtueManager::IsFtueNow()) FtueManager::SetEndNeedSelectedTakeReward();
}

Routine WindowDifficultyUnlock::IEnumShakeIcon() {
    while (true) {
        const Ref<SceneObject> icon = _emblem.imgIcon->Object();
        Tween::Sequence(this)
            .Append(Tween::Turn(icon, 15, 0.3f))
            .Append(Tween::Turn(icon, -7, 0.2f))
            .Append(Tween::Turn(icon, 0, 0.1f));
        co_await Seconds{Random::Cosmetic().Range(2.0f, 3.0f)};
        while (Idle::IsResting()) co_await NextFrame{};
    }
}

void WindowDifficultyUnlock::Open() {
    if (FtueManager::NeedTakeLeague()) SetFtueStep(TypeFtueTextBlock::none, {});
    if (const Ref<LobbyPresenter> lobby = *WindowManager::LobbyPresenter) lobby->SetInteractableView(true);
    for (const auto& system : lps) system->Play();
    SoundManager::PlaySound("DifficultyUnlocked");
}

void WindowDifficultyUnlock::SetFtueStep(TypeFtueTextBlock typeFtueTextBlock, Callback) {
    TemplateRegistry::GetNewObjectByType<FtueObjectSelected>(FtueObjectSelected::TemplateId)
        ->Setup(typeFtueTextBlock, Object(), nullptr, nullptr, _collectButton->Object(), {150, 0}, {}, 1);
}

void WindowDifficultyUnlock::OnCollectClick() {
    if (IsClosing()) return;
    if (FtueManager::NeedTakeLeague()) {
        FtueAnalytics::Send_lobby_progression_unlock();
        FtueManager::SetEndNeedTakeLeague();
    }
    // The confetti goes with the panel, not after it.
    Tween::Fade(lps.front()->Object().Parent()->Add<CanvasGroup>(), 0, 0.2f).InRealTime();
    CloseDialog();
    CollectClicked.Invoke();
}

void WindowDifficultyUnlockPopupController::SetPopupData(const WindowDifficultyUnlockPopupData* data) {
    if (data) _popupData = *data;
}

std::shared_ptr<WaitObject> WindowDifficultyUnlockPopupController::ShowPopup() {
    if (!_popupData) return WaitForDialogResult::For(nullptr);
    const League& league = _popupData->League;
    const auto dialog = WindowDifficultyUnlock::Show({});
    dialog->SetTier(ResourcesHelper::GetSpriteInfoByName(league.IconDif()), Unicode::ToUpper(league.Name()),
                    league.Power());
    return dialog->Ended();
}
