#pragma once

#include "lobby/leagues/league.h"
#include "lobby/leagues/league_info.h"

// The data of "leagueProgressUpdated", "leagueFullUpdated" and "LeagueUpReady".
struct LeagueProgressNotification {
    LeagueType leagueType = LeagueType::difficultyLevel01;  // the current one
    int medalCount = 0;
    int medalsRemaining = 0;                // below 0 when more were granted than were missing
    bool needOpenChallengesDialog = false;  // the medals came from a challenge
};

// The names of the sets of medal prices.
NAMED_ENUM(DifficultyTypeLeague, Default, Fastest, Faster, SlightlyFaster, SlightlySlower);

// The ladder of leagues, and the medals by which the player climbs it.
class LeagueManager : public Component {
public:
    enum class AddMedalSource { DifficultyPurchase, ChallengeComplete };

    static constexpr const char* LeagueProgressUpdated = "leagueProgressUpdated";  // without data after a promotion
    static constexpr const char* LeagueFullUpdated = "leagueFullUpdated";
    static constexpr const char* LeagueUpReadyNotification = "LeagueUpReady";
    static constexpr const char* LeagueMigratedNotification = "LeagueMigrated";
    static constexpr const char* LeagueAddedMedal = "LeagueAddedMedal";
    static constexpr const char* LeagueUP = "LeagueUP";

    static inline Global<Ref<LeagueManager>> inst;

    // A league that isn't found is null, an id that isn't found is empty.
    static const LeagueDefinition& LeagueDefinitions();
    static const League* LeagueWithId(std::string_view id);
    static const League* GetLeagueById(std::string_view id) { return LeagueWithId(id); }
    static const League* GetLeagueByType(LeagueType leagueType);
    static std::string GetLeagueId(LeagueType leagueType);
    static std::string FindNextLeagueId(std::string_view leagueId);  // none after the last
    static const League* GetNextLeagueById(std::string_view id);     // the last is followed by itself
    // For showing and playing: that league, else the player's, else the first.
    static const League& LeagueOrCurrent(std::string_view id);
    static int Compare(LeagueType lt1, LeagueType lt2);
    // A member's name or a number. Throws std::invalid_argument for anything else.
    static LeagueType ParseLeagueType(std::string_view value);

    static LeagueInfo Info();
    static bool IsNextLeagueAvailable();
    // Both are 0 at the top.
    static int MedalsRequired();
    static int MedalsRemaining();
    static bool ReadyToLevelUp();
    static bool WillBeNextLeagueOpen(int countAddMedal) { return countAddMedal >= MedalsRemaining(); }
    static ::LeagueProgressNotification LeagueProgressNotification();
    // The gems for one medal. The catalog answers inside the call if it is at hand, and not at all if it lacks the
    // item.
    static void AskCurrencyCost(const League& league, std::function<void(int)> answer);

    // The medals are the player's at once. They are then announced one by one, and a promotion follows if it is due.
    static void AddMedals(int count, AddMedalSource source, Callback completionHandler = {});
    static void LevelUp();  // if the medals suffice; those left over are lost
    static void DebugUnlockCurrentLeague();

    // The program may have ended between the last medal and the promotion, or the prices may have fallen.
    void MakeOverduePromotion() const;

    int GetCostLeagueByType(LeagueType leagueType) const;
    const LeagueSkinInfo* GetLeagueSkinInfoBySkinTypeAndDiffId(std::string_view leagueDiffId) const;

    void OnCreated() override;
    void OnFirstFrame() override;

    std::string difficultyTypeLeaguesConfig = EnumName(DifficultyTypeLeague::SlightlyFaster);  // until the login

private:
    static constexpr float medalCollectDelay = 0.1f;

    Routine IEnumWaitPlayFab();
    void ChoosePrices();
    static void SetupLeagueCurrencyCost();
    void _AddMedals(int count, Callback completionHandler, AddMedalSource source);
    Routine AddMedalsRoutine(int count, Callback completionHandler, AddMedalSource source);
    static void _LevelUp();

    int _grantsUnderWay = 0;
};
