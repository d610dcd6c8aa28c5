#pragma once

#include "backend/play_fab_records.h"

// Variants of the club's screens, as data. The screens themselves have one look each, and don't read this.

NAMED_ENUM(DovraneClubVisualPart, MainDialogue, ResubscriptionDialogue, PromoCardLobby, ShopCard);

struct DovraneClubVisualData {
    DovraneClubVisualPart Part = DovraneClubVisualPart::MainDialogue;
    int Variant = 0;
    std::string TemplateName;
    JSON_FIELDS(Part, Variant, TemplateName)
};

struct DovraneClubVusalDescriptor {
    std::vector<DovraneClubVisualData> DovraneClubVisuals;
    JSON_FIELDS(DovraneClubVisuals)
};

class DovraneClubABTestManager : public Component {
public:
    const DovraneClubVisualData* GetVisualData(DovraneClubVisualPart) const { return nullptr; }

    int Durations = 0;
    std::optional<ItemInstance> CurrentItem;
};
