#include "round/animations/final_score_diagram_animation.h"

#include "analytics/analytics_data.h"
#include "analytics/ftue_analytics.h"
#include "engine/audio/audio_source.h"
#include "foundation/core/constants.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "round/animations/celebration.h"
#include "round/animations/one_column.h"
#include "round/animations/win_text_animation_on_end_round.h"
#include "table/game_hearts_manager.h"
#include "table/so_controller.h"
#include "tournament/tournament_manager.h"
#include "tutorial/first_game_funel_tracker.h"
#include "tutorial/tutorial_manager.h"
#include "ui/house/buttons.h"

using namespace house;

namespace {

struct Pedestal {
    float x, height;
};
constexpr Pedestal kPodium[] = {{-179, 520}, {-537, 424}, {179, 356}, {537, 304}};  // by place
constexpr float kFloor = -332;                                                      // from the screen's middle

void Shift(SceneObject& object, Vec2 by) { object.SetAnchoredPosition(object.AnchoredPosition() + by); }

Image& AddSideFade(SceneObject& screen, float side) {
    constexpr float kWidth = 620;
    auto& fade =
        AddBox(screen, "SideFade", {{kWidth, 0}, {-side * kWidth / 2, 0}, {(side + 1) / 2, 0.5f}, {0, 1}}).Add<Image>();
    fade.gradient = Shading::Across(Constants::colorWhiteAlfa, Color().WithAlpha(0.45f));
    fade.Object().SetScale(side, 1);
    return fade;
}

MoveBackAnimation& AddBunting(SceneObject& screen, float side) {
    SceneObject& bunting =
        AddPicture(screen, "bunting", {{560, 235}, {-side * 270, -92}, {(side + 1) / 2, 1}}).Object();
    bunting.SetScale(-side, 1);
    return bunting.Add<MoveBackAnimation>(-110, 0.7f, Ease::OutCubic);
}

void SendDismissal(const std::string& result) {
    FtueAnalytics::Send_game_over_dismissed(result);
    const TutorialManager* tutorial = GameHeartsManager::Tutorial();
    if (!tutorial || !tutorial->IsSkillCheckRound()) FtueAnalytics::Send_game2_over_dialog_dismissed(result);
    FirstGameFunelTracker::ClickNewGameOnMatchOverResults();
}

}  // namespace

void MoveBackAnimation::Setup() {
    startPos = Object().AnchoredPosition();
    Resets();
}

void MoveBackAnimation::Resets() { Shift(Object(), {0, -delta}); }

void MoveBackAnimation::ShowAnimation() {
    Shift(Object(), {0, -2 * delta});
    Tween::Move(Object(), startPos, timeShow).With(ease);
}

void OneText::Setup(std::string_view str, std::string_view str1) {
    for (const auto& label : {mainText, shadowText}) label->SetText(str);
    if (!mainText1) return;
    for (const auto& label : {mainText1, shadowText1}) label->SetText(str1);
}

FinalScoreDiagramAnimation& FinalScoreDiagramAnimation::Create(SceneObject& parent) {
    const auto build = [](SceneObject& root) { root.Add<FinalScoreDiagramAnimation>().Build(); };
    return *SceneObject::Build("FinalScoreDiagram", parent, build).Get<FinalScoreDiagramAnimation>();
}

void FinalScoreDiagramAnimation::Build() {
    SceneObject& screen = MakeScreen(Object(), WinTextAnimationOnEndRound::SortingOrder + 1).Object();
    screen.SetActive(false);
    audioSource = screen.Add<AudioSource>();
    audioSource->clip = AudioClip::Load("sounds/podium");
    audioSource->group = MixerGroup::SFX;

    leftFade = AddSideFade(screen, -1);
    rightFade = AddSideFade(screen, 1);
    backSpotLight = AddPicture(screen, "glow", {{1500, 1500}, {kPodium[0].x, 200}});
    backSpotLight->gradient = Color::Hex(0xFFC878).WithAlpha(0.7f);
    particles = AddBox(screen, "Confetti");
    AddRain(*particles, ConfettiSprites(), 0).playOnActivation = true;
    BuildChart();
    leftBunting = AddBunting(screen, -1);
    rightBunting = AddBunting(screen, 1);
    scoringAnimationAttachPos = AddBox(screen, "TournamentScore", {{}, {436, 278}});
    BuildButtons();
}

