#include "services/local_network.h"

#include <map>

#include "engine/core.h"

namespace services {
namespace {

constexpr const char* kKnock = "Knock";  // a header: the request only tries the way to its host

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

HttpResponse AnswerOk(const HttpRequest&) { return {.status = 200}; }

void Carry(const HttpRequest& request, HttpReply reply) {
    const auto host = Hosts().find(HostName(request.url));
    if (host == Hosts().end()) return reply({.error = "Cannot resolve destination host"});
    const LocalHost::Answer answerOf = request.headers.contains(kKnock) ? AnswerOk : host->second;
    const Callback answer = [request, reply, answerOf] { reply(answerOf(request)); };
    switch (LocalNetwork::ConditionOf(host->first)) {
        case Condition::Working: return answer();
        case Condition::Offline: return reply({.error = "No internet connection"});
        case Condition::Error: return reply({.status = 500});
        case Condition::Slow: Timers::After(nullptr, LocalNetwork::kSlowSeconds, answer); return;
        case Condition::Silent: return;
    }
}

const HttpScheme localScheme("local", Carry);
const LocalHost probe("probe", AnswerOk);

}  // namespace

LocalHost::LocalHost(const std::string& name, Answer answer) { Hosts()[name] = answer; }

void LocalNetwork::SetCondition(Condition condition) { conditions = Conditions{condition}; }
void LocalNetwork::SetCondition(const std::string& host, Condition condition) { conditions->ofHost[host] = condition; }

Condition LocalNetwork::ConditionOf(const std::string& host) {
    const auto own = conditions->ofHost.find(host);
    return own == conditions->ofHost.end() ? conditions->general : own->second;
}

void LocalNetwork::SendForLateWork(const HttpRequest& request, HttpReply onResponse) {
    if (!request.url.starts_with("local://")) {
        Http::Send(request, std::move(onResponse));
        return;
    }
    HttpRequest knock{.url = request.url, .timeoutSeconds = request.timeoutSeconds};
    knock.headers[kKnock] = "1";
    Http::Send(knock, [request, onResponse = std::move(onResponse)](HttpResponse response) {
        if (response.status == 200) {
            response = {.status = 500};
            Guard("a local host", [&] { response = Hosts().at(HostName(request.url))(request); });
        }
        onResponse(std::move(response));
    });
}

}  // namespace services
