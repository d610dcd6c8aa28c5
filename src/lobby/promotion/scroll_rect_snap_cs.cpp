/*
 * Runs a vertical carousel that has no ends. Jumps, switches and drags all come down to a target,
 * _panelSavedYPos, and to MovePanel, which places the cards around the window; OnFrame glides
 * towards the target and announces the stop. AutoScrollBehaviour listens for that stop, waits, and
 * switches to the following card, which leads to the next stop. Init has to be called before
 * anything moves by itself, since OnFrame does nothing until then.
 */
#include "lobby/promotion/scroll_rect_snap_cs.h"

#include "backend/play_fab_manager.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "lobby/promotion/scroll_pagination.h"
#include "ui/dialogs/popup_manager.h"

namespace {

constexpr float kSecondsPerCard = 4;  // time to read it, and for the screen to rest

}  // namespace

ScrollRectSnapCs& ScrollRectSnapCs::AddTo(SceneObject& tile, SceneObject& window, SceneObject& content) {
    window.Add<Mask>();
    window.Add<TouchArea>();
    auto& scroll = window.Add<ScrollRectSnapCs>();
    scroll._panel = content;
    scroll._paginationBehaviour = ScrollPaginationBehaviour::AddTo(tile);
    scroll._paginationBehaviour->Toggles().InitScroll(scroll);
    window.Add<AutoScrollBehaviour>(scroll, kSecondsPerCard);
    return scroll;
}

// The models aren't read: the cards and their order come from the panel's children.
void ScrollRectSnapCs::Init(const std::vector<std::shared_ptr<ItemPromoModel>>&) {
    NotificationManager::AddObserver("OnUpdateScrollNotification", this, [this](const Notification&) { InitItems(); });
    if (const auto layout = _panel->Get<VerticalLayout>()) layout->SetEnabled(false);  // MovePanel places the cards
    // Negative because the following card hangs lower: a window 300 high gives -300.
    _itemDistance = -Object().Size().y;
    _isInited = true;
    InitItems();
}

void ScrollRectSnapCs::Rebuild() {
    InitItems();
    OnScrollEndedEvent.Invoke();
}

// Starts over from the panel's active children. The dots have to exist before ToPage, which lights
// one.
void ScrollRectSnapCs::InitItems() {
    _items.clear();
    for (SceneObject* card : _panel->ChildSpan())
        if (card->ActiveSelf()) _items.emplace_back(card);
    _paginationBehaviour->ClearPages();
    _paginationBehaviour->InitPages(std::ssize(_items));
    ToPage(0);
}

// Compares the active children with _items in order, so a changed order counts too. The test of
// count comes before the index to stay inside the list, and the last line catches cards missing
// from the end.
bool ScrollRectSnapCs::HaveCardsChanged() const {
    std::size_t count = 0;
    for (const SceneObject* card : _panel->ChildSpan())
        if (card->ActiveSelf() && (count == _items.size() || _items[count++].Get() != card)) return true;
    return count != _items.size();
}

Ref<SceneObject> ScrollRectSnapCs::CurrentCard() const { return _items.empty() ? nullptr : _items[_minItemNum]; }

// Jumps without a glide. _isLerp is set all the same, so that the next LerpToItem finds the panel
// at its target and announces the stop, which starts the timer.
void ScrollRectSnapCs::ToPage(int page) {
    _minItemNum = page;
    _isLerp = true;
    _dragging = false;
    _panelSavedYPos = -page * _itemDistance;
    MovePanel(_panelSavedYPos);
    PageChangedEvent.Invoke(page);
    _paginationBehaviour->ActivatePage(page);
}

void ScrollRectSnapCs::Switch(int cardsOn) {
    if (const int count = std::ssize(_items); count > 1) {
        // Adding count keeps the sum from falling below 0: going back from card 0 of 3 gives (0 +
        // 3 - 1) % 3 = 2.
        _minItemNum = (_minItemNum + count + cardsOn) % count;
        // The target isn't wrapped: from the last of 3 cards 300 high, at 600, the panel goes on
        // to 900 instead of running back to 0.
        _panelSavedYPos -= cardsOn * _itemDistance;
    }
    // Set even for a single card, so that the stop is announced and the timer starts again.
    _isLerp = true;
    _paginationBehaviour->ActivatePage(_minItemNum);
}

