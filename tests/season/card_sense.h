#pragma once

#include "engine/core.h"

namespace season {

// The card on screen that a modest player would tap now, to pass or to play it; none if it isn't their move.
Ref<SceneObject> CardToTap();

}  // namespace season
