/*
 * Takes the player's current challenge through its states, from recharging to completed. SetState
 * changes the state and OnStateEntered then sets up what the new one needs, while Update ends a
 * recharge when its time is up and the network answers. The end of the recharge is a point in UTC
 * time, so it draws nearer while the game is closed. The manager saves on
 * ChallengeUpdatedNotification, so it is posted after the change.
 */
#include "challenges/active_challenge.h"

#include "analytics/analytics_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "challenges/statistics/statistics_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/extensions.h"
#include "store/club/club_subscription_manager.h"

using std::chrono::seconds;
using enum ChallengeState;

namespace {

ChallengeReloadSpeedModifyData AskTheClub(int reloadDuration) {
    ChallengeReloadSpeedModifyData query(reloadDuration);
    if (const auto club = ClubSubscriptionManager::Instance()) club->CheckBenefitModifier(query);
    return query;
}

}  // namespace

const Challenge& ActiveChallenge::challenge() const {
    // Looked up once and then kept as a copy, because the manager replaces its generated
    // challenges and a pointer to one would dangle.
    if (!m_challenge) {
        const Challenge* definition = ChallengeManager::GetChallenge(challengeId);
        m_challenge = definition ? *definition : Challenge();
        m_challenge->id = challengeId;
    }
    return *m_challenge;
}

int ActiveChallenge::Count() const { return ParseInt(challenge().Parameter("n").value_or("")).value_or(0); }

bool ActiveChallenge::IsFlagSet(std::string_view flagId) const { return std::ranges::count(flags, flagId) > 0; }

void ActiveChallenge::SetFlag(std::string flagId) {
    if (!IsFlagSet(flagId)) flags.push_back(std::move(flagId));
}

void ActiveChallenge::Describe(JsonFields& fields) {
    // Only the id of the definition is stored, so after loading challenge() looks it up anew. A
    // try to end the recharge isn't stored either, and starts over.
    fields("challengeId", challengeId)("state", state)("availableTimeStamp", availableTimeStamp);
    fields("gameCount", gameCount)("flags", flags);
}

void ActiveChallenge::SetStatisticManager(IStatisticsManager& statisticsManager) {
    StatisticsManager = statisticsManager;
}

void ActiveChallenge::InitializeActiveChallenge(const Challenge& definition) {
    challengeId = definition.id;
    // Set before StartCharging, which reads it. A chargeTime of 600 begins a recharge, 0 starts
    // the challenge and -1 makes it available.
    m_challenge = definition;
    if (definition.chargeTime > 0) return StartCharging();
    SetState(IsAutoStart() ? Started : Available);
}

void ActiveChallenge::ChallengeLoaded() {
    Log::Info(Format("Woot! {0} for {1}", TypeName(typeid(*this)), challenge().gameMode));
    // Loading filled in `state` without SetState, so what belongs to entering it is done here. The
    // statistics manager has to be set by then.
    OnStateEntered();
}

void ActiveChallenge::SetState(ChallengeState newState) {
    if (state == newState) return;
    Log::Info(Format("{0}->{1}", state, newState));
    state = newState;
    OnStateEntered();
}

void ActiveChallenge::OnStateEntered() {
    // Undoes what Charging set up, whichever state comes next, and keeps the observer from being
    // added twice.
    _chargingState.reset();
    NotificationManager::RemoveObserver(this, ClubSubscriptionManager::SubscriptionUpdateEvent);
    if (state == Charging) {
        NotificationManager::AddObserver(ClubSubscriptionManager::SubscriptionUpdateEvent, this,
                                         [this](const Notification&) { OnSubscriptionsUpdated(); });
    } else if (state == Started) {
        LoadNotifications();
    } else if (state == Completed) {
        ResetChallengeLinks();
        Post(ChallengeManager::ChallengeUpdatedNotification);
    }
}

void ActiveChallenge::Post(std::string_view name) { NotificationManager::PostNotification(this, name, this); }

// The recharge.

int ActiveChallenge::FullChargeSeconds() const {
    const auto manager = ChallengeManager::Instance();
    return manager && AppController::IsDebug() ? manager->DebugTimeRecharge : challenge().chargeTime;
}

void ActiveChallenge::StartCharging() {
    if (state != Initialized) return;
    availableTimeStamp = Clock::UtcNow() + seconds(AskTheClub(FullChargeSeconds()).reloadDuration);
    SetState(Charging);
    Post(ChallengeManager::ChallengeUpdatedNotification);
}

Duration ActiveChallenge::ChargeTimeRemaining() const {
    if (state != Charging) return {};
    if (challenge().countDownDisabled) return seconds(challenge().chargeTime);
    // With a full recharge of 600 s, an end 900 s away counts as 600, and one 20 s ago as 0.
    return std::max(Duration(), std::min<Duration>(availableTimeStamp - Clock::UtcNow(), seconds(FullChargeSeconds())));
}

