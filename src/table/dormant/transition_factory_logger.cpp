/*
 * Keeps the settings of each named card move in a file of its own; saving and loading both build
 * its name with GetFileName, so they meet at the same file.
 */
#include "table/dormant/transition_factory_logger.h"

#include "foundation/util/json_logger.h"

namespace {
constexpr std::string_view baseName = "transition_", extension = "_.txt";
}

std::string TransitionFactoryLogger::GetFileName(std::string_view name) {
    // The name dealFlip becomes transition_dealFlip_.txt.
    return Format("{0}{1}{2}", baseName, name, extension);
}

void TransitionFactoryLogger::SaveTransition(std::string_view name, const SmoothTransitionSettings& settings) {
    JsonLogger::Write(GetFileName(name), settings, true, false, DataType::PersistentData);
}

std::optional<SmoothTransitionSettings> TransitionFactoryLogger::LoadTransition(std::string_view name) {
    if (!JsonLogger::FileExists(GetFileName(name))) return std::nullopt;
    return JsonLogger::Read<SmoothTransitionSettings>(GetFileName(name), DataType::PersistentData, false);
}

void TransitionFactoryLogger::LoadInto(CardTransitionSettingsAsset& entry, std::string_view name) {
    // Only settings is replaced; the entry's other members stay.
    if (auto loaded = LoadTransition(name)) entry.settings = std::move(*loaded);
}
