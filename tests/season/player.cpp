#include "season/player.h"

#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "lobby/lobby_view.h"
#include "season/card_sense.h"
#include "stage/sight.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/splash_load_screen.h"
#include "ui/house/modal.h"

namespace season {
namespace {

using namespace std::chrono_literals;

// So long without getting on, and the player gives up mischief and tries every button; after the second span no tap
// leads on.
constexpr double kEarnestSeconds = 60, kStuckSeconds = 600;
constexpr double kAdmiringSeconds = 8;  // for what has been won
constexpr double kMishapsPerLook = 0.012, kMishapsPerTap = 0.04;

// How much a button appeals, by its words or else its object's name, to somebody with each aim.
struct Taste {
    std::string_view label;
    double play, explore, lobby;
    bool isExtra = false;  // the game goes on without it
};
constexpr Taste kTastes[] = {
    {"PLAY", 30, 0, 0},
    {"PLAY AGAIN", 1, 0, 0},
    {"PASS 3/3", 50, 50, 0.1},
    {"CONTINUE", 10, 3, 10},
    {"COLLECT", 10, 10, 10, true},
    {"START", 10, 10, 10},
    {"ACCEPT", 10, 10, 10},
    {"PointBlockerCard", 4, 4, 0, true},
    {"USE", 8, 4, 0, true},
    {"RESUME", 10, 1, 0.1},
    {"LOBBY", 0.3, 10, 30},
    {"HOME", 0.3, 10, 30},
    {"FORFEIT", 0.15, 0.05, 0},
    {"QUIT", 0.05, 0.05, 0},
    {"SKIP, NO REWARD", 0.05, 0.05, 0.1},
    {"PAY", 2, 5, 1},
    {"CANCEL", 3, 0.5, 5},
    {"CLOSE", 3, 0.3, 5},
    {"OK", 3, 1, 5},
    {"BACK", 3, 0.3, 5},
    {"CloseButton", 3, 0.3, 5},
    {"Tap to close", 3, 0.3, 5},
    {"Outside", 3, 0.3, 5},
};
// For any other: on the bare table or lobby, and in a dialog.
constexpr Taste kBareTaste{"", 0.01, 1, 0}, kDialogTaste{"", 0.5, 1, 0.2};
constexpr double kAppealOfWaiting = 1, kAppealOfCard = 4;

using Writings = std::vector<sight::Writing>;

// All that is written on the control, or in the dialog.
template <class Holder>
std::string WordsOn(const Ref<Holder>& holder, const Writings& writings) {
    std::vector<std::string> words;
    for (const sight::Writing& writing : writings)
        if (writing.object->GetAbove<Holder>() == holder) words.push_back(writing.text);
    return Join(words, " ");
}

bool DialogSays(const Control& within, std::string_view words, const Writings& writings) {
    return WordsOn(within.Object().GetAbove<Modal>(), writings).find(words) != std::string::npos;
}

bool IsAnythingModalUp() {
    return std::ranges::any_of(SceneObject::FindAll<Modal>(), [](const Ref<Modal>& modal) { return modal->IsUp(); });
}

bool IsInBareLobby() {
    const Ref<LobbyView> lobby = SceneObject::Find<LobbyView>();
    return lobby && !*SplashLoadScreen::inst && !IsAnythingModalUp() &&
           sight::AcceptsTap(lobby->mainMenuBtn->Object()) && sight::FreePoint(lobby->mainMenuBtn->Object());
}

}  // namespace

Player::Player(Device& device, Journal& journal, Ledger& ledger, RandomSource random)
    : _device(device), _journal(journal), _ledger(ledger), _random(random) {
    device.onStart.Add(this, [this] {
        using Bus = Hearts::NotificationManager;
        Bus::AddObserverToEvent(HeartsGameEvents::TrickEndEvent, this, [this](auto&&...) { ++_tricks; });
        Bus::AddObserverToEvent(HeartsGameEvents::GameEndEvent, this, [this](auto&&...) { ++_games; });
    });
}

void Player::PlayGame() {
    Pursue(Aim::Play, [this, games = _games] { return _games > games; });
}

void Player::LookAround(int taps) {
    GoToLobby();
    for (auto& [name, familiarity] : _familiarity) familiarity *= 0.9;
    Pursue(Aim::Explore, [this, end = _taps + taps] { return _taps >= end; });
}

void Player::GoToLobby() {
    int calmLooks = 0;
    Pursue(Aim::Lobby, [&] { return (calmLooks = IsInBareLobby() ? calmLooks + 1 : 0) > 5; });
}

void Player::Wait(double seconds, double frameSeconds) {
    for (double left = seconds; left > 0; left -= frameSeconds) _device.Step(frameSeconds);
}

void Player::Pursue(Aim aim, const std::function<bool()>& isReached) {
    _frameSeconds = Chance(0.1) ? 1.0 / 30 : Chance(0.5) ? 0.1 : 0.2;
    double lastAdvance = _device.Uptime();
    _tappedInVain.clear();
    for (int tricks = _tricks; !isReached();) {
        if (std::exchange(tricks, _tricks) != _tricks) {
            lastAdvance = _device.Uptime();
            _tappedInVain.clear();
        }
        const double inVain = _device.Uptime() - lastAdvance;
        if (inVain > kStuckSeconds) throw Stuck(aim == Aim::Play ? "no tap leads back to play" : "no tap leads on");
        const int taps = _taps;
        Act(aim, inVain);
        if (isClumsy && inVain < kEarnestSeconds && Chance(_taps > taps ? kMishapsPerTap : kMishapsPerLook))
            HaveMishap();
        Pause();
    }
}

void Player::Act(Aim aim, double secondsInVain) {
    if (aim == Aim::Lobby && IsInBareLobby()) return;
    if (Input::WantsTyping() && Chance(0.4)) {
        _journal.Note("type");
        return Input::Type(Format("Moss{0}", _random.Range(0, 100)));
    }
    // Most of the time, a game has all the player's attention.
    const Ref<SceneObject> card = CardToTap();
    const std::optional<Vec2> onCard = card ? sight::FreePoint(*card) : std::nullopt;
    if (onCard && aim == Aim::Play && secondsInVain < kEarnestSeconds && Chance(0.8)) return Touch(*onCard);
    if (aim == Aim::Explore && Chance(0.1)) return Swipe();

    const std::vector<Choice> choices = Look();
    std::vector<double> appeals;
    double total = kAppealOfWaiting + (onCard ? kAppealOfCard : 0);
    for (const Choice& choice : choices) total += appeals.emplace_back(Appeal(choice, aim, secondsInVain));
    double drawn = _random.Fraction() * total;
    for (std::size_t i = 0; i < choices.size(); ++i)
        if ((drawn -= appeals[i]) < 0) return Tap(choices[i]);
    if (drawn > kAppealOfWaiting) Touch(*onCard);
}

std::vector<Player::Choice> Player::Look() {
    const std::vector<sight::Writing> writings = sight::Writings();
    std::vector<std::string> texts;
    for (const sight::Writing& writing : writings) texts.push_back(writing.text);
    onLook.Invoke(texts);

    std::vector<Choice> choices;
    for (const Ref<Control>& control : SceneObject::FindAll<Control>()) {
        if (!control->AcceptsInput()) continue;
        const std::optional<Vec2> point = sight::FreePoint(control->Object());
        if (!point) continue;
        Choice& choice =
            choices.emplace_back(control->Object(), WordsOn(control, writings), control->Object().Path(), *point);
        std::erase_if(choice.name, [](char letter) { return letter >= '0' && letter <= '9'; });
        // The button that ends the program says OK; its dialog says what it does.
        if (choice.words == "OK" && DialogSays(*control, "want to quit", writings)) choice.words = "QUIT";
        if (choice.words != "PAY" && choice.words != "PAY LATER") continue;
        choice.budget = DialogSays(*control, "Club", writings) ? &_membershipsLeft : &_purchasesLeft;
    }
    return choices;
}

double Player::Appeal(const Choice& choice, Aim aim, double secondsInVain) const {
    if (choice.words == "QUIT" && !mayBeKilled) return 0;
    if (choice.budget && *choice.budget == 0) return 0;
    const Taste* taste = std::ranges::find(kTastes, choice.words, &Taste::label);
    if (taste == std::end(kTastes)) taste = std::ranges::find(kTastes, choice.control->Name(), &Taste::label);
    if (taste == std::end(kTastes)) taste = choice.control->GetAbove<Modal>() ? &kDialogTaste : &kBareTaste;
    if (aim == Aim::Explore) {
        const auto known = _familiarity.find(choice.name);
        return taste->explore * (0.2 + 6 / (1 + (known == _familiarity.end() ? 0 : known->second)));
    }
    double liking = aim == Aim::Play ? taste->play : taste->lobby;
    // A reward or a power-up that can't be had, as while the services are away, is soon given up.
    if (taste->isExtra) liking = std::ldexp(liking, -static_cast<int>(_tappedInVain.count(choice.name)));
    // What has a highlight, or is all there is, gets its turn after a while.
    return liking + std::max(0.0, secondsInVain - 10) / 300;
}

void Player::Tap(const Choice& choice) {
    _journal.Note(Format("tap \"{0}\" ({1})", choice.words, choice.name));
    ++_taps;
    if (choice.budget) --*choice.budget;
    ++_familiarity[choice.name];
    _tappedInVain.insert(choice.name);
    Touch(choice.point);
    if (isClumsy && Chance(0.1)) {
        _journal.Note("and again");
        Wait(_random.Range(0.0f, 0.25f) - 0.05, 0.05);
        Touch(choice.point);
    }
    if (choice.words == "COLLECT" && Chance(0.7)) Wait(kAdmiringSeconds, _frameSeconds);
}

void Player::Touch(Vec2 point) {
    const Ref<Graphic> hit = GraphicAt(point);
    const Ref<Control> control = hit ? hit->Object().GetAbove<Control>() : nullptr;
    if (control && control->AcceptsInput()) _ledger.OnTap(control->Object(), WordsOn(control, sight::Writings()));
    Input::PointerDown(point);
    Input::PointerUp(point);
}

void Player::Swipe() {
    const Vec2 size = Screen::Size();
    const Vec2 from{size.x * _random.Range(0.2f, 0.8f), size.y * _random.Range(0.1f, 0.8f)};
    const float length = size.y * (Chance(0.5) ? 0.4f : -0.4f);
    const Vec2 by = Chance(0.5) ? Vec2(length, 0) : Vec2(0, length);
    _journal.Note("swipe");
    Input::PointerDown(from);
    for (const float share : {0.3f, 0.7f, 1.0f}) {
        Input::PointerMove(from + by * share);
        _device.Step(0.05);
    }
    Input::PointerCancel();
}

// Within the few frames in which a tap's request is under way.
void Player::HaveMishap() {
    for (int frames = _random.Range(1, 8); frames > 0; --frames) _device.Step(1.0 / 60);
    const int lot = _random.Range(0, 20);
    if (lot < 6) {
        _journal.Note("Escape");
        Input::KeyDown(Key::Escape);
        Input::KeyUp(Key::Escape);
    } else if (lot < 10) {
        _device.Resize();
    } else if (lot < 13) {
        _device.UpsetServices();
    } else {
        if (lot < 17 || !mayBeKilled) {
            _device.Minimise();
            if (mayBeKilled && Chance(0.2)) _device.Kill();
        } else {
            _device.Kill();
        }
        _device.SleepUntil(_device.Now() + _random.Range(1, Chance(0.2) ? 1800 : 30) * 1s);
        _device.Open();
    }
}

void Player::Pause() { Wait(_random.Range(0.3f, 0.8f), _frameSeconds); }

}  // namespace season
