/*
 * Tells squarer windows from long ones: 4:3 counts as low, 16:9 does not.
 */
#include "foundation/core/constants.h"

bool Constants::isLowAspectRatio() { return Screen::Aspect() <= 1.5f; }
