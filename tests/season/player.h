#pragma once

#include "season/device.h"

namespace season {

// Somebody who knows the game only by what is on screen: who plays, pokes at whatever is new, and has no luck with
// their phone.
class Player : public Trackable {
public:
    // A screen from which no tap led on.
    struct Stuck : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    Player(Device& device, Journal& journal, Ledger& ledger, RandomSource random);

    // From wherever the game is, until one more game has been played to its end.
    void PlayGame();
    // From the lobby, for so many taps.
    void LookAround(int taps);
    // Returns in the lobby with nothing over it. A game is left where it stands.
    void GoToLobby();
    void Wait(double seconds, double frameSeconds);

    // Lets the player pay once more in the store, or for the club.
    void GetPocketMoney() { _purchasesLeft = 1; }
    void SaveUpForClub() { _membershipsLeft = 1; }

    // Every look at the screen, with its texts.
    Event<const std::vector<std::string>&> onLook;
    bool isClumsy = true;  // taps twice, presses Escape, resizes, minimises; the services fail
    bool mayBeKilled = true;

private:
    enum class Aim { Play, Explore, Lobby };
    struct Choice {
        Ref<SceneObject> control;
        std::string words, name;
        Vec2 point;
        int* budget = nullptr;  // if it pays
    };

    void Pursue(Aim aim, const std::function<bool()>& isReached);
    void Act(Aim aim, double secondsInVain);
    std::vector<Choice> Look();
    double Appeal(const Choice& choice, Aim aim, double secondsInVain) const;
    void Tap(const Choice& choice);
    void Touch(Vec2 point);
    void Swipe();
    void HaveMishap();
    void Pause();
    bool Chance(double share) { return _random.Fraction() < share; }

    Device& _device;
    Journal& _journal;
    Ledger& _ledger;
    RandomSource _random;
    double _frameSeconds = 0.1;
    std::map<std::string, double> _familiarity;  // by the name of a choice
    std::multiset<std::string> _tappedInVain;    // the same, since the player last got on
    int _taps = 0, _tricks = 0, _games = 0;
    int _purchasesLeft = 1, _membershipsLeft = 1;
};

}  // namespace season
