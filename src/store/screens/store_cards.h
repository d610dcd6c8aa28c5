#pragma once

#include "ui/house/buttons.h"

// The pieces of the store's cards, and of the dialogs that hand something over.

constexpr Vec2 kLargeCard{432, 684}, kSmallCard{332, 326};

// Each gives `root` its size and its paper. The small one has a window with that picture in it.
void AddLargeCard(SceneObject& root);
void AddSmallCard(SceneObject& root, Sprite picture);
// At the foot of either card, gold, and lettered as money is.
house::StockButton& AddPriceButton(SceneObject& card);
// An icon and a number, in the middle of a plaque.
Label& AddAmountPlaque(SceneObject& parent, Sprite icon, const house::Box& box);
void AddTurningRays(SceneObject& parent, const house::Box& box, Color tint);
