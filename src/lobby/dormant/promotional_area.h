#pragma once

#include "lobby/dormant/promotional_items.h"

class ScrollPaginationBehaviour;
namespace engine {
class Button;
class ScrollView;
}  // namespace engine

// On a card's template: shows the card, and posts its reaction when it is tapped.
class BasePromoCardView : public Component {
public:
    virtual void InitPromoData(Promotion data) { _basePromotional = std::move(data); }
    void InitButton(Button& button);

protected:
    virtual void OnPromoButtonClick();
    void LogClick() const;

    Promotion _basePromotional;
};

// Holds the template of one card.
class PromotionalCard : public Component {
public:
    static PromotionalCard& AddTo(SceneObject& column);

    // The action, if any, hears the card's reaction name at every tap.
    void InitPromoCard(int index, Promotion data, std::function<void(const std::string&)> action = {});
    void SetPromoData(Promotion data) { _promoData = std::move(data); }  // what it shows stays
    int ID() const { return _id; }
    const Promotion& PromoData() const { return _promoData; }

private:
    void CreatePromotionalCard();

    Ref<Button> _promoButton;
    Promotion _promoData;
    std::function<void(const std::string&)> _promoAction;
    int _id = 0;
};

// A tile in which the cards scroll.
class PromotionalAreaViewBehaviour : public Component {
public:
    static PromotionalAreaViewBehaviour& AddTo(SceneObject& row);

    void InitCards(const Promotions& cards);
    void AddPromotionalCard(Promotion data);
    void RemovePromotionalCard(const Promotion& data);
    void RemovePromotionalCard(Ref<PromotionalCard> card);
    void ClearAllPromoCard();
    void SetActiveCards(int index);

private:
    Ref<ScrollPaginationBehaviour> _paginationBehaviour;
    Ref<ScrollView> _scrollRect;
    std::vector<Ref<PromotionalCard>> _promotionalCards;
};

// On a row that sizes itself: keeps that tile and a separator at its head for as long as there are cards.
class PromotionalAreaManager : public Component {
public:
    void OnFirstFrame() override;

private:
    void GetPromotionalItemsCallback(const Promotions& cards);
    void ClearPromoData(bool destroySeparator);
    void InitPromo(const Promotions& cards);

    Ref<SceneObject> _delimeter;
    Ref<PromotionalAreaViewBehaviour> _viewBehaviour;
};
