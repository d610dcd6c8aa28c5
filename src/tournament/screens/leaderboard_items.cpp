#include "tournament/screens/leaderboard_items.h"

#include "engine/motion/animator.h"
#include "engine/ui/pooled_list.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/resources_helper.h"
#include "profile/player_profile_manager.h"
#include "profile/portrait_databases.h"
#include "profile/screens/avatar_panel.h"
#include "store/sale_assets.h"
#include "tournament/crowns/crown_scroll.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "ui/widgets/labels.h"

using namespace house;
using Tournament::TournamentParticipantData;

namespace {

constexpr int kBadges = 3;
constexpr float kPaperHeight = 92, kNameSize = 44, kScoreSize = 56;

Box At(float x, Vec2 size, float up = 0) { return {size, {x, up}, anchor::Left}; }

SceneObject& AddCrownPlace(SceneObject& row) { return AddBox(row, "Crown", At(UILeaderboardItem::kCrownX, {88, 72})); }

UILeaderboardItemCrownReward& AddCrownPrize(SceneObject& row) {
    return UILeaderboardItemCrownReward::AddTo(AddBox(row, "CrownPrize", At(1080, {})));
}

// Rows come into view faster than their pictures could be drawn.
void PrepareRowPictures() {
    constexpr float kPortraitArt = 94;
    for (const AvatarDefinition& avatar : PlayerProfileManager::AvatarDatabase().AllAvatars())
        Sprite(avatar.DefaultSprite).Prepare(kPortraitArt);
    for (const FrameDefinition& frame : PlayerProfileManager::FrameDatabase().AllFrames())
        Sprite(frame.Sprite).Prepare(kPortraitArt);
}

void SetCrownRewardText(UILeaderboardItemCrownReward& prize, int index) {
    const auto crowns = TournamentManager::Instance().CrownsData();
    prize.SetCrownRewrdData(ToText(crowns ? crowns->CrownPointsReward(index) : 0));
}

}  // namespace

// Prizes.

bool UIRewardItem::CheckForEnabled(std::string_view amount) {
    const bool shown = !amount.empty() && amount != "0";
    Object().SetActive(shown);
    return shown;
}

void UIRewardItem::AddAmount(float width) {
    rewardAmpuntText =
        AddText(Object(), "", type::Number(42).Aligned(anchor::Left), {{width, 52}, {31 + width / 2, 0}});
}

UILeaderboardCoinReward& UILeaderboardCoinReward::AddTo(SceneObject& place) {
    auto& prize = place.Add<UILeaderboardCoinReward>();
    prize.rewardIcon = AddPicture(place, "gem", {{54, 54}});
    prize.top3RankCoinObject = AddPicture(place, "gems_1", {{84, 73}});
    prize.AddAmount(68);
    return prize;
}

void UILeaderboardCoinReward::SetCoinRewardData(std::string_view amount, int rank) {
    if (!CheckForEnabled(amount)) return;
    rewardAmpuntText->SetPlainText(amount);
    SetCoinImage(rank);
}

void UILeaderboardCoinReward::SetCoinImage(int rank) {
    top3RankCoinObject->SetEnabled(rank < kBadges);
    rewardIcon->SetEnabled(rank >= kBadges);
}

UILeaderboardItemCrownReward& UILeaderboardItemCrownReward::AddTo(SceneObject& place) {
    auto& prize = place.Add<UILeaderboardItemCrownReward>();
    AddPicture(place, "crown_gold", {{52, 52}, {0, 2}});
    prize.AddAmount(82);
    return prize;
}

void UILeaderboardItemCrownReward::SetCrownRewrdData(std::string_view amount) {
    if (CheckForEnabled(amount)) rewardAmpuntText->SetText(amount);
}

// Crowns.

void UICrownPanel::Build() { crownTypeImage = AddPicture(Object(), {}, Box::Fill()); }

void UICrownPanel::SetCrownTypeDataByPoints(int crownPoints) {
    crownIndex = UITournamentManager::CrownLevel(crownPoints);
    SetPlayerCrownImage();
}

void UICrownPanel::SetPlayerCrownTypeData() { SetCrownTypeDataByPoints(TournamentManager::Instance().CrownPoints()); }

void UICrownPanel::SetPlayerCrownImage() {
    crownTypeImage->sprite = CrownScrollBuilder::GetCrownSpriteByIndex(crownIndex);
    crownTypeImage->SetEnabled(crownIndex >= 0);
}

