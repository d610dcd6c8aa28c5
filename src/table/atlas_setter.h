#pragma once

#include <optional>

#include "engine/core.h"
#include "game/rules/card_data.h"
#include "table/material.h"

// A card's 3D model, as far as its looks go: five parts that share one texture atlas.
struct CardMesh {
    static CardMesh Quads();  // each part over the whole texture

    std::vector<Vec2> uvs;
    std::array<std::vector<int>, 5> subMeshes;  // the corners of each part's triangles
};

// Maps each part of its own copy of the model onto its region of the atlas, and gives it its material.
class AtlasSetter : public Component {
public:
    static constexpr int CardSubmeshCount = 5, CardFrontSubmeshIndex = 0, CardBackSubmeshIndex = 1;
    static constexpr int CardSuitSmallSubmeshIndex = 2, CardSuitLargeSubmeshIndex = 3, CardRankSubmeshIndex = 4;

    // Once. `data` must outlive it.
    void Initialize(const CardData& data);
    void SetUVOffset(UVData back);
    void SetUVOffsetNormal();
    void SetUVOffsetGold();
    // Both must outlive it.
    void SetColourMaterial(const Material& normal, const Material& suit);

    // For finding a region by eye: the parts that are switched on show this one.
    void SetDebugRegion(UVData region, std::array<bool, CardSubmeshCount> parts);
    bool IsDebugging() const { return std::ranges::count(_debugParts, true) > 0; }

    CardMesh mesh = CardMesh::Quads();
    std::array<const Material*, CardSubmeshCount> materials{};

protected:
    const CardData* cardData = nullptr;

private:
    std::vector<Vec2> originalUVs;
    UVData _debugRegion;
    std::array<bool, CardSubmeshCount> _debugParts{};
};

// Of the model that is shown at rest.
class MeshRendererAtlasSetter : public AtlasSetter {
public:
    void SetColorForMaterial(bool isDark);

    std::optional<Color> suitColor;  // of both suit symbols, in place of their materials' own
};

// Of the model that bends while the card flips.
class SkinnedMeshRendererAtlasSetter : public AtlasSetter {};
