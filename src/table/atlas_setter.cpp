/*
 * Places the five mesh parts of a card on the texture atlas and picks their materials. Initialize
 * keeps the unmoved coordinates, from which SetUVOffset works out each part's region for the
 * card's suit and rank. Regions and materials must both follow the submesh order: front, back,
 * small suit, large suit, rank.
 */
#include "table/atlas_setter.h"

#include "table/so_controller.h"

namespace {

constexpr UVData kFront{CardData::CardFrontOffsetScaleX, CardData::CardFrontOffsetScaleY, CardData::CardFrontOffsetX,
                        CardData::CardFrontOffsetY};
constexpr UVData kBack{CardData::CardBackOffsetScaleX, CardData::CardBackOffsetScaleY, CardData::CardBackOffsetX,
                       CardData::CardBackOffsetY};
constexpr UVData kGoldBack{CardData::CardBackGoldOffsetScaleX, CardData::CardBackGoldOffsetScaleY,
                           CardData::CardBackGoldOffsetX, CardData::CardBackGoldOffsetY};

// In this style every part but the front has a texture of its own.
bool HasOwnTextures() { return SOController::inst().globalGameValue.useKXCardStyle; }

}  // namespace

CardMesh CardMesh::Quads() {
    CardMesh mesh;
    for (std::vector<int>& corners : mesh.subMeshes) {
        // Each part gets four corners of its own, so moving one part leaves the others alone. The
        // second part starts at 4 and has the triangles 4, 5, 6 and 4, 6, 7.
        const int first = static_cast<int>(mesh.uvs.size());
        mesh.uvs.insert(mesh.uvs.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
        corners = {first, first + 1, first + 2, first, first + 2, first + 3};
    }
    return mesh;
}

void AtlasSetter::Initialize(const CardData& data) {
    cardData = &data;
    originalUVs = mesh.uvs;
    SetUVOffsetNormal();
}

void AtlasSetter::SetUVOffset(UVData back) {
    const std::array regions{kFront, back, cardData->Suit().UVDataSmall(), cardData->Suit().UVDataLarge(),
                             cardData->Rank().UVData()};
    for (int part = 0; part < CardSubmeshCount; ++part) {
        UVData region = _debugParts[part] ? _debugRegion : regions[part];
        // This overrides the debug region too, so in that style a debug region shows on the front
        // alone.
        if (part != CardFrontSubmeshIndex && HasOwnTextures()) region = {};
        // Each result is offset plus scale times the original: with offset 0.5 and scale 0.25, 0
        // goes to 0.5 and 1 to 0.75. Starting from the originals keeps repeated calls from adding
        // up.
        for (const int corner : mesh.subMeshes[part])
            mesh.uvs[corner] = Vec2(region.OffsetX(), region.OffsetY()) +
                               Vec2(region.OffsetScaleX(), region.OffsetScaleY()) * originalUVs[corner];
    }
}

void AtlasSetter::SetUVOffsetNormal() { SetUVOffset(kBack); }
void AtlasSetter::SetUVOffsetGold() { SetUVOffset(kGoldBack); }

void AtlasSetter::SetDebugRegion(UVData region, std::array<bool, CardSubmeshCount> parts) {
    _debugRegion = region;
    _debugParts = parts;
    // Before Initialize there is no card to place; the region is kept and Initialize applies it.
    if (cardData) SetUVOffsetNormal();
}

void AtlasSetter::SetColourMaterial(const Material& normal, const Material& suit) {
    if (!HasOwnTextures()) {
        // Pointers are stored, so the materials passed in must outlive their use here.
        materials = {&normal, &normal, &suit, &suit, &suit};
        return;
    }
    const StyleCards& style = SOController::inst().styleCards;
    const std::string &suitName = cardData->Suit().Name(), &rankName = cardData->Rank().Name();
    materials = {&normal, &style.GetBackMaterial(), style.GetSuitMaterial(suitName),
                 style.GetLargeSuitMaterial(suitName, rankName), style.GetRankSuitMaterial(suitName, rankName)};
}

void MeshRendererAtlasSetter::SetColorForMaterial(bool isDark) {
    const StyleCards& style = SOController::inst().styleCards;
    // Suits that are not red take the black pair.
    if (StyleCards::ConvertSiutToColor(cardData->Suit().Name()) == ColorType::red) {
        suitColor = isDark ? style.redDark : style.redNormal;
    } else {
        suitColor = isDark ? style.blackDark : style.blackNormal;
    }
}
