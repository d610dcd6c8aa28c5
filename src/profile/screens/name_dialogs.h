#pragma once

#include "profile/player_profile_manager.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/dialogs/presentable_canvas.h"

class ActivityOverlay;
namespace engine {
class Button;
class Label;
class TextField;
}  // namespace engine

// The completion handler of these dialogs travels with the name, through refusals and new tries. It is called once:
// when the name has changed, or when the player gives up.

enum class ChangeNameType { OrdinaryChange, FtueGenerated, FtueCustom };
enum class NamePopupType { Random, Manual };

struct ProfileNameValidator {
    // The character itself if it is a letter or a digit, else 0.
    static char32_t Validate(char32_t character);
};

// Asks for a first name, which is free, and proposes one.
class CreateRandomNameDialog : public PresentableCanvas {
public:
    // None, and nothing happens, while one is open.
    static Ref<CreateRandomNameDialog> Show(Callback completionHandler);
    static bool isOpen() { return bool(*_open); }

    static void Build(SceneObject& root);
    void OnCreated() override;
    void CloseDialog() override;
    void ShowCloseButton();

private:
    void RandomNameButtonPress();
    void NameTextFieldEdited(const std::string&) { _randomNameAccepted = false; }
    void ConfirmNameButtonPress();
    void OnProbed(bool online);
    void SendFtueAnalyticsCreatedName();

    static inline Global<Ref<CreateRandomNameDialog>> _open;
    Ref<Button> confirmButton, randomButton, closeButton;
    Ref<TextField> nameInputField;
    bool _randomNameAccepted = true;
};

class ChangeNameDialog : public PresentableCanvas {
public:
    static void Show(bool isFirst, Callback completionHandler);  // the first change is free

    static void Build(SceneObject& root, bool isFirst);
    void OnCreated() override;
    void CloseDialog() override { AnimateOut(); }

private:
    void SetPrice();
    void ConfirmNameButtonPress();

    Ref<Button> confirmButton;
    Ref<TextField> nameInputField;
    Ref<Label> priceLabel;  // none if it is free
    std::string _priceLabelFormat;
};

class ChangeNameConfirmDialog : public PresentableCanvas {
public:
    static void Show(std::string newName, ChangeNameType changeNameType, NamePopupType namePopupCaller,
                     Callback completionHandler);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void CloseDialog() override { AnimateOut(); }

private:
    void ConfirmChangeName();
    void CancelButtonCallPreviouslyPopup();

    Ref<Button> confirmButton, cancelButton;
    Ref<Label> confirmNameText;
    std::string newName;
    ChangeNameType changeNameType{};
    NamePopupType namePopupCaller{};
};

struct CreateRandomNameUIPopupData : BaseUIPopupData {};

class CreateRandomNameUIPopup : public BaseUIPopup<CreateRandomNameUIPopupData> {
public:
    std::shared_ptr<WaitObject> ShowPopup() override;
    void ClosePopup() override;

private:
    Ref<CreateRandomNameDialog> _dialog;
};

// Submits one name under a spinner, and turns a refusal into a message and another try. What waits for an answer keeps
// a copy of it.
class PlayerProfileInputNameController {
public:
    static inline Global<int> countClickRand;  // names drawn in this run

    explicit PlayerProfileInputNameController(ChangeNameType changeNameType = {}, NamePopupType namePopupCaller = {})
        : changeNameType(changeNameType), namePopupCaller(namePopupCaller) {}

    void SetPlayerName(std::string_view newName, Callback completionHandler, Callback onCompleteCallback = {});
    void ShowCallerPopup(bool mayGiveUp = false) const;

    Callback completionHandler;

private:
    void ConfirmNameCallBack(PlayerProfileManager::ChangeNameResult result) const;
    void ShowOutcome(PlayerProfileManager::ChangeNameResult result) const;
    void ChangeNameSuccses() const;
    void ShowChangeNamePopup() const;

    ChangeNameType changeNameType;
    NamePopupType namePopupCaller;
    Callback OnCompleteCallback;
    Ref<ActivityOverlay> overlay;
};
