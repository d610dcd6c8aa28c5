// Shows every template, scene and sample, each in a fresh program with a player's folder of its own.

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <thread>

#include "engine/draw/renderer.h"
#include "engine/window/window.h"
#include "foundation/core/hearts_program.h"
#include "pages.h"
#include "ui/house/house.h"

namespace {

namespace fs = std::filesystem;
using gallery::Page;

constexpr const char* kUsage =
    "usage: gallery [--list | --png FOLDER [--shape 4x3|16x9|20x9] [--after SECONDS]] [NAME...]\n"
    "Shows the pages whose names contain one of the NAMEs, or all of them.\n"
    "In the window: Left and Right turn the page, R plays it again, N takes the next shape, Q quits.\n"
    "  --list   prints the names\n"
    "  --png    needs no display, and writes FOLDER/NAME_SHAPE.png for every shape; fails if a page logs an error\n";

struct Shape {
    std::string_view name;
    Vec2 pixels;
};
// The window starts with the first shape, and N goes through them in this order. The names serve
// both as values of --shape and as endings of the picture files.
constexpr Shape kShapes[] = {{"16x9", {1920, 1080}}, {"4x3", {1440, 1080}}, {"20x9", {2400, 1080}}};

// What is left empty has a meaning: no names stands for all pages, no folder for the window, no
// shape for every shape, and no seconds for the time each page asks for.
struct Request {
    std::vector<std::string> names;
    bool list = false;
    fs::path folder;
    std::string shape;
    std::optional<double> seconds;
};

// Returns nothing for a word it can't use, and main then prints the usage. An option that lacks
// its value fails its own test on hasValue and falls through to the branch for unknown options.
std::optional<Request> ReadRequest(std::span<char*> words) {
    Request request;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i];
        const bool hasValue = i + 1 < words.size();
        if (word == "--list") {
            request.list = true;
        } else if (word == "--png" && hasValue) {
            request.folder = words[++i];
        } else if (word == "--shape" && hasValue) {
            request.shape = words[++i];
            if (std::ranges::count(kShapes, request.shape, &Shape::name) == 0) return std::nullopt;
        } else if (word == "--after" && hasValue) {
            // The test asks whether a number was read, not whether it differs from zero, so
            // "--after 0" is accepted.
            if (!(request.seconds = ParseNumber(words[++i]))) return std::nullopt;
        } else if (word.starts_with('-')) {
            return std::nullopt;
        } else {
            request.names.emplace_back(word);
        }
    }
    return request;
}

// A page stays if its name contains at least one of the pieces: "sheet/co" keeps sheet/controls
// and sheet/controls_open.
std::vector<Page> FindPages(const std::vector<std::string>& wanted) {
    std::vector<Page> pages = gallery::AllPages();
    std::erase_if(pages, [&](const Page& page) {
        return !wanted.empty() && std::ranges::none_of(wanted, [&](auto& piece) { return Contains(page.name, piece); });
    });
    return pages;
}

// No page sees or changes what the developer has saved as a player.
class ScratchPlayer {
public:
    ScratchPlayer() {
        // mkdtemp writes the final name over the six X in place, so the string has to be a
        // modifiable copy.
        std::string folder = fs::temp_directory_path() / "hearts-gallery-XXXXXX";
        if (!mkdtemp(folder.data())) throw std::runtime_error("can't make a temporary folder");
        options.persistentFolder = folder;
        // A fixed seed, so that chance falls the same way in each run.
        options.seed = 1;
    }
    // A copy would remove the same folder a second time, perhaps while the other is still using
    // it.
    ScratchPlayer(const ScratchPlayer&) = delete;
    ~ScratchPlayer() {
        // With an error code remove_all reports a failure instead of throwing, which a destructor
        // must not do.
        std::error_code ignored;
        fs::remove_all(options.persistentFolder, ignored);
    }

    ProgramOptions options = HeartsOptions();
};

void Open(const Page& page) {
    Log::PrintFrom(LogKind::Warning);
    house::AddGarden(house::MakeScreen(SceneObject::Create("Backdrop"), -1000).Object());
    Guard("the page " + page.name, [&] { page.show(house::MakeScreen(SceneObject::Create("Page")).Object()); });
}

