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

// A run that ends before the experience screen or a level's window has opened loses that reward.
class ExperienceClerk : public Clerk {
public:
    explicit ExperienceClerk(Books& books) : Clerk(books) {
        books.onGameOver.Add(this, &ExperienceClerk::OnGameOver);
        services::MaxSdkCallbacks::All().OnRewardedAdReceivedRewardEvent.Add(this,
                                                                             [this](const auto&...) { OnVideo(); });
    }

    void OnOpened(SceneObject& window) override {
        if (window.Get<PlayerEarnedExperienceView>()) {
            _screen = window;
            _hasClubBonus = false;
            _onScreen = 0;
            Earn(std::exchange(_due, 0));
            if (Clock::UtcNow() < Own().memberUntil && SubscriptionManagerAuxiliaryGetters::SubscriptionsAvailable())
                EarnClubBonus();
        } else if (window.Get<PlayerLevelUpView>() && _levelsDue > 0) {
            --_levelsDue;
            Own().Add(kGems, GemsOfLevel("reward"));
        }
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

    void BeforeAudit() override {
        Earn(std::exchange(_due, 0));
        Own().Add(kGems, std::exchange(_levelsDue, 0) * GemsOfLevel("reward"));
    }

private:
    enum class Video { Other, Experience, Gems };

    void OnGameOver(const Books::GameResult& game) {
        const Json& league = shipped::File("title_data/leagues")["leagues"][shipped::LeagueNumber(game.sheet.league)];
        const float forPlace = Json::Parse(shipped::Variable("gameplayExpReward").ToText())[game.place].As<float>();
        const float perk = Clock::UtcNow() < Own().doubleExperienceUntil ? 2 : 1;
        _due += static_cast<int>((league["expBoost"].As<float>() / 100 + 1) * forPlace * perk);
    }

    void Earn(int experience) {
        const int before = shipped::LevelAt(Own()[kExperience]);
        Own().Add(kExperience, experience);
        _onScreen += experience;
        _levelsDue += shipped::LevelAt(Own()[kExperience]) - before;
    }

    void EarnClubBonus() {
        _hasClubBonus = true;
        Earn(static_cast<int>(std::lrint(shipped::Variable("heartsClubExpBonus").As<double>() * _onScreen)));
    }

    void OnVideo() {
        const Video video = std::exchange(_video, Video::Other);
        if (video == Video::Experience) Earn(_onScreen);
        if (video == Video::Gems) Own().Add(kGems, GemsOfLevel("adsReward"));
    }

    int _due = 0, _levelsDue = 0;  // earned, but not shown yet
    Ref<SceneObject> _screen;
    int _onScreen = 0;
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
