/*
 * Finds the materials of a 3D card by suit and rank names. The pointers returned lead into the
 * style's own lists, so they hold only while those lists stay unchanged.
 */
#include "table/style_cards.h"

// Any other name, even an unknown one, counts as black.
ColorType StyleCards::ConvertSiutToColor(std::string_view suit) {
    return suit == "Hearts" || suit == "Diamonds" ? ColorType::red : ColorType::black;
}

const Material* StyleCards::GetRankSuitMaterial(std::string_view suit, std::string_view rank) const {
    for (const CardStyleInfo& info : listSmallSuitInfo)
        if (EnumName(info.ranks) == rank)
            return ConvertSiutToColor(suit) == ColorType::red ? &info.redMaterial : &info.blackMaterial;
    Log::Error(Format(" GetRankSuitMaterial {0} {1}", suit, rank));
    return nullptr;
}

// An unlisted rank falls back to the first entry, so only an unknown suit gives null. An empty
// list throws in EntryOfRank.
const Material* StyleCards::GetLargeSuitMaterial(std::string_view suit, std::string_view rank) const {
    const Material* material = EntryOfRank(listLargeSuitInfo, rank).Of(suit);
    if (!material) Log::Error(Format(" GetLargeSuitMaterial {0} {1}", suit, rank));
    return material;
}

const Material* StyleCards::GetSuitMaterial(std::string_view suit) const {
    for (const SmallSuitInfo& info : listSuitInfo)
        if (EnumName(info.suitEnum) == suit) return &info.material;
    Log::Error(Format(" GetSuitMaterial {0}", suit));
    return nullptr;
}
