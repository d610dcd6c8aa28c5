#pragma once

#include <string>

#include "engine/system/http.h"

namespace services {

enum class Condition {
    Working,
    Offline,  // "no answer", at once
    Error,    // status 500
    Slow,     // works, after LocalNetwork::kSlowSeconds
    Silent,   // nothing, until the request times out
};

// Registers a service that answers the addresses "local://NAME/..." inside this process:
//     const LocalHost probe("probe", AnswerProbe);
class LocalHost {
public:
    using Answer = engine::HttpResponse (*)(const engine::HttpRequest&);
    LocalHost(const std::string& name, Answer answer);
};

// The way to the local hosts, which can be made to fail.
class LocalNetwork {
public:
    static constexpr float kSlowSeconds = 1.5f;

    // For all hosts, also those that had a condition of their own.
    static void SetCondition(Condition condition);
    static void SetCondition(const std::string& host, Condition condition);
    static Condition ConditionOf(const std::string& host);

    // As Http::Send, but a local host gets the request only in the moment in which `onResponse` hears the outcome. So
    // it never does work of which the sender doesn't learn.
    static void SendForLateWork(const engine::HttpRequest& request, engine::HttpReply onResponse);
};

}  // namespace services
