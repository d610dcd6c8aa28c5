#pragma once

#include "backend/play_fab_records.h"

// Room for several looks of the club's screens. Each has only one so far.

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
