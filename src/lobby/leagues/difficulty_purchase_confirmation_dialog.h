#pragma once

#include <functional>

struct League;

// Offers the missing medals for gems. Nothing is for sale, so it is declined without having been seen.
class DifficultyPurchaseConfirmationDialog {
public:
    static void Show(const League& /*league*/, const League* /*nextLeague*/, int /*openMedal*/,
                     const std::function<void(bool)>& callback) {
        if (callback) callback(false);
    }
};