// False if the page has logged an error, also while it was closed.
bool SavePicture(const Page& page, const Shape& shape, const Request& request) {
    bool sound = true;
    // Made before the program and outside its block, so the folder is still there while the
    // program closes and is removed afterwards.
    const ScratchPlayer player;
    {
        Program program(player.options);
        // Listens before the page opens, so errors during its construction count too. The flag
        // lives outside the block, because the program can still log while it is being destroyed.
        Log::OnEntry().Add(nullptr, [&](const LogEntry& entry) { sound &= entry.kind < LogKind::Error; });
        Screen::Resize(shape.pixels);
        Open(page);
        // The loop tests last, so even "--after 0" gets one step before its picture.
        do program.Step(1.0 / 60);
        while (!Clock::HasReached(request.seconds.value_or(page.seconds), TimeBase::Real));

        // Slashes would ask for subfolders; "sheet/cards" becomes sheet_cards_16x9.png.
        const fs::path file = request.folder / Format("{0}_{1}.png", ReplaceAll(page.name, "/", "_"), shape.name);
        Renderer::Capture().SavePng(file);
        std::puts(file.c_str());
        // Several processes share this output, and without the flush a redirected one would hold
        // its lines back until it ends.
        std::fflush(stdout);
    }
    return sound;
}

void SaveShare(const std::vector<Page>& pages, std::size_t share, std::size_t shares, const Request& request) {
    std::string faulty;
    // Shares are dealt like cards: of 3 shares, share 1 takes pages 1, 4, 7 and so on. A faulty
    // page is noted and the rest are still saved; the exception comes at the end.
    for (std::size_t page = share; page < pages.size(); page += shares)
        for (const Shape& shape : kShapes)
            if ((request.shape.empty() || request.shape == shape.name) && !SavePicture(pages[page], shape, request))
                faulty += Format("\n  {0} at {1}", pages[page].name, shape.name);
    if (!faulty.empty()) throw std::runtime_error("these pages have logged an error:" + faulty);
}

// A process has room for one program at a time, so there is a process for each core.
void SavePictures(const std::vector<Page>& pages, const Request& request) {
    // hardware_concurrency may be 0, hence at least one process, and more processes than pages
    // would have nothing to do. There must be at least one page, or the bounds of clamp would
    // cross; Serve sees to that.
    const std::size_t shares = std::clamp<std::size_t>(std::thread::hardware_concurrency(), 1, pages.size());
    for (std::size_t share = 0; share < shares; ++share) {
        // The parent goes on to the next share. So does a failed fork, whose share then counts as
        // unfinished below.
        if (fork() != 0) continue;
        SaveShare(pages, share, shares, request);
        return;  // the child's way out, through main
    }
    std::size_t finished = 0;
    // wait returns -1 when no child is left. Only a child that left main with 0 has status 0; one
    // that threw or crashed is not counted.
    for (int status = 0; wait(&status) > 0;) finished += status == 0;
    if (finished != shares) throw std::runtime_error("some pictures are missing or faulty");
}

void Browse(const std::vector<Page>& pages) {
    constexpr float kWindowScale = 0.7f;
    std::size_t page = 0, shape = 0;
    // Each pass clears goOn first, so closing the window ends the loop unless a key has set it
    // again. The page and shape live outside and carry over to the next pass, which builds a new
    // program for them.
    for (bool goOn = true; std::exchange(goOn, false);) {
        const ScratchPlayer player;
        Program program(player.options);
        const std::string title =
            Format("{0} ({1} of {2}, {3})", pages[page].name, page + 1, pages.size(), kShapes[shape].name);
        Window window(program, title, kShapes[shape].pixels * kWindowScale);
        Open(pages[page]);
        window.onFrameShown.Add(nullptr, [&] {
            if (Input::WasPressed(Key::Right)) page = (page + 1) % pages.size();
            // Adding the size first keeps the unsigned index from going below zero: from page 0 of
            // 5, (0 + 5 - 1) % 5 = 4.
            if (Input::WasPressed(Key::Left)) page = (page + pages.size() - 1) % pages.size();
            if (Input::WasPressed(Key::N)) shape = (shape + 1) % std::size(kShapes);
            // R changes neither page nor shape, so the next pass plays the same page again.
            goOn = std::ranges::any_of(std::array{Key::Right, Key::Left, Key::N, Key::R}, Input::WasPressed);
            if (goOn || Input::WasPressed(Key::Q)) Program::Quit();
        });
        window.Run();
    }
}

// The empty result is turned away first, since both Browse and SavePictures need a page. --list
// wins over --png when both are given.
void Serve(const Request& request) {
    const std::vector<Page> pages = FindPages(request.names);
    if (pages.empty()) throw std::runtime_error("no page has such a name; --list prints them");
    if (request.list) {
        for (const Page& page : pages) std::puts(page.name.c_str());
    } else if (request.folder.empty()) {
        Browse(pages);
    } else {
        SavePictures(pages, request);
    }
}

}  // namespace

// Exits with 2 for a wrong command line, 1 for a failure and 0 otherwise. The child processes of
// SavePictures leave through here as well, and the parent counts their exit codes.
int main(int count, char** words) {
    const std::optional<Request> request = ReadRequest({words + 1, words + count});
    if (!request) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    try {
        Serve(*request);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "gallery: %s\n", error.what());
        return 1;
    }
}
