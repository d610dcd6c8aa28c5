#pragma once

#include "engine/core.h"

namespace engine {
class CanvasGroup;
}

// How windows, tips and the table's boards open and close. A dialog's animator does it by itself.
namespace house {

// Pops a panel in at its parent's centre; it takes touches once it is opaque. Of an opening and a closing that overlap,
// the later one holds.
void PopOpen(Ref<CanvasGroup> panel);
// Pops it out and deactivates it. With `closed` it stays active, at alpha 0, and that is called instead.
void PopShut(Ref<CanvasGroup> panel, Callback closed = {});

}  // namespace house
