#pragma once

#include "foundation/core/singletons.h"

// The one listener to the device's back key. After a press, and at first, it is deaf for half a second.
class AndroidBackButton : public SceneSingleton<AndroidBackButton> {
public:
    // Without `needSaveLast` it is a screen's own action, and waits beneath the dialogs that have claimed the key.
    // With it, it comes before them until SetLast.
    void SetActionClickBack(Callback action, bool needSaveLast);
    void SetLast() { _actionClickBack = _actionClickBackLast; }
    // Takes the key for as long as the owner is on screen. Claims pile up, and may end in any order.
    void Claim(Component& owner, Callback action);

    // Ends the program: a desktop has no background to send it to.
    static void FullExit();

    void OnFrame() override;

private:
    struct Action {
        Callback call;
        unsigned rank = 0;  // the highest has the key
    };
    struct OwnedAction {
        Ref<Component> owner;
        Action action;
    };

    const Action& Topmost() const;

    static constexpr float time = 0.5f;

    Action _actionClickBack, _actionClickBackLast;
    std::vector<OwnedAction> _claims;
    unsigned _lastRank = 0;
    float currentTime = time;
};
