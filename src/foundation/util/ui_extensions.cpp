/*
 * Helpers for scroll views, anchored positions, pictures, buttons and asset paths. To centre a
 * child, its middle is measured from the content's left edge, half the view's width is taken off,
 * and the rest is divided by the hidden width. SetHorizontalOffset clamps that result and applies
 * it.
 */
#include "foundation/util/ui_extensions.h"

#include "engine/system/files.h"
#include "engine/system/unicode.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"

namespace {

float ViewWidth(const ScrollView& view) { return view.Object().Size().x; }

// Content 1000 wide in a view of 400 hides 600, so an x of 150 gives 0.25. With nothing hidden, 0
// avoids a division by zero or by a negative width.
float Normalised(const ScrollView& view, float x) {
    const float hidden = view.Content()->Size().x - ViewWidth(view);
    return hidden > 0 ? x / hidden : 0;
}

}  // namespace

void MyExtensions::SetHorizontalOffset(ScrollView& scrollRect, float x) {
    scrollRect.SetNormalizedPosition(Horizontal, Clamp01(Normalised(scrollRect, x)));
}

float MyExtensions::HorizontalOffsetForCenter(const ScrollView& scrollRect, float x) {
    return Normalised(scrollRect, x - ViewWidth(scrollRect) / 2);
}

void MyExtensions::CenterOnHorizontalPosition(ScrollView& scrollRect, float x) {
    // To centre 500 in a view 400 wide, the view's left edge goes to 300.
    SetHorizontalOffset(scrollRect, x - ViewWidth(scrollRect) / 2);
}

void MyExtensions::CenterOnChild(ScrollView& scrollRect, const SceneObject& child) {
    // Only a direct child of the content is accepted; for a deeper one the view stays where it is.
    if (child.Parent() != scrollRect.Content()) return Log::Error("Invalid child object specified");
    const SceneObject& content = *scrollRect.Content();
    const float centre = content.FromWorld(child.ToWorld(child.LocalRect().Centre())).x;
    // Local coordinates needn't start at the left edge: with a min.x of -500, a centre at 100 lies
    // 600 from it.
    CenterOnHorizontalPosition(scrollRect, centre - content.LocalRect().min.x);
}

Vec2 MyExtensions::switchToRectTransform(const SceneObject& from, const SceneObject& to) {
    return to.AnchoredPosition() + to.FromWorld(from.WorldPosition()).XY();
}

void ImageExtensions::SetSprite(Image& image, const std::string& resourcePath) {
    const std::string file = "art/" + resourcePath + ".svg";
    // The path is checked first, so one that leads outside is never looked up and counts as
    // missing.
    const bool exists = Files::StaysInside(file) && Files::Exists(Files::PathOf(Folder::Assets, file));
    if (!exists) Log::Error(Format("the picture \"{0}\" is missing", resourcePath));
    image.sprite = exists ? Sprite(resourcePath) : Sprite();
}

void ButtonExtensions::TrySetInteractable(const Ref<Button>& btn, bool value) {
    Guard("TrySetInteractable", [&] { btn->SetInteractable(value); });
}

std::optional<std::string> AssetBundleExtensions::FindAssetPath(std::span<const std::string> assetPaths,
                                                                std::optional<std::string_view> name) {
    if (!name) return std::nullopt;
    const std::string wanted = Unicode::ToUpper(*name);
    // The whole path is searched, so a folder's name can match as well as a file's.
    for (const std::string& path : assetPaths)
        if (Contains(Unicode::ToUpper(path), wanted)) return path;
    return std::nullopt;
}