void ActiveChallenge::Update() {
    if (state != Charging || challenge().countDownDisabled) return;

    const Duration remaining = ChargeTimeRemaining();
    if (remaining > Duration()) {
        // The end can't be farther off than a full recharge. If the clock went back 300 s at the
        // start of a 600 s recharge, the end is 900 s away and 900 > 601, so subtracting nothing
        // moves it to 600 s from now.
        const bool clockWasSetBack = availableTimeStamp > Clock::UtcNow() + remaining + seconds(1);
        if (clockWasSetBack) AccelerateChargeTime({});
    } else if (!PlayFabManager::IsSafeToMakeRequest()) {
        return;
    } else if (!_chargingState) {
        // Marks the try as running, so that the next updates don't ask again before the answer.
        _chargingState = ChallengeChargingState::TryingToActivate;
        NetCheckerManager::Instance().CheckNetUpdateWithCallback(Bind(this, &ActiveChallenge::OnNetChecked));
    } else if (_chargingState == ChallengeChargingState::ActivationIsFailed) {
        _activateTimer -= Clock::DeltaTime(TimeBase::Real);
        if (_activateTimer <= 0) _chargingState.reset();
    }
}

void ActiveChallenge::OnNetChecked(bool online) {
    if (state != Charging) return;  // skipped meanwhile
    if (!online) {
        _chargingState = ChallengeChargingState::ActivationIsFailed;
        _activateTimer = TimeToActivate;
        return;
    }
    // Posted while the state is still Charging; the update comes after SetState, since its
    // observers read and save the state.
    Post(ChallengeManager::ChallengeChargeCompletedNotification);
    SetState(Available);
    Post(ChallengeManager::ChallengeUpdatedNotification);
    AnalyticsManager::Log_Challenges_Recharge_Complete_TimeExpire("time");
}

void ActiveChallenge::TryToActivateChallengeIfChargedManually() {
    if (_chargingState == ChallengeChargingState::ActivationIsFailed) _chargingState.reset();
}

void ActiveChallenge::CompleteRecharge(int cost) {
    if (state != Charging) return;
    // Read first, because it is zero once the state is no longer Charging.
    const Duration remaining = ChargeTimeRemaining();
    SetState(Available);
    Start();
    NotificationManager::PostNotification(this, ChallengeManager::SkipChallengeTimerNotification);
    NotificationManager::PostNotification(this, ChallengeManager::ChallengePurchasedNotification, remaining);
    if (cost >= 0) AnalyticsManager::Log_Challenges_Recharge_Complete(cost == 0 ? "RV" : "coins", remaining);
    Post(ChallengeManager::ChallengeUpdatedNotification);
}

void ActiveChallenge::AccelerateChargeTime(Duration timeToSubtract) {
    if (state != Charging) return;
    const Duration remaining = ChargeTimeRemaining();
    // With 100 s left, subtracting 30 puts the end 70 s from now, and subtracting 100 leaves it to
    // Update to end the recharge.
    if (timeToSubtract <= remaining) {
        availableTimeStamp = Clock::UtcNow() + (remaining - timeToSubtract);
        Post(ChallengeManager::ChallengeUpdatedNotification);
    } else if (PlayFabManager::IsSafeToMakeRequest()) {
        Log::Error("Removing too much time");
        CompleteRecharge(0);
    }
}

void ActiveChallenge::OnSubscriptionsUpdated() {
    if (state != Charging || RechargeTimeDecreasedWithDovraneClub()) return;
    // Rounded down, so that the cut doesn't exceed the time left. With 1000 s left and an answer
    // of 400, 600 s are taken off.
    const int remaining = static_cast<int>(std::chrono::floor<seconds>(ChargeTimeRemaining()).count());
    const ChallengeReloadSpeedModifyData answer = AskTheClub(remaining);
    if (!answer.BenefitActivated()) return;
    SetFlag(RECHARGE_TIME_DECREASED_BY_CLUB_FLAG);  // first, to be saved with the new time
    AccelerateChargeTime(seconds(remaining - answer.reloadDuration));
}

// Play.

void ActiveChallenge::Start() {
    if (state > Available) return;
    SetState(Started);
    if (const auto manager = ChallengeManager::Instance()) manager->Save();
    PlayFabManager::LogEvent("challenge_started", Json::Object{{"ID", challengeId}});
}

void ActiveChallenge::Complete(bool skip) {
    // Set before SetState, as entering Completed posts the update on which the manager saves.
    if (skip) SetFlag(CHALLENGE_SKIPPED_FLAG);
    if (const auto manager = ChallengeManager::Instance()) manager->SetSkippedLastChallenge(skip);
    SetState(Completed);
    Post(ChallengeManager::ChallengeCompletedNotification);
    AnalyticsManager::Log_Challenges_Completed(challengeId, gameCount);
}
