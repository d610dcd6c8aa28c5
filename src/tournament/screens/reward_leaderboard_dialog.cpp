#include "tournament/screens/reward_leaderboard_dialog.h"

#include "backend/play_fab_manager.h"
#include "engine/ui/layout.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/extensions.h"
#include "store/purchase_success_dialog.h"
#include "tournament/crowns/crown_scroll.h"
#include "tournament/screens/leaderboard_table_dialog.h"
#include "tournament/screens/leaderboard_text_handler.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "ui/widgets/activity_overlay.h"

using namespace house;
using Texts = LeaderboardTextHandler;

namespace {

constexpr const char *kRewardId = "idCrownRewardDialog", *kNoRewardId = "idCrownNoRewardDialog";

const Template templates[] = {
    {kRewardId, RewardLeaderboardDialog::Build},
    {kNoRewardId, NoRewardLeaderboardDialog::Build},
};

int Amount(std::string_view text) { return ParseInt(text).value_or(0); }

}  // namespace

UIRewardDataItem& UIRewardDataItem::AddTo(SceneObject& parent, TournamentRewardType type) {
    const bool gems = type == TournamentRewardType::Coin;
    SceneObject& row = AddRow(parent, {{340, 124}}).Object();
    row.SetName(gems ? "Gems" : "CrownPoints");
    AddPicture(row, gems ? "gems_2" : "crown_gold", {gems ? Vec2(164, 142) : Vec2(124, 104), {84, 4}, anchor::Left});
    auto& item = row.Add<UIRewardDataItem>();
    item.rewardType = type;
    item.textAmount = AddText(row, "", type::Number(), {{164, 90}, {72, 0}});
    row.SetActive(false);
    return item;
}

void UIRewardDataItem::SetupRewardItem(std::string_view amount) { textAmount->SetPlainText(amount); }

void UIRewardDataPanel::SetRewardData(std::string_view amount, TournamentRewardType type) {
    for (const auto& item : uIRewardDataItems) {
        if (item->RewardType() != type) continue;
        item->SetupRewardItem(amount);
        return item->Object().SetActive(true);
    }
}

void RewardLeaderboardDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<RewardLeaderboardDialog>();
    DialogPanel panel = BuildPanel(root, {1060, 720});
    dialog.topTitleText = panel.Ribbon("", 920);
    dialog.topTitleText->format.size = 68;
    SceneObject& window = AddTournamentWindow(panel.Object(), 736, 96);
    AddTurningRays(window);
    dialog._gift = AddPicture(window, "welcome_gift", {{320, 320}, {0, 10}}).Object();
    SceneObject& place = *(dialog.userPlacePanel = AddBox(window, "Place"));
    AddLaurels(place, 140);
    AddPicture(place, "praise_burst", {{250, 250}, {0, 4}});
    dialog.userPlaceText = AddText(place, "", type::Number(104).Colored(color::OnGold), {{170, 120}, {0, 6}});
    dialog.descriptionText = AddText(panel.Object(), "", type::Body(), Box::Band(92, 436, 60));

    SceneObject& prizes = *(dialog.coinContentRect = AddBox(panel.Object(), "Prizes", Box::Band(124, 554)));
    prizes.Add<HorizontalLayout>(36);
    dialog.uIRewardDataPanel = prizes.Add<UIRewardDataPanel>();
    for (const auto type : {TournamentRewardType::Coin, TournamentRewardType::Crown})
        dialog.uIRewardDataPanel->uIRewardDataItems.emplace_back(UIRewardDataItem::AddTo(prizes, type));

    panel.Buttons().Primary("COLLECT").Sparkling().onClick.Add(&dialog, &RewardLeaderboardDialog::CollectRewardPress);
    dialog.TakeBackKey([&dialog] { dialog.CollectRewardPress(); });
}

Ref<RewardLeaderboardDialog> RewardLeaderboardDialog::Show(LeaderboardRewardType type, Callback callback) {
    const auto dialog = LoadTemplate<RewardLeaderboardDialog>(kRewardId);
    dialog->activeType = type;
    dialog->completionHandler = std::move(callback);
    dialog->SetDialogData();
    dialog->CheckForNewUnlockState();
    return dialog;
}

void RewardLeaderboardDialog::OnCreated() {
    main = this;
    TournamentDialog::OnCreated();
}

