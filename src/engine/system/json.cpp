#include "engine/system/json.h"

#include <charconv>
#include <map>
#include <nlohmann/json.hpp>
#include <typeindex>

#include "engine/core/format.h"
#include "engine/core/hex_color.h"
#include "engine/core/text.h"
#include "engine/system/unicode.h"

namespace engine {
namespace {

constexpr std::string_view kType = "$type";
constexpr std::size_t kDeepestNesting = 128;
constexpr std::size_t kLongestQuote = 60;

const Json& Null() {
    static const Json null;
    return null;
}

class TreeBuilder final : public nlohmann::json_sax<nlohmann::json> {
public:
    bool null() override { return Put(nullptr); }
    bool boolean(bool value) override { return Put(value); }
    bool number_integer(number_integer_t value) override { return Put(value); }
    bool number_unsigned(number_unsigned_t value) override {
        return std::in_range<long long>(value) ? Put(value) : Put(static_cast<double>(value));
    }
    bool number_float(double value, const std::string&) override { return Put(value); }
    bool string(std::string& text) override { return Put(std::move(text)); }
    bool binary(binary_t&) override { return false; }
    bool key(std::string& name) override {
        _open.back().name = std::move(name);
        return true;
    }
    bool start_object(std::size_t) override { return Open(Json::Object()); }
    bool start_array(std::size_t) override { return Open(Json::List()); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception& error) override {
        // Without the parser's error number, and without its quote of the input, which may be a secret.
        std::string_view message = error.what();
        message.remove_prefix(message.find(' ') + 1);
        throw JsonError(std::string(message.substr(0, message.find("; last read"))));
    }

    Json root;

private:
    struct Container {
        Json value;
        std::string name;  // of the member being read
    };

    bool Open(Json container) {
        if (_open.size() == kDeepestNesting) throw JsonError("nested too deeply");
        _open.push_back({std::move(container), {}});
        return true;
    }
    bool Close() {
        Json closed = std::move(_open.back().value);
        _open.pop_back();
        return Put(std::move(closed));
    }
    bool Put(Json value) {
        if (_open.empty()) {
            root = std::move(value);
        } else if (Container& parent = _open.back(); parent.value.IsList()) {
            parent.value.Add(std::move(value));
        } else {
            parent.value.Set(parent.name, std::move(value));
        }
        return true;
    }

    std::vector<Container> _open;
};

class Printer {
public:
    explicit Printer(bool indented) : _indented(indented) {}

    void Print(const Json& json) {
        if (json.IsNull()) {
            text += "null";
        } else if (json.IsBool()) {
            text += json.As<bool>() ? "true" : "false";
        } else if (json.IsInteger()) {
            text += json.ToText();
        } else if (json.IsNumber()) {
            PrintNumber(json.As<double>());
        } else if (json.IsText()) {
            PrintText(json.ToText());
        } else if (json.IsList()) {
            PrintAll('[', json.Items(), ']');
        } else {
            PrintAll('{', json.Members(), '}');
        }
    }

    std::string text;

private:
    void Print(const Json::Object::Entry& member) {
        PrintText(member.first);
        text += _indented ? ": " : ":";
        Print(member.second);
    }

    void PrintAll(char open, const auto& elements, char close) {
        text += open;
        ++_depth;
        for (const auto& element : elements) {
            if (&element != &*elements.begin()) text += ',';
            BreakLine();
            Print(element);
        }
        --_depth;
        if (!elements.empty()) BreakLine();
        text += close;
    }

    void BreakLine() {
        if (_indented) text.append("\n").append(2 * _depth, ' ');
    }

    void PrintNumber(double value) {
        if (std::isnan(value)) return PrintText("NaN");
        if (std::isinf(value)) return PrintText(value > 0 ? "Infinity" : "-Infinity");
        const std::string digits = engine::ToText(value);
        text += digits;
        if (digits.find_first_of(".e") == std::string::npos) text += ".0";
    }

