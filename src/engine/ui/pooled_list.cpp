/*
 * Scrolls through a list of entries with a small pool of reused row objects. Show, CentreOn and
 * the base view's onValueChanged lead to Refresh, which first lets BindRows place and bind the
 * rows and only then announces the followed row and the update, so handlers find RowOf up to date.
 */
#include "engine/ui/pooled_list.h"

namespace engine {

void PooledList::OnCreated() {
    ScrollView::OnCreated();
    onValueChanged.Add(this, [this](Vec2) { Refresh(); });
}

void PooledList::Show(Ref<IListSource> source) {
    if (!Content()) AddContent(Vertical).SetAsFirstSibling();
    _source = std::move(source);
    _count = _source ? _source->ItemCount() : 0;
    // The last entry has no gap after it, and an empty list would otherwise come out at minus
    // `spacing`.
    Content()->SetSize(Vertical, std::max(0.0f, _count * Pitch() - spacing));
    // Forgetting the indices makes BindRows bind each row in use again, even one that keeps its
    // entry.
    for (Row& row : _rows) row.index = -1;
    ScrollTo(Content()->AnchoredPosition().y);
}

void PooledList::CentreOn(int index) {
    if (Content()) ScrollTo(index * Pitch() + (rowHeight - Object().Size().y) / 2);
}

Ref<SceneObject> PooledList::RowOf(int index) const {
    const auto row = std::ranges::find(_rows, index, &Row::index);
    return index >= 0 && row != _rows.end() ? row->object : nullptr;
}

void PooledList::ScrollTo(float fromTop) {
    StopMovement();
    const float furthest = std::max(0.0f, Content()->Size().y - Object().Size().y);
    Content()->SetAnchoredPosition({0, std::clamp(fromTop, 0.0f, furthest)});
    Refresh();
}

void PooledList::Refresh() {
    if (!Content()) return;
    BindRows();
    const Ref<SceneObject> followed = _source ? RowOf(_source->FollowedIndex()) : nullptr;
    if (std::exchange(_followedRow, followed) != followed) onFollowedRowChanged.Invoke(followed);
    onUpdated.Invoke();
}

void PooledList::BindRows() {
    // A spare row at either end: the followed one is seen to leave the window before it is given up.
    const int inSight = static_cast<int>(std::ceil(Object().Size().y / Pitch())) + 1;
    const int used = _source ? std::min(_count, inSight + 2) : 0;
    while (std::ssize(_rows) < used) {
        _rows.push_back({SceneObject::Build("Row", Content(), [this](SceneObject& row) {
            row.SetAnchors(anchor::TopLeft, anchor::TopRight);
            row.SetSizeDelta({0, rowHeight});
            buildRow(row);
        })});
    }

    const int first = std::clamp(static_cast<int>(Content()->AnchoredPosition().y / Pitch()) - 1, 0, _count - used);
    for (int slot = 0; slot < std::ssize(_rows); ++slot) {
        Row& row = _rows[slot];
        // Slot = entry modulo `used`, so a scroll by one entry rebinds one row. With 8 in use and
        // `first` 6, slots 6 and 7 show entries 6 and 7, and slots 0 to 5 show 8 to 13; when
        // `first` becomes 7, only slot 6 changes, to 14.
        const int index = slot < used ? first + (slot - first % used + used) % used : -1;
        row.object->SetActive(index >= 0);
        if (std::exchange(row.index, index) == index || index < 0) continue;
        row.object->SetAnchoredPosition({0, -index * Pitch() - rowHeight * (1 - row.object->Pivot().y)});
        Guard("binding a row of a list", [&] { _source->BindRow(*row.object, index); });
    }
}

}  // namespace engine
