#pragma once

#include <string>
#include <string_view>

#include "engine/core.h"

// The start-up and service log, which speaks in debug mode only. A colour is a name, such as "red".
class LogUtils {
public:
    static void Log(std::string_view logText, std::string_view color);
    static std::string GetColorText(std::string_view message, std::string_view color);  // empty outside debug mode
};

class ILogger {
public:
    virtual ~ILogger() = default;
    virtual void Log(std::string_view text) = 0;
    virtual void Log(std::string_view text, Color color) = 0;
};

// Writes information lines, in debug mode or not.
class BasicConsoleLogger : public ILogger {
public:
    void Log(std::string_view text) override;
    void Log(std::string_view text, Color color) override;
};

// A message with arguments is a pattern for Format; one without is written as it is.
class DebuggableComponent : public Component {
public:
    template <class... Objects>
    void Info(std::string_view message, const Objects&... objects) const {
        if (debugMode) Log::Info(Compose(message, objects...));
    }
    template <class... Objects>
    void Warning(std::string_view message, const Objects&... objects) const {
        Log::Warning(Compose(message, objects...));
    }
    template <class... Objects>
    void Error(std::string_view message, const Objects&... objects) const {
        Log::Error(Compose(message, objects...));
    }

    bool debugMode = false;

private:
    template <class... Objects>
    static std::string Compose(std::string_view message, const Objects&... objects) {
        return sizeof...(objects) == 0 ? std::string(message) : Format(message, objects...);
    }
};
