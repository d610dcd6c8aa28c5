#include "tutorial/tutorial_ftue_modal.h"

#include "analytics/analytics_data.h"
#include "analytics/ftue_analytics.h"
#include "analytics/variable_getters.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/constants.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "tutorial/first_game_funel_tracker.h"
#include "tutorial/tutorial_on_game_scene.h"
#include "ui/house/house.h"
#include "ui/house/pop.h"

using namespace house;

namespace {

constexpr float timeSwap = 0.2f, kNarrowScale = 0.8f, kFadeOutSeconds = 0.25f;
constexpr Color selectImgColor = color::Gold;

struct Slide {
    const char *title, *picture, *text;
};

constexpr Slide kSlides[] = {
    {"FOLLOW SUIT", "slide_follow_suit",
     "Play a card of the suit that was led.\nThe highest card of that suit takes the trick."},
    {"AVOID POINTS", "slide_avoid_hearts", "Each heart you take costs 1 point.\nThe queen of spades costs 13."},
    {"LOWEST WINS", "slide_lowest_wins", "When somebody reaches the limit,\nthe player with the fewest points wins."},
};

void ShowLastSlide(SceneObject& screen) {
    TutorialFTUEModal& modal = *TutorialFTUEModal::Open(screen);
    for (const float delay : {0.1f, 0.4f}) Timers::After(&modal, delay, [&modal] { modal.OpenNext(); });
}

const Template modalTemplate(TutorialFTUEModal::kTemplate, TutorialFTUEModal::Build);
const Sample modalSamples[] = {
    {TutorialFTUEModal::kTemplate, [](SceneObject& screen) { TutorialFTUEModal::Open(screen); }},
    {"Tutorial/TutorialFTUEModal/last", ShowLastSlide}};

}  // namespace

void TutorialFTUEModal::Build(SceneObject& root) {
    auto& modal = root.Add<TutorialFTUEModal>();
    DialogPanel panel(root, {1120, 850}, {ModalKind::Window});
    // It belongs to the table. A dialog that stops the time, and with it this panel's opening, must stay on top.
    root.Get<Canvas>()->overrideSorting = false;
    SceneObject& paper = panel.Object();
    modal.fullCanvas = paper.Get<CanvasGroup>();
    modal._backdrop = panel.Fade();

    panel.Ribbon("", 750);
    SceneObject& slides = AddBox(paper, "Slides");
    SceneObject& dots = AddNightPanel(paper, {{160, 48}, {0, -584}, anchor::Top}).Object();
    float dotX = -40;
    for (const Slide& slide : kSlides) {
        SceneObject& view = AddBox(slides, "Slide");
        AddText(view, slide.title, type::Outlined(76, color::MulberryDeep), Box::Band(80, -3, 260));
        AddPicture(view, slide.picture, {{720, 480}, {0, -336}, anchor::Top});
        AddText(view, slide.text, type::Body(), Box::Band(110, 688, 90));
        modal.listCanvasGroupView.push_back(
            {view.Add<CanvasGroup>(), AddPicture(dots, "page_dot", {{26, 26}, {dotX, 2}})});
        dotX += 40;
    }

    const auto addArrow = [&](const char* symbol, float x, void (TutorialFTUEModal::*turn)()) -> StockButton& {
        StockButton& button = AddSymbolButton(paper, ButtonKind::Night, symbol, {{104, 104}, {x, -336}, anchor::Top});
        button.Silent().onClick.Add(&modal, turn);
        button.Object().SetName(symbol);
        return button;
    };
    modal.btnPrev = addArrow("arrow_left", -450, &TutorialFTUEModal::OpenPrev);
    modal.btnNext = addArrow("arrow_right", 450, &TutorialFTUEModal::OpenNext);
    modal.btnClose = panel.Buttons().Secondary("CLOSE").Silent();
    modal.btnClose->onClick.Add(&modal, &TutorialFTUEModal::Close);
}

Ref<TutorialFTUEModal> TutorialFTUEModal::Open(SceneObject& parent) {
    const auto modal = Templates::Instantiate<TutorialFTUEModal>(kTemplate, parent);
    modal->Object().Stretch();
    for (const Slide& slide : kSlides) Sprite(slide.picture).Prepare(480);
    PopOpen(modal->fullCanvas);
    return modal;
}

