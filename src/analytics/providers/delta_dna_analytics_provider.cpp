/*
 * Turns the game's generic events into the names and parameters that DeltaDNA is sent. The
 * provider asks the factory, which walks its registry to the first transformer that supports the
 * name; that one builds the new event or declines it, and only a built event is recorded.
 * Transformers mostly differ in the names they take and in how they override the base's
 * pass-through. One of them remembers something between events, so the factory has to live as long
 * as the provider. A missing required parameter throws before anything is recorded.
 */
#include "analytics/providers/delta_dna_analytics_provider.h"

#include "analytics/events/game_event_holders.h"
#include "analytics/providers/delta_dna_manager.h"
#include "analytics/providers/event_families.h"
#include "challenges/statistics/dynamic_statistics_tracking_manager.h"
#include "engagement/ads/ad_manager.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/extensions.h"

namespace {

using Name = std::string_view;
using Names = std::vector<Name>;
using Result = std::optional<Json::Object>;
using Trackers = DynamicStatisticsTrackingManager;
using StringExtensions::FirstCharToLowerCase;

// The returned reference points into the input, so it is good only as long as that object is. A
// key that is present with a null value counts as present and doesn't throw.
const Json& Need(const Json::Object& input, Name key) {
    if (const Json* value = input.Find(key)) return *value;
    throw std::out_of_range(Format("the parameter \"{0}\" is missing", key));
}

// The fallback stands in for a missing key only; a null that is present comes back as null.
Json Or(const Json::Object& input, Name key, Json fallback) {
    return input.contains(key) ? Need(input, key) : fallback;
}

// For required parameters: the keys keep their names, other input is dropped, and the first
// missing key throws.
Json::Object Pick(const Json::Object& input, std::initializer_list<const char*> keys) {
    Json::Object output;
    for (const char* key : keys) output[key] = Need(input, key);
    return output;
}

// For optional parameters: a missing key is left out of the output altogether, with no null or
// default in its place.
void CopyIfThere(const Json::Object& input, std::initializer_list<const char*> keys, Json::Object& output) {
    for (const char* key : keys)
        if (const Json* value = input.Find(key)) output[key] = *value;
}

// Keeps the fraction, so 90 seconds give 1.5.
double Minutes(Duration time) { return std::chrono::duration<double, std::ratio<60>>(time).count(); }

// Passes its events on as they are, but for what a subclass changes.
struct BaseEventTransformer : IDeltaDNAEventTransformer {
    virtual Names SupportedInputEvents() const = 0;
    virtual std::string TransformName(Name name) { return std::string(name); }
    virtual Result TransformParameters(Name, const Json::Object& input) { return input; }  // none: no event

    // Names are compared whole and with case, unlike the prefix matching of the whitelist
    // providers.
    bool SupportsName(Name name) const override { return std::ranges::count(SupportedInputEvents(), name) > 0; }
    std::optional<DeltaDNAEvent> CreateEvent(Name name, const Json::Object& input) override {
        // Parameters come first, since they decide whether there is an event at all; the name is
        // worked out only after that.
        Result parameters = TransformParameters(name, input);
        if (!parameters) return std::nullopt;
        return DeltaDNAEvent{TransformName(name), std::move(*parameters)};
    }
};

struct MatchSummaryEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"matchResult"}; }
};

struct StoreViewedEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"Store_Visited"}; }
    std::string TransformName(Name) override { return "storeViewed"; }
    Result TransformParameters(Name, const Json::Object& input) override {
        // Both keys are required and renamed, and other input is dropped.
        return Json::Object{{"storeType", Need(input, "StoreType")}, {"storeResult", Need(input, "Result")}};
    }
};

struct TotalGameCountEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"totalGames"}; }
};

struct FirstGameFunnelEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override {
        return {std::begin(kFirstGameFunnelEvents), std::end(kFirstGameFunnelEvents)};
    }
    // An empty object is not the same as none: the event still goes out, only without parameters.
    Result TransformParameters(Name, const Json::Object&) override { return Json::Object(); }
};

struct LobbyEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override {
        return {"eng_gameCreated", "ua_crossPromoTap", "eng_MedalCollected", "eng_DifficultyUnlocked", "skillCheck"};
    }
};

struct GameOverTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"eng_gameOver"}; }
};

struct LevelUpEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"fb_mobile_level_achieved"}; }
    std::string TransformName(Name) override { return "levelUp"; }
    Result TransformParameters(Name, const Json::Object& input) override {
        // Only the level comes from the input. Both times are read from the level tracker at the
        // moment the event is logged, so they depend on its state then.
        const DynamicStatisticsTracker& tracker = *Trackers::GetTracker(Trackers::LEVEL, true);
        return Json::Object{{"userLevel", Need(input, "level")},
                            {"gameTimeToLevelUp", Minutes(tracker.GameTimePassed)},
                            {"realTimeToLevelUp", Minutes(tracker.RealTimePassed())}};
    }
};

