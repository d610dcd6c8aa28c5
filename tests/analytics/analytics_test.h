#pragma once

#include "engine/system/files.h"
#include "engine/system/http.h"
#include "services/analytics/local_stream.h"

// A service that the test answers for, in place of the local one. Make it before anything reads the settings.
class ScriptedService {
public:
    struct Request {
        double time;
        std::string url;
        Json body;
    };

    explicit ScriptedService(const std::string& section) {
        const Json settings = Json::Object{{section, Json::Object{{"address", "https://scripted.test"}}}};
        Files::Write(Files::PathOf(Folder::Persistent, "services.json"), settings.Dump());
        Http::SetTransport([this](const HttpRequest& request, const HttpReply& reply) {
            requests.push_back({Clock::RealTime(), request.url, Json::Parse(request.body)});
            reply(answer(requests.back()));
        });
    }

    void AlwaysAnswer(int status, std::string body = {}) {
        answer = [=](const Request&) { return HttpResponse{status, body, status == 0 ? "no answer" : ""}; };
    }
    // In whole seconds.
    std::vector<int> Pauses() const {
        std::vector<int> pauses;
        for (std::size_t i = 1; i < requests.size(); ++i)
            pauses.push_back(static_cast<int>(std::lround(requests[i].time - requests[i - 1].time)));
        return pauses;
    }

    std::function<HttpResponse(const Request&)> answer = [](const Request&) { return HttpResponse{200, "{}"}; };
    std::vector<Request> requests;
};

// What a local stream holds, each record with its "name" and "parameters", whatever its service calls them.
inline Json::List RecordsIn(std::string_view stream) {
    Json::List records = services::LocalStream::Read(stream);
    for (Json& record : records) {
        if (!record.Contains("data")) continue;
        record.Set("name", record["data"]["eventName"]);
        record.Set("parameters", record["data"]["eventData"]);
    }
    return records;
}

inline std::vector<std::string> NamesIn(std::string_view stream) {
    std::vector<std::string> names;
    for (const Json& record : RecordsIn(stream)) names.push_back(record["name"].ToText());
    return names;
}

// The parameters of the first record of that name.
inline Json ParametersIn(std::string_view stream, std::string_view name) {
    for (const Json& record : RecordsIn(stream))
        if (record["name"] == name) return record["parameters"];
    throw std::runtime_error(Format("{0} has no \"{1}\"", stream, name));
}
