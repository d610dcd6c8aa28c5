#pragma once

#include "challenges/challenge.h"

class IStatisticsManager;

NAMED_ENUM(ChallengeState, Initialized, Charging, Available, Started, Completed, Collected);
enum class ChallengeChargingState { TryingToActivate, ActivationIsFailed };

// The challenge that the player has now: it recharges, becomes available, is started, and is completed. Then the
// manager collects it, and it is gone. Its notifications carry it as an ActiveChallenge*.
class ActiveChallenge : public Trackable {
public:
    static constexpr float TimeToActivate = 5;  // between two tries to end a recharge while offline
    static constexpr const char* CHALLENGE_SKIPPED_FLAG = "ChallengeSkipped";
    static constexpr const char* RECHARGE_TIME_DECREASED_BY_CLUB_FLAG = "rechargeDecreased_club";

    // Empty but for its id, if the configuration no longer has it.
    const Challenge& challenge() const;
    bool IsAutoStart() const { return challenge().chargeTime == 0; }
    int Count() const;  // 0 if "n" is no number
    std::optional<std::string> Target() const { return challenge().Parameter("target"); }
    std::optional<std::string> ScoreAction() const { return challenge().Parameter("scoreAction"); }
    std::optional<std::string> Scope() const { return challenge().Parameter("scope"); }
    std::optional<std::string> Type() const { return challenge().Parameter("type"); }

    virtual float CurrentProgressRatio() const = 0;
    virtual std::string ProgressString() const = 0;
    virtual std::string ChallengeDescription() const = 0;
    // Zero unless it is charging, and never more than a whole recharge.
    Duration ChargeTimeRemaining() const;

    bool IsFlagSet(std::string_view flagId) const;
    void SetFlag(std::string flagId);  // for good
    bool Skipped() const { return IsFlagSet(CHALLENGE_SKIPPED_FLAG); }
    bool RechargeTimeDecreasedWithDovraneClub() const { return IsFlagSet(RECHARGE_TIME_DECREASED_BY_CLUB_FLAG); }

    // In a state in which it makes no sense, each of these does nothing.
    void StartCharging();
    void AccelerateChargeTime(Duration timeToSubtract);
    // Ends the recharge and starts. The cost is for analytics: gems, 0 for a video, below 0 for a gift.
    void CompleteRecharge(int cost);
    void TryToActivateChallengeIfChargedManually();
    void Start();

    virtual void Complete(bool skip);  // `skip` if it was paid for

    // For the manager.
    void SetStatisticManager(IStatisticsManager& statisticsManager);
    virtual void ChallengeLoaded();
    virtual void Update();
    virtual void Describe(JsonFields& fields);

    std::string challengeId;
    ChallengeState state = ChallengeState::Initialized;
    UtcTime availableTimeStamp{};  // the end of the recharge
    int gameCount = 0;             // games that ended while it ran
    std::vector<std::string> flags;

protected:
    void InitializeActiveChallenge(const Challenge& definition);
    // The challenge begins, and ceases, to follow the player's progress.
    virtual void LoadNotifications() = 0;
    virtual void ResetChallengeLinks() = 0;

    Ref<IStatisticsManager> StatisticsManager;

private:
    void SetState(ChallengeState newState);
    void OnStateEntered();
    void Post(std::string_view name);
    int FullChargeSeconds() const;
    void OnNetChecked(bool online);
    void OnSubscriptionsUpdated();

    std::optional<ChallengeChargingState> _chargingState;
    float _activateTimer = 0;
    mutable std::optional<Challenge> m_challenge;
};