void FinalScoreDiagramAnimation::BuildChart() {
    SceneObject& chart = AddBox(Object(), "Chart");
    fullTable = chart.Add<MoveBackAnimation>(420, 0.65f, Ease::OutQuart);
    SceneObject& frame = AddShrinkingBox(chart, {1620, -2 * kFloor});
    parentFullTable = frame;

    for (const Vec2 position : {Vec2(-470, 340), Vec2(150, 370), Vec2(470, 250), Vec2(-740, 130), Vec2(760, 90)})
        AddFirework(frame, position, 380);
    const auto behindAvatar = [](int place) { return Vec2(kPodium[place].x, kFloor + kPodium[place].height + 60); };
    particle2 = AddPopper(frame, behindAvatar(1), ConfettiSprites(), 44);
    particle3 = AddPopper(frame, behindAvatar(2), ConfettiSprites(), 22);

    for (int place = 0; place < std::ssize(kPodium); ++place)
        listOneColumn.push_back(OneColumn::Create(frame, place, kPodium[place].x, kPodium[place].height));
    listOneColumn.front()->Object().SetAsLastSibling();  // its trees stand before the neighbours
    AddPaperPanel(frame, {{0, 40}, {0, -12}, anchor::Bottom, {1, 0}}).pictureScale = 0.25f;
}

void FinalScoreDiagramAnimation::BuildButtons() {
    const auto add = [this](SceneObject& set, ButtonKind kind, std::string text, float x, float width,
                            void (FinalScoreDiagramAnimation::*pressed)()) -> MoveBackAnimation& {
        auto& button = AddButton(set, kind, std::move(text), {{width, kButton}, {x, 88}, anchor::Bottom});
        button.onClick.Add(this, pressed);
        if (kind == ButtonKind::Go) button.Sparkling();
        return button.Object().Add<MoveBackAnimation>(110, kind == ButtonKind::Go ? 0.9f : 0.8f, Ease::OutCubic);
    };
    SceneObject& normal = AddBox(Object(), "Buttons");
    nonTutorialButtonsContainer = normal;
    nonTutorialButtonAnimations = {
        add(normal, ButtonKind::Paper, "LOBBY", -267, 430, &FinalScoreDiagramAnimation::GoToLobby),
        add(normal, ButtonKind::Go, "PLAY AGAIN", 235, 494, &FinalScoreDiagramAnimation::StartNewGame)};

    SceneObject& tutorial = AddBox(Object(), "TutorialButtons");
    tutorialButtonsContainer = tutorial;
    tutorialButtonAnimations = {
        add(tutorial, ButtonKind::Go, "CONTINUE", 0, 494, &FinalScoreDiagramAnimation::GoToLobby)};
    SceneObject& beside = AddBox(tutorial, "HelpArrow", {{}, {-380, 92}, anchor::Bottom});
    rtHelpArrow = AddPicture(beside, "help_arrow", {{105, 120}}).Object();
    rtHelpArrow->SetAngle(90);
    rtHelpArrow->SetActive(false);
}

FinalScoreDiagramAnimation::SlideIns FinalScoreDiagramAnimation::AllSlideIns() const {
    return Object().GetAllBelow<MoveBackAnimation>(Among::All);
}

void FinalScoreDiagramAnimation::OnCreated() {
    listParticles = particles->GetAllBelow<ParticleSystem>(Among::All);
    if (Constants::isLowAspectRatio()) {
        constexpr float kNarrowChart = 1550;
        Shift(*scoringAnimationAttachPos, {-44 - (parentFullTable->Size().x - kNarrowChart) / 2, 0});
        parentFullTable->SetSize(Horizontal, kNarrowChart);
        Shift(leftBunting->Object(), {-150, 0});
        Shift(rightBunting->Object(), {150, 0});
    }
    for (const auto& column : listOneColumn) column->Setup();
    for (const auto& slideIn : AllSlideIns()) slideIn->Setup();
    Resets();
}

void FinalScoreDiagramAnimation::Resets() {
    particle2->Object().SetActive(false);
    particles->SetActive(false);
    backSpotLight->color = Constants::colorWhiteAlfa;
    leftFade->color = rightFade->color = Constants::colorBlackAlfa;
    for (const auto& slideIn : AllSlideIns()) slideIn->Resets();
    for (const auto& column : listOneColumn) column->Resets();
}

void FinalScoreDiagramAnimation::SetEmission(int rate) {
    for (const auto& system : listParticles) system->rate = static_cast<float>(rate);
}