    // One broken byte would make the whole document unreadable.
    void PrintText(std::string_view value) {
        constexpr std::string_view special = "\"\\\b\f\n\r\t", escaped = "\"\\bfnrt";
        text += '"';
        for (const char c : Unicode::Repair(value)) {
            if (const std::size_t index = special.find(c); index != std::string_view::npos) {
                text += {'\\', escaped[index]};
            } else if (static_cast<unsigned char>(c) < ' ') {
                text += Format("\\u{0:X4}", static_cast<int>(c));
            } else {
                text += c;
            }
        }
        text += '"';
    }

    bool _indented;
    std::size_t _depth = 0;
};

// Runs a step of reading, and adds its place to an error.
void At(std::string_view place, const auto& read) {
    try {
        read();
    } catch (JsonError& error) {
        error.Within(place);
        throw;
    }
}

const Json* FindIgnoringCase(const Json& object, std::string_view name) {
    if (const Json* exact = object.Find(name)) return exact;
    for (const auto& [key, member] : object.Members())
        if (EqualsIgnoringCase(key, name)) return &member;
    return nullptr;
}

// As [1, 2] or as {"x": 1, "y": 2}; each letter names one component.
void ReadComponents(const Json& json, std::string_view letters, std::size_t least,
                    std::initializer_list<float*> components) {
    const bool isList = json.IsList() && json.Items().size() >= least && json.Items().size() <= letters.size();
    if (!isList && !json.IsObject()) json.Reject(Format("the numbers {0}, as a list or an object", letters));
    for (std::size_t i = 0; i < letters.size(); ++i) {
        const std::string_view name = letters.substr(i, 1);
        const Json* given = isList ? &json[i] : FindIgnoringCase(json, name);
        if (given && !given->IsNull()) At(name, [&] { given->ReadInto(*components.begin()[i]); });
    }
}

// Takes a text apart from the front. A mismatch is remembered.
struct Scanner {
    std::string_view rest;
    bool failed = false;

