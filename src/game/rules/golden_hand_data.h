#pragma once

#include "backend/play_fab_data.h"
#include "engine/core.h"
#include "engine/system/json.h"

// The tables from which a golden hand is drawn: first its type, then its cards.
class GoldenHandData : public PlayFabData {
public:
    static constexpr std::string_view AutoIncludeCardID = "YES";

    struct TypeProbabilityData {
        int MinimumApplicableLevel = 0;
        std::vector<double> Probabilities;  // by type, in percent
    };
    struct CardProbabilityData {
        std::string CardID;
        std::vector<std::string> Probabilities;  // by type: "YES" for always, or a weight
    };

    static GoldenHandData Load();  // data/golden_hand.json, initialised

    // Reads the two texts. A cell that should be a number and isn't throws, here or in the draw.
    void Initialize(bool newData) override;
    // The last row that applies; throws if none does.
    const TypeProbabilityData& GetTypeProbabilityDataByPlayerLevel(int playerLevel) const;
    // The type's certain cards, then drawn ones up to 13. The running game is told the type.
    std::vector<std::string> GetNewGoldenHandIDs() const;

    // Each with a header row. Label, least level, a percentage for each type; card id, an entry for each type.
    std::string typeProbabilityTSV, cardProbabilityTSV;
    JSON_FIELDS(typeProbabilityTSV, cardProbabilityTSV)

private:
    int DrawType() const;

    std::vector<TypeProbabilityData> typeProbabilities;
    std::vector<CardProbabilityData> cardProbabilities;
};
