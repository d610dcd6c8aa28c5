#include <numeric>

#include "challenges/screens/challenges_dialog.h"
#include "engine/system/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/graphic.h"
#include "game/rules/hearts_rules.h"
#include "lobby/main_menu_window.h"
#include "round/powerups/points_blocker.h"
#include "season/table_watch.h"
#include "stage/table_stage.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_2d.h"
#include "tutorial/tips_manager.h"
#include "ui/house/modal.h"

namespace {

struct Temper {
    double frameSeconds;
    double mischiefPerSecond;
    int rounds;
};

// Long frames get through many rounds cheaply; short ones reach into every animation.
constexpr Temper kTempers[] = {{0.2, 0.6, 16}, {0.2, 2, 12}, {0.1, 1, 8}, {0.2, 0.3, 16}, {0.03, 3, 4}};

// Without a step forward for so long the player behaves, and after the second span the table is wedged.
constexpr double kUnrulySeconds = 10, kWedgedSeconds = 50;

int Sum(const std::vector<int>& points) { return std::reduce(points.begin(), points.end()); }

// How far the game has come.
struct Standing {
    bool operator==(const Standing&) const = default;

    int round = 0, trick = 0;
    std::vector<int> scores;
};

// Somebody who, between sensible moves, does all that a finger and a device can do, in any phase.
class UnrulyPlayer : public TableStage, public testing::WithParamInterface<unsigned> {
protected:
    void Play() {
        options.longestGameStep = GetParam() % 2 ? 0.2 : 2;
        OwnPowerUps();
        Launch();
        while (_rounds < _temper.rounds && !HasFailure()) {
            const double stuck = _now - _lastAdvance;
            ASSERT_LT(stuck, kWedgedSeconds) << "wedged";
            if (stuck > kUnrulySeconds || !Chance(_temper.mischiefPerSecond * _temper.frameSeconds)) {
                Behave();
            } else {
                do Misbehave();
                while (Chance(0.5));
            }
            if (_leaveAt && _now > *_leaveAt) Leave();
            Step();
        }
    }

    void TearDown() override {
        if (!HasFailure()) return;
        ADD_FAILURE() << Format("at {0:F1} s in round {1} after {2} tricks; on screen: {3}\nlast done: {4}", _now,
                                _standing.round, _standing.trick, Join(Texts(), " | "),
                                Join(std::vector(_deeds.begin(), _deeds.end()), ", "));
        SavePicture(Format("unruly_{0}", GetParam()));
    }

private:
    bool Chance(double share) { return _random.Fraction() < share; }
    template <class List>
    auto AnyOf(const List& list) {
        return list[_random.Range(0, static_cast<int>(std::size(list)))];
    }
    Vec2 Anywhere() { return {_random.Range(0.0f, Screen::Width()), _random.Range(0.0f, Screen::Size().y)}; }
    void Note(std::string_view deed) {
        _deeds.push_back(Format("{0:F1} {1}", _now, deed));
        if (_deeds.size() > 25) _deeds.pop_front();
    }

