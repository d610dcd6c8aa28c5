#pragma once

#include <optional>
#include <string>

struct PurchaseResult {
    enum class Error { None, InvalidIdentifier, NotSupported, InsufficientFunds, Unavailable, NotConnected };

    static PurchaseResult Success() { return {}; }
    static PurchaseResult UserCancelled() { return {.isCancelled = true}; }
    static PurchaseResult InProgress() { return {.inProgress = true}; }
    static PurchaseResult ItemUnavailable() {
        return {Error::Unavailable, "The product you selected is currently unavailable"};
    }
    static PurchaseResult InsufficientFunds() {
        return {Error::InsufficientFunds, "You don't have enough Gems to purchase this item!"};
    }
    static PurchaseResult NotConnected() {
        return {Error::NotConnected, "The internet connection appears to be offline. Try again later."};
    }

    // Also true of one that is in progress, and not yet paid: ask that first.
    bool isSuccess() const { return !isError() && !isCancelled; }
    bool isError() const { return ErrorType != Error::None; }

    Error ErrorType = Error::None;
    std::optional<std::string> ErrorMessage{};
    bool isCancelled = false, inProgress = false;
};
