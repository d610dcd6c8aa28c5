/*
 * Makes the 2D cards from a template and looks them up by card id. Find takes the first match in
 * making order, skips empty entries and returns null without one.
 */
#include "table/card_2d_registry.h"

#include "game/rules/card_data.h"
#include "table/view2d/card_2d.h"

Ref<Card2D> Card2DRegistry::Make(const std::string& card2DTemplate, SceneObject& parent) {
    if (card2DTemplate.empty()) return nullptr;
    return _cards.emplace_back(Templates::Instantiate<Card2D>(card2DTemplate, parent));
}

Ref<Card2D> Card2DRegistry::Find(std::string_view cardId) const {
    const auto found = std::ranges::find_if(
        _cards, [&](const Ref<Card2D>& card) { return card && card->cardData && card->cardData->ID() == cardId; });
    return found == _cards.end() ? nullptr : *found;
}
