#include "tournament/screens/leaderboard_info_dialog.h"

#include "foundation/core/notification_manager.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "tournament/screens/leader_board_popper.h"
#include "tournament/screens/leaderboard_text_handler.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "tournament/tournament_season.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/widgets/labels.h"

using namespace house;
using News = Tournament::TournamentNotifications;
using Texts = LeaderboardTextHandler;
using Tournament::TournamentSeason;

namespace {

constexpr const char* kInfoId = "idTournamentInfoDialog";
constexpr float kHeight = 540, kHeightWithoutButton = 490;

const Template infoTemplate(kInfoId, LeaderboardInfoDialog::Build);

}  // namespace

void LeaderboardInfoDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<LeaderboardInfoDialog>();
    DialogPanel panel = BuildPanel(root, {1220, kHeight}, 0.62f);
    SceneObject& paper = *(dialog._panel = panel.Object());
    AddPicture(paper, {}, {{300, 300}, {0, 40}, anchor::Top}).Object().Add<CrownIconAssetLoader>(CrownAssetType::Popup);
    AddText(paper, Texts::REWARD_TITLE, type::Title(76), Box::Band(90, 164, 60));
    dialog.descriptionText = AddText(paper, "", type::Body(), Box::Band(110, 274, 70));
    dialog.countdownTimer = AddCountdown(paper, {0, -388}, anchor::Top);
    StockButton& play = panel.Buttons().Primary("PLAY");
    play.onClick.Add(&dialog, &LeaderboardInfoDialog::PlayButtonPress);
    dialog.playButton = play.Object();
    dialog.dismissTextObject = dialog.CloseByTapOutside(panel);
}

Ref<LeaderboardInfoDialog> LeaderboardInfoDialog::Show(LeaderboardInfoType type, Callback callback) {
    const auto dialog = LoadTemplate<LeaderboardInfoDialog>(kInfoId);
    dialog->completionHandler = std::move(callback);
    dialog->SetDialogData(type);
    dialog->CheckForNewUnlockState();
    return dialog;
}

void LeaderboardInfoDialog::OnCreated() {
    main = this;
    NotificationManager::AddObserver(News::TOURNAMENT_STATE_WAS_CHANGED, this, [this](const Notification&) {
        if (IsClosing()) return;
        if (UITournamentManager::ShowTournamentIntro()) return SetDialogData(LeaderboardInfoType::Intro);
        if (!TournamentManager::Instance().TournamentIsActivated()) CloseDialog();  // nobody can join any more
    });
    TournamentDialog::OnCreated();
}

void LeaderboardInfoDialog::OnDestroyed() {
    if (*main && main->Get() != this) return;  // the next one has come meanwhile
    main = nullptr;
    isPopupActive = false;
}

void LeaderboardInfoDialog::SetDialogData(LeaderboardInfoType type) {
    leaderboardInfoType = type;
    isPopupActive = true;
    const auto& tournaments = TournamentManager::Instance();
    const bool announces = type == LeaderboardInfoType::Announce;
    playButton->SetActive(!announces);
    _panel->SetSize(Vertical, announces ? kHeightWithoutButton : kHeight);
    if (const auto tournament = tournaments.TournamentData())
        CountDownTo(*countdownTimer, announces ? tournament->StartDate() : tournament->LockDate());

    if (announces) {
        descriptionText->SetText(Texts::ANNOUN_DESCRIPTION_TEXT);
    } else if (type == LeaderboardInfoType::Intro) {
        descriptionText->SetText(TakeIntroText());
    } else {
        const bool firstCrown = tournaments.CrownsData() && tournaments.IsFirstCrownExperience();
        descriptionText->SetText(firstCrown ? Texts::CROWN_CONDITION_DESCRIPTION_TEXT
                                            : Texts::CONDITION_DESCRIPTION_TEXT);
    }
}

// The intro comes once in a tournament, and the news of a season once in a season.
const char* LeaderboardInfoDialog::TakeIntroText() {
    auto& tournaments = TournamentManager::Instance();
    tournaments.PassIntro();
    if (tournaments.IsFirstCrownExperience() || TournamentSeason::IsNewSeason() != true)
        return Texts::INTRO_DESCRIPTION_TEXT;
    TournamentSeason::SaveActiveSeason();
    return Texts::INTRO_NEWSEASON_DESCRIPTION_TEXT;
}

void LeaderboardInfoDialog::CloseDialog() {
    if (IsClosing()) return;
    isPopupActive = false;
    CloseAtOnce();
}

void LeaderboardInfoDialog::PlayButtonPress() {
    CloseDialog();
    if (const auto queue = PopupManager::Instance(); queue && queue->CurrentPopup())
        queue->CurrentPopup()->ClosePopup();
    LeaderboardPopperController::PlayButtonPress();
}
