#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// The local settings: named values of any type that Json can write, kept as one text in the preferences. Every change
// rewrites that text; like every preference, it is committed at the end of the frame.
class StorageManager : public Component {
public:
    static constexpr std::string_view StorageManagerInitializedNotification = "StorageManagerInitializedNotification";
    static constexpr std::string_view AppleUserNameKey = "StorageManager:AppleuserName";
    static constexpr const char* PreferenceKey = "localSettings";

    static StorageManager& sharedManager();  // found or made on first use
    static bool IsReady() { return sharedManager().IsAlive(); }

    // Null when absent. It may be of any type, and Json's As and Or throw: prefer the typed read.
    static Json LocalValue(std::string_view settingName);
    // T's empty value when absent; ask for an optional to tell the two apart. A value of another type reads as absent,
    // and is logged once.
    template <class T>
    static T LocalValue(std::string_view settingName) {
        return Read<T>(settingName, LocalValue(settingName));
    }
    template <class T>
    static void SetLocalValue(const std::string& settingName, const T& value) {
        Store(settingName, Json::From(value, kStoredForm));
    }
    static bool HasLocalValues(const std::vector<std::string>& names);  // any of them
    static void ClearLocalValues(const std::vector<std::string>& names);

    static Json::Object LocalFlags();
    static bool LocalFlag(std::string_view flagName);
    static void SetLocalFlag(const std::string& flagName, bool value);

    static void Save();
    static void Reload();
    static Json::Object LoadLocalAppState();

    // LZF in Base64. UnZip throws std::invalid_argument for what is neither.
    static std::string Zip(std::string_view text);
    static std::string UnZip(std::string_view text);

    // The stored form: every map, list and record has its "$type", and a list's elements stand in "$values".
    template <class T>
    static std::string ObjectToJson(const T& value) {
        return WithCollectionTypes(Json::From(value, kStoredForm)).Dump();
    }
    // A text that is no T is logged.
    template <class T>
    static std::optional<T> ObjectFromJson(std::string_view text) {
        std::optional<T> value;
        Guard("reading stored settings",
              [&] { value = WithoutCollectionTypes(Json::Parse(text)).As<std::optional<T>>(kStoredForm); });
        return value;
    }

    void OnCreated() override;
    void OnPauseChanged(bool paused) override;

private:
    static constexpr JsonOptions kStoredForm{.typeNames = true};

    template <class T>
    static T Read(std::string_view name, const Json& stored) {
        if (stored.IsNull()) return T();
        try {
            T value = stored.As<T>(kStoredForm);
            RequireSameKind(stored, Json::From(value));
            return value;
        } catch (const JsonError& error) {
            ReportWrongType(name, error);
            return T();
        }
    }
    static void ReportWrongType(std::string_view name, const JsonError& error);
    static void Store(const std::string& settingName, Json value);
    static void RequireSameKind(const Json& stored, const Json& asked);
    static Json WithCollectionTypes(const Json& json);
    static Json WithoutCollectionTypes(const Json& json);
    void Load();
    void WriteBack() const;

    Json::Object localSettings;
};
