#pragma once

#include <cstdint>
#include <string>

namespace services {

enum class ProductType { Consumable, Subscription };

struct ProductDefinition {
    std::string id, storeSpecificId;
    ProductType type = ProductType::Consumable;
};

struct ProductMetadata {
    std::string localizedTitle, localizedDescription, localizedPriceString, isoCurrencyCode;
    std::int64_t priceMicros = 0;
};

// Something that the purchase service sells.
struct Product {
    ProductDefinition definition;
    ProductMetadata metadata;
    bool hasReceipt = false;  // a purchase of it has been delivered in this run
};

// A real-money purchase, as the purchase service delivers it.
struct PurchaseEventArgs {
    std::string productId, storeSpecificId, localizedTitle;
    std::string isoCurrencyCode;
    std::int64_t priceMicros = 0;  // millionths of that currency: 4.99 is 4990000
    std::string transactionId;
    std::string receipt, signature;  // never logged
    bool answersOrder = false;       // else it was paid for before: deferred, or left from an earlier run
};

}  // namespace services
