#pragma once

#include <set>

#include "foundation/core/singletons.h"

// Makes dialogs, windows and list items by name. A name is an id, such as "idErrorCanvas", or else a resource path;
// either way it is the name under which a Template is registered.
class TemplateRegistry : public SceneSingleton<TemplateRegistry> {
public:
    // Lists the ids, once.
    static void ValidateTemplates();
    // True for the ids, and for the paths that have been loaded.
    static bool Contains(const std::string& name);

    // None if there is no such template, or its root has no T.
    template <class T>
    static Ref<T> GetNewObjectByType(const std::string& name, Ref<SceneObject> parent = nullptr) {
        const Ref<SceneObject> object = Templates::Instantiate(name, std::move(parent));
        const Ref<T> component = object ? object->Get<T>() : nullptr;
        if (object && !component) object->Destroy();
        NoteRequest(name, bool(component), typeid(T));
        return component;
    }

private:
    static void NoteRequest(const std::string& name, bool found, const std::type_info& wanted);

    std::optional<std::set<std::string>> _templateByName;
};
