/*
 * Runs one game of Hearts as a queue of delayed actions. Initialize must come first: it restores
 * or starts the counters, indexes the cards by id and readies the states. After that, each Update
 * either lets the state machine work or moves the queue on by one step, as CanRunNextAction
 * decides. Command groups go through commandStack, and AddAction queues work in actionQueue. The
 * controllers that AddSeat binds hand in passes and plays, which wait in two lists once the rules
 * accept them.
 */
#include "game/engine/hearts_game.h"

#include "ai/classic/classic_player.h"
#include "game/engine/hearts_states.h"
#include "game/model/player_controller.h"
#include "game/model/save_manager.h"
#include "game/rules/hearts_rules.h"
#include "round/animations/animation_manager.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/so_controller.h"
#include "table/splash_load_screen.h"
#include "table/transitions/transition_factory.h"
#include "tutorial/tips_manager.h"
#include "tutorial/tutorial_on_game_scene.h"
#include "ui/house/modal.h"

namespace {

using Bus = Hearts::NotificationManager;

// They bridge the gap between windows that follow one another.
constexpr int kFramesAfterWindow = 10;

bool IsUndoPoint(const std::shared_ptr<CommandGroup>& group) { return group->HasTag(HeartsGame::undoTag); }

// One with a content, as house::ModalScreen builds them. A raised card has none, and doesn't hold the game.
bool IsWindowUp() {
    return std::ranges::any_of(SceneObject::FindAll<Modal>(),
                               [](const Ref<Modal>& modal) { return modal->content && modal->IsUp(); });
}

// Two long frames are enough, or somebody who opens one window after another would never get to play.
int FrameWeight() {
    // Counts the frame in sixtieths of a second: 0.05 s weighs 3. The lower bound of 1 keeps the
    // countdown moving on a fast display, where a 240 Hz frame would round to 0. A half-second
    // frame would weigh 30 but is cut to 5, so a countdown from 10 takes at least two frames.
    return std::clamp(static_cast<int>(std::lround(60 * Clock::DeltaTime(TimeBase::Real))), 1, kFramesAfterWindow / 2);
}

}  // namespace

// The order must be that of eHeartsGameStates, because GetState uses the enum value as the index.
// The last class needs its :: because the member function of the same name hides it here.
HeartsGame::HeartsGame()
    : heartsGameStates{std::make_unique<GameHeartsState>(*this), std::make_unique<RoundHeartsState>(*this),
                       std::make_unique<DealHeartsState>(*this), std::make_unique<PassHeartsState>(*this),
                       std::make_unique<PlayHeartsState>(*this), std::make_unique<::TrickHeartsState>(*this)} {}

HeartsGame::~HeartsGame() = default;

void HeartsGame::Initialize(HeartsDataModel definition, ::LevelInfo& table, CardList allCards,
                            ::TransitionFactory& transitions, HeartsRules& ruleBook) {
    model = std::move(definition);
    levelInfo = table;
    cards = std::move(allCards);
    transitionFactory = &transitions;
    rules = &ruleBook;

    if (const SaveManager& save = SaveManager::Current(); save.GetIsGameLoadState()) {
        currentRound = save.GetRound();
        currentTrick = save.GetTrick();
        if (const auto root = GameHeartsManager::Instance()) root->roundAndGameTimer.SetGameTime(save.GetGameTime());
    }
    globalKnowledge = classic::WatchTable(*this);
    gameStartTime = static_cast<float>(Clock::RealTime());
    SetNeedPassDirection();
    _leagueId = GameData::currentGameInfoForPlay->leagueId;

    // Everything later finds cards by id, so a repeated id stops the game here instead of leaving
    // one card out of the deck.
    for (const Ref<Card>& card : cards)
        if (!deck.emplace(card->CardID(), card).second) throw std::invalid_argument("a second " + card->CardID());
    table.DeckContainer().Initialize();
    table.DeckContainer().AddCards(nullptr, cards, ::TransitionFactory::GetSnapTransition());

    // AddSeat returns a reference into this vector. With room for every seat set aside, adding the
    // next one can't move the earlier ones and leave such references dangling.
    playerInfos.reserve(model.players.size());
    for (const auto& state : heartsGameStates) state->Initialize();
}

void HeartsGame::SetNeedPassDirection() {
    const SaveManager& save = SaveManager::Current();
    // A round resumed after its pass must not pass again, so this test comes before the saved
    // direction is looked at. Otherwise a loaded game goes on with its saved direction and a new
    // one takes the model's.
    if (save.GetIsRoundLoadStateAndHaveSaveGame() || SOController::inst().globalGameValue.startPassDirectionNone) {
        passDirection = PassDirection::None;
    } else {
        passDirection = save.GetIsGameLoadState() ? save.GetPassDirection() : model.StartingPassDirection();
    }
}