    void Step() { Step(_temper.frameSeconds); }
    void Step(double seconds) {
        Running().Step(seconds);
        _tableWatch.AfterFrame();
        _now += seconds;
        // All that a player can make go wrong is to break a video off.
        EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("Video Ad")));
        WatchMenu();
        if (Shows("NEW GAME?")) _mayBeNewGame = true;
        if (*PointsBlockerPowerUpView::IsActivePointBlockerButton) _mayHaveBlocked = true;
        Watch();
    }
    // Up to three frames, or none at all.
    void Moment() {
        for (int frames = _random.Range(0, 4); frames > 0; --frames)
            Step(AnyOf(std::array{kFrame, 0.08, _temper.frameSeconds}));
    }

    void OwnPowerUps() {
        const std::vector<std::string> explained{"PU_Onboard_ReDeal"};
        PrepareAccount({.level = 4,
                        .gems = 500,
                        .items = {{"unlock.Redeal", 10}, {"unlock.PointBlocker", 10}},
                        .flags = GetParam() % 3 ? explained : std::vector<std::string>()});
        for (const auto tip : EnumValues<TipsManager::Counter>()) Preferences::DeleteKey(EnumName(tip));
        for (const char* ad : {"adManager:exitTime", "adManager:timeBeforeLastInter"}) Preferences::DeleteKey(ad);
    }

    void Launch() {
        options.seed = _random.Bits();
        RestartWithoutQuit();
        _tableWatch.Start([](const std::string& fault) { ADD_FAILURE() << fault; });
        for (const char* played : {"isTutorialGame", "skillCheckRound"}) Preferences::SetInt(played, 1);
        Start();
    }

    // What must hold.

    // A tap meant for something else can still land on a way out, when the window changes under the finger.
    void WatchMenu() {
        if (_menu || !GameHeartsManager::Instance() || !Root().mainMenuIsOpen) return;
        _menu = SceneObject::Find<WindowMainMenuViewGame>();
        if (!_menu) return;
        for (const Ref<Button>& way : {_menu->GetBtnLobby(), _menu->GetBtnForfeit()})
            way->onUsed.Add(this, [this] { _mayBeNewGame = true; });
    }

    void Watch() {
        // The way to a new table, and its first deal, aren't counted as standing still.
        const Ref<GameHeartsManager> table = GameHeartsManager::Instance();
        if (table && std::exchange(_latestTable, table) != table) _lastAdvance = _now;
        const HeartsGame* game = GameInstanceManager::RunningGame();
        if (game && game->IsGameOver()) _mayBeNewGame = true;
        if (!game || !game->IsPlayActiveState()) return;
        // By the cards: the game's own count is one ahead when it resumes with the last trick.
        int held = 0;
        for (int seat = 0; seat < 4; ++seat)
            held = std::max<int>(held, game->Pawn(seat).HandContainer().Cards().size());
        if (held == 0) return;
        const Standing now{game->CurrentRound(), 13 - held, game->GetPlayerGamePoints()};
        const bool sameTable = bool(std::exchange(_table, Root()));
        if (sameTable && (now == _standing || !game->Pawn(game->CurrentPlayerIndex()).PlayContainer().Cards().empty()))
            return;

        CheckCards(held);
        CheckScores(now);
        if (now.trick == 12 && _standing.trick == 11) ++_rounds;
        _standing = now;
        _lastAdvance = _now;
        _mayBeNewGame = _mayHaveBlocked = false;
        // Only just after a step forward, so that leaving doesn't hide a wedge.
        if (Chance(now.trick == 12 ? 0.25 : 0.025))
            _leaveAt = _now + _random.Range(0.0f, now.trick == 12 ? 25.0f : 5.0f);
    }

    static void CheckCards(int held) {
        std::multiset<std::string> ids;
        for (const Ref<PlayerPawn>& pawn : Game().LevelInfo().Players()) {
            EXPECT_EQ(std::ssize(pawn->HandContainer().Cards()), held);
            for (const CardContainer* pile :
                 std::array<const CardContainer*, 2>{&pawn->HandContainer(), &pawn->TricksContainer()})
                for (const std::string& id : pile->CardsId()) ids.insert(id);
        }
        EXPECT_EQ(ids.size(), 52u);
        EXPECT_EQ(std::ranges::adjacent_find(ids), ids.end());
    }

    void CheckScores(const Standing& now) const {
        std::vector<CardList> won;
        for (const Ref<PlayerPawn>& pawn : Game().LevelInfo().Players()) won.push_back(pawn->TricksContainer().Cards());
        if (!Game().HasMoonBeenShot()) {
            EXPECT_EQ(Game().GetPlayerRoundPoints(), Game().Rules().GetPointsForRound(won));
        }
        if (_mayBeNewGame && now == Standing{1, 0, {0, 0, 0, 0}}) return;
        if (now.round == _standing.round) {
            EXPECT_EQ(now.scores, _standing.scores);
            EXPECT_THAT(now.trick - _standing.trick, testing::AnyOf(0, 1));
        } else {
            EXPECT_EQ(std::tuple(now.round, now.trick, _standing.trick), std::tuple(_standing.round + 1, 0, 12));
            const int added = Sum(now.scores) - Sum(_standing.scores);
            const bool blocked = _mayHaveBlocked && now.scores[0] == _standing.scores[0] && (added < 26 || added == 52);
            EXPECT_TRUE(added == 26 || added == 78 || blocked) << added << " points were added";
        }
    }

    // Left alone on the player's turn, the table looks as if nothing had happened.
    void CheckScreen() {
        Note("a look");
        for (int frame = 0; frame < 8; ++frame) Step(0.2);
        // The screens change one after another, and each takes some frames.
        for (int frame = 0; frame < 20 && !TapPoint(Root().menuBtn); ++frame) Step(0.1);
        if (!IsTimeToPlay() || Root().mainMenuIsOpen || IsAnythingModalUp()) return;
        const std::vector<std::string> legal = LegalCards(), texts = Texts();
        for (const std::string& id : HandOf(0)) {
            const Ref<Card2D> card = Root().GetCard2dByID(id);
            EXPECT_TRUE(TapPoint(CardOnScreen(id))) << id;
            EXPECT_LT(CentreOf(card->Object()).y, 0.3f * Screen::Size().y) << id;
            EXPECT_EQ(card->GetStateCard(), StateCard::open) << id;
            EXPECT_EQ(card->IsDarkened(), std::ranges::count(legal, id) == 0) << id;
        }
        EXPECT_TRUE(TapPoint(Root().menuBtn));
        // The human's own name changes with a sign-in, and shows from the next game on.
        for (int seat = 1; seat < 4; ++seat)
            EXPECT_THAT(texts, testing::Contains(Game().Model().Players()[seat].DisplayName()));
        for (const char* leftover : {"PASS", "CONTINUE", "RESUME", "FORFEIT"})
            EXPECT_THAT(texts, testing::Each(testing::Not(testing::StartsWith(leftover))));
    }

    // Sensible moves.

    static bool IsAnythingModalUp() {
        return std::ranges::any_of(SceneObject::FindAll<Modal>(),
                                   [](const Ref<Modal>& modal) { return modal->IsUp(); });
    }
    static void PressBack() {
        Input::KeyDown(Key::Escape);
        Input::KeyUp(Key::Escape);
    }

    void Behave() {
        const HeartsGame* game = GameInstanceManager::RunningGame();
        // Stray taps lead to stores, offers and profiles, each with a way out of its own.
        if (IsAnythingModalUp() && Chance(0.3)) return PressBack();
        if (const auto challenge = SceneObject::Find<ChallengesDialog>())
            if (const auto point = TapPoint(challenge->GetBtnClose()->Object())) return Click(*point);
        if (!game) return LeaveLobby();
        if (*PointsBlockerPowerUpView::IsActivePointBlockerButton && !CanTap("CONTINUE"))  // its hint insists
            if (const auto point = TapPoint(SceneObject::FindNamed("PointBlockerCard"))) return Click(*point);

        if (Root().mainMenuIsOpen || !(game->IsPlayActiveState() || game->IsTrickActiveState())) {
            const auto texts = Texts();
            for (const char* text :
                 {"CANCEL", "RESUME", "PASS 3/3", "CONTINUE", "COLLECT", Chance(0.5) ? "PLAY AGAIN" : "LOBBY"})
                if (std::ranges::count(texts, text) > 0 && DoubleTap(text)) return;
        }
        if (game->IsPassActiveState() && !Shows("PASS 3/3") && !HandOf(0).empty()) {
            if (const auto point = TapPoint(CardOnScreen(AnyOf(HandOf(0))))) Click(*point);
        } else if (IsTimeToPlay()) {
            if (Chance(0.15)) return CheckScreen();
            const auto point = TapPoint(CardOnScreen(AnyOf(LegalCards())));
            if (!point) return;
            Chance(0.7) ? Click(*point) : Swipe(*point, *point + Vec2(0, 420) * Screen::PixelsPerUnit());
        }
    }

    void LeaveLobby() {
        for (const char* text : {"CANCEL", "CLOSE", "OK", "BACK", "PLAY"})
            if (DoubleTap(text)) return;
        if (const auto point = TapPoint(SceneObject::FindNamed("CloseButton"))) Click(*point);
    }

    // The finger.

    // Random taps would end most games in the menu.
    bool WouldLeave(Vec2 point) const {
        const Ref<Graphic> hit = _menu && !_mayBeNewGame ? GraphicAt(point) : nullptr;
        const Ref<Button> button = hit ? hit->Object().GetAbove<Button>() : nullptr;
        return button && (button == _menu->GetBtnLobby() || button == _menu->GetBtnForfeit());
    }

    void Click(Vec2 point) {
        if (WouldLeave(point)) return;
        Input::PointerDown(point);
        Input::PointerUp(point);
    }

    void DoubleTap(Vec2 point) {
        Click(point);
        Moment();
        Click(point);
    }

    bool DoubleTap(std::string_view text) {
        const std::optional<Vec2> point = TapPoint(text);
        if (!point || WouldLeave(*point)) return false;
        Note(text);
        DoubleTap(*point);
        return true;
    }

    void Swipe(Vec2 from, Vec2 to, const Callback& meanwhile = {}) {
        if (WouldLeave(from)) return;
        Input::PointerDown(from);
        Input::PointerMove(to);
        Step();
        if (meanwhile) meanwhile();
        Input::PointerUp(to);
    }

    Vec2 AnyCard() {
        if (!GameInstanceManager::RunningGame() || HandOf(0).empty()) return Anywhere();
        return TapPoint(CardOnScreen(AnyOf(HandOf(0)))).value_or(Anywhere());
    }

    Vec2 AnyButton() {
        const auto buttons = SceneObject::FindAll<Button>();
        return buttons.empty() ? Anywhere() : CentreOf(AnyOf(buttons)->Object());
    }

    // Mischief.

    void Misbehave() {
        if (Chance(0.2) && TryPowerUp()) return;
        const int choice = _random.Range(0, 10);
        const Vec2 point = choice < 4 ? AnyCard() : choice < 6 ? AnyButton() : Anywhere();
        if (choice > 6) {
            Disturb();
        } else if (Chance(0.5)) {
            Note(choice < 4 ? "taps on a card" : "taps");
            DoubleTap(point);
        } else {
            Note(choice < 4 ? "drag of a card" : "drag");
            Swipe(point, Chance(0.3) ? point : Anywhere() * 1.4f - Screen::Size() * 0.2f, [this] {
                while (Chance(0.5)) Disturb();
            });
        }
        Moment();
    }

    // Takes a card up, tries to leave it there, and uses it.
    bool TryPowerUp() {
        for (const char* card : {"ReDealCard", "PointBlockerCard"}) {
            const std::optional<Vec2> point = TapPoint(SceneObject::FindNamed(card));
            if (!point) continue;
            Note(card);
            Click(*point);
            Moment();
            if (Chance(0.5)) DoubleTap("CONTINUE");
            return true;
        }
        for (const std::string& text : Texts())
            if ((text == "USE" || text.starts_with("BLOCK ")) && DoubleTap(text)) return true;
        return false;
    }

    // What can also happen while a finger is down.
    void Disturb() {
        switch (_random.Range(0, 7)) {
            case 0:
                Note("resize");
                Screen::Resize(AnyOf(std::array{k4By3, k16By9, k20By9, Vec2(640, 360), Vec2(700, 900)}));
                break;
            case 1: Note("stall"); return Step(2);
            case 2: return Minimise();
            case 3: AddFinger(); break;
            case 4: break;
            default: Note("back"); PressBack();
        }
        Moment();
    }

    void AddFinger() {
        Note("second finger");
        const Vec2 point = AnyCard();
        if (!WouldLeave(point)) Input::PointerDown(point, 1);
        Moment();
        Input::PointerUp(Anywhere(), 1);
    }

    void Minimise() {
        Note("minimise");
        Input::PointerCancel();
        Running().SetFocused(false);
        Running().SetPaused(Chance(0.7));
        Moment();
        Running().SetPaused(false);
        Running().SetFocused(true);
    }

    void Leave() {
        _leaveAt.reset();
        if (Chance(0.7)) {
            Note("restart");
            if (Chance(0.5)) Running().AnnounceQuit();
            _lastAdvance = _now;
            if (Chance(0.3)) _leaveAt = _now + _random.Range(0.0f, 8.0f);
            return Launch();
        }
        _mayBeNewGame = true;
        PressBack();
        const char* way = Chance(0.5) ? "FORFEIT" : "LOBBY";
        for (int frame = 0; frame < 8; ++frame) {
            Step(0.2);
            DoubleTap(way);
            if (Chance(0.2)) Misbehave();
        }
    }

    const Temper _temper = kTempers[GetParam() % std::size(kTempers)];
    RandomSource _random{GetParam()};
    double _now = 0, _lastAdvance = 0;
    std::optional<double> _leaveAt;
    Standing _standing;
    Ref<GameHeartsManager> _table, _latestTable;
    season::TableWatch _tableWatch;
    Ref<WindowMainMenuViewGame> _menu;
    int _rounds = 0;
    bool _mayBeNewGame = true, _mayHaveBlocked = false;
    std::deque<std::string> _deeds;
};

TEST_P(UnrulyPlayer, CannotWedgeTheTable) { Play(); }

INSTANTIATE_TEST_SUITE_P(Seeds, UnrulyPlayer, testing::Range(0u, 20u));

}  // namespace