struct RvTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"mon_rvViewAttempt"}; }
};

// These go on unchanged. The similar "Challenge_Complete" and "Challenge_Recharge" are other
// events, which transformers further down rename and reshape.
struct DDNAWhiteEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"eng_ChallengeFinishRecharging", "eng_ChallengeComplete"}; }
};

struct ReviewMeEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"ReviewMe"}; }
    std::string TransformName(Name) override { return "reviewMe"; }
    Result TransformParameters(Name, const Json::Object& input) override {
        return Json::Object{{"reviewMeTrigger", Need(input, "Trigger")}, {"reviewMeResult", Need(input, "Result")}};
    }
};

struct PowerUpEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"mon_UsedBoost"}; }
};

struct SubscriptionCancelledEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"subscription_TrialCancelled", "subscription_Cancelled"}; }
    Result TransformParameters(Name name, const Json::Object& input) override {
        // The name goes on as it came; only the required keys differ. A cancelled trial needs just
        // timeLeft, a cancelled subscription timeSinceSubscribed as well.
        return name == "subscription_Cancelled" ? Pick(input, {"timeLeft", "timeSinceSubscribed"})
                                                : Pick(input, {"timeLeft"});
    }
};

struct SubscriptionStartedEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"subscription_TrialStarted", "subscription_Purchased"}; }
    Result TransformParameters(Name name, const Json::Object& input) override {
        if (name == "subscription_TrialStarted") return Pick(input, {"productIdtrigger", "timesSeen"});
        return Json::Object{{"productID", Need(input, "productId")}};
    }
};

struct TournamentEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {std::begin(kTournamentEvents), std::end(kTournamentEvents)}; }
};

struct RoundAndGameOverEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"GameOver", "RoundOver"}; }
    // "RoundOver" goes out as "roundOver".
    std::string TransformName(Name name) override { return FirstCharToLowerCase(std::string(name)); }
    Result TransformParameters(Name, const Json::Object& input) override {
        Json::Object output;
        // Only the first letter of a key changes. Two keys that differ in nothing else would end
        // up as one, with the later value.
        for (const auto& [key, value] : input) output[FirstCharToLowerCase(key)] = value;
        // Looked up in the input under its original capital. The loop has already copied the value
        // to "rankedScores", and the text replaces it there, so this step has to follow the loop.
        // Scores of 40, 30, 20 and 10 give "rank1:40; rank2:30; rank3:20; rank4:10;".
        if (const Json* ranked = input.Find("RankedScores")) {
            const auto scores = ranked->As<RankedScoresAnalytic>();
            output["rankedScores"] = Format("rank1:{0}; rank2:{1}; rank3:{2}; rank4:{3};", scores.Rank1, scores.Rank2,
                                            scores.Rank3, scores.Rank4);
        }
        return output;
    }
};

// Merges two ad events into one "adShow", told apart by adType. The session counts come from
// AdManager at the time of logging, not from the input.
struct AdShowEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"Ad_InterstitialConsumed", "VideoWatched"}; }
    std::string TransformName(Name) override { return "adShow"; }
    Result TransformParameters(Name name, const Json::Object& input) override {
        if (name == "VideoWatched") {
            // A missing result reads as null, which isn't "watched", so the event is dropped
            // quietly.
            if (Or(input, "Result", nullptr) != "watched") return std::nullopt;
            return Json::Object{{"adType", "REWARDED_VIDEO"},
                                {"rewardName", Need(input, "Reward")},
                                {"adSessionCount", AdManager::RewardedShownInSession()},
                                {"totalGameCount", Need(input, "totalGameCount")},
                                {"roundCount", Or(input, "roundCount", 0)}};
        }
        // Here the key is required: a missing cause throws, while any cause but "Shown" drops the
        // event.
        if (Need(input, "Cause") != "Shown") return std::nullopt;
        Json::Object output{{"adType", "INTERSTITIAL"},
                            {"adSessionCount", AdManager::InterstitialsShownInSession()},
                            {"totalGameCount", Need(input, "totalGameCount")}};
        // An interstitial without a round count leaves the key out, where a rewarded video sends
        // 0.
        CopyIfThere(input, {"roundCount"}, output);
        return output;
    }
};

