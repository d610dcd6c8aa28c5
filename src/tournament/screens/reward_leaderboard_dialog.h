#pragma once

#include "tournament/screens/tournament_dialog.h"

enum class TournamentRewardType { Crown, Coin };

// One prize: a picture and an amount.
class UIRewardDataItem : public Component {
public:
    static UIRewardDataItem& AddTo(SceneObject& parent, TournamentRewardType type);

    TournamentRewardType RewardType() const { return rewardType; }
    void SetupRewardItem(std::string_view amount);

private:
    Ref<Label> textAmount;
    TournamentRewardType rewardType{};
};

// Shows the prizes that have been given an amount.
class UIRewardDataPanel : public Component {
public:
    void SetRewardData(std::string_view amount, TournamentRewardType type);

    std::vector<Ref<UIRewardDataItem>> uIRewardDataItems;
};

// The welcome gift, or the prize of a finished tournament. Showing the prize takes the player out of the tournament.
class RewardLeaderboardDialog : public TournamentDialog {
public:
    enum class LeaderboardRewardType { Gift, Reward, None };
    // Posted as it closes, with its type.
    static constexpr const char* CloseRewardLeaderboardDialog = "CloseCloseRewardLeaderboardDialog";
    static inline Global<Ref<RewardLeaderboardDialog>> main;

    // The callback comes after gems have been celebrated, and the popper's hint that may follow has gone.
    static Ref<RewardLeaderboardDialog> Show(LeaderboardRewardType type, Callback callback = {});

    static void Build(SceneObject& root);
    void OnCreated() override;
    void CollectRewardPress();
    void CloseDialog() override;
    void Dismiss() override;
    void TestCreateparticle() { CreateParticle(); }

private:
    void SetDialogData();
    void SetWelcomeGiftData();
    void SetTournamentRewardData();
    void CreateParticle();

    Ref<Label> topTitleText, descriptionText, userPlaceText;
    Ref<SceneObject> coinContentRect, userPlacePanel, _gift;
    Ref<UIRewardDataPanel> uIRewardDataPanel;
    LeaderboardRewardType activeType = LeaderboardRewardType::None;
    // What it shows; the player's entry is cleared by then.
    int _gems = 0, _crownPoints = 0;
    bool _collected = false;
};

// The place in a finished tournament that won nothing. Showing it takes the player out of the tournament.
class NoRewardLeaderboardDialog : public TournamentDialog {
public:
    static void Show(Callback callback);  // called as it begins to close

    static void Build(SceneObject& root);
    void CloseDialog() override;

private:
    void SetDialogData();

    Ref<Label> userPlaceText, descriptionText;
};
