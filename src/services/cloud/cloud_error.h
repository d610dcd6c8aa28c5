#pragma once

#include <string>

#include "engine/core/type_name.h"

namespace services {

// clang-format off
NAMED_ENUM(CloudErrorCode,
    Success = 0,
    Unknown = 1,
    // These three arise on the way: the cloud has done nothing, or it isn't known what.
    ConnectionError = 2,     // offline, or timed out
    JsonParseError = 3,      // the answer made no sense
    ServiceUnavailable = 4,  // the cloud is failing

    InvalidParams = 1000,
    AccountNotFound = 1001,
    AccountAlreadyLinked = 1011,            // the account has a link of this kind
    LinkedAccountAlreadyClaimed = 1012,     // the Facebook user belongs to another account
    LinkedDeviceAlreadyClaimed = 1118,      // the custom id does
    LinkedIdentifierAlreadyClaimed = 1184,  // the Apple user does
    ProfaneDisplayName = 1234,

    UnknownRequest = 2000,
    InvalidTitleId,
    NotAuthenticated,  // no ticket, or not one that a login handed out
    NotAuthorized,     // not this player's to ask
    InvalidToken,
    AccountNotLinked,
    CatalogNotFound,
    StoreNotFound,
    ItemNotFound,
    DropTableNotFound,
    OrderNotFound,
    ContentNotFound,
    WrongVirtualCurrency,
    WrongPrice,
    InsufficientFunds,
    NoRemainingUses,
    InvalidOrderState,
    InvalidReceipt,
    ReceiptAlreadyUsed,
    LimitExceeded);
// clang-format on

struct CloudError {
    CloudErrorCode Error = CloudErrorCode::Unknown;
    std::string ErrorMessage;

    // For logs: "1001: User not found".
    std::string GenerateErrorReport() const { return std::to_string(static_cast<int>(Error)) + ": " + ErrorMessage; }
};

}  // namespace services
