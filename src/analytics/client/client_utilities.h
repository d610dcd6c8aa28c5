#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

namespace Ombrix {

// Over at the next change of the device's reachability.
class WaitForReachabilityChange : public WaitObject, public Trackable {
public:
    WaitForReachabilityChange();
    bool KeepWaiting() const override { return !completed; }
    void Complete() { completed = true; }
    void Reset() { completed = false; }

private:
    bool completed = false;
};

namespace Internal {

// Of game time.
class WaitForSeconds : public WaitObject {
public:
    explicit WaitForSeconds(float delay) { Reset(delay); }
    bool KeepWaiting() const override { return !Clock::HasReached(timestamp, TimeBase::Game); }
    void Reset(float delay) { timestamp = Clock::GameTime() + delay; }

private:
    double timestamp = 0;
};

// Over when any one of its waits is, or when all are.
class YieldCombiner : public WaitObject {
public:
    using Yields = std::vector<std::shared_ptr<const WaitObject>>;

    template <class... Waits>
    static auto Any(const Waits&... waits) {
        return std::make_shared<YieldCombiner>(false, Yields{waits...});
    }
    template <class... Waits>
    static auto All(const Waits&... waits) {
        return std::make_shared<YieldCombiner>(true, Yields{waits...});
    }

    YieldCombiner(bool waitAll, Yields yields) : waitAll(waitAll), yields(std::move(yields)) {}
    bool KeepWaiting() const override;

private:
    bool waitAll;
    Yields yields;
};

// 1, 2, 4, 8, 16, and then always 30.
float BackOffSeconds(int failuresBefore);

namespace Extensions {

template <class T>
std::string ToJson(const T& value) {
    return Json::From(value, {.enumNames = true}).Dump();
}

template <class T>
std::string ToFormatJson(const T& value) {
    return Json::From(value).Dump(true);
}

// What the routine throws ends it, and goes to the handler, which runs inside the catch block.
using ErrorHandler = std::function<void(const std::exception&)>;
Routine RunThrowingIterator(Routine routine, ErrorHandler errorHandler);
RoutineHandle StartSafeRoutine(Component& component, Routine routine, ErrorHandler errorHandler);

}  // namespace Extensions
}  // namespace Internal
}  // namespace Ombrix
