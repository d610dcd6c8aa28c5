#pragma once

#include "engine/core.h"

// Makes the object that carries a manager, unless `shared` says that there is one.
template <class T>
void CreateManagerOnce(const Ref<T>& shared) {
    if (shared) {
        Log::Warning(TypeName<T>() +
                     " being asked to create after being created - this is perhaps a symptom of something wrong with "
                     "loading");
    } else {
        SceneObject::Create(TypeName<T>()).template Add<T>();
    }
}
