/*
 * Runs the layouts in each frame's layout step, in repeated passes, until a pass changes nothing
 * or the limit is reached. Each layout digests what it depends on and applies itself when the
 * digest differs from the one kept after its last run. Sizes set by one layout are inputs of
 * others, which is how a change spreads through the tree. The groups share helpers that measure
 * and align children; a fitter gives its object the size that its content asks for.
 */
#include "engine/ui/layout.h"

#include <bit>

#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace engine {
namespace {

// A change travels at least one level up or down in each pass. Layouts that fight each other are left at that.
constexpr int kMostPasses = 16;

// A layout enters on its first activation and stays while it is switched off; ApplyIfChanged
// passes over it then.
Global<std::vector<Ref<Layout>>> layouts;

// A disabled element counts as none at all.
const LayoutElement* ElementOf(const SceneObject& object) {
    const LayoutElement* element = object.Get<LayoutElement>().Get();
    return element && element->Enabled() ? element : nullptr;
}

bool TakesPart(const SceneObject& child) {
    if (!child.ActiveSelf()) return false;
    const LayoutElement* element = ElementOf(child);
    return !element || !element->ignored;
}

float FlexibleShare(const SceneObject& child) {
    const LayoutElement* element = ElementOf(child);
    return element ? element->flexible : 0;
}

float WantedLength(const SceneObject& child, Axis axis) {
    const LayoutElement* element = ElementOf(child);
    return element && element->preferredSize[axis] >= 0 ? element->preferredSize[axis] : child.Size()[axis];
}

// Along a line, the size that a flexible child has is what it was given, not what it needs.
float NeededLength(const SceneObject& child, Axis axis) {
    // Counting the given size as a need would keep a flexible child from shrinking again. With
    // nothing asked, the -1 becomes 0. A share above 0 implies that there is an element, so the
    // pointer is not null here.
    return FlexibleShare(child) > 0 ? std::max(ElementOf(child)->preferredSize[axis], 0.0f) : WantedLength(child, axis);
}

}  // namespace

struct LayoutStep {
    // By index: applying a layout may activate another.
    static void Settle(const std::vector<Ref<Layout>>& all) {
        bool changed = true;
        for (int pass = 0; changed && pass < kMostPasses; ++pass) {
            changed = false;
            for (std::size_t i = 0; i < all.size(); ++i)
                if (Layout* layout = all[i].Get()) changed |= layout->ApplyIfChanged();
        }
    }
    static void Run() {
        // Entries are removed here, before the passes begin; Settle itself just skips those that
        // have become empty.
        std::erase(*layouts, nullptr);
        Settle(*layouts);
    }
};

const FrameStep layoutStep(Phase::Layout, LayoutStep::Run);

void Layout::RebuildNow(SceneObject& root) {
    const std::vector<Ref<Layout>> below = root.GetAllBelow<Layout>();
    // Without a digest each layout counts as changed, so every enabled and active one is applied
    // at least once.
    for (const Ref<Layout>& layout : below) layout->_applied.reset();
    LayoutStep::Settle(below);
}

void Layout::OnActivated() {
    // Makes the next pass apply it even if all its inputs are as before.
    _applied.reset();
    if (!std::exchange(_listed, true)) layouts->emplace_back(this);
}

bool Layout::ApplyIfChanged() {
    if (!Enabled() || !Object().ActiveInHierarchy()) return false;
    const auto inputs = [this] {
        Digest digest;
        DigestInputs(digest);
        return digest;
    };
    // An empty `_applied` equals no digest. The references are checked because a new child may
    // have the address of a destroyed one.
    if (_applied == inputs() && std::ranges::all_of(_arranged, &Ref<SceneObject>::Get)) return false;
    Apply();
    // Digested again, since Apply may have changed the very sizes that are inputs. Keeping the
    // earlier digest would make the layout look changed in the next pass.
    _applied = inputs();
    _arranged.clear();
    for (SceneObject* child : Object().ChildSpan())
        if (TakesPart(*child)) _arranged.emplace_back(child);
    return true;
}

