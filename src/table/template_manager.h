#pragma once

#include <queue>

#include "engine/system/json.h"
#include "foundation/core/singletons.h"
#include "table/template_types.h"

struct TemplateRequest {
    using Initializer = std::function<void(SceneObject&)>;

    eTemplateTypes TemplateType{};
    Vec3 Position;
    Quat Rotation;
    Initializer InitializeMethod;  // may be empty
};

// The name under which each type's template is registered.
struct TemplateDatabase {
    const std::vector<std::string>& Templates() const { return templates; }

    std::vector<std::string> templates;
    JSON_FIELDS(templates)
};

// Collects the screen states' requests for their views, which are all built at one point of a game's start.
class TemplateManager : public Singleton<TemplateManager> {
public:
    TemplateManager();

    void RequestTemplate(eTemplateTypes type, TemplateRequest::Initializer initialize);
    void RequestTemplate(eTemplateTypes type, Vec3 position, Quat rotation, TemplateRequest::Initializer initialize);
    bool HasTemplate(eTemplateTypes type) const { return Templates::Has(PathOf(type)); }
    // None if nothing is registered under the type's name.
    Ref<SceneObject> RequestTemplateImmediate(eTemplateTypes type) const;
    Ref<SceneObject> RequestTemplateImmediate(eTemplateTypes type, Vec3 position, Quat rotation) const;

    // Oldest first, and also those that arrive meanwhile. A missing template is logged and passed over.
    void ServeRequests();

private:
    const std::string& PathOf(eTemplateTypes type) const {
        return templateDatabase.Templates().at(static_cast<int>(type));
    }

    const TemplateDatabase& templateDatabase;
    std::queue<TemplateRequest> TemplateRequests;
};
