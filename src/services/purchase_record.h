#pragma once

#include <cstdint>
#include <string>

namespace services {

// A real-money purchase, as the purchase service delivers it.
struct PurchaseEventArgs {
    std::string productId, storeSpecificId, localizedTitle;
    std::string isoCurrencyCode;
    std::int64_t priceMicros = 0;  // millionths of that currency: 4.99 is 4990000
    std::string transactionId;
    std::string receipt, signature;  // never logged
};

}  // namespace services
