// Experience with the gems of its levels, and the medals of challenges.

#include <cmath>

#include "challenges/active_challenge.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/completed_challenge.h"
#include "foundation/core/notification_manager.h"
#include "lobby/experience/player_earned_experience_view.h"
#include "lobby/experience/player_level_up_view.h"
#include "season/ledger_books.h"
#include "services/ads/max_sdk.h"
#include "store/club/subscription_manager_auxiliary_getters.h"

namespace season {
namespace {

using namespace counted;

int GemsOfLevel(std::string_view kind) { return shipped::File("client_values")["PlayerLevelUpView"][kind].As<int>(); }

// A game's experience is earned with its last trick, whether or not the player stays to see it.
class ExperienceClerk : public Clerk {
public:
    explicit ExperienceClerk(Books& books) : Clerk(books) {
        books.onGameOver.Add(this, &ExperienceClerk::OnGameOver);
        services::MaxSdkCallbacks::All().OnRewardedAdReceivedRewardEvent.Add(this,
                                                                             [this](const auto&...) { OnVideo(); });
    }

    void OnOpened(SceneObject& window) override {
        if (window.Get<PlayerEarnedExperienceView>()) _screen = window;
    }

    // The club may be joined, or become known, while the screen is up.
    void AfterFrame() override {
        if (_screen && !_hasClubBonus && Clock::UtcNow() < Own().memberUntil && Says(*_screen, "Club bonus"))
            EarnClubBonus();
    }

    void OnUsed(SceneObject& control, const std::string& words) override {
        if (words == "XP x2") _video = Video::Experience;
        if (words.starts_with('+') && control.GetAbove<PlayerLevelUpView>()) _video = Video::Gems;
        if (words == "WATCH" || words == "FREE") _video = Video::Other;
    }

private:
    enum class Video { Other, Experience, Gems };

    void OnGameOver(const Books::GameResult& game) {
        const Json& league = shipped::File("title_data/leagues")["leagues"][shipped::LeagueNumber(game.sheet.league)];
        const float forPlace = Json::Parse(shipped::Variable("gameplayExpReward").ToText())[game.place].As<float>();
        const float perk = Clock::UtcNow() < Own().doubleExperienceUntil ? 2 : 1;
        _hasClubBonus = false;
        _ofGame = 0;
        Earn(static_cast<int>(forPlace * (100 + league["expBoost"].As<float>()) / 100 * perk));
        if (Clock::UtcNow() < Own().memberUntil && SubscriptionManagerAuxiliaryGetters::SubscriptionsAvailable())
            EarnClubBonus();
    }

    void Earn(int experience) {
        const int before = shipped::LevelAt(Own()[kExperience]);
        Own().Add(kExperience, experience);
        Own().Add(kGems, (shipped::LevelAt(Own()[kExperience]) - before) * GemsOfLevel("reward"));
        _ofGame += experience;
    }

    void EarnClubBonus() {
        _hasClubBonus = true;
        Earn(static_cast<int>(std::lrint(shipped::Variable("heartsClubExpBonus").As<double>() * _ofGame)));
    }

    void OnVideo() {
        const Video video = std::exchange(_video, Video::Other);
        if (video == Video::Experience) Earn(_ofGame);
        if (video == Video::Gems) Own().Add(kGems, GemsOfLevel("adsReward"));
    }

    Ref<SceneObject> _screen;
    int _ofGame = 0;  // earned with the last game so far
    bool _hasClubBonus = false;
    Video _video = Video::Other;  // the one that was last asked for
};

// One tap on COLLECT gives one medal, once that has landed. Until then the challenge stays.
class MedalClerk : public Clerk {
public:
    explicit MedalClerk(Books& books) : Clerk(books) {
        NotificationManager::AddObserver(ChallengeManager::ChallengeCollectedNotification, this,
                                         [this](const Notification&) { OnChallengeGone(); });
    }

    void OnUsed(SceneObject& control, const std::string&) override {
        if (control.GetAbove<CompletedChallenge>()) _isAskedFor = true;
    }

private:
    static constexpr int kGemsInTopLeague = 1;

    void OnChallengeGone() {
        if (!std::exchange(_isAskedFor, false)) return;
        Own().Add(kChallenges);
        if (shipped::LeagueAt(Own()[kMedals]) < shipped::TopLeague()) return Own().Add(kMedals);
        books.onPromised.Invoke({kGems, kGemsInTopLeague});
    }

    bool _isAskedFor = false;
};

}  // namespace

std::unique_ptr<Clerk> MakeExperienceClerk(Books& books) { return std::make_unique<ExperienceClerk>(books); }
std::unique_ptr<Clerk> MakeMedalClerk(Books& books) { return std::make_unique<MedalClerk>(books); }

}  // namespace season
