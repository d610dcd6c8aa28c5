#include "store/dormant/amazon_sku_info.h"

AmazonSkuInfo::AmazonSkuInfo(const Json& map) {
    if (!map.IsObject()) map.Reject("an object");
    const auto text = [&map](const char* key) { return map[key].IsText() ? map[key].ToText() : ""; };
    title = text("title");
    price = text("price");
    type = text("type");
    description = text("description");
    productId = text("productId");
    priceCurrencyCode = text("price_currency_code");
    if (const Json& micros = map["price_amount_micros"]; micros.IsInteger()) micros.ReadInto(priceAmountMicros);
}

std::vector<AmazonSkuInfo> AmazonSkuInfo::fromList(const Json::List& maps) {
    return std::vector<AmazonSkuInfo>(maps.begin(), maps.end());
}

std::string AmazonSkuInfo::ToString() const {
    return Format(
        "<GoogleSkuInfo> title: {0}, price: {1}, type: {2}, description: {3}, productId: {4}, priceCurrencyCode: {5}",
        title, price, type, description, productId, priceCurrencyCode);
}
