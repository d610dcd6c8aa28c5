#pragma once

#include "ui/house/pieces.h"

class PlayerProfileAvatarPanel;
namespace engine {
class Animator;
class PooledList;
}  // namespace engine
namespace Tournament {
struct TournamentParticipantData;
}

// A prize in a row.
class UIRewardItem : public Component {
public:
    // Shows itself unless the amount is empty or "0".
    bool CheckForEnabled(std::string_view amount);

protected:
    void AddAmount(float width);

    Ref<Label> rewardAmpuntText;
};

class UILeaderboardCoinReward : public UIRewardItem {
public:
    static UILeaderboardCoinReward& AddTo(SceneObject& place);
    void SetCoinRewardData(std::string_view amount, int rank);

private:
    void SetCoinImage(int rank);

    Ref<Image> rewardIcon, top3RankCoinObject;
};

class UILeaderboardItemCrownReward : public UIRewardItem {
public:
    static UILeaderboardItemCrownReward& AddTo(SceneObject& place);
    void SetCrownRewrdData(std::string_view amount);
};

// The crown that a row's participant holds.
class UICrownPanel : public Component {
public:
    void Build();
    virtual void SetPlayerCrownTypeData();
    virtual void SetCrownTypeDataByPoints(int crownPoints);

protected:
    void SetPlayerCrownImage();

    Ref<Image> crownTypeImage;
    int crownIndex = -1;
};

// The player's, on which a crown lands when the track has reached it.
class UICrownPlayerPanel : public UICrownPanel {
public:
    static constexpr const char* ADD_CROWN_ANIMATION_TRIG = "addCrown-trig";

    void Build();
    void OnActivated() override;
    void OnDeactivated() override;

private:
    void UpdatePlayerCrownIco(int level);
    void SetAnimationCrownIco();

    Ref<Image> crownTypeAnimation;
    Ref<Animator> animatorAddCrown;
};

// A row of the leaderboard. Ranks and indices count from 0.
class UILeaderboardItem : public Component {
public:
    // The upper 8 are air, for ears and crowns to stand in.
    static constexpr Vec2 kSize{1200, 100};
    // The middles of the columns, from the left.
    static constexpr float kNameLeft = 226, kCrownX = 530, kLeagueX = 654, kScoreX = 820, kPrizesX = 1056;

    virtual int GetIndex() const { return boardItemIndex; }
    virtual void SetBoardData(const Tournament::TournamentParticipantData& participant, int index);
    SceneObject& ItemRect() const { return Object(); }

protected:
    // Returns what lies on the paper.
    SceneObject& BuildRow(bool own);

    Ref<Label> userNameTextLabel;

private:
    static constexpr const char* rankId = "tournamentRank_";

    void SetTopRankingIcon(int rank);
    void SetLeagueIcon(int league);

    Ref<Label> userNamePositionLabel, _badgeNumber, pegsCount;
    Ref<Image> leagueIcon, topRankingIcon;
    Ref<SceneObject> placeObject;
    Ref<PlayerProfileAvatarPanel> playerProfileAvatar;
    Ref<UILeaderboardCoinReward> uILeaderboardCoinReward;
    int boardItemIndex = 0;
};

class UICrownLeaderboardItem : public UILeaderboardItem {
public:
    static void Build(SceneObject& root);
    void SetBoardData(const Tournament::TournamentParticipantData& participant, int index) override;

private:
    Ref<UICrownPanel> uiCrownPanel;
    Ref<UILeaderboardItemCrownReward> uiLeaderboardItemCrownReward;
};

// The player's row, which lies over the list: on its own entry while that is in sight, else at the nearer edge.
class UILeaderboardPlayerItem : public UILeaderboardItem {
public:
    void OnCreated() override { CheckForBoundsOffsetPositon(); }
    void OnActivated() override;
    void OnDeactivated() override;

protected:
    Ref<PooledList> _list;
    // How far its middle may go beyond the window's edges.
    float borderOffsetTop = -kSize.y / 2, borderOffsetBottom = -kSize.y / 2;

private:
    void CheckForBoundsOffsetPositon();
    void SetCell(Ref<SceneObject> row);
    void OnMoveUpdate();

    Ref<UILeaderboardItem> playerCell;
};

class UICrownPlayerLeaderboardItem : public UILeaderboardPlayerItem {
public:
    // Beside the list, and inactive.
    static UICrownPlayerLeaderboardItem& AddOver(PooledList& list);

    void OnCreated() override;
    void SetBoardData(const Tournament::TournamentParticipantData& participant, int index) override;

private:
    void UpdateRevampedPlayerName();

    Ref<UICrownPlayerPanel> uICrownPlayerPanel;
    Ref<UILeaderboardItemCrownReward> uiLeaderboardItemCrownReward;
};
