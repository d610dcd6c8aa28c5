#include "lobby/lobby_view.h"

#include "analytics/ftue_analytics.h"
#include "backend/play_fab_manager.h"
#include "challenges/screens/challenges_breadcrumb.h"
#include "debug/debug_console.h"
#include "engine/ui/layout.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/constants.h"
#include "foundation/core/notification_manager.h"
#include "lobby/cards/item_game_mode.h"
#include "lobby/cards/item_promo.h"
#include "lobby/dormant/promotional_area.h"
#include "lobby/leagues/difficulty_list.h"
#include "lobby/leagues/medal_strip.h"
#include "lobby/lobby_pieces.h"
#include "lobby/lobby_utilities.h"
#include "lobby/player_panel.h"
#include "lobby/promotion/scroll_rect_snap_cs.h"
#include "store/club/club_widgets.h"
#include "store/free_store_manager.h"
#include "store/screens/free_store_view.h"
#include "table/splash_load_screen.h"
#include "tournament/screens/leader_board_popper.h"
#include "tournament/screens/lobby_entry_points.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"
#include "ui/widgets/labels.h"

using namespace house;

namespace {

constexpr float kNarrow = 1620;  // below this width the medal strip has a line of its own
constexpr float kTopLine = -86, kTileGap = 32, kRowHeight = 736;
constexpr float kPlayPanelIn = -33, kPlayPanelOut = -250;

const Scene lobbyScene(Constants::nameLobbyScene, [](SceneObject& scene) { DebugButton::AddTo(scene, {76, -226}); });
const Template lobbyView(LobbyView::TemplateId, LobbyView::Build);

SceneObject& AddMedallionPlace(SceneObject& sides, std::string name, Vec2 corner, int fromSide) {
    const float x = 126 + 212 * fromSide;
    return AddBox(sides, std::move(name), {kMedallionButton, {corner.x == 0 ? x : -x, 128}, corner});
}

void AddFireflies(SceneObject& garden) {
    static constexpr Vec2 kHomes[] = {{-800, -100}, {-880, -260}, {-420, -310},  {440, -296},
                                      {770, -20},   {830, -150},  {-1080, -180}, {1060, -250}};
    for (int i = 0; const Vec2 home : kHomes) {
        const float size = 56 + 10 * (i % 4), seconds = 4.5f + 0.7f * (i * 3 % 5);
        Image& fly = AddPicture(garden, "glow", {{size, size}, home}, Color::Hex(0xFFB040));
        fly.additive = true;
        const Vec2 drift(i % 2 ? 44 : -36, i % 3 ? 26 : -20);
        Tween::Move(fly.Object(), home + drift, seconds).With(Ease::InOutSine).Forever(Loop::ThereAndBack);
        Tween::Fade(fly, 0.45f, seconds / 4).With(Ease::InOutSine).Forever(Loop::ThereAndBack);
        ++i;
    }
}

}  // namespace

void LobbyView::PreparePictures() {
    for (const Sprite picture : {"lobby_back", "mode_cards_three", "mode_cards_five", "window_midnight"})
        picture.Prepare(picture.Size().y);
}

void LobbyView::Build(SceneObject& root) {
    auto& view = root.Add<LobbyView>();
    view.canvas = MakeScreen(root);
    view.BuildBackground();
    view.parentForLobby = AddBox(root, "Content");
    view.canvasGroup = view.parentForLobby->Add<CanvasGroup>();
    view.BuildCardRow();
    view.difficultyStatusBlock = AddBox(*view.parentForLobby, "Leagues", Box::Band(kRowHeight, 0));
    view._itemDifficultyStatusBlock = ItemDifficultyStatusBlock::AddTo(*view.difficultyStatusBlock);
    view.difficultyStatusBlock->SetActive(false);
    view._sides = AddSideArea(AddBox(*view.parentForLobby, "SafeArea").Add<SafeArea>().Object());
    view.BuildTopBar();
    view.BuildButtons();
    LeaderboardPopperController::AddTo(*view.leaderBoardPopperObject, *view.playBtn);
    UISeasonMenuButton::AddTo(*view.seasonsButtonHolder);
    root.Add<TournamentPromoController>(*view.playBtn, view._gamePromoParentView->Object());
}

void LobbyView::BuildBackground() {
    _backgoundImage = AddPicture(Object(), "lobby_back", Box::Fill());
    _backgoundImage->mode = Image::Mode::Covering;
    AddFireflies(_backgoundImage->Object());
}

