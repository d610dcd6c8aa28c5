#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/scene_object.h"

namespace engine {

// Registers a function that builds an object, under its ids and resource paths. It stands beside the view it builds:
//     const Template confirmation({"idConfirmationDialog", "Prefabs/ConfirmDialog"}, BuildConfirmationDialog);
class Template {
public:
    Template(std::string name, SceneObject::Builder build);
    Template(std::initializer_list<std::string_view> names, SceneObject::Builder build);
    Template(const Template&) = delete;
    ~Template();

    const std::vector<std::string>& Names() const { return _names; }

private:
    friend class Templates;
    std::vector<std::string> _names;
    SceneObject::Builder _build;
};

class Templates {
public:
    static bool Has(std::string_view name);
    static std::vector<std::string> Names();  // the first name of each, sorted

    // Built and awake when this returns. None if there is no such template.
    static Ref<SceneObject> Instantiate(std::string_view name, Ref<SceneObject> parent = nullptr);
    // The component T of the new object's root, or none.
    template <class T>
    static Ref<T> Instantiate(std::string_view name, Ref<SceneObject> parent = nullptr) {
        const Ref<SceneObject> object = Instantiate(name, std::move(parent));
        return object ? object->Get<T>() : nullptr;
    }
};

}  // namespace engine
