#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core.h"

// A fresh program without a window: its own empty player's folder, seed 1, Wednesday 2025-01-15 12:00 in the zone of
// UTC, frames of 1/60 s. An error or exception in the log fails the test, unless the test takes it with TakeErrors.
class EngineTest : public testing::Test, public Trackable {
protected:
    static constexpr double kFrame = 1.0 / 60;

    EngineTest();
    ~EngineTest() override;

    Program& Running() { return *_program; }
    void Frames(int count = 1);
    void Wait(double seconds);
    // Steps until the condition holds; false if it doesn't within that time.
    [[nodiscard]] bool WaitUntil(const std::function<bool()>& condition, double seconds = 30);

    // Another program on the same folder and calendar, after a proper quit or after none.
    void Restart();
    void RestartWithoutQuit();

    // The errors and exceptions logged since the last call, each as "text (source)".
    std::vector<std::string> TakeErrors() { return std::exchange(_errors, {}); }
    // The texts of all entries so far, of any kind.
    const std::vector<std::string>& Logged() const { return _logged; }

    // A new object with one component.
    template <class T, class... Args>
    T& Spawn(Args&&... args) {
        return SceneObject::Create(TypeName<T>()).template Add<T>(std::forward<Args>(args)...);
    }

    ProgramOptions options;  // a change counts from the next restart

private:
    void Start(UtcTime now);
    void Record(const LogEntry& entry);

    std::filesystem::path _home;
    std::vector<std::string> _errors, _logged;
    std::optional<Program> _program;
};