void LobbyView::BuildCardRow() {
    gameAndPromoBlock = AddBox(*parentForLobby, "Cards", Box::Band(kRowHeight, 0));
    scrollRect = AddScrollList(*gameAndPromoBlock, Box::Fill(), Horizontal, kTileGap);
    SceneObject& row = *scrollRect->Content();
    row.SetAnchors(anchor::Bottom, anchor::Top);
    row.SetPivot(anchor::Centre);
    row.Get<HorizontalLayout>()->padding = {kTileGap, kTileGap};
    row.Add<PromotionalAreaManager>();

    SceneObject& modes = AddBox(row, "Modes", {kLobbyTile});
    modes.Add<HorizontalLayout>(kTileGap);
    modes.Add<SizeFitter>(SizeFitter::Fit::Width);
    _gameModeParentView = modes.Add<GameModeParentView>();

    Surface& paper = AddPaperPanel(row, {kLobbyTile});
    paper.shadow = Surface::kHighShadow;
    _promoTile = paper.Object();
    SceneObject& window = AddBox(*_promoTile, "Promotions", {ItemPromoView::kSize, {0, 4}});
    SceneObject& cards = AddBox(window, "Cards", {ItemPromoView::kSize, {}, anchor::Top});
    cards.SetPivot(anchor::Top);
    cards.Add<VerticalLayout>();
    _gamePromoParentView = cards.Add<GamePromoParentView>();
    ScrollRectSnapCs = ::ScrollRectSnapCs::AddTo(*_promoTile, window, cards);
}

void LobbyView::BuildTopBar() {
    _topBar = AddBox(*_sides, "TopBar");
    SceneObject& bar = *_topBar;
    _itemUnlockProgressBlock = ItemUnlockProgressBlock::AddTo(bar, Box::Band(ItemUnlockProgressBlock::kHeight, 0));
    _playerPanelView = PlayerPanelView::AddTo(bar, {{438, 104}, {289, kTopLine}, anchor::TopLeft});
    widgetBtn = _playerPanelView->WidgetButton;
    subscriptionStatusHolder = AddBox(bar, "SubscriptionStatus", {{272, 64}, {}, anchor::TopLeft});
    SubscriptionStatus::AddTo(*subscriptionStatusHolder);

    StockButton& ticket = AddButton(bar, ButtonKind::Night, "", {{96, 96}, {-524, kTopLine}, anchor::TopRight});
    ticket.Object().SetName("Ticket");
    ticket.SetIcon("ticket", {88, 88});
    ticketBtn = ticket;
    BuildGemCounter(bar);
    mainMenuBtn = AddSymbolButton(bar, ButtonKind::Night, "gear", {{104, 104}, {-80, kTopLine}, anchor::TopRight});
}

void LobbyView::BuildGemCounter(SceneObject& bar) {
    SceneObject& counter = AddNightPanel(bar, {{288, 88}, {-292, kTopLine}, anchor::TopRight}).Object();
    counter.SetName("Gems");
    AddPicture(counter, "gem", {{88, 88}, {22, 0}, anchor::Left});
    Label& gems = AddText(counter, "", type::Number().Colored(color::OnNight), {{130, 60}, {-5, 2}});
    const auto show = [&gems](const Notification&) {
        const std::string balance = std::to_string(PlayFabManager::CoinBalance());
        SetTextOnOneLine(gems, balance, balance.size() > 4 ? 40 : 50);
    };
    NotificationManager::AddObserver(PlayFabManager::CurrencyUpdatedNotification, &gems, show);
    show({});
    Image& plus = AddPicture(counter, "button_gold", {{64, 64}, {-44, 0}, anchor::Right});
    plus.pictureScale = 0.5f;
    AddPicture(plus.Object(), "plus", {{54, 54}, {0, 3}}, color::OnGold);
    coinBtn = MakeTappable(counter);
}

void LobbyView::BuildButtons() {
    const MedallionButton challenges =
        AddMedallionButton(AddMedallionPlace(*_sides, "Challenges", anchor::BottomLeft, 0), "challenge", "CHALLENGES");
    challengesBtn = challenges.button;
    AddChallengesBadge(challenges.medallion);
    _freeStoreButton =
        AddMedallionButton(AddMedallionPlace(*_sides, "FreeStore", anchor::BottomLeft, 1), "gift_closed", "FREE STORE")
            .button;
    DoubleExpTimer::AddTo(_freeStoreButton->Object(), {{204, 50}, {7, -8}, anchor::Top});
    leaderBoardPopperObject = AddMedallionPlace(*_sides, "LeaderBoardPopper", anchor::BottomRight, 1);
    seasonsButtonHolder = AddMedallionPlace(*_sides, "Seasons", anchor::BottomRight, 0);

    StockButton& back =
        AddButton(*parentForLobby, ButtonKind::Paper, "BACK", {{404, kButton}, {0, 101}, anchor::Bottom});
    back.SetSymbol("arrow_back");
    back.Object().SetActive(false);
    backToGameModsBtn = back;

    backPlayBtn = AddBox(*parentForLobby, "PlayPanel", {{}, {0, kPlayPanelOut}, anchor::Bottom});
    playBtn =
        AddButton(*backPlayBtn, ButtonKind::Go, "PLAY", {{640, kMainButton}, {0, 112 - kPlayPanelIn}}).Sparkling();
}

