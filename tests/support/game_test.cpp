#include "support/game_test.h"

#include "game/rules/hearts_rules.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"

using testing::PrintToString;

std::ostream& operator<<(std::ostream& out, const Position& p) {
    return out << Format("round {0}, trick {1}, turn {2}, broken {3}, moon {4}, points {5} + {6}\n", p.round, p.trick,
                         p.turn, p.heartsBroken, p.moonShot, PrintToString(p.gamePoints), PrintToString(p.roundPoints))
               << "hands " << PrintToString(p.hands) << "\nplayed " << PrintToString(p.played) << "\nwon "
               << PrintToString(p.won);
}

GameTest::GameTest() : model(GameInstanceManager::HeartsLocalGameData().Model()) {
    for (HeartsPlayerDataModel& player : model.players) player.controller = SeatKindTemplate("random");
    model.SetGameEndScore(1000);
}

void GameTest::DealTheMoon() {
    Preferences::SetInt("debugAlwaysBestCardsOnHand", 1);
    model.startingPassDirection = PassDirection::None;
}

void GameTest::Start() {
    _table.reset();
    roundOver = gameOver = false;
    On(HeartsGameEvents::OnRoundOverCheck, [this](const auto& args) { roundOver = args.ShouldShowRoundOverUI; });
    On(HeartsGameEvents::OnGameOverCheck, [this](const auto& args) { gameOver = args.ShouldShowGameOverUI; });
    if (!*SaveManager::inst) Spawn<SaveManager>();
    SaveManager::Current().Initialize();
    _table.emplace(model);
}

void GameTest::Resume(bool quitProperly) {
    if (quitProperly) {
        Restart();
    } else {
        RestartWithoutQuit();
    }
    Start();
}

HeartsGame& GameTest::Game() { return *GameInstanceManager::RunningGame(); }

Position GameTest::Now() {
    const HeartsGame& game = Game();
    Position now{.roundPoints = game.GetPlayerRoundPoints(),
                 .gamePoints = game.GetPlayerGamePoints(),
                 .round = game.CurrentRound(),
                 .trick = game.CurrentTrick(),
                 .turn = game.CurrentPlayerIndex(),
                 .heartsBroken = game.IsHeartsBroken(),
                 .moonShot = game.HasMoonBeenShot()};
    const auto ids = [](const CardContainer& container) {
        return std::multiset(container.CardsId().begin(), container.CardsId().end());
    };
    for (int seat = 0; seat < game.PlayerCount(); ++seat) {
        now.hands[seat] = ids(game.Pawn(seat).HandContainer());
        now.played[seat] = ids(game.Pawn(seat).PlayContainer());
        now.won[seat] = ids(game.Pawn(seat).TricksContainer());
    }
    return now;
}

GameTest::Ids GameTest::HandOf(int seat) { return CardIDs(Game().Pawn(seat).HandContainer().Cards()); }

void GameTest::PlayUntil(const std::function<bool()>& condition) {
    for (int frames = 0; !condition(); ++frames) {
        if (frames == 10'000) throw std::runtime_error("the game stands still at " + PrintToString(Now()));
        if (std::exchange(roundOver, false)) Post(HeartsGameEvents::OnRoundEndContinue);
        Frames();
    }
}

void GameTest::PlayUntilTrick(int round, int trick) {
    PlayUntil(
        [&] { return Game().CurrentRound() == round && Game().CurrentTrick() == trick && Game().IsPlayActiveState(); });
}

void GameTest::Select(const Ids& cardIDs) {
    Game().Pawn(0).HandContainer().onCardsSelected.Invoke(Game().CardsOf(cardIDs));
}

std::string GameTest::PlayLegalCard() {
    const std::string cardID = Game().Rules().GetValidChoices(Game().CardsOf(HandOf(0))).at(0)->CardID();
    Select({cardID});
    return cardID;
}
