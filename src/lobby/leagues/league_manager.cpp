#include "lobby/leagues/league_manager.h"

#include "analytics/analytics_manager.h"
#include "analytics/variable_getters.h"
#include "analytics/variable_manager.h"
#include "backend/account_keys.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "challenges/challenge_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/notification_manager.h"
#include "store/purchase_manager.h"

namespace {

// Long enough for a medal to fly and land before the promotion.
constexpr float kPromotionDelayInGame = 3;

const std::vector<League>& Ladder() { return LeagueManager::LeagueDefinitions().Leagues(); }

const League* OrNull(std::vector<League>::const_iterator found) { return found == Ladder().end() ? nullptr : &*found; }

const League* Following(const League* league) { return league && league != &Ladder().back() ? league + 1 : nullptr; }

std::span<const DataDifficultyLeague> PriceSets() {
    const auto& prices = PlayFabManager::TitleData().leaguesConfigId;
    return prices ? std::span(prices->dataDifficultyLeague) : std::span<const DataDifficultyLeague>();
}

int HighestPrice(LeagueType type) {
    int highest = 0;
    for (const DataDifficultyLeague& set : PriceSets())
        for (const DataLeague& price : set.dataLeague)
            if (price.leagueType == type) highest = std::max(highest, price.leagueCost);
    return highest;
}

LeagueType CurrentType() { return LeagueManager::LeagueOrCurrent({}).type; }

}  // namespace

const LeagueDefinition& LeagueManager::LeagueDefinitions() {
    static const LeagueDefinition none;
    const auto& leagues = PlayFabManager::TitleData().leagues;
    return leagues ? *leagues : none;
}

const League* LeagueManager::LeagueWithId(std::string_view id) {
    return OrNull(std::ranges::find(Ladder(), id, &League::id));
}

const League* LeagueManager::GetLeagueByType(LeagueType leagueType) {
    return OrNull(std::ranges::find(Ladder(), leagueType, &League::type));
}

std::string LeagueManager::GetLeagueId(LeagueType leagueType) {
    const League* league = GetLeagueByType(leagueType);
    return league ? league->id : "";
}

std::string LeagueManager::FindNextLeagueId(std::string_view leagueId) {
    const League* next = Following(LeagueWithId(leagueId));
    return next ? next->id : "";
}

const League* LeagueManager::GetNextLeagueById(std::string_view id) {
    const League* league = LeagueWithId(id);
    const League* next = Following(league);
    return next ? next : league;
}

const League& LeagueManager::LeagueOrCurrent(std::string_view id) {
    if (const League* league = LeagueWithId(id)) return *league;
    if (const League* league = Info().current()) return *league;
    if (!Ladder().empty()) return Ladder().front();
    static Global<League> withoutLadder;
    withoutLadder->id = LeagueInfo().currentId;
    return *withoutLadder;
}

int LeagueManager::Compare(LeagueType lt1, LeagueType lt2) { return (lt1 > lt2) - (lt1 < lt2); }

LeagueType LeagueManager::ParseLeagueType(std::string_view value) {
    if (const auto type = ParseEnum<LeagueType>(value)) return *type;
    if (const auto number = ParseInteger(value); number && std::in_range<int>(*number))
        return static_cast<LeagueType>(*number);
    throw std::invalid_argument(Format("\"{0}\" is no league type", value));
}

LeagueInfo LeagueManager::Info() { return PlayFabManager::LeagueInfo(); }

bool LeagueManager::IsNextLeagueAvailable() { return Info().next() != nullptr; }

int LeagueManager::MedalsRequired() {
    const League* next = Info().next();
    return next ? next->medals() : 0;
}

int LeagueManager::MedalsRemaining() {
    return IsNextLeagueAvailable() ? std::max(0, MedalsRequired() - Info().medalCount) : 0;
}

bool LeagueManager::ReadyToLevelUp() { return IsNextLeagueAvailable() && Info().medalCount >= MedalsRequired(); }

LeagueProgressNotification LeagueManager::LeagueProgressNotification() {
    return {CurrentType(), Info().medalCount, MedalsRemaining(), false};
}

int LeagueManager::GetCostLeagueByType(LeagueType leagueType) const {
    for (const DataDifficultyLeague& set : PriceSets()) {
        if (set.difficultyType != difficultyTypeLeaguesConfig) continue;
        const auto price = std::ranges::find(set.dataLeague, leagueType, &DataLeague::leagueType);
        if (price != set.dataLeague.end()) return price->leagueCost;
    }
    return 0;
}

const LeagueSkinInfo* LeagueManager::GetLeagueSkinInfoBySkinTypeAndDiffId(std::string_view leagueDiffId) const {
    const auto& skins = PlayFabManager::TitleData().leaguesSkinsInfo;
    if (!skins) return nullptr;
    for (const LeagueSkinsInfo& set : skins->listLeagueSkinsInfo) {
        if (set.skinId != AB_leaguesTypeSkin::GetLeaguesTypeSkin()) continue;
        const auto skin = std::ranges::find(set.listLeagueSkinInfo, leagueDiffId, &LeagueSkinInfo::id);
        if (skin != set.listLeagueSkinInfo.end()) return &*skin;
    }
    return nullptr;
}

