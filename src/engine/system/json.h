#pragma once

#include <concepts>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <variant>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/math.h"
#include "engine/core/ordered_map.h"
#include "engine/core/type_name.h"

namespace engine {

// Malformed text, or a value of the wrong form: "rows[2].name: expected a text, found a list".
class JsonError : public std::exception {
public:
    explicit JsonError(std::string problem) : _problem(problem), _message(std::move(problem)) {}
    const char* what() const noexcept override { return _message.c_str(); }
    // Puts a member's name, or "[2]", before the place named so far.
    void Within(std::string_view step);

private:
    std::string _place, _problem, _message;
};

// A "$type" that no JsonSubtype stands for. Reading a list drops such an element; anywhere else the read fails.
class JsonSerializationBinderException : public JsonError {
public:
    using JsonError::JsonError;
};

struct JsonOptions {
    bool typeNames = false;  // records are written with a leading "$type", and pointers are read by it
    bool enumNames = false;  // enums are written by name, not by number
    bool omitNulls = false;  // a record's members that are null aren't written
};

// A JSON value, and the game's "value of any type". Objects keep the order of their members.
//     Json event = Json::Object{{"level", 3}, {"won", true}};
//     int level = event["level"].As<int>();
//     std::string text = Json::From(record).Dump();
class Json {
public:
    using List = std::vector<Json>;
    using Object = OrderedMap<std::string, Json>;

    Json();
    Json(std::nullptr_t);
    template <std::integral T>
    Json(T value) : Json() {
        if constexpr (std::same_as<T, bool>) {
            SetBool(value);
        } else {
            SetInteger(static_cast<long long>(value));
        }
    }
    Json(float value);  // 0.1f becomes 0.1
    Json(double value);
    Json(const char* text);
    Json(std::string_view text);
    Json(std::string text);
    Json(List items);
    Json(Object members);
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(Json other) noexcept;
    ~Json();

    // Throws JsonError.
    static Json Parse(std::string_view text);
    static std::optional<Json> TryParse(std::string_view text);
    // Without any white space, or on lines indented by two spaces.
    std::string Dump(bool indented = false) const;
    // For people: a text without its quotes, null as nothing, "True" and "False", 2.0 as "2"; the rest as Dump.
    std::string ToText() const;

    bool IsNull() const;
    bool IsBool() const;
    bool IsInteger() const;
    bool IsNumber() const;  // integers too
    bool IsText() const;
    bool IsList() const;
    bool IsObject() const;
    // 1 equals 1.0; the order of members counts.
    bool operator==(const Json& other) const;

    // Null counts as empty, and the mutable forms turn it into a list or an object. Any other kind throws JsonError.
    const List& Items() const;
    List& Items();
    const Object& Members() const;
    Object& Members();
    void Add(Json item);
    void Set(const std::string& name, Json value);

    // These never throw: what isn't there is null, so that they can be chained.
    const Json& operator[](std::string_view name) const;
    const Json& operator[](std::size_t index) const;
    const Json* Find(std::string_view name) const;
    bool Contains(std::string_view name) const { return Find(name) != nullptr; }

    // Both ways: truth values, numbers, texts, enums, Json, optionals, shared and unique pointers, vectors, arrays,
    // sets, maps (keyed by text, integer or enum), Vec2, Vec3, Color, UtcTime and LocalTime (ISO 8601), records (see
    // JsonFields), and classes with `Json ToJson() const` and `static T FromJson(const Json&)`.
    template <class T>
    static Json From(const T& value, JsonOptions options = {});
    // Throws JsonError. Forgiving where nothing is lost: "5" and 5.0 are integers, 5 is a text, 1 is true; an enum is
    // its number or its name in any case; null is an empty text or collection; a list may be wrapped in "$values".
    template <class T>
    T As(JsonOptions options = {}) const {
        T value{};
        ReadInto(value, options);
        return value;
    }
    // The fallback for null: `json["count"].Or(1)`.
    template <class T>
    T Or(T fallback) const {
        return IsNull() ? fallback : As<T>();
    }
    std::string Or(const char* fallback) const { return Or(std::string(fallback)); }
    // A record keeps the members that aren't mentioned; collections are replaced.
    template <class T>
    void ReadInto(T& value, JsonOptions options = {}) const;

    // Throws the JsonError "expected <form>, found <this value>".
    [[noreturn]] void Reject(std::string_view form) const;

private:
    friend struct JsonConversion;
    void SetBool(bool value);
    void SetInteger(long long value);