// Of all the places that a card has in the endless column, it takes the one nearest to the window.
void ScrollRectSnapCs::MovePanel(float y) const {
    _panel->SetAnchoredPosition({0, y});
    const float round = _items.size() * _itemDistance;
    for (int i = 0; const Ref<SceneObject>& card : _items) {
        // With 3 cards 300 high and y = 0, the third gives remainder(-600, -900) = 300, so it
        // waits just above the window.
        const float inWindow = std::remainder(y + i++ * _itemDistance, round);
        // Subtracting y turns the place in the window into one within the panel.
        if (card) card->SetLocalPosition({0, inWindow - y + _itemDistance / 2});
    }
}

void ScrollRectSnapCs::OnFrame() {
    if (!_isInited) return;
    if (Input::WasPressed(Key::N) && AppController::IsDebug()) Next();
    if (Input::WasPressed(Key::P) && AppController::IsDebug()) Previous();
    if (HaveCardsChanged()) InitItems();
    if (_isLerp) LerpToItem();
}

void ScrollRectSnapCs::LerpToItem() {
    // Covers a share of what is left: at 60 frames a second that is 10 / 60, so 300 shrinks to
    // 250. Clamp01 keeps a long frame from overshooting.
    const float y = Lerp(_panel->AnchoredPosition().y, _panelSavedYPos, Clamp01(Clock::DeltaTime() * _smoothSpeed));
    _isLerp = std::abs(_panelSavedYPos - y) >= _minimalDistanceToEnd;
    if (_isLerp) return MovePanel(y);
    // The same picture as at the target, with numbers that don't grow for as long as the lobby is open.
    _panelSavedYPos = -_minItemNum * _itemDistance;
    MovePanel(_panelSavedYPos);
    OnScrollEndedEvent.Invoke();
}

bool ScrollRectSnapCs::CanUseDrag(const PointerData& pointer) const {
    const Vec2 way = pointer.position - pointer.pressPosition;
    return _items.size() > 1 && std::abs(way.y) > std::abs(way.x);
}

void ScrollRectSnapCs::OnBeginDrag(const PointerData& pointer) {
    _dragging = CanUseDrag(pointer);
    if (!_dragging) return;
    // _panelSavedYPos stays as it is, so a drag that ends short of the threshold glides back
    // there.
    _isLerp = false;
    _startPoint = pointer.pressPosition;
    OnScrollStartedEvent.Invoke();
}

void ScrollRectSnapCs::OnDrag(const PointerData& pointer) {
    if (!_dragging) return;
    MovePanel(_panel->AnchoredPosition().y + pointer.delta.y / Screen::PixelsPerUnit());
    const float down = (_startPoint.y - pointer.position.y) / Screen::PixelsPerUnit();
    if (std::abs(down) <= DRAGGING_THRESHOLD) return;
    // The switch happens under the finger, and the rest of the gesture then does nothing, so one
    // drag moves one card at most.
    _dragging = false;
    down > 0 ? Next() : Previous();
}

void ScrollRectSnapCs::OnEndDrag(const PointerData&) {
    if (std::exchange(_dragging, false)) _isLerp = true;
}

void AutoScrollBehaviour::OnCreated() {
    _scrollRectSnapCs->OnScrollStartedEvent.Add(this, [this] {
        Log::Info("[AutoScrollLobby][OnScrollStartHandler] - StopScroll");
        _timer.Cancel();
    });
    _scrollRectSnapCs->OnScrollEndedEvent.Add(this, &AutoScrollBehaviour::StartTimer);
    NotificationManager::AddObserver(PlayFabManager::SyncCompletedNotification, this, [this](const Notification&) {
        // Gives the card its full time again, but only if the timer was already waiting.
        if (_timer.IsPending()) StartTimer();
    });
    NotificationManager::AddObserver(PopupManager::BeginShowPopups, this, [this](const Notification&) {
        _isBlockedByOtherUI = true;
        _timer.Cancel();
    });
    NotificationManager::AddObserver(PopupManager::EndShowPopups, this, [this](const Notification&) {
        _isBlockedByOtherUI = false;
        StartTimer();
    });
}

// Cancelling first leaves no more than one timer. When a popup holds it back, EndShowPopups tries
// again.
void AutoScrollBehaviour::StartTimer() {
    _timer.Cancel();
    if (_isBlockedByOtherUI || PopupManager::IsAnyPopupInQueue()) return;
    _timer = Timers::After(this, _timeout, Bind(_scrollRectSnapCs.Get(), &ScrollRectSnapCs::Previous), TimeBase::Game);
}
