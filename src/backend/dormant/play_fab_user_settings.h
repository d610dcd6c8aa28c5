#pragma once

#include "engine/core.h"

struct ItemInstance;
namespace engine {
class Label;
}

// How often each offer has been shown to this account.
class PlayFabUserSettings {
public:
    static void IncrementSpecialOfferViews(const ItemInstance& itemInstance);
    static int GetSpecialOfferViews(const ItemInstance& itemInstance);
};

// For developers: shows one of the account's settings on its object's label.
class PlayFabValue : public Component {
public:
    void OnCreated() override;

    std::string key, name;

protected:
    Ref<Label> textLabel;
};

class PlayFabIntValue : public PlayFabValue {
public:
    void OnFrame() override;

private:
    std::optional<int> value;
};
