#pragma once

#include <optional>

#include "engine/core/event.h"
#include "engine/system/http.h"
#include "engine/system/json.h"

// The social sign-ins. Their users are the test people of the settings' "social", and nobody needs a password.
namespace services {

struct TestPerson {
    std::string id, name, first_name;
    std::string picture;  // a drawing of ours
    JSON_FIELDS(id, name, first_name, picture)
};

// Registers the window that asks who is signing in. It answers once: with none if the player backs out.
class PersonChooser {
public:
    using Answer = std::function<void(std::optional<TestPerson>)>;
    using Window = void (*)(const std::vector<TestPerson>& people, Answer answer);
    explicit PersonChooser(Window window);
};

struct SocialResult {
    std::string error{};  // empty if there is none
    bool cancelled = false;
    std::string rawResult{};  // JSON, if anything came; it never holds a token
};

// The client of the social network. Every callback comes once, in a later frame.
class FacebookClient {
public:
    using Handler = std::function<void(const SocialResult&)>;
    using Form = engine::OrderedMap<std::string, std::string>;
    static constexpr const char* kHost = "social";  // for LocalNetwork::SetCondition

    static void Init(engine::Callback completed);
    static bool IsInitialized();

    // The session lasts from run to run, until LogOut.
    static void LogInWithReadPermissions(const std::vector<std::string>& permissions, Handler handler);
    static void LogOut();
    static bool IsLoggedIn() { return !UserId().empty(); }
    static std::string UserId();
    static std::string AccessToken();

    // "/me?fields=..." and "/ID/picture?...". With a form it is a POST.
    static void Api(const std::string& query, Handler handler, const Form& form = {});
};

class SignInWithApple {
public:
    struct CallbackArgs {
        std::optional<std::string> error{};
        std::string displayName{}, idToken{};
    };
    static void Login(std::function<void(const CallbackArgs&)> callback);
};

}  // namespace services
