#include "lobby/experience/player_earned_experience_view.h"

#include "analytics/analytics_data.h"
#include "analytics/analytics_manager.h"
#include "analytics/ftue_analytics.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/constants.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/provider_manager.h"
#include "foundation/util/event_names.h"
#include "lobby/experience/earned_experience.h"
#include "lobby/experience/player_level_up_view.h"
#include "lobby/levels/level_manager.h"
#include "lobby/levels/progress_events.h"
#include "lobby/lobby_pieces.h"
#include "lobby/reward_pieces.h"
#include "round/powerups/unlock_power_up_popup.h"
#include "round/powerups/unlock_powerup_view.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/club_widgets.h"
#include "store/offers/perk_manager.h"
#include "store/reward.h"
#include "table/game_hearts_manager.h"
#include "ui/dialogs/template_registry.h"
#include "ui/house/house.h"
#include "ui/widgets/labels.h"
#include "ui/widgets/probe_network.h"

using namespace house;

namespace {

constexpr float kBareHeight = 528, kRowPitch = 108;
// Added to the gold; without most of its green, which would turn it lemon.
constexpr Color kExtraBarColor = Color::Hex(0xFF90FF, 0.4f), kNormalBarColor = kExtraBarColor.WithAlpha(0);
constexpr const char* kPlaces[] = {"1st Place", "2nd Place", "3rd Place", "4th Place"};

bool IsSubscribed() {
    const auto club = ClubSubscriptionManager::Instance();
    return club && club->SubscriptionInfoController().IsSubscribed();
}

int ThresholdOf(int level) { return LevelManager::GetLevelDefinitionByLvl(level).xpThreshold; }

float ShareOf(int exp, const InfoAddExp& segment) { return Clamp01(static_cast<float>(exp) / segment.maxExp); }

SceneObject& AddRewardRow(SceneObject& rows, Sprite icon, bool own = false) {
    SceneObject& row = AddRow(rows, {{800, 96}}, own).Object();
    AddPicture(row, std::move(icon), {Vec2(1, 1) * (own ? 108 : 84), {66, own ? 4.0f : 0}, anchor::Left});
    return row;
}

Label& AddRowTitle(SceneObject& row, std::string text, const TextStyle& style) {
    return AddText(row, std::move(text), style.Aligned(anchor::Left), {{380, 80}, {324, 0}, anchor::Left});
}

Label& AddRowAmount(SceneObject& row) {
    AddText(row, "XP", type::Number(42).Colored(color::OnPaperSoft), {{64, 50}, {-58, -6}, anchor::Right});
    return AddText(row, "", type::Number(62).Aligned(anchor::Right), {{190, 80}, {-191, 0}, anchor::Right});
}

void HangBunting(SceneObject& screen) {
    for (const float side : {-1.0f, 1.0f}) {
        SceneObject& bunting =
            AddPicture(screen, "bunting", {{560, 235}, {-side * 220, 130}, {(side + 1) / 2, 1}}).Object();
        bunting.SetScale(-side, 1);
        Tween::MoveY(bunting, -72, 0.7f).With(Ease::OutBack).InRealTime();
    }
}

const Template experience(PlayerEarnedExperienceView::TemplateId, PlayerEarnedExperienceView::Build);

}  // namespace

void PlayerEarnedExperienceView::Build(SceneObject& root) {
    auto& view = root.Add<PlayerEarnedExperienceView>();
    HangBunting(root);
    // The place banner has left the table dark.
    SceneObject& screen = ModalScreen(root, {ModalKind::Window, Color::Clear()}).Object();
    view._panel = AddLacePanel(screen, {{900, kBareHeight}}).Object();
    AddRibbon(*view._panel, "EXPERIENCE", {{660, 128}, {0, -10}, anchor::Top});
    view.BuildRows();
    view.BuildTotal();
    view.BuildBar();
    view.BuildClubCard(screen);

    ButtonRow buttons(*view._panel);
    StockButton& video = buttons.Secondary("XP x2");
    video.SetIcon("video_xp", {136, 136});
    view._adsButton = video;
    view._continueButton = buttons.Primary("CONTINUE");
    view._buttonsContainer = video.Object().Parent();
    video.onClick.Add(&view, &PlayerEarnedExperienceView::AskForVideo);
    view._continueButton->onClick.Add(&view, &PlayerEarnedExperienceView::OnContinueClicked);
}

