#include "tournament/crowns/crown_season_dialogs.h"

#include "engine/ui/layout.h"
#include "tournament/crowns/crown_scroll.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "tournament/screens/htp_leaderbord_dialog.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "tournament/tournament_season.h"
#include "ui/widgets/labels.h"

using namespace house;
using Tournament::EnumTournamentState;
using Tournament::TournamentSeason;

namespace {

constexpr const char *kSeasonId = "idCrownSeasonDialog", *kSeasonEndId = "idCrownSeasonEndDialog";
constexpr Vec2 kSeasonPicture{588, 170};

const Template seasonTemplates[] = {
    {kSeasonId, UICrownSeasonDialog::Build},
    {kSeasonEndId, CrownSeasonEndDialog::Build},
    {"Prefabs/Leaderboard/Crown/UISeasonItem", UISeasonItem::Build},
};

void FillIn(const Component& beside, const std::string& text) {
    Label& periodLabel = *beside.Object().Get<Label>();
    periodLabel.SetPlainText(Trim(Format(periodLabel.Text(), text)));
}

}  // namespace

void UISeasonNameLabel::OnCreated() { FillIn(*this, TournamentSeason::GetSeasonTheme().value_or("")); }
void UISeasonPeriodLabel::OnCreated() { FillIn(*this, TournamentSeason::GetSeasonPeriod().value_or("")); }

void UISeasonItem::Build(SceneObject& root) {
    auto& item = root.Place(kSeasonPicture).Add<UISeasonItem>();
    Image& border = AddPicture(root, "row_own", Box::Fill({-12, -12}), color::Gold);
    item.activeSeasonBorderObject = border.Object();
    item.seasonImage = AddPicture(root, {}, Box::Fill());
    item.activeSeasonImage = AddPicture(border.Object(), {}, {kSeasonPicture});
    item._emptyPlace = AddPicture(root, "crown_locked", {{140, 114}, {0, 22}});
    item.crownImage = AddPicture(root, {}, {{140, 114}, {0, 22}});
    item.activeSeasonArrowObject = AddPicture(root, "help_arrow", {{72, 82}, {-124, 16}}).Object();
    item.activeSeasonArrowObject->SetAngle(90);
    Tween::MoveX(item.activeSeasonArrowObject, -136, 0.55f).With(Ease::InOutSine).Forever(Loop::ThereAndBack);

    SceneObject& plaque = AddNightPanel(root, {{500, 56}, {0, 10}, anchor::Bottom}).Object();
    const Box line{{-48, 44}, {0, 2}, anchor::Centre, {1, 0}};
    item.seasonNameLabel = AddText(plaque, "", type::Name(31).Colored(color::OnNight).Aligned(anchor::Left), line);
    item.seasonStateLabel = AddText(plaque, "", type::Title(30).Aligned(anchor::Right), line);
}

void UISeasonItem::SetupItem(const SeasonConfig& config) {
    SetActiveSeasonState(config.Id, config.Id == TournamentSeason::GetSeasonId());
    SetCrownImage(config);
    SetStateText(config);
    seasonNameLabel->SetPlainText(config.Name);
    if (!seasonImage->sprite) Object().Destroy();
}

void UISeasonItem::SetActiveSeasonState(const std::string& id, bool active) {
    const CrownScrollAsset& art = CrownScrollAsset::Get();
    const std::string_view key = CrownScrollAsset::SeasonKey(id);
    activeSeasonBorderObject->SetActive(active);
    activeSeasonArrowObject->SetActive(active);
    seasonImage->sprite = art.GetCrownSeasonImagebyId(key);
    activeSeasonImage->sprite = art.GetActiveCrownSeasonImagebyId(key);
    seasonImage->SetEnabled(!active);
    seasonStateLabel->color = active ? color::Gold : color::OnNightSoft;
}

void UISeasonItem::SetCrownImage(const SeasonConfig& config) {
    const CrownScrollAsset& art = CrownScrollAsset::Get();
    if (config.IsUpcomingSeason()) {
        crownImage->sprite = {};
    } else if (config.IsLastSeason()) {
        const std::optional<int> points = TournamentSeason::GetLastSeasonCrownPoint(config.Id);
        crownImage->sprite =
            art.GetSeasonCrownSpriteBylevel(points ? UITournamentManager::CrownLevel(*points) : -1, config.Id);
    } else {
        const int level = UITournamentManager::PlayerCrownLevel();
        crownImage->sprite = art.GetCrownSpriteBylevel(level);
        crownImage->SetAlpha(level < art.GetCrownCount() - 1 ? 0.75f : 1);
    }
    crownImage->SetEnabled(bool(crownImage->sprite));
    _emptyPlace->SetEnabled(activeSeasonArrowObject->ActiveSelf() && !crownImage->sprite);  // the arrow points there
}

