/*
 * Plays the application the way a player would: it starts it, taps, drags, types and reads the
 * texts on the screen. A tap looks for its target again and again until it can be reached or
 * patience runs out, then presses and releases with frames in between, so that the application
 * sees both. Actions that can't be done throw, with the reason and the visible texts; Shows,
 * WaitFor and WaitUntilGone return a result for the test to assert.
 */
#include "stage/stage.h"

#include <ranges>

#include "analytics/variable_manager.h"
#include "backend/authorization_data.h"
#include "backend/play_fab_manager.h"
#include "challenges/screens/challenges_dialog.h"
#include "engagement/consent_service_manager.h"
#include "engine/draw/renderer.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "foundation/core/launch_scene.h"
#include "lobby/lobby_view.h"
#include "stage/sight.h"
#include "table/splash_load_screen.h"

using namespace sight;

namespace {

constexpr double kPatienceSeconds = 3, kReadingSeconds = 0.5;
// In world units: at 2 pixels per unit it's 80 pixels.
constexpr float kTapSize = 40;

// The order of the questions matters: once FreePoint has found a place, only a refusal of taps is
// left as the reason. The cover named is the one at the centre, though FreePoint has tried other
// points as well.
std::string WhyOutOfReach(const Ref<SceneObject>& object) {
    if (!object || !object->ActiveInHierarchy()) return "it isn't there";
    if (FreePoint(*object)) return object->Path() + " doesn't accept taps";
    const Ref<Graphic> cover = GraphicAt(object->ToScreen(object->LocalRect().Centre()));
    return object->Path() + (cover ? " is covered by " + cover->Object().Path() : " takes no touches");
}

std::string Quoted(std::string_view text) { return '"' + std::string(text) + '"'; }

}  // namespace

// Pinned at once for an application that is running, and kept so that Start can pin it again.
void Stage::SetVariable(const std::string& key, const Json& value) {
    _variables[key] = value;
    VariableManager::Pin(key, value);
}

void Stage::Start() {
    for (const auto& [key, value] : _variables) VariableManager::Pin(key, value);
    // The consent dialog comes only for a test that has stored a "no".
    if (!Preferences::HasKey(ConsentServiceManager::LEGACY_DIALOG_STATE_KEY))
        ConsentServiceManager::SetHasGdprConsent(true);
    StartApplication();
    Frames();
}

void Stage::StartLoggedIn() {
    bool isLoaded = false;
    const Trackable listener;
    // Listens before the start, since the login may come during the frames that Start runs.
    PlayFabManager::onLogin->Add(&listener, [&] { isLoaded = true; });
    ChallengesDialog::displayCount = 1;  // or it would open by itself in the lobby
    Start();
    if (!WaitUntil([&] { return isLoaded && !*SplashLoadScreen::inst; }))
        throw std::runtime_error(isLoaded ? "the splash screen stays" : "nobody logs in");
}

void Stage::StartAtTable() {
    // A stored custom ID means that there is an account already, perhaps one the test has prepared
    // in its own way, so it's left alone.
    if (!Preferences::HasKey(AuthorizationData::kCustomIDKey)) PrepareAccount();
    Start();
    PlayFromLobby();
}

void Stage::PlayFromLobby() {
    if (!WaitUntil([] { return bool(SceneObject::Find<LobbyView>()); }))
        throw std::runtime_error("no lobby comes, in the scene " + Scenes::CurrentName());
    const Ref<LobbyView> lobby = SceneObject::Find<LobbyView>();
    ChallengesDialog::displayCount = 1;  // it waits for the splash screen, and would open at the next visit
    // Clicks the button directly, so nothing lying over it can get in the way.
    lobby->playBtn->Click();
    // The reference turns false once the lobby is destroyed, which shows that the scene has been
    // left.
    if (!WaitUntil([&] { return !lobby && !*SplashLoadScreen::inst; }))
        throw std::runtime_error("the table isn't reached, in the scene " + Scenes::CurrentName());
}

void Stage::SetWindow(Vec2 pixels) {
    Screen::Resize(pixels);
    Frames();
}

void Stage::Tap(std::string_view text) {
    // The reason is worked out only on failure, from the screen as it is then.
    TapWhere([&] { return TapPoint(text); }, [&] { return Quoted(text) + ": " + WhyOutOfReach(ObjectWith(text)); });
}

void Stage::Tap(Ref<SceneObject> object) {
    TapWhere([&] { return TapPoint(object); }, [&] { return "an object: " + WhyOutOfReach(object); });
}

