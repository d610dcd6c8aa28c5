/*
 * Turns template types into scene objects, either at once or through a queue. Both queueing
 * overloads end in one push; ServeRequests later builds each entry by the immediate path and hands
 * the object to the request's initializer.
 */
#include "table/template_manager.h"

#include "engine/system/assets.h"

TemplateManager::TemplateManager() : templateDatabase(Assets::Load<TemplateDatabase>("templates")) {}

void TemplateManager::RequestTemplate(eTemplateTypes type, TemplateRequest::Initializer initialize) {
    // ServeRequests sets a place on whatever it builds, so a request without one gets the default
    // position and rotation.
    RequestTemplate(type, {}, {}, std::move(initialize));
}

void TemplateManager::RequestTemplate(eTemplateTypes type, Vec3 position, Quat rotation,
                                      TemplateRequest::Initializer initialize) {
    TemplateRequests.push({type, position, rotation, std::move(initialize)});
}

Ref<SceneObject> TemplateManager::RequestTemplateImmediate(eTemplateTypes type) const {
    return Templates::Instantiate(PathOf(type));
}

Ref<SceneObject> TemplateManager::RequestTemplateImmediate(eTemplateTypes type, Vec3 position, Quat rotation) const {
    const Ref<SceneObject> object = RequestTemplateImmediate(type);
    if (object) {
        object->SetWorldPosition(position);
        object->SetWorldRotation(rotation);
    }
    return object;
}

void TemplateManager::ServeRequests() {
    while (!TemplateRequests.empty()) {
        // Taken out and popped before its initializer runs, since that may push further requests.
        const TemplateRequest request = std::move(TemplateRequests.front());
        TemplateRequests.pop();
        const auto object = RequestTemplateImmediate(request.TemplateType, request.Position, request.Rotation);
        if (!object) {
            Log::Error(" request " + EnumName(request.TemplateType));
        } else if (request.InitializeMethod) {
            request.InitializeMethod(*object);
        }
    }
}
