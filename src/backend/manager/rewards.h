#pragma once

#include <string>

// Has the cloud grant that many of a catalog item, and then fetches the inventory. Like earned gems, the request is
// kept through failures and restarts, and counts once.
void GrantItemReward(const std::string& itemId, int count);
