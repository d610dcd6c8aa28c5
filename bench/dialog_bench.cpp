// Opens every dialog for the first time in a process of its own: with an empty picture cache, and then with what that
// has left in it. Nobody keeps a list: every page of the gallery but the scenes and the lobby counts as one, so that
// boards, tips and toasts do too, and so does whatever a button of the running lobby opens over it.

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <thread>

#include "bench.h"
#include "challenges/screens/challenges_dialog.h"
#include "engine/draw/raster_jobs.h"
#include "engine/draw/renderer.h"
#include "foundation/core/launch_scene.h"
#include "gallery/pages.h"
#include "lobby/lobby_view.h"
#include "returning_player.h"
#include "table/splash_load_screen.h"
#include "ui/house/house.h"

namespace {

namespace fs = std::filesystem;

constexpr double kSecondsToStand = 1.5;  // longer than any dialog moves in
constexpr std::size_t kRunsOfTheWorst = 3;

// The work's result, which is plain data. Nothing that it has loaded or warmed up is there for the next.
template <class F, class Result = std::invoke_result_t<F>>
Result InOwnProcess(const std::string& name, F work) {
    static_assert(std::is_trivially_copyable_v<Result>);
    void* shared = mmap(nullptr, sizeof(Result), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    const pid_t child = shared == MAP_FAILED ? -1 : fork();
    if (child == 0) {
        try {
            new (shared) Result(work());
            _exit(0);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "bench: %s\n", error.what());
            _exit(1);
        }
    }
    int status = 1;
    if (child < 0 || waitpid(child, &status, 0) != child || status != 0) throw std::runtime_error(name + " has failed");
    const Result result = *static_cast<Result*>(shared);
    munmap(shared, sizeof(Result));
    return result;
}

// One run of the program, for a player of its own.
class Run {
public:
    explicit Run(const fs::path& cache) : _program(Options(cache)) {
        Log::PrintFrom(LogKind::Error);
        Screen::Resize(kReferenceSize);
        Preferences::SetInt("Started", 1);  // a game has made its file long before any dialog
        Preferences::Flush();
    }

    // What the call and the frame after it cost, in milliseconds. Time is only waited out while workers can use it.
    double Frame(const Callback& call = [] {}) {
        const auto nextIsDue = std::chrono::steady_clock::now() + std::chrono::duration<double>(bench::kFrame);
        const double cost = bench::Milliseconds([&] {
            call();
            bench::DrawnFrameCost(_program, _renderer, bench::kFrame);
        });
        if (RasterJob::AreAnyUnderWay()) std::this_thread::sleep_until(nextIsDue);
        return cost;
    }

    void Pass(double seconds) {
        for (const double end = Clock::RealTime() + seconds; Clock::RealTime() < end;) Frame();
    }

    // The longest frame from the one that makes a new T until all stands, with its last picture; none if no T comes
    // within that many seconds of the call.
    template <class T>
    std::optional<double> LongestFrameOf(const Callback& call, double seconds) {
        const auto count = [] { return SceneObject::FindAll<T>(Among::All).size(); };
        const std::size_t before = count();
        const double end = Clock::RealTime() + seconds;
        double longest = Frame(call);
        for (; count() <= before; longest = Frame())
            if (Clock::RealTime() > end) return std::nullopt;
        const double stands = std::max(end, Clock::RealTime() + kSecondsToStand);
        while (Clock::RealTime() < stands || RasterJob::AreAnyUnderWay()) longest = std::max(longest, Frame());
        return std::max(longest, Frame());
    }

private:
    ProgramOptions Options(const fs::path& cache) const {
        ProgramOptions options = _home.Options();
        options.cacheFolder = cache;
        return options;
    }

