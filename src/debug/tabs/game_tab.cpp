/*
 * Shows the state of the running game and the tips, and gives controls that grant items, force a
 * result, end the game or the tutorial, and wipe the preferences. Build makes the controls, and
 * those for the table are disabled when no SVHDebug exists. Otherwise OnFirstFrame connects the
 * switches to that object, which carries the forced place and the round without points to the
 * scoring. The chosen place is also kept in a static, so that a later console can set it again.
 */
#include "analytics/variable_manager.h"
#include "backend/authorization_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenge_manager.h"
#include "debug/debug_console.h"
#include "debug/svh_debug.h"
#include "debug/tab_panel.h"
#include "engine/system/preferences.h"
#include "foundation/core/constants.h"
#include "game/engine/hearts_game.h"
#include "game/engine/hearts_states.h"
#include "game/model/game_data.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/levels/level_manager.h"
#include "store/purchase_manager.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "tutorial/tips_manager.h"
#include "tutorial/tutorial_manager.h"
#include "tutorial/tutorial_on_game_scene.h"

using console::Form;

namespace {

constexpr const char* kOnlyInGame = "Show only in game";

std::string GameStateDebugInfo() {
    // There is a table only during a game. Elsewhere the text says so, and nothing below is read.
    const auto table = GameHeartsManager::Instance();
    if (!table) return kOnlyInGame;
    const League& league = LeagueManager::LeagueOrCurrent(GameData::currentGameInfoForPlay->leagueId);
    std::vector<std::string> rewards, boosted;
    for (const int reward : table->GetGameplayExpReward()) {
        rewards.push_back(ToText(reward));
        // The boost is cut down to a whole number, not rounded. With a boost of 25 and a reward of
        // 30, 7.5 becomes 7 and the sum 37. Dividing by 100.0f keeps the percentage from becoming
        // 0 in whole numbers.
        boosted.push_back(ToText(reward + static_cast<int>(league.expBoost / 100.0f * reward)));
    }
    // The profile counts only while useUpdatedAI is on, which is also its default. When it is off
    // the text says "Legacy", whatever profile is set.
    const std::string profile =
        VariableManager::GetVariable(ABTestPredefinedVariable::useUpdatedAI, true)
            ? VariableManager::GetVariable(ABTestPredefinedVariable::useUpdatedAIProfile, "competent")
            : "Legacy";
    return Format(
        " level = {0}\t XP = {1} / {2}\t [{3}]\n league - {4} ({5})\n expBoost  +{6}%\t\t\t\t\t\t[{7}]"
        "\n AI difficulty = {8}\n AI Profile: {9}",
        LevelManager::level(), LevelManager::awardedXP(), LevelManager::xpThreshold(), Join(rewards, ","),
        league.Name(), league.id, league.expBoost, Join(boosted, ","), table->AIDifficultyInfo, profile);
}

// How often each tip has been shown, of how many times at most.
std::string AdditionalTutorialExperiencesDebugInfo() {
    using enum TipsManager::Counter;
    const TutorialManager* tutorial = GameHeartsManager::Tutorial();
    const auto tips = TipsManager::Instance();
    // Both objects are needed: the tutorial tells whether the rails are on, the tips hold the
    // counters.
    if (!tutorial || !tips) return kOnlyInGame;
    const bool rails = tutorial->IsNeedRailTutor(), additional = tips->boolAbAddTutExpEnable;
    if (!rails && !additional) return "Rail and boolAbAddTutExpEnable Disable!!!";

    // At least one of the two is on by now, so at most one is named as disabled, and the counters
    // that apply follow.
    std::string text = !rails ? "Rail Disable!!!\n" : !additional ? "boolAbAddTutExpEnable Disable!!!\n" : "";
    // The manager counts down what is left, so the showings so far are the limit less that: a
    // limit of 3 with 1 left reads "2 / 3". Without a name, the counter's own is used.
    const auto add = [&](TipsManager::Counter counter, int limit, std::string name = {}) {
        text += Format("{0} = {1} / {2}\n", name.empty() ? EnumName(counter) : name,
                       limit - tips->ShowingsLeft(counter), limit);
    };
    if (rails) {
        add(countShowTipNoPassingThisRound, 1);
        add(countShowTipHighestCardTakesTheTrick, 1);
    }
    add(countShowTip2CMustBePlayedFirst, tips->startCountShowTip2CMustBePlayedFirst);
    // The same counter goes by a shorter name when the additional tips are off. An empty name
    // means the enum's.
    add(countShowYouWonTheTrickNotContainPoint, tips->startCountShowYouWonTheTrickNotContainPoint,
        additional ? "" : "countShowYouWonTheTrick");
    if (!additional) return text;
    // These counters share one limit, and they are listed only while the additional tips are on.
    for (const auto counter : {countShowTipTrickHaveQS, countShowTipHumanTakeQSCardOnPass,
                               countShowTipChanceToSafelyPlayQS, countShowNoHaveStartSuit, countShowTryToAvoidAnyHeart})
        add(counter, tips->intAbAddTutExpRepeat);
    return text;
}

void DebugTimeArrowOnTutor(Form& form) {
    Label& currentTime = form.Wide(2).Fact("Arrow delay", ToText(*ArrowHelpOnPassState::timeWaitShowArrowOnCards));
    // The handler holds the label by reference and is registered with it as owner. It runs at
    // every change of the text: typing 12 sets a delay of 1 and then of 12, and text that isn't a
    // number keeps the last delay.
    form.Wide(2)
        .Field("Seconds until the arrow")
        .onValueChanged.Add(&currentTime, [&currentTime](const std::string& text) {
            const std::optional<float> seconds = console::ParseFloat(text);
            if (!seconds) return;
            ArrowHelpOnPassState::timeWaitShowArrowOnCards = *seconds;
            currentTime.SetText(ToText(*seconds));
        });
}

// Words for making up players' names by hand. The game draws its own from RandomNames.
struct DebugCreateListName {
    [[maybe_unused]] static constexpr std::string_view list1[] = {
        "Happy",  "Strong", "Free",  "Agile",   "Bashful", "Blue",  "Bouncy", "Busy",   "Careful", "Curious",
        "Daring", "Dreamy", "Eager", "Early",   "Fair",    "Fancy", "Fine",   "Fleet",  "Glad",    "Grand",
        "Green",  "Hardy",  "Hasty", "Humble",  "Keen",    "Kind",  "Little", "Lively", "Loyal",   "Mighty",
        "Modest", "Nimble", "Noble", "Patient", "Proud",   "Quick", "Quiet",  "Rapid",  "Sharp",   "Shy",
        "Sleepy", "Steady", "Swift", "Tidy",    "Wild",    "Wise"};
    [[maybe_unused]] static constexpr std::string_view list2[] = {
        "Diamonds", "Spades",  "Moon",  "Hearts",  "Clubs", "Acorn",  "Ant",   "Beaver", "Bee",   "Bison", "Cat",
        "Comet",    "Crab",    "Crane", "Cricket", "Deer",  "Dove",   "Duck",  "Eagle",  "Fern",  "Frog",  "Hedgehog",
        "Heron",    "Lantern", "Lark",  "Lion",    "Lynx",  "Magpie", "Mole",  "Moth",   "Mouse", "Newt",  "Pebble",
        "Pike",     "Queen",   "Raven", "Seal",    "Snail", "Star",   "Stork", "Swan",   "Tiger", "Wren"};
    [[maybe_unused]] static constexpr std::string_view list3[] = {
        "BabyHunter", "RoseTrout",  "MasterBat",   "AcornKeeper", "CloverKing",
        "DuskHeron",  "MoonBadger", "PebbleQueen", "PlumSparrow", "TrickTaker"};
};

struct TestBuyUnlock {
    static void ClickUnlock() {
        const IAccountInfo& account = AuthorizationManager::Instance().AccountInfo();
        // Both lines log the same text, so the log tells how many accounts are linked, not which:
        // one line for either, two for both.
        if (account.LoginedToFacebook()) Log::Info(" d ");
        if (account.LoginedToApple()) Log::Info(" d ");
    }

