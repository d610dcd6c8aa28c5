#include "lobby/leagues/difficulty_purchase_confirmation_dialog.h"

#include "backend/play_fab_manager.h"
#include "engine/system/unicode.h"
#include "foundation/core/constants.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/window_difficulty_unlock.h"
#include "lobby/reward_pieces.h"
#include "store/purchase_manager.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"
#include "ui/widgets/probe_network.h"

using namespace house;

namespace {

using Dialog = DifficultyPurchaseConfirmationDialog;

const Template purchase(Dialog::TemplateId, Dialog::Build);
const Sample purchaseSample(Dialog::TemplateId, [](SceneObject&) {
    SceneObject::Create("LeagueManager").Add<LeagueManager>();
    Dialog::Show(*LeagueManager::GetLeagueByType(LeagueType::difficultyLevel06), nullptr, 5, {});
});

}  // namespace

void DifficultyPurchaseConfirmationDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<Dialog>();
    DialogPanel panel(root, {1060, 470});
    SceneObject& paper = panel.Object();
    dialog._emblem = AddEmblemInLaurels(paper, {{250, 250}, {0, 16}, anchor::Top});
    dialog.difficultyText = AddText(paper, "", type::Title(76), Box::Band(90, 196, 56));
    AddText(paper, "Buy what is missing\nand unlock it right now.", type::Body(), Box::Band(110, 304, 70));

    ButtonRow buttons = panel.Buttons();
    for (Button* close : {&buttons.Secondary("CANCEL"), &panel.CloseButton()})
        close->onClick.Add(&dialog, &Dialog::CloseDialog);
    StockButton& buy = buttons.Price("");
    buy.Object().SetName("BuyLeague");
    buy.onClick.Add(&dialog, &Dialog::BuyDifficulty);
    dialog.buyButton = buy;
    dialog.difficultyPriceText = buy.Caption();
}

void DifficultyPurchaseConfirmationDialog::Show(const League& league, const League*, int openMedal, Bought callback) {
    const auto dialog = LoadTemplate<Dialog>(TemplateId);
    dialog->AnimateIn();
    dialog->Init(league, openMedal, std::move(callback));
}

void DifficultyPurchaseConfirmationDialog::Init(const League& league, int openMedal, Bought callback) {
    _league = league;
    _openMedalCount = openMedal;
    _callback = std::move(callback);
    TakeBackKey([this] { CloseDialog(); });
    _emblem.Show(league);
    difficultyText->SetPlainText(Unicode::ToUpper(league.Name()) + " DIFFICULTY");

    UpdateCurrencyCost(Constants::MedalCoast);
    league.actionCurrencyCost.Add(this, &Dialog::UpdateCurrencyCost);
    LeagueManager::AskCurrencyCost(league, Bind(this, &Dialog::UpdateCurrencyCost));
}

// The league may have become cheaper than what has been collected.
int DifficultyPurchaseConfirmationDialog::MissingMedals() const {
    return std::max(0, _league.medals() - _openMedalCount);
}

void DifficultyPurchaseConfirmationDialog::UpdateCurrencyCost(int currencyCost) {
    difficultyPriceText->SetText(ToText(currencyCost * MissingMedals()));
}

void DifficultyPurchaseConfirmationDialog::BuyDifficulty() {
    if (_difficultyBought || std::exchange(_probing, true)) return;
    ProbeNetwork(Bind(this, [this](bool isInternetAvailable) {
        _probing = false;
        if (isInternetAvailable && PlayFabManager::IsSafeToMakeRequest()) return Purchase();
        InfoDialog::ShowFeatureOffline("BuyDifficulty", "!isInternetAvailable || !PlayFabManager.IsSafeToMakeRequest");
    }));
}

void DifficultyPurchaseConfirmationDialog::Purchase() {
    // The account may have brought the league with it while the dialog was open.
    if (LeagueManager::Info().nextId != _league.id) return CloseDialog();
    const int count = MissingMedals();
    if (count == 0) return GrantMedals(0, this);
    // What has been paid for is granted, whatever has become of the dialog.
    const auto answer = [count, dialog = Ref(this)](bool success) {
        if (success) GrantMedals(count, dialog);
    };
    PurchaseManager::PurchaseItemByGems({}, _league.PurchaseItemID(), count, "DifficultyCard", "Purchase", answer,
                                        nullptr, true);
}

void DifficultyPurchaseConfirmationDialog::GrantMedals(int count, Ref<Dialog> dialog) {
    if (dialog) dialog->_difficultyBought = true;
    const auto granted = [before = LeagueManager::Info().currentId, dialog, overlay = ActivityOverlay::Show()] {
        if (overlay) overlay->Dismiss();
        if (!dialog) return;
        if (LeagueManager::Info().currentId != before) {
            const auto announcement = std::make_shared<WindowDifficultyUnlockPopupController>();
            announcement->SetPopupData(WindowDifficultyUnlockPopupData(LeagueManager::LeagueOrCurrent({})));
            PopupManager::Instance()->ShowPopup(announcement);
        }
        dialog->CloseDialog();
    };
    if (count > 0) return LeagueManager::AddMedals(count, LeagueManager::AddMedalSource::DifficultyPurchase, granted);
    (*LeagueManager::inst)->MakeOverduePromotion();
    granted();
}

void DifficultyPurchaseConfirmationDialog::Dismiss() {
    if (const Bought callback = std::exchange(_callback, {})) callback(_difficultyBought);
    PresentableCanvas::Dismiss();
}
