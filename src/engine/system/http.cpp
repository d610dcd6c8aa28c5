#include "engine/system/http.h"

#include <map>

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/program.h"

namespace engine {
namespace {

constexpr float kStallSeconds = 1;

struct Exchange {
    std::shared_ptr<HttpCall> call;
    HttpReply onResponse;
    std::int64_t sentInFrame;
    double deadline;
    std::optional<HttpResponse> arrived;

    bool IsDue() const { return Clock::FrameCount() > sentInFrame && (arrived || HasTimedOut()); }

    // A reply that came while the window was minimised is only handed in during the first frame after that.
    bool HasTimedOut() const {
        const float step = Clock::DeltaTime(TimeBase::Real);
        return Clock::HasReached(deadline + (step > kStallSeconds ? step : 0), TimeBase::Real);
    }

    void Finish() {
        HttpResponse& response = call->response;
        response = std::move(arrived).value_or(HttpResponse{.error = "Request timeout"});
        if (response.IsHttpError() && response.error.empty()) response.error = Format("HTTP {0}", response.status);
        call->isDone = true;
        if (onResponse) Guard("the handler of a response", [&] { onResponse(response); });
    }
};

Global<std::vector<std::shared_ptr<Exchange>>> underWay;
Global<HttpTransport> webTransport;

std::map<std::string, HttpTransport>& Schemes() {
    static std::map<std::string, HttpTransport> schemes;
    return schemes;
}

const HttpTransport& TransportFor(const std::string& url) {
    const auto own = Schemes().find(url.substr(0, url.find("://")));
    return own == Schemes().end() ? *webTransport : own->second;
}

bool HasBrokenHeader(const HttpRequest& request) {
    return std::ranges::any_of(request.headers, [](const auto& header) {
        return (header.first + header.second).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos;
    });
}

void FinishWhatIsDue() {
    // A handler may send again, which lengthens the list.
    for (std::size_t i = 0; i < underWay->size(); ++i)
        if (const std::shared_ptr<Exchange> exchange = (*underWay)[i]; exchange->IsDue()) exchange->Finish();
    std::erase_if(*underWay, [](const auto& exchange) { return exchange->call->isDone; });
}

const FrameStep responseStep(Phase::Responses, FinishWhatIsDue);

}  // namespace

HttpScheme::HttpScheme(const std::string& name, HttpTransport transport) { Schemes()[name] = std::move(transport); }

std::shared_ptr<HttpCall> Http::Send(const HttpRequest& request, HttpReply onResponse) {
    const auto exchange = std::make_shared<Exchange>(std::make_shared<HttpCall>(), std::move(onResponse),
                                                     Clock::FrameCount(), Clock::RealTime() + request.timeoutSeconds);
    underWay->push_back(exchange);
    const HttpReply reply = [weak = std::weak_ptr(exchange)](HttpResponse response) {
        if (const auto waiting = weak.lock(); waiting && !waiting->arrived) waiting->arrived = std::move(response);
    };
    const HttpTransport transport = TransportFor(request.url);
    if (HasBrokenHeader(request)) {
        reply({.error = "A header holds a line break"});
    } else if (!transport || !Guard("a transport", [&] { transport(request, reply); })) {
        reply({.error = "Cannot connect to destination host"});
    }
    return exchange->call;
}

void Http::SetTransport(HttpTransport transport) { webTransport = std::move(transport); }

std::string Http::Escape(std::string_view text) {
    std::string escaped;
    for (const unsigned char c : text) {
        if ((c < 0x80 && std::isalnum(c)) || c == '-' || c == '_' || c == '.') {
            escaped += static_cast<char>(c);
        } else {
            escaped += c == ' ' ? "+" : Format("%{0:X2}", int{c});
        }
    }
    return escaped;
}

}  // namespace engine
