/*
 * Builds the game scene in code and starts its table. BuildGameScene adds the managers, has the
 * table built, and lets BuildTableView make the cameras and canvases and fill in the references of
 * GameHeartsManager. IntroController gets its references during the build and uses them from the
 * first frame, when it initializes the parts in order and requests the local game. When the scene
 * is destroyed it ends that game again.
 */
#include "challenges/screens/in_game_challenge_controller.h"
#include "debug/debug_console.h"
#include "debug/svh_debug.h"
#include "foundation/audio/audio_manager.h"
#include "foundation/core/constants.h"
#include "game/model/save_manager.h"
#include "round/animations/animation_manager.h"
#include "round/powerups/rewind_effect.h"
#include "table/cards/level_info.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/table_cameras.h"
#include "table/template_manager.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/table_cards_2d.h"
#include "tutorial/tips_manager.h"
#include "tutorial/tutorial_on_game_scene.h"
#include "ui/house/house.h"
#include "ui/statemachine/app_ui_state_machine.h"

namespace {

// Starts the table, in its first frame, and ends its game.
class IntroController : public Component {
public:
    // The order matters: the game manager subscribes to the level info before that is initialized,
    // and the request comes last because building the game uses the level info.
    void OnFirstFrame() override {
        SaveManager::Current().Initialize();
        gameInstanceManager->Initialize();
        gameInstanceManager->InitDebug();
        appUIStateMachine->Initialize();
        audioManager->Initialize();
        levelInfo->Initialize();
        gameInstanceManager->RequestGame(GameRequest(GameInstanceManager::HeartsLocalGameData().Model()));
    }

    // The game ends before the level info is unloaded, because it was built with a reference to
    // it. The save file is deleted along with it.
    void OnDestroyed() override {
        appUIStateMachine->Unload();
        gameInstanceManager->EndGame(true);
        LevelInfo::Unload();
    }

    Ref<GameInstanceManager> gameInstanceManager;
    Ref<AppUIStateMachine> appUIStateMachine;
    Ref<AudioManager> audioManager;
    Ref<LevelInfo> levelInfo;
};

// The canvases from back to front. Among them lie the opponents' cards (-1), the scores (0, or 5 while lifted), the
// pass screen (7), the hand while it passes (8), a dragged card (9) and the menu button (10); dialogs begin above 100.
constexpr int kGardenOrder = -10, kChallengeOrder = 1, kCardsOrder = 2, kShadeOrder = 3, kOverlayDepth = 10;
// At 2 the tips lie under the shade at 3 and darken with the table. At 50 the slides cover the
// hand, a dragged card and the menu button, but stay below the dialogs.
constexpr int kTipsOrder = 2, kSlidesOrder = 50;
constexpr int kRoundOverDepth = 15;  // over the score board and its power-up

SceneObject& AddScreen(SceneObject& scene, std::string name, int sortingOrder) {
    return house::MakeScreen(scene.AddChild(std::move(name)), sortingOrder).Object();
}

// Sets the scene references that GameHeartsManager declares as set by the scene. It needs the
// finished table, whose camera and card places it shares.
void BuildTableView(SceneObject& scene, GameHeartsManager& root, LevelInfo& table) {
    root.mainCamera = table.mainCamera = Camera::Main();
    // Cameras of greater depth draw later, so the overlay at 10 is covered by the round-over
    // camera at 15.
    scene.AddChild(TableCameras::kOverlay).Add<Camera>().depth = kOverlayDepth;
    scene.AddChild(TableCameras::kRoundOver).Add<Camera>().depth = kRoundOverDepth;
    Templates::Instantiate(RewindEffectManager::kTemplate, scene);
    house::AddGarden(AddScreen(scene, "GardenCanvas", kGardenOrder));

    SceneObject& canvas = AddScreen(scene, "Canvas2D", kCardsOrder);
    root.canvas2D = canvas.Get<Canvas>();
    const TableCards2D& cards = AddTableCards(canvas, table);
    root.card2DTemplate = Card2D::kTemplate;
    root.userHand2D = cards.userHand2D;
    root.defaultCardContainer2D = cards.defaultCardContainer2D;
    root.parentForDragCard2d = cards.parentForDragCard2d;
    root.canvasGroupAll2d = cards.canvasGroupAll2d;

    InGameChallengeController::AddTo(AddScreen(scene, "ChallengeCanvas", kChallengeOrder));

    root.hardBlackScreen = house::AddFade(AddScreen(scene, "ShadeCanvas", kShadeOrder));
    // Starts fully transparent, the same colour that SetFadeBackImage uses for a lit table. As it
    // takes no touches, it doesn't block the cards beneath it even when dark.
    root.hardBlackScreen->color = {0, 0, 0, 0};
    root.hardBlackScreen->takesTouches = false;

    // Both lists are by seat and need an entry for each of the four. The first seat has a frame of
    // its own, and the others share one.
    root.avatars = {"avatar_fox", "avatar_owl", "avatar_hare", "avatar_badger"};
    root.backFrame = {"frame_rose", "frame_plain", "frame_plain", "frame_plain"};
    root.backScoreHearts = "heart_token";
    root.backScoreSpades = "spade_points";
}

void BuildGameScene(SceneObject& scene) {
    // First, so that it ends the game while all else is still there.
    auto& intro = scene.Add<IntroController>();
    auto& root = scene.Add<GameHeartsManager>();
    scene.Add<SaveManager>();
    scene.Add<SVHDebug>();
    scene.Add<TemplateManager>();
    // The references of intro can be filled after it is added, as it first uses them in its first
    // frame.
    intro.gameInstanceManager = scene.Add<GameInstanceManager>();
    intro.audioManager = scene.AddChild("AudioManager").Add<AudioManager>();
    // The table has to exist before BuildTableView, which receives its level info.
    intro.levelInfo = BuildTable(FirstSeat::Human, scene);
    BuildTableView(scene, root, *intro.levelInfo);
    TipsManager::AddTo(AddScreen(scene, "TipsCanvas", kTipsOrder));
    scene.Add<TutorialOnGameScene>().parentForTutor = AddScreen(scene, "SlidesCanvas", kSlidesOrder);
    AnimationManager::Create(scene);
    DebugButton::AddTo(scene);
    intro.appUIStateMachine = AppUIStateMachine::Create(scene);
}

// Ties the builder to the scene name that RestartGame loads, so a restart builds all of this anew.
const Scene gameScene(Constants::nameGameHeartsScene, BuildGameScene);

}  // namespace
