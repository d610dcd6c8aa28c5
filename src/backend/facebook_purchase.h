/*
 * Maps a page's JSON to nested records, with the images at the top level and the prices inside
 * data.
 */
#pragma once

#include "backend/catalog_records.h"

// A catalog item's page, as FacebookManager::FetchPurchaseData finds it.

struct FacebookImage {
    int width = 0, height = 0;
    std::string url;
    JSON_FIELDS(width, height, url)
};

struct FacebookPrice {
    float amount = 0;
    std::string currency;
    JSON_FIELDS(amount, currency)
};

struct FacebookPurchaseData {
    std::string pluralTitle;
    bool isSharable = false;
    std::vector<FacebookPrice> prices;
    JSON_FIELDS(pluralTitle, isSharable, prices)
};

struct FacebookPurchase {
    std::string id, title, titlePlural, description, type, url;
    std::vector<FacebookImage> images;
    FacebookPurchaseData data;
    // catalogItem isn't listed, so it is no part of the JSON and stays empty until code attaches
    // the item.
    JSON_FIELDS(id, title, titlePlural, description, type, url, images, data)

    std::optional<CatalogItem> catalogItem;
};