void TutorialFTUEModal::OnFirstFrame() {
    FtueAnalytics::Send_popup_intro();
    if (Constants::isLowAspectRatio()) fullCanvas->Object().Parent()->SetScale(kNarrowScale);
    const bool maySkip =
        AB_typeTutorialSlides::GetTypeTutorialSlides() != AB_typeTutorialSlides::AB_typeTutorialSlides_variantA;
    btnClose->SetText(maySkip ? "SKIP" : "CLOSE");
    btnClose->SetInteractable(maySkip);
    FirstOpen();
    SendFtueAnalytics();
}

void TutorialFTUEModal::FirstOpen() {
    FirstGameFunelTracker::OpenTutorModal();
    for (const CanvasGroupInfo& slide : listCanvasGroupView) slide.canvasGroupView->alpha = 0;
    listCanvasGroupView.front().canvasGroupView->alpha = 1;
    Tween::Tint(listCanvasGroupView.front().circle, selectImgColor, timeSwap).InRealTime();
    ShowArrowsFor(0);
}

void TutorialFTUEModal::Turn(int by, std::string_view buttonText) {
    if (_turning.IsPending() || _closing) return;
    SendAnalytics(currentOpenCanvasGroup, buttonText);
    const int target = std::clamp(currentOpenCanvasGroup + by, 0, LastSlide());
    if (target == currentOpenCanvasGroup) return;

    SwapTwoViews(listCanvasGroupView[currentOpenCanvasGroup], listCanvasGroupView[target]);
    ShowArrowsFor(target);
    SoundManager::PlaySound("GeneralUiClick");
    _turning = Timers::After(this, timeSwap, [this, target] {
        currentOpenCanvasGroup = target;
        if (target == LastSlide()) OpenBtnClose();
    });
}

void TutorialFTUEModal::SwapTwoViews(const CanvasGroupInfo& hide, const CanvasGroupInfo& show) {
    hide.canvasGroupView->alpha = 0;
    Timers::After(this, timeSwap / 2, [view = show.canvasGroupView] { view->alpha = 1; });
    Tween::Tint(hide.circle, Color::White(), timeSwap).InRealTime();
    Tween::Tint(show.circle, selectImgColor, timeSwap).InRealTime();
}

void TutorialFTUEModal::ShowArrowsFor(int slide) {
    const auto show = [](StockButton& arrow, bool leadsOn, ButtonKind kind) {
        arrow.SetKind(leadsOn ? kind : ButtonKind::Off);
        arrow.SetInteractable(leadsOn);
    };
    show(*btnPrev, slide > 0, ButtonKind::Night);
    // Green leads through the slides, and only then out of them.
    show(*btnNext, slide < LastSlide(), ButtonKind::Go);
    btnClose->SetKind(slide < LastSlide() ? ButtonKind::Paper : ButtonKind::Go);
}

void TutorialFTUEModal::OpenBtnClose() {
    btnClose->SetText("CLOSE");
    btnClose->SetInteractable(true);
    if (!btnClose->Object().FindChild("Sparkles")) btnClose->Sparkling();
}

void TutorialFTUEModal::Close() {
    if (std::exchange(_closing, true)) return;
    const std::string_view buttonText = currentOpenCanvasGroup == LastSlide() ? "CLOSE" : "SKIP";
    SendAnalytics(currentOpenCanvasGroup, buttonText);
    FtueAnalytics::Send_popup_complete(buttonText);
    FirstGameFunelTracker::CloseTutorModal();
    if (const auto scene = *TutorialOnGameScene::inst) scene->SetPlayerSeeSlides();

    Tween::Fade(_backdrop, 0, kFadeOutSeconds);
    PopShut(fullCanvas, Bind(this, [this] { Object().Destroy(); }));
    SoundManager::PlaySound("GeneralUiClick");
}

void TutorialFTUEModal::SendFtueAnalytics() {
    using Step = FtueStatisticEventNameHolder;
    NotificationManager::PostNotification(this, StatisticEventsHolder::FtueStepNotification,
                                          FtueAnalyticData{0, Step::SourceShowRules, Step::Common});
}

void TutorialFTUEModal::SendAnalytics(int slide, std::string_view buttonText) {
    constexpr std::array kSteps{FtueAnalytics::Send_popup_intro_card1, FtueAnalytics::Send_popup_intro_card2,
                                FtueAnalytics::Send_popup_intro_card3};
    kSteps.at(slide)(buttonText);
}