    bool Take(char c) {
        if (!rest.starts_with(c)) return false;
        rest.remove_prefix(1);
        return true;
    }
    bool AtDigit() const { return !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; }
    int Digits(int count, int most = 9999) {
        int value = 0;
        for (; count > 0 && AtDigit(); --count, rest.remove_prefix(1)) value = value * 10 + (rest[0] - '0');
        failed |= count > 0 || value > most;
        return value;
    }
    int After(char separator, int most) {
        failed |= !Take(separator);
        return Digits(2, most);
    }
};

Duration ScanTimeOfDay(Scanner& scanner) {
    using namespace std::chrono;
    Duration time = hours(scanner.Digits(2, 23));
    time += minutes(scanner.After(':', 59));
    if (scanner.Take(':')) time += seconds(scanner.Digits(2, 59));
    if (scanner.Take('.'))
        for (int weight = 100; scanner.AtDigit(); weight /= 10) time += milliseconds(scanner.Digits(1) * weight);
    return time;
}

using Subtypes = std::map<std::pair<std::type_index, std::string>, void* (*)()>;
Subtypes& AllSubtypes() {
    static Subtypes subtypes;
    return subtypes;
}

// "Outer.Name, Module" is "Name".
std::string StoredTypeName(const Json& json) {
    std::string name = json[kType].ToText();
    name = name.substr(0, name.find(','));
    return name.substr(name.find_last_of(".+:") + 1);
}

void RequireType(const Json& json, const std::type_info& type) {
    const std::string name = StoredTypeName(json);
    if (!name.empty() && name != JsonSerializationBinder::BindToName(type))
        throw JsonSerializationBinderException(Format("\"{0}\" is no known kind of {1}", name, TypeName(type)));
}

std::string Quote(const Json& json) {
    return json.IsObject() ? "an object" : json.IsList() ? "a list" : Unicode::Left(json.Dump(), kLongestQuote);
}

}  // namespace

void JsonError::Within(std::string_view step) {
    _place = Format("{0}{1}{2}", step, _place.empty() || _place.starts_with('[') ? "" : ".", _place);
    _message = _place + ": " + _problem;
}

Json::Json() = default;
Json::Json(std::nullptr_t) {}
Json::Json(float value) : _value(double{value}) {
    const std::string digits = engine::ToText(value);
    std::from_chars(digits.data(), digits.data() + digits.size(), std::get<double>(_value));
}
Json::Json(double value) : _value(value) {}
Json::Json(const char* text) : _value(std::string(text)) {}
Json::Json(std::string_view text) : _value(std::string(text)) {}
Json::Json(std::string text) : _value(std::move(text)) {}
Json::Json(List items) : _value(std::move(items)) {}
Json::Json(Object members) : _value(std::move(members)) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json::~Json() = default;

Json& Json::operator=(Json other) noexcept {
    _value = std::move(other._value);
    return *this;
}

void Json::SetBool(bool value) { _value = value; }
void Json::SetInteger(long long value) { _value = value; }

Json Json::Parse(std::string_view text) {
    TreeBuilder builder;
    nlohmann::json::sax_parse(text, &builder);
    return std::move(builder.root);
}

std::optional<Json> Json::TryParse(std::string_view text) {
    try {
        return Parse(text);
    } catch (const JsonError&) {
        return std::nullopt;
    }
}

std::string Json::Dump(bool indented) const {
    Printer printer(indented);
    printer.Print(*this);
    return std::move(printer.text);
}

std::string Json::ToText() const {
    if (const auto* text = std::get_if<std::string>(&_value)) return *text;
    if (const auto* truth = std::get_if<bool>(&_value)) return engine::ToText(*truth);
    if (const auto* integer = std::get_if<long long>(&_value)) return std::to_string(*integer);
    if (const auto* number = std::get_if<double>(&_value)) return engine::ToText(*number);
    return IsNull() ? "" : Dump();
}

bool Json::IsNull() const { return std::holds_alternative<std::monostate>(_value); }
bool Json::IsBool() const { return std::holds_alternative<bool>(_value); }
bool Json::IsInteger() const { return std::holds_alternative<long long>(_value); }
bool Json::IsNumber() const { return IsInteger() || std::holds_alternative<double>(_value); }
bool Json::IsText() const { return std::holds_alternative<std::string>(_value); }
bool Json::IsList() const { return std::holds_alternative<List>(_value); }
bool Json::IsObject() const { return std::holds_alternative<Object>(_value); }

bool Json::operator==(const Json& other) const {
    if (IsNumber() && other.IsNumber() && IsInteger() != other.IsInteger()) return As<double>() == other.As<double>();
    return _value == other._value;
}

const Json::List& Json::Items() const {
    static const List none;
    if (IsNull()) return none;
    if (!IsList()) Reject("a list");
    return std::get<List>(_value);
}

Json::List& Json::Items() {
    if (IsNull()) _value = List();
    return const_cast<List&>(std::as_const(*this).Items());
}

const Json::Object& Json::Members() const {
    static const Object none;
    if (IsNull()) return none;
    if (!IsObject()) Reject("an object");
    return std::get<Object>(_value);
}

Json::Object& Json::Members() {
    if (IsNull()) _value = Object();
    return const_cast<Object&>(std::as_const(*this).Members());
}

void Json::Add(Json item) { Items().push_back(std::move(item)); }
void Json::Set(const std::string& name, Json value) { Members()[name] = std::move(value); }

const Json& Json::operator[](std::string_view name) const {
    const Json* member = Find(name);
    return member ? *member : Null();
}

const Json& Json::operator[](std::size_t index) const {
    return IsList() && index < Items().size() ? Items()[index] : Null();
}

const Json* Json::Find(std::string_view name) const { return IsObject() ? Members().Find(name) : nullptr; }

void Json::Reject(std::string_view form) const {
    throw JsonError(Format("expected {0}, found {1}", form, Quote(*this)));
}

std::string IsoText(UtcTime time) {
    using namespace std::chrono;
    const auto midnight = floor<days>(time);
    const year_month_day date(midnight);
    const hh_mm_ss clock(time - midnight);
    std::string text =
        Format("{0:D4}-{1:D2}-{2:D2}T{3:D2}:{4:D2}:{5:D2}", int{date.year()}, unsigned{date.month()},
               unsigned{date.day()}, clock.hours().count(), clock.minutes().count(), clock.seconds().count());
    if (clock.subseconds().count() != 0) text += Format(".{0:D3}", clock.subseconds().count());
    return text + 'Z';
}

std::optional<UtcTime> ParseIsoTime(std::string_view text) {
    using namespace std::chrono;
    Scanner scanner{Trim(text)};
    const year_month_day date{year(scanner.Digits(4)), month(scanner.After('-', 12)), day(scanner.After('-', 31))};
    UtcTime time = sys_days(date);
    if (scanner.Take('T') || scanner.Take(' ')) time += ScanTimeOfDay(scanner);
    if (scanner.Take('+')) {
        time -= ScanTimeOfDay(scanner);
    } else if (scanner.Take('-')) {
        time += ScanTimeOfDay(scanner);
    } else {
        scanner.Take('Z');
    }
    if (scanner.failed || !scanner.rest.empty() || !date.ok()) return std::nullopt;
    return time;
}

JsonFields::JsonFields(const Json& source, const std::type_info& type, JsonOptions options)
    : _source(&source), _options(options) {
    if (!source.IsObject() && !source.IsNull()) source.Reject("an object");
    if (options.typeNames) RequireType(source, type);
}

JsonFields::JsonFields(const std::type_info& type, JsonOptions options) : _written(Json::Object()), _options(options) {
    if (options.typeNames) _written.Set(std::string(kType), JsonSerializationBinder::BindToName(type));
}

std::string_view JsonFields::TakeName(std::string_view& names) {
    const std::string_view name = names.substr(0, names.find(','));
    names.remove_prefix(std::min(names.size(), name.size() + 1));
    return Trim(name);
}

void JsonFields::Read(std::string_view name, void* value, Reader read, unsigned rules) const {
    const Json* member = FindIgnoringCase(*_source, name);
    At(name, [&] {
        if (rules & Required && (!member || member->IsNull())) throw JsonError("expected a value, found none");
        if (member) read(*member, value, _options);
    });
}

void JsonFields::Write(std::string_view name, Json value, unsigned rules) {
    if (value.IsNull() && (_options.omitNulls || rules & (OmitNull | OmitDefault))) return;
    if (rules & OmitDefault && (value == false || value == 0 || value == "")) return;
    _written.Set(std::string(name), std::move(value));
}

void JsonConversion::Read(const Json& json, bool& value) {
    if (json.IsBool()) {
        value = std::get<bool>(json._value);
    } else if (json.IsNumber()) {
        value = json != 0;
    } else {
        const std::string text = json.ToText();
        if (!EqualsIgnoringCase(text, "true") && !EqualsIgnoringCase(text, "false")) json.Reject("true or false");
        value = EqualsIgnoringCase(text, "true");
    }
}

void JsonConversion::Read(const Json& json, double& value) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    if (const auto* number = std::get_if<double>(&json._value)) {
        value = *number;
    } else if (json == "NaN") {
        value = std::numeric_limits<double>::quiet_NaN();
    } else if (json == "Infinity" || json == "-Infinity") {
        value = json == "Infinity" ? infinity : -infinity;
    } else if (const auto parsed = ParseNumber(json.ToText())) {
        value = *parsed;
    } else {
        json.Reject("a number");
    }
}

