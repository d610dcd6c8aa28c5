#include "engine/core/templates.h"

namespace engine {
namespace {

std::vector<const Template*>& RegisteredTemplates() {
    static std::vector<const Template*> templates;
    return templates;
}

// The latest registration wins, so that a test can put its own in the place of the game's for a while.
const Template* Find(std::string_view name) {
    for (auto it = RegisteredTemplates().rbegin(); it != RegisteredTemplates().rend(); ++it)
        if (std::ranges::find((*it)->Names(), name) != (*it)->Names().end()) return *it;
    return nullptr;
}

}  // namespace

Template::Template(std::string name, SceneObject::Builder build)
    : Template({std::string_view(name)}, std::move(build)) {}

Template::Template(std::initializer_list<std::string_view> names, SceneObject::Builder build)
    : _names(names.begin(), names.end()), _build(std::move(build)) {
    RegisteredTemplates().push_back(this);
}

Template::~Template() { std::erase(RegisteredTemplates(), this); }

bool Templates::Has(std::string_view name) { return Find(name) != nullptr; }

std::vector<std::string> Templates::Names() {
    std::vector<std::string> names;
    for (const Template* registered : RegisteredTemplates()) names.push_back(registered->Names().front());
    std::ranges::sort(names);
    return names;
}

Ref<SceneObject> Templates::Instantiate(std::string_view name, Ref<SceneObject> parent) {
    const Template* found = Find(name);
    if (!found) return nullptr;
    return SceneObject::Build(std::string(name.substr(name.rfind('/') + 1)), std::move(parent), found->_build);
}

}  // namespace engine
