#pragma once

#include "engine/core.h"

// Makes dialogs, windows and list items by name.
class TemplateRegistry : public Component {
public:
    // None if there is no such template, or its root has no T.
    template <class T>
    static Ref<T> GetNewObjectByType(const std::string& name) {
        return Templates::Instantiate<T>(name);
    }
};
