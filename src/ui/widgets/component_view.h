#pragma once

#include "engine/core.h"

class IView {
public:
    Event<> OnViewDestroy;
};

// A view that can be an element of a list.
class IChildView : public virtual IView {
public:
    virtual float GetWidth() const = 0;
    virtual void DestroyView() = 0;
};

class ComponentView : public Component, public virtual IView {
public:
    void OnDestroyed() override { OnViewDestroy.Invoke(); }
};

// A list's child views are placed below its object.
class ListView : public ComponentView {};
