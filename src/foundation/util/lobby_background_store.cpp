/*
 * Finds the sprite for a background id in the list held by one asset.
 */
#include "foundation/util/lobby_background_store.h"

#include "engine/system/assets.h"

namespace {

struct Container {
    std::string Id, Sprite;
    JSON_FIELDS(Id, Sprite)
};

struct Backgrounds {
    std::vector<Container> _backs;
    JSON_FIELDS(_backs)
};

}  // namespace

Sprite LobbyBackgroundStore::GetById(std::string_view id) {
    const Backgrounds* store = nullptr;
    // If this throws, the pointer stays null and the caller gets an empty sprite.
    Guard("LobbyBackgroundStore", [&] { store = Assets::Find<Backgrounds>("LobbyBackgroundStore"); });
    if (!store) return {};
    // The first entry wins if an id occurs twice.
    const auto found = std::ranges::find(store->_backs, id, &Container::Id);
    return found == store->_backs.end() ? Sprite() : Sprite(found->Sprite);
}
