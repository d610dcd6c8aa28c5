#include "profile/screens/tab_button.h"

#include "ui/house/house.h"

using namespace house;

PlayerProfileTabButton& PlayerProfileTabButton::Make(SceneObject& parent, std::string name, const Box& box,
                                                     SceneObject& page) {
    SceneObject& object = AddBox(parent, std::move(name), box);
    object.Add<TouchArea>();
    auto& tab = object.Add<PlayerProfileTabButton>();
    tab.tabButton = MakeTappable(object);
    tab.buttonInactive = AddBox(object, "Inactive");
    tab.buttonActive = AddBox(object, "Active");
    tab.mainTab = page;
    page.Add<CanvasGroup>();
    return tab;
}

PlayerProfileTabButton& PlayerProfileTabButton::AddOnTop(SceneObject& panel, std::string title, bool isLeft,
                                                         SceneObject& page) {
    auto& tab = Make(panel, title, {{380, 80}, {isLeft ? -198.0f : 198.0f, 28}, anchor::Top}, page);
    AddPicture(*tab.buttonInactive, "button_paper", Box::Fill()).pictureScale = 80.0f / 116;
    AddRow(*tab.buttonActive, {{380, 100}, {0, -10}}, true);
    AddText(tab.Object(), std::move(title), type::Title(38), {{320, 56}, {0, 4}});
    return tab;
}

PlayerProfileTabButton& PlayerProfileTabButton::AddTile(SceneObject& parent, const Box& box, std::string title,
                                                        Sprite icon, SceneObject& page) {
    auto& tab = Make(parent, title, box, page);
    for (const bool active : {false, true}) {
        SceneObject& look = *(active ? tab.buttonActive : tab.buttonInactive);
        AddRow(look, Box::Fill(), active);
        AddText(look, title, type::Title(38).Colored(active ? color::OnPaper : color::OnPaperSoft),
                Box::Band(52, 164, 20));
    }
    AddPicture(tab.Object(), std::move(icon), {{120, 120}, {0, -76}, anchor::Top});
    return tab;
}

void PlayerProfileTabButton::Group(const std::vector<Ref<PlayerProfileTabButton>>& tabs) {
    for (const auto& tab : tabs) {
        tab->SetButtonActive(tab == tabs.front());
        tab->InitializeButton([tabs, tab] {
            if (tab->mainTab->ActiveSelf()) return;
            for (const auto& other : tabs) other->SetButtonActive(other == tab);
            CanvasGroup& page = *tab->mainTab->Get<CanvasGroup>();
            page.alpha = 0;
            Tween::Fade(page, 1, 0.18f);
        });
    }
}

void PlayerProfileTabButton::InitializeButton(Callback action) { tabButton->onClick.Add(this, std::move(action)); }

void PlayerProfileTabButton::SetButtonActive(bool state) {
    buttonActive->SetActive(state);
    buttonInactive->SetActive(!state);
    mainTab->SetActive(state);
}
