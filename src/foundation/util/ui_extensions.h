#pragma once

#include "engine/core.h"

namespace engine {
class Button;
class Image;
class ScrollView;
}  // namespace engine

struct MyExtensions {
    // `x` counts from the content's left edge. Content that is no wider than the view stays at 0.
    static void SetHorizontalOffset(ScrollView& scrollRect, float x);
    static float HorizontalOffsetForCenter(const ScrollView& scrollRect, float x);  // normalised, not clamped
    static void CenterOnHorizontalPosition(ScrollView& scrollRect, float x);
    static void CenterOnChild(ScrollView& scrollRect, const SceneObject& child);

    // The anchored position that puts `to` over `from`.
    static Vec2 switchToRectTransform(const SceneObject& from, const SceneObject& to);
    // Its pivot in its parent's space.
    static Vec2 LocalCenter(const SceneObject& rt) { return rt.Parent()->FromWorld(rt.WorldPosition()).XY(); }

    // Depth first, the node itself first, inactive ones too.
    template <class T>
    static Ref<T> FindFirstChildComponent(const SceneObject& node) {
        return node.GetBelow<T>(Among::All);
    }

    template <class Collection, class Handler>
    static Collection& Each(Collection& collection, Handler handler) {
        for (auto&& element : collection) handler(element);
        return collection;
    }
    // Also visits what the handler appends; so it gets a copy of each element.
    template <class List, class Handler>
    static void ForEach(const List& list, Handler handler) {
        for (std::size_t i = 0; i < list.size(); ++i) handler(typename List::value_type(list[i]));
    }
};

struct ImageExtensions {
    // A picture that doesn't exist is logged, and leaves the image without one.
    static void SetSprite(Image& image, const std::string& resourcePath);
};

struct ButtonExtensions {
    // A button that has gone is logged.
    static void TrySetInteractable(const Ref<Button>& btn, bool value);
};

struct AssetBundleExtensions {
    // The first of a bundle's paths that contains the name, in any letter case.
    static std::optional<std::string> FindAssetPath(std::span<const std::string> assetPaths,
                                                    std::optional<std::string_view> name);
    static bool HasAsset(std::span<const std::string> assetPaths, std::optional<std::string_view> name) {
        return FindAssetPath(assetPaths, name).has_value();
    }
};

struct SceneObjectCreator {
    // Without a name the object is named after the class.
    template <class T>
    static T& AddComponentToNewObject(const std::string& objectName = "") {
        return SceneObject::Create(objectName.empty() ? TypeName<T>() : objectName).template Add<T>();
    }
};
