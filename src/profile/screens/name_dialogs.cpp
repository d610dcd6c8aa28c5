#include "profile/screens/name_dialogs.h"

#include "analytics/analytics_data.h"
#include "analytics/analytics_manager.h"
#include "analytics/ftue_analytics.h"
#include "engine/system/unicode.h"
#include "foundation/core/constants.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "profile/screens/avatar_panel.h"
#include "store/purchase_manager.h"
#include "store/ui_store_controler.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"
#include "ui/widgets/activity_overlay.h"
#include "ui/widgets/labels.h"

using namespace house;

namespace {

using Manager = PlayerProfileManager;
using Result = Manager::ChangeNameResult;

constexpr const char* kRandomNamePath = "Prefabs/UserProfile/CreateRandomNameDialog";
constexpr const char* kPaidChangePath = "Prefabs/UserProfile/ChangeNameDialog";
constexpr const char* kFirstChangePath = "Prefabs/UserProfile/FirstChangeNameDialog";
constexpr const char* kConfirmPath = "Prefabs/UserProfile/ChangeNameConfirmDialog";

constexpr const char* CommonErrorText = "Something went wrong. Please try again later.";
constexpr const char* SameNameErrorText = "The new nickname must be different from the current one.";
constexpr const char* LengthRestrictionsCheckFailedErrorText = "You name must be 3-14 characters long";
constexpr const char* ProfanityCheckFailedErrorText = "The name contains sensitive content.";

constexpr int kUsualPrice = 10;  // shown until the catalog tells another
constexpr float kFieldDown = 292, kFieldHeight = 104;

const Template randomName(kRandomNamePath, CreateRandomNameDialog::Build);
const Template paidChange(kPaidChangePath, [](SceneObject& root) { ChangeNameDialog::Build(root, false); });
const Template firstChange(kFirstChangePath, [](SceneObject& root) { ChangeNameDialog::Build(root, true); });
const Template confirmation(kConfirmPath, ChangeNameConfirmDialog::Build);

const Sample confirmationSample(kConfirmPath, [](SceneObject&) {
    ChangeNameConfirmDialog::Show("Bramblewick", ChangeNameType::OrdinaryChange, NamePopupType::Manual, {});
});

DialogPanel NamePanel(SceneObject& root, std::string title, float height = 540) {
    DialogPanel panel(root, {960, height});
    PlayerProfileAvatarPanel::AddTo(panel.Object(), {{160, 160}, {0, -6}, anchor::Top}).FollowPlayer();
    AddText(panel.Object(), std::move(title), type::Title(76), Box::Band(96, 166, 70));
    return panel;
}

TextField& AddNameField(SceneObject& panel, float width, float x) {
    TextField& field = AddTextField(panel, "", {{width, kFieldHeight}, {x, -kFieldDown}, anchor::Top});
    for (const auto& label : field.Object().GetAllBelow<Label>(Among::All)) label->format.size = 54;
    field.characterLimit = Manager::MaxNameLength;
    field.acceptsCharacter = [](char32_t character) {
        return ProfileNameValidator::Validate(character) != 0 && Manager::CanBeShown(character);
    };
    AddText(panel, "3 to 14 letters or digits", type::Body(32).Colored(color::OnPaperSoft), Box::Band(44, 396));
    return field;
}

void ConfirmWithEnter(TextField& field, Button& confirm) {
    field.onSubmit.Add(&confirm, [&confirm] {
        if (confirm.AcceptsInput()) confirm.Click();
    });
}

bool IsInputNameLenghtCorrect(std::string_view name) {
    if (Unicode::Length(name) >= Manager::MinNameLength) return true;
    ErrorCanvas::Show("You name must be 3 - 14 characters long");
    return false;
}

}  // namespace

