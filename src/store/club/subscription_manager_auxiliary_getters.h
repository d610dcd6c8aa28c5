#pragma once

// What the screens ask about the club, which isn't on offer.
struct SubscriptionManagerAuxiliaryGetters {
    static bool PromoDurationActive() { return false; }
    static bool IsSubscriptionReadyAndNotActivated() { return false; }
};