void PlayerEarnedExperienceView::BuildRows() {
    _rows = AddBox(*_panel, "Rows", Box::Band(3 * kRowPitch, 104 + 1.5f * kRowPitch, 50));
    _rows->Add<VerticalLayout>(kRowPitch - 96);
    SceneObject& place = AddRewardRow(*_rows, "goal_place", true);
    _placeIcon = place.FindChild("goal_place")->Get<Image>();
    _placeText = AddRowTitle(place, "", type::Title(62));
    _expPlace = AddRowAmount(place);

    _bonusExpContainer = AddRewardRow(*_rows, "club_more_xp");
    AddRowTitle(*_bonusExpContainer, "XP boost", type::Body());
    _bonusExpCountText = AddRowAmount(*_bonusExpContainer);

    _clubBonusContainer = AddRewardRow(*_rows, "club_emblem");
    AddRowTitle(*_clubBonusContainer, "Club bonus", type::Body());
    _subscriptionBonusXpText = AddText(*_clubBonusContainer, "", type::Number(62).Aligned(anchor::Right),
                                       {{260, 80}, {-158, 0}, anchor::Right});
}

void PlayerEarnedExperienceView::BuildTotal() {
    SceneObject& line = AddBox(*_panel, "Total", {{800, 100}, {0, 342}, anchor::Bottom});
    _totalExpReward = AddText(line, "", type::Title(76), {{540, 100}});
    for (auto& sprig : _sprigs) sprig = AddPicture(line, "sprig", {{110, 44}}, color::GoldDeep).Object();
    _sprigs[1]->SetScale(-1, 1);
    _doubleExpBudge = AddPicture(line, "discount_burst", {{150, 150}, {346, 6}}).Object();
    _doubleExpBudge->SetAngle(-8);
    AddText(*_doubleExpBudge, "x2", type::Title(66).Colored(color::OnGold));
    _doubleExpBudge->SetActive(false);
}

// What is being earned shines, beyond the settled bar that lies over it.
void PlayerEarnedExperienceView::BuildBar() {
    _extraExpSlider = AddBar(*_panel, {{624, 64}, {89, 200}, anchor::Bottom});
    SceneObject& groove = _extraExpSlider->Object();
    for (Ref<Image>* fill : {&_extraExpFillImage, &_normalExpSlider}) {
        *fill = AddPicture(groove, "bar_fill", Box::Fill());
        (*fill)->pictureScale = _extraExpSlider->pictureScale;
    }
    _extraExpFillImage->additive = true;
    _extraExpFillImage->color = kNormalBarColor;

    _levelStar = AddPicture(*_panel, "level_star", {{200, 200}, {-310, 202}, anchor::Bottom}).Object();
    _levelText = AddText(*_levelStar, "", type::Number().Colored(color::OnGold), {{62, 56}, {0, -3}});

    _highlight = AddPicture(groove, "glow", {{130, 130}, {-12, 0}});
    _highlight->additive = true;
    AddPicture(_highlight->Object(), "sparkle", {{64, 64}});
    _highlight->Object().SetScale(0);
}

void PlayerEarnedExperienceView::BuildClubCard(SceneObject& screen) {
    _subscriptionBtnContainer = AddBox(screen, "JoinClub", {{230, 350}, {645, 0}});
    SceneObject& card = *_subscriptionBtnContainer;
    card.Add<Surface>("panel_royal", Surface::kLowShadow);
    AddPicture(card, "club_emblem", {{190, 190}, {0, -30}, anchor::Top});
    AddText(card, "MORE XP", type::Title(40).Colored(color::Gold), Box::Band(48, 168, 14));
    AddText(card, "for club members", type::Body(32).Colored(color::OnNight), Box::Band(84, 238, 30));
    card.Add<SubscriptionStoreButton>(AddButton(card, ButtonKind::Gold, "JOIN", {{192, 88}, {}, anchor::Bottom}));
}

void PlayerEarnedExperienceView::OnCreated() {
    if (Constants::isLowAspectRatio()) {
        _subscriptionBtnContainer->SetAnchor(anchor::Right);
        _subscriptionBtnContainer->SetAnchoredPosition({-131, 0});
        _subscriptionBtnContainer->SetScale(0.9f);
    }
    AfterGameWindow::OnCreated();
    NotificationManager::AddObserver(ClubSubscriptionManager::SubscriptionUpdateEvent, this,
                                     [this](const Notification&) { OnSubscriptionActivate(); });
    _powerupManager = ProviderManager::GetManager<IPowerupManager>();
    UpdateSubscriptionButton();
}

