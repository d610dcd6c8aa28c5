#include "engine/core/scenes.h"

#include <optional>

#include "engine/core/global.h"
#include "engine/core/world.h"

namespace engine {
namespace {

std::vector<const Scene*>& RegisteredScenes() {
    static std::vector<const Scene*> scenes;
    return scenes;
}

struct Request {
    std::string name;
    Callback loaded;
};

struct Loader {
    std::string current;
    std::optional<Request> next, held;
    Callback toReport;
    Event<const std::string&> onLoaded;
};
Global<Loader> loader;

}  // namespace

Scene::Scene(std::string name, SceneObject::Builder build) : _name(std::move(name)), _build(std::move(build)) {
    RegisteredScenes().push_back(this);
}

Scene::~Scene() { std::erase(RegisteredScenes(), this); }

const Scene* Scenes::Find(std::string_view name) {
    const auto found = std::ranges::find(RegisteredScenes().rbegin(), RegisteredScenes().rend(), name, &Scene::_name);
    return found == RegisteredScenes().rend() ? nullptr : *found;
}

bool Scenes::Has(std::string_view name) { return Find(name) != nullptr; }

std::vector<std::string> Scenes::Names() {
    std::vector<std::string> names;
    for (const Scene* scene : RegisteredScenes()) names.push_back(scene->_name);
    std::ranges::sort(names);
    return names;
}

const std::string& Scenes::CurrentName() { return loader->current; }
Event<const std::string&>& Scenes::OnLoaded() { return loader->onLoaded; }

void Scenes::Load(std::string name, Callback loaded) {
    if (!Has(name)) return Log::Error("there is no scene \"" + name + "\"");
    loader->next = Request{std::move(name), std::move(loaded)};
}

void Scenes::CancelLoad() { loader->next.reset(); }

void Scenes::LoadHeld(std::string name, Callback loaded) { loader->held = Request{std::move(name), std::move(loaded)}; }

void Scenes::ReleaseHeldLoad() {
    if (auto held = std::exchange(loader->held, std::nullopt)) Load(std::move(held->name), std::move(held->loaded));
}

void Scenes::ChangeIfDue() {
    auto request = std::exchange(loader->next, std::nullopt);
    const Scene* scene = request ? Find(request->name) : nullptr;
    if (!scene) return;

    World::Current().Unload(false);
    World::Current().Sweep();
    loader->current = request->name;
    loader->toReport = std::move(request->loaded);
    Guard("building the scene " + request->name, [&] { SceneObject::Build(request->name, nullptr, scene->_build); });
    loader->onLoaded.InvokeGuarded("a handler of a scene load", request->name);
}

void Scenes::ReportLoaded() {
    if (const Callback loaded = std::exchange(loader->toReport, nullptr)) Guard("the callback of a scene load", loaded);
}

}  // namespace engine
