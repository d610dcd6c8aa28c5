#include "support/engine_test.h"

#include <cstdlib>

#include "foundation/core/hearts_program.h"

using namespace std::chrono_literals;

EngineTest::EngineTest() : options(HeartsOptions()) {
    std::string home = std::filesystem::temp_directory_path() / "hearts-test-XXXXXX";
    if (!mkdtemp(home.data())) throw std::runtime_error("can't make a temporary folder");
    _home = home;
    options.persistentFolder = _home / "data";
    options.cacheFolder = _home / "cache";
    options.seed = 1;
    Start(std::chrono::sys_days(2025y / 1 / 15) + 12h);
}

EngineTest::~EngineTest() {
    _program.reset();
    for (const std::string& error : _errors) ADD_FAILURE() << "in the log: " << error;
    std::filesystem::remove_all(_home);
}

void EngineTest::Frames(int count) {
    for (int i = 0; i < count; ++i) _program->Step(kFrame);
}

void EngineTest::Wait(double seconds) { Frames(static_cast<int>(std::ceil(seconds / kFrame - 1e-6))); }

bool EngineTest::WaitUntil(const std::function<bool()>& condition, double seconds) {
    for (const double end = Clock::RealTime() + seconds; !condition(); Frames())
        if (Clock::RealTime() >= end) return false;
    return true;
}

void EngineTest::Restart() {
    _program->AnnounceQuit();
    RestartWithoutQuit();
}

void EngineTest::RestartWithoutQuit() {
    const UtcTime now = Clock::UtcNow();
    _program.reset();
    Start(now);
}

void EngineTest::Start(UtcTime now) {
    _program.emplace(options);
    Clock::SetUtcNow(now);
    Clock::SetZone(0min);
    if (!std::getenv("HEARTS_TEST_LOG")) Log::PrintNothing();
    Log::OnEntry().Add(this, &EngineTest::Record);
}

void EngineTest::Record(const LogEntry& entry) {
    _logged.push_back(entry.text);
    // The analytics client complains for as long as a test keeps the network down.
    for (const char* complaint : {"Analytics Initialization failed with request error", "LogRecords: "})
        if (entry.text.starts_with(complaint)) return;
    if (entry.kind >= LogKind::Error) _errors.push_back(entry.text + " (" + entry.source + ")");
}
