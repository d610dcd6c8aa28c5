#pragma once

#include "ai/datadriven/data_ai_profile.h"

class IDataContainer {
public:
    using Definition = std::shared_ptr<const DataDefinition>;

    virtual ~IDataContainer() = default;
    virtual Definition FromName(std::string_view name) const = 0;  // null if there is none
    virtual bool TryFromName(std::string_view name, Definition& definition) const = 0;
    virtual OrderedMap<std::string, Definition> GetAll() const = 0;
    virtual std::vector<NamedData> GetAllSorted() const = 0;  // by sortPriority
    virtual void Load() = 0;
};

// The program's one registry of profiles. A later profile takes the place of an earlier one of its name.
class AIProfileDataContainer : public IDataContainer {
public:
    static constexpr const char* DDAIFolderPath = "AIProfiles";

    // The paths are below assets/data/.
    explicit AIProfileDataContainer(std::vector<std::string> quickFilePaths = {"AIProfiles/Competent.json"})
        : quickFilePaths(std::move(quickFilePaths)) {}

    // Loads the profiles that the game comes with.
    static void LoadStatic();
    // Loads them if nobody has yet, and turns to the title data for a name that is missing. Null, with an error in the
    // log, if it isn't there either.
    static std::shared_ptr<const DataAIProfile> GetData(std::string_view name);
    static void UpdateFromPlayfabTitleData();
    // Takes the text of a profile file; throws if it is none.
    static void AddProfileFromStream(std::string_view text);
    // A stricter way to load: a missing file throws, like a faulty one.
    static void LoadFilesIOS(const std::vector<std::string>& files);

    Definition FromName(std::string_view name) const override;
    bool TryFromName(std::string_view name, Definition& definition) const override;
    OrderedMap<std::string, Definition> GetAll() const override;
    std::vector<NamedData> GetAllSorted() const override;
    // A missing file is passed over; a faulty one ends the load. Both are logged.
    void Load() override;

private:
    static void LoadData(const std::vector<std::string>& files);
    static void LoadFilesAndroid(const std::vector<std::string>& files);
    static void LoadFileFromStreaming(const std::string& source);
    static void LoadFiles(const std::vector<std::string>& files, const std::string& destination);
    static void LoadFileAsync(const std::string& sourcePath);
    static void Register(const DataAIRoot& root);

    static Global<std::optional<AIProfileDataContainer>> staticInstance;
    static inline Global<OrderedMap<std::string, std::shared_ptr<const DataAIProfile>>> byName;
    std::vector<std::string> quickFilePaths;
};