void FinalScoreDiagramAnimation::ShowAnimation(const std::vector<PlayerScoreInfo>& rows, int place) {
    rtHelpArrow->SetActive(false);
    if (GameHeartsManager::IsTutorialGame()) Timers::After(this, 2, [this] { ShowHelpArrow(); });
    FirstGameFunelTracker::SeeMatchOverResults();

    Object().SetActive(true);
    Resets();
    fullTable->ShowAnimation();
    for (int i = 0; i < std::ssize(listOneColumn); ++i) {
        const auto row = std::ranges::find(rows, i, &PlayerScoreInfo::place);
        if (row != rows.end()) listOneColumn[i]->Setup(*row);
    }
    SetEmission(place == 0 ? 50 : 5);
    Timers::After(this, waitFirst, [this, place] { ShowDecorations(place); });
    audioSource->Play();
}

void FinalScoreDiagramAnimation::ShowHelpArrow() {
    rtHelpArrow->SetActive(true);
    moveArrowForTutor.SetupArrow(*rtHelpArrow, {-15, 0}, {1, 0, 0}, 60);
}

void FinalScoreDiagramAnimation::ShowDecorations(int place) {
    if (place <= 1) particles->SetActive(true);
    for (const auto& fade : {leftFade, rightFade}) Tween::Tint(fade, SOController::inst().globalGameValue.fadeColor, 1);
    leftBunting->ShowAnimation();
    rightBunting->ShowAnimation();

    const auto root = GameHeartsManager::Instance();
    const bool tutorial = root && root->IsGameStartedAsTutorial();
    tutorialButtonsContainer->SetActive(tutorial);
    nonTutorialButtonsContainer->SetActive(!tutorial);
    for (const auto& button : tutorial ? tutorialButtonAnimations : nonTutorialButtonAnimations)
        button->ShowAnimation();

    ShowTournamentScore();
    Timers::After(this, waitFirst, [this, place] { ShowColumns(place); });
}

void FinalScoreDiagramAnimation::ShowColumns(int place) {
    for (const auto& column : listOneColumn) column->ShowAnimation(place);
    Timers::After(this, 1, [this, place] {
        Tween::Tint(backSpotLight, Color(), 0.5f);
        if (place != 1 && place != 2) return;
        ParticleSystem& burst = place == 1 ? *particle2 : *particle3;
        burst.Object().SetActive(true);
        burst.Play();
    });
    if (_scoringAnimation) Timers::After(this, OneColumn::timeShow, [this, place] { FlyTournamentPoints(place); });
}

void FinalScoreDiagramAnimation::ShowTournamentScore() {
    const TournamentManager& tournament = TournamentManager::Instance();
    if (!tournament.IsJoinedToTournament() || tournament.LastAddedScoreInTournmanet() == 0) return;
    _scoringAnimation = TournamentScoringAnimation::AddTo(Object());
    const int total = tournament.PlayerScoreInTournmanet() + tournament.UnconfirmedScore();
    const int before = total - tournament.LastAddedScoreInTournmanet();
    _scoringAnimation->MoveIconToAttachPosAnim(scoringAnimationAttachPos->LocalPosition(), 0.75f * waitFirst,
                                               static_cast<float>(before));
}

void FinalScoreDiagramAnimation::FlyTournamentPoints(int place) {
    BezierLeverPoints path = BezierLeverPoints::ForPlace(place);
    path.fromPoint = Object().FromWorld(listOneColumn[place]->scorePlayerText->Object().WorldPosition());
    path.toPoint = scoringAnimationAttachPos->LocalPosition();
    const int added = TournamentManager::Instance().LastAddedScoreInTournmanet();
    _scoringAnimation->StartGoldenHeartsAnim(place, path, static_cast<float>(added));
}

void FinalScoreDiagramAnimation::GoToLobby() {
    const auto root = GameHeartsManager::Instance();
    if (!root || std::exchange(_left, true)) return;
    if (const auto tutorial = root->GetTutorialManager()) tutorial->SetEndTutorialGame();
    NotificationManager::PostNotification(this, StatisticEventsHolder::FtueStepNotification,
                                          FtueAnalyticData{0, FtueStatisticEventNameHolder::SourceDismissGameSummary,
                                                           FtueStatisticEventNameHolder::Common});
    SendDismissal("lobby");
    root->ShowLobby();
}

void FinalScoreDiagramAnimation::StartNewGame() {
    const auto root = GameHeartsManager::Instance();
    if (!root || std::exchange(_left, true)) return;
    SendDismissal("playAgain");
    root->RestartGame();
}
