#pragma once

#include "foundation/core/singletons.h"

// The one listener to the device's back key. After a press, and at first, it is deaf for half a second.
class AndroidBackButton : public SceneSingleton<AndroidBackButton> {
public:
    // Without `needSaveLast` it is a screen's own action, and waits beneath the dialogs that have claimed the key.
    // With it, it comes before them until SetLast. Neither is for a dialog or a window.
    void SetActionClickBack(Callback action, bool needSaveLast);
    void SetLast() { _actionClickBack = _actionClickBackLast; }
    // Takes the key for as long as the owner is on screen and `holds`, if given, says so. Of several claims the one
    // that is drawn on top has it. Dialogs and windows have theirs already: see Modal::TakeBackKey.
    void Claim(Component& owner, Callback action, std::function<bool()> holds = {});

    // Ends the program: a desktop has no background to send it to.
    static void FullExit();

    void OnFrame() override;

private:
    struct Action {
        Callback call;
        unsigned rank = 0;  // of two that are otherwise equal, the higher has the key
    };
    struct OwnedAction {
        Ref<Component> owner;
        Action action;
        std::function<bool()> holds;
    };

    const Action& Topmost() const;

    static constexpr float time = 0.5f;

    Action _actionClickBack, _actionClickBackLast;
    std::vector<OwnedAction> _claims;
    unsigned _lastRank = 0;
    float currentTime = time;
};
