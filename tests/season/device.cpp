/*
 * Runs the game in this process, one program after another, and carries the clock, time zone,
 * window size and service trouble from run to run. Open starts a program or wakes the minimised
 * one, and SleepUntil moves the date on in between. Step runs a frame, then lets the ledger and
 * the table watch look at the result and judges the errors that were logged. Quit and Kill both
 * finish in End, which has to read the log and the clock before the program is destroyed.
 */
#include "season/device.h"

#include "engine/input/input.h"
#include "engine/system/files.h"
#include "foundation/core/launch_scene.h"
#include "services/local_network.h"

namespace season {
namespace {

using namespace std::chrono_literals;
using services::Condition;
using services::LocalNetwork;

constexpr Vec2 kWindows[] = {{1440, 1080}, {1920, 1080}, {2400, 1080}, {1280, 720}, {640, 360}};
// Repeated entries weight the draw: three in ten hit all services, three in ten the cloud, and one
// in ten each of the others.
constexpr const char* kHosts[] = {"", "", "", "cloud", "cloud", "cloud", "ads", "purchases", "social", "analytics"};
// Indexed by the same number that is cast to Condition, so the order here has to follow that enum.
constexpr const char* kConditionNames[] = {"working", "offline", "failing", "slow", "silent"};

// A request that met the trouble has timed out within this, and a login has been tried again.
constexpr double kAfterEffectSeconds = 140;

// What the game rightly logs as an error when a service lets it down: the network's own words, and what follows.
constexpr std::string_view kComplaints[] = {
    "HTTP 500",
    "No internet connection",
    "Request timeout",
    "Analytics Initialization failed with request error",
    "Login process failed",
    "Cannot update portrait. Not logged in",
    "SetNameAfterLogin result",
    "OnInitializeFailed",
    "Table result was null",
    " not granted",
    "Not logged in to playfab",
    "PurchasingUnavailable",
    "Not found some store(s)",
    "Store not ready!",
};

// And when the player breaks a video off, lets a payment fail, or puts the game away with points on their way until the
// tournament is over.
constexpr std::string_view kSighs[] = {"Free store Video Ad", "Error while showing ads for", "PaymentDeclined",
                                       "This tournament isn't running"};

bool HasAnyOf(const std::string& text, std::span<const std::string_view> parts) {
    return std::ranges::any_of(parts, [&](std::string_view part) { return text.find(part) != std::string::npos; });
}

}  // namespace

// The options must carry a seed, or value() throws. The zone is drawn from _random, so _random has
// to stay declared before it; the draw gives half hours from -8 to +11 hours.
Device::Device(ProgramOptions options, UtcTime now, Journal& journal, Ledger& ledger)
    : _options(std::move(options)),
      _journal(journal),
      _ledger(ledger),
      _random(_options.seed.value()),
      _now(now),
      _zone(_random.Range(-16, 23) * 30min) {
    _options.longestGameStep = 0.25;
}

void Device::Open() {
    if (!_program) return Start();
    _program->SetPaused(false);
    _program->SetFocused(true);
    // As in a window, the first frame is as long as the absence, and brings the calendar up to date.
    Clock::SetUtcNow(Clock::UtcNow() - _asleep);
    // Emptying _asleep makes an absence count once. After a sleep from 12:00 to 12:10 the clock
    // has been put back to 12:00, and this step lasts 600 seconds.
    _program->Step(std::chrono::duration<double>(std::exchange(_asleep, {})).count());
}

void Device::Start() {
    // Each run gets a new seed, but from the device's own source, so the first seed settles them
    // all.
    _options.seed = _random.Bits();
    _program.emplace(_options);
    ++_runs;
    // A cold start has no long first frame; the time spent closed is already in _now.
    _asleep = {};
    Clock::SetUtcNow(_now);
    Clock::SetZone(_zone);
    Screen::Resize(_window);
    Log::PrintNothing();
    // Only collects. JudgeLog decides after the frame, when it is known whether a service was in
    // trouble.
    Log::OnEntry().Add(this, [this](const LogEntry& entry) {
        if (entry.kind >= LogKind::Error) _errors.push_back(entry);
    });
    Files::Write(Files::PathOf(Folder::Persistent, "services.json"), R"({"purchases": {"testOutcomes": true}})");
    ApplyTrouble();
    _journal.Note("start");
    _ledger.OnStart();
    _table.Start([this](const std::string& fault) { _journal.Fault(fault); });
    onStart.Invoke();
    StartApplication();
}

void Device::Minimise() {
    _journal.Note("minimise");
    Input::PointerCancel();
    _program->SetFocused(false);
    _program->SetPaused(true);
}

// The announcement comes while the program and the ledger's clerks still stand, so what the game
// does or logs in answer is still seen by End. Kill leaves it out.
void Device::Quit() {
    _journal.Note("quit");
    _program->AnnounceQuit();
    End(false);
}

void Device::Kill() {
    _journal.Note("kill");
    End(true);
}

void Device::End(bool isKilled) {
    JudgeLog();
    _ledger.OnEnd(isKilled);
    // From the reset on, Now() answers with _now, so the clock has to be read before it.
    _now = Clock::UtcNow();
    _program.reset();
    _errors.clear();  // a process that ends takes nothing apart
}

// A time that isn't later changes nothing. Several sleeps in a row add up in _asleep until the
// game is opened.
void Device::SleepUntil(UtcTime time) {
    if (time <= Now()) return;
    _asleep += time - Now();
    _now = time;
    if (_program) Clock::SetUtcNow(time);
}

void Device::Step(double seconds) {
    if (_trouble && Now() >= _trouble->until) MendServices();
    _program->Step(seconds);
    _uptime += seconds;
    _ledger.AfterFrame();
    _table.AfterFrame();
    JudgeLog();
    // The game's own wish to quit is followed by a new run at once, so a program stands again when
    // Step returns.
    if (Program::WantsToQuit()) {
        Quit();
        Start();
    }
}

void Device::Resize() {
    _window = kWindows[_random.Range(0, int{std::size(kWindows)})];
    _journal.Note(Format("resize to {0} x {1}", _window.x, _window.y));
    Screen::Resize(_window);
}

// One time in eight the trouble lasts from an hour to almost 28 hours, otherwise from 3 to 199
// seconds. A new trouble replaces the current one, and condition 0, which is "working", is not
// drawn.
void Device::UpsetServices() {
    const Duration span = (_random.Range(0, 8) == 0 ? _random.Range(3600, 100'000) : _random.Range(3, 200)) * 1s;
    _trouble = {kHosts[_random.Range(0, int{std::size(kHosts)})], _random.Range(1, 5), Now() + span};
    _journal.Note(Format("{0} {1} for {2} s", _trouble->host.empty() ? "all services" : _trouble->host,
                         kConditionNames[_trouble->condition], span / 1s));
    ApplyTrouble();
}

void Device::MendServices() {
    if (!std::exchange(_trouble, std::nullopt)) return;
    _journal.Note("services working");
    // Measured in uptime and not by the clock, so that time asleep doesn't use up the grace.
    _troubleFeltUntil = _uptime + kAfterEffectSeconds;
    ApplyTrouble();
}

// Derives the state of the network from _trouble alone, so it serves a start, a new trouble and a
// mending alike.
void Device::ApplyTrouble() const {
    LocalNetwork::SetCondition(Condition::Working);
    if (!_trouble) return;
    const Condition condition{_trouble->condition};
    _trouble->host.empty() ? LocalNetwork::SetCondition(condition)
                           : LocalNetwork::SetCondition(_trouble->host, condition);
}

// The sighs are excused at any time, the complaints only during a trouble or its after-effect.
// Only entries of kind Error can be excused; a graver kind is a fault whatever its text.
void Device::JudgeLog() {
    const bool isTroubled = _trouble || _uptime < _troubleFeltUntil;
    for (const LogEntry& entry : std::exchange(_errors, {})) {
        const bool isExpected = HasAnyOf(entry.text, kSighs) || (isTroubled && HasAnyOf(entry.text, kComplaints));
        if (entry.kind == LogKind::Error && isExpected) continue;
        _journal.Fault(
            Format("logged{0}: {1} ({2})", isTroubled ? " while a service was down" : "", entry.text, entry.source));
    }
}

}  // namespace season
