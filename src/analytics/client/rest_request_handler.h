#pragma once

#include "engine/core.h"

namespace Ombrix {

struct OmbrixSettings {
    static inline Global<float> NetworkRequestFailureRate;  // the share of requests that fail without being sent
};

namespace Internal {

class RestRequestHandler {
public:
    struct RestResponse {
        std::int64_t code = 0;
        std::string error;
        std::string json;  // unless it is an error
        bool isHttpError = false, isNetworkError = false;

        bool isError() const { return isHttpError || isNetworkError; }
    };
    struct RequestError {
        std::string message, exception;
    };
    using Handler = std::function<void(const RestResponse*, const RequestError*)>;  // gets one of the two

    // A request that is never answered ends as a network error. A callback that throws over the response is called
    // again, with that as the error.
    static void MakePostRequest(const std::string& url, std::string body, Handler callback);
};

}  // namespace Internal
}  // namespace Ombrix
