#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

enum class DataType { PersistentData, StreamingAsset };

// Objects as JSON texts and files. Times are written and read as UTC. With type names, a list loses only the elements
// whose type this version doesn't know.
class JsonLogger {
public:
    template <class T>
    static std::string GetJsonString(const T& obj, bool indented, bool typeName) {
        return Json::From(obj, {.typeNames = typeName}).Dump(indented);
    }
    // None for an empty text and for "null"; also for a failure, which is logged.
    template <class T>
    static std::optional<T> GetJsonObject(std::string_view json, bool typeName) {
        std::optional<T> value;
        if (Trim(json).empty()) return value;
        Guard("reading JSON", [&] { value = Json::Parse(json).As<std::optional<T>>({.typeNames = typeName}); });
        return value;
    }
    // An object of one type as another, by the names of their members.
    template <class T, class Source>
    requires(!std::convertible_to<Source, std::string_view>) static std::optional<T> GetJsonObject(const Source& obj,
                                                                                                   bool typeName) {
        return GetJsonObject<T>(GetJsonString(obj, false, false), typeName);
    }
    // Throws JsonError.
    static Json GetJObject(std::string_view json);

    // A failure to write is logged, and leaves the file as it was.
    template <class T>
    static void Write(std::string_view filename, const T& obj, bool indented, bool typeName, DataType type) {
        Write(filename, GetJsonString(obj, indented, typeName), type);
    }
    static void Write(std::string_view filename, std::string_view json, DataType type);
    static void WriteToFile(const std::string& path, std::string_view json);

    // A missing file of the player's throws; a missing asset is logged, and empty.
    static std::string Read(std::string_view filename, DataType type);
    template <class T>
    static std::optional<T> Read(std::string_view filename, DataType type, bool typeName) {
        return GetJsonObject<T>(Read(filename, type), typeName);
    }
    static std::string ReadToString(const std::string& filepath, DataType type);

    // Throws for a name that leads out of the folder.
    static std::string GetFilePath(std::string_view filename, DataType type);
    static bool FileExists(std::string_view filename);
    // The files in the persistent folder whose names contain this one.
    static std::vector<std::string> GetLogs(std::string_view fileName) { return GetValidFileNames(fileName); }
    static std::vector<std::string> GetValidFileNames(std::string_view fileName);

    // Base64, and different each time. Slow on purpose.
    static std::string Encrypt(std::string_view value, std::string_view password);
    // A wrong password or a changed text is logged, and gives "".
    static std::string Decrypt(std::string_view value, std::string_view password);
};

namespace ToJsonExtensions {

template <class T>
std::string ToJson(const T& o, bool indented = false) {
    return Json::From(o).Dump(indented);
}

}  // namespace ToJsonExtensions

namespace Ombrix::Internal::Extensions {

// Throws JsonError.
template <class T>
T FromJson(std::string_view s) {
    return Json::Parse(s).As<T>();
}

}  // namespace Ombrix::Internal::Extensions
