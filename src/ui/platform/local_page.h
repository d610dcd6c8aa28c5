#pragma once

#include "engine/core.h"

// Opens "local://pages/NAME" on a board over the game, and calls `closed` when that has gone. Any other address goes to
// the browser, and `closed` is called at once; so it is for a page that data/pages.json doesn't have, which is logged.
void OpenLink(const std::string& address, Callback closed = {});
