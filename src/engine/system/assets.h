#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/system/json.h"

namespace engine {

// The data that the game comes with: "Rules/Hearts" is the file assets/data/Rules/Hearts.json.
class Assets {
public:
    // Read on first use; from then on the same object until the program ends, so its address is its identity. T is
    // anything that Json reads, Json too. If it has an OnLoaded(), that is called once, and may load other assets.
    // A missing or faulty file throws a JsonError that names file, key and expected form.
    template <class T>
    static const T& Load(std::string_view path) {
        const Maker make = [](const Json& json) -> std::shared_ptr<const void> {
            auto asset = std::make_shared<T>();
            json.ReadInto(*asset, {.typeNames = true});
            if constexpr (requires { asset->OnLoaded(); }) asset->OnLoaded();
            return asset;
        };
        return *static_cast<const T*>(Load(path, typeid(T), make));
    }
    // Null where there is no such file. The path may come from outside.
    template <class T>
    static const T* Find(std::string_view path) {
        return Exists(path) ? &Load<T>(path) : nullptr;
    }
    static bool Exists(std::string_view path);

    // A file below assets/data/ as it is, named with its ending. Throws std::runtime_error if it is missing.
    static std::string ReadText(std::string_view name);

private:
    using Maker = std::shared_ptr<const void> (*)(const Json&);
    static const void* Load(std::string_view path, const std::type_info& type, Maker make);
};

}  // namespace engine
