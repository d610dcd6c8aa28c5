#pragma once

#include "engine/core.h"
#include "engine/motion/tween.h"

// The side that is free of a notch.
enum class TypeSafeArea { none, left, right };

// Watches for a notch, and moves the side seats' cards out of its way.
class SafeAreaController : public Component {
public:
    static inline Global<Ref<SafeAreaController>> inst;
    static constexpr Vec2 kLeftAtRest{-60, 50}, kRightAtRest{60, 50};

    SafeAreaController(Ref<SceneObject> left, Ref<SceneObject> right)
        : leftCardContainer2d(std::move(left)), rightCardContainer2d(std::move(right)) {}

    void OnCreated() override { inst = this; }
    void OnFirstFrame() override;

    TypeSafeArea currentTypeSafeArea() const { return _currentTypeSafeArea; }
    void SetCurrentTypeSafeArea(TypeSafeArea type);  // only a change is announced
    void HardUpdate() const { actionTypeSafeArea.Invoke(_currentTypeSafeArea); }
    void ClearAllTween();

    Event<TypeSafeArea> actionTypeSafeArea;
    bool useDebug = false;
    TypeSafeArea debugTypeSafeArea = TypeSafeArea::none;

private:
    Routine Watch();
    void PlaceHolders(TypeSafeArea type);

    Ref<SceneObject> leftCardContainer2d, rightCardContainer2d;
    Rect lastSafeRect;
    TypeSafeArea _currentTypeSafeArea = TypeSafeArea::none;
    std::vector<Tween> listTween;
};
