#pragma once

#include <deque>

#include "ai/classic/ai_simulation_system.h"

// Nodes and knowledge entries are small values, so the search takes each one fresh and gives none back.
struct ProviderAISimulationTreeNode {
    static AISimulationTreeNode Get() { return {}; }
};

class ProviderFilteredKnowledge {
public:
    using FilteredKnowledge = AISimulationSystem::FilteredKnowledge;

    static FilteredKnowledge Get() { return {}; }

    // A stock of entries that last as long as the program. Each is handed out once.
    static void Initialize() { listAll->resize(listAll->size() + 2000); }
    static FilteredKnowledge& GetFilteredKnowledge() {
        const std::size_t index = (*currentIndexAll)++;
        if (index + 2 >= listAll->size()) listAll->emplace_back();
        return (*listAll)[index];
    }
    // Handed out and in stock, each followed by the number given back.
    static void ShowCountProviderFilteredKnowledge() {
        for (const std::size_t count : {*currentIndexAll, listAll->size()}) Log::Info(Format("{0} 0", count));
    }

private:
    static inline Global<std::deque<FilteredKnowledge>> listAll;
    static inline Global<std::size_t> currentIndexAll;
};