void Layout::Digest::Mix(float value) { MixBits(std::bit_cast<std::uint32_t>(value)); }
// The result depends on the order of the values, so swapping two children shows. Adding 1 lets a
// zero count too: mixing 0 into a state of 0 gives 1.
void Layout::Digest::MixBits(std::uint64_t bits) { _bits = std::rotl((_bits ^ bits) * 0x9E3779B97F4A7C15, 29) + 1; }

bool LayoutGroup::IsArranged(const SceneObject* child) { return TakesPart(*child); }

Rect LayoutGroup::Inner() const {
    const Rect rect = Object().LocalRect();
    return {rect.min + Vec2(padding.left, padding.bottom), rect.max - Vec2(padding.right, padding.top)};
}

float LayoutGroup::LineLength(Axis axis, float gap, Measure measure) const {
    // Starts one gap short, since the loop adds a gap after every child: three of 50 with a gap of
    // 10 give 170. Without children the result is -gap, which callers must allow for.
    float length = -gap;
    for (const SceneObject* child : Arranged()) length += measure(*child, axis) + gap;
    return length;
}

void LayoutGroup::LineUp(Axis axis, float start, float direction, float gap, Measure measure) const {
    for (SceneObject* child : Arranged()) {
        const float length = measure(*child, axis);
        // Going up, `start` is the child's low edge; going down, its high edge. From 100 downwards
        // with a gap of 10, lengths of 30 and 20 cover 70 to 100 and 40 to 60.
        Align(*child, axis, length, direction > 0 ? 0 : 1, start);
        start += direction * (length + gap);
    }
}

void LayoutGroup::Align(SceneObject& child, Axis axis, float length, float fraction, float at) {
    Vec2 position = child.LocalPosition().XY();
    // The position is that of the pivot. A child 40 long with its pivot at 0.5 and its low edge
    // (fraction 0) wanted at 10 goes to 30.
    position[axis] = at + (child.Pivot()[axis] - fraction) * length;
    child.SetLocalPosition(position);
}

void LayoutGroup::AlignAll(Axis axis, float fraction, float at) const {
    for (SceneObject* child : Arranged()) Align(*child, axis, OwnLength(*child, axis), fraction, at);
}

void LayoutGroup::DigestInputs(Digest& digest) const {
    digest.Add(Object().Size(), Object().Pivot(), padding.left, padding.right, padding.top, padding.bottom);
    // Positions are left out, so moving a child does not set off a layout. Adding, removing or
    // reordering children does, through their addresses.
    for (const SceneObject* child : Arranged()) {
        digest.Add(child, child->Size(), child->Pivot());
        if (const LayoutElement* element = ElementOf(*child)) digest.Add(element->preferredSize, element->flexible);
    }
}

Vec2 LinearLayout::ContentSize() const {
    Vec2 size;
    // Built on needs, not on present sizes, so that room once handed to flexible children does not
    // count as content.
    size[_axis] = std::max(0.0f, LineLength(_axis, spacing, NeededLength));
    for (const SceneObject* child : Arranged())
        size[Across()] = std::max(size[Across()], WantedLength(*child, Across()));
    return size + Vec2(padding.Along(Horizontal), padding.Along(Vertical));
}

void LinearLayout::DigestInputs(Digest& digest) const {
    LayoutGroup::DigestInputs(digest);
    digest.Add(spacing, alignment, static_cast<float>(stretchAcross));
}

void LinearLayout::Apply() {
    // Has to come first: the line below is measured by the sizes that the children have now.
    SizeChildren();
    const Vec2 at = Inner().At(alignment);
    const float length = LineLength(_axis, spacing), low = at[_axis] - length * alignment[_axis];
    if (_axis == Horizontal) {
        LineUp(_axis, low, 1, spacing);
    } else {
        // A column starts at its upper end, so that the first child is on top.
        LineUp(_axis, low + length, -1, spacing);
    }
    AlignAll(Across(), alignment[Across()], at[Across()]);
}

