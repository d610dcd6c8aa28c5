#pragma once

#include "engine/core.h"

bool IsLocalPage(std::string_view address);

// Opens "local://pages/NAME" on a board over the game, and calls `closed` when that has gone. Any other address goes to
// the browser, and `closed` is called at once; so it is for a page that data/pages.json doesn't have, which is logged.
// An app store's address leads to the link "storePage" of the settings, unless that is empty.
void OpenLink(const std::string& address, Callback closed = {});
