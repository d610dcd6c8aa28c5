#pragma once

#include "engine/core.h"
#include "table/material.h"

// Look-ups go by these names, which are those of the cards' suits and ranks.
NAMED_ENUM(Ranks, Ace, King, Queen, Jack, Ten, Nine, Eight, Seven, Six, Five, Four, Three, Two);
NAMED_ENUM(SuitEnum, Clubs, Diamonds, Hearts, Spades);
NAMED_ENUM(ColorType, red, black);

template <class T>
struct OnePerSuit {
    // Null for a name that is no suit's.
    const T* Of(std::string_view suitName) const {
        const auto suit = ParseEnum<SuitEnum>(suitName);
        return suit ? std::array{&clubs, &diamonds, &hearts, &spades}[static_cast<int>(*suit)] : nullptr;
    }

    T clubs, diamonds, hearts, spades;
    JSON_FIELDS(clubs, diamonds, hearts, spades)
};

// The entry of that rank; the first entry serves every rank that has none.
template <class Entry>
const Entry& EntryOfRank(const std::vector<Entry>& entries, std::string_view rankName) {
    const auto found = std::ranges::find(entries, ParseEnum<Ranks>(rankName), &Entry::ranks);
    return found == entries.end() ? entries.at(0) : *found;
}

struct CardStyleInfo {
    Ranks ranks;
    Material redMaterial, blackMaterial;
    JSON_FIELDS(ranks, redMaterial, blackMaterial)
};
struct LargeSuitInfo : OnePerSuit<Material> {
    Ranks ranks;
    JSON_FIELDS(ranks, clubs, diamonds, hearts, spades)
};
struct SmallSuitInfo {
    SuitEnum suitEnum;
    Material material;
    JSON_FIELDS(suitEnum, material)
};

// What a 3D card wears: the paper, a suit's colour or its golden-hand colour, and each of them darkened.
struct CardMaterials {
    Material normalMaterial, redMaterial, blackMaterial, goldMaterial, bronzeMaterial;
    Material normalDarkenedMaterial, redDarkenedMaterial, blackDarkenedMaterial, goldDarkenedMaterial,
        bronzeDarkenedMaterial;
    JSON_FIELDS(normalMaterial, redMaterial, blackMaterial, goldMaterial, bronzeMaterial, normalDarkenedMaterial,
                redDarkenedMaterial, blackDarkenedMaterial, goldDarkenedMaterial, bronzeDarkenedMaterial)
};

// The look of the cards' 3D bodies. A look-up that finds nothing logs an error and gives null.
struct StyleCards {
    static ColorType ConvertSiutToColor(std::string_view suit);
    const Material& GetBackMaterial() const { return backMaterial; }
    const Material& GetFrontMaterial() const { return frontMaterial; }
    const Material* GetRankSuitMaterial(std::string_view suit, std::string_view rank) const;
    const Material* GetLargeSuitMaterial(std::string_view suit, std::string_view rank) const;
    const Material* GetSuitMaterial(std::string_view suit) const;

    CardMaterials cardMaterials;
    Material backMaterial, frontMaterial;
    std::vector<CardStyleInfo> listSmallSuitInfo;
    std::vector<LargeSuitInfo> listLargeSuitInfo;
    std::vector<SmallSuitInfo> listSuitInfo;
    Color redNormal, redDark, blackNormal, blackDark;
    JSON_FIELDS(cardMaterials, backMaterial, frontMaterial, listSmallSuitInfo, listLargeSuitInfo, listSuitInfo,
                redNormal, redDark, blackNormal, blackDark)
};
