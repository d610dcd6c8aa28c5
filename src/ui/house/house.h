#pragma once

// What a template needs. The rarer pieces are in controls.h and card_picture.h.

#include "engine/ui/layout.h"
#include "ui/house/dialog.h"
#include "ui/house/sample.h"
