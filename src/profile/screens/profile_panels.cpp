#include "profile/screens/profile_panels.h"

#include <set>

#include "analytics/system_info_manager.h"
#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "challenges/random_challenges_storage.h"
#include "challenges/screens/progress_bar.h"
#include "challenges/statistics/hearts_strategy_initializer.h"
#include "challenges/statistics/statistics_keys_holder.h"
#include "engine/system/unicode.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"
#include "profile/screens/avatar_panel.h"
#include "profile/screens/change_portrait_dialog.h"
#include "profile/screens/name_dialogs.h"
#include "tournament/tournament_manager.h"
#include "tournament/tournament_season.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"
#include "ui/widgets/labels.h"

using namespace house;

namespace {

using Keys = StatisticsKeysHolder;
using Text = PlayerProfileStatisticText;

constexpr float kTileHeight = 204, kTilePitch = 220;

int Count(std::string_view key) { return PlayFabManager::GetStatistic(key); }

void ShowRate(Text& text, int part, double whole) {
    if (whole > 0) text.SetPercent(part / whole);
}

void ShowWholeAverage(Text& text, int sum, int count) {
    if (count > 0) text.SetAmount(static_cast<int>(std::lround(static_cast<double>(sum) / count)));
}

// The experience within the level.
class PlayerProfileProgressBar : public Component {
public:
    void OnCreated() override {
        NotificationManager::AddObserver(LevelManager::ExperienceUpdatedNotifiation, this,
                                         [this](const Notification&) { Show(); });
        Show();
    }

private:
    void Show() const {
        const float share = static_cast<float>(LevelManager::awardedXP()) / LevelManager::xpThreshold();
        Object().Get<ProgressBar>()->SetProgressBarValue(Clamp01(share));
    }
};

Text& AddTile(SceneObject& page, std::string caption, Vec2 centre) {
    SceneObject& tile = AddRow(page, {{261, kTileHeight}, centre, anchor::Top}).Object();
    AddText(tile, std::move(caption), type::Caption(), Box::Band(36, 154, 14));
    return tile.Add<Text>(AddText(tile, "-", type::Number(), Box::Band(92, 84, 20)));
}

// The value stands that far right of the middle.
Text& AddRoyalTile(SceneObject& page, std::string caption, float width, float x, float valueX, float valueWidth) {
    SceneObject& tile = AddPicture(page, "panel_royal", {{width, kTileHeight}, {x, -102}, anchor::Top}).Object();
    AddText(tile, std::move(caption), type::Caption().Colored(color::Paper), {{valueWidth, 36}, {valueX, -52}});
    const float size = width > 500 ? 100 : 72;
    return tile.Add<Text>(
        AddText(tile, "-", type::Number(size).Colored(color::Gold), {{valueWidth, 104}, {valueX, 20}}));
}

Text& AddLine(SceneObject& parent, std::string caption, const Box& box, float size, bool own = false) {
    SceneObject& row = AddRow(parent, box, own).Object();
    const float height = box.size.y - 16;
    const float width = box.size.x - 272;
    AddText(row, std::move(caption), type::Body(size).Aligned(anchor::Left),
            {{width, height}, {32 + width / 2, 0}, anchor::Left});
    Label& value =
        AddText(row, "-", type::Number(size * 1.4f).Aligned(anchor::Right), {{200, height}, {-132, 0}, anchor::Right});
    return row.Add<Text>(value);
}

SceneObject& AddInfoRow(SceneObject& page, int index, std::string caption) {
    SceneObject& row = AddRow(page, Box::Band(112, 340 + 124.0f * index)).Object();
    if (!caption.empty())
        AddText(row, std::move(caption), type::Caption().Aligned(anchor::Left), {{200, 40}, {132, 0}, anchor::Left});
    return row;
}

void AddSmallButton(SceneObject& parent, std::string name, Sprite symbol, Vec2 position, Callback action) {
    StockButton& button = AddSymbolButton(parent, ButtonKind::Paper, std::move(symbol), {{88, 88}, position});
    button.Object().SetName(std::move(name));
    button.onClick.Add(&button, std::move(action));
}

// Before the login, that of the last run.
const std::string& PlayerId() { return PlayFabDataStore::Owner(); }

void AvatarEditButtonPress() { ChangePortraitDialog::Show(); }
void NameEditButtonPress() { ChangeNameDialog::Show(PlayerProfileManager::FreeNameChangeAvailable(), {}); }
void CopyToClipboardPlayfabIDButtonPress() { Ombrix::SystemInfoManager::SetClipboardContents(PlayerId()); }

}  // namespace