void UICrownPlayerPanel::Build() {
    UICrownPanel::Build();
    crownTypeAnimation = AddPicture(Object(), {}, Box::Fill());
    SceneObject& landing = crownTypeAnimation->Object();
    animatorAddCrown = Object().Add<Animator>();
    animatorAddCrown->AddState("Idle", Clip().Active(landing, {{0, false}}));
    Clip land;
    land.Active(landing, {{0, true}})
        .Alpha(landing, {{0, 0}, {0.15f, 1}})
        .Scale(landing, {{0, 2.4f}, {0.45f, 1, Ease::OutBack}});
    animatorAddCrown->AddState("AddCrown", std::move(land)).Then("Idle").OnExit([this] { SetPlayerCrownImage(); });
    animatorAddCrown->Go("Idle", "AddCrown").On(ADD_CROWN_ANIMATION_TRIG);
}

void UICrownPlayerPanel::OnActivated() {
    CrownProgressBar::OnCrownTaked->Add(this, &UICrownPlayerPanel::UpdatePlayerCrownIco);
}

void UICrownPlayerPanel::OnDeactivated() { CrownProgressBar::OnCrownTaked->RemoveOwner(this); }

void UICrownPlayerPanel::UpdatePlayerCrownIco(int level) {
    crownIndex = level;
    if (level < 0) return SetPlayerCrownImage();
    SetAnimationCrownIco();
    animatorAddCrown->SetTrigger(ADD_CROWN_ANIMATION_TRIG);
}

void UICrownPlayerPanel::SetAnimationCrownIco() {
    crownTypeAnimation->sprite = CrownScrollBuilder::GetCrownSpriteByIndex(crownIndex);
}

// Rows.

SceneObject& UILeaderboardItem::BuildRow(bool own) {
    const Box box{{kSize.x, kPaperHeight}, {0, kPaperHeight / 2}, anchor::Bottom};
    if (own) {
        // Hides the hat of whoever lies under it.
        AddBox(Object(), "Air", {{kSize.x, 12}, {0, -6}, anchor::Top}).Add<Image>(nullptr, Color::Hex(0xFCEED4));
        AddBox(Object(), "Paper", {box.size + Vec2(24, 0), box.position, box.anchorPoint})
            .Add<Surface>("row_own", Surface::Shadow{18, 4, 0.3f});
    } else {
        AddRow(Object(), box);
    }
    SceneObject& row = AddBox(Object(), "Content", box);

    topRankingIcon = AddPicture(row, {}, At(58, {100, 100}, 2));
    _badgeNumber = AddText(topRankingIcon->Object(), "", type::Number(42).Colored(color::OnGold), {{44, 44}, {0, -3}});
    userNamePositionLabel =
        AddText(row, "", type::Number(56).Colored(own ? color::OnPaper : color::OnPaperSoft), At(58, {96, 64}));
    placeObject = userNamePositionLabel->Object();
    playerProfileAvatar = PlayerProfileAvatarPanel::AddTo(row, At(166, {80, 80}, -1));
    userNameTextLabel = AddText(row, "", type::Name(kNameSize).Aligned(anchor::Left), At(kNameLeft, {256, 60}));
    userNameTextLabel->Object().SetPivot(anchor::Left);
    leagueIcon = AddPicture(row, {}, At(kLeagueX, {76, 76}));
    AddPicture(row, "heart_gold", At(746, {58, 58}));
    pegsCount = AddText(row, "", type::Number(kScoreSize).Aligned(anchor::Left), At(853, {140, 64}));
    uILeaderboardCoinReward = UILeaderboardCoinReward::AddTo(AddBox(row, "GemPrize", At(956, {})));
    return row;
}

void UILeaderboardItem::SetBoardData(const TournamentParticipantData& participant, int index) {
    const auto& info = participant.info;
    boardItemIndex = index;
    SetTextOnOneLine(*userNameTextLabel, info.name, kNameSize);
    pegsCount->SetText(ToText(participant.score));
    playerProfileAvatar->SetAvatarData(info.GetPortrait(), info.avatar);
    SetTopRankingIcon(index);
    SetLeagueIcon(info.league);
    TournamentLog::Instance().AddLog(info.name + " Points " + ToText(info.crownPoints));
    uILeaderboardCoinReward->SetCoinRewardData(participant.canBeReward, index);
}

void UILeaderboardItem::SetTopRankingIcon(int rank) {
    const bool hasBadge = rank < kBadges;
    placeObject->SetActive(!hasBadge);
    topRankingIcon->Object().SetActive(hasBadge);
    (hasBadge ? _badgeNumber : userNamePositionLabel)->SetText(ToText(rank + 1));
    if (hasBadge) topRankingIcon->sprite = GameAssetConfig::Get().GetAssetSprite(rankId + ToText(rank));
}