PlayerInfo& HeartsGame::AddSeat() {
    // The number of seats made so far is the next seat's number, so seats must be added in order.
    // One more than the model has players throws at the lookup below.
    const int seat = static_cast<int>(playerInfos.size());
    const HeartsPlayerDataModel& player = model.players.at(seat);
    std::string path = player.controller;
    if (path.empty()) path = player.isHuman ? "Controllers/LocalPlayerController" : "Controllers/AIPlayerController";
    const auto controller = Templates::Instantiate<PlayerController>(path, Pawn(seat).Object());
    if (!controller) throw std::invalid_argument("no controller " + path);

    PlayerInfo& info = playerInfos.emplace_back(seat, controller, player.isHuman);
    classic::Mind mind = classic::MakeMind(seat, PlayerCount(), player.difficultyLevel);
    controller->Initialize(seat, Pawn(seat), std::move(mind.krModel), std::move(mind.reasoningSystem),
                           std::move(mind.rewardSystem));
    // The callbacks hold a Ref and test it, so a controller that hands something in after the game
    // has gone gets false.
    controller->onPassCards = [game = Ref(this)](PassCardCommand pass) {
        return game && game->OnPassReceived(std::move(pass));
    };
    controller->onPlayCard = [game = Ref(this)](PlayCardCommand play) {
        return game && game->OnPlayReceived(std::move(play));
    };
    return info;
}

void HeartsGame::Uninitialize() {
    ClearActions();
    passCardCommands.clear();
    playCardCommands.clear();
    // When the scene is unloaded, the seats may have gone first.
    for (const PlayerInfo& seat : playerInfos)
        if (seat.HasController()) seat.PlayerController().Uninitialize();
    globalKnowledge = nullptr;

    // Silently, or each state that came to the top would play on.
    stateMachine.SilentMode = true;
    stateMachine.Reset();
    for (const auto& state : heartsGameStates) state->Uninitialize();
}

void HeartsGame::Update(float deltaTime) {
    for (const PlayerInfo& seat : playerInfos) seat.PlayerController().UpdatePlayerController(deltaTime);
    framesToWaitForWindow = IsWindowUp() ? kFramesAfterWindow : std::max(framesToWaitForWindow - FrameWeight(), 0);

    // Taking an action from the queue and running it are separate steps. With two actions of no
    // delay waiting, the frames go take, run, take, run, and the state machine gets no update
    // during those four. It is updated when the queue is empty or held up.
    if (!CanRunNextAction()) {
        stateMachine.Update(deltaTime);
    } else if (delayedAction) {
        RunDelayedAction(deltaTime);
    } else {
        actionDelayTimer = 0;
        delayedAction = std::move(actionQueue.front());
        actionQueue.pop_front();
    }
}

void HeartsGame::RunDelayedAction(float deltaTime) {
    actionDelayTimer += deltaTime;
    // The slot is emptied before the call, so the action may add or clear actions, or end the
    // game, without destroying the callback that is running.
    if (actionDelayTimer >= delayedAction->delay) std::exchange(delayedAction, std::nullopt)->action();
}

bool HeartsGame::CanRunNextAction() const {
    const auto root = GameHeartsManager::Instance();
    const auto animations = AnimationManager::Instance();
    const auto slides = *TutorialOnGameScene::inst;
    const auto splash = *SplashLoadScreen::inst;
    const auto tips = TipsManager::Instance();
    // Filled in afresh at each call, and mutable so that this const method can do it. A manager
    // that doesn't exist counts as not holding the game up.
    const Diagnostics& now = diagnostics = {.boolActionQueue = !actionQueue.empty(),
                                            .boolIsInTransition = levelInfo && IsInTransition(),
                                            .boolIsPlayingAnimation = IsPlayingAnimation(),
                                            .haveRunAnimation = animations && animations->HaveRunAnimation(),
                                            .showFTUE = slides && slides->isPlayerSeeNowSlides,
                                            .showLoadingScreen = splash && !splash->canStartGame,
                                            .waitShowTips = tips && tips->needWaitTips,
                                            .showWindow = framesToWaitForWindow > 0};
    const bool tableIsBusy = now.boolIsInTransition || now.boolIsPlayingAnimation || now.haveRunAnimation;
    const bool playerLooksAway =
        (root && root->mainMenuIsOpen) || now.showFTUE || now.showLoadingScreen || now.waitShowTips || now.showWindow;
    // An action already taken goes on waiting out its delay and runs even if a window opens or an
    // animation starts meanwhile. Those only keep the next one from being taken.
    return delayedAction || (now.boolActionQueue && !tableIsBusy && !playerLooksAway);
}

