#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// What an event carries, in order. Having no parameters (`{}`) is not the same as having an empty map. A member of an
// enumeration travels as its name.
struct EventParameters : std::optional<Json::Object> {
    EventParameters() = default;
    EventParameters(Json::Object members) : optional(std::move(members)) {}
    EventParameters(std::initializer_list<Json::Object::Entry> members) : optional(Json::Object(members)) {}

    Json ToJson() const { return has_value() ? Json(**this) : Json(); }
};
