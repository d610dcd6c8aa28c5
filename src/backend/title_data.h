#pragma once

#include <memory>

class AIData;
struct DataAIRoot;

// The configuration that the back end may replace.
struct TitleData {
    std::shared_ptr<const AIData> aiData;          // never null
    std::shared_ptr<const DataAIRoot> aiDataRoot;  // more profiles for the computer players, if any
};