char32_t ProfileNameValidator::Validate(char32_t character) {
    using enum CharacterKind;
    const CharacterKind kind = Unicode::KindOf(character);
    return kind == UppercaseLetter || kind == LowercaseLetter || kind == OtherLetter || kind == Digit ? character : 0;
}

Ref<CreateRandomNameDialog> CreateRandomNameDialog::Show(Callback completionHandler) {
    if (isOpen()) return nullptr;
    const auto dialog = LoadTemplate<CreateRandomNameDialog>(kRandomNamePath);
    _open = dialog;
    dialog->completionHandler = std::move(completionHandler);
    Manager::SetOnBoardingComplete();
    Manager::SetRendomNameShowDialogCount(Manager::RendomNameShowDialogCount() + 1);
    return dialog;
}

void CreateRandomNameDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<CreateRandomNameDialog>();
    DialogPanel panel = NamePanel(root, "WHAT’S YOUR NAME?");
    dialog.nameInputField = AddNameField(panel.Object(), 680, -60);
    dialog.randomButton = AddSymbolButton(panel.Object(), ButtonKind::Paper, "refresh",
                                          {{kFieldHeight, kFieldHeight}, {348, -kFieldDown}, anchor::Top});
    dialog.randomButton->Object().SetName("RandomButton");
    dialog.confirmButton = panel.Buttons().Primary("CONFIRM");
    dialog.closeButton = panel.CloseButton();
}

void CreateRandomNameDialog::OnCreated() {
    confirmButton->onClick.Add(this, &CreateRandomNameDialog::ConfirmNameButtonPress);
    randomButton->onClick.Add(this, &CreateRandomNameDialog::RandomNameButtonPress);
    nameInputField->onEndEdit.Add(this, &CreateRandomNameDialog::NameTextFieldEdited);
    ConfirmWithEnter(*nameInputField, *confirmButton);
    closeButton->onClick.Add(this, &CreateRandomNameDialog::CloseDialog);
    RandomNameButtonPress();
    closeButton->Object().SetActive(Manager::CanShowNameOnBoarding(Manager::OnBoardingPlace::profileFirstOpen));
    TakeBackKey([this] { CloseDialog(); });
    PresentableCanvas::OnCreated();
}

void CreateRandomNameDialog::CloseDialog() {
    if (_open->Get() == this) _open = nullptr;
    AnimateOut();
}

void CreateRandomNameDialog::ShowCloseButton() { closeButton->Object().SetActive(true); }

void CreateRandomNameDialog::RandomNameButtonPress() {
    _randomNameAccepted = true;
    ++*PlayerProfileInputNameController::countClickRand;
    nameInputField->Suggest(Manager::GetRandomName());
}

void CreateRandomNameDialog::ConfirmNameButtonPress() {
    confirmButton->SetInteractable(false);
    NetCheckerManager::CheckNetUpdateWithCallbackStatic(Bind(this, &CreateRandomNameDialog::OnProbed));
}

void CreateRandomNameDialog::OnProbed(bool online) {
    if (IsClosing()) return;
    confirmButton->SetInteractable(true);
    if (!online)
        return InfoDialog::ShowFeatureOffline("Name", Constants::unavailableWhileOffline,
                                              Bind(this, &CreateRandomNameDialog::Dismiss));
    if (!IsInputNameLenghtCorrect(nameInputField->Text())) return;
    const ChangeNameType type = _randomNameAccepted ? ChangeNameType::FtueGenerated : ChangeNameType::FtueCustom;
    PlayerProfileInputNameController(type, NamePopupType::Random)
        .SetPlayerName(nameInputField->Text(), std::exchange(completionHandler, {}));
    SendFtueAnalyticsCreatedName();
    CloseDialog();
}

void CreateRandomNameDialog::SendFtueAnalyticsCreatedName() {
    using Step = FtueStatisticEventNameHolder;
    NotificationManager::PostNotification(this, StatisticEventsHolder::FtueStepNotification,
                                          FtueAnalyticData{0, Step::SourceCreatedName, Step::Common});
}

