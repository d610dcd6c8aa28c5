/*
 * Keeps the one active challenge, finds the next when there is none, and puts them in local
 * storage. Activation loads what was stored, then LoadNewChallenges fills the gap if nothing came
 * of it. Collect removes a completed challenge and asks for the next, and Save runs on
 * ChallengeUpdatedNotification. While AccountKeys::AwaitsLoad() holds, nothing is chosen, loaded
 * or saved, since memory and storage may belong to different accounts.
 */
#include "challenges/challenge_manager.h"

#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_ab_test.h"
#include "challenges/random_challenges_storage.h"
#include "challenges/statistic_challenge.h"
#include "challenges/statistics/dynamic_statistics_tracking_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"

namespace {

constexpr const char* kActiveKey = "cm:activeChallenges";
constexpr const char* kRegisteredKey = "cm:registeredChallenges";
constexpr const char* kCollectedKey = "cm:collected";
constexpr const char* kSkippedLastFlag = "cm:skippedLast";
// ActiveChallenge is abstract, so the stored list carries type names to create the right class
// from.
constexpr JsonOptions kActiveForm{.typeNames = true}, kRegisteredForm{.enumNames = true};

const AccountKeys accountKeys({kActiveKey, kRegisteredKey, kCollectedKey, kSkippedLastFlag,
                               RandomChallengesStorage::LastCompletedChallengeFlag, "StatisticChallengeActivated*"});

// Stored as a list, of which only the last counts.
using ActiveList = std::vector<std::shared_ptr<ActiveChallenge>>;

// A damaged text is logged, and counts as none.
template <class T>
T ReadStored(const char* key, JsonOptions form = {}) {
    T value;
    Guard(Format("reading \"{0}\"", key), [&] {
        const auto text = StorageManager::LocalValue<std::string>(key);
        // The assignment comes last, so a text that fails to parse or convert leaves `value`
        // empty.
        if (!text.empty()) value = Json::Parse(text).As<T>(form);
    });
    return value;
}

const Challenge* FindIn(const std::vector<Challenge>& definitions, std::string_view id) {
    const auto found = std::ranges::find(definitions, id, &Challenge::id);
    return found == definitions.end() ? nullptr : &*found;
}

}  // namespace

void ChallengeUpdater::CheckForClearLegacyData() {
    const std::string flag = "ChallengeUpdate_1.0.2";
    if (PlayFabManager::GetFlag(flag)) return;
    StorageManager::ClearLocalValues({kActiveKey});
    // Set after the clearing, so that this happens once. It must run before Load, which would
    // otherwise have read the old challenge already.
    PlayFabManager::SetFlag(flag, true);
}

ChallengeManager::ChallengeManager(IStatisticsManager& statisticsManager) : GoalManagerBase(statisticsManager) {}
ChallengeManager::~ChallengeManager() = default;

void ChallengeManager::ActivateGoalSystem() {
    // First, because loading a challenge may look up its definition through GetChallenge, which
    // needs Instance(). UpdateRandomTemplates in turn needs _challengeAbTest.
    _instance = this;
    _challengeAbTest = std::make_unique<ChallengeAbTest>();
    _randomChallengesStorage = std::make_unique<RandomChallengesStorage>(*this);
    if (const auto root = AppController::SharedController()) root->RegisterService(this);
    UpdateRandomTemplates();

    // Hands over the stored ids before Load, because the checks there and the choice of the next
    // challenge ask PlayFabManager what is completed.
    for (const std::string& id : ReadStored<std::vector<std::string>>(kCollectedKey))
        PlayFabManager::CompleteChallenge(id);
    if (StorageManager::HasLocalValues({kCollectedKey})) StorageManager::ClearLocalValues({kCollectedKey});

    Load();
    LoadNewChallenges();
    if (m_activeChallenge) Log::Info(m_activeChallenge->challengeId);

    // Dropped without saving. The new account's challenge is read once its data has loaded.
    AccountKeys::OnSwitched->Add(this, [this] { m_activeChallenge = nullptr; });
    AccountKeys::OnSwitchLoaded->Add(this, [this] {
        Load();
        LoadNewChallenges();
    });
    NotificationManager::AddObserver(ChallengeUpdatedNotification, this, [this](const auto&) { Save(); });
    NotificationManager::AddObserver(PlayFabManager::TitleDataUpdatedNotification, this, [this](const auto&) {
        // Other title data may have something to offer, so Update tries again.
        _hasNothingToOffer = false;
        UpdateRandomTemplates();
    });
}

