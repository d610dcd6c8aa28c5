#include "services/cloud/request.h"

namespace services::cloud {
namespace {

bool IsTextUpTo(const Json& value, std::size_t longest) {
    return value.IsText() && !value.ToText().empty() && value.ToText().size() <= longest;
}

}  // namespace

// The value itself stays out of the message: it may be a secret, and messages are logged.
void RefuseValue(std::string_view name, std::string_view expected) {
    throw Refusal(CloudErrorCode::InvalidParams, Format("Invalid input parameters: {0} must be {1}", name, expected));
}

int Whole(const Json& request, std::string_view name, int least, int most) {
    const Json& value = request[name];
    if (!value.IsInteger() || value.As<long long>() < least || value.As<long long>() > most)
        RefuseValue(name, Format("a whole number from {0} to {1}", least, most));
    return value.As<int>();
}

std::string Text(const Json& request, std::string_view name, std::size_t longest) {
    if (!IsTextUpTo(request[name], longest)) RefuseValue(name, Format("a text of 1 to {0} bytes", longest));
    return request[name].ToText();
}

const Json::List& List(const Json& request, std::string_view name) {
    if (!request[name].IsList()) RefuseValue(name, "a list");
    return request[name].Items();
}

const Json::Object& Members(const Json& request, std::string_view name) {
    if (!request[name].IsObject()) RefuseValue(name, "an object");
    return request[name].Members();
}

std::vector<std::string> Texts(const Json& request, std::string_view name) {
    std::vector<std::string> texts;
    for (const Json& item : List(request, name)) {
        if (!IsTextUpTo(item, kLongestName)) RefuseValue(name, "a list of ids");
        texts.push_back(item.ToText());
    }
    return texts;
}

std::string OptionalText(const Json& request, std::string_view name) {
    return request[name].IsNull() || request[name] == Json("") ? "" : Text(request, name);
}

const Json::List& OptionalList(const Json& request, std::string_view name) {
    return request[name].IsNull() ? request[name].Items() : List(request, name);
}

bool Flag(const Json& request, std::string_view name) {
    if (!request[name].IsNull() && !request[name].IsBool()) RefuseValue(name, "true or false");
    return request[name].Or(false);
}

void RequireName(std::string_view map, std::string_view key) {
    if (!IsTextUpTo(key, kLongestName)) RefuseValue(map, Format("keyed by texts of 1 to {0} bytes", kLongestName));
}

}  // namespace services::cloud