    // Tries the way of an order that the cloud refuses.
    static void ClickCount() {
        PurchaseManager::PurchaseItemByGems(
            "", "powerup.Redeal", 0, "powerup", "Purchase",
            [](bool success) { Log::Error(" success " + ToText(success)); }, nullptr, false);
    }
};

class SVHDebugTab : public TabPanel {
public:
    void Build(Form form) {
        _gameState = form.Paragraph();

        form.Heading("ANYWHERE");
        // Kept in the preferences, not in the tab, so it holds after the console closes, until it
        // is turned off or the preferences are wiped.
        form.Button("Best cards on", [] { Preferences::SetInt(Constants::debugAlwaysBestCardsOnHand, 1); });
        form.Button("Best cards off", [] { Preferences::SetInt(Constants::debugAlwaysBestCardsOnHand, 0); });
        form.Button("+1 New Hand", [] { Grant("powerup.Redeal"); });
        form.Button("+1 Point Blocker", [] { Grant("powerup.PointBlocker"); });
        anyInputField = form.Field("Seconds");
        form.Button("Set recharge", [this] { SetrechargeChallengeTime(); });
        form.Button("Finish challenge", CompleteAndResetChallenge);
        form.EndRow();
        form.Button("Buy 0 New Hands", TestBuyUnlock::ClickCount);
        form.Button("Log links", TestBuyUnlock::ClickUnlock);

        form.Heading("AT THE TABLE");
        // Marks where the rows for the table begin. The heading is made before it and so isn't
        // among them.
        const int firstRowForTable = form.Object().ChildCount();
        // The position in the list is the place itself: "First" is 0 and "Last" is 3. OnFirstFrame
        // and ForcePlace both rely on that.
        for (const char* place : {"First", "Second", "Third", "Last"}) listWinToggle.emplace_back(form.Switch(place));
        togglePerfectWin = form.Switch("No points");
        form.Button("Shoot the moon", [this] { TestShootMoon(); });
        form.Button("End game now", FakeEnd);
        form.Button("Open menu", [this] { OpenMenu(); });
        form.Button("Reset slides", TutorialOnGameScene::ResetSlides);
        form.Button("End tutorial", DisableTutor);
        form.Danger("Reset preferences", ResetPreferences);
        form.Danger("New game", ResetPreferences);
        // Has to stand after the last control for the table and before the tutorial's heading, as
        // it disables every row from the mark to the end of the form. With an SVHDebug it does
        // nothing.
        for (int row = firstRowForTable; row < form.Object().ChildCount() && !*SVHDebug::inst; ++row)
            Disable(form.Object().Child(row));

        form.Heading("TUTORIAL");
        DebugTimeArrowOnTutor(form);
        _tips = form.Paragraph();
    }

