#pragma once

#include <chrono>
#include <vector>

namespace engine {

class Graphic;
struct Shown;

// A graphic's first frame is its dearest: its letters are set, its pictures fetched. When a whole screen of them fades
// or slides in, those for which a frame has no time left come a frame or two later, while they are still faint or out
// of sight.
class Entrances {
public:
    static constexpr std::chrono::milliseconds kTimeOfAFrame{6};

    void BeginFrame();
    // Whether to paint it in this frame. To be asked right before that.
    bool Admit(const Shown& shown);

private:
    std::chrono::steady_clock::time_point _deadline;
    std::vector<const Graphic*> _admitted, _admittedBefore;  // only compared: they may be gone
    bool _anyWaits = false;
    int _framesWaited = 0;
};

}  // namespace engine
