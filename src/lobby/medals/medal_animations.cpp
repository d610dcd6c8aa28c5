/*
 * Plays the medal animation as a clip whose events call back into the dialog to start the flight,
 * resume the clip and close. Build creates the pictures and the clip, Animate adds the closing
 * events and the animator's states, and Begin stores the completion handler and fires the trigger
 * that starts it all. In the lobby the clip runs on during the flight; over a game it stops until
 * the medal has landed, because the strip must slide in first. Clip and tweens use real time.
 */
#include "lobby/medals/medal_animations.h"

#include "backend/play_fab_manager.h"
#include "engagement/ads/ad_manager.h"
#include "foundation/audio/sound_manager.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/medal_strip.h"
#include "lobby/reward_pieces.h"
#include "table/game_hearts_manager.h"
#include "ui/house/house.h"
#include "ui/statemachine/ui_events.h"

using namespace house;

// What the lobby's clip calls.
class AddMedalAnimEvents : public Component {
public:
    explicit AddMedalAnimEvents(MedalDialog& dialog) : _dialog(dialog) {
        Expose("OnPlaySound", [] { SoundManager::PlaySound("ChallengeCompleted"); });
        // Called through pointers to virtual members, so the in-game subclass changes the reaction
        // by overriding and exposes nothing itself.
        Expose("OnOpenProgressBlock", &AddMedalAnimEvents::OnOpenProgressBlock);
        Expose("OnIdle", &AddMedalAnimEvents::OnIdle);
        // These two only mark times: OnHideExternal looks up the first, and the second sets where
        // the clip ends.
        for (const char* mark : {"OnHide", "OnDisableDebug"}) Expose(mark, [] {});
        Expose("OnDisabled", [this] { _dialog->CloseDialog(); });
    }

    // The clip goes on from its last "OnHide".
    void OnHideExternal() const {
        Animator& animator = *Object().Get<Animator>();
        const Clip& clip = *animator.State("Show").clip;
        float time = 0;
        for (const ClipEvent& event : clip.Events())
            if (event.name == "OnHide") time = event.time;
        animator.SetEnabled(true);
        // JumpTo takes a fraction of the clip: with "OnHide" at 1.5 of 2 seconds it is 0.75. The
        // animator is enabled first because the in-game dialog has stopped it.
        animator.JumpTo(time / clip.Length());
    }

protected:
    virtual void OnOpenProgressBlock() {}
    virtual void OnIdle() { _dialog->OnAttachMedalToProgressBlock(); }

    Ref<MedalDialog> _dialog;
};

namespace {

constexpr const char* kLobbyPath = "Prefabs/VFX/MedalAddAnimationDialog";
constexpr const char* kInGamePath = "Prefabs/VFX/MedalAddAnimationInGameDialog";

constexpr Vec2 kMedal{400, 480};
// In the lobby the flight must end before kHidden, or the medal would vanish in the air: it starts
// at 1.12 and lands at 1.42. In a game the strip opens at 1.11 and takes 0.125 to slide in, so
// landing at about 1.54 would be too late without the stop.
constexpr float kStamped = 0.32f, kRested = kStamped + 0.8f, kFlightSeconds = 0.3f;
// Of the clip, which skips to the first of these when the medal lands.
constexpr float kHidden = 1.5f, kOver = 2;
constexpr float kStripAway = 178;

class AddMedalInGameAnimEvents : public AddMedalAnimEvents {
public:
    using AddMedalAnimEvents::AddMedalAnimEvents;

private:
    void OnOpenProgressBlock() override { _dialog.As<AddMedalAnimationInGameDialog>()->ShowMedalPanel(); }
    void OnIdle() override { Object().Get<Animator>()->SetEnabled(false); }  // until the medal has landed
};

// Closes the dialog when its clip, which ends with "OnDisableDebug", is over.
class AddMedalCompleteBehaviour : public StateBehaviour {
    void OnStateExit(Animator& animator, const AnimatorState&) override {
        animator.Object().GetAbove<MedalDialog>()->CloseDialog();
    }
};

void PrepareSample() {
    SceneObject::Create("LeagueManager").Add<LeagueManager>();
    PlayFabManager::LeagueInfo() = LeagueInfo(LeagueType::difficultyLevel05, 5);
}

void ShowInGameSample(SceneObject&) {
    PrepareSample();
    AddMedalAnimationInGameDialog::Show({});
}

const Template inLobby(kLobbyPath, AddMedalAnimationDialog::Build);
const Template inGame(kInGamePath, AddMedalAnimationInGameDialog::Build);
const Sample samples[] = {
    {kLobbyPath, [](SceneObject&) { AddMedalAnimationDialog::Show({}); }, 0.6f},
    {kInGamePath, ShowInGameSample, 1.46f},
    {"Prefabs/VFX/MedalAddAnimationInGameDialog/landed", ShowInGameSample, 1.75f},
};

}  // namespace

