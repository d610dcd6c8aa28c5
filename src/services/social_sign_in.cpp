#include "services/social_sign_in.h"

#include "engine/core/format.h"
#include "engine/core/global.h"
#include "engine/core/text.h"
#include "engine/core/timers.h"
#include "engine/draw/pixels.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "services/cloud/social_token.h"
#include "services/local_network.h"
#include "services/service_settings.h"

using namespace engine;

namespace services {
namespace {

constexpr const char* kUserKey = "social:user";
constexpr const char* kPermissionsKey = "social:permissions";
constexpr float kMoment = 0.001f, kTimeoutSeconds = 15;
constexpr int kUnsupported = 100, kInvalidToken = 190, kLargestPicture = 512;

PersonChooser::Window chooser = nullptr;
Global<bool> isInitialized;

std::string Address() { return SettingsOf(FacebookClient::kHost)["address"].Or(""); }

std::vector<TestPerson> People() {
    std::vector<TestPerson> people;
    Guard("reading the test people", [&] { SettingsOf(FacebookClient::kHost)["people"].ReadInto(people); });
    return people;
}

// --- The host

HttpResponse Answer(const Json& body, int status = 200) { return {.status = status, .body = body.Dump()}; }

HttpResponse Refuse(int code, const char* message) {
    return Answer(Json::Object{{"error", Json::Object{{"message", message}, {"code", code}}}}, 400);
}

HttpResponse Profile(const TestPerson& person, std::string_view permissions) {
    Json granted = Json::List();
    for (const std::string_view name : Split(permissions, ','))
        if (!name.empty()) granted.Add(Json::Object{{"permission", name}, {"status", "granted"}});
    return Answer(Json::Object{{"id", person.id},
                               {"name", person.name},
                               {"first_name", person.first_name},
                               {"permissions", Json::Object{{"data", granted}}}});
}

int WidthIn(std::string_view query) {
    for (const std::string_view pair : Split(query, '&'))
        if (pair.starts_with("width="))
            return static_cast<int>(std::clamp(ParseInteger(pair.substr(6)).value_or(0), 1LL, 1LL * kLargestPicture));
    return 128;
}

HttpResponse Picture(const TestPerson& person, int width) {
    const auto drawing = Files::Read(Files::PathOf(Folder::Assets, "art/" + Files::SafeName(person.picture) + ".svg"));
    const auto pixels = drawing ? Pixels::Rasterise(*drawing, width, width) : std::nullopt;
    return pixels ? HttpResponse{.status = 200, .body = pixels->EncodePng()} : Refuse(kUnsupported, "No picture");
}

HttpResponse Serve(const HttpRequest& request) {
    const std::vector<std::string_view> address = Split(request.url, '?');
    const std::vector<std::string_view> path = Split(address[0], '/');  // "local:", "", the host, who, what
    const std::string_view who = path.size() > 3 ? path[3] : "", what = path.size() > 4 ? path[4] : "";
    const int width = WidthIn(address.back());
    const std::string* token = request.headers.Find("Authorization");

    for (const TestPerson& person : People()) {
        if (who == "me" ? !token || *token != FacebookTokenOf(person.id) : who != person.id) continue;
        if (request.method != HttpMethod::Get) return Refuse(kUnsupported, "Nothing is published from this device");
        if (what.empty()) return Profile(person, Preferences::GetString(kPermissionsKey));
        if (what == "picture.png") return Picture(person, width);
        if (what != "picture") break;
        const std::string url = Format("{0}/{1}/picture.png?width={2}", Address(), person.id, width);
        return Answer(Json::Object{{"data", Json::Object{{"url", url}}}});
    }
    return who == "me" && what.empty() ? Refuse(kInvalidToken, "The session has ended")
                                       : Refuse(kUnsupported, "There is no such thing");
}

const LocalHost host(FacebookClient::kHost, Serve);

// --- The clients

void Send(const std::string& query, const std::string& token, const FacebookClient::Form& form,
          FacebookClient::Handler handler) {
    HttpRequest request{.method = form.empty() ? HttpMethod::Get : HttpMethod::Post,
                        .url = Address() + query,
                        .headers = {{"Authorization", token}},
                        .timeoutSeconds = kTimeoutSeconds};
    for (const auto& [key, value] : form)
        request.body += (request.body.empty() ? "" : "&") + Http::Escape(key) + "=" + Http::Escape(value);
    Http::Send(request, [handler = std::move(handler)](const HttpResponse& response) {
        handler({.error = response.error, .rawResult = response.body});
    });
}

// The service has to know the chosen person, so that a sign-in fails while it does.
void AskWho(std::function<void(const SocialResult&, const TestPerson&)> handler) {
    chooser(People(), [handler](const std::optional<TestPerson>& person) {
        if (!person) return handler({.cancelled = true}, {});
        Send("/" + person->id, "", {}, [=](const SocialResult& result) { handler(result, *person); });
    });
}

}  // namespace

PersonChooser::PersonChooser(Window window) { chooser = window; }

void FacebookClient::Init(Callback completed) {
    Timers::After(nullptr, kMoment, [completed = std::move(completed)] {
        isInitialized = true;
        completed();
    });
}

bool FacebookClient::IsInitialized() { return *isInitialized; }

void FacebookClient::LogInWithReadPermissions(const std::vector<std::string>& permissions, Handler handler) {
    AskWho([=](const SocialResult& result, const TestPerson& person) {
        if (!result.cancelled && result.error.empty()) {
            Preferences::SetString(kUserKey, person.id);
            Preferences::SetString(kPermissionsKey, Join(permissions, ","));
        }
        handler(result);
    });
}

void FacebookClient::LogOut() {
    Preferences::DeleteKey(kUserKey);
    Preferences::DeleteKey(kPermissionsKey);
}

std::string FacebookClient::UserId() { return Preferences::GetString(kUserKey); }
std::string FacebookClient::AccessToken() { return IsLoggedIn() ? FacebookTokenOf(UserId()) : ""; }

void FacebookClient::Api(const std::string& query, Handler handler, const Form& form) {
    Send(query.starts_with('/') ? query : "/" + query, AccessToken(), form, std::move(handler));
}

void SignInWithApple::Login(std::function<void(const CallbackArgs&)> callback) {
    AskWho([callback = std::move(callback)](const SocialResult& result, const TestPerson& person) {
        if (result.cancelled) return callback({.error = "The sign-in was cancelled"});
        if (!result.error.empty()) return callback({.error = result.error});
        callback({.displayName = person.name, .idToken = AppleTokenOf(person.id)});
    });
}

}  // namespace services