    // The tip counts are read again each time the tab is chosen, while the state of the game is
    // read once, in the first frame.
    void OnActivated() override { _tips->SetText(AdditionalTutorialExperiencesDebugInfo()); }

    void OnFirstFrame() override {
        _gameState->SetText(GameStateDebugInfo());
        const Ref<SVHDebug> switches = *SVHDebug::inst;
        if (!switches) return;
        for (int place = 0; place < std::ssize(listWinToggle); ++place)
            listWinToggle[place]->onValueChanged.Add(this, [this, place](bool on) { ForcePlace(on ? place : -1); });
        // The handlers are in place by now, so turning the switch on runs ForcePlace, which hands
        // the kept place to this game's SVHDebug. Before the loop above it would change only the
        // switch.
        if (*selectedWinPlace != -1) listWinToggle[*selectedWinPlace]->SetOn(true);
        // Here the handler comes second, since the value was just read from the object that it
        // would be written to.
        togglePerfectWin->SetOn(switches->debugWinPerfectRound);
        togglePerfectWin->onValueChanged.Add(this, [switches](bool on) { switches->debugWinPerfectRound = on; });
    }

private:
    static void Disable(SceneObject& row) {
        for (const Ref<Control>& control : row.GetAllBelow<Control>(Among::All)) control->SetInteractable(false);
    }

