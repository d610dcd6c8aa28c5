#pragma once

#include "engine/ui/canvas.h"

struct ItemPromoModel;

// The carousel of promotion cards. It stands still, on the first card that is active.
class ScrollRectSnapCs : public Component {
public:
    // The cards hang in a column from the top of `content`, the child of `window`, which shows one of them.
    static ScrollRectSnapCs& AddTo(SceneObject& /*tile*/, SceneObject& window, SceneObject& /*content*/) {
        window.Add<Mask>();
        return window.Add<ScrollRectSnapCs>();
    }

    void Init(const std::vector<std::shared_ptr<ItemPromoModel>>& /*sortedModels*/) {}
};
