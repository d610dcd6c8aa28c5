/*
 * Holds one record of the game in memory and mirrors it as JSON text under a single preferences
 * key, so that play can be resumed. Loading goes through Parse, which sorts, repairs and checks a
 * record before anyone may use it; if it refuses, LoadStateGame starts a new one. Most changes go
 * through Write, which alters the record and then calls SaveDataGame, where it is decided whether
 * and how much is stored. SetHeartsBroken and UpdatePlayerCardsInHandOnEndLvl alter only the
 * record and leave storing to a later call.
 */
#include "game/model/save_manager.h"

#include "analytics/variable_getters.h"
#include "backend/account_keys.h"
#include "engine/system/json.h"
#include "engine/system/preferences.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/so_controller.h"

namespace {

using Bus = Hearts::NotificationManager;

constexpr int kSeats = 4, kTricks = 13;

int RunningTrick() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    return game ? game->CurrentTrick() : 0;
}

template <class T>
bool IsBetween(T value, T least, T most) {
    return least <= value && value <= most;
}

// Reads the front seat, so the number of seats has to be checked before. That seat's hand sets the
// size for the others: 7, 7, 7 and 6 cards are refused, as in the middle of a trick. While
// passing, the size must be exactly 13. A currentPlayerIndex of -1, as ClearRoundData leaves it,
// is refused as well.
bool HoldsADeal(const SaveData& data) {
    const int held = static_cast<int>(data.listPlayerContainers.front().handContainer.size());
    if (!IsBetween(held, data.saveStateGame == SaveStateGame::passState ? kTricks : 1, kTricks)) return false;
    const auto known = [](const std::string& id) { return CardCatalog::Find(id) != nullptr; };
    return IsBetween(data.currentPlayerIndex, 0, kSeats - 1) &&
           std::ranges::all_of(data.listPlayerContainers, [&](const PlayerContainers& seat) {
               return std::ssize(seat.handContainer) == held && std::ranges::all_of(seat.handContainer, known) &&
                      std::ranges::all_of(seat.tricksContainer, known);
           });
}

// Far beyond any game, and far from overflowing.
bool HasPossibleNumbers(const SaveData& data) {
    constexpr int kMostRounds = 10'000, kMostPoints = 1'000'000, kMostSeconds = 1'000'000'000;
    const auto arePoints = [&](const PlayerContainers& seat) {
        return IsBetween(seat.scoreOnRound, -kMostPoints, kMostPoints) &&
               IsBetween(seat.scoreOnGame, -kMostPoints, kMostPoints);
    };
    return IsBetween(data.round, 1, kMostRounds) && IsBetween(data.shotTheMoonCount, 0, kMostRounds) &&
           IsBetween(data.gameTime, 0, kMostSeconds) && IsBetween(data.roundTime, 0, kMostSeconds) &&
           std::ranges::all_of(data.listPlayerContainers, arePoints);
}

bool CanBePlayedOn(const SaveData& data) {
    if (std::ssize(data.listPlayerContainers) != kSeats) return false;
    // The list is sorted by now, so this proves that each place occurs exactly once: places 0, 1,
    // 1, 3 fail at index 2. Other methods rely on it when they use a seat number as an index.
    for (int seat = 0; seat < kSeats; ++seat)
        if (data.listPlayerContainers[seat].placePlayerOnTable != PlacePlayerOnTable{seat}) return false;
    // These tests compare enum values by their order, so moving an enumerator changes which
    // records are accepted.
    if (!HasPossibleNumbers(data) || !IsBetween(data.trick, 0, kTricks) ||
        !IsBetween(data.passDirection, PassDirection::Left, PassDirection::None) ||
        !IsBetween(data.saveStateGame, SaveStateGame::none, SaveStateGame::gameScoreState))
        return false;
    // Cards matter only from passState to gameState. In the other states a record is accepted
    // whatever its hands hold.
    return !IsBetween(data.saveStateGame, SaveStateGame::passState, SaveStateGame::gameState) || HoldsADeal(data);
}

