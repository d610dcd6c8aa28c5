#pragma once

#include "challenges/active_challenge.h"
#include "challenges/goals_system_manager.h"
#include "foundation/core/service.h"

class ChallengeAbTest;
class RandomChallengesStorage;

// Keeps the player's one challenge, on this device, and chooses the next: the standard ones in their order, then
// challenges made from templates.
class ChallengeManager : public GoalManagerBase, public IService {
public:
    // With the ActiveChallenge*.
    static constexpr std::string_view ChallengeCreatedNotification = "ChallengeCreated";
    static constexpr std::string_view ChallengeUpdatedNotification = "ChallengeUpdated";  // not for progress or a start
    static constexpr std::string_view ChallengeChargeCompletedNotification = "ChallengeChargeCompleted";
    static constexpr std::string_view ChallengeCompletedNotification = "ChallengeCompleted";
    static constexpr std::string_view ChallengeCollectedNotification = "ChallengeCollected";
    // A skipped recharge posts both: the first without data, the second with the Duration that was left.
    static constexpr std::string_view SkipChallengeTimerNotification = "SkipChallengeTimer";
    static constexpr std::string_view ChallengePurchasedNotification = "ChallengePurchased";

    static Ref<ChallengeManager> Instance() { return *_instance; }  // none before its activation
    // Null for an id that names none.
    static const Challenge* GetChallenge(std::string_view id);
    static std::string ChallengeRechargeItemId();
    static std::string ChallengeCompleteItemId();

    explicit ChallengeManager(IStatisticsManager& statisticsManager);
    ~ChallengeManager() override;

    EnumGoalSystemType SystemType() const override { return EnumGoalSystemType::challanges; }
    void Update() override;

    Ref<::ActiveChallenge> ActiveChallenge() const { return m_activeChallenge.get(); }  // there may be none
    void EnumerateActiveChallenges(const std::function<void(::ActiveChallenge&)>& handler) const;
    bool HasChargingChallenges() const { return IsIn(ChallengeState::Charging); }
    bool HasCollectableChallenges() const { return IsIn(ChallengeState::Completed); }
    int CollectableChallengesCount() const { return HasCollectableChallenges() ? 1 : 0; }
    bool HasCompletedChallenge(std::string_view challengeId) const;  // and not yet collected
    const ChallengeGroup* Challenges() const;                        // null without a configuration

    bool SkippedLastChallenge() const;
    void SetSkippedLastChallenge(bool skipped);

    // Hands the active challenge in, if this is it and it is completed, and brings the next.
    void Collect(Ref<::ActiveChallenge> activeChallenge);
    void ActivateGeneratedChallenge(const Challenge& challenge);
    void Save() const;

    // For developers.
    void SetDebugChallengeRechargeTimer(int seconds) { DebugTimeRecharge = seconds; }
    void SetDebugChallengeComplete();
    int DebugTimeRecharge = 300;  // in debug mode every recharge lasts this long

private:
    void ActivateGoalSystem() override;
    bool IsIn(ChallengeState state) const { return m_activeChallenge && m_activeChallenge->state == state; }
    void UpdateRandomTemplates();
    void Load();
    void CheckForRemovedChallenges();
    void LoadNewChallenges();
    std::optional<Challenge> FirstAvailableChallenge() const;
    void ActivateChallenge(const Challenge& definition);
    std::shared_ptr<::ActiveChallenge> CreateChallenge(const Challenge& definition) const;

    static inline Global<Ref<ChallengeManager>> _instance;

    std::unique_ptr<ChallengeAbTest> _challengeAbTest;
    std::unique_ptr<RandomChallengesStorage> _randomChallengesStorage;
    std::shared_ptr<::ActiveChallenge> m_activeChallenge;
    OrderedMap<std::string, Challenge> m_registeredChallenges;  // the one made from a template, if any
    bool _hasNothingToOffer = false;
};

struct ChallengeUpdater {
    // Once for each account: drops a challenge that an early version has stored.
    static void CheckForClearLegacyData();
};
