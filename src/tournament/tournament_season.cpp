#include "tournament/tournament_season.h"

#include "backend/account_keys.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "backend/title_data.h"
#include "engine/system/preferences.h"
#include "engine/system/unicode.h"
#include "foundation/util/date_utils.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "tournament/tournament_analytics.h"
#include "tournament/tournament_manager.h"

namespace {

const AccountKeys seasonKeys({Tournament::TournamentSeason::CURRENT_SEASON_KEY});

const std::optional<SeasonConfig>& Active() { return *Tournament::TournamentSeason::currentActiveSeason; }

}  // namespace

namespace Tournament {

std::vector<SeasonConfig> TournamentSeason::GetSeasonsConfig() {
    const auto& seasons = PlayFabManager::TitleData().tournamentCrownsSeasonsConfig;
    return seasons ? *seasons : std::vector<SeasonConfig>();
}

// A game that stays open for months outlives what its login has listed.
void TournamentSeason::SetSeasonsConfig(const std::string& json) {
    constexpr const char* key = "tournamentCrownsSeasonsConfig";
    const TitleData& titleData = PlayFabManager::TitleData();
    if (!json.empty() && titleData.ToJson()[key] != Json(json))
        PlayFabDataStore::SetTitleData(titleData.With(key, json));
}

void TournamentSeason::CheckActiveSeason() {
    for (const SeasonConfig& season : GetSeasonsConfig()) {
        if (!season.IsActiveSeason()) continue;
        currentActiveSeason = season;
        break;
    }
    UpdateNewSeasonData();
    CrownScrollAsset::Get().InitAssets();
}

void TournamentSeason::UpdateNewSeasonData() {
    TournamentManager& manager = TournamentManager::Instance();
    if (manager.IsUpdateSeasonSend || !manager.IsPlayerHasData() || manager.IsFirstCrownExperience()) return;
    if (Active() && !IsJoinedOnCurrentSeason()) manager.TournamentSeasonUpdate();
}

std::string TournamentSeason::CurrentSeasonID() { return Preferences::GetString(CURRENT_SEASON_KEY); }
void TournamentSeason::SetCurrentSeasonID(const std::string& id) { Preferences::SetString(CURRENT_SEASON_KEY, id); }

void TournamentSeason::SaveActiveSeason() {
    if (Active()) SetCurrentSeasonID(Active()->Id);
}

std::optional<bool> TournamentSeason::IsNewSeason() {
    return Active() ? std::optional(Active()->Id != CurrentSeasonID()) : std::nullopt;
}

TournamentSeason::Text TournamentSeason::GetSeasonId() { return Active() ? Text(Active()->Id) : Text(); }
TournamentSeason::Text TournamentSeason::GetSeasonName() { return Active() ? Text(Active()->Name) : Text(); }

TournamentSeason::Text TournamentSeason::GetSeasonTheme() {
    return Active() ? Text(Unicode::ToUpper(Active()->Theme)) : Text();
}

TournamentSeason::Text TournamentSeason::GetSeasonPeriod() {
    return Active() ? Text(Active()->GetSeasonPeriod()) : Text();
}

bool TournamentSeason::IsJoinedOnCurrentSeason() {
    return Active() && Active()->Id == TournamentManager::Instance().TournamentJoinedSeason();
}

void TournamentSeason::UserJoinedToSeason() {
    if (!Active() || PlayFabManager::GetFlag(Active()->Id)) return;
    PlayFabManager::SetFlag(Active()->Id, true);
    TournamentAnalytics::BeginSeason();
}

std::optional<SeasonConfig> TournamentSeason::LastPlayed() {
    std::optional<SeasonConfig> last = Active();
    for (const SeasonConfig& season : GetSeasonsConfig())
        if (!season.IsUpcomingSeason() && PlayFabManager::GetFlag(season.Id)) last = season;
    return last;
}

bool TournamentSeason::IsEndSeason() {
    const ITournamentData* tournament = TournamentManager::Instance().TournamentData();
    const std::optional<SeasonConfig> season = LastPlayed();
    return tournament && season && season->End < DateTimeHelper::ToUnixTimestamp(tournament->StartDate());
}

int TournamentSeason::FinalCrownPoints() {
    const TournamentManager& manager = TournamentManager::Instance();
    const std::optional<SeasonConfig> season = LastPlayed();
    const bool isFiled = season && season->Id != manager.TournamentJoinedSeason();
    return isFiled ? GetLastSeasonCrownPoint(season->Id).value_or(0) : manager.CrownPoints();
}

TournamentSeason::FiledSeasons TournamentSeason::GetFiledSeasons() {
    const std::string text = PlayFabManager::GetUserDataByKey(PLAYFAB_USERDATA_CROWN_KEY).value_or("");
    FiledSeasons seasons;
    if (!text.empty() && !Guard(PLAYFAB_USERDATA_CROWN_KEY, [&] { seasons = Json::Parse(text).As<FiledSeasons>(); }))
        PlayFabManager::UpdateCachedUserDataEntry(PLAYFAB_USERDATA_CROWN_KEY, "");  // one complaint will do
    return seasons;
}

std::optional<int> TournamentSeason::GetLastSeasonCrownPoint(const std::string& seasonId) {
    FiledSeasons seasons = GetFiledSeasons();
    return seasons.empty() ? std::nullopt : std::optional(seasons[seasonId].crownPoints);
}

}  // namespace Tournament
