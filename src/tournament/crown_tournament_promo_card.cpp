#include "lobby/cards/item_promo.h"

namespace {

// While the tournaments are locked, their card stays out of the lobby's carousel.
const Template card("idCrownTournamentPromoCard", [](SceneObject& root) {
    root.Add<ItemPromoView>().BuildCard("window_dusk", "TOURNAMENT");
    root.SetActive(false);
});

}  // namespace
