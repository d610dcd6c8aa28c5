#include "ui/dialogs/template_registry.h"

#include "foundation/logging/log_utils.h"

void TemplateRegistry::ValidateTemplates() {
    auto& known = Instance()._templateByName;
    if (known) return;
    known.emplace();
    for (const std::string& name : Templates::Names())
        if (name.starts_with("id")) known->insert(name);
    LogUtils::Log("Initialize Validate Prefab", "red");
}

bool TemplateRegistry::Contains(const std::string& name) {
    ValidateTemplates();
    return Instance()._templateByName->contains(name);
}

void TemplateRegistry::NoteRequest(const std::string& name, bool found, const std::type_info& wanted) {
    if (Contains(name)) return;
    Log::Info("Dynamically loading " + name + " - probably a Dovrane prefab via path");
    if (found) {
        Instance()._templateByName->insert(name);
    } else {
        Log::Error("Failed to load " + name + " with the expected component: " + TypeName(wanted));
    }
}
