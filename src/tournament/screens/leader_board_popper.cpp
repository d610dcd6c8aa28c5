#include "tournament/screens/leader_board_popper.h"

#include "backend/account_keys.h"
#include "engine/system/preferences.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/date_utils.h"
#include "lobby/levels/level_manager.h"
#include "lobby/lobby_pieces.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "tournament/screens/leaderboard_text_handler.h"
#include "tournament/screens/tournament_dialog.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "tournament/tournament_popup_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/widgets/labels.h"
#include "ui/widgets/layer_order_tracker.h"

using namespace house;
using namespace std::chrono_literals;
using News = Tournament::TournamentNotifications;
using Texts = LeaderboardTextHandler;
using Tournament::EnumTournamentState;

namespace {

constexpr const char* kHintId = "idCrownTournamentHintPanel";
constexpr float kToScreenEdge = 110;  // from the popper's middle, in the corner

const AccountKeys accountKeys({LeaderBoardPopper::WAITTIME_KEY, LeaderBoardPopper::WAITTIME_STATE_KEY,
                               UITournamentManager::GIFT_REWARD_KEY});
const Template popperTemplate(LeaderBoardPopper::Path, LeaderBoardPopper::Build);
const Template hintTemplate(kHintId, TournamentTutorialHighlighted::Build);

TournamentManager& Tournaments() { return TournamentManager::Instance(); }
void Trace(std::string_view line) { TournamentLog::Instance().AddLog(line); }

// A wide one moves inwards, clear of the screen's edge, and its pointer stays over the popper.
Label& AddBubble(SceneObject& parent, float width) {
    const float inwards = std::max(0.0f, width / 2 - kToScreenEdge);
    Label& text = AddTip(parent, "", {{width, 124}, {-inwards, 186}});
    SceneObject& pointer = *text.Object().Parent()->FindChild("tip_pointer");
    pointer.SetAnchoredPosition(pointer.AnchoredPosition() + Vec2(inwards, 0));
    return text;
}

// "9:05 PM"
std::optional<Duration> ParseShortTime(std::string_view text) {
    const std::vector<std::string_view> words = Split(text, ' '), numbers = Split(words.front(), ':');
    const auto hour = ParseInteger(numbers.front()), minute = ParseInteger(numbers.back());
    if (words.size() != 2 || numbers.size() != 2 || !hour || !minute) return std::nullopt;
    return 1h * (*hour % 12 + (words.back() == "PM" ? 12 : 0)) + 1min * (*minute % 60);
}

}  // namespace

// The popper.

void LeaderBoardPopper::Build(SceneObject& root) {
    auto& popper = root.Place(kMedallionButton).Add<LeaderBoardPopper>();
    const MedallionButton face = AddMedallionButton(root, {}, "Tournament");
    face.button.onClick.Add(&popper, &LeaderBoardPopper::ShowTournamentPopup);

    face.picture.SetEnabled(false);
    face.picture.Object().SetAnchoredPosition({0, 34});
    SceneObject& icon = *(popper.pegIconRect = AddBox(face.picture.Object(), "Icon"));
    popper._popperIcon = AddPicture(icon, "trophy", Box::Fill());
    popper._crownIcon = AddPicture(icon, {}, {{150, 122}});
    popper.iconAnimator = icon.Add<Animator>();
    popper.iconAnimator->AddState(ANIMATION_IDLE, Clip().Angle(icon, Curve::Constant(0)));
    const Curve shake{{0, 0}, {0.08f, 8}, {0.2f, -8}, {0.32f, 6}, {0.44f, -4}, {0.56f, 0, Ease::OutQuad}};
    popper.iconAnimator->AddState(ANIMATION_SHAKE, Clip().Angle(icon, shake).Lasting(2).Looping());

    const Box corner{{64, 64}, {66, -12}};
    popper.placeViewObject = AddPicture(face.medallion, "badge_level", corner).Object();
    popper.playerScoreCountText =
        AddText(*popper.placeViewObject, "", type::Number(36).Colored(color::OnGold), {{48, 44}, {0, 1}});
    popper.lockObject = AddPicture(face.medallion, "padlock", corner).Object();

    SceneObject& plaque = *face.caption.Object().Parent();
    const TextStyle gold = type::Title(34).Colored(color::Gold);
    popper.stateText = face.caption;
    popper.stateText->SetStyle(gold);
    popper.countdownTimer = MakeCountdown(AddText(plaque, "", gold, {{184, 40}, {0, 2}}));
    popper.offlineObject = AddPicture(plaque, "wifi_off", {{48, 48}, {0, 2}}).Object();

    popper.BuildHintBubble();
    popper.SetupTournamentIcon();
    popper.SetState(PopperState::Idle);
    popper.ShowLabel("");
    popper.ShowPlace(false);
}

