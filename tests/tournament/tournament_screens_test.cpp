#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "lobby/lobby_view.h"
#include "lobby/promotion/scroll_rect_snap_cs.h"
#include "profile/player_profile_manager.h"
#include "services/local_network.h"
#include "stage/table_stage.h"
#include "support/heard.h"
#include "support/logged_events.h"
#include "table/game_instance_manager.h"
#include "tournament/crowns/crown_scroll.h"
#include "tournament/crowns/crown_scroll_asset.h"
#include "tournament/crowns/crown_season_dialogs.h"
#include "tournament/crowns/season_config.h"
#include "tournament/screens/leader_board_popper.h"
#include "tournament/screens/leaderboard_info_dialog.h"
#include "tournament/screens/leaderboard_items.h"
#include "tournament/screens/leaderboard_table_dialog.h"
#include "tournament/screens/lobby_entry_points.h"
#include "tournament/screens/reward_leaderboard_dialog.h"
#include "tournament/screens/ui_tournament_manager.h"
#include "tournament/tournament_popup_manager.h"
#include "tournament/tournament_stage.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/house/house.h"

namespace {

using namespace std::chrono_literals;
using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;
using testing::IsSupersetOf;

constexpr const char* kRivals = "Your rivals are computer players.";
constexpr const char* kHint = "Check out your rank and prizes!";

std::vector<std::string> TextsIn(const SceneObject& object) {
    std::vector<std::string> texts;
    for (const auto& label : object.GetAllBelow<Label>()) texts.push_back(label->PlainText());
    return texts;
}

class TournamentScreensTest : public WithTournament<TableStage> {
protected:
    // The last weekend of the winter season, and moments of its week.
    static constexpr UtcTime kFriday = std::chrono::sys_days(2027y / 2 / 26) + 12h;
    static constexpr UtcTime kThursday = kFriday - 20h, kSaturday = kFriday + 24h, kSunday = kFriday + 55h;
    static constexpr UtcTime kFinish = kFriday + 72h, kMonday = kFinish + 3h;
    static constexpr auto kWeek = 168h;

    // Shows nothing, and is over as soon as its turn comes.
    struct Probe : BaseUIPopup<BaseUIPopupData> {
        std::shared_ptr<WaitObject> ShowPopup() override { return nullptr; }
    };

    static Ref<SceneObject> Popper() { return SceneObject::FindNamed("Tournament"); }
    static Ref<SceneObject> PinnedRow() { return SceneObject::FindNamed("PlayerRow"); }
    static bool HasPromotionCard() { return bool(SceneObject::Find<TournamentPromoCardView>()); }
    static std::vector<std::string> OnPopper() { return Popper() ? TextsIn(*Popper()) : std::vector<std::string>(); }
    static int Gems() { return PlayFabManager::CoinBalance(); }

    void Arrive(UtcTime time, int level = 5) {
        Clock::SetUtcNow(time);
        StartAs({.level = level, .items = {{"unlock.Redeal", 1}, {"unlock.PointBlocker", 1}}});
        Wait(0.6);
    }
    void Return(UtcTime time) {
        Clock::SetUtcNow(time);
        RestartWithoutQuit();
        StartLoggedIn();
        Wait(0.6);
    }
    void ArriveWithScore(int score, UtcTime time) {
        Arrive(kSaturday);
        FinishGameWorth(score);
        Return(time);
    }

    void FinishGame() {
        Await("the table", [] { return !SceneObject::Find<LobbyView>() && GameInstanceManager::RunningGame(); });
        Await("the pass", [this] { return IsTimeToPass(); });
        PlayToGameEnd();
        GoOnToPodium();
        Tap("LOBBY");
        Await("the lobby", [] { return bool(SceneObject::Find<LobbyView>()); });
    }

    void SaveInEveryShape(const std::string& name) {
        for (const Vec2 window : {k4By3, k20By9, k16By9}) {
            SetWindow(window);
            Frames(3);
            SavePicture(Format("{0}_{1}", name, window.x));
        }
    }

