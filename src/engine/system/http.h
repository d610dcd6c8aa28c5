#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/ordered_map.h"
#include "engine/core/routine.h"

namespace engine {

enum class HttpMethod { Get, Head, Post };

struct HttpRequest {
    HttpMethod method = HttpMethod::Get;
    std::string url;
    OrderedMap<std::string, std::string> headers;
    std::string body;
    float timeoutSeconds = 30;  // of real time
};

struct HttpResponse {
    int status = 0;  // 0: no answer came
    std::string body;
    std::string error;  // empty unless one of the two below holds

    bool IsNetworkError() const { return status == 0; }
    bool IsHttpError() const { return status >= 400; }
};

using HttpReply = std::function<void(HttpResponse)>;
// Carries a request. It may reply at once, later (on the main thread) or never.
using HttpTransport = std::function<void(const HttpRequest&, HttpReply)>;

// A request under way. `co_await call` goes on once the response is there.
class HttpCall : public WaitObject {
public:
    bool KeepWaiting() const override { return !isDone; }

    bool isDone = false;
    HttpResponse response;
};

// Registers the transport for all addresses of a scheme that isn't the web's.
class HttpScheme {
public:
    HttpScheme(const std::string& name, HttpTransport transport);
};

class Http {
public:
    // Never blocks. There is exactly one response, at the start of a later frame, at the latest after the time-out.
    // Give the request a name before a co_await.
    static std::shared_ptr<HttpCall> Send(const HttpRequest& request, HttpReply onResponse = {});

    // The transport for all other addresses. A program begins without one, so they get no answer.
    static void SetTransport(HttpTransport transport);
    // A transport to the real web, by http and https only.
    static void SendOverNetwork(const HttpRequest& request, HttpReply reply);

    // For a key or value in a query or form: UTF-8 in percent codes, a blank as "+".
    static std::string Escape(std::string_view text);
};

}  // namespace engine
