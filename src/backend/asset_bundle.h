#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// Names art that the back end keeps for download.
struct AssetBundleInfo {
    std::string key{};                        // without the platform's suffix
    std::optional<std::string> minVersion{};  // of the app
    JSON_FIELDS(key, minVersion)
};

struct AssetBundle {
    std::string bytes;
};

class WaitForAssetBundle : public WaitObject {
public:
    bool KeepWaiting() const override { return !complete; }
    void Complete(const AssetBundle* loaded) {
        assetBundle = loaded;
        complete = true;
    }

    bool complete = false;
    const AssetBundle* assetBundle = nullptr;
};

struct GetContentDownloadUrlResult {
    std::string URL{};
    JSON_FIELDS(URL)
};
