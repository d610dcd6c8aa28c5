#pragma once

#include "engine/motion/tween.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_emblem.h"

class IUserInfo;
class ItemDifficultyStatusBlock;
class LobbyPresenter;
struct LeagueProgressNotification;
struct Notification;
namespace engine {
class Button;
class ScrollView;
}  // namespace engine

enum class ItemDifficultyStatusState { none, completed, current, next, upcoming };
enum class DiffVfxState { none, show, hide };

// The tile of one league. A completed or the current one starts a game; the next one can be bought.
class ItemDifficultyStatusView : public Component {
public:
    static ItemDifficultyStatusView& AddTo(SceneObject& parent);

    void Setup(int winCount, int lossCount, const League& league, const League* nextLeague, int openMedal,
               ItemDifficultyStatusState newState);
    void UpdateView(const LeagueProgressNotification& lpn);  // of the next league's tile
    void UpdateOnOpen();
    void OnFrame() override;

    ItemDifficultyStatusState currentState = ItemDifficultyStatusState::none;
    DiffVfxState currentDiffVfxState = DiffVfxState::none;

private:
    friend class ItemDifficultyStatusBlock;
    void UpdateData(ItemDifficultyStatusState newState);
    void SetItemDifficultyStatusState(ItemDifficultyStatusState newState);
    void UpdateExpBoostPanel();
    void UpdateColor(Color clr);
    void UpdateCurrencyCost(int currencyCost);
    void ShowVfxOnThisDiff();
    void SetActiveVFX();
    void PurchaseDifficulty();

    Ref<ItemDifficultyStatusBlock> itemDifficultyStatusBlock;
    Ref<ItemDifficultyStatusView> nextItemDifficultyStatusView;
    League _league;
    std::optional<League> _nextLeague;
    int _openMedal = 0;
    int gmCurrencyCost = 0;  // of one medal

    LeagueEmblem _emblem;
    Ref<Button> btnBig, btnBuy;
    Ref<Image> upBack, downBack;
    Ref<SceneObject> imgFade, imgLock, imgMedalLock, imgBackBonusExp, vfxView, vfxStar1, vfxStar2;
    Ref<Label> textName, textMedalLockCount, textBonusExp, textCountBuy, textCountWin, textCountLoss;
    Tween tColor1, tColor2;
};

// All leagues in a scrolling row. Once set up, it follows the medals by itself.
class ItemDifficultyStatusBlock : public Component {
public:
    static ItemDifficultyStatusBlock& AddTo(SceneObject& parent);  // which it fills

    void Setup(Ref<IUserInfo> userInfo, Ref<LobbyPresenter> lobbyPresenter);
    void OnLateFrame() override;
    void MoveToCurrentStatus();
    void UpdateOnOpen();
    void SetInteractableView(bool var) const;

    Event<> clickToLobbyPresenter;  // the chosen league is in GameData by then

private:
    void InstItemDifficultyStatusView();
    void DestroyOld();
    void LeagueProgressUpdated(const Notification& n);
    void MoveContentToThisItem(const ItemDifficultyStatusView& item);
    void ActionClickDiffMode(const ItemDifficultyStatusView& itemDifficultyStatusView);
    Ref<ItemDifficultyStatusView> TileIn(ItemDifficultyStatusState state) const;

    Ref<ScrollView> scrollRect;
    Ref<SceneObject> parent;
    std::vector<Ref<ItemDifficultyStatusView>> listItemDifficultyStatusView;
    Ref<LobbyPresenter> _lobbyPresenter;
    Ref<IUserInfo> _userInfo;
    float _arrangedFor = 0;  // the width
    Tween tMove;
};
