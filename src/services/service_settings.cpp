#include "services/service_settings.h"

#include "engine/core.h"
#include "engine/system/assets.h"
#include "engine/system/files.h"

namespace services {
namespace {

// Throws JsonError unless whoever reads the shipped value can read the other too.
void RequireKindOf(const Json& shipped, const Json& own) {
    if (shipped.IsText()) own.As<std::string>();
    if (shipped.IsBool()) own.As<bool>();
    if (shipped.IsNumber()) own.As<double>();
    if (shipped.IsList()) own.Items();
}

void Overlay(Json& shipped, const Json& own, const std::string& place) {
    try {
        if (shipped.IsObject()) {
            for (const auto& [name, value] : own.Members())
                Overlay(shipped.Members()[name], value, Format("{0}: {1}", place, name));
        } else {
            RequireKindOf(shipped, own);
            shipped = own;
        }
    } catch (const JsonError& error) {
        Log::Error(Format("{0} is ignored: {1}", place, error.what()));
    }
}

struct Settings {
    Settings() {
        const Files::Path own = Files::PathOf(Folder::Persistent, "services.json");
        const std::optional<std::string> text = Files::Read(own);
        if (!text) return;
        try {
            Overlay(all, Json::Parse(*text), own.string());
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