void LeaderBoardPopper::BuildHintBubble() {
    SceneObject& bubble = AddBox(Object(), "Hint");
    waitingHintView = bubble.Add<CanvasGroup>();
    waitingHintView->alpha = 0;
    lockHintText = AddBubble(bubble, 270);
    lockHintText->format.evenLines = false;
    lockHintObject = lockHintText->Object().Parent();
    waitingObject = AddBubble(bubble, 220).Object().Parent();
    AddText(*waitingObject, "Results in", type::Body(32), {{180, 40}, {0, 24}});
    waitingText = MakeCountdown(AddText(*waitingObject, "", type::Number(38), {{180, 44}, {0, -17}}));
}

void LeaderBoardPopper::SetupTournamentIcon() {
    const bool withCrowns = Tournaments().CrownsData() != nullptr;
    _crownIcon->sprite = CrownScrollAsset::Get().GetTopItem();
    _crownIcon->Object().SetActive(withCrowns);
    _popperIcon->Object().SetActive(!withCrowns);
}

void LeaderBoardPopper::OnCreated() {
    NotificationManager::AddObserver(News::CHANGE_PLAYER_TOURNAMENT_PLACE, this, [this](const Notification&) {
        if (Tournaments().IsJoinedToTournament()) GetPlayerPosition();
    });
}

void LeaderBoardPopper::OnPauseChanged(bool paused) {
    if (!paused && (popperStateType == PopperState::Idle || NetCheckerManager::InternetConnectonIsAvalible()))
        UpdateData();
}

void LeaderBoardPopper::SetState(PopperState state) {
    popperStateType = state;
    lockObject->SetActive(state == PopperState::Lock);
    offlineObject->SetActive(state == PopperState::Offline);
    _crownIcon->color = _popperIcon->color = state == PopperState::Idle ? Color::White() : color::Locked;
    iconAnimator->Play(ANIMATION_IDLE);
}

void LeaderBoardPopper::UpdateData() {
    if (!UITournamentManager::TurnamentEnabled()) return;  // a lock stays on
    SetState(PopperState::Idle);
    if (Tournaments().IsInFinishedTournament()) return FinishData();
    if (UITournamentManager::IsTurnamentStateInnactive()) {
        Trace("Destroy Popper ");
        return Object().Destroy();
    }
    const EnumTournamentState state = UITournamentManager::TournamentState();
    if (state == EnumTournamentState::announce) return AnnouncedData();
    if (state == EnumTournamentState::finished) return WaitFinishData();
    if (Tournaments().IsJoinedToTournament()) return ProgressData();
    if (state == EnumTournamentState::activate) StartData();
}

void LeaderBoardPopper::SetLockData() {
    SetState(PopperState::Lock);
    LockedData();
}

void LeaderBoardPopper::SetOfflineData() {
    SetState(PopperState::Offline);
    OfflineState();
}

void LeaderBoardPopper::FinishData() {
    Trace("Set Popper FinishData ");
    ShowPlace(true);
    ShowLabel(Texts::POPPER_FINISH_TEXT);
    iconAnimator->Play(ANIMATION_SHAKE);
    Preferences::SetInt(WAITTIME_STATE_KEY, 0);
}

void LeaderBoardPopper::AnnouncedData() {
    Trace("Set Popper AnnouncedData ");
    ShowPlace(false);
    ShowCountdown(Tournaments().TournamentData()->StartDate());
}

void LeaderBoardPopper::WaitFinishData() {
    Trace("Set Popper WaitFinishData ");
    SetWaitingTimer();
    ShowPlace(true);
    ShowLabel(Texts::POPPER_SCORES_TEXT);
}

void LeaderBoardPopper::ProgressData() {
    Trace("Set Popper ProgressData ");
    ShowPlace(true);
    ShowCountdown(Tournaments().TournamentData()->FinishDate());
}

void LeaderBoardPopper::StartData() {
    Trace("Set Popper StartData ");
    ShowPlace(false);
    ShowLabel(Texts::POPPER_START_TEXT);
    iconAnimator->Play(ANIMATION_SHAKE);
}

void LeaderBoardPopper::LockedData() {
    Trace("Set Popper LockData ");
    ShowPlace(false);
    ShowLabel(Texts::GetLockText());
}

void LeaderBoardPopper::OfflineState() {
    Trace("Set Popper Offline");
    ShowPlace(false);
    ShowLabel("");
}

void LeaderBoardPopper::ShowLabel(std::string_view text) {
    countdownTimer->Object().SetActive(false);
    stateText->Object().SetActive(true);
    stateText->SetText(text);
}