void UISeasonItem::SetStateText(const SeasonConfig& config) {
    const char* state = "UPCOMING";
    if (!config.IsUpcomingSeason()) {
        if (config.IsLastSeason()) {
            state = "FINISHED";
        } else if (TournamentSeason::IsJoinedOnCurrentSeason()) {
            state = "IN PROGRESS";
        }
    }
    seasonStateLabel->SetText(state);
}

void UICrownSeasonDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<UICrownSeasonDialog>();
    DialogPanel panel = BuildPanel(root, kTournamentBoard, 0.8f);
    SceneObject& paper = panel.Object();
    panel.Ribbon("{0} SEASON", 780).Object().Add<UISeasonNameLabel>();
    AddPlaque(paper, "{0}", {{220, 74}, {140, -8}, anchor::TopLeft}).Object().Add<UISeasonPeriodLabel>();
    AddHelpButton(paper, -112).onClick.Add(&dialog, &UICrownSeasonDialog::ShowHowToPlayDialog);
    panel.CloseButton().Silent().onClick.Add(&dialog, &UICrownSeasonDialog::CloseDialog);
    dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });

    dialog.crownScrollBuilder = CrownScrollBuilder::AddTo(paper, true);
    dialog.seasonAssetTransform = AddBox(paper, "Seasons", Box::Band(390, 350 + 390 / 2));
    dialog.seasonAssetTransform->Add<GridLayout>(kSeasonPicture, Vec2(32, 50), 2);

    SceneObject& line = *(dialog.bottonInfoTextRect = AddBox(paper, "BottomLine", Box::Band(74, 820)));
    line.Add<HorizontalLayout>(40);
    dialog.infoTpurnamentText = AddText(line, "", type::Body().Fitted(TextFit::Overflow), {{0, 74}});
    dialog.infoTpurnamentText->Object().Add<SizeFitter>(SizeFitter::Fit::Width);
    dialog.countdownTimer = AddCountdown(line, {}, anchor::Centre);
}

void UICrownSeasonDialog::Show() { LoadTemplate<UICrownSeasonDialog>(kSeasonId)->SetupDialog(); }

void UICrownSeasonDialog::SetupDialog() {
    crownScrollBuilder->SetupCrownPanel();
    CreateSeasonItems();
    SetBottomText();
    UITournamentManager::Follow(this, [this] { SetBottomText(); });
    Open();
}

void UICrownSeasonDialog::CreateSeasonItems() {
    for (const SeasonConfig& season : TournamentSeason::GetSeasonsConfig())
        Templates::Instantiate<UISeasonItem>(CrownScrollAsset::Get().GetSeasonItem(), seasonAssetTransform)
            ->SetupItem(season);
}

bool UICrownSeasonDialog::CheckForStartTimer() {
    const EnumTournamentState state = UITournamentManager::TournamentState();
    return state == EnumTournamentState::finished || state == EnumTournamentState::announce;
}

bool UICrownSeasonDialog::CheckForFinishTimer() {
    const EnumTournamentState state = UITournamentManager::TournamentState();
    return state == EnumTournamentState::activate || state == EnumTournamentState::locked;
}

void UICrownSeasonDialog::SetBottomText() {
    const auto tournament = TournamentManager::Instance().TournamentData();
    if (CheckForStartTimer()) {
        infoTpurnamentText->SetText("The next Weekend Tournament will start in");
        CountDownTo(*countdownTimer, tournament->StartDate());
    } else if (CheckForFinishTimer()) {
        infoTpurnamentText->SetText("The Weekend Tournament ends in");
        CountDownTo(*countdownTimer, tournament->FinishDate());
    } else {
        bottonInfoTextRect->SetActive(false);
    }
    Layout::RebuildNow(*bottonInfoTextRect);
}

void UICrownSeasonDialog::ShowHowToPlayDialog() { HTPLeaderbordDialog::Show(); }

void CrownSeasonEndDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<CrownSeasonEndDialog>();
    DialogPanel panel = BuildPanel(root, {920, 590}, 0.4f);
    panel.Ribbon("SEASON OVER", 760);
    SceneObject& window = AddTournamentWindow(panel.Object(), 736, 96);
    AddTurningRays(window);
    AddLaurels(window, 176);
    dialog.crownImage = AddPicture(window, "crown_gold", {{290, 236}, {0, 4}});
    AddText(panel.Object(), "This crown is yours to keep.", type::Body(), Box::Band(56, 446, 60));
    panel.Buttons().Primary("CONTINUE").Silent().onClick.Add(&dialog, &CrownSeasonEndDialog::CloseDialog);
    dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });
}

void CrownSeasonEndDialog::Show(Callback callback, int crownLevel) {
    const auto dialog = LoadTemplate<CrownSeasonEndDialog>(kSeasonEndId);
    dialog->completionHandler = std::move(callback);
    dialog->crownImage->sprite = CrownScrollAsset::Get().GetCrownSpriteBylevel(crownLevel);
    dialog->Open();
}
