/*
 * Reads computer player profiles from JSON files among the assets and hands them out by name from
 * one table. The first request through GetData loads the files, and a name that is still missing
 * is looked for in PlayFab's title data. Both sources go through Register, where a later profile
 * replaces an earlier one of the same name. The lookups at the end use only what the table holds
 * by then.
 */
#include "ai/datadriven/ai_profile_data_container.h"

#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "engine/system/files.h"
#include "engine/system/json.h"
#include "foundation/logging/log_utils.h"

namespace {

Files::Path ShippedFile(const std::string& name) { return Files::PathOf(Folder::Assets, "data/" + name); }

}  // namespace

Global<std::optional<AIProfileDataContainer>> AIProfileDataContainer::staticInstance;

// Load lets no standard exception out, so the instance exists afterwards even if files failed, and
// GetData doesn't load again. The log then lists whatever did get in.
void AIProfileDataContainer::LoadStatic() {
    staticInstance->emplace().Load();
    std::string line = "AIProfile GameData loaded, available profiles:";
    for (const auto& [name, profile] : *byName) line += " " + name;
    Log::Info(line);
    LogUtils::Log("Initialize AI", "red");
}

// An exception ends the whole run: if the second of three files throws, the first one's profiles
// stay and the third is never read.
void AIProfileDataContainer::Load() {
    try {
        LoadData(quickFilePaths);
    } catch (const std::exception& error) {
        Log::Error(Format("Something went wrong: {0}, trace:\n{1}\n", error.what(), Join(quickFilePaths, "\n")));
    }
}

void AIProfileDataContainer::LoadData(const std::vector<std::string>& files) {
    Log::Info(Format("[PrepareData] ddaifiles : {0} files", files.size()));
    Log::Info(Format("[PrepareData] Get from android : {0} files", files.size()));
    LoadFilesAndroid(files);
}

void AIProfileDataContainer::LoadFilesAndroid(const std::vector<std::string>& files) {
    for (const std::string& file : files) {
        Log::Info(Format("[PrepareData] in Prepare to copy files: {0} ", file));
        LoadFileFromStreaming(file);
    }
}

// A file that can't be read is logged and skipped, so the ones after it still load. The target
// path serves the log only; the profiles come straight from the text in memory.
void AIProfileDataContainer::LoadFileFromStreaming(const std::string& source) {
    const Files::Path path = ShippedFile(source);
    Log::Info(Format("[CopyFileFromStreaming] Prepare file: {0} ", path.string()));
    const std::optional<std::string> text = Files::Read(path);
    if (!text) {
        Log::Error(Format("[CopyFileFromStreaming] Some Error when geting file: {0}, {1}", source, path.string()));
        return;
    }
    const Files::Path target = Files::PathOf(Folder::Persistent, DDAIFolderPath) / path.filename();
    Log::Info(Format("[CopyFileFromStreaming] copying file to path: {0} ", target.string()));
    AddProfileFromStream(*text);
}

void AIProfileDataContainer::LoadFilesIOS(const std::vector<std::string>& files) {
    LoadFiles(files, Files::PathOf(Folder::Persistent, DDAIFolderPath).string());
}

void AIProfileDataContainer::LoadFiles(const std::vector<std::string>& files, const std::string& destination) {
    for (const std::string& file : files) {
        const Files::Path source = ShippedFile(file), target = destination / source.filename();
        Log::Info(Format("[CopyFiles] trying to copy {0} file into {1} folder", source.string(), target.string()));
        LoadFileAsync(source.string());
    }
}

// Here an unreadable file throws, which also ends the loop in LoadFiles. The profiles are
// registered by the time this returns.
void AIProfileDataContainer::LoadFileAsync(const std::string& sourcePath) {
    const std::optional<std::string> text = Files::Read(sourcePath);
    if (!text) throw std::runtime_error("can't read " + sourcePath);
    AddProfileFromStream(*text);
}

void AIProfileDataContainer::AddProfileFromStream(std::string_view text) {
    // Blank text counts as a file without profiles and never reaches the parser.
    if (Trim(text).empty()) return;
    if (const auto root = Json::Parse(text).As<std::optional<DataAIRoot>>()) Register(*root);
}

void AIProfileDataContainer::UpdateFromPlayfabTitleData() {
    if (const auto& root = PlayFabManager::TitleData().aiDataRoot) Register(*root);
}

// Entries without a profile are passed over, so they can't wipe out one that is loaded, and
// readers of the table needn't check for null.
void AIProfileDataContainer::Register(const DataAIRoot& root) {
    for (const auto& [name, profile] : root.profileByName)
        if (profile) (*byName)[name] = profile;
}

std::shared_ptr<const DataAIProfile> AIProfileDataContainer::GetData(std::string_view name) {
    if (!staticInstance->has_value()) LoadStatic();
    // Every miss tries the title data again, so a name that fails now may be found once the data
    // is there. This registers all its profiles, not just the missing one, and may replace shipped
    // ones.
    if (!byName->contains(name)) UpdateFromPlayfabTitleData();
    if (const auto* profile = byName->Find(name)) return *profile;
    Log::Error(Format(
        "AIProfileDataContainer asked for [{0}] but it didn't exist! Expect a null-ref from the requester", name));
    return nullptr;
}

// Neither loads nor asks the title data, and a missing name gives null without a line in the log.
IDataContainer::Definition AIProfileDataContainer::FromName(std::string_view name) const {
    const auto* profile = byName->Find(name);
    return profile ? *profile : nullptr;
}

// On failure the caller's definition is overwritten with null and doesn't keep its old value.
bool AIProfileDataContainer::TryFromName(std::string_view name, Definition& definition) const {
    definition = FromName(name);
    return definition != nullptr;
}

OrderedMap<std::string, IDataContainer::Definition> AIProfileDataContainer::GetAll() const {
    OrderedMap<std::string, Definition> all;
    for (const auto& [name, profile] : *byName) all[name] = profile;
    return all;
}

std::vector<NamedData> AIProfileDataContainer::GetAllSorted() const {
    std::vector<NamedData> all;
    for (const auto& [name, profile] : *byName) all.push_back({name, profile});
    // Lowest priority number first. The sort is stable, so equal priorities stay in the table's
    // order.
    std::ranges::stable_sort(all, {}, [](const NamedData& named) { return named.data->sortPriority; });
    return all;
}
