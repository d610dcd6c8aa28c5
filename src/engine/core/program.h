#pragma once

#include <cstdint>
#include <filesystem>
#include <limits>
#include <optional>
#include <string>

#include "engine/core/event.h"

namespace engine {

struct ProgramOptions {
    std::filesystem::path assetsFolder;      // read only: what the game comes with
    std::filesystem::path generatedFolder;   // read only: what the build makes of it
    std::filesystem::path persistentFolder;  // the player's data
    std::filesystem::path cacheFolder;       // may be emptied at any time
    std::optional<std::uint64_t> seed;       // without one, every run differs
    // Game time never moves further in one frame, so that a stall doesn't skip what the player should see.
    double longestGameStep = std::numeric_limits<double>::infinity();
    std::string version;  // of the game: "1.0.0"

    // The folders of this build, and those that the person who runs it has for this game.
    static ProgramOptions ForPlayer(const std::string& game, std::string version);
};

// Where in a frame a part of the engine does its work. Each has a phase of its own; Program::Step shows their order.
enum class Phase { Device, Input, Responses, Transfers, Idle, Tweens, Animators, Layout, Draw, Sound };

// Registers a function to be called in every frame of every program:
//     const FrameStep tweenStep(Phase::Tweens, AdvanceTweens);
class FrameStep {
public:
    FrameStep(Phase phase, void (*step)());
};

// One run of the engine, with or without a window; there is one at a time. Its end destroys every object and empties
// every Global.
class Program {
public:
    explicit Program(ProgramOptions options);
    Program(const Program&) = delete;
    ~Program();

    // One frame, that much real time after the last.
    void Step(double seconds);

    // The application goes to the background or returns; it gets or loses the keyboard.
    void SetPaused(bool paused);
    void SetFocused(bool focused);
    // Tells every component OnQuit. An end without this is what a killed process looks like.
    void AnnounceQuit();

    static const ProgramOptions& Options();
    static bool IsPaused();
    // Asks whoever steps the program to end it after this frame.
    static void Quit();
    static bool WantsToQuit();
    // After the components have heard of a pause or the quit: the last chance to save.
    static Event<>& OnSuspending();
};

}  // namespace engine