// The finger goes with a target that is still moving in.
void Stage::TapWhere(const std::function<std::optional<Vec2>()>& find, const std::function<std::string()>& whyNot) {
    std::optional<Vec2> point;
    // At once, and in the same place, it would be half of a double tap; but whoever taps this has read it.
    const auto isRead = [&] {
        // A target near the last pointer position has to wait, one farther off doesn't. At 2
        // pixels per unit, one 100 pixels away is tapped at once, while one 60 pixels away waits
        // until half a second has passed since the last tap.
        return std::abs(Clock::RealTime() - _tappedAt) >= kReadingSeconds ||
               (*point - Input::PointerPosition()).Length() > kTapSize * Screen::PixelsPerUnit();
    };
    // The point must be assigned before isRead runs, as that reads it; with no target the && stops
    // first.
    if (!WaitUntil([&] { return (point = find()) && isRead(); }, kPatienceSeconds))
        throw std::runtime_error("can't tap " + whyNot() + OnScreen());
    Input::PointerDown(*point);
    Frames();
    // Looks the target up again, as it may have moved during the press. If it can't be found any
    // more, the finger lifts where it went down.
    Input::PointerUp(find().value_or(*point));
    Frames();
    _tappedAt = Clock::RealTime();
}

void Stage::Drag(Ref<SceneObject> object, Vec2 byWorldUnits, double seconds) {
    DragFrom(PointOn(object), byWorldUnits * Screen::PixelsPerUnit(), seconds);
}

// Doesn't ask AcceptsTap, unlike TapPoint, so a drag can begin on something that refuses taps.
Vec2 Stage::PointOn(Ref<SceneObject> object) {
    std::optional<Vec2> point;
    if (!WaitUntil([&] { return object && (point = FreePoint(*object)); }, kPatienceSeconds))
        throw std::runtime_error("can't reach an object: " + WhyOutOfReach(object) + OnScreen());
    return *point;
}

std::optional<Vec2> Stage::TapPoint(const Ref<SceneObject>& object) {
    // AcceptsTap is false for a null object, so the object is there when FreePoint gets it.
    return AcceptsTap(object) ? FreePoint(*object) : std::nullopt;
}

std::optional<Vec2> Stage::TapPoint(std::string_view text) {
    const std::vector<Writing> all = Writings();
    // Of several labels with the same text the frontmost is tried first, but one further back is
    // taken if that can't be tapped. ObjectWith stops at the frontmost.
    for (const Writing& writing : all | std::views::reverse)
        if (writing.text == text)
            if (const std::optional<Vec2> point = TapPoint(writing.object)) return point;
    return std::nullopt;
}

// Goes straight to the press, without the wait for reading that Tap has, and doesn't count as its
// last tap.
void Stage::TapAt(Vec2 point) { DragFrom(point, {}, 0); }

void Stage::DragFrom(Vec2 point, Vec2 by, double seconds) {
    Input::PointerDown(point);
    Frames();
    // With a kFrame of 0.02, 0.1 seconds make 5 steps, each a fifth of the way. Zero seconds make
    // no steps, so nothing is divided by zero and the finger lifts at the end point at once.
    const int steps = static_cast<int>(std::lround(seconds / kFrame));
    for (int step = 1; step <= steps; ++step) {
        Input::PointerMove(point + by * step / steps);
        Frames();
    }
    Input::PointerUp(point + by);
    Frames();
}

void Stage::Type(std::string text) {
    if (!Input::WantsTyping()) throw std::runtime_error("can't type: no field is being edited" + OnScreen());
    Input::Type(std::move(text));
    Frames();
}

void Stage::Press(Key key) {
    Input::KeyDown(key);
    Frames();
    Input::KeyUp(key);
    Frames();
}

std::vector<std::string> Stage::Texts() const {
    std::vector<std::string> texts;
    for (Writing& writing : Writings()) texts.push_back(std::move(writing.text));
    return texts;
}

Ref<SceneObject> Stage::ObjectWith(std::string_view text) const {
    const std::vector<Writing> all = Writings();
    const auto found = std::ranges::find(all.rbegin(), all.rend(), text, &Writing::text);
    return found == all.rend() ? nullptr : found->object;
}

testing::AssertionResult Stage::Shows(std::string_view text) const {
    // The message is attached either way; the test framework prints it when the assertion fails.
    return testing::AssertionResult(bool(ObjectWith(text))) << "looked for " << Quoted(text) << OnScreen();
}

testing::AssertionResult Stage::WaitFor(std::string_view text, double seconds) {
    const bool came = WaitUntil([&] { return bool(ObjectWith(text)); }, seconds);
    return testing::AssertionResult(came) << "waited for " << Quoted(text) << OnScreen();
}

testing::AssertionResult Stage::WaitUntilGone(std::string_view text, double seconds) {
    const bool went = WaitUntil([&] { return !ObjectWith(text); }, seconds);
    return testing::AssertionResult(went) << "waited for " << Quoted(text) << " to go" << OnScreen();
}

std::filesystem::path Stage::SavePicture(const std::string& name) const {
    // The pictures lie beside the generated folder: for out/generated, the name "lobby" gives
    // out/pictures/lobby.png.
    const std::filesystem::path file = options.generatedFolder.parent_path() / "pictures" / (name + ".png");
    Renderer::Capture().SavePng(file);
    return file;
}

std::string Stage::OnScreen() const {
    std::vector<std::string> texts = Texts();
    std::ranges::transform(texts, texts.begin(), Quoted);
    // Begins with a semicolon because it's appended to the messages above.
    return "; on screen: " + (texts.empty() ? "no text" : Join(texts, ", "));
}
