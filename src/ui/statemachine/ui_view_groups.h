#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/system/json.h"
#include "ui/statemachine/ui_view_ids.h"

// One entry of a group, written as the exact name of its screen.
struct UIViewContainer {
    static UIViewContainer FromJson(const engine::Json& json);
    engine::Json ToJson() const { return engine::EnumName(View); }

    eUIView View = eUIView::Root;
};

struct UIViewGroupData {
    std::string groupName;  // only a label
    std::vector<UIViewContainer> views;
    JSON_FIELDS(groupName, views)
};

class UIViewGroupAsset {
public:
    virtual ~UIViewGroupAsset() = default;
    virtual std::vector<eUIView> GetViews(bool isRemoving) const;
    virtual void Describe(engine::JsonFields& fields);

    UIViewGroupData groupData;
};

// Gives another group's screens for as long as the player may be asked for a rating.
class LobbyUIViewGroupAsset : public UIViewGroupAsset {
public:
    std::vector<eUIView> GetViews(bool isRemoving) const override;
    void Describe(engine::JsonFields& fields) override;

    std::shared_ptr<const UIViewGroupAsset> rateUsUIViewGroup;
};

// A group for each eUIViewGroup after None, in their order.
// "Pass" must stay empty: it is removed in rounds without passing, which the pass screen has to see to their start.
// "DailyGoalsMenu" has no screen of its own and keeps the bar, without which nothing would lead back from it.
struct UIViewGroupDatabaseAsset {
    static const UIViewGroupDatabaseAsset& Standard();
    void Describe(engine::JsonFields& fields);

    std::vector<std::shared_ptr<const UIViewGroupAsset>> groupData;
};
