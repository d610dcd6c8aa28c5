#include "bench.h"
#include "engine/draw/renderer.h"
#include "engine/ui/pooled_list.h"
#include "ui/house/house.h"

namespace {

constexpr int kFramesOfASwipe = 6, kFramesOfAFling = 45;

// The list is flung from its top to its bottom, as it is seen for the first time.
const bench::Measurement leaderboardFrame("leaderboard_frame", [] {
    const bench::ScratchHome home;
    Program program(home.Options());
    Log::PrintFrom(LogKind::Error);
    Screen::Resize(kReferenceSize);
    Renderer& renderer = bench::OpenWithoutRasteriser();
    std::vector<double> costs;
    const auto step = [&] {
        if (Clock::RealTime() > 60) throw std::runtime_error("the leaderboard's last row isn't reached");
        if (const std::optional<double> cost = bench::DrawnFrameCost(program, renderer, bench::kFrame))
            costs.push_back(*cost);
    };

    for (const house::Sample* sample : house::Sample::All())
        if (sample->name == "idCrownLeaderboardTableDialogLarge") sample->show(SceneObject::Create("Screen"));
    while (Clock::RealTime() < 2) step();
    const Ref<PooledList> list = SceneObject::Find<PooledList>();

    costs.clear();
    while (list->NormalizedPosition().y > 0.001f) {
        Vec2 finger = list->Object().ToScreen({0, -200});
        Input::PointerDown(finger);
        for (int i = 0; i < kFramesOfAFling; ++i) {
            if (i < kFramesOfASwipe) Input::PointerMove(finger += Vec2(0, 50));
            if (i == kFramesOfASwipe) Input::PointerUp(finger);
            step();
        }
    }
    bench::Report("leaderboard_frame_p99_ms", bench::Percentile(costs, 0.99), "ms");
});

}  // namespace
