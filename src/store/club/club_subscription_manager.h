#pragma once

class IStatisticsManager;

// The subscription club. Nobody is a member.
class ClubSubscriptionManager {
public:
    explicit ClubSubscriptionManager(IStatisticsManager&) {}
};
