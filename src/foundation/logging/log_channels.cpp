#include "foundation/logging/log_channels.h"

#include "foundation/util/date_utils.h"

void LogChannel::Write(Pieces text, const Json& data) const {
    std::string entry = FormatDate(Clock::UtcNow(), kShortTime) + " : ";
    for (const std::string_view piece : text) entry += piece;
    if (!data.IsNull()) entry += "\n" + data.Dump(true);
    if (ShowInDebugLog()) Log::Info(EnumName(FeatureType()) + " : " + entry);
    LogicLogManager::Instance().AddGameLog(FeatureType(), entry);
}
