/*
 * Picks three cards to pass or one to play by weighing each candidate against the profile.
 * ChoosePass and ChoosePlay first fill moveContext, the state shared by the helpers; Weigh then
 * sets "Card" to one candidate after another and has the processor weigh it, and Choose draws from
 * the result. PopulateHandContext clears the context, so it must run before anything else is
 * stored. The index in a choice refers to the list given to Weigh, so the card has to be looked up
 * in that same list.
 */
#include "ai/datadriven/data_driven_player.h"

#include "ai/datadriven/scene_context_value_fetcher.h"

namespace {

constexpr PlayingCard leadingCard{2, PlayingCardSuit::Club}, queenOfSpades{12, PlayingCardSuit::Spade};
constexpr int kPassCount = 3;

PlayingCards Those(const PlayingCards& cards, auto wanted) {
    PlayingCards kept;
    std::ranges::copy_if(cards, std::back_inserter(kept), wanted);
    return kept;
}

PlayingCards OfSuit(const PlayingCards& cards, PlayingCardSuit suit) {
    return Those(cards, [&](PlayingCard card) { return card.suit == suit; });
}

int RankSum(const PlayingCards& cards) {
    int sum = 0;
    for (const PlayingCard card : cards) sum += card.rank;
    return sum;
}

}  // namespace

DataDrivenPlayer::DataDrivenPlayer(std::shared_ptr<const DataAIProfile> aiProfile)
    : aiProfile(std::move(aiProfile)), dataProcessor(std::make_unique<SceneContextValueFetcher>()) {}

std::vector<std::string> DataDrivenPlayer::ChoosePass(const PlayingCards& hand, int difficulty) {
    PopulateHandContext(hand, difficulty);
    moveContext["HeartsValue"] = static_cast<float>(RankSum(OfSuit(hand, PlayingCardSuit::Heart)));

    // This must come before aiProfile is read below, as Weigh throws on a null profile.
    std::vector<WeightedChoice> weightedChoices = Weigh("PassCard", hand);
    std::vector<std::string> cardIDs;
    // Draws without putting back: with the drawn entry erased, the next round has a new best
    // weight and so a new threshold. The indices stay good because the hand itself is untouched. A
    // hand of fewer than three cards empties the list, and Choose throws.
    while (cardIDs.size() < kPassCount) {
        const WeightedChoice choice = DataDrivenProcessor::Choose(weightedChoices, random, aiProfile->weightThreshold);
        std::erase(weightedChoices, choice);
        cardIDs.push_back(hand[choice.choices.front()].ConvertToCardId());
    }
    return cardIDs;
}

std::string DataDrivenPlayer::ChoosePlay(const Turn& turn, int difficulty) {
    PopulateHandContext(turn.hand, difficulty);
    PopulatePlayContext(turn);

    const PlayingCards candidates = GetPlayableCards(turn.hand, turn.trick, turn.heartsBroken);
    std::vector<WeightedChoice> weightedChoices = Weigh("PlayCard", candidates);
    const auto choice = DataDrivenProcessor::Choose(std::move(weightedChoices), random, aiProfile->weightThreshold);
    return candidates[choice.choices.front()].ConvertToCardId();
}

PlayingCards DataDrivenPlayer::GetPlayableCards(const PlayingCards& hand, const PlayingCards& trick,
                                                bool heartsBroken) {
    const auto isHeart = [](PlayingCard card) { return card.suit == PlayingCardSuit::Heart; };
    PlayingCards playable;
    if (trick.empty()) {
        // Whoever leads with the two of clubs in hand has no other choice.
        if (std::ranges::count(hand, leadingCard) > 0) return {leadingCard};
        playable = Those(hand, [&](PlayingCard card) { return heartsBroken || !isHeart(card); });
    } else {
        playable = OfSuit(hand, trick.front().suit);
        // The first trick is known by its leading card. A seat without clubs may then play neither
        // hearts nor the queen of spades.
        if (playable.empty() && trick.front() == leadingCard)
            playable = Those(hand, [&](PlayingCard card) { return !isHeart(card) && card != queenOfSpades; });
    }
    // If the rules leave nothing, as for a lead from a hand of unbroken hearts alone, the whole
    // hand is allowed.
    return playable.empty() ? hand : playable;
}

void DataDrivenPlayer::PopulateHandContext(const PlayingCards& hand, int difficulty) {
    // Otherwise entries such as "TopTrick" would outlive their trick and still be there when this
    // seat leads.
    moveContext.clear();
    moveContext["HandCards"] = hand;
    moveContext["Difficulty"] = difficulty;
    PopulateSuitStrength(hand);
}

void DataDrivenPlayer::PopulateSuitStrength(const PlayingCards& hand) {
    for (const PlayingCardSuit suit : EnumValues<PlayingCardSuit>()) {
        const PlayingCards cards = OfSuit(hand, suit);
        // A suit that isn't held gets no entries; the fetcher reads a missing key as 0.
        if (cards.empty()) continue;
        moveContext[EnumName(suit) + "C"] = static_cast<int>(cards.size());
        moveContext[EnumName(suit) + "S"] = RankSum(cards);
    }
    moveContext["HandStrength"] = RankSum(hand);
}

void DataDrivenPlayer::PopulatePlayContext(const Turn& turn) {
    moveContext["Trick"] = turn.trick;
    moveContext["HeartsBroken"] = turn.heartsBroken;
    // Only the led suit can win. The led card is itself in the filtered list, so max never gets an
    // empty range.
    if (!turn.trick.empty())
        moveContext["TopTrick"] = std::ranges::max(OfSuit(turn.trick, turn.trick.front().suit), {}, &PlayingCard::rank);

    // A run is the points of the only seat that has any; from 13 on, the queen of spades is taken to count as one.
    const auto hasPoints = [](int score) { return score > 0; };
    const auto first = std::ranges::find_if(turn.roundScores, hasPoints);
    const auto seat = first - turn.roundScores.begin();
    const bool isRun = std::ranges::count_if(turn.roundScores, hasPoints) == 1;
    if (first != turn.roundScores.end()) moveContext["IsMoonRunHuman"] = turn.isHuman.at(seat);
    // Scores of 0, 15, 0, 0 give 15 - 12 = 3, and 0, 4, 0, 0 give 4. Testing isRun first also
    // keeps the end iterator from being read when nobody has points.
    moveContext["MoonRun"] = isRun ? *first - (*first > 12 ? 12 : 0) : 0;
    moveContext["IsMoonRunning"] = isRun && seat == turn.playerID;
}

std::vector<WeightedChoice> DataDrivenPlayer::Weigh(std::string_view event, const PlayingCards& candidates) {
    const DataWeight* definition = aiProfile ? aiProfile->weightByEvent.Find(event) : nullptr;
    if (!definition)
        throw std::runtime_error(Format("An AI Profile doesn't have [{0}] event data, doesn't know what to do", event));

    std::vector<WeightedChoice> weightedChoices;
    for (int index = 0; index < std::ssize(candidates); ++index) {
        // Overwritten for each candidate, so after the loop the context holds the last one
        // weighed, not the one drawn.
        moveContext["Card"] = candidates[index];
        weightedChoices.emplace_back(dataProcessor.CalculateWeight(*definition, moveContext), std::vector{index});
    }
    return weightedChoices;
}