Clip MedalDialog::BuildMedal(SceneObject& screen, SceneObject& light) {
    SceneObject& rays = AddRays(light, 1000, {0, 40});
    ParticleSystem& sparkles = AddSparkleBurst(screen, 420, {0, 40});
    // The reference holds because the particle system sits on this dialog's own screen.
    Expose("OnStamped", [&sparkles] { sparkles.Play(); });
    // Not played here: the flight emits its particles by hand.
    _trail = AddSparkleBurst(screen, 50);
    _trail->lifetime = {0.3f, 0.55f};
    _trail->size = {26, 60};
    // The clip moves the picture inside while the flight moves and scales this box, so the two
    // never write to the same object.
    _content = AddBox(screen, "Medal", {kMedal});
    SceneObject& medal = AddPicture(*_content, "medal_large", Box::Fill()).Object();

    Clip clip;
    // The medal drops from 2.2 times its size to 0.92 at 0.18, just as "OnStamped" fires, springs
    // back to 1 at 0.32 and swells to 1.06 until it rests. Its alpha falls from 1 to 0 within the
    // last 0.01 before kHidden, so it disappears at once instead of fading.
    clip.Scale(medal, {{0, 2.2f}, {0.18f, 0.92f, Ease::InQuad}, {kStamped, 1, Ease::OutQuad}, {kRested, 1.06f}})
        .Angle(medal, {{0, -14}, {0.18f, 3, Ease::InQuad}, {0.5f, 0, Ease::OutQuad}})
        .Alpha(medal, {{0, 0}, {0.1f, 1}, {kHidden - 0.01f, 1}, {kHidden, 0}})
        .Scale(rays, {{0.12f, 0.3f}, {0.5f, 1, Ease::OutCubic}})
        .Alpha(light, {{0, 0}, {0.2f, 1}, {kRested - 0.2f, 1}, {kRested, 0}})
        .Event(0, "OnPlaySound")
        .Event(0.18f, "OnStamped");
    return clip;
}

void MedalDialog::Animate(Clip clip, AddMedalAnimEvents& events) {
    clip.Event(kRested, "OnIdle").Event(kHidden, "OnHide").Event(kOver, "OnDisableDebug");
    _addMedalAnimEvents = events;
    _animator = Object().Add<Animator>();
    _animator->timeBase = TimeBase::Real;
    // Holds the first frame, in which medal and light have alpha 0, so nothing of them shows
    // before Begin.
    _animator->AddState("Hidden", clip.Still(0));
    _animator->AddState("Show", std::move(clip)).Then("Over").Add<AddMedalCompleteBehaviour>();
    // Gives "Show" a state to move on to: leaving "Show" is what makes AddMedalCompleteBehaviour
    // close the dialog.
    _animator->AddState("Over");
    _animator->Go("Hidden", "Show").On(ShowTrigger);
}

void MedalDialog::Begin(Callback completion) {
    completionHandler = std::move(completion);
    _animator->SetTrigger(ShowTrigger);
}

void MedalDialog::OnAttachMedalToProgressBlock() {
    const Ref<OneMedalInProgress> slot = _progressBlock ? _progressBlock->NextMedalPoint() : nullptr;
    // Resuming matters as much as hiding: in a game the animator is stopped by now, and the dialog
    // would otherwise never close.
    if (!slot) return _addMedalAnimEvents->OnHideExternal();
    const SceneObject& point = *slot->point;
    const auto sparkle = [this] {
        _trail->Emit(2);
        // The trail's system stays in the middle of the screen, so the two particles just emitted
        // are shifted to where the medal is now.
        for (Particle& fresh : _trail->Particles().last(2)) fresh.position += _content->AnchoredPosition();
    };
    // The box shrinks to the slot's height: a point 96 high gives 96 / 480 = 0.2.
    Tween::Sequence(this)
        .Append(Tween::MoveWorld(_content, point.WorldPosition(), kFlightSeconds).With(Ease::InOutSine))
        .Join(Tween::Scale(_content, point.Size().y / kMedal.y, kFlightSeconds))
        .OnUpdate(sparkle)
        .OnComplete([this, slot] { Land(slot); })
        .InRealTime();
}

void MedalDialog::Land(Ref<OneMedalInProgress> slot) {
    // Comes before the test, so the dialog still ends if the slot has gone during the flight. The
    // jump hides the flying medal as the slot shows its own.
    _addMedalAnimEvents->OnHideExternal();
    if (!slot) return;
    slot->ShowMedal();
    Bump(*slot->medal, 1.7f);
    SoundManager::PlaySound("RewardStamp");

    SceneObject& screen = *_content->Parent();
    const Vec2 place = _content->AnchoredPosition();
    Image& ring = AddPicture(screen, "collect_ring", {{200, 200}, place});
    ring.Object().SetScale(0.4f);
    Tween::Scale(ring.Object(), 1.3f, 0.45f).InRealTime();
    Tween::Fade(ring, 0, 0.45f).With(Ease::InQuad).InRealTime();
    ParticleSystem& burst = AddSparkleBurst(screen, 110, place);
    // No particle outlives the 0.5 seconds left of the clip, after which the lobby's dialog is
    // dismissed. The ring, at 0.45, fits as well.
    burst.lifetime = {0.3f, kOver - kHidden};
    burst.Play();
}

void AddMedalAnimationDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<AddMedalAnimationDialog>();
    SceneObject& screen = ModalScreen(root, {ModalKind::Plain, Color::Clear()}).Object();
    // Only the middle darkens: the strip stays as it is.
    SceneObject& light = AddBox(screen, "Light");
    // Three layers darken more than one would, and as children of the light they fade in and out
    // with it.
    for (int i = 0; i < 3; ++i) AddPicture(light, "glow", {{1900, 1300}}, color::Ink).mode = Image::Mode::Stretched;
    dialog.Animate(dialog.BuildMedal(screen, light), root.Add<AddMedalAnimEvents>(dialog));
}

Ref<AddMedalAnimationDialog> AddMedalAnimationDialog::Show(Callback completionHandler) {
    const auto dialog = LoadTemplate<AddMedalAnimationDialog>(kLobbyPath);
    dialog->_progressBlock = SceneObject::Find<ItemUnlockProgressBlock>();
    // Has to precede the flight, which reads the slot's world position once, when it starts.
    if (dialog->_progressBlock) dialog->_progressBlock->MoveToCurrentStatus();  // the player may have scrolled it
    dialog->Begin(std::move(completionHandler));
    return dialog;
}

void AddMedalAnimationInGameDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<AddMedalAnimationInGameDialog>();
    const ModalScreen modal(root, {ModalKind::Plain});
    SceneObject& screen = modal.Object();
    dialog.faderImage = modal.Fade();
    // Takes the fader's alpha as the target and sets it to 0 in the same step: a fader made with
    // 0.7 would start clear and reach 0.7 after 0.2 seconds.
    Tween::Fade(dialog.faderImage, std::exchange(modal.Fade().color.a, 0), 0.2f).InRealTime();
    SceneObject& top = AddBox(screen, "Top", {{}, {0, -86}, anchor::Top});
    dialog._progressBlock =
        ItemUnlockProgressBlock::AddTo(top, {{1152, ItemUnlockProgressBlock::kHeight}, {0, kStripAway}});
    Clip clip = dialog.BuildMedal(screen, AddBox(screen, "Light"));
    // Just before "OnIdle", which stops the animator at 1.12; a later event would not be reached
    // in time to open the strip.
    clip.Event(kRested - 0.01f, "OnOpenProgressBlock");
    dialog.Animate(std::move(clip), root.Add<AddMedalInGameAnimEvents>(dialog));
}

void AddMedalAnimationInGameDialog::Show(Callback completionHandler) {
    const auto dialog = LoadTemplate<AddMedalAnimationInGameDialog>(kInGamePath);
    dialog->SetupMedalProgressBlock();
    dialog->Begin(std::move(completionHandler));
    AdManager::DestroyBanner();
}

void AddMedalAnimationInGameDialog::SetupMedalProgressBlock() { _progressBlock->Setup(); }

void AddMedalAnimationInGameDialog::ShowMedalPanel() {
    Tween::MoveY(_progressBlock->mainRectTransform, 0, 0.125f)
        .OnComplete(Bind(this, &MedalDialog::OnAttachMedalToProgressBlock))
        .InRealTime();
}

void AddMedalAnimationInGameDialog::CloseDialog() {
    // Only the first call counts, so the closing sequence cannot be started twice.
    if (std::exchange(_leaving, true)) return;
    Tween::Sequence(this)
        .Wait(2)
        .Append(Tween::MoveY(_progressBlock->mainRectTransform, kStripAway, 0.3f))
        .Append(Tween::Fade(faderImage, 0, 0.3f))
        .OnComplete([this] { Finish(); })
        .InRealTime();
    // Moved out of the member before the call, so it runs once and stays valid whatever it does to
    // the dialog.
    if (const Callback handler = std::exchange(completionHandler, {})) handler();
}

void AddMedalAnimationInGameDialog::Finish() {
    // Menu button and event come before Dismiss, while the dialog is still there to be named as
    // the sender.
    if (const auto table = GameHeartsManager::Instance()) {
        table->SetActiveMenuBtn(true);
        Hearts::NotificationManager::PostGuarded(UIEvents::AddMedalAnimationFinished, this,
                                                 AddMedalAnimationFinishedEventArgs::Instance());
    }
    Dismiss();
}

void AddMedalAnimationInGameDialog::Dismiss() {
    // Brings back the banner that Show removed. Being in Dismiss, it also covers a dismissal that
    // does not come through Finish.
    AdManager::InvokeBanner();
    PresentableCanvas::Dismiss();
}

AddAnimationDialogUIController& AddAnimationDialogUIController::SetupAnimation(Callback completionCallback) {
    _completionCallback.Add(nullptr, std::move(completionCallback));
    return *this;
}

std::shared_ptr<WaitObject> AddAnimationDialogUIController::ShowPopup() {
    // The callbacks are copied into the handler, so it does not depend on this controller still
    // existing.
    return AddMedalAnimationDialog::Show([callbacks = _completionCallback] { callbacks.Invoke(); })->Ended();
}