void RewardLeaderboardDialog::SetDialogData() {
    const bool isGift = activeType == LeaderboardRewardType::Gift;
    _gift->SetActive(isGift);
    userPlacePanel->SetActive(!isGift);
    if (isGift) {
        SetWelcomeGiftData();
    } else {
        SetTournamentRewardData();
        TournamentManager::Instance().GetTournamentReward();
    }
    Layout::RebuildNow(*coinContentRect);
}

void RewardLeaderboardDialog::SetWelcomeGiftData() {
    topTitleText->SetText(Texts::GIFT_TITLE);
    descriptionText->SetText(Texts::GetWelcomeGiftDescription());
    const std::string gift = TournamentManager::Instance().EntryReward();
    uIRewardDataPanel->SetRewardData(gift, TournamentRewardType::Coin);
    _gems = Amount(gift);
}

void RewardLeaderboardDialog::SetTournamentRewardData() {
    userPlaceText->SetText(Texts::GetUserPlace());
    topTitleText->SetText(Texts::REWARD_TITLE);
    descriptionText->SetText(Texts::GetRewardDescription());
    _gems = Amount(TournamentManager::Instance().PlayerTournmanetReward());
    _crownPoints = UITournamentManager::CrownPointsOfFinalPlace();
    if (_gems != 0) uIRewardDataPanel->SetRewardData(ToText(_gems), TournamentRewardType::Coin);
    if (_crownPoints > 0) uIRewardDataPanel->SetRewardData(ToText(_crownPoints), TournamentRewardType::Crown);
}

void RewardLeaderboardDialog::CollectRewardPress() {
    if (std::exchange(_collected, true)) return;
    const bool isPrize = activeType == LeaderboardRewardType::Reward;
    if (isPrize) UITournamentManager::PlayerRecieveReward();
    if (isPrize && TournamentManager::Instance().CrownsData()) {
        Timers::After(this, 0.25f, [this] { CloseDialog(); });
        CreateParticle();
        return PlayFabManager::ReloadInventory();
    }

    const Ref<ActivityOverlay> overlay = ActivityOverlay::Show();
    const auto showHint = [handler = std::exchange(completionHandler, {})](bool) {
        UITournamentManager::ShowHint(handler);
    };
    PlayFabManager::ReloadInventory([dialog = Ref(this), overlay, gems = _gems, showHint](const auto&...) {
        if (!overlay) return;  // gone with its scene
        if (dialog) dialog->CloseDialog();
        overlay->Dismiss();
        PurchaseSuccessDialog::Show({}, QuickStoreType::Gems, gems, showHint);
    });
}

void RewardLeaderboardDialog::CreateParticle() {
    Templates::Instantiate<CrownRewardParticle>(CrownRewardParticle::Path)
        ->EmitCrown(coinContentRect->WorldPosition(), _crownPoints);
}

void RewardLeaderboardDialog::CloseDialog() {
    if (IsClosing()) return;
    TournamentDialog::CloseDialog();
    LeaderboardTableDialog::SetDismissActive();
    NotificationManager::PostNotification(this, CloseRewardLeaderboardDialog, activeType);
}

void RewardLeaderboardDialog::Dismiss() {
    completionHandler = {};
    TournamentDialog::Dismiss();
}

void NoRewardLeaderboardDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<NoRewardLeaderboardDialog>();
    DialogPanel panel = BuildPanel(root, {920, 440}, 0.4f);
    panel.Emblem("leaderboard_emblem");
    dialog.userPlaceText = panel.Title();
    dialog.descriptionText = panel.Text();
    panel.Buttons().Secondary("CLOSE").Silent().onClick.Add(&dialog, &NoRewardLeaderboardDialog::CloseDialog);
    dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });
}

void NoRewardLeaderboardDialog::Show(Callback callback) {
    const auto dialog = LoadTemplate<NoRewardLeaderboardDialog>(kNoRewardId);
    dialog->completionHandler = std::move(callback);
    dialog->Open();
    dialog->SetDialogData();
    TournamentManager::Instance().GetTournamentReward();
}

void NoRewardLeaderboardDialog::SetDialogData() {
    userPlaceText->SetText(Texts::GetUserPlace());
    descriptionText->SetText(Texts::GetNoRewardDescription());
}

void NoRewardLeaderboardDialog::CloseDialog() {
    if (IsClosing()) return;
    CloseAtOnce();
    UITournamentManager::PlayerRecieveReward();
    LeaderboardTableDialog::SetDismissActive();
}
