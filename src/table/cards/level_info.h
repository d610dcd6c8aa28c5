#pragma once

#include <array>

#include "engine/core.h"
#include "foundation/core/singletons.h"
#include "table/cards/hand.h"

namespace engine {
class Camera;
}
class GoldenHandContainer;
class LevelInfo;

enum class PlacePlayerOnTable;

enum class FirstSeat { Human, Computer };

// Builds the table's record with its 18 containers, none of them with a mirror yet: a scene that shows the cards sets
// each one's `cardContainer2D`.
LevelInfo& BuildTable(FirstSeat firstSeat, Ref<SceneObject> parent = nullptr);

// One seat's place at the table and its four containers.
class PlayerPawn : public Component {
public:
    explicit PlayerPawn(PlacePlayerOnTable place) : placePlayer(place) {}

    void Initialize() {}
    // Puts the hand and the won cards into the saved game; an empty list leaves the saved one as it is.
    void SaveData() const;

    Hand& HandContainer() const { return *handContainer; }
    CardContainer& TricksContainer() const { return *tricksContainer; }    // all that it has won this round
    CardContainer& PlayContainer() const { return *playContainer; }        // its card in the present trick
    CardContainer& CollectContainer() const { return *collectContainer; }  // the trick just won

    const PlacePlayerOnTable placePlayer;

private:
    friend LevelInfo& BuildTable(FirstSeat, Ref<SceneObject>);

    Ref<Hand> handContainer;
    Ref<CardContainer> tricksContainer, playContainer, collectContainer;
};

// The card table: the deck, the golden-hand fan and the seats.
class LevelInfo : public Singleton<LevelInfo> {
public:
    static inline Global<Event<LevelInfo&>> OnLevelInfoLoaded;

    void Initialize() { OnLevelInfoLoaded->Invoke(*this); }
    static void Unload() { OnLevelInfoLoaded->Clear(); }
    // Writes every seat's cards into the saved game, and that to the disk.
    void SaveData() const;

    CardContainer& DeckContainer() const { return *deckContainer; }
    ::GoldenHandContainer& GoldenHandContainer() const { return *goldenHandContainer; }
    const std::array<Ref<PlayerPawn>, 4>& Players() const { return players; }  // by seat
    Ref<Camera> CurrentMainCamera() const { return mainCamera; }

    Ref<Camera> mainCamera;  // set by a scene that shows the table

private:
    friend LevelInfo& BuildTable(FirstSeat, Ref<SceneObject>);
    static void PrepareAdBySixCardLeft(const PlayerPawn& pawn);

    Ref<CardContainer> deckContainer;
    Ref<::GoldenHandContainer> goldenHandContainer;
    std::array<Ref<PlayerPawn>, 4> players;
};
