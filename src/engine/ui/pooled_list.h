#pragma once

#include "engine/ui/scroll_view.h"

namespace engine {

class IListSource {
public:
    virtual int ItemCount() const = 0;
    virtual void BindRow(SceneObject& row, int index) = 0;
    // The entry whose row is announced, such as the player's own; -1 for none.
    virtual int FollowedIndex() const { return -1; }
};

// A vertical list that has only as many rows as fill its window, and binds them anew as it scrolls.
class PooledList : public ScrollView {
public:
    // Gets a sleeping object that is as wide as the list and `rowHeight` high.
    SceneObject::Builder buildRow;
    float rowHeight = 100, spacing = 0;

    // Binds the rows in sight afresh, and announces. The position stays, as far as the new length allows.
    void Show(Ref<IListSource> source);
    void CentreOn(int index);
    Ref<SceneObject> RowOf(int index) const;  // none while it isn't bound

    // After Show and after every move: first the followed entry's row, or none, if that has changed; then the update.
    Event<Ref<SceneObject>> onFollowedRowChanged;
    Event<> onUpdated;

    void OnCreated() override;

private:
    struct Row {
        Ref<SceneObject> object;
        int index = -1;
    };

    float Pitch() const { return rowHeight + spacing; }
    void ScrollTo(float fromTop);
    void Refresh();
    void BindRows();

    Ref<IListSource> _source;
    int _count = 0;
    std::vector<Row> _rows;  // entry i is shown by row i modulo the number in use
    Ref<SceneObject> _followedRow;
};

}  // namespace engine
