#include "lobby/experience/player_level_up_view.h"

#include "analytics/analytics_manager.h"
#include "backend/play_fab_manager.h"
#include "engine/system/assets.h"
#include "foundation/audio/sound_manager.h"
#include "lobby/reward_pieces.h"
#include "store/reward.h"
#include "ui/house/house.h"
#include "ui/widgets/labels.h"

using namespace house;

namespace {

constexpr int kLevelWithoutVideo = 2;
constexpr Vec2 kStarPlace{0, 250};

struct LevelUpGems {
    int reward = 2, adsReward = 2;
    JSON_FIELDS(reward, adsReward)
};

struct LevelUpValues {
    LevelUpGems gems;
    void Describe(JsonFields& fields) { fields("PlayerLevelUpView", gems); }
};

const LevelUpGems& Gems() { return Assets::Load<LevelUpValues>("client_values").gems; }

void ShowSample(SceneObject& screen, int level) {
    AddFade(screen);
    const auto window = Templates::Instantiate<PlayerLevelUpView>(PlayerLevelUpView::TemplateId);
    window->SetupBeforeShow(screen);
    window->Show(level, 0, {});
}

const Template levelUp(PlayerLevelUpView::TemplateId, PlayerLevelUpView::Build);
const Sample levelUpSamples[] = {
    {PlayerLevelUpView::TemplateId, [](SceneObject& screen) { ShowSample(screen, 13); }, 1.2f},
    {"idWindowPlayerLevelUp/first", [](SceneObject& screen) { ShowSample(screen, kLevelWithoutVideo); }, 1.2f},
    {"idWindowPlayerLevelUp/largest", [](SceneObject& screen) { ShowSample(screen, 888); }, 3},
};

}  // namespace

void PlayerLevelUpView::Build(SceneObject& root) {
    auto& view = root.Add<PlayerLevelUpView>();
    view.reward = Gems().reward;
    view.adsReward = Gems().adsReward;

    // The place banner has left the table dark.
    SceneObject& content = ModalScreen(root, {ModalKind::Window, Color::Clear()}).Object();
    view._canvasGroup = content.Get<CanvasGroup>();
    AddRays(content, 1200, kStarPlace);
    view._particles = AddConfetti(AddBox(root, "Confetti"), {440, -60});
    view.BuildStars(content);

    SceneObject& panel = AddLacePanel(content, {{920, 380}, {0, -190}}).Object();
    AddRibbon(panel, "LEVEL UP!", {{660, 128}, {0, -10}, anchor::Top});
    SceneObject& prize = AddRow(panel, {{360, 136}, {0, -182}, anchor::Top}, true).Object();
    AddPicture(prize, "gem", {{116, 116}, {-68, 0}});
    view.rewardedText = AddText(prize, "", type::Number(104), {{150, 110}, {72, 0}});

    ButtonRow buttons(panel);
    StockButton& video = buttons.Secondary("+");
    video.SetIcon("video_gems", {136, 136});
    view._adsBtn = video;
    view.rewardedAdsText = video.Caption();
    view._skipAdButton = buttons.Primary("CONTINUE");
    view._collectBtn = ButtonRow(panel).Primary("COLLECT").Sparkling();
    video.onClick.Add(&view, &PlayerLevelUpView::AskForVideo);
    for (const auto& button : {view._skipAdButton, view._collectBtn})
        button->onClick.Add(&view, &PlayerLevelUpView::OnCollectClickOk);
}

void PlayerLevelUpView::BuildStars(SceneObject& parent) {
    for (const float side : {-1.0f, 1.0f})
        for (const Box& box : {Box{{130, 130}, {side * 290, 150}}, Box{{88, 88}, {side * 400, 80}}}) {
            _stars.emplace_back(AddPicture(parent, "star_small_1", box).Object());
            _stars.back()->SetAngle(-box.position.x / 18);
        }
    _bigStar = AddPicture(parent, "level_star", {{470, 470}, kStarPlace}).Object();
    _levelText = AddText(*_bigStar, "", type::Number().Colored(color::OnGold), {{140, 130}, {0, -8}});
}

int PlayerLevelUpView::GemsForLevel() { return Gems().reward; }

void PlayerLevelUpView::Show(int lvl, int, Callback actionOk) {
    _actionOk = std::move(actionOk);
    OfferVideo(lvl != kLevelWithoutVideo);
    PointAt(lvl == kLevelWithoutVideo ? *_collectBtn : *_skipAdButton);
    rewardedAdsText->SetText(Format("+{0}", adsReward));
    rewardedText->SetText(ToText(reward));
    SetTextOnOneLine(*_levelText, ToText(lvl), 128);

    for (const auto& system : _particles) system->Play();
    RaiseStars();
    OpenInCenter(Object(), *GetParent());
    SoundManager::PlaySound("LevelUp");
}

void PlayerLevelUpView::OfferVideo(bool offered) {
    _adsBtn->Object().SetActive(offered);
    _skipAdButton->Object().SetActive(offered);
    _collectBtn->Object().SetActive(!offered);
}

void PlayerLevelUpView::RaiseStars() {
    const auto lower = [](SceneObject& star, float by) {
        const Vec2 place = star.AnchoredPosition();
        star.SetAnchoredPosition(place - Vec2(0, by));
        return place.y;
    };
    Tween::MoveY(_bigStar, lower(*_bigStar, 80), 0.3f).Delay(0.3f).InRealTime();
    for (const Ref<SceneObject>& star : _stars) {
        const float y = lower(*star, 110);
        Tween::Sequence(this)
            .Wait(0.4f)
            .Append(Tween::MoveY(star, y + 25, 0.35f))
            .Append(Tween::MoveY(star, y, 0.25f))
            .InRealTime();
    }
}

void PlayerLevelUpView::SetWaitingForVideo(bool waiting) { _canvasGroup->interactable = !waiting; }

void PlayerLevelUpView::OnAdsWatched(bool success, int) {
    if (!success || !_adsBtn->Object().ActiveSelf()) return;
    OfferVideo(false);
    rewardedText->SetText(ToText(reward + adsReward));
    Bump(*rewardedText->Object().Parent(), 1.3f);
    SoundManager::PlaySound("RewardStamp");
    for (const auto& system : _particles) system->Play();
    PlayFabManager::LogCoinReward("RewardedVideoAdLevelUp", adsReward);
    ReportWatched("OFFER_LEVELUP_COINS");
    AnalyticsManager::LogVideoWatched(LevelUpCoinReward(2), true);
}

void PlayerLevelUpView::OnCollectClickOk() {
    Object().Destroy();
    if (const Callback action = std::exchange(_actionOk, {})) action();
}
