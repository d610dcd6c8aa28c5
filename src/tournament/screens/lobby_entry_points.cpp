#include "tournament/screens/lobby_entry_points.h"

#include "lobby/lobby_pieces.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "tournament/crowns/crown_season_dialogs.h"
#include "tournament/screens/leader_board_popper.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "ui/widgets/labels.h"

using namespace house;
using Tournament::EnumTournamentState;

namespace {

const Template promoCard("idCrownTournamentPromoCard", TournamentPromoCardView::Build);

}  // namespace

void TournamentPromoCardView::Build(SceneObject& root) {
    auto& card = root.Add<TournamentPromoCardView>();
    card.BuildCard("window_dusk", "TOURNAMENT");
    card.iconImage = AddPicture(root, "crown_gold", {{280, 228}, kMoon + Vec2(0, 10)});
    card._tournamentTimer = MakeCountdown(AddPlaque(root, "", {{200, 52}, {0, -462}, anchor::Top}));
    card._tournamentTimer->countLabelPro->format.size = 36;
}

void TournamentPromoCardView::InitPromoData(const Tournament::ITournamentData* tournament) {
    if (!tournament) return;
    const bool isJoined = TournamentManager::Instance().IsJoinedToTournament();
    CountDownTo(*_tournamentTimer, isJoined ? tournament->FinishDate() : tournament->LockDate());
    iconImage->sprite = CrownScrollAsset::Get().GetTopItem();
}

TournamentPromoController::TournamentPromoController(Button& playButton, SceneObject& promoContent)
    : _playButton(playButton), _promoContent(promoContent) {}

void TournamentPromoController::OnFirstFrame() {
    FindPromoCardView();
    if (!_promoCardView) return;
    DisablePromoCardView();
    UpdatePromCardView();
    UITournamentManager::Follow(this, [this] { UpdatePromCardView(); });
    _promoCardView->btn->onClick.Add(this, &TournamentPromoController::OnPromoCardClicked);
}

void TournamentPromoController::FindPromoCardView() {
    _promoCardView = _promoContent->GetBelow<TournamentPromoCardView>(Among::All);
}

void TournamentPromoController::SetCardShown(bool shown) { _promoCardView->Object().SetActive(shown); }

void TournamentPromoController::UpdatePromCardView() {
    const bool isOpen = UITournamentManager::TournamentState() == EnumTournamentState::activate;
    SetCardShown(isOpen);
    if (isOpen) _promoCardView->InitPromoData(TournamentManager::Instance().TournamentData());
}

// The card's presenter makes the sound.
void TournamentPromoController::OnPromoCardClicked() { _playButton->Click(); }

UISeasonMenuButton& UISeasonMenuButton::AddTo(SceneObject& holder) {
    auto& season = holder.Add<UISeasonMenuButton>();
    const MedallionButton face = AddMedallionButton(holder, "crown_locked", "SEASON");
    face.button.onClick.Add(&season, &UISeasonMenuButton::OnSeasonButtonPressed);
    season.seasonButtonObject = face.button.Object();
    season._emptyPlace = face.picture;
    season.crownImmageIco = AddPicture(face.picture.Object(), {}, {{136, 110}});
    return season;
}

void UISeasonMenuButton::OnCreated() {
    SetSeasonButtonState();
    UITournamentManager::Follow(this, [this] { SetSeasonButtonState(); });
}

void UISeasonMenuButton::SetSeasonButtonState() {
    const auto& tournaments = TournamentManager::Instance();
    const bool runs = UITournamentManager::TurnamentEnabled(), withCrowns = tournaments.CrownsData() != nullptr;
    const bool hasEntry = tournaments.IsPlayerHasData(), switching = tournaments.IsUpdateSeasonSend;
    const bool shown = runs && withCrowns && hasEntry && !switching;
    Log::Info(
        Format("[SetSeasonButton] isActive: {0} TournamentDataNotNull: {1} CrownsDataNotNull {2} IsPlayerHasData: {3} "
               "IsUpdateSeasonSend: {4}",
               shown, runs, withCrowns, hasEntry, switching));
    seasonButtonObject->SetActive(shown);
    LeaderboardPopperController::UseCorner(Object(), !shown && !switching);
    if (shown) SetCrownLevelImage();
}

void UISeasonMenuButton::SetCrownLevelImage() {
    const int level = UITournamentManager::PlayerCrownLevel();
    crownImmageIco->sprite = CrownScrollAsset::Get().GetCrownSpriteBylevel(level);
    crownImmageIco->SetEnabled(level >= 0);
    _emptyPlace->SetEnabled(level < 0);
}

void UISeasonMenuButton::OnSeasonButtonPressed() { UICrownSeasonDialog::Show(); }