void LeaderBoardPopper::ShowCountdown(UtcTime end) {
    stateText->Object().SetActive(false);
    countdownTimer->Object().SetActive(true);
    CountDownTo(*countdownTimer, end);
}

void LeaderBoardPopper::ShowPlace(bool shown) {
    placeViewObject->SetActive(shown);
    SetPegIconPosition(shown);
    GetPlayerPosition();
}

void LeaderBoardPopper::GetPlayerPosition() {
    const int position = Tournaments().PlayerTempPosition();
    playerScoreCountText->SetText(position == 0 ? Texts::POPPER_EMPTY_TEXT : ToText(position));
}

void LeaderBoardPopper::SetPegIconPosition(bool joined) {
    pegIconRect->SetAnchoredPosition({0, joined ? -20.0f : -12.0f});
}

void LeaderBoardPopper::ShowTournamentPopup() {
    TournamentTutorialHighlighted::DestroyHint();
    if (popperStateType == PopperState::Offline) return ErrorCanvas::ShowOfflineConnection();
    if (popperStateType == PopperState::Lock) return ShowLockView();
    if (UITournamentManager::TournamentState() == EnumTournamentState::finished &&
        !Tournaments().IsInFinishedTournament())
        return SetupWaitView();
    const auto popup = std::make_shared<TournamentPopupManager>();
    PopupManager::ShowPopupWithPreviousClosing(popup->PopperButtonPress());
}

// Only the time of day is stored, so the day is the one that puts it nearest to now.
UtcTime LeaderBoardPopper::WaitDateTime() {
    const UtcTime now = Clock::UtcNow();
    const std::optional<Duration> timeOfDay = ParseShortTime(Preferences::GetString(WAITTIME_KEY));
    return timeOfDay ? std::chrono::round<std::chrono::days>(now - *timeOfDay) + *timeOfDay : now;
}

bool LeaderBoardPopper::WaitDateTimeState() { return Preferences::GetInt(WAITTIME_STATE_KEY) == 1; }

void LeaderBoardPopper::SetWaitingTimer() {
    if (WaitDateTimeState()) return;
    Preferences::SetInt(WAITTIME_STATE_KEY, 1);
    SetTimer();
}

void LeaderBoardPopper::SetTimer() {
    Preferences::SetString(WAITTIME_KEY, FormatDate(Clock::UtcNow() + timerForUpdateScores, kShortTime));
    waitingText->finishTime = WaitDateTime();
}

void LeaderBoardPopper::SetupWaitView() {
    CountDownTo(*waitingText, WaitDateTime());
    ShowPopperInfo(true);
}

void LeaderBoardPopper::ShowLockView() {
    lockHintText->SetText(Texts::GetLockHintText());
    ShowPopperInfo(false);
}

void LeaderBoardPopper::ShowPopperInfo(bool waiting) {
    if (std::exchange(isPopperHintActive, true)) return;
    waitingObject->SetActive(waiting);
    lockHintObject->SetActive(!waiting);
    _hintFade.Kill();
    _hintFade = Tween::Sequence(this)
                    .Append(Tween::Fade(waitingHintView, 1, 0.5f))
                    .Call([this] { isPopperHintActive = false; })
                    .Wait(2)
                    .Append(Tween::Fade(waitingHintView, 0, 0.5f));
}

// Its controller.

LeaderboardPopperController& LeaderboardPopperController::AddTo(SceneObject& holder, Button& playButton) {
    auto& controller = AddBox(holder, "PopperController").Add<LeaderboardPopperController>();
    controller.playButton = playButton;
    return controller;
}

void LeaderboardPopperController::OnCreated() {
    Instance = this;
    UITournamentManager::Follow(this, [this] { UpdatePopper(); });
    NotificationManager::AddObserver(NetCheckerManager::NET_STATE, this, [this](const Notification&) {
        if (leaderBoardPopper && leaderBoardPopper->PopperStateType() != LeaderBoardPopper::PopperState::Lock)
            UpdatePopper();
    });
}

void LeaderboardPopperController::OnFrame() {
    if (lockDadetime && Clock::UtcNow() >= *lockDadetime) UpdatePopper();
}

void LeaderboardPopperController::UpdatePopper() {
    lockDadetime.reset();
    UITournamentManager::TurnamentEnabled() ? Initialize(false) : CheckForShowLockedPopper();
}

