#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/scene_object.h"

namespace engine {

// Registers a function that builds a scene below one root object. The latest registration of a name wins.
class Scene {
public:
    Scene(std::string name, SceneObject::Builder build);
    Scene(const Scene&) = delete;
    ~Scene();

private:
    friend class Scenes;
    std::string _name;
    SceneObject::Builder _build;
};

class Scenes {
public:
    static bool Has(std::string_view name);
    static std::vector<std::string> Names();
    static const std::string& CurrentName();

    // The next frame begins by ending every object that isn't kept across loads, and building the new scene. `loaded`
    // comes in that frame, after the first frames. A later load in the same frame takes this one's place, and its
    // callback with it. An unknown name is logged and changes nothing.
    static void Load(std::string name, Callback loaded = {});
    // Takes back a load that hasn't happened yet.
    static void CancelLoad();
    // A load that doesn't happen until it is released.
    static void LoadHeld(std::string name, Callback loaded = {});
    static void ReleaseHeldLoad();

    // The name of a scene that has just been built and woken.
    static Event<const std::string&>& OnLoaded();

private:
    friend class Program;
    static const Scene* Find(std::string_view name);
    static void ChangeIfDue();
    static void ReportLoaded();
};

}  // namespace engine