std::optional<HeartsGameState> Parse(const std::string& text) {
    // Having no saved game is normal and gives no warning, unlike a text that can't be used.
    if (text.empty()) return std::nullopt;
    try {
        auto record = Json::Parse(text).As<HeartsGameState>();
        std::ranges::sort(record.saveData.listPlayerContainers, {}, &PlayerContainers::placePlayerOnTable);
        // The repair has to come first: it may take cards out of the won piles, and it alone
        // notices a card that is held twice. Only JsonError is caught below, so other exceptions
        // reach the caller.
        if (record.BandAidFixDupeTrickCards() && CanBePlayedOn(record.saveData)) return record;
        Log::Warning("The saved game can't be played on.");
    } catch (const JsonError& error) {
        Log::Warning(Format("The saved game can't be read: {0}", error.what()));
    }
    return std::nullopt;
}

const AccountKeys accountKeys({SaveManager::keyHeartsGameStateSaveData});

void Store(std::string text) {
    Preferences::SetString(SaveManager::keyHeartsGameStateSaveData, std::move(text));
    // Flushed with each store, so that the text doesn't wait in memory for a later write.
    Preferences::Flush();
}

// Seat is deduced with or without const, so this one lookup serves both the setter and the getter.
// The list is returned by reference, which lets the setter assign to it.
template <class Seat>
auto& ListOf(Seat& seat, TypeContainer type) {
    if (type == TypeContainer::handContainer) return seat.handContainer;
    if (type == TypeContainer::tricksContainer) return seat.tricksContainer;
    throw std::invalid_argument("only hands and won cards are saved");
}

}  // namespace

void PlayerContainers::SetContainerByType(TypeContainer type, std::vector<std::string> cardsId) {
    ListOf(*this, type) = std::move(cardsId);
}

const std::vector<std::string>& PlayerContainers::GetContainerByType(TypeContainer type) const {
    return ListOf(*this, type);
}

// The quoted names here and in the other Describe methods are the keys of the stored text. If one
// is renamed, it no longer matches the games that players have already stored.
void PlayerContainers::Describe(JsonFields& fields) {
    fields("placePlayerOnTable", placePlayerOnTable)("handContainer", handContainer);
    fields("scoreOnRound", scoreOnRound)("scoreOnGame", scoreOnGame);
    fields("takedQueenSpades", takedQueenSpades)("tricksContainer", tricksContainer);
}

void SaveData::Describe(JsonFields& fields) {
    fields("leagueId", leagueId)("gameModeName", gameModeName)("gameModeCount", gameModeCount);
    fields("round", round)("trick", trick)("isHeartsBroken", isHeartsBroken);
    fields("shotTheMoon", shotTheMoon)("shotTheMoonCount", shotTheMoonCount);
    fields("currentPlayerIndex", currentPlayerIndex)("saveStateGame", saveStateGame)("passDirection", passDirection);
    fields("listPlayerContainers", listPlayerContainers)("gameTime", gameTime)("roundTime", roundTime);
}

// A new record takes its league and mode from the current play request, which therefore has to be
// set before the record is made.
HeartsGameState::HeartsGameState() {
    AddPlayerContainers();
    const GameInfoForPlay& request = *GameData::currentGameInfoForPlay;
    saveData.leagueId = request.leagueId;
    saveData.gameModeName = request.gameModeName;
    saveData.gameModeCount = request.gameModeCount;
}

void HeartsGameState::Describe(JsonFields& fields) { fields("saveData", saveData, JsonFields::Required); }

void HeartsGameState::AddPlayerContainers() {
    saveData.listPlayerContainers.clear();
    // Seat n is put at index n, the same order that Parse establishes by sorting.
    for (int seat = 0; seat < kSeats; ++seat) saveData.listPlayerContainers.push_back({PlacePlayerOnTable{seat}});
}