    void PutChallengeOff() {
        ASSERT_TRUE(WaitFor("CHALLENGE"));
        Wait(0.5);
        GoBack();
    }
    void OpenTable() {
        Tap(Popper());
        ASSERT_TRUE(WaitFor("PRIZES"));
        Wait(0.6);
    }
    testing::AssertionResult QueueGoesOn() {
        PopupManager::Instance()->ShowPopup(std::make_shared<Probe>());
        const bool emptied = WaitUntil([this] { return !PopupManager::IsAnyPopupInQueue() && CanTap("PLAY"); }, 5);
        return testing::AssertionResult(emptied) << "on screen: " << Join(Texts(), ", ");
    }
};

TEST_F(TournamentScreensTest, AWeekIsPlayedByTapsFromTheAnnouncementToThePrizeAndTheNextSeason) {
    SetVariable("gameEndScore_Quick", 1);
    Arrive(kThursday);
    EXPECT_FALSE(HasPromotionCard());
    Tap(Popper());
    EXPECT_TRUE(
        WaitFor("The Weekend Tournament is starting soon.   The earlier you join, the more competitive you will be!"));
    EXPECT_TRUE(Shows(kRivals));
    Tap("Tap to close");
    EXPECT_TRUE(QueueGoesOn());

    MoveClockTo(kFriday + 2min);
    EXPECT_TRUE(Shows("Complete a game to join the weekend tournament   and begin your Crown Collection!"));
    EXPECT_THAT(OnPopper(), ElementsAre("NEW"));
    EXPECT_TRUE(HasPromotionCard());
    Tap("PLAY");
    FinishGame();

    ASSERT_TRUE(WaitFor("WELCOME GIFT"));
    const int gemsBeforeGift = Gems();
    Tap("COLLECT");
    ASSERT_TRUE(WaitFor(kHint));
    EXPECT_EQ(Gems(), gemsBeforeGift + 5);
    Wait(0.6);
    SaveInEveryShape("tournament_hint");
    OpenTable();
    EXPECT_FALSE(Shows(kHint));
    EXPECT_TRUE(Shows(kRivals));
    const int firstScore = Tournaments().PlayerScoreInTournmanet();
    EXPECT_THAT(TextsIn(*PinnedRow()), testing::Contains(ToText(firstScore)));
    GoBack();
    EXPECT_TRUE(QueueGoesOn());

    Tap(SceneObject::Find<ScrollRectSnapCs>()->CurrentCard());
    FinishGame();
    PutChallengeOff();  // no second gift keeps it out
    EXPECT_TRUE(QueueGoesOn());
    SaveInEveryShape("tournament_lobby");
    const int score = firstScore + Tournaments().LastAddedScoreInTournmanet() + 300;
    FinishGameWorth(300);  // games of one round don't reach a prize
    const int placeOnFriday = Tournaments().PlayerTempPosition();
    EXPECT_THAT(OnPopper(), testing::Contains(ToText(placeOnFriday)));

    MoveClockTo(kFinish - 30min);
    EXPECT_FALSE(HasPromotionCard());
    OpenTable();
    const int place = Tournaments().PlayerTempPosition();
    EXPECT_GT(place, placeOnFriday) << "the rivals have played on";
    EXPECT_THAT(TextsIn(*PinnedRow()), IsSupersetOf({ToText(place), ToText(score)}));
    const std::vector<std::string> promised = TextsIn(*PinnedRow());

    Tap("Tap to close");

    MoveClockTo(kFinish + 1s);
    EXPECT_THAT(OnPopper(), ElementsAre(ToText(place), "FINISHED"));
    const int gems = Gems();
    const int prize = std::stoi(Tournaments().PlayerTournmanetReward());
    const int crownPoints = UITournamentManager::CrownPointsOfFinalPlace();
    ASSERT_GT(crownPoints, 0);
    EXPECT_THAT(promised, IsSupersetOf({ToText(prize), ToText(crownPoints)}));
    const LoggedEvents events;
    Tap(Popper());
    ASSERT_TRUE(WaitFor(Format("You placed {0} of 50! Collect your prizes!", place)));
    Tap("COLLECT");
    ASSERT_TRUE(WaitFor("SEASON OVER"));
    EXPECT_EQ(events.Count("season_Crown_Result"), 1);
    Tap("CONTINUE");
    Tap("Tap to close");
    EXPECT_TRUE(QueueGoesOn());
    EXPECT_FALSE(Popper());
    EXPECT_EQ(Gems(), gems + prize);
    EXPECT_EQ(Tournaments().CrownPoints(), crownPoints);

    MoveClockTo(kThursday + kWeek);
    EXPECT_TRUE(Popper());

    Return(kSaturday + kWeek);
    EXPECT_EQ(Gems(), gems + prize);
    EXPECT_EQ(Tournaments().CrownPoints(), 0);
    EXPECT_TRUE(WaitFor("The new Crown Season has started! Complete in the weekend tournament to earn Crowns!"));
    Tap("Tap to close");
    PutChallengeOff();
    Tap("SEASON");
    ASSERT_TRUE(WaitFor("BLOSSOM SEASON"));
    EXPECT_TRUE(Shows("Mar-Jun"));
    EXPECT_TRUE(Shows("The Weekend Tournament ends in"));
    const SceneObject& winter = ObjectWith("Winter 2026")->GetAbove<UISeasonItem>()->Object();
    EXPECT_THAT(TextsIn(winter), testing::Contains("FINISHED"));
    const Sprite crown = CrownScrollAsset::Get().GetCrownSpriteBylevel(UITournamentManager::CrownLevel(crownPoints));
    EXPECT_TRUE(std::ranges::any_of(winter.GetAllBelow<Image>(), [&](auto& image) { return image->sprite == crown; }));
    Wait(0.6);
    SavePicture("tournament_seasons");
    GoBack();
    EXPECT_TRUE(QueueGoesOn());
}

TEST_F(TournamentScreensTest, ThePopperIsLockedFromLevelThreeAndOpensWithLevelFive) {
    Arrive(kSaturday, 2);
    EXPECT_FALSE(Popper());

    PlayFabManager::UpdateExperience(3, 0);
    NotificationManager::PostNotification("LevelUpdated");
    Running().SetPaused(true);
    Running().SetPaused(false);
    EXPECT_THAT(OnPopper(), ElementsAre("LVL 5"));
    Tap(Popper());
    EXPECT_TRUE(WaitFor("Reach level 5 to join!", 1));
    EXPECT_TRUE(WaitUntilGone("Reach level 5 to join!", 3.1));

    PlayFabManager::UpdateExperience(5, 0);
    NotificationManager::PostNotification("LevelUpdated");
    Wait(0.2);
    EXPECT_THAT(OnPopper(), ElementsAre("NEW"));
    EXPECT_TRUE(HasPromotionCard());
    EXPECT_TRUE(WaitFor("WEEKEND TOURNAMENT"));
}

TEST_F(TournamentScreensTest, TheLockedPopperGoesWhenJoiningCloses) {
    Arrive(kFinish - 2h, 4);
    EXPECT_THAT(OnPopper(), ElementsAre("LVL 5"));
    Clock::SetUtcNow(kFinish - 59min);
    Frames(2);
    EXPECT_FALSE(Popper());
}

TEST_F(TournamentScreensTest, ThePrizeThatIsShownIsPaidOnceHoweverOftenItIsTapped) {
    ArriveWithScore(9000, kThursday + kWeek);
    ASSERT_TRUE(WaitFor("#1"));
    const int gems = Gems();
    EXPECT_THAT(TextsIn((*RewardLeaderboardDialog::main)->Object()), IsSupersetOf({"40", "100"}));
    EXPECT_FALSE(Shows("Tap to close"));

    const Heard heard;
    const Vec2 collect = PointOn(ObjectWith("COLLECT"));
    for (int tap = 0; tap < 3; ++tap) TapAt(collect);
    ASSERT_TRUE(WaitFor("SEASON OVER"));
    EXPECT_EQ(std::ranges::count_if(heard.sounds, [](auto& sound) { return sound.path.starts_with("sounds/crown"); }),
              3);
    EXPECT_THAT(TextsIn((*CrownProgressPoint::Instance)->Object()), ElementsAre("100"));
    Tap("CONTINUE");
    Tap("Tap to close");
    EXPECT_TRUE(QueueGoesOn());
    EXPECT_EQ(Gems(), gems + 40);
    EXPECT_THAT(OnPopper(), ElementsAre(testing::StartsWith("20:0"))) << "it counts down to the next start";
}

TEST_F(TournamentScreensTest, AKillWhileThePrizeIsOnScreenNeitherLosesNorDoublesIt) {
    ArriveWithScore(9000, kSunday);
    const int gems = Gems();
    MoveClockTo(kMonday);
    Tap(Popper());
    Await("the prize", [] { return bool(*RewardLeaderboardDialog::main); });
    for (int run = 0; run < 2; ++run) Return(kMonday);
    EXPECT_EQ(Gems(), gems + 40);
    EXPECT_EQ(Tournaments().CrownPoints(), 100);
    EXPECT_TRUE(QueueGoesOn());
}

TEST_F(TournamentScreensTest, TheTableMayBeClosedWhileTheCrownsStillFly) {
    ArriveWithScore(9000, kMonday);
    Tap("COLLECT");
    Tap("Tap to close");
    ASSERT_TRUE(WaitFor("SEASON OVER", 1));
    Tap("CONTINUE");
    EXPECT_TRUE(QueueGoesOn());
    Tap("SEASON");
    ASSERT_TRUE(WaitFor("The next Weekend Tournament will start in"));
    for (int look = 0; look < 10; ++look) {
        EXPECT_THAT(TextsIn((*CrownProgressPoint::Instance)->Object()), ElementsAre("100"));
        Wait(0.2);
    }
    Tap(SceneObject::FindNamed("CloseButton"));
    EXPECT_TRUE(QueueGoesOn());
}

TEST_F(TournamentScreensTest, TheSeasonsEndAlsoReachesWhoeverCollectsInTheNextOne) {
    ArriveWithScore(9000, kSaturday + kWeek);
    Tap("COLLECT");
    ASSERT_TRUE(WaitFor("SEASON OVER"));
    Tap("CONTINUE");
    Tap("Tap to close");
    EXPECT_TRUE(WaitFor("The new Crown Season has started! Complete in the weekend tournament to earn Crowns!"));
    EXPECT_FALSE(Shows("SEASON OVER"));
}

TEST_F(TournamentScreensTest, TheLastPlaceWinsNothingAlsoAfterThreeYears) {
    ArriveWithScore(1, kMonday + 156 * kWeek);
    const int gems = Gems();
    ASSERT_TRUE(WaitFor("You placed 50 of 50!"));
    Tap("CLOSE");
    Tap("Tap to close");
    EXPECT_TRUE(QueueGoesOn());
    EXPECT_FALSE(Popper());
    EXPECT_EQ(Gems(), gems);
}

TEST_F(TournamentScreensTest, WithoutCrownsTheRulesComeFirstAndThePrizeIsGems) {
    SetVariable("tournamentCrownConfigId", "Default");
    ArriveWithScore(9000, kSunday);
    EXPECT_FALSE(Shows("SEASON"));
    Tap(Popper());
    ASSERT_TRUE(WaitFor("PLAY AT THE WEEKEND"));
    for (const char* arrow : {"arrow_right", "arrow_left", "arrow_right", "arrow_right"}) {
        Wait(0.6);
        GoBack();
        EXPECT_FALSE(CanTap("CLOSE"));
        Tap(SceneObject::FindNamed(arrow));
    }
    Wait(0.6);
    Tap(SceneObject::FindNamed("arrow_left"));
    EXPECT_TRUE(WaitFor("EARN POINTS"));
    Tap("CLOSE");
    ASSERT_TRUE(WaitFor("PRIZES"));
    Wait(0.6);
    SavePicture("tournament_without_crowns");
    GoBack();
    OpenTable();

    const int gems = Gems();
    MoveClockTo(kMonday);  // which closes the open table, and brings the result
    EXPECT_TRUE(WaitFor("Your place is 1 of 50!   Collect your prize!"));
    Tap("COLLECT");
    Wait(3);
    Tap("Tap to close");
    EXPECT_TRUE(QueueGoesOn());
    EXPECT_EQ(Gems(), gems + 40);
}

TEST_F(TournamentScreensTest, ThePopperWaitsForTheScoresAcrossMidnightAndTellsWhenItIsOffline) {
    ArriveWithScore(500, kSunday);
    LocalNetwork::SetCondition("cloud", Condition::Silent);
    MoveClockTo(kFinish + 11h + 58min);
    ASSERT_TRUE(WaitFor("SCORES"));
    EXPECT_EQ(LeaderBoardPopper::WaitDateTime(), kFinish + 12h + 3min);
    Tap(Popper());
    EXPECT_TRUE(WaitFor("Results in", 1));

    LocalNetwork::SetCondition(Condition::Offline);
    Await("the offline look", [] { return bool(SceneObject::FindNamed("wifi_off")); });
    Tap(Popper());
    Wait(0.6);
    EXPECT_FALSE(CanTap("PLAY"));
    GoBack();

    LocalNetwork::SetCondition(Condition::Working);
    EXPECT_TRUE(WaitFor("FINISHED", 60));
    TakeErrors();
}

TEST_F(TournamentScreensTest, EveryWayOutLetsTheQueueGoOn) {
    const auto pushAside = [] { PopupManager::ShowPopupWithPreviousClosing(std::make_shared<Probe>()); };
    const std::function<void()> waysOut[] = {
        [this] { GoBack(); },
        [this] {
            TapAt({20, 540});
        },
        [this] { Tap("Tap to close"); },
        [] { SceneObject::Find<TournamentDialog>()->Object().Destroy(); },
    };
    const auto tryAll = [&] {
        for (const auto& leave : waysOut) {
            Tap(Popper());
            ASSERT_TRUE(WaitFor(kRivals));
            Wait(0.6);
            leave();
            EXPECT_TRUE(QueueGoesOn()) << "way " << &leave - waysOut;
            EXPECT_FALSE(*LeaderboardInfoDialog::isPopupActive);
        }
    };

    Arrive(kThursday);
    tryAll();
    MoveClockTo(kSaturday);
    ASSERT_TRUE(*LeaderboardInfoDialog::isPopupActive);
    pushAside();
    EXPECT_TRUE(QueueGoesOn());

    FinishGameWorth(500);
    Return(kSunday);
    tryAll();
}

TEST_F(TournamentScreensTest, TheGiftKeepsOtherPopupsOutOfOneVisitOnly) {
    Arrive(kSaturday);
    Tap("Tap to close");
    FinishGameWorth(50);
    const auto popup = std::make_shared<TournamentPopupManager>();
    for (const bool giftIsDue : {true, false}) {
        popup->CheckIsCanBeShown(*PopupManager::Instance());
        EXPECT_EQ(popup->IsMainPriority(), giftIsDue);
        PopupManager::Instance()->StartQueuePopup();
        Wait(0.5);
        EXPECT_EQ(CanTap("COLLECT"), giftIsDue);
        PopupManager::ShowPopupWithPreviousClosing(std::make_shared<Probe>());
        EXPECT_TRUE(QueueGoesOn());
    }
}

TEST_F(TournamentScreensTest, AnOpenAnnouncementTurnsIntoTheIntro) {
    Arrive(kThursday);
    Tap(Popper());
    MoveClockTo(kFriday + 2min);
    EXPECT_TRUE(Shows("2D:22H"));
    EXPECT_TRUE(CanTap("PLAY"));
    GoBack();
    EXPECT_TRUE(WaitUntilGone(kRivals, 1));
    EXPECT_TRUE(QueueGoesOn());
}

TEST_F(TournamentScreensTest, WhoeverHasntJoinedIsShownHowLongThatIsPossible) {
    const auto onCard = [] { return TextsIn(SceneObject::Find<TournamentPromoCardView>()->Object()); };
    const auto hours = [](const char* text) { return testing::Contains(testing::StartsWith(text)); };
    Arrive(kFinish - 3h);
    ASSERT_TRUE(CanTap("PLAY"));
    EXPECT_THAT(TextsIn(SceneObject::Find<LeaderboardInfoDialog>()->Object()), hours("1:59:"));
    EXPECT_THAT(onCard(), hours("1:59:"));
    Tap("Tap to close");
    FinishGameWorth(50);
    EXPECT_THAT(onCard(), hours("2:59:"));
}

TEST_F(TournamentScreensTest, AnOpenInvitationGoesWhenJoiningCloses) {
    Arrive(kFinish - 2h);
    ASSERT_TRUE(Shows(kRivals));
    MoveClockTo(kFinish - 59min);
    EXPECT_TRUE(QueueGoesOn());
    EXPECT_FALSE(Shows(kRivals));
}

TEST_F(TournamentScreensTest, TheSeasonsCountdownGoesOnToTheNextTournament) {
    ArriveWithScore(500, kFinish - 1min);
    Tap("SEASON");
    ASSERT_TRUE(WaitFor("The Weekend Tournament ends in"));
    MoveClockTo(kFinish + 1s);
    EXPECT_TRUE(WaitFor("The next Weekend Tournament will start in", 1));
    EXPECT_FALSE(Shows("Ready"));
}

TEST_F(TournamentScreensTest, TheGiftOfWhoeverPlaysOnIsInTheBalanceWhenTheLobbyOpens) {
    Arrive(kSaturday);
    Tap("PLAY");
    Await("the pass", [this] { return GameInstanceManager::RunningGame() && IsTimeToPass(); });
    const int gems = Gems();
    FinishGameWorth(50);
    FinishGameWorth(60);
    EXPECT_EQ(Gems(), gems);
    GoBack();
    Tap("LOBBY");
    Await("the lobby", [] { return bool(SceneObject::Find<LobbyView>()); });
    Wait(1);
    EXPECT_EQ(Gems(), gems + 5);
}

TEST_F(TournamentScreensTest, ThePinnedRowCoversThePlayersEntryOrWaitsAtTheNearerEdge) {
    ArriveWithScore(400, kSunday);
    OpenTable();
    PooledList& list = *SceneObject::Find<PooledList>();
    const int index = Tournaments().PlayerTempPosition() - 1;
    const Rect window = list.Object().WorldBounds();
    const auto pinned = [] { return PinnedRow()->WorldBounds(); };
    EXPECT_NEAR(pinned().min.y, window.min.y, 0.1);
    EXPECT_THAT(TextsIn(*list.RowOf(0)), IsSupersetOf({"1", "40", "100"}));

    list.CentreOn(index + 1);
    EXPECT_NEAR(pinned().min.y, list.RowOf(index)->WorldBounds().min.y, 0.1);
    EXPECT_EQ(TextsIn(*PinnedRow()), TextsIn(*list.RowOf(index)));

    list.CentreOn(49);
    EXPECT_NEAR(pinned().max.y, window.max.y, 0.1);
    EXPECT_THAT(TextsIn(*list.RowOf(49)), testing::SizeIs(3)) << "place, name and score, and no prizes";

    PlayerProfileManager::SetCurrentPlayerProfile({"Marjoram", {}});
    PlayerProfileManager::ProfileUpdated->Invoke();
    EXPECT_THAT(TextsIn(*PinnedRow()), testing::Contains("Marjoram"));
}

TEST_F(TournamentScreensTest, APlayerWhoIsNotListedHasNoRow) {
    Arrive(kThursday);
    LeaderboardTableDialog::Show({}, true);
    ASSERT_TRUE(WaitFor("PRIZES"));
    EXPECT_FALSE(PinnedRow());
    Wait(0.6);
    Tap("Tap to close");
    EXPECT_TRUE(QueueGoesOn());

    // The rivals alone, as the list that is kept when no new one comes.
    MoveClockTo(kSaturday);
    Tap("Tap to close");
    FinishGameWorth(400);
    auto& rows = const_cast<Tournament::Participants&>(Tournaments().PlayerData()->participants);
    std::erase_if(rows, [](const auto& row) { return row.id == PlayFabManager::PlayFabId(); });
    LocalNetwork::SetCondition("cloud", Condition::Offline);
    LeaderboardTableDialog::Show({}, true);
    ASSERT_TRUE(WaitFor("PRIZES"));
    Wait(0.6);
    EXPECT_EQ((*LeaderboardTableDialog::main)->GetItemCount(), 49);
    EXPECT_FALSE(PinnedRow());
    SaveInEveryShape("tournament_not_listed");
    TakeErrors();
}

class CrownTrackTest : public Stage {
protected:
    CrownScrollBuilder& Track(int points) {
        if (_screen) _screen->Destroy();
        _screen = SceneObject::Build("Screen", nullptr, [](SceneObject& screen) {
            house::MakeScreen(screen);
            CrownScrollBuilder::AddTo(screen, true);
        });
        (*CrownScrollBuilder::Instance)->SetupCrownPanel({100, 200, 400}, points);
        Wait(0.3);
        return **CrownScrollBuilder::Instance;
    }
    static float MarkerX() { return (*CrownProgressPoint::Instance)->Object().WorldPosition().x; }
    static float CrownX(int level) {
        return (*CrownScrollBuilder::Instance)->crownScrollItems.at(level)->Object().WorldPosition().x;
    }
    static std::string HiddenThresholds() {
        std::string hidden;
        for (const auto& crown : (*CrownScrollBuilder::Instance)->crownScrollItems)
            if (const auto label = crown->Object().GetBelow<Label>(); label->color.a == 0) hidden += label->Text();
        return hidden;
    }