    std::variant<std::monostate, bool, long long, double, std::string, List, Object> _value;
};

// "2025-01-15T12:00:00Z"; milliseconds only where there are any.
std::string IsoText(UtcTime time);
// A date, or a date and time; without "Z" or an offset it is taken as UTC.
std::optional<UtcTime> ParseIsoTime(std::string_view text);

// A record lists its members once, for reading and writing; they are written in that order.
//     struct Prize {
//         std::string item;
//         int count = 1;
//         JSON_FIELDS(item, count)
//     };
// Where names differ or rules apply, it has this function instead, which may be virtual and stand in a source file:
//     void Describe(JsonFields& fields) { fields("Item", item, JsonFields::Required)("Count", count); }
// On reading, names match in any letter case, unknown members are ignored and absent ones keep their value.
class JsonFields {
public:
    enum Rule : unsigned {
        Required = 1,     // reading fails if it is absent or null
        OmitNull = 2,     // not written if null
        OmitDefault = 4,  // not written if null, false, 0 or an empty text
        ByName = 8,       // enums in it are written by name
    };

    template <class T>
    JsonFields& operator()(std::string_view name, T& value, unsigned rules = 0);
    // `names` is separated by commas.
    template <class... T>
    void Each(std::string_view names, T&... values) {
        ((*this)(TakeName(names), values), ...);
    }
    // For checks and derived values at the end of Describe. While writing, Describe must change nothing.
    bool IsReading() const { return _source != nullptr; }

private:
    friend class Json;
    using Reader = void (*)(const Json&, void* value, JsonOptions);

    JsonFields(const Json& source, const std::type_info& type, JsonOptions options);
    JsonFields(const std::type_info& type, JsonOptions options);
    static std::string_view TakeName(std::string_view& names);
    void Read(std::string_view name, void* value, Reader read, unsigned rules) const;
    void Write(std::string_view name, Json value, unsigned rules);

