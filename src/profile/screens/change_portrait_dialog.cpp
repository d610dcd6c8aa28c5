#include "profile/screens/change_portrait_dialog.h"

#include "backend/facebook_manager.h"
#include "profile/player_profile_manager.h"
#include "profile/portrait_databases.h"
#include "profile/screens/avatar_panel.h"
#include "profile/screens/tab_button.h"
#include "ui/dialogs/stock_dialogs.h"
#include "ui/house/house.h"
#include "ui/widgets/activity_overlay.h"

using namespace house;

namespace {

constexpr const char* kPortraitPath = "Prefabs/UserProfile/ChangePortraitDialog";
constexpr float kRowPitch = 188;

const Template portraitTemplate(kPortraitPath, ChangePortraitDialog::Build);
const Sample portraitSample(kPortraitPath, [](SceneObject&) { ChangePortraitDialog::Show(); });
const Sample framesSample(kPortraitPath + std::string("/frames"), [](SceneObject&) {
    ChangePortraitDialog::Show();
    for (const auto& button : SceneObject::Find<ChangePortraitDialog>()->Object().GetAllBelow<Button>())
        if (button->Object().Name() == "FRAME") button->onClick.Invoke();
});

// An avatar or a frame in its list. Its object is named after the id.
class PlayerPortraitItem : public Component {
public:
    static void SetupPortraitAvatarItemData(SceneObject& list, const AvatarDefinition& avatar, Callback action) {
        Add(list, EnumName(avatar.AvatarId), 4, 144, 104, std::move(action))
            .SetAvatarData({avatar.AvatarId, {}}, FacebookManager::SignedInUserId());
    }
    static void SetupPortraitFrameItemData(SceneObject& list, const FrameDefinition& frame, Callback action) {
        const PlayerProfileAvatarPanel& panel = Add(list, EnumName(frame.FrameId), 3, 184, 136, std::move(action));
        panel.frameImage->sprite = frame.Sprite;
        panel.avatarImage->Object().SetActive(false);
        AddPicture(panel.Object(), "profile", {{72, 72}}, color::Disabled);
    }
    static void MarkChosen(SceneObject& list, const std::string& itemId) {
        for (const auto& item : list.GetAllBelow<PlayerPortraitItem>(Among::All))
            item->_mark->SetActive(item->Object().Name() == itemId);
    }

private:
    static PlayerProfileAvatarPanel& Add(SceneObject& list, std::string itemId, int columns, float pitch, float size,
                                         Callback action) {
        const int index = list.ChildCount();
        const Vec2 place((index % columns - (columns - 1) / 2.0f) * pitch, -116 - kRowPitch * (index / columns));
        SceneObject& object = AddBox(list, std::move(itemId), {{pitch - 4, kRowPitch - 12}, place, anchor::Top});
        object.Add<TouchArea>();
        auto& item = object.Add<PlayerPortraitItem>();
        item._mark = AddRow(object, Box::Fill(), true).Object();
        MakeTappable(object).onClick.Add(&item, std::move(action));
        return PlayerProfileAvatarPanel::AddTo(object, {{size, size}, {0, -4}});
    }

    Ref<SceneObject> _mark;
};

}  // namespace

void ChangePortraitDialog::Show() { LoadTemplate<ChangePortraitDialog>(kPortraitPath)->InitializeProfileData(); }

void ChangePortraitDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<ChangePortraitDialog>();
    DialogPanel panel(root, {1220, 780});
    SceneObject& board = panel.Object();
    SceneObject& window = AddPicture(board, "window_royal", {{480, 608}, {-320, -376}, anchor::Top}).Object();
    dialog.avatarPanel = PlayerProfileAvatarPanel::AddTo(window, {{280, 280}, {0, -226}, anchor::Top});
    AddText(window, "YOUR PORTRAIT", type::Title(46).Colored(color::Paper), Box::Band(64, 520, 36));

    const Box list{{612, 608}, {254, -376}, anchor::Top};
    AddRow(board, list);
    dialog._avatarList = AddBox(board, "Avatars", list);
    dialog._frameList = AddBox(board, "Frames", list);
    dialog.avatarTabButton = PlayerProfileTabButton::AddOnTop(board, "AVATAR", true, *dialog._avatarList);
    dialog.frameTabButton = PlayerProfileTabButton::AddOnTop(board, "FRAME", false, *dialog._frameList);
    panel.Buttons().Primary("APPLY").onClick.Add(&dialog, &ChangePortraitDialog::ApplyButtonPress);
    panel.CloseButton().onClick.Add(&dialog, &ChangePortraitDialog::CloseDialog);
    dialog.TakeBackKey([&dialog] { dialog.CloseDialog(); });
}

void ChangePortraitDialog::InitializeProfileData() {
    SetupAvatarPanel();
    SetupFramePanel();
    PlayerProfileTabButton::Group({avatarTabButton, frameTabButton});
    SetPortrait(PlayerProfileManager::CurrentPlayerProfile().Portrait());
}

void ChangePortraitDialog::SetupAvatarPanel() {
    for (const AvatarDefinition& avatar : PlayerProfileManager::AvatarDatabase().UnlockedAvatars())
        PlayerPortraitItem::SetupPortraitAvatarItemData(*_avatarList, avatar,
                                                        [this, id = avatar.AvatarId] { SetAvatarImage(id); });
}

void ChangePortraitDialog::SetupFramePanel() {
    for (const FrameDefinition& frame : PlayerProfileManager::FrameDatabase().UnlockedFrames())
        PlayerPortraitItem::SetupPortraitFrameItemData(*_frameList, frame,
                                                       [this, id = frame.FrameId] { SetFrameImage(id); });
}

void ChangePortraitDialog::Choose(PlayerPortrait portrait) {
    SetPortrait(portrait);
    SceneObject& preview = avatarPanel->Object();
    Tween::KillAll(&preview);
    preview.SetScale(0.85f);
    Tween::Scale(preview, 1, 0.3f).With(Ease::OutBack);
}

void ChangePortraitDialog::SetPortrait(PlayerPortrait portrait) {
    _selection = portrait;
    avatarPanel->SetAvatarData(portrait, FacebookManager::SignedInUserId());
    PlayerPortraitItem::MarkChosen(*_avatarList, EnumName(portrait.AvatarId));
    PlayerPortraitItem::MarkChosen(*_frameList, EnumName(portrait.FrameId));
}

void ChangePortraitDialog::ApplyButtonPress() {
    const Callback close = Bind(this, &ChangePortraitDialog::CloseDialog);
    PlayerProfileManager::ChangePortrait(_selection, [close, overlay = ActivityOverlay::Show()](bool success) {
        if (overlay) overlay->Dismiss();
        success ? close() : ErrorCanvas::Show("Something went wrong. Please try again later.");
    });
}
