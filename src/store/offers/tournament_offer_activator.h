#pragma once

#include "backend/play_fab_records.h"
#include "foundation/core/singletons.h"

NAMED_ENUM(TournamentOfferState, None, Activated, Deactivated, Skipped);

// Remembers when the tournament's offer was last activated.
class TournamentOfferStatisticManager : public Trackable {
public:
    static constexpr const char* TournamentOfferStatisticKey = "TournamentLastDateOfferStatistic";

    TournamentOfferStatisticManager();

    UtcTime LastActivatedOfferDate() const { return _lastActivatedOfferDate; }
    int DaysAmountPassedSinceLastOfferActivation() const;
    void SetTestLastOfferData(int dayLast);

private:
    void LoadLastOfferActivationDate();
    void OnTournamentOfferActivatedHandler(UtcTime date);
    void Save(UtcTime date);

    UtcTime _lastActivatedOfferDate;
};

// Decides when the tournament's pack is offered: once in a tournament, while the player can join it.
class TournamentOfferActivator : public Trackable, public SingleToneClass<TournamentOfferActivator> {
public:
    static constexpr std::string_view TournamentOfferActivatedEvent = "TournamentOfferActivated";  // with the UtcTime
    static constexpr const char* OfferTypeKey = "offerType";
    static constexpr const char* TournamentOfferTypeKey = "TournamentOffer";
    static constexpr const char* TournamentOfferStorageKey = "TournamentStorage";
    static constexpr bool TournamentOfferEnabledByDefault = false;

    void Init();
    void SetTestLastOfferData(int dayLast);  // moves the last activation that many days back

    static bool IsOnBoardingOfferShown();
    static void SetIsOnBoardingOfferShown(bool shown);
    static bool IsPlayerCanBeJoinedToTournament();
    bool IsTournamentOfferActive() const { return _offerState == TournamentOfferState::Activated; }
    bool IsTournamentOfferShouldPassedByCooldown() const;
    bool IsTournamentNeedToBeDeactivated();
    void UpdateOfferState();
    void DeactivateOffer();

    std::optional<ItemInstance> ActiveOfferContent;
    bool ShouldShowOfferDialogAfterLeaderboard = false;

private:
    void OnTournamentDataWasUpdated();
    void OnTournamentStateWasChanged();
    void OnOfferWasBuyedHandler(const ItemInstance& item);
    static void LogAnalytic(const ItemInstance& item);
    void UpdateActiveOfferItemInstance();
    void CheckStateInner();
    void CheckForActivation();
    void CheckForDeactivation();
    bool CanGrantOfferInCurrentActiveTournament() const;
    void ActivateOffer();
    void ProcessAbTestVariables();
    void LoadOfferData();
    void SaveOfferData() const;

    std::optional<TournamentOfferStatisticManager> _tournamentOfferStatisticManager;
    bool _isTournamentOfferEnabled = false;
    std::vector<int> _offerGrantCooldownList{0};  // in days
    std::optional<int> _concreteGrantCooldownListValue, _concreteNextOfferSizeValue;
    std::string _grantedOfferTournamentId;
    TournamentOfferState _offerState = TournamentOfferState::None;
};
