#pragma once

#include "ui/house/pieces.h"

namespace engine {
class Button;
}

// A tab of the profile window or the portrait dialog, and the page that it shows.
class PlayerProfileTabButton : public Component {
public:
    // One of two on a panel's top edge.
    static PlayerProfileTabButton& AddOnTop(SceneObject& panel, std::string title, bool isLeft, SceneObject& page);
    static PlayerProfileTabButton& AddTile(SceneObject& parent, const house::Box& box, std::string title, Sprite icon,
                                           SceneObject& page);
    // From now on each of them selects itself alone. The first is selected.
    static void Group(const std::vector<Ref<PlayerProfileTabButton>>& tabs);

    void InitializeButton(Callback action);
    void SetButtonActive(bool state);
    void SetState(bool state) { Object().SetActive(state); }

private:
    static PlayerProfileTabButton& Make(SceneObject& parent, std::string name, const house::Box& box,
                                        SceneObject& page);

    Ref<Button> tabButton;
    Ref<SceneObject> buttonActive, buttonInactive, mainTab;
};
