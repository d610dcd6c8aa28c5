#pragma once

#include "engine/system/preferences.h"
#include "game/engine/headless_game.h"
#include "game/engine/hearts_game.h"
#include "game/model/save_manager.h"
#include "support/engine_test.h"
#include "table/hearts_game_events.h"

// What two tables must agree on to be the same game.
struct Position {
    bool operator==(const Position&) const = default;

    std::array<std::multiset<std::string>, 4> hands, played, won;
    std::vector<int> roundPoints, gamePoints;
    int round = 0, trick = 0, turn = 0;
    bool heartsBroken = false, moonShot = false;
};

std::ostream& operator<<(std::ostream& out, const Position& position);

// A saved, interactive game on an unseen table. Seats play at random; the test plays seat 0 after TakeHumanSeat.
class GameTest : public EngineTest {
protected:
    using Ids = std::vector<std::string>;

    GameTest();

    void TakeHumanSeat() { model.players[0].controller.clear(); }
    // With the best cards and no pass, seat 0 takes every trick of the first round.
    void DealTheMoon();

    void Start();
    // Another program goes on with whatever was saved.
    void Resume(bool quitProperly = false);

    static HeartsGame& Game();
    static Position Now();
    static Ids HandOf(int seat);
    // Steps until the condition holds, doing what the round-end screen does on the way; throws if it never does.
    void PlayUntil(const std::function<bool()>& condition);
    void PlayUntilTrick(int round, int trick);  // its leader has been asked for a card

    static void Select(const Ids& cardIDs);  // in the human's hand
    static std::string PlayLegalCard();

    template <class T>
    void Post(INotificationEvent<T>& event) {
        Hearts::NotificationManager::PostEventNotification(event, this, {});
    }
    template <class T, class F>
    void On(INotificationEvent<T>& event, F handler) {
        Hearts::NotificationManager::AddObserverToEvent(event, this,
                                                        [handler](Sender, const T& args) { handler(args); });
    }

    HeartsDataModel model;
    bool roundOver = false, gameOver = false;  // as the last checks had it

private:
    std::optional<HeadlessTable> _table;
};
