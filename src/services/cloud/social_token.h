#pragma once

#include <string>

namespace services {

// What the local sign-ins hand out, and the local cloud takes as "AccessToken" and "IdentityToken". Their users are
// test people, so a token only has to name one.
inline std::string FacebookTokenOf(const std::string& userId) { return "facebook:" + userId; }
inline std::string AppleTokenOf(const std::string& userId) { return "apple:" + userId; }

}  // namespace services