void LobbyView::OnCreated() {
    canvas->camera = Camera::Main();
    Object().SetName("LobbyView");
    _freeStoreButton->Object().SetActive(FreeStoreManager::FreeStoreEnabled());
    FtueAnalytics::Send_lobby_opened();
    Arrange();
}

void LobbyView::OnLateFrame() {
    if (_sides->Size().x != _arrangedFor) Arrange();
    const SceneObject& row = *scrollRect->Content();
    scrollRect->horizontal = row.Size().x * row.LocalScale().x > Object().Size().x;
    if (!scrollRect->horizontal) scrollRect->Content()->SetAnchoredPosition({});
}

void LobbyView::Arrange() {
    _arrangedFor = _sides->Size().x;
    const bool narrow = _arrangedFor < kNarrow;

    SceneObject& strip = *_itemUnlockProgressBlock->mainRectTransform;
    strip.SetSizeDelta({narrow ? -56.0f : -1128.0f, ItemUnlockProgressBlock::kHeight});
    strip.SetAnchoredPosition(narrow ? Vec2(0, -232) : Vec2(-32, kTopLine));
    subscriptionStatusHolder->SetAnchoredPosition(narrow ? Vec2(700, kTopLine) : Vec2(372, -182));

    gameAndPromoBlock->SetAnchoredPosition({0, narrow ? -572.0f : -524.0f});
    scrollRect->Content()->SetScale(narrow ? 0.9f : 1);
    difficultyStatusBlock->SetAnchoredPosition({0, narrow ? -584.0f : -524.0f});
    difficultyStatusBlock->SetSizeDelta({narrow ? Object().Size().x / 9 : 0, kRowHeight});
    difficultyStatusBlock->SetScale(narrow ? 0.9f : 1);
    playBtn->Object().SetSize(Horizontal, narrow ? 536 : 640);
}

void LobbyView::Enter() { StartRoutine(EnterRoutine()); }

Routine LobbyView::EnterRoutine() {
    while (*SplashLoadScreen::inst && !(*SplashLoadScreen::inst)->canStartGame) co_await NextFrame{};
    SoundManager::PlaySound("LobbyOpen");
    PopUpCards();
    _topBar->SetAnchoredPosition({0, 60});
    Tween::MoveY(_topBar, 0, 0.4f).With(Ease::OutBack).InRealTime();
}

void LobbyView::PopUpCards() const {
    float delay = 0;
    for (SceneObject* card : _gameModeParentView->Object().ChildSpan())
        PopUp(*card, std::exchange(delay, delay + 0.06f));
    PopUp(*_promoTile, delay);
}

void LobbyView::ShowGameModes() {
    ShowPlayBtn(true);
    ShowButtonsOfGameModes(true);
    PopUpCards();
}

void LobbyView::ShowDifficulties() {
    ShowBackGameModsBtn(true);
    ShowButtonsOfGameModes(false);
}

void LobbyView::ShowButtonsOfGameModes(bool shown) {
    SoundManager::PlaySound("LobbySwipe");
    gameAndPromoBlock->SetActive(shown);
    difficultyStatusBlock->SetActive(!shown);
    mainMenuBtn->Object().SetActive(shown);
    challengesBtn->Object().SetActive(shown);
    _freeStoreButton->Object().SetActive(shown && FreeStoreManager::FreeStoreEnabled());
    seasonsButtonHolder->SetActive(shown);
    SetActiveLeaderBoardPopper(shown);
}

void LobbyView::SetBackgroundSprite(Sprite sprite) const {
    if (sprite) _backgoundImage->sprite = std::move(sprite);
}

void LobbyView::SetActiveLeaderBoardPopper(bool active) const {
    if (leaderBoardPopperObject->ChildCount() > 0) leaderBoardPopperObject->Child(0).SetActive(active);
}

void LobbyView::ShowPlayBtn(bool hideBackButton) {
    SlidePlayPanel(kPlayPanelIn);
    if (hideBackButton) backToGameModsBtn->Object().SetActive(false);
}

void LobbyView::ShowBackGameModsBtn(bool showBackButton) {
    SlidePlayPanel(kPlayPanelOut);
    if (showBackButton) backToGameModsBtn->Object().SetActive(true);
}

void LobbyView::SlidePlayPanel(float y) {
    backPlayBtn->GetOrAdd<CanvasGroup>().takesTouches = y == kPlayPanelIn;
    tMove.Kill();
    tMove = Tween::Move(backPlayBtn, {0, y}, 0.5f);
}
