#pragma once

#include "engine/draw/sprite.h"
#include "ui/widgets/presenters.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// A card of the lobby's carousel.
struct ItemPromoModel : IChildModel {
    std::string GetType() const override { return type; }

    std::string type;
    std::string link;
    std::function<void(const ItemPromoModel&)> onClickCard;  // half a second after the tap
    int Priority = 0;                                        // the lowest comes first
};

// Its picture and texts are its template's.
class ItemPromoView : public ComponentView, public IChildView {
public:
    static constexpr Vec2 kSize{404, 512};
    static constexpr Vec2 kMoon{0, 70};  // where a window has room for an emblem

    // Makes its object a window that can be tapped, with a title and, below that, a line. Returns the title.
    Label& BuildCard(Sprite window, std::string title, std::string line = {});

    float GetWidth() const override { return Object().Size().x; }
    void DestroyView() override { Object().Destroy(); }
    void SetIconPromo(const Sprite&) {}
    void SetActionBtn(const Callback&) {}

    Ref<Button> btn;
};

class ItemPromoPresenter : public BasePresenter<ItemPromoModel, ItemPromoView> {
private:
    void DoSetView() override;
    Routine Click();

    RoutineHandle _click;
};

class GamePromoParentView : public ListView {};
