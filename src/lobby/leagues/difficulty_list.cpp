#include "lobby/leagues/difficulty_list.h"

#include "analytics/ftue_analytics.h"
#include "engine/system/preferences.h"
#include "engine/system/unicode.h"
#include "engine/ui/layout.h"
#include "foundation/core/constants.h"
#include "foundation/core/notification_manager.h"
#include "game/model/game_data.h"
#include "lobby/leagues/difficulty_purchase_confirmation_dialog.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/user_info.h"
#include "lobby/lobby_pieces.h"
#include "lobby/lobby_presenter.h"
#include "tutorial/tutorial_manager.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"
#include "ui/widgets/android_back_button.h"

using namespace house;

namespace {

using State = ItemDifficultyStatusState;

constexpr Vec2 kTile{360, 560};
constexpr float kTileGap = 40, kSideMargin = 96;
constexpr Color openColor = Color::Hex(0x90E0B0), currentColor = Color::Hex(0xFF8C86);

constexpr Box At(Vec2 size, float down) { return {size, {0, -down}, anchor::Top}; }

}  // namespace

ItemDifficultyStatusView& ItemDifficultyStatusView::AddTo(SceneObject& parent) {
    SceneObject& object = AddBox(parent, "League", {kTile});
    auto& tile = object.Add<ItemDifficultyStatusView>();
    Surface& paper = AddPaperPanel(object, Box::Fill());
    paper.shadow = Surface::kHighShadow;
    paper.takesTouches = true;
    SceneObject& face = paper.Object();
    tile.btnBig = MakeTappable(face);
    tile.upBack = AddPicture(face, "league_window", At({324, 340}, 192), currentColor);
    // Wider than the tile, the band would show beside the fade.
    SceneObject& cut = AddBox(face, "Cut").Add<Mask>().Object();
    tile.downBack = AddPicture(cut, "league_band", At({376, 104}, 372), currentColor);
    tile.imgFade = AddPicture(face, "panel_paper", Box::Fill(), Color::Hex(0x0A2C66).WithAlpha(0.76f)).Object();

    tile.vfxView = AddBox(face, "Highlight", At({}, 176));
    tile.vfxStar1 = AddPicture(*tile.vfxView, "rays", {{320, 320}}).Object();
    tile.vfxStar2 = AddPicture(*tile.vfxView, "rays", {{280, 280}}).Object();
    tile._emblem = LeagueEmblem::AddTo(face, At({236, 236}, 176));
    tile.textName = AddText(face, "", LeagueNameStyle(46), At({312, 60}, 362));

    tile.textCountWin = AddText(face, "", type::Title(38), At({300, 44}, 452));
    tile.textCountLoss = AddText(face, "", type::Title(38).Colored(color::OnPaperSoft), At({300, 44}, 498));
    tile.textBonusExp = AddPlaque(face, "", At({232, 60}, 2));
    tile.imgBackBonusExp = tile.textBonusExp->Object().Parent();

    tile.imgLock = AddPicture(face, "padlock", At({72, 86}, 462)).Object();
    tile.textMedalLockCount = AddPlaque(face, "", {{184, 60}, {16, -2}, anchor::Top});
    tile.textMedalLockCount->Object().SetOffsets({40, 6}, {-16, -2});
    tile.imgMedalLock = tile.textMedalLockCount->Object().Parent();
    AddPicture(*tile.imgMedalLock, "medal", {{76, 92}, {4, -4}, anchor::Left});
    StockButton& buy = AddButton(object, ButtonKind::Gold, "", At({280, kTileButton}, 568));
    buy.SetIcon("gem");
    buy.onClick.Add(&tile, &ItemDifficultyStatusView::PurchaseDifficulty);
    tile.btnBuy = buy;
    tile.textCountBuy = buy.Caption();
    return tile;
}

void ItemDifficultyStatusView::Setup(int winCount, int lossCount, const League& league, const League* nextLeague,
                                     int openMedal, State newState) {
    _league = league;
    if (nextLeague) _nextLeague = *nextLeague;
    _openMedal = openMedal;
    gmCurrencyCost = Constants::MedalCoast;
    Object().SetName(league.id);
    _emblem.Show(league);
    textName->SetText(Unicode::ToUpper(league.Name()));
    textCountWin->SetText(Format("WIN: {0}", winCount));
    textCountLoss->SetText(Format("LOSS: {0}", lossCount));
    UpdateData(newState);
    league.actionCurrencyCost.Add(this, &ItemDifficultyStatusView::UpdateCurrencyCost);
}

