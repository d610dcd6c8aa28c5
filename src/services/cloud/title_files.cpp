#include "services/cloud/title_files.h"

#include "engine/core.h"
#include "engine/system/assets.h"
#include "engine/system/files.h"

namespace services {
namespace {

struct Shipped {
    Shipped() {
        for (const std::string& file : Files::List(Files::PathOf(Folder::Assets, "data/title_data")))
            if (const Files::Path path(file); path.extension() == ".json")
                Add(path.stem(), "title_data/" + path.stem().string());
        Add("aiData", "ai_data");
    }
    void Add(const std::string& key, const std::string& asset) { texts.Set(key, Assets::Load<Json>(asset).Dump()); }

    Json texts;
};

Global<Shipped> shipped;

}  // namespace

const Json& ShippedTitleData() { return shipped->texts; }

}  // namespace services
