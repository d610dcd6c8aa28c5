#include "services/local_network.h"

#include <map>

#include "engine/core.h"

namespace services {
namespace {

struct Conditions {
    Condition general = Condition::Working;
    std::map<std::string, Condition> ofHost;
};
Global<Conditions> conditions;

std::map<std::string, LocalHost::Answer>& Hosts() {
    static std::map<std::string, LocalHost::Answer> hosts;
    return hosts;
}

std::string HostName(const std::string& url) {
    const std::size_t start = url.find("://") + 3;
    return url.substr(start, url.find_first_of("/?", start) - start);
}

void Carry(const HttpRequest& request, HttpReply reply) {
    const auto host = Hosts().find(HostName(request.url));
    if (host == Hosts().end()) return reply({.error = "Cannot resolve destination host"});
    const Callback answer = [request, reply, answerOf = host->second] { reply(answerOf(request)); };
    switch (LocalNetwork::ConditionOf(host->first)) {
        case Condition::Working: return answer();
        case Condition::Offline: return reply({.error = "No internet connection"});
        case Condition::Error: return reply({.status = 500});
        case Condition::Slow: Timers::After(nullptr, LocalNetwork::kSlowSeconds, answer); return;
        case Condition::Silent: return;
    }
}

const HttpScheme localScheme("local", Carry);
const LocalHost probe("probe", [](const HttpRequest&) { return HttpResponse{.status = 200}; });

}  // namespace

LocalHost::LocalHost(const std::string& name, Answer answer) { Hosts()[name] = answer; }

void LocalNetwork::SetCondition(Condition condition) { conditions = Conditions{condition}; }
void LocalNetwork::SetCondition(const std::string& host, Condition condition) { conditions->ofHost[host] = condition; }

Condition LocalNetwork::ConditionOf(const std::string& host) {
    const auto own = conditions->ofHost.find(host);
    return own == conditions->ofHost.end() ? conditions->general : own->second;
}

}  // namespace services