bool LeaderboardPopperController::CanInitLockPopperState() {
    const auto tournament = Tournaments().ForceTournamentData();
    if (!tournament || !Tournaments().IsTurnamentRunned()) {
        Trace(tournament ? "IsTurnamentRunnedData Fill = NULL" : "ForceTournamentData Ready = False");
        return false;
    }
    const int visibleLevel = tournament->TournamentExperienceConfigs().visibleLevel, level = LevelManager::level();
    const bool isDateRight = tournament->StartDate() < Clock::UtcNow() && Clock::UtcNow() < tournament->LockDate();
    const bool isLevelRight = visibleLevel != 0 && visibleLevel <= level && level < tournament->UnlockLevel();
    Trace(Format("isDateRight  = {0}  isLevelCheck{1}", isDateRight, isLevelRight));
    if (!isDateRight || !isLevelRight) return false;
    Trace("Can Init Lock Popper");
    lockDadetime = tournament->LockDate();
    return true;
}

void LeaderboardPopperController::Initialize(bool lockState) {
    const bool hasNews = UITournamentManager::TurnamentEnabled() &&
                         (!UITournamentManager::IsTurnamentStateInnactive() || Tournaments().IsInFinishedTournament());
    if (!lockState && !hasNews) return Object().DestroyChildren();
    if (!leaderBoardPopper)
        leaderBoardPopper = Templates::Instantiate<LeaderBoardPopper>(leaderBoardPopperTemplate, Object());
    SetupPopper(lockState);
    Trace("Popper is Active " + leaderBoardPopper->Object().Name());
}

void LeaderboardPopperController::SetupPopper(bool lockState) {
    if (!NetCheckerManager::InternetConnectonIsAvalible()) return leaderBoardPopper->SetOfflineData();
    lockState ? leaderBoardPopper->SetLockData() : leaderBoardPopper->UpdateData();
}

void LeaderboardPopperController::Test() {
    Object().DestroyChildren();
    leaderBoardPopper = Templates::Instantiate<LeaderBoardPopper>(leaderBoardPopperTemplate, Object());
    leaderBoardPopper->SetOfflineData();
}

void LeaderboardPopperController::PlayButtonPress() {
    if (const auto controller = *Instance) controller->playButton->Click();
}

void LeaderboardPopperController::UseCorner(const SceneObject& corner, bool isFree) {
    const auto controller = *Instance;
    if (!controller) return;
    const Vec2 own = controller->Object().Parent()->AnchoredPosition();
    controller->Object().SetAnchoredPosition(isFree ? corner.AnchoredPosition() - own : Vec2());
}

void LeaderboardPopperController::CreateHint(int index, Callback handler) {
    Trace("<color=green>Hint Shown</color> = " + ToText(index));
    const Ref<LeaderBoardPopper> popper = *Instance ? (*Instance)->leaderBoardPopper : nullptr;
    if (popper && popper->IsActiveAndEnabled()) {
        TournamentTutorialHighlighted::CreateHintObject(index, popper->Object(), std::move(handler));
    } else if (handler) {
        handler();
    }
}

// The hint.

void TournamentTutorialHighlighted::Build(SceneObject& root) {
    auto& hint = root.Add<TournamentTutorialHighlighted>();
    // Wherever the popper stands, it reaches every edge.
    Image& shade = AddBox(root, "Shade", {kReferenceSize * 4}).Add<Image>(nullptr, color::Ink.WithAlpha(0));
    shade.takesTouches = true;
    Tween::Fade(shade, color::Fade.a, 0.2f);
    Modal::Of(root).backdrop = shade;
    hint.hintText = AddBubble(root, 360);
    SceneObject& bubble = *hint.hintText->Object().Parent();
    PopUp(bubble);
    Tween::MoveY(bubble, bubble.AnchoredPosition().y + 10, 0.55f).With(Ease::InOutSine).Forever(Loop::ThereAndBack);
}

void TournamentTutorialHighlighted::CreateHintObject(int index, SceneObject& parent, Callback handler) {
    DestroyHint();
    auto& lift = parent.Add<Canvas>(Canvas::Nested);
    lift.overrideSorting = true;
    lift.sortingOrder = LayerOrderTracker::NextOrderInLayer();
    const auto hint = TemplateRegistry::GetNewObjectByType<TournamentTutorialHighlighted>(kHintId, parent);
    hint->Object().SetAsFirstSibling();
    hint->_lift = lift;
    hint->SetupHint(index);
    hint->completionHandler = std::move(handler);
}

void TournamentTutorialHighlighted::SetupHint(int index) {
    hintText->SetText(index == 0 ? Texts::HINT_ONE_TEXT : Texts::HINT_TWO_TEXT);
    if (index == 0) UITournamentManager::HintOneShown();
    if (index == 1) UITournamentManager::HintTwoShown();
}

void TournamentTutorialHighlighted::DestroyHint() {
    if (const auto hint = std::exchange(*instance, nullptr)) hint->Dismiss();
}

void TournamentTutorialHighlighted::OnDestroyed() {
    if (_lift) _lift->DestroyComponent();
}
