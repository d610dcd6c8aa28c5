/*
 * Scores the cards that a seat may pass or play by walking through the ways in which the present
 * trick can go. For a play, the cards that each seat might hold are gathered in the order of play,
 * thinned to one sampled deal for a leader with a large hand, then narrowed to legal leads and,
 * for each lead, to possible follows. A depth-first walk adds one card per seat, and the end of a
 * branch is scored for the deciding seat's own card. The findings go into the result that the
 * caller passes in.
 */
#include "ai/classic/ai_simulation_system.h"

#include "ai/classic/knowledge_representation_model.h"
#include "ai/classic/simulation_providers.h"

namespace {

using Knowledge = AISimulationSystem::Knowledge;

// Who may still hold what, while a deal is being sampled. Seats go by their index in the knowledge.
class CardPools {
public:
    CardPools(const Knowledge& knowledge, int handSize) : _handSize(handSize) {
        for (const auto& entry : knowledge) {
            _pools.push_back(entry.Cards.Bits());
            for (const CardNumber card : entry.Cards) allCards.Add(card);
        }
    }

    // Settles the shared cards one after another, so that each ends in at most one pool. Hand
    // sizes are applied before the first draw and again after each, because a gift can fill a hand
    // and so decide further cards without chance.
    void Deal() {
        for (int seat = 0; seat < Seats(); ++seat) CloseFullHand(seat);
        ClearKnowledge();
        for (const CardNumber card : allCards) {
            std::vector<int> players;
            for (int seat = 0; seat < Seats(); ++seat)
                if (_pools[seat] & BitOf(card)) players.push_back(seat);
            if (players.size() <= 1) continue;

            const int chosen = players[Random::Range(0, static_cast<int>(players.size()))];
            Give(BitOf(card), chosen);
            CloseFullHand(chosen);
            ClearKnowledge();
        }
    }

    CardNumbers GetPlayerTotalCardPool(int seat) const { return allCards.Only(_pools[seat]); }

private:
    int Seats() const { return static_cast<int>(_pools.size()); }

    CardBits GetPlayerGuarenteedCardPool(int seat) const {
        CardBits pool = _pools[seat];
        for (int other = 0; other < Seats(); ++other)
            if (other != seat) pool &= ~_pools[other];
        return pool;
    }

    void Give(CardBits cards, int seat) {
        for (int other = 0; other < Seats(); ++other)
            if (other != seat) _pools[other] &= ~cards;
    }

    // A hand that is full of certain cards has room for no other.
    void CloseFullHand(int seat) {
        // With a hand size of 7 and a pool of 10, of which 7 are in no other pool, the 3 shared
        // cards are dropped and stay with the other seats.
        const CardBits certain = GetPlayerGuarenteedCardPool(seat);
        if (std::popcount(certain) == _handSize) _pools[seat] = certain;
    }

    // A seat with no card to spare holds them all.
    void ClearKnowledge() {
        // Taking cards from one pool can bring another down to exactly a hand, so the passes
        // repeat until one finds nothing shared. A pass that reports a change has removed at least
        // one bit, so the loop ends.
        for (bool changed = true; changed;) {
            changed = false;
            for (int seat = 0; seat < Seats(); ++seat) {
                const int size = std::popcount(_pools[seat]);
                if (size != 1 && size != _handSize) continue;
                changed |= GetPlayerGuarenteedCardPool(seat) != _pools[seat];
                Give(_pools[seat], seat);
            }
        }
    }

    int _handSize;
    CardNumbers allCards;
    std::vector<CardBits> _pools;
};

}  // namespace

AISimulationSystem::AISimulationSystem(std::shared_ptr<ProviderAISimulationTreeNode> provider)
    : providerAISimulationTreeNode(provider ? std::move(provider) : std::make_shared<ProviderAISimulationTreeNode>()) {}

void AISimulationSystem::SimulatePass(AISimulationResult& result) const {
    const CardNumbers& hand = result.KRModel().GetCardsForPlayer(result.PlayerIDToSim());
    result.CacheDataForPass(hand);
    AISimulationTreeNode root = Provider().CreateAISimulationTreeNode();
    for (const CardNumber card : hand) result.AddFinalTreeNodeForPass(card, root.AddChild(card, result.Table()));
}

void AISimulationSystem::SimulateTrick(AISimulationResult& result) const {
    const AITable& table = result.Table();
    const int handSize = result.KRModel().GetNumberOfCards(result.PlayerIDToSim());
    Knowledge knowledge = FilterByCardsPlayed(result);
    // If three followers might each hold any of 39 cards, one lead could open 39 * 38 * 37 = 54834
    // tricks; separate hands of at most 13 cut that to 2197 or fewer.
    if (handSize > reduceKnowledgeThreshold && result.IsLeading() && !result.KnowledgeCheat())
        knowledge = ReduceFilteredKnowledge(std::move(knowledge), handSize, table.cardsPerPlayer);

    const CardNumbers leads = GetFilteredKnowledgeForLeadPlay(knowledge, table).Cards;
    AISimulationTreeNode root = Provider().CreateAISimulationTreeNode();
    // An only legal lead is scored as a trick of one card, without followers. The choices are set
    // here because this path never calls CacheDataForTrick.
    if (result.IsLeading() && leads.size() == 1) {
        result.SetCurrentChoices(leads);
        result.AddFinalTreeNodeForPlay(leads[0], root.AddChild(leads[0], table));
        return;
    }
    for (const CardNumber lead : leads) {
        const Knowledge followers = GetFilteredKnowledgeAfterLeadPlay(knowledge, lead, result);
        result.SetMissingCardsOfSuit(lead);
        for (const FilteredKnowledge& follower : followers) result.AddMissingCardsOfSuit(lead, follower.Cards);
        if (result.IsLeading()) result.CacheDataForTrick(lead, leads);
        // The lead goes in as the simulated card: it stays so for a leader, and is replaced at the
        // seat's own turn if another seat led.
        Simulate(result, lead, followers, root.AddChild(lead, table));
    }
}

