#include "ui/widgets/android_back_button.h"

#include "engine/input/input.h"

void AndroidBackButton::SetActionClickBack(Callback action, bool needSaveLast) {
    if (needSaveLast) _actionClickBackLast = _actionClickBack;
    _actionClickBack = {std::move(action), needSaveLast ? ++_lastRank : 0};
}

void AndroidBackButton::Claim(Component& owner, Callback action) {
    std::erase_if(_claims, [&](const OwnedAction& claim) { return !claim.owner || claim.owner.Get() == &owner; });
    _claims.push_back({owner, {std::move(action), ++_lastRank}});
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
    const Action* topmost = &_actionClickBack;
    for (const auto& [owner, action] : _claims)
        if (owner && owner->IsActiveAndEnabled() && action.rank > topmost->rank) topmost = &action;
    return *topmost;
}
