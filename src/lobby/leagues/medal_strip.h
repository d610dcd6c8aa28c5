#pragma once

#include "engine/motion/tween.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_emblem.h"

class IUserInfo;
class ItemUnlockProgressBlock;
struct LeagueProgressNotification;
struct Notification;
namespace engine {
class CanvasGroup;
class ScrollView;
}  // namespace engine

// The place of one medal.
class OneMedalInProgress : public Component {
public:
    static OneMedalInProgress& AddTo(SceneObject& row);

    void ShowPoint();
    void ShowMedal();
    void OpenMedal();  // with a flourish, unless the medal is there already

    int index = 0;
    bool iOpen = false;
    Ref<SceneObject> point, medal;  // the empty slot, and what fills it

private:
    Ref<SceneObject> back1;
};

// One league in the strip. The player's own is followed by a slot for each medal that opens the next.
class ItemUnlockProgress : public Component {
public:
    static ItemUnlockProgress& AddTo(SceneObject& parent);

    void Setup(const League& league, const League* nextLeague, bool isCurrentDif, int newOpenMedal);
    void CreateMedal(int medals);
    void UpdateView(const LeagueProgressNotification& lpn, ItemUnlockProgressBlock& itemUnlockProgressBlock);
    void UpdateMedal();

    int openMedal() const { return _openMedal; }
    Ref<OneMedalInProgress> GetNextOpenMedal() const;

private:
    friend class ItemUnlockProgressBlock;
    int MedalsToNext() const { return _nextLeague ? _nextLeague->medals() : 0; }
    void HandOver();
    void Arrange(float headWidth, float slotPitch);

    Ref<ItemUnlockProgress> nextItemUnlockProgress;
    League _league;
    std::optional<League> _nextLeague;
    bool _isCurrentDif = false;
    int _openMedal = 0;

    Ref<CanvasGroup> _head;
    LeagueEmblem _emblem;
    Ref<Label> textNameLeague;
    Ref<SceneObject> parentForMedals;
    std::vector<Ref<OneMedalInProgress>> listOneMedalInProgress;
};

// The ladder of leagues in one scrolling bar. Once set up, it follows the medals by itself.
class ItemUnlockProgressBlock : public Component {
public:
    static constexpr float kHeight = 104;
    static ItemUnlockProgressBlock& AddTo(SceneObject& parent, const house::Box& box);

    void OnLateFrame() override;
    void Setup(const IUserInfo* userInfo = nullptr);
    void MoveToCurrentStatus();
    void UpdateHorizontalLayoutGroup();
    // The first empty slot. None at the top, and for two seconds after a league has been completed.
    Ref<OneMedalInProgress> NextMedalPoint() const;

    Ref<SceneObject> mainRectTransform;

private:
    void InstItemUnlockProgress();
    void DestroyOld();
    void LeagueProgressUpdated(const Notification& n);
    Ref<ItemUnlockProgress> Current() const;
    void Arrange();
    float RestingCentre() const;
    void FadeAtEdges() const;

    Ref<ScrollView> scrollRect;
    Ref<SceneObject> parent;
    std::vector<Ref<ItemUnlockProgress>> listItemUnlockProgress;
    Tween tMove;
    float _arrangedFor = 0;  // the width
    int _leaguesInView = 1;
};
