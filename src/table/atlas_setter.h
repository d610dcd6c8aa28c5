#pragma once

#include "engine/core.h"
#include "game/rules/card_data.h"
#include "table/material.h"

// Keeps what a card's 3D model wears: its two materials, and the region of the atlas that its back shows.
class AtlasSetter : public Component {
public:
    void Initialize(const CardData& data) {
        cardData = &data;
        SetUVOffsetNormal();
    }
    void SetUVOffsetNormal() {
        backRegion = {CardData::CardBackOffsetScaleX, CardData::CardBackOffsetScaleY, CardData::CardBackOffsetX,
                      CardData::CardBackOffsetY};
    }
    void SetUVOffsetGold() {
        backRegion = {CardData::CardBackGoldOffsetScaleX, CardData::CardBackGoldOffsetScaleY,
                      CardData::CardBackGoldOffsetX, CardData::CardBackGoldOffsetY};
    }
    // Both must outlive it.
    void SetColourMaterial(const Material& normal, const Material& suit) { materials = {&normal, &suit}; }

    const CardData* cardData = nullptr;
    UVData backRegion;
    std::array<const Material*, 2> materials{};
};

// Of the model that is shown at rest.
class MeshRendererAtlasSetter : public AtlasSetter {
public:
    void SetColorForMaterial(bool dark) { isDark = dark; }

    bool isDark = false;
};

// Of the model that bends while the card flips.
class SkinnedMeshRendererAtlasSetter : public AtlasSetter {};