void ItemDifficultyStatusView::UpdateData(State newState) {
    SetItemDifficultyStatusState(newState);
    UpdateExpBoostPanel();
    textMedalLockCount->SetText(Format("{0}/{1}", _openMedal, _league.medals()));
    UpdateCurrencyCost(gmCurrencyCost);
    if (newState == State::next)
        LeagueManager::AskCurrencyCost(_league, Bind(this, &ItemDifficultyStatusView::UpdateCurrencyCost));
}

void ItemDifficultyStatusView::SetItemDifficultyStatusState(State newState) {
    if (std::exchange(currentState, newState) == newState) return;
    const bool open = newState == State::completed || newState == State::current;
    btnBig->SetEnabled(open);
    for (SceneObject* part : {&textCountWin->Object(), &textCountLoss->Object()}) part->SetActive(open);
    for (const Ref<SceneObject>& part : {imgFade, imgLock}) part->SetActive(!open);
    for (SceneObject* part : {imgMedalLock.Get(), &btnBuy->Object()}) part->SetActive(newState == State::next);
    UpdateColor(newState == State::completed ? openColor : currentColor);
    UpdateOnOpen();
}

void ItemDifficultyStatusView::UpdateExpBoostPanel() {
    imgBackBonusExp->SetActive(btnBig->Enabled() && _league.expBoost != 0);
    textBonusExp->SetText(Format("+ {0}% XP", _league.expBoost));
}

void ItemDifficultyStatusView::UpdateColor(Color clr) {
    tColor1.Kill();
    tColor2.Kill();
    tColor1 = Tween::Tint(upBack, clr, 0.5f);
    tColor2 = Tween::Tint(downBack, clr, 0.5f);
}

void ItemDifficultyStatusView::UpdateCurrencyCost(int currencyCost) {
    gmCurrencyCost = currencyCost;
    const std::int64_t costBuy = std::int64_t{currencyCost} * std::max(0, _league.medals() - _openMedal);
    textCountBuy->SetText(std::to_string(costBuy));
}

void ItemDifficultyStatusView::UpdateView(const LeagueProgressNotification& lpn) {
    if (lpn.medalsRemaining > 0) {
        _openMedal = lpn.medalCount;
        return UpdateData(State::next);
    }
    UpdateData(State::current);
    PopUp(Object());
    if (nextItemDifficultyStatusView) nextItemDifficultyStatusView->UpdateData(State::next);
}

void ItemDifficultyStatusView::UpdateOnOpen() { currentState == State::current ? ShowVfxOnThisDiff() : SetActiveVFX(); }

void ItemDifficultyStatusView::ShowVfxOnThisDiff() {
    const std::string key = "DiffVFXShow_" + EnumName(_league.type);
    if (!Preferences::HasKey(key) && itemDifficultyStatusBlock->Object().ActiveSelf()) Preferences::SetInt(key, 1);
    SetActiveVFX();
}

void ItemDifficultyStatusView::SetActiveVFX() { vfxView->SetActive(false); }

void ItemDifficultyStatusView::OnFrame() {
    if (currentDiffVfxState != DiffVfxState::show) return;
    vfxStar1->SetAngle(vfxStar1->Angle() - 15 * Clock::DeltaTime());
    vfxStar2->SetAngle(vfxStar2->Angle() - 25 * Clock::DeltaTime());
}

void ItemDifficultyStatusView::PurchaseDifficulty() {
    const League& league = LeagueManager::LeagueOrCurrent(_league.id);  // with today's price
    DifficultyPurchaseConfirmationDialog::Show(league, _nextLeague ? &*_nextLeague : nullptr, _openMedal, {});
}

ItemDifficultyStatusBlock& ItemDifficultyStatusBlock::AddTo(SceneObject& parent) {
    ScrollView& view = AddScrollList(parent, Box::Fill(), Horizontal, kTileGap);
    view.wheelStep = (kTile.x + kTileGap) / 2;
    view.Content()->Get<HorizontalLayout>()->padding = {kSideMargin, kSideMargin};
    auto& list = view.Object().Add<ItemDifficultyStatusBlock>();
    list.scrollRect = view;
    list.parent = view.Content();
    return list;
}

void ItemDifficultyStatusBlock::Setup(Ref<IUserInfo> userInfo, Ref<LobbyPresenter> lobbyPresenter) {
    _userInfo = std::move(userInfo);
    _lobbyPresenter = std::move(lobbyPresenter);
    NotificationManager::AddObserver(LeagueManager::LeagueProgressUpdated, this,
                                     &ItemDifficultyStatusBlock::LeagueProgressUpdated);
    NotificationManager::AddObserver(LeagueManager::LeagueFullUpdated, this,
                                     [this](const Notification&) { InstItemDifficultyStatusView(); });
    InstItemDifficultyStatusView();
}

