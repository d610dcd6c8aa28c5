#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// A map of variants. In JSON it may also be a single value, which is then the variant "default".
template <class T>
struct PlayFabDataConverter : OrderedMap<std::string, T> {
    using Map = OrderedMap<std::string, T>;
    using Map::Map;

    static PlayFabDataConverter FromJson(const Json& json) { return ReadJson(json); }
    static PlayFabDataConverter ReadJson(const Json& json) {
        PlayFabDataConverter variants;
        try {
            json.ReadInto<Map>(variants, {.typeNames = true});
        } catch (const JsonError& asMap) {
            try {
                variants = {{"default", json.As<T>({.typeNames = true})}};
            } catch (const JsonError& asValue) {
                throw JsonError(
                    Format("Error Deserializing JSON {0}, {1}, {2}", TypeName<T>(), asMap.what(), asValue.what()));
            }
        }
        return variants;
    }
};

// Base of the configuration records that can come with the title data or the user data.
class PlayFabData {
public:
    template <class T>
    using Variants = PlayFabDataConverter<T>;
    static constexpr const char* defaultVariant = "default";
    static constexpr const char* DefaultVariant = "Default";

    virtual ~PlayFabData() = default;

    // After its members have been read, or with `newData` if there was nothing to read.
    virtual void Initialize(bool /*newData*/) {}
    void Upload(std::string_view /*dataID*/, bool /*typeName*/) {}  // these records only come down

    // The record under that key, or a new one; initialised either way. Only the first logs a failure of that.
    template <class T>
    static T GetTitleData(const OrderedMap<std::string, std::string>& titleData, const std::string& playFabKey,
                          bool typeName) {
        const std::string* text = titleData.Find(playFabKey);
        T data;
        const bool newData = !Read(data, text ? *text : "", playFabKey, typeName);
        Guard("initialising " + playFabKey, [&] { data.Initialize(newData); });
        return data;
    }
    template <class T, class UserData>
    static T GetUserData(const UserData& userData, const std::string& playFabKey, bool typeName) {
        T data;
        const bool newData =
            !Read(data, userData.contains(playFabKey) ? userData.at(playFabKey).Value : "", playFabKey, typeName);
        data.Initialize(newData);
        return data;
    }

    // "default" and "Default" stand in for each other; any other variant that is missing throws.
    template <class T>
    static std::string GetValidVariant(std::string_view dataID, const OrderedMap<std::string, T>& variants,
                                       std::string_view variant = defaultVariant) {
        if (variants.contains(variant)) return std::string(variant);
        if (variant == defaultVariant && variants.contains(DefaultVariant)) return DefaultVariant;
        if (variant == DefaultVariant && variants.contains(defaultVariant)) return defaultVariant;
        throw std::out_of_range(MissingVariant(dataID, variant));
    }
    template <class T>
    static const T& GetPropertyVariant(std::string_view dataID, const OrderedMap<std::string, T>& variants,
                                       std::string_view variant = defaultVariant) {
        return variants.at(GetValidVariant(dataID, variants, variant));
    }

    std::string PlayFabKey;  // from which it was read

protected:
    static std::string MissingVariant(std::string_view dataID, std::string_view variant) {
        return Format("Missing variant {0} for {1}", variant, dataID);
    }

private:
    template <class T>
    static bool Read(T& data, const std::string& text, const std::string& playFabKey, bool typeName) {
        std::optional<T> read;
        if (!text.empty())
            Guard("reading " + playFabKey,
                  [&] { read = Json::Parse(text).As<std::optional<T>>({.typeNames = typeName}); });
        if (read) data = std::move(*read);
        data.PlayFabKey = playFabKey;
        return read.has_value();
    }
};