// Hands, round, trick, game scores and shotTheMoonCount stay as they are; the caller has to
// replace those that the next round changes.
void HeartsGameState::ClearRoundData() {
    Log::Info("ClearRoundData");
    for (PlayerContainers& seat : saveData.listPlayerContainers) {
        seat.scoreOnRound = 0;
        seat.takedQueenSpades = false;
        seat.tricksContainer.clear();
    }
    saveData.isHeartsBroken = saveData.shotTheMoon = false;
    saveData.currentPlayerIndex = -1;
}

PlayerContainers& HeartsGameState::GetPlayerContainersByPlacePlayer(PlacePlayerOnTable place) {
    return saveData.listPlayerContainers.at(static_cast<int>(place));
}

// A card held twice can't be repaired, so the answer is false and Parse drops the record. A card
// both held and won is taken to be still in hand: with QS in seat 0's hand and in seat 2's won
// cards, seat 2 loses it and the answer stays true. The won cards are filtered in a second pass
// because held must first cover all four hands.
bool HeartsGameState::BandAidFixDupeTrickCards() {
    std::set<std::string> held;
    bool sound = true;
    for (const PlayerContainers& seat : saveData.listPlayerContainers) {
        for (const std::string& id : seat.handContainer) {
            if (held.insert(id).second) continue;
            Log::Error(
                "BandAidFix for Dupe Cards found a duplicated play card in two different hand containers! Card: " + id);
            sound = false;
        }
    }
    for (PlayerContainers& seat : saveData.listPlayerContainers)
        std::erase_if(seat.tricksContainer, [&](const std::string& id) { return held.contains(id); });
    return sound;
}

int HeartsGameState::GetPlayerScore() const {
    const PlayerContainers& human = saveData.listPlayerContainers.at(HeartsGame::HumanPlayerIndex);
    return human.scoreOnRound + human.scoreOnGame;
}

SaveManager& SaveManager::Current() {
    static Global<SaveManager> withoutRecord;
    return *inst ? **inst : *withoutRecord;
}

std::string SaveManager::GetJson() { return Preferences::GetString(keyHeartsGameStateSaveData); }

// Parses the stored text rather than the record in memory, so changes that haven't been stored
// don't show. An unusable text gives the default info, and an empty mode name or count is replaced
// by its default.
SaveGameShortInfo SaveManager::GetSaveGameShortInfo() {
    const auto record = Parse(GetJson());
    if (!record) return {};
    const SaveData& data = record->saveData;
    return {.haveSaveData = true,
            .gameModeCount = data.gameModeCount.empty() ? AB_gameModeCount::full_hearts_only : data.gameModeCount,
            .gameModeName = data.gameModeName.empty() ? AB_gameModeCount::play_hearts : data.gameModeName,
            .leagueId = data.leagueId,
            .playerScore = record->GetPlayerScore()};
}

void SaveManager::ClearGameInfoStatic() {
    Log::Info("ClearGameInfo");
    SaveManager& manager = Current();
    // With the record gone, later setters have no effect until LoadStateGame creates another.
    manager.heartsGameState.reset();
    manager.haveSaveGame = manager.isRoundLoadState = manager.isGameLoadState = false;
    Store("");
}

// Unlike ClearGameInfoStatic, this keeps the record in memory, so the next successful store brings
// the game back. Without a record, the stored text is left alone.
void SaveManager::EraseStoredGame() {
    if (heartsGameState) Store("");
}

void SaveManager::Initialize() {
    LoadStateGame();
    // Dropping the record stops further storing, so the former account's game can't be written
    // once the account has switched.
    AccountKeys::OnSwitched->Add(this, [this] { heartsGameState.reset(); });
    Bus::AddObserverToEvent(HeartsGameEvents::SpadeQueenTakeEvent, this, &SaveManager::SetOnSpadeQueenTake);
    Bus::AddObserverToEvent(HeartsGameEvents::OnHeartsBroken, this, &SaveManager::SetOnHeartsBroken);
    Bus::AddObserverToEvent(HeartsGameEvents::OnShootTheMoon, this, &SaveManager::SetOnShootTheMoon);
}

