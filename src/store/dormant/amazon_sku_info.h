#pragma once

#include "engine/system/json.h"

// A product as Amazon's shop lists it. What is missing, or of another type, stays empty.
struct AmazonSkuInfo {
    explicit AmazonSkuInfo(const Json& map);  // throws JsonError for what is no map
    static std::vector<AmazonSkuInfo> fromList(const Json::List& maps);
    std::string ToString() const;

    std::string title, price, type, description, productId, priceCurrencyCode;
    std::int64_t priceAmountMicros = 0;
};