void ChallengeManager::Update() {
    LoadNewChallenges();
    // The local pointer keeps the challenge alive if a notification from its Update makes the
    // manager drop it.
    if (const auto active = m_activeChallenge) active->Update();
}

// The configuration.

const ChallengeGroup* ChallengeManager::Challenges() const {
    return _challengeAbTest ? _challengeAbTest->GetChallengeGroupByActiveAbTest() : nullptr;
}

void ChallengeManager::UpdateRandomTemplates() {
    ChallengeGroup* group = _challengeAbTest->GetChallengeGroupByActiveAbTest();
    if (!group) return Log::Error("UpdateRandomTemplates    temp == null || temp.random == null");
    for (Challenge& definition : group->random) definition.isTemplate = true;
}

const Challenge* ChallengeManager::GetChallenge(std::string_view id) {
    const auto manager = Instance();
    if (!manager) return nullptr;
    // A generated challenge comes first, then the standard ones, then the templates. The result
    // points into data held here, and one to a generated challenge is gone when ActivateChallenge
    // replaces it.
    if (const Challenge* generated = manager->m_registeredChallenges.Find(id)) return generated;
    const ChallengeGroup* group = manager->Challenges();
    if (!group) return nullptr;
    const Challenge* standard = FindIn(group->standard, id);
    return standard ? standard : FindIn(group->random, id);
}

std::string ChallengeManager::ChallengeRechargeItemId() {
    return Instance() ? Instance()->_challengeAbTest->GetSkipRechargeTimePrice() : "";
}

std::string ChallengeManager::ChallengeCompleteItemId() {
    return Instance() ? Instance()->_challengeAbTest->GetCompleteChallengePrice() : "";
}

// The active challenge.

void ChallengeManager::EnumerateActiveChallenges(const std::function<void(::ActiveChallenge&)>& handler) const {
    if (const auto active = m_activeChallenge) handler(*active);
}

bool ChallengeManager::HasCompletedChallenge(std::string_view challengeId) const {
    return HasCollectableChallenges() && m_activeChallenge->challengeId == challengeId;
}

bool ChallengeManager::SkippedLastChallenge() const { return StorageManager::LocalFlag(kSkippedLastFlag); }
void ChallengeManager::SetSkippedLastChallenge(bool skipped) {
    StorageManager::SetLocalFlag(kSkippedLastFlag, skipped);
}

void ChallengeManager::SetDebugChallengeComplete() {
    if (m_activeChallenge) m_activeChallenge->Complete(true);
}

void ChallengeManager::Collect(Ref<::ActiveChallenge> activeChallenge) {
    if (!HasCollectableChallenges() || activeChallenge.Get() != m_activeChallenge.get()) return;
    // Taken out first, so that LoadNewChallenges below finds the place free; `collected` keeps it
    // alive for the notification.
    const auto collected = std::exchange(m_activeChallenge, nullptr);
    // Asked before CompleteChallenge, or each challenge would count as repeated.
    if (PlayFabManager::HasCompletedChallenge(collected->challengeId))
        PlayFabManager::IncrementStatistic(kRepeatedChallengesStatistic, 1);
    PlayFabManager::CompleteChallenge(collected->challengeId);
    NotificationManager::PostNotification(this, ChallengeCollectedNotification, collected.get());
    // After CompleteChallenge, or the same standard challenge would be chosen again.
    LoadNewChallenges();
    PlayFabManager::SaveStoreForce();
    // Needed even if no new challenge was found: otherwise the collected one would stay in
    // storage.
    Save();
}

// The next one.

void ChallengeManager::LoadNewChallenges() {
    // Each Update comes through here, so _hasNothingToOffer spares it a vain search and a warning
    // every time.
    if (!IsActivated() || m_activeChallenge || _hasNothingToOffer || AccountKeys::AwaitsLoad()) return;
    if (const std::optional<Challenge> next = FirstAvailableChallenge()) {
        ActivateGeneratedChallenge(*next);
    } else {
        Log::Warning("There is no challenge to offer");
    }
    _hasNothingToOffer = !m_activeChallenge;  // trying again helps only with other title data
}

