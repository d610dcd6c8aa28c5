#pragma once

namespace engine {

// How many of each kind exist now. In a game that leaks nothing, the numbers come back to where they were.
struct Census {
    static inline int trackables = 0, listeners = 0, routines = 0, timers = 0;
};

// As a member, keeps its class in the census.
template <int& count>
class Counted {
public:
    Counted() { ++count; }
    Counted(const Counted&) : Counted() {}
    Counted& operator=(const Counted&) { return *this; }
    ~Counted() { --count; }
};

}  // namespace engine