    const Json* _source = nullptr;
    Json _written;
    JsonOptions _options;
};

#define JSON_FIELDS(...)                            \
    template <class Fields>                         \
    void Describe(Fields& jsonFields) {             \
        jsonFields.Each(#__VA_ARGS__, __VA_ARGS__); \
    }

// What the templates of this file leave to the source file.
struct JsonConversion {
    static void Read(const Json& json, bool& value);
    static void Read(const Json& json, double& value);
    static void Read(const Json& json, float& value);
    static void Read(const Json& json, std::string& value);
    static void Read(const Json& json, Vec2& value);
    static void Read(const Json& json, Vec3& value);
    static void Read(const Json& json, Color& value);
    static void Read(const Json& json, UtcTime& value);
    static void Read(const Json& json, LocalTime& value);
    static Json Write(Vec2 value);
    static Json Write(Vec3 value);
    static Json Write(Color value);
    static Json Write(UtcTime value);
    static Json Write(LocalTime value);
    static long long ReadInteger(const Json& json, long long least, unsigned long long most);
    static int ReadEnum(const Json& json, std::span<const EnumMember> members);

    using MemberReader = void (*)(const Json& key, const Json& member, void* map, JsonOptions);
    static void ReadMembers(const Json& json, void* map, MemberReader read, JsonOptions options);
};

// Reads a list, bare or in "$values", as whatever collection is asked for, whichever "$type" was stored with it.
struct IgnoreCollectionTypeJsonConverter {
    using ItemReader = void (*)(const Json& item, void* collection, JsonOptions);
    static void ToCollection(const Json& json, void* collection, ItemReader add, JsonOptions options);
};

// The closed table of the classes that a "$type" may choose.
struct JsonSerializationBinder {
    static void Add(const std::type_info& base, const std::type_info& type, void* (*make)());
    static std::string BindToName(const std::type_info& type) { return TypeName(type); }
    // A new object of the type that the value names, as a pointer to `base`; null where it names none but `base`.
    static void* BindToType(const Json& json, const std::type_info& base);
};

// Lets a pointer to Base be read as a Derived, where "$type" has that class's name. Base needs a virtual Describe.
//     const JsonSubtype<Command, PlayCard> playCardType;
template <class Base, std::derived_from<Base> Derived>
struct JsonSubtype {
    JsonSubtype() {
        JsonSerializationBinder::Add(typeid(Base), typeid(Derived),
                                     []() -> void* { return static_cast<Base*>(new Derived()); });
    }
};

namespace json_forms {

template <class T>
concept Record = requires(T& value, JsonFields& fields) {
    value.Describe(fields);
};
template <class T>
concept Optional = std::same_as<T, std::optional<typename T::value_type>>;
template <class T>
concept Pointer = requires {
    typename T::element_type;
};
template <class T>
concept Map = requires(T& map) {
    map[map.begin()->first] = std::move(map.begin()->second);
};
template <class T>
concept Array = requires(T& array) {
    array.fill(array[0]);
};

template <Pointer P>
void ReadPointer(const Json& json, P& pointer, JsonOptions options) {
    using T = std::remove_const_t<typename P::element_type>;
    std::unique_ptr<T> made;
    if (!json.IsNull()) {
        if (options.typeNames) made.reset(static_cast<T*>(JsonSerializationBinder::BindToType(json, typeid(T))));
        if constexpr (std::is_default_constructible_v<T>) {
            if (!made) made = std::make_unique<T>();
        }
        if (!made) json.Reject("an object with a \"$type\"");
        json.ReadInto(*made, options);
    }
    pointer = std::move(made);
}

template <Map M>
void ReadMember(const Json& key, const Json& member, void* target, JsonOptions options) {
    M& map = *static_cast<M*>(target);
    member.ReadInto(map[key.As<std::remove_cvref_t<decltype(map.begin()->first)>>()], options);
}

template <class L>
void ReadItem(const Json& item, void* target, JsonOptions options) {
    L& list = *static_cast<L*>(target);
    list.insert(list.end(), item.As<typename L::value_type>(options));
}

}  // namespace json_forms

template <class T>
Json Json::From(const T& value, JsonOptions options) {
    if constexpr (std::is_enum_v<T>) {
        static_assert(NamedEnum<T>, "Include the header that has this enum's names");
        return options.enumNames ? Json(EnumName(value)) : Json(static_cast<long long>(value));
    } else if constexpr (requires { value.ToJson(); } && !json_forms::Record<T>) {
        return value.ToJson();
    } else if constexpr (json_forms::Record<T>) {
        JsonFields fields(typeid(value), options);
        const_cast<T&>(value).Describe(fields);
        return std::move(fields._written);
    } else if constexpr (std::is_convertible_v<const T&, Json>) {
        return value;
    } else if constexpr (requires { JsonConversion::Write(value); }) {
        return JsonConversion::Write(value);
    } else if constexpr (json_forms::Optional<T> || json_forms::Pointer<T>) {
        return value ? From(*value, options) : Json();
    } else if constexpr (json_forms::Map<T>) {
        Json object = Object();
        for (const auto& [key, member] : value)
            object.Set(From(key, {.enumNames = true}).ToText(), From(member, options));
        return object;
    } else {
        Json list = List();
        for (const auto& item : value) list.Add(From(item, options));
        return list;
    }
}

template <class T>
void Json::ReadInto(T& value, [[maybe_unused]] JsonOptions options) const {
    if constexpr (std::same_as<T, Json>) {
        value = *this;
    } else if constexpr (requires { JsonConversion::Read(*this, value); }) {
        JsonConversion::Read(*this, value);
    } else if constexpr (std::integral<T>) {
        using Limits = std::numeric_limits<T>;
        value = static_cast<T>(JsonConversion::ReadInteger(*this, Limits::min(), Limits::max()));
    } else if constexpr (std::is_enum_v<T>) {
        static_assert(NamedEnum<T>, "Include the header that has this enum's names");
        value = static_cast<T>(JsonConversion::ReadEnum(*this, EnumMembers<T>()));
    } else if constexpr (json_forms::Record<T>) {
        JsonFields fields(*this, typeid(value), options);
        value.Describe(fields);
    } else if constexpr (requires { T::FromJson(*this); }) {
        value = T::FromJson(*this);
    } else if constexpr (json_forms::Optional<T>) {
        value.reset();
        if (!IsNull()) ReadInto(value.emplace(), options);
    } else if constexpr (json_forms::Pointer<T>) {
        json_forms::ReadPointer(*this, value, options);
    } else if constexpr (json_forms::Array<T>) {
        auto items = As<std::vector<typename T::value_type>>(options);
        if (items.size() != value.size()) Reject("a list of " + std::to_string(value.size()));
        std::move(items.begin(), items.end(), value.begin());
    } else if constexpr (json_forms::Map<T>) {
        value.clear();
        JsonConversion::ReadMembers(*this, &value, json_forms::ReadMember<T>, options);
    } else {
        value.clear();
        IgnoreCollectionTypeJsonConverter::ToCollection(*this, &value, json_forms::ReadItem<T>, options);
    }
}

template <class T>
JsonFields& JsonFields::operator()(std::string_view name, T& value, unsigned rules) {
    if (IsReading()) {
        const Reader read = [](const Json& json, void* target, JsonOptions options) {
            json.ReadInto(*static_cast<T*>(target), options);
        };
        Read(name, &value, read, rules);
    } else {
        JsonOptions options = _options;
        if (rules & ByName) options.enumNames = true;
        Write(name, Json::From(value, options), rules);
    }
    return *this;
}

}  // namespace engine
