#include "services/service_settings.h"

#include "engine/core.h"
#include "engine/system/assets.h"
#include "engine/system/files.h"

namespace services {
namespace {

void Overlay(Json& base, const Json& over) {
    if (!base.IsObject()) {
        base = over;
        return;
    }
    for (const auto& [name, value] : over.Members()) Overlay(base.Members()[name], value);
}

struct Settings {
    Settings() {
        const Files::Path own = Files::PathOf(Folder::Persistent, "services.json");
        const std::optional<std::string> text = Files::Read(own);
        if (!text) return;
        try {
            Json merged = all;
            Overlay(merged, Json::Parse(*text));
            all = std::move(merged);
        } catch (const JsonError& error) {
            Log::Error(Format("{0} is ignored: {1}", own.string(), error.what()));
        }
    }

    Json all = Assets::Load<Json>("services");
};

Global<Settings> settings;

}  // namespace

const Json& SettingsOf(std::string_view service) { return settings->all[service]; }

}  // namespace services