void PlayerEarnedExperienceView::Setup(Callback actionAfterEndAddExp, int place, int addExp) {
    _actionAfterEndAddExp = std::move(actionAfterEndAddExp);
    corePlace = place;
    _adsButton->Object().SetActive(!GameHeartsManager::IsTutorialGame());
    PointAt(*_continueButton);

    // Experience that can't be true starts from nothing, as it does for the level manager.
    const int level = LevelManager::level();
    const int start = std::max(0, LevelManager::CheckExpByOverflowSync(LevelManager::awardedXP(), level, {}));
    listInfoAddExp = {{.lvl = level, .exp = start, .maxExp = ThresholdOf(level), .startExp = start}};

    if (place >= 0 && place < std::ssize(kPlaces)) {
        _placeText->SetText(kPlaces[place]);
        _placeIcon->sprite = Format("place_{0}", place + 1);
    }
    const bool boosted = !PerkManager::GetActivePerks(PerkType::XP).empty();
    _bonusExpContainer->SetActive(boosted);
    _bonusExpCountText->SetText(ToText(addExp / 2));
    _expPlace->SetText(ToText(boosted ? addExp / 2 : addExp));
    const int clubBonus = std::max(0, EarnedExperience::Owed() - addExp);  // as it was when the game was counted
    _subscriptionBonusAdded = clubBonus > 0;
    ShowClubBonus(clubBonus);

    Grant(addExp + clubBonus, addExp);
    Timers::After(this, 0.1f, [this] { OpenInCenter(Object(), *GetParent()); });
    ShowCurrentProgress(0.3f);
    OnSubscriptionActivate();  // for whoever has joined since
}

void PlayerEarnedExperienceView::ShowClubBonus(int bonus) {
    _clubBonusContainer->SetActive(_subscriptionBonusAdded);
    _subscriptionBonusXpText->SetText(Format("{0}<size=42><color=#8A6A44> XP</color></size>", bonus));
    FitPanel();
}

void PlayerEarnedExperienceView::FitPanel() {
    const int rows = 1 + _bonusExpContainer->ActiveSelf() + _clubBonusContainer->ActiveSelf();
    _panel->SetSize(Vertical, kBareHeight + rows * kRowPitch);
}

void PlayerEarnedExperienceView::ShowTotal() {
    _totalExpReward->SetText(Format("Total {0} XP", totalAddExp));
    const float beside = _totalExpReward->TextBounds().Width() / 2 + 76;
    _sprigs[0]->SetAnchoredPosition({-beside, -2});
    _sprigs[1]->SetAnchoredPosition({beside, -2});
    _sprigs[1]->SetActive(!doubleXpTaken);  // the badge takes its place
}

void PlayerEarnedExperienceView::SetButtonsActive(bool active) {
    if (active && !_buttonsContainer->ActiveSelf()) PopUp(*_buttonsContainer);
    _buttonsContainer->SetActive(active);
}

void PlayerEarnedExperienceView::UpdateSubscriptionButton() {
    _subscriptionBtnContainer->SetActive(SubscriptionManagerAuxiliaryGetters::IsSubscriptionReadyAndNotActivated() &&
                                         AdManager::FirstAdShown());
}

// The bar.

void PlayerEarnedExperienceView::Earn(int more) {
    EarnedExperience::Owe(more);
    Grant(more, more);
}

void PlayerEarnedExperienceView::Grant(int amount, int onBar) {
    totalAddExp += amount;
    ShowTotal();
    CreateListInfoAddExp(onBar);
    _notOnBar += amount - onBar;
    EarnedExperience::Grant();
    // A level that only the club's bonus reaches must have its window too.
    if (listInfoAddExp.back().lvl < LevelManager::level()) CreateListInfoAddExp(std::exchange(_notOnBar, 0));
}

void PlayerEarnedExperienceView::CreateListInfoAddExp(int amount) {
    while (true) {
        InfoAddExp& last = listInfoAddExp.back();
        const int room = last.maxExp - last.exp;
        last.fullAdded = amount >= room;
        last.exp += std::min(amount, room);
        if (!last.fullAdded) return;
        amount -= room;
        listInfoAddExp.push_back({.lvl = last.lvl + 1, .maxExp = ThresholdOf(last.lvl + 1)});
    }
}

