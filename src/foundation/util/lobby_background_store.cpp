#include "foundation/util/lobby_background_store.h"

#include "engine/system/assets.h"

namespace {

struct Container {
    std::string Id, Sprite;
    JSON_FIELDS(Id, Sprite)
};

struct Backgrounds {
    std::vector<Container> backs;
    JSON_FIELDS(backs)
};

}  // namespace

Sprite LobbyBackgroundStore::GetById(std::string_view id) {
    const Backgrounds* store = nullptr;
    Guard("LobbyBackgroundStore", [&] { store = Assets::Find<Backgrounds>("LobbyBackgroundStore"); });
    if (!store) return {};
    const auto found = std::ranges::find(store->backs, id, &Container::Id);
    return found == store->backs.end() ? Sprite() : Sprite(found->Sprite);
}
