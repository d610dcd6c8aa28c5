/*
 * Puts two keys over a dark backdrop in the launch scene: "Debug" hides the backdrop, and
 * "Continue", shown in debug mode only, clears the wait flag and puts both keys away.
 */
#include "debug/debug_on_prelauch_scene.h"

#include "debug/form.h"
#include "foundation/core/app_controller.h"
#include "ui/house/house.h"

using namespace house;

namespace {
const Template panelTemplate("DebugOnPrelauchScene", DebugOnPrelauchScene::BuildWithButtons);
}

void DebugOnPrelauchScene::BuildWithButtons(SceneObject& root) {
    auto& panel = root.Add<DebugOnPrelauchScene>();
    MakeScreen(root);
    panel.back = AddPicture(root, nullptr, Box::Fill(), color::Night);
    panel.debugButton = console::AddKey(AddBox(root, "Left", {{280, 64}, {-148, 80}, anchor::Bottom}), "Debug");
    panel.continueButton = console::AddKey(AddBox(root, "Right", {{280, 64}, {148, 80}, anchor::Bottom}), "Continue");
}

void DebugOnPrelauchScene::OnFirstFrame() {
    // Handlers are connected only when both keys exist, so they may use them without a test.
    if (!debugButton || !continueButton) return;
    debugButton->onClick.Add(this, &DebugOnPrelauchScene::OnClickDebug);
    continueButton->onClick.Add(this, &DebugOnPrelauchScene::OnClickContinue);
    continueButton->Object().SetActive(AppController::IsDebug());
}

// The keys are the backdrop's siblings, not its children, so they stay when it is switched off.
void DebugOnPrelauchScene::OnClickDebug() { back->Object().SetActive(false); }

void DebugOnPrelauchScene::OnClickContinue() {
    isDebugWaitFlagEnabled = false;
    debugButton->Object().SetActive(false);
    continueButton->Object().SetActive(false);
}