// A bar that is on its way takes in what has been added meanwhile.
void PlayerEarnedExperienceView::ShowCurrentProgress(float delay) {
    SetButtonsActive(false);
    if (!_progress) _progress = StartRoutine(FollowChain(delay));
}

Routine PlayerEarnedExperienceView::FollowChain(float delay) {
    for (bool more = true; more; delay = 0.3f) {
        const InfoAddExp shown = listInfoAddExp[currentIndexInBigList];
        SetTextOnOneLine(*_levelText, ToText(shown.lvl), 54);
        SetFilling(_normalExpSlider->fillAmount = ShareOf(shown.startExp, shown));
        co_await RealSeconds{delay};
        co_await ShowCurrentIndex();

        InfoAddExp& segment = listInfoAddExp[currentIndexInBigList];
        more = segment.fullAdded || segment.startExp < segment.exp;
        if (!segment.fullAdded || segment.startExp < segment.exp) continue;
        segment.showed = true;
        const std::size_t next = currentIndexInBigList + 1;
        Log::Info(Format("LEVEL UP {0}", listInfoAddExp[next].lvl));
        ShowLevelUp(listInfoAddExp[next].lvl, totalAddExp, Bind(this, [this] { ++currentIndexInBigList; }));
        while (currentIndexInBigList < next) co_await NextFrame{};
        OpenInCenter(Object(), *GetParent());
        Bump(*_levelStar, 1.6f);
    }
    if (doubleXpTaken) {
        Timers::After(this, 1, [this] { OnGameEnd(); });
    } else {
        SetButtonsActive(true);
    }
}

Routine PlayerEarnedExperienceView::ShowCurrentIndex() {
    const InfoAddExp segment = listInfoAddExp[currentIndexInBigList];
    const float end = ShareOf(segment.exp, segment), fillTime = std::max(_fullFillTime * end, 0.3f);
    if (segment.exp > segment.startExp) SoundManager::PlaySound("ExperienceGained");
    _extraExpFillImage->color = kExtraBarColor;
    _highlight->SetAlpha(0);
    const Tween filling =
        Tween::Sequence(this)
            .Append(Tween::Value(this, _normalExpSlider->fillAmount, end, fillTime, [this](float x) { SetFilling(x); }))
            .Insert(0, Tween::Scale(_highlight->Object(), 1.7f, fillTime / 2))
            .Insert(0, Tween::Fade(_highlight, 1, fillTime / 2))
            .Insert(fillTime / 2, Tween::Scale(_highlight->Object(), 0, fillTime / 2).With(Ease::InQuad))
            .Insert(fillTime / 2, Tween::Fade(_highlight, 0, fillTime / 2).With(Ease::InQuad))
            .Append(Tween::Tint(_extraExpFillImage, kNormalBarColor, 0.3f))
            .InRealTime();
    co_await filling.Ended();
    _normalExpSlider->fillAmount = end;
    listInfoAddExp[currentIndexInBigList].startExp = segment.exp;
}

void PlayerEarnedExperienceView::SetFilling(float share) {
    _extraExpSlider->fillAmount = _extraExpFillImage->fillAmount = share;
    _highlight->Object().SetAnchor({share, 0.5f});
}

void PlayerEarnedExperienceView::ShowLevelUp(int lvl, int exp, Callback actionOk) {
    HideToUp(Object(), *GetParent());
    const auto window = TemplateRegistry::GetNewObjectByType<PlayerLevelUpView>(PlayerLevelUpView::TemplateId);
    window->SetupBeforeShow(*GetParent());
    window->Show(lvl, exp, std::move(actionOk));
    FtueAnalytics::Send_game_over_level_up();
}

// More of it.

void PlayerEarnedExperienceView::SetWaitingForVideo(bool waiting) { _adsButton->SetInteractable(!waiting); }

