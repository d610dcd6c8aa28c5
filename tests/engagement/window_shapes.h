#pragma once

#include "stage/stage.h"

// A stage whose window has the same shape in every run of the program.
template <class AnyStage>
class KeepsItsWindow : public AnyStage {
protected:
    void PrepareAccount(const Account& account = {}) {
        AnyStage::PrepareAccount(account);
        Screen::Resize(window);
    }
    void StartAs(const Account& account) {
        PrepareAccount(account);
        this->StartLoggedIn();
    }
    void Restart() {
        AnyStage::Restart();
        Screen::Resize(window);
    }
    void RestartWithoutQuit() {
        AnyStage::RestartWithoutQuit();
        Screen::Resize(window);
    }

    Vec2 window = AnyStage::k16By9;
};

// Runs the tests of a fixture on such a stage once for each of kWindowWidths.
template <class Fixture>
class InEveryShape : public Fixture, public testing::WithParamInterface<int> {
protected:
    InEveryShape() {
        this->window.x = static_cast<float>(GetParam());
        Screen::Resize(this->window);
    }
    ~InEveryShape() override { EXPECT_EQ(Screen::Width(), this->window.x) << "a restart took the window's shape"; }

    void SavePicture(const std::string& name) const { Fixture::SavePicture(Format("{0}_{1}", name, GetParam())); }
};

inline const auto kWindowWidths = testing::Values(1440, 1920, 2400);
