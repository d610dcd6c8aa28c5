#pragma once

#include <string>

namespace services {

// Our own analytics service, where an installation registers and gets its variables. The local one, the host
// "analytics", answers with assets/data/variables.json, and over that the "variables" of its settings, by name.
struct Registration {
    static std::string Address();
    static std::string ApplicationId();
};

}  // namespace services
