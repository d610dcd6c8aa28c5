#pragma once

#include "engine/core.h"

// Base of the configuration records that can come with the title data.
class PlayFabData {
public:
    template <class T>
    using Variants = OrderedMap<std::string, T>;
    static constexpr const char* defaultVariant = "default";
    static constexpr const char* DefaultVariant = "Default";

    virtual ~PlayFabData() = default;

    // After its members have been read.
    virtual void Initialize(bool /*newData*/) {}

    // "default" and "Default" stand in for each other; any other variant that is missing throws.
    template <class T>
    static const T& GetPropertyVariant(std::string_view dataID, const Variants<T>& variants,
                                       std::string_view variant = defaultVariant) {
        const T* value = variants.Find(variant);
        if (!value && variant == defaultVariant) value = variants.Find(DefaultVariant);
        if (!value && variant == DefaultVariant) value = variants.Find(defaultVariant);
        if (!value) throw std::out_of_range(MissingVariant(dataID, variant));
        return *value;
    }

protected:
    static std::string MissingVariant(std::string_view dataID, std::string_view variant) {
        return Format("Missing variant {0} for {1}", variant, dataID);
    }
};