    Ref<SceneObject> _screen;
};

TEST_F(CrownTrackTest, TheHeldCrownIsInTheMiddleAndTheMarkerStandsInProportion) {
    const struct {
        int points, centred;
        float markerInCrowns;
        const char* hidden;
    } cases[] = {{0, 0, -1, ""},     {50, 0, -0.5f, ""},     {100, 0, 0, "100"},
                 {300, 1, 0.5f, ""}, {392, 1, 0.96f, "400"}, {900, 2, 0, "400"}};
    for (const auto& [points, centred, markerInCrowns, hidden] : cases) {
        SCOPED_TRACE(points);
        Track(points);
        EXPECT_NEAR(CrownX(centred), 0, 0.5);
        EXPECT_NEAR(MarkerX(), markerInCrowns * (CrownX(1) - CrownX(0)), 0.5);
        EXPECT_EQ(HiddenThresholds(), hidden);
    }
}

TEST_F(CrownTrackTest, AddedPointsWinEveryCrownOnTheirWayAndEndOnce) {
    const struct {
        int from, added;
        std::vector<int> won;
        int level;
    } cases[] = {{0, 50, {}, -1}, {50, 50, {0}, 0}, {100, 350, {1, 2}, 2}, {150, 0, {}, 0}, {400, 70, {}, 2}};
    for (const auto& [from, added, expected, level] : cases) {
        SCOPED_TRACE(from);
        CrownProgressBar& bar = *Track(from).crownProgressBar;
        std::vector<int> won, ends;
        bar.OnCrownActive.Add(&bar, [&](int index) { won.push_back(index); });
        CrownProgressBar::OnCrownTaked->Add(&bar, [&](int reached) { ends.push_back(reached); });
        bar.AddCrownPoints(added, from, 1);
        Wait(7);
        EXPECT_EQ(won, expected);
        EXPECT_THAT(ends, ElementsAre(level));
        EXPECT_NEAR(CrownX(std::max(level, 0)), 0, 0.5);
        EXPECT_THAT(TextsIn((*CrownProgressPoint::Instance)->Object()), ElementsAre(ToText(from + added)));
    }
}

TEST_F(CrownTrackTest, ASeasonWithoutArtKeepsTheLastOnesAndHasNoRow) {
    const CrownScrollAsset& art = CrownScrollAsset::Get();
    for (const char* id : {"autumn_2026", "monsoon_2026"}) {
        art.ChooseBundle(id);
        EXPECT_EQ(art.GetCrownSeasonImage().Name(), "season_autumn");
    }
    EXPECT_EQ(art.GetSeasonCrownSpriteBylevel(99, "winter").Name(), "crown_15");
    EXPECT_FALSE(art.GetSeasonCrownSpriteBylevel(-1, "winter"));

    const auto row = Templates::Instantiate<UISeasonItem>(art.GetSeasonItem());
    row->SetupItem(SeasonConfig{"monsoon_2026", "Monsoon", "Rain"});
    EXPECT_FALSE(row);
}

}  // namespace