void JsonConversion::Read(const Json& json, float& value) { value = static_cast<float>(json.As<double>()); }

void JsonConversion::Read(const Json& json, std::string& value) {
    if (json.IsList() || json.IsObject()) json.Reject("a text");
    value = json.IsBool() ? json.Dump() : json.ToText();
}

void JsonConversion::Read(const Json& json, Vec2& value) { ReadComponents(json, "xy", 2, {&value.x, &value.y}); }

void JsonConversion::Read(const Json& json, Vec3& value) {
    ReadComponents(json, "xyz", 2, {&value.x, &value.y, &value.z});
}

void JsonConversion::Read(const Json& json, Color& value) {
    if (!json.IsText()) return ReadComponents(json, "rgba", 3, {&value.r, &value.g, &value.b, &value.a});
    const auto color = ParseHexColor(json.ToText());
    if (!color) json.Reject("a colour like \"#RRGGBB\" or \"#RRGGBBAA\"");
    value = *color;
}

void JsonConversion::Read(const Json& json, UtcTime& value) {
    const auto time = ParseIsoTime(json.ToText());
    if (!time) json.Reject("a time like \"2025-01-15T12:00:00Z\"");
    value = *time;
}

void JsonConversion::Read(const Json& json, LocalTime& value) {
    const UtcTime time = json.As<UtcTime>();
    const bool hasZone = Trim(json.ToText()).find_first_of("Z+-", std::size("2025-01-15")) != std::string_view::npos;
    value = hasZone ? Clock::ToLocal(time) : LocalTime(time.time_since_epoch());
}

