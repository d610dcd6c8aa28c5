#pragma once

#include "engine/core/type_name.h"

namespace engine {

// Numbered from 0 to 31 in this order; data may rely on it.
NAMED_ENUM(Ease, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint,
           OutQuint, InOutQuint, InSine, OutSine, InOutSine, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
           Linear, Spring, InBounce, OutBounce, InOutBounce, InBack, OutBack, InOutBack, InElastic, OutElastic,
           InOutElastic);

// The share of the way that is done at progress t. Linear and Spring clamp t to 0 to 1, the others carry their formula
// on beyond it. The exponential ones miss their flat end by 1/1024. What is no member counts as Linear.
float Eased(Ease ease, float t);

}  // namespace engine
