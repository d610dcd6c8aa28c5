/*
 * Polls the safe area once a second and slides the side containers over one second when the free
 * side changes.
 */
#include "table/safe_area_controller.h"

#include "foundation/core/constants.h"

void SafeAreaController::OnFirstFrame() {
    if (useDebug || std::abs(Screen::SafeArea().Width() - Screen::Width()) > Constants::floatZero)
        StartRoutine(Watch());
    // Subscribed before HardUpdate, so the containers get the present side as well as later
    // changes.
    actionTypeSafeArea.Add(this, &SafeAreaController::PlaceHolders);
    HardUpdate();
}

Routine SafeAreaController::Watch() {
    for (;;) {
        co_await Seconds{1};
        const Rect currentSafeRect = Screen::SafeArea();
        if (currentSafeRect == lastSafeRect && !useDebug) continue;
        lastSafeRect = currentSafeRect;
        // A safe area starting at x = 44 has its notch on the left, so the right side is free.
        const TypeSafeArea freeSide = currentSafeRect.min.x > 0 ? TypeSafeArea::right : TypeSafeArea::left;
        SetCurrentTypeSafeArea(useDebug ? debugTypeSafeArea : freeSide);
    }
}

void SafeAreaController::SetCurrentTypeSafeArea(TypeSafeArea type) {
    if (std::exchange(_currentTypeSafeArea, type) != type) HardUpdate();
}

void SafeAreaController::ClearAllTween() {
    for (const Tween& tween : std::exchange(listTween, {})) tween.Kill();
}

void SafeAreaController::PlaceHolders(TypeSafeArea type) {
    constexpr Vec2 kMovedIn{0, 50};
    ClearAllTween();
    if (type == TypeSafeArea::none) return;
    // With left free, the left container goes to x = -60 and the right one to 0.
    listTween = {Tween::Move(leftCardContainer2d, type == TypeSafeArea::left ? kLeftAtRest : kMovedIn, 1),
                 Tween::Move(rightCardContainer2d, type == TypeSafeArea::right ? kRightAtRest : kMovedIn, 1)};
}
