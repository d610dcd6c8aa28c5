#include "stage/table_stage.h"

#include "analytics/variable_manager.h"
#include "engine/system/json.h"
#include "engine/system/preferences.h"
#include "game/rules/hearts_rules.h"
#include "lobby/experience/player_earned_experience_view.h"
#include "round/animations/animation_manager.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_2d.h"

namespace {

constexpr int kFullHand = 13;

// The table finds it as a game that was cut off.
void SaveGame(const TableSetup& setup) {
    VariableManager::Pin("gameModeCount", "full_hearts_only");
    GameData::SetupDefaultValue();
    HeartsGameState record;
    SaveData& data = record.saveData;
    for (int seat = 0; seat < 4; ++seat) {
        PlayerContainers& saved = data.listPlayerContainers[seat];
        for (const std::string_view id : Split(setup.hands[seat], ' '))
            if (!id.empty()) saved.handContainer.emplace_back(id);
        saved.scoreOnGame = setup.gameScores[seat];
    }
    data.round = setup.round;
    data.passDirection = PassDirection{(setup.round - 1) % 4};
    data.currentPlayerIndex = setup.leader;
    if (const int held = std::ssize(data.listPlayerContainers[0].handContainer); held > 0) {
        data.trick = kFullHand - held;
        data.saveStateGame = held == kFullHand ? SaveStateGame::passState : SaveStateGame::gameState;
    }
    Preferences::SetString(SaveManager::keyHeartsGameStateSaveData, Json::From(record).Dump());
    Preferences::Flush();
}

bool IsTableAtRest() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    const auto animations = AnimationManager::Instance();
    return game && !game->IsInTransition() && !(animations && animations->HaveRunAnimation());
}

}  // namespace

void TableStage::SitDown(const TableSetup& setup) {
    _setup = setup;
    if (!setup.hands[0].empty() || setup.round > 1 || setup.gameScores != std::array<int, 4>{}) SaveGame(setup);
    GoToTable();
}

void TableStage::ComeBack(bool quitProperly) {
    if (quitProperly) {
        Restart();
    } else {
        RestartWithoutQuit();
    }
    GoToTable();
}

void TableStage::GoToTable() {
    VariableManager::Pin("gameModeCount", "full_hearts_only");
    VariableManager::Pin("gameEndScore", _setup.endScore);
    Random::Seed(_setup.seed);
    StartAtTable();
}

HeartsGame& TableStage::Game() {
    HeartsGame* game = GameInstanceManager::RunningGame();
    if (!game) throw std::runtime_error("no game is running");
    return *game;
}

std::vector<std::string> TableStage::HandOf(int seat) { return CardIDs(Game().Pawn(seat).HandContainer().Cards()); }

std::vector<std::string> TableStage::LegalCards() {
    return CardIDs(Game().Rules().GetValidChoices(Game().Pawn(0).HandContainer().Cards()));
}

Ref<SceneObject> TableStage::CardOnScreen(std::string_view id) {
    const Ref<Card2D> card = Root().GetCard2dByID(id);
    return card ? &card->Object() : nullptr;
}

Vec2 TableStage::HoldCard(std::string_view id, Vec2 byWorldUnits) {
    const Vec2 grip = PointOnCard(id), finger = grip + byWorldUnits * Screen::PixelsPerUnit();
    Input::PointerDown(grip);
    Input::PointerMove(finger);
    Frames();
    return finger;
}

bool TableStage::IsTimeToPass() const { return IsTableAtRest() && Game().IsPassActiveState() && Shows("PASS 0/3"); }

bool TableStage::IsTimeToPlay() {
    return IsTableAtRest() && Game().IsPlayersTurn() && Root().isUserStepMove &&
           Game().Pawn(0).PlayContainer().Cards().empty() && Game().PlayCardCommands().empty();
}

bool TableStage::IsRoundOver() { return Game().HasDealt() && Game().AreHandsEmpty() && Game().IsRoundActiveState(); }

void TableStage::Await(std::string_view what, const std::function<bool()>& condition, double seconds) {
    if (WaitUntil(condition, seconds)) return;
    throw std::runtime_error(Format("waited in vain for {0}, in round {1} after {2} tricks; on screen: {3}", what,
                                    Game().CurrentRound(), Game().CurrentTrick(), Join(Texts(), " | ")));
}

void TableStage::PassThreeCards(std::vector<std::string> ids) {
    Await("the pass", [this] { return IsTimeToPass(); });
    if (ids.empty()) ids = HandOf(0);
    for (int i = 0; i < 3; ++i) {
        Tap(CardOnScreen(ids.at(i)));
        Wait(0.2);
    }
    Tap("PASS 3/3");
    Await("the passed cards", [] { return !Game().IsPassActiveState(); });
}

std::string TableStage::PlayCard(std::string id, By how) {
    Await("my turn", IsTimeToPlay);
    Wait(0.3);
    if (id.empty()) id = LegalCards().at(0);
    if (how == By::Tap) {
        Tap(CardOnScreen(id));
    } else {
        Drag(CardOnScreen(id), {0, 420});
    }
    Await(
        id + " to be played", [&] { return std::ranges::count(HandOf(0), id) == 0; }, 5);
    return id;
}

void TableStage::PlayRound(By how) {
    while (true) {
        Await("something to do", [this] { return IsTimeToPlay() || IsRoundOver() || IsTimeToPass(); });
        if (IsRoundOver()) return;
        if (IsTimeToPlay()) {
            PlayCard({}, how);
        } else {
            PassThreeCards();
        }
    }
}

void TableStage::ContinueToNextRound() {
    const int round = Game().CurrentRound();
    Await("the score board", [this] { return CanTap("CONTINUE"); });
    Tap("CONTINUE");
    Await("the next round", [round] { return Game().CurrentRound() > round && !Game().AreHandsEmpty(); });
}

void TableStage::PlayToGameEnd(By how) {
    while (true) {
        PlayRound(how);
        Await("the round's end", [this] { return Game().IsGameOver() || CanTap("CONTINUE"); });
        if (Game().IsGameOver()) return;
        ContinueToNextRound();
    }
}

void TableStage::GoOnToPodium() {
    const auto next = [this] { return TapPoint(CanTap("COLLECT") ? "COLLECT" : "CONTINUE"); };
    const auto rewarding = [] { return bool(SceneObject::Find<PlayerEarnedExperienceView>()); };
    Await("the experience", rewarding);
    while (rewarding()) {
        Await("a way on", [&] { return !rewarding() || next(); });
        if (rewarding()) TapAt(*next());
        Wait(0.3);
    }
    Await("the podium", [this] { return CanTap("PLAY AGAIN") || CanTap("CONTINUE"); });
}
