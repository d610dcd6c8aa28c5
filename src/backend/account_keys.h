#pragma once

#include "engine/core.h"

// Names what a feature stores on the device although it is the account's:
//     const AccountKeys challengeKeys({"cm:activeChallenges", "StatisticChallengeActivated*"});
// Each is the key of a preference, or the name of a local setting or flag; of those two, "*" stands for any ending.
// When a login reaches another account, these values are put aside for the former one and the new one's are brought
// back, in the same commit in which the mirror changes hands.
class AccountKeys {
public:
    explicit AccountKeys(std::vector<std::string> keys);

    // The values are another account's now, and the mirror is empty but for its user data.
    // Whoever holds something of the former account in memory lets go of it here, without storing it.
    static inline Global<Event<>> OnSwitched;
    // From then until the account's data has been loaded, which may be in a later run.
    static bool AwaitsLoad();
    // It has been. Takes the place of PlayFabManager::onLogin for those who have had theirs.
    static inline Global<Event<>> OnSwitchLoaded;

    // For the back-end manager.
    static void Exchange(const std::string& formerAccount, const std::string& account);
    static void DataWasLoaded();
};
