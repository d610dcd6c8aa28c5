#pragma once

#include "engine/system/json.h"

// One row of a table in a data asset.
template <class K, class V>
class KeyValuePairBase {
public:
    const K& Key() const { return key; }
    const V& Value() const { return value; }

    JSON_FIELDS(key, value)

private:
    K key{};
    V value{};
};
