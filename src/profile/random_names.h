#pragma once

#include <set>

#include "engine/core.h"

// The names that are proposed to a player who doesn't care to type one.
class RandomNames {
public:
    static const std::vector<std::string>& All();  // the rejected ones too
    static bool IsRejected(std::string_view name);
    static std::string Draw();  // never a rejected one
};

class IRandomNameGenerationStrategy {
public:
    virtual ~IRandomNameGenerationStrategy() = default;
    virtual std::string GetRandomName() = 0;
};

// Names from three columns: adjectives, objects, and the pairs of them that must not come out.
class CsvResourceNameGenerationStrategy : public IRandomNameGenerationStrategy {
public:
    // Both throw std::invalid_argument for a line of fewer than three cells, and for a text that leaves no name.
    explicit CsvResourceNameGenerationStrategy(std::string_view csvPath);  // "Profile/NameGeneration"
    static CsvResourceNameGenerationStrategy FromText(std::string_view text);

    std::string GetRandomName() override;

private:
    CsvResourceNameGenerationStrategy() = default;

    std::vector<std::string> _adjectives, _objects;
    std::set<std::string> _exclusions;
};