// Reports a challenge as done whether it was skipped or played through. A skipped challenge may be
// followed by a completion with the same id, and the remembered id keeps that from counting twice:
// after "Challenge_Skipped" for "c7", a "Challenge_Complete" for "c7" gives no event, while one
// for "c8" does.
struct ChallengeCompleteEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"Challenge_Skipped", "Challenge_Complete"}; }
    std::string TransformName(Name) override { return "challengeComplete"; }
    Result TransformParameters(Name name, const Json::Object& input) override {
        const bool skipped = name == "Challenge_Skipped";
        // The two events name the id differently, and both require it.
        Json id = Need(input, skipped ? "ChallengeID" : "id");
        if (!id.IsText()) id = nullptr;
        if (skipped) {
            _lastSkippedChallengeId = id;
        } else if (id == _lastSkippedChallengeId) {
            return std::nullopt;  // reported when it was skipped
        }
        return Json::Object{{"challengeID", id},
                            {"gameTime", Minutes(Trackers::GetTracker(Trackers::CHALLENGE, true)->GameTimePassed)},
                            {"challengeCompletionMethod", skipped ? "spentCoins" : "playing"}};
    }

    // Lives in the transformer between calls and holds one id, so a later skip replaces an earlier
    // one. Completions leave it as it is.
    Json _lastSkippedChallengeId;
};

struct ChallengeFinishRechargingEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"Challenge_Recharge"}; }
    std::string TransformName(Name) override { return "challengeFinishRecharging"; }
    Result TransformParameters(Name, const Json::Object& input) override {
        // Neither key is required: a missing time goes as 0 and a missing method as empty text.
        return Json::Object{{"timeRemaining", Or(input, "timeRemaining", 0)},
                            {"challengeRechargeMethod", Or(input, "method", "")}};
    }
};

struct FTUEEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"ftueFunnel"}; }
    Result TransformParameters(Name, const Json::Object& input) override {
        // These four are required, so an event without one of them throws; those below are sent
        // only when present.
        Json::Object output = Pick(input, {"stepNumber", "stepName", "realtimeSinceStartup", "funnelVersion"});
        CopyIfThere(input,
                    {"comments", "loginResult", "result", "xpEarned", "xpBonus", "sessionCount", "playerRank",
                     "playerScore", "roundCount", "playerWon"},
                    output);
        // Flattens the scores into numbered keys. The members' own keys are dropped and their
        // order gives the rank, so the sender has to list them best first: {"a": 12, "b": 9}
        // becomes roundScores_rank1 = 12 and roundScores_rank2 = 9.
        if (const Json* scores = input.Find("roundScores"))
            for (int rank = 0; const auto& [key, score] : scores->Members())
                output[Format("roundScores_rank{0}", ++rank)] = score;
        return output;
    }
};

struct ConfigurationVariablesReceivedEventTransformer : BaseEventTransformer {
    Names SupportedInputEvents() const override { return {"configurationVariablesReceived"}; }
};

// The comma fold runs from left to right, so the registry keeps the order of the template
// arguments. The registry's unique pointers take ownership of the new objects.
template <class... Transformers>
void Register(std::vector<std::unique_ptr<IDeltaDNAEventTransformer>>& registry) {
    (registry.emplace_back(new Transformers), ...);
}

}  // namespace

DeltaDNAEventFactory::DeltaDNAEventFactory() {
    // A transformer works only once it is listed here. Where two support the same name, the
    // earlier one gets it.
    Register<MatchSummaryEventTransformer, StoreViewedEventTransformer, TotalGameCountEventTransformer,
             FirstGameFunnelEventTransformer, LobbyEventTransformer, GameOverTransformer, LevelUpEventTransformer,
             RvTransformer, DDNAWhiteEventTransformer, ReviewMeEventTransformer, PowerUpEventTransformer,
             SubscriptionCancelledEventTransformer, SubscriptionStartedEventTransformer, TournamentEventTransformer,
             RoundAndGameOverEventTransformer, AdShowEventTransformer, ChallengeCompleteEventTransformer,
             ChallengeFinishRechargingEventTransformer, FTUEEventTransformer,
             ConfigurationVariablesReceivedEventTransformer>(_transformersRegistry);
}

std::optional<DeltaDNAEvent> DeltaDNAEventFactory::CreateEvent(Name genericName,
                                                               const EventParameters& genericParameters) {
    for (const auto& transformer : _transformersRegistry)
        if (transformer->SupportsName(genericName))
            return transformer->CreateEvent(genericName, genericParameters.value_or(Json::Object()));
    return std::nullopt;
}

void DeltaDNAAnalyticsProvider::LogEvent(Name eventName, std::optional<float>, const EventParameters& parameters) {
    std::optional<DeltaDNAEvent> event = _deltaDNAEventFactory.CreateEvent(eventName, parameters);
    if (!event) return;
    // Logging has to come before RecordEvent, which is handed the parameters by move. The log
    // shows the transformed name and parameters, not the generic ones.
    if (AppController::IsDebug())
        DDNAAnalyticLogCommand::Instance().AddLog(
            Format("{0} : Parameters:\n{1}", event->Name, Json(event->Parameters).Dump(true)));
    DeltaDNAManager::Instance().RecordEvent(event->Name, std::move(event->Parameters));
}
