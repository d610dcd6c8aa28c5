#pragma once

#include <map>
#include <set>

#include "engine/core.h"

struct Notification;

enum class BreadcrumbEventType { ChallengeNew, ChallengeComplete };

// Counts the news for the badges on buttons.
class IBreadcrumbController : public Trackable {
public:
    virtual bool BreadcrumbAvailable() const = 0;
    virtual void Initialize() = 0;
    virtual int GetCountByTypes(const std::vector<BreadcrumbEventType>& types) const = 0;
    // The player has seen what was new.
    virtual void ClearTrackingAvailableBreadcrumbs() = 0;

    Event<> BreadcrumbCountUpdated;  // a count may have changed
};

class BreadcrumbController : public IBreadcrumbController {
public:
    static constexpr int MaxValueForShow = 9;
    static constexpr const char* ActiveChallenge = "_activeChallenge_";

    static Ref<IBreadcrumbController> OfApplication();  // none while there is no root

    bool BreadcrumbAvailable() const override { return true; }
    void Initialize() override;
    int GetCountByTypes(const std::vector<BreadcrumbEventType>& types) const override;
    void ClearTrackingAvailableBreadcrumbs() override;

    void AddBreadcrumbValue(BreadcrumbEventType type, const std::string& id);
    void RemoveBreadcrumbValue(BreadcrumbEventType type, const std::string& id);

private:
    void TrackChallenge(const Notification& notification);

    std::map<BreadcrumbEventType, std::set<std::string>> _trackingList;
};
