#pragma once

#include "ai/datadriven/data_driven_processor.h"
#include "ai/datadriven/playing_card.h"

// Weighs a seat's cards by a profile, and draws. It has a short rule set of its own and never asks the rule book.
class DataDrivenPlayer {
public:
    // What a seat sees when it is to play.
    struct Turn {
        PlayingCards hand, trick;
        std::array<bool, 4> isHuman{};  // by place in the trick, for those who have played
        bool heartsBroken = false;
        std::vector<int> roundScores;  // by seat
        int playerID = 0;
    };

    // The profile may be null.
    explicit DataDrivenPlayer(std::shared_ptr<const DataAIProfile> aiProfile);

    // Card ids. These throw if the profile is missing or can't decide.
    std::vector<std::string> ChoosePass(const PlayingCards& hand, int difficulty);
    std::string ChoosePlay(const Turn& turn, int difficulty);

    static PlayingCards GetPlayableCards(const PlayingCards& hand, const PlayingCards& trick, bool heartsBroken);
    const MoveContext& Context() const { return moveContext; }  // of the last decision

private:
    void PopulateHandContext(const PlayingCards& hand, int difficulty);
    void PopulateSuitStrength(const PlayingCards& hand);
    void PopulatePlayContext(const Turn& turn);
    std::vector<WeightedChoice> Weigh(std::string_view event, const PlayingCards& candidates);

    std::shared_ptr<const DataAIProfile> aiProfile;
    DataDrivenProcessor dataProcessor;
    RandomSource random = Random::Fork();
    MoveContext moveContext;
};
