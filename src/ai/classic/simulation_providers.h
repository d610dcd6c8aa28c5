#pragma once

#include <deque>

#include "ai/classic/ai_simulation_system.h"

// Nodes and knowledge entries are small values, so the search takes each one fresh and gives none back.

// One for all the seats of an AIData.
class ProviderAISimulationTreeNode {
public:
    AISimulationTreeNode Get() const { return {}; }
    // One that knows its provider.
    AISimulationTreeNode CreateAISimulationTreeNode() const {
        AISimulationTreeNode node = Get();
        node.SetProviderAISimulationTreeNode(*this);
        return node;
    }
    void Release() {}
    // Marks the steps of a decision, for whoever wants to print the pool's state there.
    void PrintData(std::string_view) const {}

    std::vector<AISimulationTreeNode> listTreeNodes, listTreeNodesUsed;  // stay empty
};

class ProviderFilteredKnowledge {
public:
    using FilteredKnowledge = AISimulationSystem::FilteredKnowledge;

    static FilteredKnowledge Get() { return CreateFilteredKnowledge(); }
    static FilteredKnowledge CreateFilteredKnowledge() { return {}; }

    // A stock of entries that last as long as the program. Each is handed out once, also after a Reset.
    static void Initialize() { listAll->resize(listAll->size() + 2000); }
    static FilteredKnowledge& GetFilteredKnowledge() {
        const std::size_t index = (*currentIndexAll)++;
        if (index + 2 >= listAll->size()) listAll->push_back(CreateFilteredKnowledge());
        return (*listAll)[index];
    }
    static void Reset() {}
    static void ShowCountProviderFilteredKnowledge() {
        Log::Info(Format("{0} {1}", *currentIndexAll, *currentIndexUsed));
        Log::Info(Format("{0} {1}", listAll->size(), listUsed->size()));
    }

private:
    static inline Global<std::deque<FilteredKnowledge>> listAll, listUsed;
    static inline Global<std::size_t> currentIndexAll, currentIndexUsed;
};
