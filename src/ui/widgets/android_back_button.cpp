/*
 * Picks and runs one action when the back button is released. Actions come from a single slot or
 * from claims tied to an owner, and both draw ranks from one counter. OnFrame asks Topmost for the
 * winner, then ignores releases until its countdown has run out.
 */
#include "ui/widgets/android_back_button.h"

#include "engine/input/input.h"
#include "engine/ui/canvas.h"

namespace {

// Its place in the drawing order.
std::pair<int, float> HeightOf(const SceneObject& object) {
    const auto canvas = object.GetAbove<Canvas>();
    if (!canvas) return {};
    const auto parent = canvas->Object().Parent();
    // A nested canvas without its own sorting takes the height of the one above it.
    if (parent && !canvas->FillsScreen() && !canvas->overrideSorting) return HeightOf(*parent);
    const bool ownCamera = canvas->camera && !canvas->camera->IsMain();
    return {canvas->sortingLayer, ownCamera ? canvas->camera->depth : static_cast<float>(canvas->sortingOrder)};
}

}  // namespace

void AndroidBackButton::SetActionClickBack(Callback action, bool needSaveLast) {
    if (needSaveLast) _actionClickBackLast = _actionClickBack;
    // Unsaved actions get rank 0, saved ones a rank above all earlier claims.
    _actionClickBack = {std::move(action), needSaveLast ? ++_lastRank : 0};
}

void AndroidBackButton::Claim(Component& owner, Callback action, std::function<bool()> holds) {
    // Drops claims of vanished owners and this owner's old one, so each owner holds one at most.
    std::erase_if(_claims, [&](const OwnedAction& claim) { return !claim.owner || claim.owner.Get() == &owner; });
    _claims.push_back({owner, {std::move(action), ++_lastRank}, std::move(holds)});
}

void AndroidBackButton::FullExit() { Program::Quit(); }

void AndroidBackButton::OnFrame() {
    if (currentTime > 0) {
        currentTime -= Clock::DeltaTime(TimeBase::Real);  // some dialogs stop game time
        return;
    }
    if (!Input::WasBackReleased()) return;
    currentTime = time;
    // A copy: the action may replace itself.
    if (const Callback action = Topmost().call) {
        action();
    } else {
        Log::Info("Escape dont set");
    }
}

const AndroidBackButton::Action& AndroidBackButton::Topmost() const {
    const auto place = [](const OwnedAction& claim) {
        return std::pair(HeightOf(claim.owner->Object()), claim.action.rank);
    };
    const OwnedAction* topmost = nullptr;
    for (const OwnedAction& claim : _claims) {
        if (!claim.owner || !claim.owner->IsActiveAndEnabled() || (claim.holds && !claim.holds())) continue;
        // Pairs compare by layer, then depth or order, then rank, so the newer claim wins a tie.
        if (!topmost || place(claim) > place(*topmost)) topmost = &claim;
    }
    // The winning claim must also be newer than the slot: rank 3 loses to a slot of rank 5.
    return topmost && topmost->action.rank > _actionClickBack.rank ? topmost->action : _actionClickBack;
}