// Afterwards there is a record in either case, and the flags tell whether it was loaded. A game
// saved in passState sets isGameLoadState but not isRoundLoadState, which needs gameState.
void SaveManager::LoadStateGame() {
    const std::string text = GetJson();
    heartsGameState = Parse(text);
    haveSaveGame = isGameLoadState = heartsGameState.has_value();
    if (haveSaveGame) {
        Log::Info("###" + text + "###");
    } else {
        heartsGameState.emplace();
    }
    isRoundLoadState = GetStateSaveGame() == SaveStateGame::gameState;
}

void SaveManager::EndResume() {
    isRoundLoadState = isGameLoadState = false;
    SetSaveStateGame(SaveStateGame::gameState);
}

// Lets the getters work without a record. The reference points into the record, so it shouldn't be
// kept across a load or a reset.
const SaveData& SaveManager::Data() const {
    static Global<HeartsGameState> newGame;
    return (heartsGameState ? *heartsGameState : *newGame).saveData;
}

const PlayerContainers& SaveManager::GetPlayerContainerById(int playerId) const {
    return Data().listPlayerContainers.at(playerId);
}

PlayerHands SaveManager::GetDictionaryCardsPlayerByTypeContainer(TypeContainer type) const {
    PlayerHands lists;
    for (int seat = 0; seat < kSeats; ++seat) lists[seat] = GetPlayerContainerById(seat).GetContainerByType(type);
    return lists;
}

// Without a record, the change isn't even called. With one, the change stays in memory even if
// SaveDataGame then declines to store it, and goes out with the next full store.
void SaveManager::Write(const std::function<void(SaveData&)>& change) {
    if (!heartsGameState) return;
    change(heartsGameState->saveData);
    SaveDataGame();
}

void SaveManager::SetSaveStateGame(SaveStateGame state) {
    // An unchanged state is skipped, which spares writing out the whole record again.
    if (state != GetStateSaveGame()) Write([&](SaveData& data) { data.saveStateGame = state; });
}

void SaveManager::SetPassDirection(PassDirection direction) {
    Write([&](SaveData& data) { data.passDirection = direction; });
}

void SaveManager::SetRound(int round) {
    Write([&](SaveData& data) { data.round = round; });
}

void SaveManager::SetTrick(int trick) {
    Write([&](SaveData& data) { data.trick = trick; });
}

void SaveManager::UpdateTurnPlayerIndex(int currentPlayerIndex) {
    Write([&](SaveData& data) { data.currentPlayerIndex = currentPlayerIndex; });
}

void SaveManager::UpdatePlayerScoreOnRound(int playerId, int score) {
    // Round scores freeze one trick before full stores end: from dontSaveTrick - 2 on here, from
    // dontSaveTrick - 1 on in SaveDataGame. An equal score is skipped to avoid a needless store.
    if (RunningTrick() >= dontSaveTrick - 2 || score == GetPlayerScoreOnRound(playerId)) return;
    Write([&](SaveData& data) { data.listPlayerContainers.at(playerId).scoreOnRound = score; });
}

void SaveManager::AddPlayerScoreOnGame(int playerId, int scoreToAdd) {
    Write([&](SaveData& data) {
        int& score = data.listPlayerContainers.at(playerId).scoreOnGame;
        // The total never drops below 0: 5 points with -26 added give 0, and the remaining -21 are
        // forgotten.
        score = std::max(0, score + scoreToAdd);
    });
}

// Needs a score for each of the four seats. Both steps share one Write, because a record stored
// between them would hold the round's points in both scores, and GetPlayerScore would count them
// twice.
void SaveManager::ClearRoundInfo(const std::vector<int>& gameScores) {
    Write([&](SaveData& data) {
        for (int seat = 0; seat < kSeats; ++seat) data.listPlayerContainers[seat].scoreOnGame = gameScores.at(seat);
        heartsGameState->ClearRoundData();
    });
}

void SaveManager::SetHeartsBroken(bool broken) {
    if (heartsGameState) heartsGameState->saveData.isHeartsBroken = broken;
}