void PlayerProfileStatisticText::SetAmount(int amount) { SeString(std::to_string(amount)); }
void PlayerProfileStatisticText::SetAmount(double amount) {
    SeString(Format("{0:F2}", std::isnan(amount) ? 0 : amount));
}
void PlayerProfileStatisticText::SeString(std::string_view text) { _value->SetText(text); }

void PlayerProfileStatisticText::SetPercent(double percent) {
    SeString(Format("{0:F0}%", std::isnan(percent) ? 0 : percent * 100));
}

PlayerProfileStatisticText& PlayerProfileInfo::Register(std::string statisticName, PlayerProfileStatisticText& text) {
    _lines[statisticName] = text;
    return text;
}

void PlayerProfileInfo::SetStatisticTextState() const {
    for (const auto& [name, text] : _lines)
        text->SetState(LevelManager::level() >= PlayerProfileManager::GetStatisticUnlockLevel(name));
}

// --- Basic

PlayerProfileInfo& PlayerProfileInfoPanel::AddTo(SceneObject& page) {
    auto& panel = page.Add<PlayerProfileInfoPanel>();
    SceneObject& window = AddPicture(page, "window_wide_dusk", Box::Band(264, 132)).Object();
    PlayerProfileAvatarPanel::AddTo(window, {{236, 236}, {0, -4}}).FollowPlayer();
    AddSmallButton(window, "EditPortrait", "pencil", {140, -84}, AvatarEditButtonPress);

    SceneObject& name = AddInfoRow(page, 0, "NAME");
    panel.playerName = AddText(name, "", type::Name(60).Aligned(anchor::Left), {{440, 80}, {248, 0}, anchor::Left});
    panel.playerName->Object().SetPivot(anchor::Left);
    AddSmallButton(name, "EditName", "pencil", {344, 0}, NameEditButtonPress);

    SceneObject& level = AddInfoRow(page, 1, "");
    panel.levelText = AddText(level, "", type::Title(46).Aligned(anchor::Left), {{204, 60}, {134, 0}, anchor::Left});
    ProgressBar::AddTo(level, {{548, 44}, {114, 0}}).Object().Add<PlayerProfileProgressBar>();

    SceneObject& id = AddInfoRow(page, 2, "PLAYER ID");
    panel.playerPlayFabId = AddText(id, "", type::Name(42).Aligned(anchor::Left), {{440, 56}, {468, 0}, anchor::Left});
    AddSmallButton(id, "CopyId", "copy", {344, 0}, CopyToClipboardPlayfabIDButtonPress);
    return panel;
}

void PlayerProfileInfoPanel::Initialize() {
    PlayerProfileManager::ProfileUpdated->Add(this, &PlayerProfileInfoPanel::OnProfileUpdated);
    OnProfileUpdated();
    levelText->SetText(Format("Level {0}", LevelManager::level()));
}

void PlayerProfileInfoPanel::OnProfileUpdated() {
    SetTextOnOneLine(*playerName, PlayerProfileManager::CurrentPlayerProfile().Name(), 60);
    playerPlayFabId->SetText(PlayerId().empty() ? "-" : PlayerId());
}

// --- Gameplay

PlayerProfileInfo& PlayerProfileGameStats::AddTo(SceneObject& page) {
    auto& panel = page.Add<PlayerProfileGameStats>();
    Text& winRate = AddRoyalTile(page, "WIN RATE", 816, 0, 0, 260);
    AddPicture(winRate.Object(), "laurel_left", {{96, 152}, {-186, 0}});
    AddPicture(winRate.Object(), "laurel_right", {{96, 152}, {186, 0}});
    panel.winRateText = panel.Register("WinRate", winRate);

    auto add = [&, i = 3](const char* name, const char* caption) mutable -> Text& {
        const Vec2 centre((i % 3 - 1) * 277.5f, -102 - kTilePitch * (i / 3));
        ++i;
        return panel.Register(name, AddTile(page, caption, centre));
    };
    panel.totalGameText = add("TotalGame", "GAMES PLAYED");
    panel.gamesWonText = add("GamesWon", "GAMES WON");
    panel.gamesLostText = add("GamesLost", "GAMES LOST");
    panel.winStreakText = add("WinStreak", "WIN STREAK");
    panel.bestWinStreakText = add("BestWinStreak", "BEST STREAK");
    panel.avgHandPointsText = add("AvgHandPoints", "POINTS A ROUND");
    return panel;
}

