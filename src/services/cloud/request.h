#pragma once

#include <limits>
#include <stdexcept>

#include "engine/core.h"
#include "engine/system/json.h"
#include "services/cloud/cloud_error.h"

// The local cloud's side of a request. A request is one function and one transaction, registered by name:
//     Json Rename(Player& player, const Json& request) { ... Text(request, "DisplayName") ... }
//     const Request rename("UpdateUserTitleDisplayName", Rename);
// Whatever throws is rolled back.
namespace services::cloud {

class Player;

// The sender's fault, answered with its code. Any other exception is the cloud's own: logged, and answered as status
// 500.
class Refusal : public std::runtime_error {
public:
    Refusal(CloudErrorCode code, const std::string& message) : std::runtime_error(message), code(code) {}

    CloudErrorCode code;
};

using Function = Json (*)(Player& player, const Json& request);

// For the player whose ticket it carries.
struct Request {
    Request(const std::string& name, Function function);
};

// Run by "ExecuteCloudScript" with its "FunctionParameter". A refusal is answered as the script's "Error".
struct Script {
    Script(const std::string& name, Function function);
};

// The only kind that needs no ticket. Its answer names the account in "PlayFabId", and gets the ticket added.
struct Login {
    Login(const std::string& name, Json (*function)(const Json& request));
};

// Members of a request. One that is absent, of another type or out of bounds is refused as InvalidParams.
constexpr int kLeastInt = std::numeric_limits<int>::min(), kMostInt = std::numeric_limits<int>::max();
constexpr std::size_t kLongestName = 128;  // of any key or id, in bytes

int Whole(const Json& request, std::string_view name, int least = kLeastInt, int most = kMostInt);
std::string Text(const Json& request, std::string_view name, std::size_t longest = kLongestName);  // never empty
const Json::List& List(const Json& request, std::string_view name);
const Json::Object& Members(const Json& request, std::string_view name);
std::vector<std::string> Texts(const Json& request, std::string_view name);
// These may be absent or null.
std::string OptionalText(const Json& request, std::string_view name);
const Json::List& OptionalList(const Json& request, std::string_view name);
bool Flag(const Json& request, std::string_view name);

[[noreturn]] void RefuseValue(std::string_view name, std::string_view expected);
// For a key of a map in a request.
void RequireName(std::string_view map, std::string_view key);

}  // namespace services::cloud