void LeagueManager::OnCreated() {
    Object().KeepAcrossLoads();
    inst = this;
}

void LeagueManager::OnFirstFrame() {
    StartRoutine(IEnumWaitPlayFab());
    // A login replaces the leagues, and the player's place among them.
    for (const std::string_view name : {PlayFabManager::LoginNotification, std::string_view(LeagueFullUpdated)})
        NotificationManager::AddObserver(name, this, [this](const Notification&) {
            if (PlayFabManager::IsLoggedIn()) ChoosePrices();
            MakeOverduePromotion();
        });
    AccountKeys::OnSwitchLoaded->Add(this, &LeagueManager::MakeOverduePromotion);
    NotificationManager::AddObserver(ChallengeManager::ChallengeCollectedNotification, this, [](const Notification&) {
        if (!IsNextLeagueAvailable()) return;
        AddMedals(1, AddMedalSource::ChallengeComplete, [] {
            LevelUp();
            PlayFabManager::Sync({});
        });
    });
}

Routine LeagueManager::IEnumWaitPlayFab() {
    while (!PlayFabManager::IsLoggedIn()) co_await NextFrame{};
    ChoosePrices();
}

void LeagueManager::ChoosePrices() {
    const std::string standard = EnumName(DifficultyTypeLeague::Default);
    const std::string wanted = VariableManager::GetVariable(ABTestPredefinedVariable::LeaguesConfigId, standard);
    const bool listed = std::ranges::count(PriceSets(), wanted, &DataDifficultyLeague::difficultyType) > 0;
    difficultyTypeLeaguesConfig = listed ? wanted : standard;
    Log::Info(">>>>difficultyTypeLeague<<<<< = " + difficultyTypeLeaguesConfig);
    SetupLeagueCurrencyCost();
}

void LeagueManager::SetupLeagueCurrencyCost() {
    for (const League& league : Ladder())
        AskCurrencyCost(league, [id = league.id](int cost) {
            if (const League* priced = LeagueWithId(id)) priced->SetCurrencyCost(cost);
        });
}

void LeagueManager::AskCurrencyCost(const League& league, std::function<void(int)> answer) {
    PurchaseManager::GetCatalogItem(league.PurchaseItemID(), [answer = std::move(answer)](const CatalogItem* item) {
        if (item) answer(PurchaseManager::GetCurrencyCost(PurchaseManager::GemsCurrencyID, item));
    });
}

void LeagueManager::MakeOverduePromotion() const {
    if (_grantsUnderWay > 0 || MedalsRequired() == 0 || !ReadyToLevelUp()) return;
    // Before the login it isn't known which prices hold.
    if (!PlayFabManager::IsLoggedIn() && Info().medalCount < HighestPrice(Info().next()->type)) return;
    _LevelUp();
    NotificationManager::PostNotification(this, LeagueFullUpdated, LeagueProgressNotification());
}

void LeagueManager::AddMedals(int count, AddMedalSource source, Callback completionHandler) {
    (*inst)->_AddMedals(count, std::move(completionHandler), source);
}

void LeagueManager::_AddMedals(int count, Callback completionHandler, AddMedalSource source) {
    StartRoutine(AddMedalsRoutine(count, std::move(completionHandler), source));
}

Routine LeagueManager::AddMedalsRoutine(int count, Callback completionHandler, AddMedalSource source) {
    if (IsNextLeagueAvailable()) {
        AnalyticsManager::SendAnalyticsMedalCollected(count);
        ::LeagueProgressNotification progress = LeagueProgressNotification();
        progress.needOpenChallengesDialog = source == AddMedalSource::ChallengeComplete;
        const auto announce = [&](const char* name) {
            progress.leagueType = CurrentType();
            NotificationManager::PostNotification(this, name, progress);
        };
        ++_grantsUnderWay;
        PlayFabManager::LeagueAddMedals(count);
        co_await NextFrame{};
        for (int i = 0; i < count; ++i) {
            --progress.medalsRemaining;
            ++progress.medalCount;
            announce(LeagueProgressUpdated);
            co_await Seconds{medalCollectDelay};
        }
        const bool inGame = AppController::State() == AppController::ApplicationState::GameInProgress;
        const float delay = inGame ? kPromotionDelayInGame : 3 * medalCollectDelay;
        co_await Seconds{delay};
        --_grantsUnderWay;
        announce(LeagueUpReadyNotification);
        LevelUp();
    }
    if (completionHandler) completionHandler();
}

void LeagueManager::LevelUp() {
    if (ReadyToLevelUp()) _LevelUp();
}

void LeagueManager::DebugUnlockCurrentLeague() {
    if (IsNextLeagueAvailable()) _LevelUp();
}

void LeagueManager::_LevelUp() {
    PlayFabManager::LeagueLevelUp(Info().nextId);
    NotificationManager::PostNotification(inst->Get(), LeagueProgressUpdated);
    NotificationManager::PostNotification(inst->Get(), LeagueUP);
}