Json JsonConversion::Write(Vec2 value) { return Json::Object{{"x", value.x}, {"y", value.y}}; }
Json JsonConversion::Write(Vec3 value) { return Json::Object{{"x", value.x}, {"y", value.y}, {"z", value.z}}; }
Json JsonConversion::Write(Color c) { return Json::Object{{"r", c.r}, {"g", c.g}, {"b", c.b}, {"a", c.a}}; }
Json JsonConversion::Write(UtcTime value) { return IsoText(value); }
Json JsonConversion::Write(LocalTime value) { return ReplaceAll(IsoText(UtcTime(value.time_since_epoch())), "Z", ""); }

long long JsonConversion::ReadInteger(const Json& json, long long least, unsigned long long most) {
    std::optional<long long> value;
    if (const auto* integer = std::get_if<long long>(&json._value)) {
        value = *integer;
    } else if (const auto* number = std::get_if<double>(&json._value)) {
        if (std::trunc(*number) == *number && std::abs(*number) < 0x1p63) value = static_cast<long long>(*number);
    } else if (json.IsText()) {
        value = ParseInteger(json.ToText());
    }
    if (!value) json.Reject("a whole number");
    // The upper half of an unsigned 64-bit value is written as a negative number.
    if (most == std::numeric_limits<unsigned long long>::max()) return *value;
    if (*value < least || std::cmp_greater(*value, most))
        json.Reject(Format("a whole number from {0} to {1}", least, most));
    return *value;
}

int JsonConversion::ReadEnum(const Json& json, std::span<const EnumMember> members) {
    const std::string text = json.ToText();
    if (ParseInteger(text)) return json.As<int>();
    if (auto exact = std::ranges::find(members, text, &EnumMember::name); exact != members.end()) return exact->value;
    std::vector<std::string> names;
    for (const EnumMember& member : members) {
        if (EqualsIgnoringCase(member.name, text)) return member.value;
        names.emplace_back(member.name);
    }
    json.Reject("one of " + Join(names, ", "));
}

void IgnoreCollectionTypeJsonConverter::ToCollection(const Json& json, void* collection, ItemReader add,
                                                     JsonOptions options) {
    const bool wrapped = json.Contains("$values") || json.Contains(kType);
    const Json& list = wrapped ? json["$values"] : json;
    if (!list.IsList() && !list.IsNull())
        throw JsonError(Format("Unknown token type: {0}, expected a list", Quote(list)));
    const Json::List& items = list.Items();
    for (std::size_t i = 0; i < items.size(); ++i) {
        try {
            add(items[i], collection, options);
        } catch (const JsonSerializationBinderException&) {
            // Written by another version of the game; the other elements are still good.
        } catch (JsonError& error) {
            error.Within(Format("[{0}]", i));
            throw;
        }
    }
}

void JsonConversion::ReadMembers(const Json& json, void* map, MemberReader read, JsonOptions options) {
    for (const auto& entry : json.Members())
        if (entry.first != kType) At(entry.first, [&] { read(entry.first, entry.second, map, options); });
}

void JsonSerializationBinder::Add(const std::type_info& base, const std::type_info& type, void* (*make)()) {
    AllSubtypes()[{base, BindToName(type)}] = make;
}

void* JsonSerializationBinder::BindToType(const Json& json, const std::type_info& base) {
    const auto found = AllSubtypes().find({base, StoredTypeName(json)});
    if (found != AllSubtypes().end()) return found->second();
    RequireType(json, base);
    return nullptr;
}

}  // namespace engine
