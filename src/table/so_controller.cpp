/*
 * Loads the assets by name; the styles are held by reference, the global values as a member of its
 * own.
 */
#include "table/so_controller.h"

#include "engine/system/assets.h"

SOController::SOController()
    : styleCards(Assets::Load<StyleCards>("card_style_3d")),
      styleCards2D(Assets::Load<StyleCards2D>("card_style_2d")),
      globalGameValue(Assets::Load<GlobalGameValue>("global_values")) {}
