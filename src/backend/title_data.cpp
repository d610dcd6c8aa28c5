#include "backend/title_data.h"

#include "ai/classic/ai_data.h"
#include "backend/play_fab_manager.h"
#include "engine/system/assets.h"

namespace {

Global<TitleData> titleData;

}  // namespace

TitleData& PlayFabManager::TitleData() {
    if (!titleData->aiData) {
        const auto aiData = std::make_shared<AIData>(Assets::Load<AIData>("ai_data"));
        aiData->Initialize(false);
        titleData->aiData = aiData;
    }
    return *titleData;
}