void ChangeNameDialog::Show(bool isFirst, Callback completionHandler) {
    const auto dialog = LoadTemplate<ChangeNameDialog>(isFirst ? kFirstChangePath : kPaidChangePath);
    dialog->completionHandler = std::move(completionHandler);
    dialog->nameInputField->BeginEditing();
}

void ChangeNameDialog::Build(SceneObject& root, bool isFirst) {
    auto& dialog = root.Add<ChangeNameDialog>();
    DialogPanel panel = NamePanel(root, "CHANGE NAME");
    dialog.nameInputField = AddNameField(panel.Object(), 800, 0);
    StockButton& confirm = isFirst ? panel.Buttons().Primary("CONFIRM") : panel.Buttons().Price("{0}");
    dialog.confirmButton = confirm;
    if (!isFirst) dialog.priceLabel = confirm.Caption();
    panel.CloseButton().onClick.Add(&dialog, &ChangeNameDialog::CloseDialog);
}

void ChangeNameDialog::OnCreated() {
    if (priceLabel) {
        _priceLabelFormat = priceLabel->Text();
        SetPrice();
    }
    confirmButton->onClick.Add(this, &ChangeNameDialog::ConfirmNameButtonPress);
    ConfirmWithEnter(*nameInputField, *confirmButton);
    TakeBackKey([this] { CloseDialog(); });
    PresentableCanvas::OnCreated();
}

void ChangeNameDialog::SetPrice() {
    priceLabel->SetText(Format(_priceLabelFormat, kUsualPrice));
    PurchaseManager::GetCatalogItem(Manager::ChangeNameItemId, Bind(this, [this](const CatalogItem* item) {
                                        if (!item) return;
                                        const int price =
                                            PurchaseManager::GetCurrencyCost(PurchaseManager::GemsCurrencyID, item);
                                        priceLabel->SetText(Format(_priceLabelFormat, price));
                                    }));
}

void ChangeNameDialog::ConfirmNameButtonPress() {
    if (!IsInputNameLenghtCorrect(nameInputField->Text())) return;
    ChangeNameConfirmDialog::Show(nameInputField->Text(), ChangeNameType::OrdinaryChange, NamePopupType::Manual,
                                  std::exchange(completionHandler, {}));
    CloseDialog();
}

void ChangeNameConfirmDialog::Show(std::string newName, ChangeNameType changeNameType, NamePopupType namePopupCaller,
                                   Callback completionHandler) {
    ChangeNameConfirmDialog& dialog = *LoadTemplate<ChangeNameConfirmDialog>(kConfirmPath);
    SetTextOnOneLine(*dialog.confirmNameText, newName, 68);
    dialog.newName = std::move(newName);
    dialog.changeNameType = changeNameType;
    dialog.namePopupCaller = namePopupCaller;
    dialog.completionHandler = std::move(completionHandler);
}

void ChangeNameConfirmDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<ChangeNameConfirmDialog>();
    DialogPanel panel = NamePanel(root, "YOUR NEW NAME", 470);
    SceneObject& row = AddRow(panel.Object(), {{800, 112}, {0, -kFieldDown}, anchor::Top}, true).Object();
    dialog.confirmNameText = AddText(row, "", type::Name(68), Box::Fill({24, 14}));
    auto buttons = panel.Buttons();
    dialog.cancelButton = buttons.Secondary("CANCEL");
    dialog.confirmButton = buttons.Primary("CONFIRM");
}

void ChangeNameConfirmDialog::OnCreated() {
    confirmButton->onClick.Add(this, &ChangeNameConfirmDialog::ConfirmChangeName);
    cancelButton->onClick.Add(this, &ChangeNameConfirmDialog::CloseDialog);
    cancelButton->onClick.Add(this, &ChangeNameConfirmDialog::CancelButtonCallPreviouslyPopup);
    TakeBackKey([this] { cancelButton->Click(); });
    PresentableCanvas::OnCreated();
}

