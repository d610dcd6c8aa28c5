/*
 * Takes each logged event through the analytics providers in turn. Each provider first decides
 * whether the name concerns its service, by a whitelist or a single refusal, and then reshapes the
 * parameters into the form its client takes. The combined wrapper stands in front and keeps one
 * provider's failure from reaching the others. The lists are filled in the constructors and only
 * read afterwards, so adding an event to a service means adding its name or prefix there.
 */
#include "analytics/providers/analytics_providers.h"

#include "analytics/events/first_time_event_holders.h"
#include "analytics/providers/apps_flyer_manager.h"
#include "analytics/providers/event_families.h"
#include "analytics/providers/firebase_manager.h"
#include "analytics/providers/ombrix_analytics_manager.h"
#include "backend/facebook_manager.h"
#include "backend/play_fab_manager.h"
#include "foundation/logging/log_channels.h"

namespace {

// Facebook and Firebase get this text in place of a null value; AppsFlyer refuses the null
// instead.
constexpr const char* kNullText = "(null)";

}  // namespace

void CombinedAnalyticsProviderWrapper::LogEvent(std::string_view eventName, std::optional<float> value,
                                                const EventParameters& parameters) {
    for (const auto& provider : providers) {
        // The try sits inside the loop, so an exception costs only this provider's copy of the
        // event. AppsFlyer's GetParameters, for one, throws on a null value.
        try {
            provider->LogEvent(eventName, value, parameters);
        } catch (...) {
            // typeid on a reference to a polymorphic base gives the dynamic type, so the log names
            // the actual provider and not IAnalyticsProvider.
            const auto& failed = *provider;
            const std::string name = TypeName(typeid(failed));
            Log::Error(Format("Could not log event {0} through {1}", eventName, name));
            Log::Exception(name);
        }
    }
}

bool WhitelistAnalyticsProvider::ShouldLogEvent(std::string_view baseName) const {
    // An exact name or a prefix is enough, and case counts. With the AppsFlyer lists,
    // "mon_UsedBoost_X" passes by its prefix, while plain "mon_UsedBoost" is in neither list's
    // reach. An empty prefix would let everything through.
    return std::ranges::find(eventNames, baseName) != eventNames.end() ||
           std::ranges::any_of(whitelistedPrefixes,
                               [&](std::string_view prefix) { return baseName.starts_with(prefix); });
}

void FacebookAnalyticsProvider::LogEvent(std::string_view eventName, std::optional<float> value,
                                         const EventParameters& parameters) {
    if (!eventName.ends_with("DDNA_")) FacebookManager::LogAppEvent(eventName, value, CleanUpParameters(parameters));
}

// Takes the parameters by value because it writes to them, while LogEvent holds only a const
// reference. Absent parameters stay absent.
EventParameters FacebookAnalyticsProvider::CleanUpParameters(EventParameters parameters) {
    if (!parameters) return {};
    for (auto& [key, value] : *parameters)
        if (value.IsNull()) value = kNullText;
    return parameters;
}

AppsFlyerAnalyticsProvider::AppsFlyerAnalyticsProvider() {
    // Both lists hold string views, so the text behind each entry must outlive the provider.
    eventNames = {"subscription_TrialStarted", "subscription_Purchased"};
    whitelistedPrefixes = {"Gameplay_game", "Eng_GamesCompleted", "mon_UsedBoost_", "eng_levelAchieved",
                           "ad_rv_completed"};
    std::ranges::copy(FtueAnalyticsEventHolder::EventNames(), std::back_inserter(whitelistedPrefixes));
}

void AppsFlyerAnalyticsProvider::LogEvent(std::string_view eventName, std::optional<float>,
                                          const EventParameters& parameters) {
    if (ShouldLogEvent(eventName)) AppsFlyerManager::TrackEvent(eventName, GetParameters(parameters));
}

