#pragma once

#include <map>
#include <string>

namespace services {

// Sends push messages to users, whom it tells apart by their tags. The local one, the host "push", sends none.
class PushService {
public:
    using Tags = std::map<std::string, std::string>;

    static void Initialize(std::string applicationId);
    // Adds or replaces each of them for this device's user.
    static void AddTags(const Tags& tags);

    // What the local one knows of the user.
    static const Tags& LocalTags();
};

}  // namespace services
