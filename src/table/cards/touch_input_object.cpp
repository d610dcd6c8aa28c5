/*
 * Switches an object's touch box on or off; without a box the call does nothing.
 */
#include "table/cards/touch_input_object.h"

#include "table/so_controller.h"

void TouchInputObject::EnableTouch(bool enable) {
    if (inputCollider) inputCollider->SetEnabled(enable && SOController::inst().globalGameValue.show3dCards);
}