std::optional<Challenge> ChallengeManager::FirstAvailableChallenge() const {
    const ChallengeGroup* group = Challenges();
    if (!group) return std::nullopt;
    // With A completed, and B and C not, this gives B. Only when all are completed does a template
    // get its turn.
    for (const Challenge& definition : group->standard)
        if (!PlayFabManager::HasCompletedChallenge(definition.id)) return definition;
    const std::optional<Challenge> picked = _randomChallengesStorage->GetFilteredRandomChallenge(group->random);
    return picked ? CreateRandomChallenge(*picked) : std::nullopt;
}

void ChallengeManager::ActivateGeneratedChallenge(const Challenge& challenge) {
    if (!IsActivated()) return;
    ActivateChallenge(challenge);
    Save();
}

void ChallengeManager::ActivateChallenge(const Challenge& definition) {
    // Replaces the earlier one, so a single generated challenge is kept. It comes before
    // CreateChallenge so that its id can be found.
    if (definition.isGenerated()) m_registeredChallenges = {{definition.id, definition}};
    m_activeChallenge = CreateChallenge(definition);
    NotificationManager::PostNotification(this, ChallengeCreatedNotification, m_activeChallenge.get());
    DynamicStatisticsTrackingManager::ActivateTracker(DynamicStatisticsTrackingManager::CHALLENGE);
}

std::shared_ptr<ActiveChallenge> ChallengeManager::CreateChallenge(const Challenge& definition) const {
    if (definition.type == ChallengeType::StatisticChallenge)
        return std::make_shared<StatisticChallenge>(definition, StatisticsManager());
    // Without a challenge, LoadNewChallenges sets _hasNothingToOffer and stops trying until the
    // title data changes.
    Log::Error(Format("Unsupported challenge type: {0}", definition.type));
    return nullptr;
}

// Storage.

void ChallengeManager::Save() const {
    if (AccountKeys::AwaitsLoad()) return;
    // A count and a value: one element, or none, which overwrites a challenge stored before.
    const ActiveList active(m_activeChallenge ? 1 : 0, m_activeChallenge);
    StorageManager::SetLocalValue(kActiveKey, Json::From(active, kActiveForm).Dump());
    StorageManager::SetLocalValue(kRegisteredKey, Json::From(m_registeredChallenges, kRegisteredForm).Dump());
    StorageManager::Save();
}

// After a change of account there is no challenge until the statistics that measure it have come.
void ChallengeManager::Load() {
    if (AccountKeys::AwaitsLoad()) return;
    // Read first, because CheckForRemovedChallenges looks for the definition of a generated
    // challenge here.
    m_registeredChallenges = ReadStored<decltype(m_registeredChallenges)>(kRegisteredKey, kRegisteredForm);
    const ActiveList stored = ReadStored<ActiveList>(kActiveKey, kActiveForm);
    if (!stored.empty()) m_activeChallenge = stored.back();
    if (m_activeChallenge) CheckForRemovedChallenges();
    if (!m_activeChallenge) return;
    // Before ChallengeLoaded, which for a started challenge calls LoadNotifications.
    m_activeChallenge->SetStatisticManager(StatisticsManager());
    m_activeChallenge->ChallengeLoaded();
}

// A completed challenge is kept even if its definition is gone, so that it can still be collected.
void ChallengeManager::CheckForRemovedChallenges() {
    const ChallengeState state = m_activeChallenge->state;
    const std::string id = m_activeChallenge->challengeId;
    // Relies on the order of the enum: Initialized and Collected both count as damaged.
    const bool isDamaged = id.empty() || state < ChallengeState::Charging || state > ChallengeState::Completed;
    // Only for standard challenges, since those made from templates may come up again.
    const bool wasCollected =
        Challenges() && FindIn(Challenges()->standard, id) && PlayFabManager::HasCompletedChallenge(id);

    if (isDamaged || wasCollected) {
        m_activeChallenge = nullptr;
    } else if (state != ChallengeState::Completed && !GetChallenge(id)) {
        // The player has lost a challenge, and needn't wait for the next.
        m_activeChallenge = nullptr;
        LoadNewChallenges();
        // Set directly, since Load then calls ChallengeLoaded, which clears the observer and the
        // rest of what Charging set up.
        if (m_activeChallenge) m_activeChallenge->state = ChallengeState::Available;
        Save();
    }
}