void UILeaderboardItem::SetLeagueIcon(int league) {
    const League* known = LeagueManager::GetLeagueByType(static_cast<LeagueType>(league));
    leagueIcon->sprite = known ? ResourcesHelper::GetSpriteInfoByName(known->IconDif()) : Sprite();
    leagueIcon->SetEnabled(bool(leagueIcon->sprite));
}

void UICrownLeaderboardItem::Build(SceneObject& root) {
    auto& item = root.Add<UICrownLeaderboardItem>();
    SceneObject& row = item.BuildRow(false);
    item.uiCrownPanel = AddCrownPlace(row).Add<UICrownPanel>();
    item.uiCrownPanel->Build();
    item.uiLeaderboardItemCrownReward = AddCrownPrize(row);
}

void UICrownLeaderboardItem::SetBoardData(const TournamentParticipantData& participant, int index) {
    UILeaderboardItem::SetBoardData(participant, index);
    SetCrownRewardText(*uiLeaderboardItemCrownReward, index);
    uiCrownPanel->SetCrownTypeDataByPoints(participant.info.crownPoints);
}

// The pinned row.

void UILeaderboardPlayerItem::CheckForBoundsOffsetPositon() {
    if (Screen::Aspect() < 1.4f) borderOffsetBottom = FromCameraUnits(-9.85f);
    if (Screen::Aspect() > 1.8f) borderOffsetBottom = FromCameraUnits(-11);
}

void UILeaderboardPlayerItem::OnActivated() {
    _list->onFollowedRowChanged.Add(this, &UILeaderboardPlayerItem::SetCell);
    _list->onUpdated.Add(this, &UILeaderboardPlayerItem::OnMoveUpdate);
}

void UILeaderboardPlayerItem::OnDeactivated() {
    _list->onFollowedRowChanged.RemoveOwner(this);
    _list->onUpdated.RemoveOwner(this);
}

void UILeaderboardPlayerItem::SetCell(Ref<SceneObject> row) {
    playerCell = row ? row->Get<UILeaderboardItem>() : nullptr;
    if (!playerCell) Log::Info("Player out Range");
}

void UILeaderboardPlayerItem::OnMoveUpdate() {
    const SceneObject& vieportRect = _list->Object();
    const Rect window = vieportRect.LocalRect();
    // A fast list can pass the player's entry between two frames, so without a row its side is worked out.
    const bool isAbove = GetIndex() * _list->rowHeight < _list->Content()->AnchoredPosition().y;
    float y = isAbove ? window.max.y : window.min.y;
    if (playerCell) y = vieportRect.FromWorld(playerCell->ItemRect().WorldPosition()).y;
    y = std::max(std::min(y, window.max.y + borderOffsetTop), window.min.y - borderOffsetBottom);
    Object().SetLocalPosition(vieportRect.LocalPosition() + Vec3(0, y));
}

UICrownPlayerLeaderboardItem& UICrownPlayerLeaderboardItem::AddOver(PooledList& list) {
    PrepareRowPictures();
    SceneObject& root = AddBox(*list.Object().Parent(), "PlayerRow", {kSize});
    root.SetActive(false);
    auto& item = root.Add<UICrownPlayerLeaderboardItem>();
    item._list = list;
    SceneObject& row = item.BuildRow(true);
    item.uiLeaderboardItemCrownReward = AddCrownPrize(row);
    item.uICrownPlayerPanel = AddCrownPlace(row).Add<UICrownPlayerPanel>();
    item.uICrownPlayerPanel->Build();
    return item;
}

void UICrownPlayerLeaderboardItem::OnCreated() {
    PlayerProfileManager::ProfileUpdated->Add(this, &UICrownPlayerLeaderboardItem::UpdateRevampedPlayerName);
}

void UICrownPlayerLeaderboardItem::UpdateRevampedPlayerName() {
    SetTextOnOneLine(*userNameTextLabel, PlayerProfileManager::CurrentPlayerProfile().Name(), kNameSize);
}

void UICrownPlayerLeaderboardItem::SetBoardData(const TournamentParticipantData& participant, int index) {
    UILeaderboardItem::SetBoardData(participant, index);
    SetCrownRewardText(*uiLeaderboardItemCrownReward, index);
    uICrownPlayerPanel->SetPlayerCrownTypeData();
}