void PlayerEarnedExperienceView::OnAdsWatched(bool success, int amount) {
    if (success && !std::exchange(doubleXpTaken, true)) {
        ReportWatched("OFFER_XP_BONUS");
        AdManager::LoadRewardedVideo(AdManager::RewardedAdLocation::OFFER_XP_BONUS);
        Earn(totalAddExp);
        _doubleExpBudge->SetActive(true);
        _doubleExpBudge->SetScale(0.6f);
        Tween::Sequence(this)
            .Append(Tween::Scale(_doubleExpBudge, 1.3f, 0.3f))
            .Append(Tween::Scale(_doubleExpBudge, 1, 0.2f))
            .InRealTime();
        AddSparkleBurst(*_doubleExpBudge, 150).Play();
        SoundManager::PlaySound("RewardStamp");
        ShowCurrentProgress(0.5f + Preferences::GetFloat(DelayBeforeEarnedExtraXpKey, 1));
        FtueAnalytics::Send_game_over_xp(totalAddExp, totalAddExp);
    }
    AnalyticsManager::LogVideoWatched(XPBonusReward(amount), success);
}

void PlayerEarnedExperienceView::OnSubscriptionActivate() {
    UpdateSubscriptionButton();
    if (_ending || listInfoAddExp.empty() || !IsSubscribed() || std::exchange(_subscriptionBonusAdded, true)) return;
    const int bonus = EarnedExperience::ClubBonusOn(totalAddExp);
    ShowClubBonus(bonus);
    PopUp(*_clubBonusContainer);
    Earn(bonus);
    ShowCurrentProgress(0.3f);
}

// The way out.

void PlayerEarnedExperienceView::OnContinueClicked() {
    if (_ending) return;
    OnGameEnd();
    FtueAnalytics::Send_game_over_xp(totalAddExp, 0);
}

void PlayerEarnedExperienceView::OnGameEnd() {
    if (_progress || std::exchange(_ending, true)) return;
    ReleaseVideo();
    if (!_powerupManager || _powerupManager->PowerUpsToUnlock().empty()) return CloseView();
    SetButtonsActive(false);
    ProbeNetwork(Bind(this, [this](bool online) {
        if (!online) _powerupManager->UnlockAllPowerUpsToUnlock();
        HideToUp(Object(), *GetParent());
        UnlockNextPowerUp();
    }));
}

void PlayerEarnedExperienceView::UnlockNextPowerUp() {
    _powerupManager->ValidatePowerUpsToUnlock();
    if (_powerupManager->PowerUpsToUnlock().empty()) return CloseView();
    const PowerupType powerUp = _powerupManager->PowerUpsToUnlock().front();
    _powerupManager->UnlockPowerUp(powerUp);
    UnlockPowerupView::CreateAndShow(*_powerupManager, UnlockPowerUpUIPopupData(powerUp),
                                     Bind(this, &PlayerEarnedExperienceView::UnlockNextPowerUp));
}

void PlayerEarnedExperienceView::CloseView() {
    const auto table = GameHeartsManager::Instance();
    NotificationManager::PostNotification(
        this, GameProcessEventsHolder::GameOver,
        EndGameEventData{corePlace, table ? table->AIDifficultyInfo : 1, doubleXpTaken});
    Object().Destroy();
    if (_actionAfterEndAddExp) _actionAfterEndAddExp();
    NotificationManager::PostNotification(
        this, StatisticEventsHolder::FtueStepNotification,
        FtueAnalyticData{0, FtueStatisticEventNameHolder::SourceDismissEarnedXP, FtueStatisticEventNameHolder::Common});
}

struct ExperienceSample {
    static PlayerEarnedExperienceView& Show(SceneObject& screen, int level, int place, int earned) {
        AddFade(screen);
        PlayFabManager::UpdateExperience(level, 330);
        auto& view = *Templates::Instantiate<PlayerEarnedExperienceView>(PlayerEarnedExperienceView::TemplateId);
        view.SetupBeforeShow(screen);
        view.Setup({}, place, earned);
        return view;
    }
    static void WithClubOffer(SceneObject& screen) {
        Show(screen, 12, 0, 280)._subscriptionBtnContainer->SetActive(true);
    }
    static void WithEverything(SceneObject& screen) {
        PlayerEarnedExperienceView& view = Show(screen, 101, 1, 1120);
        view._bonusExpContainer->SetActive(true);
        view._subscriptionBonusAdded = true;
        view.ShowClubBonus(280);
        view.OnAdsWatched(true, 0);
    }
};

namespace {

const Sample experienceSamples[] = {
    {PlayerEarnedExperienceView::TemplateId, ExperienceSample::WithClubOffer, 3},
    {"idPlayerEarnedExperience/doubled", ExperienceSample::WithEverything, 0.9f},
};

}  // namespace