void LinearLayout::SizeChildren() const {
    const Vec2 room = Inner().Size();
    // In a room of 310 with gaps of 10, a fixed child of 90 and two flexible ones that ask for
    // nothing leave 200; shares of 1 and 3 make that 50 and 150. If the needs exceed the room,
    // nothing is spare and the children stick out rather than shrink.
    const float spare = std::max(0.0f, room[_axis] - LineLength(_axis, spacing, NeededLength));
    float shares = 0;
    for (const SceneObject* child : Arranged()) shares += FlexibleShare(*child);
    for (SceneObject* child : Arranged()) {
        const float extra = shares > 0 ? spare * FlexibleShare(*child) / shares : 0;
        child->SetSize(_axis, NeededLength(*child, _axis) + extra);
        child->SetSize(Across(), stretchAcross ? room[Across()] : WantedLength(*child, Across()));
    }
}

Vec2 GridLayout::ContentSize() const { return BlockSize() + Vec2(padding.Along(Horizontal), padding.Along(Vertical)); }

void GridLayout::DigestInputs(Digest& digest) const {
    LayoutGroup::DigestInputs(digest);
    digest.Add(cellSize, spacing, static_cast<float>(columns), alignment);
}

void GridLayout::Apply() {
    // Steps from the aligned point to the block's corner: aligned to the top centre, a block 200
    // wide begins 100 to the left of it.
    const Vec2 topLeft = Inner().At(alignment) + BlockSize() * (anchor::TopLeft - alignment);
    const Vec2 pitch = cellSize + spacing;
    const int perRow = ColumnCount();
    int index = 0;
    for (SceneObject* child : Arranged()) {
        const auto [row, column] = std::div(index++, perRow);
        child->SetSize(cellSize);
        Align(*child, Horizontal, cellSize.x, 0, topLeft.x + column * pitch.x);
        Align(*child, Vertical, cellSize.y, 1, topLeft.y - row * pitch.y);
    }
}

int GridLayout::ColumnCount() const {
    if (columns > 0) return columns;
    // One gap is added because the last column needs none: 320 wide with cells of 100 and gaps of
    // 10 gives 330 / 110 = 3. The 0.01 keeps rounding from losing a column that fits exactly, and
    // the lower limit of 1 prevents a division by zero.
    const float fitting = (Inner().Width() + spacing.x + 0.01f) / std::max(cellSize.x + spacing.x, 1.0f);
    return std::max(1, static_cast<int>(fitting));
}

Vec2 GridLayout::BlockSize() const {
    const int count = static_cast<int>(std::ranges::distance(Arranged())), perRow = ColumnCount();
    if (count == 0) return {};
    // Seven cells at three per row take (7 + 2) / 3 = 3 rows. The gap after the last row and
    // column is taken off again, which is why an empty grid returns earlier.
    return Vec2(std::min(count, perRow), (count + perRow - 1) / perRow) * (cellSize + spacing) - spacing;
}

// Its own size is included, so that a size set by someone else is corrected.
void SizeFitter::DigestInputs(Digest& digest) const { digest.Add(WantedSize(), Object().Size()); }

void SizeFitter::Apply() {
    if (_fit != Fit::Height) Object().SetSize(Horizontal, WantedSize().x);
    // Asked anew after the width is set, since a grid without fixed columns may now have another
    // number of rows.
    if (_fit != Fit::Width) Object().SetSize(Vertical, WantedSize().y);
}

Vec2 SizeFitter::WantedSize() const {
    // The first match decides: a group goes before a text, and a text before a picture.
    if (const Ref<LayoutGroup> group = Object().Get<LayoutGroup>()) return group->ContentSize();
    if (const Ref<Label> label = Object().Get<Label>()) {
        const float width = Object().Size().x;
        return _fit == Fit::Height ? Vec2(width, label->PreferredHeight(width)) : label->PreferredSize();
    }
    if (const Ref<Image> image = Object().Get<Image>()) return image->PreferredSize();
    // With nothing to fit, the object keeps its size.
    return Object().Size();
}

}  // namespace engine