bool HeartsGame::IsInTransition() const {
    return levelInfo->DeckContainer().IsInTransition() ||
           std::ranges::any_of(levelInfo->Players(), [](const Ref<PlayerPawn>& pawn) {
               return pawn->HandContainer().IsInTransition() || pawn->PlayContainer().IsInTransition() ||
                      pawn->TricksContainer().IsInTransition() || pawn->CollectContainer().IsInTransition();
           });
}

void HeartsGame::AddAnimation(std::string animationID) {
    // Nothing is registered while transitions are skipped. A later RemoveAnimation for that id is
    // harmless, since it erases only what it finds.
    if (transitionFactory->skipTransitions) return;
    if (std::ranges::count(animationList, animationID) > 0) {
        Log::Error("duplicate animation id " + animationID);
    } else {
        animationList.push_back(std::move(animationID));
    }
}

void HeartsGame::AddCommandGroup(std::shared_ptr<CommandGroup> commandGroup) {
    commandStack.Do(std::move(commandGroup), *this);
}

void HeartsGame::AddAction(Callback action, bool runImmediately, float delay) {
    if (!action) return;
    if (runImmediately) {
        action();
    } else {
        // Skipping transitions drops the delay but not the queue, so the actions still run in the
        // order in which they were added.
        actionQueue.push_back({std::move(action), transitionFactory->skipTransitions ? 0 : delay});
    }
}

void HeartsGame::AddAction(std::shared_ptr<CommandGroup> group, GameCommand& command, bool runImmediately,
                           float delay) {
    // The command is held by reference, so it must belong to the group, which the captured pointer
    // keeps alive. The executed mark has to be set before the test: in a group of three tagged for
    // saving, only the action that completes the third mark writes the log.
    const auto run = [this, group = std::move(group), &command] {
        command.Do(*this, false);
        command.SetHasExecuted(true);
        if (group->HasTag(SaveTag) && group->HaveAllCommandsExecuted()) SaveCommands();
    };
    AddAction(run, runImmediately, delay);
}

void HeartsGame::ClearActions() {
    actionQueue.clear();
    delayedAction.reset();
}

void HeartsGame::SaveCommands() {
    // Newest first: after groups A, B and C the list starts C, B, A. The redo stack follows, also
    // from its back.
    CommandGroups groups(commandStack.UndoStack().rbegin(), commandStack.UndoStack().rend());
    groups.insert(groups.end(), commandStack.RedoStack().rbegin(), commandStack.RedoStack().rend());
    model.Save(std::move(groups), gameSaveFilename);
}

bool HeartsGame::UndoToLastUndoPoint() {
    const CommandGroups& history = commandStack.UndoStack();
    // The check for an empty history also protects the search below, which starts one past the
    // top.
    if (delayedAction || !actionQueue.empty() || history.empty()) return false;
    // The top group doesn't count: during the human's turn it is the start of that very turn.
    const auto found = std::find_if(history.rbegin() + 1, history.rend(), IsUndoPoint);
    if (found == history.rend()) return false;
    // A copy of the pointer, since undoing takes the group off the stack that the iterator looks
    // into.
    const std::shared_ptr<CommandGroup> point = *found;

    stateMachine.SilentMode = true;
    // The count is fixed before the stack changes and includes the point itself. If the point is
    // third from the top, left runs 2, 1, 0 and three groups are undone.
    for (auto left = found - history.rbegin(); left >= 0; --left) commandStack.Undo(*this);
    stateMachine.SilentMode = false;
    SaveManager::Current().SetHeartsBroken(isHeartsBroken);

    // The group is about to be done again. With its old marks it would count as fully executed
    // after its first command, and a save could come too early.
    for (const auto& command : point->Commands) command->SetHasExecuted(false);
    commandStack.Do(point, *this);
    return true;
}