void ItemDifficultyStatusBlock::DestroyOld() {
    for (const Ref<ItemDifficultyStatusView>& tile : std::exchange(listItemDifficultyStatusView, {}))
        if (tile) tile->Object().Destroy();
}

void ItemDifficultyStatusBlock::InstItemDifficultyStatusView() {
    DestroyOld();
    const LeagueInfo info = LeagueManager::Info();
    const std::vector<League>& leagues = LeagueManager::LeagueDefinitions().Leagues();
    const int own = info.current() ? info.current() - leagues.data() : -1;
    for (int i = 0; i < std::ssize(leagues); ++i) {
        const State state = i < own        ? State::completed
                            : i == own     ? State::current
                            : i == own + 1 ? State::next
                                           : State::upcoming;
        const League& league = leagues[i];
        ItemDifficultyStatusView& tile = ItemDifficultyStatusView::AddTo(*parent);
        tile.itemDifficultyStatusBlock = this;
        tile.Setup(_userInfo->GetWinCountInLeague(league.id), _userInfo->GetLossCountInLeague(league.id), league,
                   i + 1 < std::ssize(leagues) ? &leagues[i + 1] : nullptr, state == State::next ? info.medalCount : 0,
                   state);
        tile.btnBig->onClick.Add(this, [this, &tile] { ActionClickDiffMode(tile); });
        if (i > 0) listItemDifficultyStatusView.back()->nextItemDifficultyStatusView = tile;
        listItemDifficultyStatusView.emplace_back(tile);
    }
}

Ref<ItemDifficultyStatusView> ItemDifficultyStatusBlock::TileIn(State state) const {
    for (const Ref<ItemDifficultyStatusView>& tile : listItemDifficultyStatusView)
        if (tile->currentState == state) return tile;
    return nullptr;
}

void ItemDifficultyStatusBlock::LeagueProgressUpdated(const Notification& n) {
    const auto* lpn = std::any_cast<LeagueProgressNotification>(&n.data);
    if (!lpn || lpn->medalsRemaining < 0) return;
    const Ref<ItemDifficultyStatusView> current = TileIn(State::current), next = TileIn(State::next);
    if (!current || current->_league.type != lpn->leagueType) {
        // Hearing twice of a completed league must not open another.
        if (!LeagueManager::ReadyToLevelUp()) InstItemDifficultyStatusView();
        return;
    }
    if (!next || next->_openMedal == lpn->medalCount) return;
    if (lpn->medalsRemaining == 0) current->UpdateData(State::completed);
    next->UpdateView(*lpn);
    MoveContentToThisItem(*next);
}

void ItemDifficultyStatusBlock::MoveContentToThisItem(const ItemDifficultyStatusView& item) {
    Layout::RebuildNow(Object());
    tMove.Kill();
    tMove = GlideToCentre(*scrollRect, item.Object().LocalPosition().x);
}

void ItemDifficultyStatusBlock::OnLateFrame() {
    const float width = Object().Size().x;
    if (std::exchange(_arrangedFor, width) == width) return;
    if (const auto current = TileIn(State::current)) MoveContentToThisItem(*current);
}

void ItemDifficultyStatusBlock::MoveToCurrentStatus() {
    Timers::After(this, 0.3f, [this] {
        if (const auto current = TileIn(State::current)) MoveContentToThisItem(*current);
    });
}

void ItemDifficultyStatusBlock::UpdateOnOpen() {
    Layout::RebuildNow(Object());
    _arrangedFor = Object().Size().x;
    for (const Ref<ItemDifficultyStatusView>& tile : listItemDifficultyStatusView) {
        tile->UpdateOnOpen();
        const float fromLeft = parent->AnchoredPosition().x + tile->Object().LocalPosition().x;
        PopUp(tile->Object(), 0.16f * Clamp01(fromLeft / Object().Size().x));
    }
}

void ItemDifficultyStatusBlock::SetInteractableView(bool var) const { _lobbyPresenter->SetInteractableView(var); }

void ItemDifficultyStatusBlock::ActionClickDiffMode(const ItemDifficultyStatusView& itemDifficultyStatusView) {
    if (!_lobbyPresenter) return;
    const League& league = itemDifficultyStatusView._league;
    AndroidBackButton::Instance().SetActionClickBack({}, false);
    GameData::currentGameInfoForPlay->leagueId = league.id;
    const TutorialManager& tutorial = _lobbyPresenter->GetTutorialManager();
    if (!tutorial.IsTutorialGame() && tutorial.IsSkillCheckRound())
        FtueAnalytics::Send_lobby_difficulty_selected(EnumName(league.type));
    clickToLobbyPresenter.Invoke();
}