void SaveManager::UpdatePlayerCardsInHandOnEndLvl(PlacePlayerOnTable placePlayer, TypeContainer typeContainer,
                                                  std::vector<std::string> cardsId) {
    // Nothing is stored here, because after one seat's update the hands can differ in size, say
    // 12, 13, 13 and 13, and HoldsADeal would refuse such a record on loading.
    if (!heartsGameState) return;
    heartsGameState->GetPlayerContainersByPlacePlayer(placePlayer)
        .SetContainerByType(typeContainer, std::move(cardsId));
}

// Stored only with the end of the trick: until then, a resumed game has that heart back in its hand.
void SaveManager::SetOnHeartsBroken(Sender, const HeartsBrokenEventArgs&) { SetHeartsBroken(true); }

void SaveManager::SetOnSpadeQueenTake(Sender, const SpadeQueenEventArgs& args) {
    Write([&](SaveData& data) { data.listPlayerContainers.at(args.TrickWinner).takedQueenSpades = true; });
}

void SaveManager::SetOnShootTheMoon(Sender, const ShootTheMoonEventArgs& args) {
    Write([&](SaveData& data) {
        // Replaces the round scores instead of adding to them. The winner has to be set after the
        // loop, which gives that seat the full score too. The trick limit of
        // UpdatePlayerScoreOnRound doesn't apply here, as the record is changed directly.
        for (PlayerContainers& seat : data.listPlayerContainers) seat.scoreOnRound = HeartsRules::ShootTheMoonScore;
        data.listPlayerContainers.at(args.TrickWinner).scoreOnRound = 0;
        data.shotTheMoon = true;
        ++data.shotTheMoonCount;
    });
}

void SaveManager::SaveDataGame() {
    if (!heartsGameState || !IsSaveEnabled || !SOController::inst().globalGameValue.needUpdateSave) return;
    SaveData& data = heartsGameState->saveData;
    // During play, HoldsADeal asks for at least one card in each hand. A record with empty hands
    // couldn't be loaded, so the one stored earlier is kept.
    if (data.saveStateGame == SaveStateGame::gameState && data.listPlayerContainers.front().handContainer.empty())
        return;
    if (RunningTrick() >= dontSaveTrick - 1) {
        HardSaveOnlyTrick();
        return;
    }
    // Without a table, the times already in the record are stored again.
    if (const auto root = GameHeartsManager::Instance()) {
        data.gameTime = root->roundAndGameTimer.GetGameTime();
        data.roundTime = root->roundAndGameTimer.GetRoundTime();
    }
    Store(Json::From(*heartsGameState).Dump());
}

// Works on the stored text, not on the record in memory, so hands and scores stay as they were at
// the last full store. The trick is set to the same number however far play has gone. If the
// stored text is unusable, nothing is written.
void SaveManager::HardSaveOnlyTrick() {
    auto stored = Parse(GetJson());
    if (!stored) return;
    stored->saveData.trick = dontSaveTrick - 1;
    Store(Json::From(*stored).Dump());
}

// Calls can be nested: the inner one finds saving already off, puts it back to off, and its own
// SaveDataGame returns at once, so only the outermost call stores.
void SaveManager::SaveAsOne(const Callback& change) {
    const bool wasEnabled = std::exchange(IsSaveEnabled, false);
    try {
        change();
    } catch (...) {
        // After an exception saving works again, but nothing is stored here; the changes made so
        // far remain in the record.
        IsSaveEnabled = wasEnabled;
        throw;
    }
    IsSaveEnabled = wasEnabled;
    SaveDataGame();
}

// The checkpoint passes the same checks as a stored game, and an unusable one leaves the record as
// it is. Otherwise it replaces the whole of saveData, including scores and times, and goes through
// Write to be stored.
void SaveManager::Rewind(const std::string& checkpoint) {
    auto earlier = Parse(checkpoint);
    if (earlier) Write([&](SaveData& data) { data = std::move(earlier->saveData); });
}