void ChangeNameConfirmDialog::ConfirmChangeName() {
    PlayerProfileInputNameController(changeNameType, namePopupCaller)
        .SetPlayerName(newName, std::exchange(completionHandler, {}));
    CloseDialog();
}

void ChangeNameConfirmDialog::CancelButtonCallPreviouslyPopup() {
    PlayerProfileInputNameController controller(ChangeNameType::OrdinaryChange, namePopupCaller);
    controller.completionHandler = std::exchange(completionHandler, {});
    controller.ShowCallerPopup();
}

std::shared_ptr<WaitObject> CreateRandomNameUIPopup::ShowPopup() {
    auto wait = std::make_shared<WaitForDialogResult>();
    _dialog = CreateRandomNameDialog::Show([wait] { wait->Complete(); });
    return _dialog ? wait : nullptr;
}

void CreateRandomNameUIPopup::ClosePopup() {
    if (_dialog) _dialog->CloseDialog();
}

void PlayerProfileInputNameController::SetPlayerName(std::string_view newName, Callback handler,
                                                     Callback onCompleteCallback) {
    completionHandler = std::move(handler);
    OnCompleteCallback = std::move(onCompleteCallback);
    overlay = ActivityOverlay::Show();
    Manager::ChangeName(
        newName, [*this](Result result) { ConfirmNameCallBack(result); },
        changeNameType != ChangeNameType::OrdinaryChange);
}

void PlayerProfileInputNameController::ConfirmNameCallBack(Result result) const {
    Guard("the outcome of a change of name", [&] { ShowOutcome(result); });
    if (OnCompleteCallback) OnCompleteCallback();
    if (overlay) overlay->Dismiss();
}

void PlayerProfileInputNameController::ShowOutcome(Result result) const {
    const Callback backToCaller = [*this] { ShowCallerPopup(); }, backToChange = [*this] { ShowChangeNamePopup(); };
    switch (result) {
        case Result::Success: return ChangeNameSuccses();
        case Result::LengthRestrictionsCheckFailed:
            return ErrorCanvas::Show(LengthRestrictionsCheckFailedErrorText, backToCaller);
        case Result::NotEnoughCoins: return UIStoreControler::ShowMainStoreCanvas(backToChange);
        case Result::ProfanityCheckFailed: return ErrorCanvas::Show(ProfanityCheckFailedErrorText, backToCaller);
        case Result::SameName: return ErrorCanvas::Show(SameNameErrorText, backToChange);
        // A back end that takes no name mustn't hold the player in the dialog.
        default: return ErrorCanvas::Show(CommonErrorText, [*this] { ShowCallerPopup(true); });
    }
}

void PlayerProfileInputNameController::ChangeNameSuccses() const {
    if (changeNameType != ChangeNameType::OrdinaryChange) {
        const bool typed = changeNameType == ChangeNameType::FtueCustom;
        FtueAnalytics::Send_lobby_name_selection(*countClickRand, typed ? "custom" : "random");
        AnalyticsManager::LogEvent("CreateNameOutcome", {{"createNameOutcome", typed ? "create" : "generate"}});
    }
    if (completionHandler) completionHandler();
}

void PlayerProfileInputNameController::ShowChangeNamePopup() const {
    ChangeNameDialog::Show(Manager::FreeNameChangeAvailable(), completionHandler);
}

// Only a first name leads back to the dialog whose change is always free.
void PlayerProfileInputNameController::ShowCallerPopup(bool mayGiveUp) const {
    if (namePopupCaller == NamePopupType::Manual) return ShowChangeNamePopup();
    const auto dialog =
        CreateRandomNameDialog::Show(Manager::RendomNameShowDialogCount() > 3 ? nullptr : completionHandler);
    if (dialog && mayGiveUp) dialog->ShowCloseButton();
}
