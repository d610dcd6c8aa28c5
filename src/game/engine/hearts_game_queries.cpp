// What HeartsGame tells about its table.

#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "game/rules/golden_hand_data.h"
#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"

namespace {

// Must equal the number of PassDirection values, None included, or Step would leave one out or
// produce one that doesn't exist.
constexpr int kPassDirections = 4;

// Entry i belongs to seat i, because playerInfos is in seat order. std::invoke lets callers give
// either a member function or a lambda.
template <class F>
std::vector<int> BySeat(const std::vector<PlayerInfo>& seats, F points) {
    std::vector<int> all;
    for (const PlayerInfo& seat : seats) all.push_back(std::invoke(points, seat));
    return all;
}

Ref<Card> PlayedCard(const PlayerPawn& pawn) {
    const CardList& played = pawn.PlayContainer().Cards();
    return played.empty() ? nullptr : played.front();
}

// Adding the full count keeps the sum from going negative, as % would then give a negative result.
// One step back from 0 is (0 - 1 + 4) % 4 = 3, and one step on from 3 is 8 % 4 = 0.
PassDirection Step(PassDirection direction, int steps) {
    return static_cast<PassDirection>((static_cast<int>(direction) + steps + kPassDirections) % kPassDirections);
}

}  // namespace

CardList HeartsGame::CardsOf(const std::vector<std::string>& cardIDs) const {
    CardList found;
    found.reserve(cardIDs.size());
    for (const std::string& id : cardIDs) found.push_back(deck.at(id));
    return found;
}

// The pointer looks into playerInfos, so it must not be kept while seats are still being added.
const PlayerInfo* HeartsGame::GetHumanPlayerInfo() const {
    const auto human = std::ranges::find_if(playerInfos, &PlayerInfo::IsHuman);
    return human == playerInfos.end() ? nullptr : &*human;
}

PlayerPawn& HeartsGame::Pawn(int playerID) const { return *levelInfo->Players().at(playerID); }

bool HeartsGame::AreHandsEmpty() const {
    return std::ranges::all_of(levelInfo->Players(),
                               [](const Ref<PlayerPawn>& pawn) { return pawn->HandContainer().Cards().empty(); });
}

int HeartsGame::GetPlayerIDWithCard(const CardData& cardData) const {
    for (int seat = 0; seat < PlayerCount(); ++seat)
        if (Pawn(seat).HandContainer().HaveThisCard(cardData.ID())) return seat;
    return -1;
}

// Looks only in the hands, so it gives -1 before the deal and again once the starting card has
// been played.
int HeartsGame::GetRoundStartPlayerID() const { return GetPlayerIDWithCard(rules->StartingCard()); }

PlayerHands HeartsGame::GetExistingPlayerHandStrings(const CardContainer& humanHandContainer) const {
    PlayerHands hands;
    for (int seat = 0; seat < PlayerCount(); ++seat)
        hands[seat] = CardIDs((seat == HumanPlayerIndex ? humanHandContainer : Pawn(seat).HandContainer()).Cards());
    return hands;
}

PlayerHands HeartsGame::GetPlayerHandStringsAfterGoldenHand() const {
    auto& data = GameInstanceManager::Instance()->GoldenHandData;
    // data is a reference to the manager's own pointer, so the hands are loaded at first use and
    // kept there for later calls.
    if (!data) data = std::make_shared<GoldenHandData>(GoldenHandData::Load());
    const std::vector<std::string> golden = data->GetNewGoldenHandIDs();

    std::vector<std::string> shuffled = CardIDs(cards);
    Random::Shared().Shuffle(shuffled);
    PlayerHands hands;
    for (int seat = 0; seat < PlayerCount(); ++seat) hands[seat] = {};
    int dealt = 0;
    // Golden cards go to the human and the rest go round the other seats: dealt 0, 1, 2, 3 gives
    // seats 1, 2, 3, 1. The counter moves only for cards that aren't golden, so 13 golden cards
    // out of 52 leave 13 for each of three computers. There must be at least two seats, or the
    // remainder would divide by zero.
    for (const std::string& id : shuffled)
        hands[std::ranges::count(golden, id) > 0 ? HumanPlayerIndex : 1 + dealt++ % (PlayerCount() - 1)].push_back(id);
    return hands;
}

// The leader is the seat furthest back in playing order that has a card on the table.
int HeartsGame::LeadPlayerID(int currentPlayerID) const {
    // If seat 2 is to play after 0 and 1, seats 2 and 3 have no card and seat 0 is found. Once all
    // have played, the search stops at currentPlayerID itself, so that must then be the leader
    // again.
    for (int ahead = 0; ahead < PlayerCount(); ++ahead) {
        const int seat = (currentPlayerID + ahead + PlayerCount()) % PlayerCount();
        if (PlayedCard(Pawn(seat))) return seat;
    }
    return currentPlayerID;
}

Ref<Card> HeartsGame::LeadCard(int currentPlayerID) const {
    const int leader = LeadPlayerID(currentPlayerID);
    // Before the first trick the current seat is -1, and an empty table hands it back unchanged.
    // It must not reach Pawn.
    return leader < 0 ? nullptr : PlayedCard(Pawn(leader));
}

