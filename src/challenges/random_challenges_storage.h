#pragma once

#include "challenges/challenge.h"

class ChallengeManager;

// The back end lists an id once, however often a template has led to it. This counts the other times.
constexpr const char* kRepeatedChallengesStatistic = "RepeatedChallengeCount";

// Remembers which templates the player has completed a challenge of, so that none comes again before all have come.
class RandomChallengesStorage : public Trackable {
public:
    static constexpr const char* LastCompletedChallengeFlag = "LastCompletedChallenge";

    explicit RandomChallengesStorage(ChallengeManager& challengeManager);

    // The first one, while none has been completed. None only if there are no templates.
    std::optional<Challenge> GetFilteredRandomChallenge(const std::vector<Challenge>& templates) const;
    std::vector<std::string> GetSavedCompleteRandomChallengeList() const;

private:
    void SaveCollectChallenges(const std::string& id) const;

    ChallengeManager& _challengeManager;
};

// A challenge with one value drawn for each range and choice of the template. Its id ends in its last parameter:
// "ch-R3:n=5". None, and an error, for what is no template.
std::optional<Challenge> CreateRandomChallenge(const Challenge& challengeTemplate);
