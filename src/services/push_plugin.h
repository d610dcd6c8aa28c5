#pragma once

#include <functional>
#include <string>

namespace services {

// Gets the token by which push messages reach this device. There is none to get here, so it never becomes ready.
class PushPlugin {
public:
    static void Init(const std::string& /*senderId*/, const std::function<void(bool)>& onReady,
                     const std::function<void(const std::string&)>& /*onToken*/) {
        onReady(false);
    }
    static void RequestToken() {}
};

}  // namespace services