    static void Grant(const std::string& itemId) {
        // The inventory is reloaded after a failure as well. The log gets the id, followed by the
        // error report if there is one.
        PlayFabManager::GrantItem(itemId, [](const std::string& id, const PlayFabError* error) {
            Log::Info(error ? id + " " + error->GenerateErrorReport() : id);
            PlayFabManager::ReloadInventory();
        });
    }

    void SetrechargeChallengeTime() const {
        const auto challenges = ChallengeManager::Instance();
        const auto seconds = console::WholeNumberIn(*anyInputField);
        // Does nothing outside the reach of a ChallengeManager, or when the field doesn't hold a
        // whole number.
        if (challenges && seconds) challenges->SetDebugChallengeRechargeTimer(*seconds);
    }

    static void CompleteAndResetChallenge() {
        if (const auto challenges = ChallengeManager::Instance()) challenges->SetDebugChallengeComplete();
    }

    void ForcePlace(int place) const {
        // Makes the four switches exclude each other. Without the silent setter, turning "First"
        // off because "Third" was pressed would run its handler, which would call this again with
        // -1 and clear the new choice. A place of -1 turns them all off.
        for (int other = 0; other < std::ssize(listWinToggle); ++other)
            listWinToggle[other]->SetOnWithoutNotify(other == place);
        selectedWinPlace = place;
        (*SVHDebug::inst)->SetPlace(place);
    }

    void CloseConsole() const { Object().GetAbove<DebugConsole>()->Dismiss(); }

    // None once it has ended.
    static HeartsGame* GameInPlay() {
        // The result may be null in either case, so callers check it before use.
        return GameData::currentGameInfoEndGame->haveInfoEndGame ? nullptr : GameInstanceManager::RunningGame();
    }

    void TestShootMoon() const {
        // The console closes even when there is no game to act on.
        CloseConsole();
        HeartsGame* game = GameInPlay();
        if (!game || !game->GetHumanPlayerInfo()) return;
        // In Hearts a round has 26 points, 13 for the hearts and 13 for the queen of spades, so
        // this score means that the human took them all.
        game->GetPlayerInfoByID(game->GetHumanPlayerInfo()->ID()).SetCurrentRoundScore(26);
        game->TrickHeartsState().SetTrickWinnerDebug(0);
    }

    static void FakeEnd() {
        if (GameInPlay()) GameHeartsManager::Instance()->HardVeryBadEndGame();
    }

    void OpenMenu() const {
        // Dismissed before the menu is toggled, and also when there is no table.
        CloseConsole();
        if (const auto table = GameHeartsManager::Instance()) table->ToggleMainMenu();
    }

    static void DisableTutor() {
        if (const TutorialManager* tutorial = GameHeartsManager::Tutorial()) tutorial->SetEndTutorialGame();
    }

    static void ResetPreferences() {
        // Once wiped, preferences set from this tab, such as the best cards, aren't stored until
        // the next start, as the warning below says.
        Preferences::Wipe();
        Log::Warning("The preferences are deleted, and none is stored until the next start");
    }

    // A later game's console forces it again.
    static inline Global<int> selectedWinPlace{-1};

    Ref<Toggle> togglePerfectWin;
    std::vector<Ref<Toggle>> listWinToggle;
    Ref<TextField> anyInputField;
    Ref<Label> _gameState, _tips;
};

const ConsoleTab gameTab("Game", ScrollingTab<SVHDebugTab>);

}  // namespace
