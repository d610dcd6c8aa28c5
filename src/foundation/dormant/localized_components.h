#pragma once

#include "engine/core.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

// Shows what a key stands for, and follows the locale while it is active. Without a target it takes its own object's.
class LocalizedComponent : public Component {
public:
    explicit LocalizedComponent(std::string key = {}) : key(std::move(key)) {}

    void OnActivated() override;
    void OnDeactivated() override;
    void SetKey(const std::string& newKey);
    virtual void Localize() = 0;

protected:
    std::string key;
};

// Without a key, the label's text is the key.
class LocalizedText : public LocalizedComponent {
public:
    using LocalizedComponent::LocalizedComponent;
    void OnActivated() override;
    void Localize() override;

    Ref<Label> textLabel;
};

// Keeps its picture when the key has none.
class LocalizedImage : public LocalizedComponent {
public:
    using LocalizedComponent::LocalizedComponent;
    void OnActivated() override;
    void Localize() override;

    Ref<engine::Image> Image;
};

// Pictures on the table are images too.
using LocalizedSpriteRenderer = LocalizedImage;
