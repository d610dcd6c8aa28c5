#include "foundation/core/constants.h"

#include "foundation/core/app_controller.h"

bool Constants::isLowAspectRatio() {
    if (!std::exchange(*haveAspectRatio, true) || AppController::IsDebug()) aspectRatio = Screen::Aspect();
    return *aspectRatio <= 1.5f;
}
