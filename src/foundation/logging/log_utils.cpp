/*
 * Wraps text in a prefix or in colour markup and hands it to the engine's log as information
 * lines.
 */
#include "foundation/logging/log_utils.h"

#include "foundation/core/app_controller.h"
#include "foundation/util/colored_text.h"

void LogUtils::Log(std::string_view logText, std::string_view color) {
    // Outside debug mode GetColorText gives an empty text, so without this check blank lines would
    // be logged.
    if (AppController::IsDebug()) Log::Info(GetColorText(logText, color));
}

std::string LogUtils::GetColorText(std::string_view message, std::string_view color) {
    return AppController::IsDebug() ? Format("[Hearts]  :{0} : {1}", color, message) : std::string();
}

void BasicConsoleLogger::Log(std::string_view text) { Log::Info(std::string(text)); }

void BasicConsoleLogger::Log(std::string_view text, Color color) {
    Log::Info(Format("<color=#{0}>{1}</color>", HexRgba(color), text));
}
