#include "tournament/screens/tournament_dialog.h"

#include "engine/system/assets.h"
#include "foundation/audio/sound_manager.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "tournament/screens/leaderboard_text_handler.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "ui/dialogs/unlock_dialog.h"
#include "ui/widgets/labels.h"

using namespace house;

DialogPanel TournamentDialog::BuildPanel(SceneObject& root, Vec2 size, float fairgroundLight) {
    if (fairgroundLight == 0) return DialogPanel(root, size, {.startsClosed = true});
    DialogPanel panel(root, size, {.shade = Lerp(color::Ink, Color::White(), fairgroundLight), .startsClosed = true});
    panel.Fade().mode = Image::Mode::Covering;
    panel.Fade().Object().Add<CrownIconAssetLoader>(CrownAssetType::Table);
    return panel;
}

SceneObject& TournamentDialog::CloseByTapOutside(const DialogPanel& panel) {
    const auto close = [this] {
        if (Modal::Of(Object()).AcceptsInput()) CloseDialog();
    };
    constexpr float kFoot = -511;  // from the middle, clear of the highest board
    const TextStyle style = type::Body(32).Colored(color::OnNight);
    AddText(panel.Object(), Assets::Load<Json>("tournaments")["texts"]["rivals"].ToText(),
            style.Colored(color::OnNightSoft).Aligned(anchor::Left), {{600, 44}, {340, kFoot}, anchor::Left});
    SceneObject& label =
        AddText(panel.Object(), "Tap to close", style.Aligned(anchor::Right), {{220, 44}, {-150, kFoot}, anchor::Right})
            .Object();
    for (SceneObject* target : {&panel.Fade().Object(), &label}) target->Add<Button>().onClick.Add(this, close);
    TakeBackKey(close);
    return label;
}

void TournamentDialog::Open() {
    SoundManager::PlaySound(LeaderboardTextHandler::SOUND_OPEN);
    AnimateIn();
}

void TournamentDialog::CheckForNewUnlockState() {
    if (UITournamentManager::IsTutorialShown()) return Open();
    UITournamentManager::TutorialFinish();
    UnlockDialog::Show(true, Bind(this, &TournamentDialog::Open));
}

void TournamentDialog::CloseDialog() {
    if (IsClosing()) return;
    if (!Modal::Of(Object()).IsUp()) return Dismiss();  // before it has opened
    SoundManager::PlaySound(LeaderboardTextHandler::SOUND_CLOSE);
    AnimateOut();
}

void TournamentDialog::CloseAtOnce() {
    const Callback handler = std::exchange(completionHandler, {});
    TournamentDialog::CloseDialog();
    if (handler) handler();
}

CountdownTimer& AddCountdown(SceneObject& parent, Vec2 position, Vec2 anchorPoint) {
    SceneObject& piece = AddBox(parent, "Countdown", {{308, 74}, position, anchorPoint});
    SceneObject& plaque = AddNightPanel(piece, {{288, 74}, {10, 0}}).Object();
    AddPicture(piece, "countdown_clock", {{107, 107}, {42, 4}, anchor::Left});
    auto& timer = piece.Add<CountdownTimer>();
    timer.countLabelPro = AddText(plaque, "", type::Number(46).Colored(color::Gold), {{200, 60}, {30, 2}});
    timer.SetDisableUpdate(true);
    return timer;
}

CountdownTimer& MakeCountdown(Label& label) {
    auto& timer = label.Object().Add<CountdownTimer>();
    timer.countLabelPro = label;
    timer.SetDisableUpdate(true);
    return timer;
}

void CountDownTo(CountdownTimer& timer, UtcTime end) {
    timer.finishTime = end;
    timer.RestartTimer();
    timer.OnFrame();
}

SceneObject& AddTournamentWindow(SceneObject& panel, float width, float down) {
    const float height = width * 360 / 920;
    return AddPicture(panel, "tournament_window", {{width, height}, {0, -down - height / 2}, anchor::Top}).Object();
}

void AddTurningRays(SceneObject& window) {
    SceneObject& sky = AddBox(window, "Sky", Box::Fill({6, 6}));
    sky.Add<Mask>();
    Image& rays = AddPicture(sky, "rays", {{460, 460}}, color::Gold.WithAlpha(0.55f));
    Tween::Spin(rays.Object(), -360, 30).With(Ease::Linear).Forever().InRealTime();
}

void AddLaurels(SceneObject& parent, float fromMiddle) {
    AddPicture(parent, "laurel_left", {{150, 236}, {-fromMiddle, -10}});
    AddPicture(parent, "laurel_right", {{150, 236}, {fromMiddle, -10}});
}

StockButton& AddHelpButton(SceneObject& panel, float x) {
    StockButton& button = AddSymbolButton(panel, ButtonKind::Paper, "question", {{88, 88}, {x, -8}, anchor::TopRight});
    button.Silent().SetSymbol("question", {64, 64});
    return button;
}