void PlayerProfileGameStats::Initialize() {
    SetStatisticTextState();
    const int won = Count(Keys::TOTAL_WIN_COUNT_STATISTIC_KEY), lost = Count(Keys::TOTAL_LOSE_COUNT_STATISTIC_KEY);
    const double games = static_cast<double>(won) + lost;
    ShowRate(*winRateText, won, games);
    totalGameText->SeString(Format("{0:F0}", games));
    gamesWonText->SetAmount(won);
    gamesLostText->SetAmount(lost);
    winStreakText->SetAmount(Count(Keys::WIN_GAME_IN_ROW_KEY));
    bestWinStreakText->SetAmount(PlayFabManager::GetHighScoreStatistic(Keys::WIN_GAME_IN_ROW_MAX_KEY));
    if (const int rounds = Count(Keys::PLAY_ROUNDS_KEY); rounds > 0)
        avgHandPointsText->SetAmount(static_cast<double>(Count(kRoundPointsStatistic)) / rounds);
}

// --- Activity

PlayerProfileInfo& PlayerProfileActivityStats::AddTo(SceneObject& page) {
    auto& panel = page.Add<PlayerProfileActivityStats>();
    const auto addTile = [&](const char* name, const char* caption, const char* icon, float x) -> Text& {
        Text& tile = AddRoyalTile(page, caption, 400, x, 64, 220);
        AddPicture(tile.Object(), icon, {{128, 128}, {-114, 0}});
        return panel.Register(name, tile);
    };
    panel.crownPointsCollectedText = addTile("CrownPointsCollected", "CROWN POINTS", "trophy", -208);
    panel.crownCollectedText = addTile("CrownCollected", "CROWNS", "crown_gold", 208);

    panel._list = AddBox(page, "Lines");
    ScrollView& list = AddScrollList(*panel._list, {{-24, 0}, {-12, 0}, anchor::Centre, {1, 1}});
    AddScrollbar(list);
    const auto add = [&](const char* name, const char* caption) -> Text& {
        return panel.Register(name, AddLine(*list.Content(), caption, {{792, 80}}, 34));
    };
    panel.medalsCollectedText = add("MedalsCollected", "Medals collected");
    panel.challengesCompletedGameText = add("ChallengesCompletedGame", "Challenges completed");
    panel.dailyGoalsCompletedText = add("DailyGoalsCompleted", "Daily goals completed");
    panel.tourneyPointsCollectedText = add("TourneyPointsCollected", "Tournament points");
    panel.avgTourneyScoreText = add("AvgTourneyScore", "Average tournament game");
    panel.bestTourneyScoreText = add("BestTourneyScore", "Best tournament game");
    panel.tournamentsWonText = add("TournamentsWon", "Tournaments won");
    panel.tournamentsSilverMedalText = add("TournamentsSilverMedal", "Second places");
    panel.tournamentBronzeMedalsText = add("TournamentBronzeMedals", "Third places");
    panel.bestLeaderboardScoreText = add("BestLeaderboardScore", "Best leaderboard score");
    panel.avgLeaderboardScoreText = add("AvgLeaderboardScore", "Average leaderboard score");
    return panel;
}