bool HeartsGame::OnPassReceived(PassCardCommand command) {
    // The receiver follows from this round's direction, whatever the seat filled in.
    command.ToPlayerID = GetPassPlayerID(command.FromPlayerID);
    // Must be known before the rules are asked, because CardsOf throws on an unknown id.
    const bool known = std::ranges::all_of(command.CardIDs, [&](const std::string& id) { return deck.contains(id); });
    if (PassThisRound() && known &&
        rules->IsValidCardPass(Pawn(command.FromPlayerID).HandContainer().Cards(), CardsOf(command.CardIDs))) {
        SendPassCardCommand(std::move(command));
        return true;
    }
    Log::Error(Format("i dont want that pass command, from: {0}, to {1}", command.FromPlayerID, command.ToPlayerID));
    for (const std::string& id : command.CardIDs) Log::Error("card: " + id);
    return false;
}

void HeartsGame::SendPassCardCommand(PassCardCommand command) {
    std::erase_if(passCardCommands,
                  [&](const PassCardCommand& earlier) { return earlier.FromPlayerID == command.FromPlayerID; });
    passCardCommands.push_back(std::move(command));
}

bool HeartsGame::OnPlayReceived(PlayCardCommand command) {
    const auto card = deck.find(command.CardID);
    // The lookup is tested first, as there is no card behind end() to show to the rules. Accepted
    // plays queue up in order of arrival and, unlike passes, don't replace an earlier one.
    if (card != deck.end() && rules->IsValidCardPlay(Pawn(command.PlayerID).HandContainer().Cards(), card->second)) {
        SendPlayCardCommand(std::move(command));
        return true;
    }
    Log::Error(Format("i dont want that play command player: {0}, card: {1}", command.PlayerID, command.CardID));
    return false;
}

TrickHeartsState& HeartsGame::TrickHeartsState() const {
    // The cast holds only as long as the constructor puts a TrickHeartsState at the Trick index.
    return static_cast<::TrickHeartsState&>(GetState(eHeartsGameStates::Trick));
}

bool HeartsGame::IsOnTop(eHeartsGameStates state) const { return stateMachine.GetCurrentState() == &GetState(state); }

bool HeartsGame::ShouldShowPassUI(bool redo) const {
    return !redo && IsPassActiveState() && PassThisRound() && !GameInstanceManager::IsActiveGameFirstGame();
}

bool HeartsGame::ShouldShowPauseUI(bool redo) const {
    return !redo && IsRoundBeingPlayed() && !GameInstanceManager::IsActiveGameFirstGame();
}

bool HeartsGame::ShouldShowPlayUI(bool redo) const { return !redo && IsPlayActiveState(); }

bool HeartsGame::ShouldShowTutorialStartUI(bool redo) const {
    return !redo && currentRound == 0 && GameInstanceManager::IsActiveGameFirstGame();
}

bool HeartsGame::ShouldShowRoundStartUI(bool redo) const {
    // Empty hands alone would also be true after the last trick, so the deal must not have been
    // made either.
    return !redo && IsRoundActiveState() && AreHandsEmpty() && !hasDealt;
}

void HeartsGame::PostHUDCheck(Sender sender, bool redo) const {
    // The answers are worked out at the moment of posting, so a caller must change the states and
    // counters first. The same goes for the other checks below.
    Bus::PostGuarded(HeartsGameEvents::OnHUDCheck, sender, {ShouldShowHUDUI(redo), ShouldShowPauseUI(redo)});
}

void HeartsGame::PostPassStateCheck(Sender sender, bool redo) const {
    Bus::PostGuarded(HeartsGameEvents::OnPassStateCheck, sender,
                     {ShouldShowPassUI(redo), ShouldShowGoldenHandUI(redo), ShouldShowPauseUI(redo)});
}

void HeartsGame::PostPlayStateCheck(Sender sender, bool redo) const {
    Bus::PostGuarded(HeartsGameEvents::OnPlayStateCheck, sender, {ShouldShowPlayUI(redo), currentPlayerIndex});
}

void HeartsGame::PostRoundStartCheck(Sender sender, bool redo) const {
    Bus::PostGuarded(HeartsGameEvents::OnRoundStartCheck, sender, {ShouldShowRoundStartUI(redo), currentRound});
}

void HeartsGame::PostOverChecks(Sender sender, bool redo) const {
    Bus::PostGuarded(HeartsGameEvents::OnRoundOverCheck, sender, {ShouldShowRoundOverUI(redo)});
    Bus::PostGuarded(HeartsGameEvents::OnGameOverCheck, sender, {ShouldShowGameOverUI(redo)});
}

void HeartsGame::PostTutorialStartCheck(Sender sender, bool redo) const {
    Bus::PostGuarded(HeartsGameEvents::OnTutorialStartCheck, sender, {ShouldShowTutorialStartUI(redo)});
}
