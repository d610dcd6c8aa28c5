#pragma once

#include "engine/input/input_claims.h"

struct ItemPromoModel;
class ScrollPaginationBehaviour;

// The carousel of promotion cards: an endless column that always comes to rest on one card. It notices by itself when a
// card is switched on or off, and then begins again with the first.
class ScrollRectSnapCs : public Component, public IDragHandler, public IScroller {
public:
    static constexpr float DRAGGING_THRESHOLD = 100;  // pixels of a window 1080 high

    // The cards hang in a column from the top of `content`, the child of `window`, which shows one of them.
    static ScrollRectSnapCs& AddTo(SceneObject& tile, SceneObject& window, SceneObject& content);

    // The cards are in the order of these already, and keep it.
    void Init(const std::vector<std::shared_ptr<ItemPromoModel>>& sortedModels);
    void Next() { Switch(-1); }     // to the preceding card
    void Previous() { Switch(1); }  // to the following one
    void Rebuild();
    Ref<SceneObject> CurrentCard() const;

    void OnFrame() override;
    void OnBeginDrag(const PointerData& pointer) override;
    void OnDrag(const PointerData& pointer) override;
    void OnEndDrag(const PointerData&) override;
    bool CanUseDrag(const PointerData& pointer) const override;
    bool CanUseWheel(const PointerData&) const override { return false; }
    bool IsFlung() const override { return false; }

    Event<int> PageChangedEvent;  // for a jump, not for a switch
    Event<> OnScrollStartedEvent, OnScrollEndedEvent;

private:
    void InitItems();
    bool HaveCardsChanged() const;
    void ToPage(int page);
    void Switch(int cardsOn);
    void LerpToItem();
    void MovePanel(float y) const;

    Ref<SceneObject> _panel;
    Ref<ScrollPaginationBehaviour> _paginationBehaviour;
    float _smoothSpeed = 10, _minimalDistanceToEnd = 1;

    std::vector<Ref<SceneObject>> _items;  // the active cards
    int _minItemNum = 0;                   // the current one
    float _itemDistance = 0;               // from one card's y to the following one's
    float _panelSavedYPos = 0;             // where the panel is to rest
    Vec2 _startPoint;
    bool _isInited = false, _isLerp = false, _dragging = false;
};

// Moves a carousel on after every stop, but not under the player's finger or a popup.
class AutoScrollBehaviour : public Component {
public:
    AutoScrollBehaviour(ScrollRectSnapCs& scroll, float timeout) : _scrollRectSnapCs(scroll), _timeout(timeout) {}

    void OnCreated() override;

private:
    void StartTimer();

    Ref<ScrollRectSnapCs> _scrollRectSnapCs;
    float _timeout;
    TimerHandle _timer;
    bool _isBlockedByOtherUI = false;
};
