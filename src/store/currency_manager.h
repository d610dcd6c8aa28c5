#pragma once

#include "engine/core.h"

struct CatalogItem;
struct Notification;

// The player's gems, as they are shown.
class CurrencyManager : public Trackable {
public:
    static constexpr std::string_view BalanceUpdatedNotification = "cmBalanceUpdated";

    void Initialize();

    static std::int64_t CurrentBalance();       // the back end's and the modifier; never below 0
    static void ChangeTempModifier(int value);  // replaces the last one
    static int GetAdditionalCoinsRequired(const CatalogItem& item, int quantity);
    static bool HasSpentCoins();
    static void SetHasSpentCoins(bool value);

private:
    void OnPurchaseCompleted(const Notification& notification);

    static inline Global<int> _s_tempModifier;
};
