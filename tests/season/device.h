#pragma once

#include "season/journal.h"
#include "season/ledger.h"
#include "season/table_watch.h"

namespace season {

// The player's phone: it runs the game under a clock of its own, and has its bad moments.
class Device : public Trackable {
public:
    Device(ProgramOptions options, UtcTime now, Journal& journal, Ledger& ledger);

    // Starts the game, or brings it back from the background.
    void Open();
    void Minimise();
    void Quit();
    void Kill();
    // While the game is closed or minimised.
    void SleepUntil(UtcTime time);

    void Step(double seconds);
    void Resize();

    // For a while, some or all services go offline, fail, lag or fall silent.
    void UpsetServices();
    void MendServices();

    UtcTime Now() const { return _program ? Clock::UtcNow() : _now; }
    int Runs() const { return _runs; }
    // Seconds with the game in front, over all runs.
    double Uptime() const { return _uptime; }
    const std::filesystem::path& DataFolder() const { return _options.persistentFolder; }

    // A new program stands, and its first scene is about to be loaded.
    Event<> onStart;

private:
    struct Trouble {
        std::string host;  // empty for all
        int condition = 0;
        UtcTime until{};
    };

    void Start();
    void End(bool isKilled);
    void ApplyTrouble() const;
    void JudgeLog();

    ProgramOptions _options;
    Journal& _journal;
    Ledger& _ledger;
    TableWatch _table;
    RandomSource _random;
    UtcTime _now;
    std::chrono::minutes _zone;
    Vec2 _window = kReferenceSize;
    int _runs = 0;
    double _uptime = 0;
    Duration _asleep{};
    std::optional<Trouble> _trouble;
    double _troubleFeltUntil = 0;
    std::vector<LogEntry> _errors;
    std::optional<Program> _program;
};

}  // namespace season
