#pragma once

#include "engine/core.h"

class Card2D;

// The pictures of the table's cards, in the order in which they were made.
class Card2DRegistry {
public:
    // None without a template.
    Ref<Card2D> Make(const std::string& card2DTemplate, SceneObject& parent);
    Ref<Card2D> Find(std::string_view cardId) const;
    const std::vector<Ref<Card2D>>& All() const { return _cards; }

private:
    std::vector<Ref<Card2D>> _cards;
};