void PlayerProfileActivityStats::Initialize() {
    SetStatisticTextState();
    if (crownPointsCollectedText->Object().ActiveSelf() || crownCollectedText->Object().ActiveSelf())
        _list->SetOffsets({}, {0, -kTilePitch});
    const Crowns crowns = GetCrownPoints();
    crownPointsCollectedText->SetAmount(crowns.points);
    crownCollectedText->SeString(crowns.text);

    const PlayFabManager::Ids challenges = PlayFabManager::CompletedChallenges();
    medalsCollectedText->SetAmount(GetTotalMedalCollected());
    const int different = static_cast<int>(std::set(challenges.begin(), challenges.end()).size());
    challengesCompletedGameText->SetAmount(different + Count(kRepeatedChallengesStatistic));

    const int points = Count(Keys::TOURNAMENT_POINTS_TOTAL), games = Count(Keys::TOURNAMENT_GAMES_COUNT),
              tournaments = Count(Keys::TOURNAMENT_COUNT);
    const auto places = [](const char* medal) {
        return Count(Format(Keys::TOURNAMENT_LEADERBOARD_PLACE_FORMAT, medal));
    };
    tourneyPointsCollectedText->SetAmount(points);
    ShowWholeAverage(*avgTourneyScoreText, points, games);
    if (games > 0)
        bestTourneyScoreText->SetAmount(PlayFabManager::GetHighScoreStatistic(Keys::TOURNAMENT_POINTS_BEST_GAME));
    tournamentsWonText->SetAmount(places("Gold"));
    tournamentsSilverMedalText->SetAmount(places("Silver"));
    tournamentBronzeMedalsText->SetAmount(places("Bronze"));
    if (tournaments > 0)
        bestLeaderboardScoreText->SetAmount(
            PlayFabManager::GetHighScoreStatistic(Keys::TOURNAMENT_POINTS_BEST_LEADERBOARD));
    const TournamentManager& current = TournamentManager::Instance();
    // Before the login nobody knows what to leave out.
    if (current.InitializationState() != EnumInitializationState::awaiting)
        ShowWholeAverage(*avgLeaderboardScoreText, std::max(0, points - current.ScoreBeforePrize()), tournaments);
}

PlayerProfileActivityStats::Crowns PlayerProfileActivityStats::GetCrownPoints() {
    const TournamentManager& tournaments = TournamentManager::Instance();
    return {tournaments.GetTotalCrownPoints(),
            Format("{0}/{1}", tournaments.GetTotalEarnedCrownsInSeason(), tournaments.GetTotalCrownsInSeason())};
}

// A league's medals are those that opened it.
int PlayerProfileActivityStats::GetTotalMedalCollected() {
    const LeagueType current = LeagueManager::LeagueOrCurrent("").type;
    int medals = LeagueManager::Info().medalCount;
    for (const League& league : LeagueManager::LeagueDefinitions().Leagues())
        if (LeagueManager::Compare(league.type, current) <= 0) medals += league.medals();
    return medals;
}

// --- The league

PlayerProfileInfo& PlayerProfileLeagueStat::AddTo(SceneObject& page) {
    auto& panel = page.Add<PlayerProfileLeagueStat>();
    SceneObject& window = AddPicture(page, "window_dusk", {{508, 644}, {-306, 0}}).Object();
    AddPicture(window, "medal_large", {{350, 420}, {0, -250}, anchor::Top});
    panel.leagueText = AddText(window, "", type::Title(76).Colored(color::Paper), Box::Band(96, 552, 40));
    const auto add = [&](int row, const char* caption) -> Text& {
        return AddLine(page, caption, {{580, 149}, {270, -74.5f - 165 * row}, anchor::Top}, 44, row == 0);
    };
    panel.medalCollectedText = add(0, "Medals");
    panel.gamesPlayedText = add(1, "Games played");
    panel.winRateText = add(2, "Win rate");
    panel.bestWinRateText = add(3, "Best win rate");
    return panel;
}

void PlayerProfileLeagueStat::Initialize() {
    const League& current = LeagueManager::LeagueOrCurrent("");
    leagueText->SetPlainText(Unicode::ToUpper(current.Name()));
    if (LeagueManager::IsNextLeagueAvailable())
        medalCollectedText->SeString(
            Format("{0}/{1}", LeagueManager::Info().medalCount, LeagueManager::MedalsRequired()));

    std::optional<double> best;
    for (const League& league : LeagueManager::LeagueDefinitions().Leagues()) {
        const int won = Count(Keys::TOTAL_WIN_COUNT_LEAGUE_STATISTIC_KEY + league.id);
        const double games = static_cast<double>(won) + Count(Keys::TOTAL_LOSS_COUNT_LEAGUE_STATISTIC_KEY + league.id);
        if (games > 0) best = std::max(best.value_or(0), won / games);
        if (league.id != current.id) continue;
        gamesPlayedText->SeString(Format("{0:F0}", games));
        ShowRate(*winRateText, won, games);
    }
    if (best) bestWinRateText->SetPercent(*best);
}
