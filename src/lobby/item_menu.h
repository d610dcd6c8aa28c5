#pragma once

#include "engine/draw/sprite.h"
#include "engine/ui/button.h"
#include "ui/widgets/presenters.h"

// An element of the menu's list of further items.
struct ItemMenuModel : IChildModel {
    std::string GetType() const override { return type; }

    Sprite icon;
    std::string type;
    Callback action;
};

// It looks and acts as its template has it.
class ItemMenuView : public ComponentView, public IChildView {
public:
    float GetWidth() const override { return Object().Size().x; }
    void DestroyView() override { Object().Destroy(); }
    void SetIcon(const Sprite&) {}
    void SetAction(const Callback&) {}

    Ref<Button> button;
};

class ItemMenuPresenter : public BasePresenter<ItemMenuModel, ItemMenuView> {};