// Plays the first hand of the span and recurses on the rest. Followers with 1, 3 and 8 cards give
// at most 24 leaves; a seat whose cards are all in the branch already ends it without a score.
void AISimulationSystem::Simulate(AISimulationResult& result, CardNumber simulatedCard,
                                  std::span<const FilteredKnowledge> remainingHands, AISimulationTreeNode node) {
    const FilteredKnowledge& hand = remainingHands.front();
    const bool isOwn = hand.PlayerID == result.PlayerIDToSim();
    // With a single card there is nothing to decide, so the seats after it are left out.
    const bool isLeaf = remainingHands.size() == 1 || (isOwn && hand.Cards.size() == 1);
    for (const CardNumber card : hand.Cards) {
        // Uncertain hands overlap, so one card can be a candidate for two seats, yet it can lie in
        // a trick only once.
        if (node.BranchContainsCard(card)) continue;
        if (isOwn) {
            simulatedCard = card;
            // Must come before any trick with this card is scored, as the modifiers' answers may
            // rest on what they cache here.
            result.CacheDataForTrick(card, hand.Cards);
        }
        const AISimulationTreeNode child = node.AddChild(card, result.Table());
        if (isLeaf) {
            result.AddFinalTreeNodeForPlay(simulatedCard, child);
        } else {
            Simulate(result, simulatedCard, remainingHands.subspan(1), child);
        }
    }
}

Knowledge AISimulationSystem::FilterByCardsPlayed(const AISimulationResult& result) {
    Knowledge knowledge;
    for (int index = 0; index < AITable::SeatCount; ++index) {
        const int id = result.PlayerIDForTrickIndex(index);
        const AITable::Seat& seat = result.Table().seats[id];
        const CardNumbers& hand = result.KnowledgeCheat() ? seat.hand : result.KRModel().GetCardsForPlayer(id);
        FilteredKnowledge& entry = knowledge.emplace_back(ProviderFilteredKnowledge::Get());
        entry.PlayerID = id;
        entry.Cards = seat.played.empty() ? hand : seat.played;
    }
    return knowledge;
}

AISimulationSystem::FilteredKnowledge AISimulationSystem::GetFilteredKnowledgeForLeadPlay(const Knowledge& knowledge,
                                                                                          const AITable& table) {
    const auto& [id, cards] = knowledge.front();
    return {id, table.seats[id].played.empty() ? table.ValidLeads(cards, id) : cards};
}

Knowledge AISimulationSystem::GetFilteredKnowledgeAfterLeadPlay(const Knowledge& knowledge, CardNumber leadCard,
                                                                const AISimulationResult& result) {
    Knowledge followers(knowledge.begin() + 1, knowledge.end());
    for (auto& [id, cards] : followers) {
        // Only a seat that surely has the suit can be held to it. If a diamond is led and a seat
        // may hold 2 diamonds and 5 clubs, a guarantee leaves it the 2 diamonds; without one all 7
        // stay, since it may have no diamond.
        const bool isKnown = id == result.PlayerIDToSim() || result.KnowledgeCheat() ||
                             result.KRModel().IsGuarenteedToHaveSuit(id, SuitOf(leadCard));
        if (cards.size() > 1 && isKnown) cards = result.Table().ValidFollows(cards, leadCard, id);
    }
    return followers;
}

Knowledge AISimulationSystem::ReduceFilteredKnowledge(Knowledge knowledge, int currentHandSize, int maxHandSize) {
    if (GetNonReducedKnowledge(knowledge, currentHandSize).empty()) return knowledge;

    CardPools pools(knowledge, currentHandSize);
    pools.Deal();
    for (int seat = 0; seat < std::ssize(knowledge); ++seat) {
        // Cards cut from a hand here go to no other seat, and the limit is `maxHandSize`, not the
        // current hand size.
        CardNumbers& cards = knowledge[seat].Cards = pools.GetPlayerTotalCardPool(seat);
        while (cards.size() > maxHandSize) cards.RemoveAll(BitOf(cards[Random::Range(0, cards.size())]));
    }
    return knowledge;
}

Knowledge AISimulationSystem::GetNonReducedKnowledge(Knowledge knowledge, int handSize) {
    std::erase_if(knowledge,
                  [&](const auto& entry) { return entry.Cards.size() == 1 || entry.Cards.size() == handSize; });
    return knowledge;
}

bool AISimulationSystem::AllHandsAtSize(const Knowledge& knowledge, int handSize) {
    return std::ranges::all_of(knowledge, [&](const auto& entry) { return entry.Cards.size() == handSize; });
}

// The pointer leads into the caller's vector, so it must not outlive it or any change to it.
const AISimulationSystem::FilteredKnowledge* AISimulationSystem::GetKnowledgeForPlayer(const Knowledge& knowledge,
                                                                                       int playerID) {
    const auto found = std::ranges::find(knowledge, playerID, &FilteredKnowledge::PlayerID);
    return found == knowledge.end() ? nullptr : &*found;
}
