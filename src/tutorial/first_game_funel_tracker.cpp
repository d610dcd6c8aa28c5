#include "tutorial/first_game_funel_tracker.h"

#include "analytics/analytics_manager.h"
#include "engine/system/preferences.h"

namespace {

constexpr const char* kStartedKey = "KeyFtueForFunelTracker";
constexpr const char* kNumbers[] = {"", "One", "Two", "Three", "Four", "Five"};
constexpr int kLastRound = 3, kLastGame = 5;

struct Funnel {
    bool isOn = false;
    int game = 0, round = 0;
};
Global<Funnel> funnel;

void Send(const std::string& name) {
    if (funnel->isOn) AnalyticsManager::SafeInvoke([&] { AnalyticsManager::LogEvent(name); });
}

void SendForRoundOfFirstGame(const char* moment) {
    if (funnel->game == 1 && funnel->round >= 1 && funnel->round <= kLastRound)
        Send(Format("round{0}{1}", kNumbers[funnel->round], moment));
}

void SendForLaterGame(const char* moment) {
    if (funnel->game >= 2 && funnel->game <= kLastGame) Send(Format("game{0}{1}", kNumbers[funnel->game], moment));
}

}  // namespace

void FirstGameFunelTracker::OpenFirstGame() {
    if (Preferences::GetInt(kStartedKey) == 0) {
        funnel->isOn = true;
        Preferences::SetInt(kStartedKey, 1);
    }
    if (funnel->game++ == 0) Send("firstOpen");
    funnel->round = 0;
}

void FirstGameFunelTracker::AddNumberRound() { ++funnel->round; }
void FirstGameFunelTracker::OpenTutorModal() { Send("viewFTUE"); }
void FirstGameFunelTracker::CloseTutorModal() { Send("closeFTUE"); }

void FirstGameFunelTracker::SelectFreeCard() {
    if (funnel->round == 1) SendForLaterGame("Start");
    SendForRoundOfFirstGame("Start");
}

void FirstGameFunelTracker::ClickPass() { SendForRoundOfFirstGame("Pass"); }
void FirstGameFunelTracker::SeeRoundResults() { SendForRoundOfFirstGame("Results"); }
void FirstGameFunelTracker::CloseRoundResults() { SendForRoundOfFirstGame("End"); }
void FirstGameFunelTracker::SeeMatchOverResults() { Send("matchOverResults"); }

void FirstGameFunelTracker::ClickNewGameOnMatchOverResults() {
    SendForLaterGame("End");
    Send("matchOverNewGame");
}
