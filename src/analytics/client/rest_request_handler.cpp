/*
 * Posts a JSON body and hands the outcome to one callback, as a response or, if the callback
 * itself throws, as a request error.
 */
#include "analytics/client/rest_request_handler.h"

#include "engine/system/http.h"

namespace Ombrix::Internal {

void RestRequestHandler::MakePostRequest(const std::string& url, std::string body, Handler callback) {
    // With a rate of 0.25, a draw of 0.1 fails and one of 0.6 goes on to the real request. A
    // simulated failure calls back before this method returns, and what the callback throws then
    // reaches the caller.
    if (const float rate = *OmbrixSettings::NetworkRequestFailureRate; rate > 0) {
        if (const double draw = Random::Cosmetic().Fraction(); draw < rate) {
            const RestResponse response{.error = Format("Simulated network failure {0} < {1}", draw, rate),
                                        .isNetworkError = true};
            return callback(&response, nullptr);
        }
    }
    const HttpRequest request{.method = HttpMethod::Post,
                              .url = url,
                              .headers = {{"Content-Type", "application/json"}},
                              .body = std::move(body)};
    Http::Send(request, [callback = std::move(callback)](const HttpResponse& answer) {
        RestResponse response{.code = answer.status,
                              .error = answer.error,
                              .isHttpError = answer.IsHttpError(),
                              .isNetworkError = answer.IsNetworkError()};
        // The body of an error answer is dropped, so callers have to go by `code` and `error`.
        if (!response.isError()) response.json = answer.body;
        try {
            callback(&response, nullptr);
        } catch (const std::exception& exception) {
            const RequestError error{"An Exception ocurred", exception.what()};
            callback(nullptr, &error);
        }
    });
}

}  // namespace Ombrix::Internal
