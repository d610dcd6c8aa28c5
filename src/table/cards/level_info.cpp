/*
 * Builds the table with its deck, golden hand and seats, and hands the seats' cards over for
 * saving. BuildTable gives each seat a turned parent object, so its containers need only a
 * distance from the middle. LevelInfo::SaveData goes through the pawns first and calls
 * SaveDataGame once at the end, after all of them have passed on their cards.
 */
#include "table/cards/level_info.h"

#include "engagement/ads/ad_manager.h"
#include "game/model/save_manager.h"
#include "game/rules/deck.h"
#include "table/cards/golden_hand_container.h"
#include "table/cards/local_hand.h"
#include "table/cards/trick.h"

namespace {

// The 3D table lies in the x-z plane, with the first seat towards -z and the others clockwise from it.
constexpr float kHandDistance = 4, kPlayDistance = 1.2f, kPileDistance = 6;

template <class Container>
Container& AddContainer(SceneObject& parent, std::string name, float distanceFromMiddle) {
    SceneObject& object = parent.AddChild(std::move(name));
    // Local to the parent: under seat 2, turned by 180 degrees, a hand at z = -4 ends up at z = 4,
    // opposite the first seat.
    object.SetLocalPosition({0, 0, -distanceFromMiddle});
    return object.Add<Container>();
}

}  // namespace

LevelInfo& BuildTable(FirstSeat firstSeat, Ref<SceneObject> parent) {
    const SceneObject& table = SceneObject::Build("LevelInfo", std::move(parent), [firstSeat](SceneObject& root) {
        auto& level = root.Add<LevelInfo>();
        level.deckContainer = AddContainer<Deck>(root, "Deck", 0);
        level.goldenHandContainer = AddContainer<GoldenHandContainer>(root, "GoldenHand", 0);
        for (int seat = 0; seat < std::ssize(level.players); ++seat) {
            SceneObject& place = root.AddChild(Format("Player {0}", seat));
            place.SetLocalRotation(Quat::Euler({0, 90.0f * seat, 0}));
            auto& pawn = place.Add<PlayerPawn>(static_cast<PlacePlayerOnTable>(seat));
            // Only seat 0 can get a LocalHand, and only when FirstSeat::Human is asked for; the
            // other seats get a plain Hand.
            const bool human = seat == 0 && firstSeat == FirstSeat::Human;
            pawn.handContainer = human ? AddContainer<LocalHand>(place, "Hand", kHandDistance)
                                       : AddContainer<Hand>(place, "Hand", kHandDistance);
            pawn.playContainer = AddContainer<Trick>(place, "Play", kPlayDistance);
            pawn.collectContainer = AddContainer<CardContainer>(place, "Collect", kPlayDistance);
            pawn.tricksContainer = AddContainer<CardContainer>(place, "Tricks", kPileDistance);
            level.players[seat] = pawn;
        }
    });
    return *table.Get<LevelInfo>();
}

void PlayerPawn::SaveData() const {
    const auto save = [&](TypeContainer kind, const CardContainer& container) {
        // An empty container passes nothing on. The ids go out in order of arrival, not in display
        // order.
        if (!container.CardsId().empty())
            SaveManager::Current().UpdatePlayerCardsInHandOnEndLvl(placePlayer, kind, container.CardsId());
    };
    save(TypeContainer::handContainer, *handContainer);
    save(TypeContainer::tricksContainer, *tricksContainer);
}

void LevelInfo::SaveData() const {
    for (const Ref<PlayerPawn>& pawn : players) {
        pawn->SaveData();
        PrepareAdBySixCardLeft(*pawn);
    }
    SaveManager::Current().SaveDataGame();
}

// So that an ad is ready for the break after the round.
void LevelInfo::PrepareAdBySixCardLeft(const PlayerPawn& pawn) {
    const Hand& hand = pawn.HandContainer();
    // Goes by the hand's playerID, not by its seat. The count must be exactly six, so a call with
    // seven or five cards prepares nothing.
    if (hand.playerID == 0 && hand.Cards().size() == 6) AdManager::PrepareInterstitialBetweenAds("");
}
