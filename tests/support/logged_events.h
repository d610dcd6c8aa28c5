#pragma once

#include "analytics/analytics_manager.h"

// The analytics events that are logged from its making until the program ends.
//     LoggedEvents events;
//     ...
//     EXPECT_EQ(events.Last("eng_MedalCollected")["medalCount"], 2);
class LoggedEvents : public Trackable {
public:
    struct Entry {
        std::string name;
        std::optional<float> value;
        Json parameters;
    };

    LoggedEvents() {
        AnalyticsManager::OnEventLogged->Add(
            this, [this](std::string_view name, std::optional<float> value, const EventParameters& parameters) {
                all.push_back({std::string(name), value, parameters.ToJson()});
            });
    }

    int Count(std::string_view name) const { return static_cast<int>(std::ranges::count(all, name, &Entry::name)); }
    // The parameters of the latest of that name. Throws if there was none.
    Json Last(std::string_view name) const {
        const auto found = std::ranges::find(all.rbegin(), all.rend(), name, &Entry::name);
        if (found == all.rend()) throw std::runtime_error(Format("no event \"{0}\" was logged", name));
        return found->parameters;
    }
    // The names of the funnel's steps among them.
    std::vector<std::string> Steps() const {
        std::vector<std::string> steps;
        for (const Entry& entry : all)
            if (entry.name == "ftueFunnel") steps.push_back(entry.parameters["stepName"].ToText());
        return steps;
    }
    // Their names, and forgets them.
    std::vector<std::string> Take() {
        std::vector<std::string> names;
        for (Entry& entry : std::exchange(all, {})) names.push_back(std::move(entry.name));
        return names;
    }

    std::vector<Entry> all;
};
