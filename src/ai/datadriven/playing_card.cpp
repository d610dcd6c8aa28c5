/*
 * Converts card ids to ranks and suits and back, and writes cards as short text. The two letter
 * tables serve both directions: a letter's place gives the number when reading, and the number
 * picks the letter when writing.
 */
#include "ai/datadriven/playing_card.h"

#include "table/cards/card.h"

namespace {

// The suit letters must stay in the order of PlayingCardSuit, since a place is cast straight to
// the enum.
constexpr std::string_view kSuitLetters = "HDSC", kCourtLetters = "JQKA";
constexpr int kJack = 11;

// Empty if there is none.
std::string Letter(std::string_view letters, int index) {
    return index >= 0 && index < std::ssize(letters) ? std::string(1, letters[index]) : std::string();
}

std::string SuitLetter(PlayingCardSuit suit) { return Letter(kSuitLetters, static_cast<int>(suit)); }

int RankOf(std::string_view text, const std::string& cardID) {
    if (const auto number = ParseInteger(text)) return static_cast<int>(*number);
    // "Q" stands at place 1, so it becomes 11 + 1 = 12. The size test is needed because find also
    // matches an empty text or a piece such as "QK".
    if (const auto court = kCourtLetters.find(text); text.size() == 1 && court != text.npos)
        return kJack + static_cast<int>(court);
    Log::Error("Tried to convert a card but it had an invalid rank? Card ID: " + cardID);
    return 0;
}

}  // namespace

std::string PlayingCard::ConvertToCardId() const {
    return (rank < kJack ? std::to_string(rank) : Letter(kCourtLetters, rank - kJack)) + SuitLetter(suit);
}

std::string PlayingCard::ToString() const {
    // Ranks above the ace show as "a" here, while ConvertToCardId writes no rank for them.
    const std::string rankText = rank < kJack ? std::to_string(rank) : Letter("jqka", std::min(rank - kJack, 3));
    return Format("({0}{1})", SuitLetter(suit), rankText);
}

// The result can be shorter than the input, so indices into one don't fit the other.
PlayingCards DataModelExtensions::ConvertDataModel(const CardList& cards) {
    PlayingCards converted;
    for (const Ref<Card>& card : cards) {
        const std::string& id = card->CardID();
        // "10H" has a rank of two characters, "QS" of one.
        const std::size_t rankLength = id.size() >= 3 ? 2 : 1;
        const int rank = RankOf(std::string_view(id).substr(0, rankLength), id);
        // The length test keeps an id that ends after its rank from being read past its end.
        const auto suit = rankLength < id.size() ? kSuitLetters.find(id[rankLength]) : id.npos;
        if (suit == id.npos) {
            Log::Error("Tried to convert a card but it had an invalid suit? Card ID: " + id);
        } else {
            converted.push_back({rank, static_cast<PlayingCardSuit>(suit)});
        }
    }
    return converted;
}

std::string LoggingExtensions::ToSmallString(PlayingCard card) {
    return Format("({0}{1})", SuitLetter(card.suit), card.rank);
}

std::string LoggingExtensions::ToSmallString(const PlayingCards& cards) {
    std::string text;
    for (const PlayingCard card : cards) text += ToSmallString(card);
    return text;
}
