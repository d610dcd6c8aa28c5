/*
 * Raises an object's canvas, which it must have, above whatever took an order before it.
 */
#include "ui/widgets/layer_order_tracker.h"

#include "engine/ui/canvas.h"

void LayerOrderTracker::BringToFront(SceneObject& object, Ref<Camera> camera) {
    Canvas& canvas = *object.Get<Canvas>();
    canvas.sortingOrder = NextOrderInLayer();
    canvas.camera = camera ? camera : Ref(Camera::Main());
    object.SetAsLastSibling();
}
