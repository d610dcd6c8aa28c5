/*
 * Lets headers name lists of cards without including Card's definition.
 */
#pragma once

#include <vector>

#include "engine/core.h"

class Card;

using CardList = std::vector<Ref<Card>>;
