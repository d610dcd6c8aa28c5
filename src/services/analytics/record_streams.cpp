#include "services/analytics/record_streams.h"

#include "services/analytics/local_stream.h"
#include "services/local_network.h"
#include "services/service_settings.h"

namespace services {
namespace {

HttpResponse Store(const HttpRequest& request) {
    const Json call = Json::Parse(request.body);
    Json::List accepted;
    for (const Json& record : call["records"].Items())
        if (std::optional<Json> data = Json::TryParse(record.ToText()))
            accepted.push_back(Json::Object{{"partitionKey", call["partitionKey"]}, {"data", std::move(*data)}});
    if (!LocalStream::Append(call["stream"].ToText(), accepted)) return {.status = 500};
    const Json answer = Json::Object{{"failed", call["records"].Items().size() - accepted.size()}};
    return {.status = 200, .body = answer.Dump()};
}

const LocalHost localStreams("streams", Store);

}  // namespace

std::shared_ptr<PutRecordsCall> RecordStreams::PutRecords(std::string_view streamName, std::string_view partitionKey,
                                                          const std::vector<std::string>& records) {
    const Json& settings = SettingsOf("streams");
    const Json body = Json::Object{{"region", settings["region"]},
                                   {"identityPool", settings["identityPool"]},
                                   {"stream", streamName},
                                   {"partitionKey", partitionKey},
                                   {"records", Json::From(records)}};
    const auto call = std::make_shared<PutRecordsCall>();
    Http::Send({.method = HttpMethod::Post, .url = settings["address"].Or(""), .body = body.Dump()},
               [call](const HttpResponse& response) {
                   call->isDone = true;
                   if (!response.error.empty()) call->error = response.error;
                   call->failedRecordCount = Json::TryParse(response.body).value_or(nullptr)["failed"].Or(0);
               });
    return call;
}

}  // namespace services
