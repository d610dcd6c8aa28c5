/*
 * Marks an object's shared cell Gone when it dies; whichever token lets go last deletes the cell.
 */
#include "engine/core/ref.h"

namespace engine {

void LifeToken::Release() {
    if (--_cell->shares == 0) delete _cell;
}

Trackable::Trackable() { _life._cell = new LifeToken::Cell; }

Trackable::~Trackable() { _life._cell->life = Life::Gone; }

void ThrowGone(bool wasEmpty) {
    throw GoneError(wasEmpty ? "use of an empty reference" : "use of an object that is gone");
}

}  // namespace engine