std::optional<services::AppsFlyerClient::Values> AppsFlyerAnalyticsProvider::GetParameters(
    const EventParameters& parameters) {
    // Absent parameters and an empty set stay distinct: the first gives nullopt, the second an
    // empty map.
    if (!parameters) return std::nullopt;
    services::AppsFlyerClient::Values values;
    for (const auto& [key, value] : *parameters) {
        // The throw comes before TrackEvent is called, so one null value holds back the whole
        // event and not just its key.
        if (value.IsNull()) throw std::invalid_argument(Format("the parameter \"{0}\" has no value", key));
        values[key] = value.ToText();
    }
    return values;
}

OmbrixAnalyticsProvider::OmbrixAnalyticsProvider() {
    eventNames = {
        "matchResult",
        "totalGames",
        "eng_gameOver",
        "RoundOver",
        "GameOver",
        "mon_UsedBoost",
        "eng_gameCreated",
        "ua_crossPromoTap",
        "eng_MedalCollected",
        "eng_DifficultyUnlocked",
        "skillCheck",
        "mon_rvViewAttempt",
        "eng_ChallengeComplete",
        "eng_ChallengeFinishRecharging",
        "subscription_TrialStarted",
        "subscription_Purchased",
        "subscription_TrialCancelled",
        "subscription_Cancelled",
        "ftueFunnel",
    };
    // These two shared lists also feed transformers of the DeltaDNA factory, so a name added to
    // either reaches both services.
    std::ranges::copy(kFirstGameFunnelEvents, std::back_inserter(eventNames));
    std::ranges::copy(kTournamentEvents, std::back_inserter(eventNames));
    whitelistedPrefixes = {
        "Gameplay_game", "Eng_GamesCompleted", "BreakHearts",       "CollectSpades", "CollectClubs", "CollectDiamonds",
        "CollectHearts", "CollectFace",        "Collect0RoundsRow", "Collect0",      "ShootTheMoon", "QoSNoTrick",
        "WinRow",        "StartRound",         "Win1and2",          "Win1and2Row",   "WatchRV",      "WinInRounds",
    };
}

void OmbrixAnalyticsProvider::LogEvent(std::string_view eventName, std::optional<float>,
                                       const EventParameters& parameters) {
    if (!ShouldLogEvent(eventName)) return;
    // The on-screen log is filled only in debug, and only with events that passed the whitelist.
    if (AppController::IsDebug())
        OmbrixLogCommand::Instance().AddLog(
            Format("{0} : Parameters:\n{1}", eventName, parameters.ToJson().Dump(true)));
    OmbrixAnalyticsManager::LogEvent(eventName, parameters);
}

// With no exact names given, only the prefix can admit an event.
PlayFabAnalyticsProvider::PlayFabAnalyticsProvider() { whitelistedPrefixes = {"AB_Test_"}; }

void PlayFabAnalyticsProvider::LogEvent(std::string_view eventName, std::optional<float>,
                                        const EventParameters& parameters) {
    if (ShouldLogEvent(eventName))
        PlayFabManager::LogEvent(std::string(eventName), parameters.value_or(Json::Object()));
}

void FirebaseAnalyticsProvider::LogEvent(std::string_view eventName, std::optional<float>,
                                         const EventParameters& parameters) {
    // The filter here is the class's own static one, which admits all names but one, so new events
    // reach Firebase without being listed.
    if (ShouldLogEvent(eventName)) FirebaseManager::Instance().LogEvent(eventName, GetParameters(parameters));
}

std::vector<services::FirebaseClient::Parameter> FirebaseAnalyticsProvider::GetParameters(
    const EventParameters& parameters) {
    std::vector<services::FirebaseClient::Parameter> typed;
    if (!parameters) return typed;
    for (const auto& [key, value] : *parameters) {
        // Integers are tested before numbers in general, so 3 goes as a 64-bit integer and 2.5 as
        // a double. What is neither goes as text.
        if (value.IsInteger()) {
            typed.push_back({key, value.As<std::int64_t>()});
        } else if (value.IsNumber()) {
            typed.push_back({key, value.As<double>()});
        } else {
            typed.push_back({key, value.IsNull() ? kNullText : value.ToText()});
        }
    }
    return typed;
}
