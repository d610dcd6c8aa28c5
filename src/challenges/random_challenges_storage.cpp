/*
 * Picks the template for the next challenge, draws concrete values for it and records which
 * templates are used up. The completion notification leads to SaveCollectChallenges, which stores
 * the full id in local storage; the next choice reads that list and leaves out the templates it
 * names. Once the list would cover the configuration, it is cleared and a new round begins.
 */
#include "challenges/random_challenges_storage.h"

#include "challenges/challenge_manager.h"
#include "foundation/core/notification_manager.h"
#include "foundation/core/storage_manager.h"

namespace {

// Looks for an R after the first hyphen: "ch-R3:n=5" gives "R3:n=5" as its second part. An id
// without a hyphen is not random.
bool IsRandom(std::string_view id) {
    const auto parts = Split(id, '-');
    return parts.size() > 1 && parts[1].starts_with('R');
}

// The list must not be empty; the callers check that first.
template <class List>
const auto& AnyOf(const List& list) {
    return list[Random::Range(0, static_cast<int>(list.size()))];
}

int RoundedUp(int number) {
    const int step = number >= 100 ? 10 : number >= 10 ? 5 : 1;
    // Division cuts off, so step - 1 is added before it: 7 stays 7, 12 becomes 15 and 101 becomes
    // 110.
    return (number + step - 1) / step * step;
}

std::string DrawValue(std::string_view pattern) {
    constexpr long long kLargestBound = 1'000'000'000;
    if (const auto bounds = Split(pattern, '-'); bounds.size() > 1) {
        const auto least = ParseInteger(bounds[0]), most = ParseInteger(bounds[1]);
        // The limit keeps the casts, the + 1 and the rounding up within int. A pattern that fails
        // here is tried as a list of choices, and without a '|' it is returned unchanged.
        if (least && most && std::max(*least, *most) <= kLargestBound)
            return ToText(RoundedUp(Random::Range(static_cast<int>(*least), static_cast<int>(*most) + 1)));
    }
    const auto choices = Split(pattern, '|');
    return std::string(choices.size() > 1 ? AnyOf(choices) : pattern);
}

}  // namespace

RandomChallengesStorage::RandomChallengesStorage(ChallengeManager& challengeManager)
    : _challengeManager(challengeManager) {
    NotificationManager::AddObserver(ChallengeManager::ChallengeCompletedNotification, this,
                                     [this](const Notification& completed) {
                                         SaveCollectChallenges(completed.Data<ActiveChallenge*>()->challengeId);
                                     });
}

std::vector<std::string> RandomChallengesStorage::GetSavedCompleteRandomChallengeList() const {
    std::vector<std::string> ids;
    Guard("reading the completed challenges",
          [&] { ids = StorageManager::LocalValue<std::vector<std::string>>(LastCompletedChallengeFlag); });
    return ids;
}

void RandomChallengesStorage::SaveCollectChallenges(const std::string& id) const {
    if (!IsRandom(id)) return;
    std::vector<std::string> ids = GetSavedCompleteRandomChallengeList();
    ids.push_back(id);
    const ChallengeGroup* group = _challengeManager.Challenges();
    // With three templates, the first two completions are stored and the third clears the list.
    // Without a configuration it is cleared as well.
    if (group && ids.size() < group->random.size()) {
        StorageManager::SetLocalValue(LastCompletedChallengeFlag, ids);
    } else {
        StorageManager::ClearLocalValues({LastCompletedChallengeFlag});
    }
}

std::optional<Challenge> RandomChallengesStorage::GetFilteredRandomChallenge(
    const std::vector<Challenge>& templates) const {
    if (templates.empty()) return std::nullopt;
    const std::vector<std::string> completed = GetSavedCompleteRandomChallengeList();
    // A cleared list is empty too, so a new round also begins with the first template.
    if (completed.empty()) return templates.front();

    std::vector<Challenge> left = templates;
    // The stored ids carry drawn values, so "ch-R3:n=5" is cut at the colon to match the template
    // "ch-R3".
    for (const std::string& id : completed)
        std::erase_if(left, [&](const Challenge& candidate) { return candidate.id == Split(id, ':').front(); });
    if (!left.empty()) return AnyOf(left);

    // The configuration has lost some templates since.
    StorageManager::ClearLocalValues({LastCompletedChallengeFlag});
    return AnyOf(templates);
}

std::optional<Challenge> CreateRandomChallenge(const Challenge& challengeTemplate) {
    if (!challengeTemplate.isTemplate) {
        Log::Error("Challenge is not template");
        return std::nullopt;
    }
    Challenge made = challengeTemplate.Copy();
    for (auto& [key, value] : made.parameters) {
        value = DrawValue(value);
        // The title gathers the replacements from pass to pass, while the id is built anew from
        // the template's.
        made.title = ReplaceAll(made.title, "{" + key + "}", value);
        made.id = Format("{0}:{1}={2}", challengeTemplate.id, key, value);
    }
    made.SetOriginalId(challengeTemplate.id);
    made.SetIsGenerated(true);
    return made;
}