int HeartsGame::GetTrickWinner() const {
    CardList trick;
    // Added in seat order, so a card's place in the list is the seat that played it.
    for (const Ref<PlayerPawn>& pawn : levelInfo->Players()) trick.push_back(PlayedCard(*pawn));
    return rules->GetTrickWinner(trick, LeadCard(currentPlayerIndex));
}

bool HeartsGame::IsFirstTrick() const {
    return std::ranges::all_of(levelInfo->Players(),
                               [](const Ref<PlayerPawn>& pawn) { return pawn->TricksContainer().Cards().empty(); });
}

bool HeartsGame::TableHaveThisCard(std::string_view cardID) const {
    return std::ranges::any_of(levelInfo->Players(),
                               [&](const Ref<PlayerPawn>& pawn) { return pawn->PlayContainer().HaveThisCard(cardID); });
}

std::string HeartsGame::GetStartSuitOnTable() const {
    for (int seat = HumanPlayerIndex + 1; seat < PlayerCount(); ++seat)
        if (const Ref<Card> card = PlayedCard(Pawn(seat))) return card->Suit().ID();
    return {};
}

std::vector<Ref<Card2D>> HeartsGame::GetOtherCard2D(int trickWinner) const {
    std::vector<Ref<Card2D>> others;
    for (int seat = 0; seat < PlayerCount(); ++seat)
        if (const Ref<Card> card = PlayedCard(Pawn(seat)); seat != trickWinner && card && card->card2D)
            others.push_back(card->card2D);
    return others;
}

std::vector<int> HeartsGame::GetPlayerRoundPoints() const {
    return BySeat(playerInfos, &PlayerInfo::CurrentRoundScore);
}

std::vector<int> HeartsGame::GetPlayerGamePoints() const { return BySeat(playerInfos, &PlayerInfo::CurrentGameScore); }

std::vector<int> HeartsGame::GetPlayerTotalPoints() const {
    return BySeat(playerInfos,
                  [](const PlayerInfo& seat) { return seat.CurrentRoundScore() + seat.CurrentGameScore(); });
}

bool HeartsGame::AnyPlayerAtShootTheMoonScore() const { return HeartsRules::HasMoonBeenShot(GetPlayerRoundPoints()); }

bool HeartsGame::IsGameOver() const {
    // The first game is over as soon as it has been dealt, whatever the scores.
    if (GameInstanceManager::IsActiveGameFirstGame()) return hasDealt;
    return std::ranges::any_of(playerInfos,
                               [&](const PlayerInfo& seat) { return seat.CurrentGameScore() >= model.GameEndScore(); });
}

std::vector<PlacementInfo> HeartsGame::GetPlacements(const std::vector<int>& scores) {
    std::vector<PlacementInfo> placements;
    for (int seat = 0; seat < std::ssize(scores); ++seat) {
        // Counts the strictly lower scores, so the lowest comes first and equal scores share a
        // place: 10, 25, 10, 40 gives 0, 2, 0, 3.
        const auto better = std::ranges::count_if(scores, [&](int score) { return score < scores[seat]; });
        placements.push_back({.PlayerID = seat, .Score = scores[seat], .Placement = static_cast<int>(better)});
    }
    return placements;
}

int HeartsGame::GetPassPlayerID(int playerID) const {
    // With four seats, seat 3 passes left to 0, seat 0 passes right to (0 + 4 - 1) % 4 = 3, and
    // seat 1 passes across to 3.
    const int seats = PlayerCount();
    switch (passDirection) {
        case PassDirection::Left: return (playerID + 1) % seats;
        case PassDirection::Right: return (playerID + seats - 1) % seats;
        case PassDirection::Across: return (playerID + seats / 2) % seats;
        default: return -1;
    }
}

void HeartsGame::IncrementPassDirection() {
    passDirection = Step(passDirection, 1);
    SaveManager::Current().SetPassDirection(passDirection);
}

void HeartsGame::DecrementPassDirection() { passDirection = Step(passDirection, -1); }

std::string HeartsGame::GoldenHandUsedThisRound() const {
    return model.goldenHandsUsed.contains(currentRound) ? model.goldenHandsUsed.at(currentRound) : "";
}

int HeartsGame::UndoCountThisRound() const {
    return model.undosUsed.contains(currentRound) ? model.undosUsed.at(currentRound) : 0;
}

// The entry itself is the mark, whatever its value, so looking must never create one.
bool HeartsGame::PointsBlockerUsedThisRound() const { return model.pointBlockersUsed.contains(currentRound); }

bool HeartsGame::HasUsedAnyPowerUp() const {
    // An empty type or a count of 0 is an entry without a use, so the values are tested here. For
    // the points blocker, any entry counts.
    return std::ranges::any_of(model.GoldenHandsUsed(), [](const auto& use) { return !use.second.empty(); }) ||
           std::ranges::any_of(model.UndosUsed(), [](const auto& use) { return use.second > 0; }) ||
           !model.PointBlockersUsed().empty();
}