    bench::ScratchHome _home;
    Program _program;
    Renderer& _renderer = bench::OpenWithoutRasteriser();
};

// Before it, the driver has drawn one small picture; no font is open, and no other picture loaded.
std::optional<double> OpenPage(const gallery::Page& page, Run& run) {
    SceneObject& canvas = house::MakeScreen(SceneObject::Create("Page")).Object();
    house::AddPicture(canvas, "app_icon", {{8, 8}});
    run.Pass(0.1);
    return run.LongestFrameOf<Graphic>([&] { Guard("the page " + page.name, [&] { page.show(canvas); }); },
                                       page.seconds);
}

// Those that a tap would reach, once a returning player has arrived.
std::vector<Ref<Button>> LobbyButtons(Run& run) {
    bench::BecomeReturningPlayer();
    StartApplication();
    while (!SceneObject::Find<LobbyView>() || *SplashLoadScreen::inst) {
        if (Clock::RealTime() > 60) throw std::runtime_error("the start doesn't lead to the lobby");
        ChallengesDialog::displayCount = 1;  // or it would open over the lobby
        run.Frame();
    }
    run.Pass(1);
    std::vector<Ref<Button>> buttons = SceneObject::FindAll<Button>();
    std::erase_if(buttons, [](const Ref<Button>& button) {
        const Ref<Graphic> hit = GraphicAt(button->Object().ToScreen(button->Object().LocalRect().Centre()));
        return !button->AcceptsInput() || !hit || hit->Object().GetAbove<Button>() != button;
    });
    return buttons;
}

std::optional<double> TapInLobby(std::size_t index, Run& run) {
    const SceneObject& button = LobbyButtons(run).at(index)->Object();
    const Vec2 middle = button.ToScreen(button.LocalRect().Centre());
    const auto longest =
        run.LongestFrameOf<Modal>([middle] { Input::PointerDown(middle), Input::PointerUp(middle); }, 1);
    return SceneObject::Find<LobbyView>(Among::All) ? longest : std::nullopt;
}

struct Dialog {
    std::string name;
    std::function<std::optional<double>(Run&)> open;
    std::vector<double> ever, cached;  // the longest frame of each run

    // False if it turns out to be no dialog.
    bool Measure() {
        const bench::ScratchHome cache;
        for (std::vector<double>* runs : {&ever, &cached}) {
            const std::optional<double> longest = InOwnProcess(name, [&] {
                Run run(cache.Path());
                return open(run);
            });
            if (!longest && !ever.empty()) throw std::runtime_error(name + " doesn't open every time");
            if (!longest) return false;
            runs->push_back(*longest);
        }
        return true;
    }
    double Ever() const { return bench::Percentile(ever, 0.5); }
    double Cached() const { return bench::Percentile(cached, 0.5); }
};

std::vector<Dialog> Candidates() {
    std::vector<Dialog> all;
    for (const gallery::Page& page : gallery::AllPages())
        if (!Scenes::Has(page.name) && !page.name.starts_with(LobbyView::TemplateId))
            all.push_back({page.name, std::bind_front(OpenPage, page)});

    const auto buttonNames = InOwnProcess("the lobby", [] {
        const bench::ScratchHome cache;
        Run run(cache.Path());
        std::array<std::array<char, 100>, 64> names{};
        for (std::size_t i = 0; const Ref<Button>& button : LobbyButtons(run)) {
            const SceneObject& object = button->Object();
            Format("lobby/{0}/{1}", object.Parent()->Name(), object.Name()).copy(names.at(i++).data(), 99);
        }
        return names;
    });
    for (std::size_t i = 0; i < buttonNames.size() && buttonNames[i][0]; ++i)
        all.push_back({buttonNames[i].data(), std::bind_front(TapInLobby, i)});
    return all;
}

// Among so many frames one is always held up by the machine, so the worst dialog is the worst by a median of runs.
const Dialog& Worst(std::vector<Dialog>& dialogs, double (Dialog::*figure)() const) {
    for (;;) {
        Dialog& worst = *std::ranges::max_element(dialogs, {}, figure);
        if (worst.ever.size() >= kRunsOfTheWorst) return worst;
        while (worst.ever.size() < kRunsOfTheWorst) worst.Measure();
    }
}

void MeasureWorst() {
    std::vector<Dialog> dialogs;
    for (Dialog& dialog : Candidates())
        if (dialog.Measure()) dialogs.push_back(dialog);
    if (dialogs.empty()) throw std::runtime_error("no dialog has opened");
    for (const auto& [name, figure] :
         {std::pair("dialog_open_worst_ms", &Dialog::Cached), std::pair("dialog_open_ever_worst_ms", &Dialog::Ever)}) {
        const Dialog& worst = Worst(dialogs, figure);
        bench::Report(name, (worst.*figure)(), Format("ms ({0}, of {1})", worst.name, dialogs.size()));
    }
}

const bench::Measurement worst("dialog_open", MeasureWorst, bench::Measurement::OwnProcess);

// `bench/run dialogs [NAME...]` lists them all, or those whose names contain one of the NAMEs.
const bench::Command list("dialogs", [](const bench::Arguments& pieces) {
    std::puts("  cached    ever  (longest frame, ms)");
    for (Dialog& dialog : Candidates()) {
        const auto isInName = [&](const std::string& piece) { return Contains(dialog.name, piece); };
        if ((!pieces.empty() && std::ranges::none_of(pieces, isInName)) || !dialog.Measure()) continue;
        std::printf("%8.1f%8.1f  %s\n", dialog.Cached(), dialog.Ever(), dialog.name.c_str());
        std::fflush(stdout);
    }
    return 0;
});

}  // namespace
