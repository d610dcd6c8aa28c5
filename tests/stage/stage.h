#pragma once

#include "engine/input/input.h"
#include "engine/system/json.h"
#include "support/engine_test.h"

// What a returning player has, in the cloud and on the device.
struct Account {
    int level = 1, experience = 0;
    int gems = 20;
    int league = 1, medals = 0;
    int games = 10;  // started and finished
    OrderedMap<std::string, int> statistics = {};
    OrderedMap<std::string, int> items = {};  // granted so many times, on top of a new account's: {"unlock.Redeal", 1}
    std::vector<std::string> flags = {};
    bool developer = false;  // has the tag "Debug"
};

// The whole program without a window, worked as a player works it: through the pointer and the keys, by what is on
// screen.
//     Start();
//     Tap("PLAY");
//     EXPECT_TRUE(WaitFor("Pass 3 cards"));
// A text is all of one label, without its tags and with spaces for its line breaks. What can't be done ends the test,
// with the reason and a list of what is on screen.
class Stage : public EngineTest {
protected:
    static constexpr Vec2 k4By3{1440, 1080}, k16By9{1920, 1080}, k20By9{2400, 1080};

    // Loads the scene with which the game starts; again after a Restart. On an empty folder, that is a new player's
    // start.
    void Start();
    // The same, and on until the splash screen has gone and the player's data is loaded.
    void StartLoggedIn();
    // Before the first start: makes this the device of a returning player. The cloud must be working.
    void PrepareAccount(const Account& account = {});
    void StartAs(const Account& account) {
        PrepareAccount(account);
        StartLoggedIn();
    }
    // As a returning player, until the splash screen has gone from the table. It doesn't wait for the login.
    void StartAtTable();
    // Waits for the lobby, works its play button whatever lies over it, and returns at the table.
    void PlayFromLobby();
    // Sets an A/B variable, for this run and those after a Restart.
    void SetVariable(const std::string& key, const Json& value);
    void SetWindow(Vec2 pixels);

    // Each waits a moment for its target to appear, come free and accept input. Of several with that text, the top-most
    // is tapped; of a partly covered object, what shows.
    void Tap(std::string_view text);
    void Tap(Ref<SceneObject> object);
    void Drag(Ref<SceneObject> object, Vec2 byWorldUnits, double seconds = 0.25);
    Vec2 PointOn(Ref<SceneObject> object);                                           // where a finger reaches it
    bool CanTap(std::string_view text) const { return TapPoint(text).has_value(); }  // now
    // Where a tap would reach it now, if anywhere.
    static std::optional<Vec2> TapPoint(std::string_view text);
    static std::optional<Vec2> TapPoint(const Ref<SceneObject>& object);

    // In screen pixels, whatever is there.
    void TapAt(Vec2 point);
    void DragFrom(Vec2 point, Vec2 by, double seconds = 0.25);
    static Vec2 CentreOf(const SceneObject& object) { return object.ToScreen(object.LocalRect().Centre()); }

    void Type(std::string text);
    void Press(Key key);
    void GoBack() { Press(Key::Escape); }

    // Back to front, also those that something else is drawn over.
    std::vector<std::string> Texts() const;
    Ref<SceneObject> ObjectWith(std::string_view text) const;  // the top-most, or none
    [[nodiscard]] testing::AssertionResult Shows(std::string_view text) const;
    [[nodiscard]] testing::AssertionResult WaitFor(std::string_view text, double seconds = 30);
    [[nodiscard]] testing::AssertionResult WaitUntilGone(std::string_view text, double seconds = 30);

    // As pictures/NAME.png in the build's folder.
    std::filesystem::path SavePicture(const std::string& name) const;

private:
    void TapWhere(const std::function<std::optional<Vec2>()>& find, const std::function<std::string()>& whyNot);
    std::string OnScreen() const;

    Json::Object _variables;
    double _tappedAt = -1;
};
