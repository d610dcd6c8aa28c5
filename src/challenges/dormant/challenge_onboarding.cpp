/*
 * Builds the dialog that explains challenges, and holds two helpers that move a hint and hide a
 * challenge. Show finds the dialog through the same path that the template is registered under, so
 * both use kTemplate.
 */
#include "challenges/dormant/challenge_onboarding.h"

#include "ui/house/house.h"

namespace {

constexpr const char* kTemplate = "Prefabs/OnboardingInfoDialog";

const Template onboarding(kTemplate, [](SceneObject& root) {
    auto& dialog = root.Add<ChallengeOnboardingDialog>();
    house::DialogPanel panel(root, {1000, 470});
    panel.Emblem("challenge");
    panel.Title("CHALLENGES");
    panel.Text("Every challenge earns a medal, and medals open the next league.");
    panel.Buttons().Primary("OK").onClick.Add(&dialog, &ChallengeOnboardingDialog::Dismiss);
});

}  // namespace

void ChallengeOnboardingDialog::Show(Callback completionHandler) {
    LoadTemplate<ChallengeOnboardingDialog>(kTemplate)->completionHandler = std::move(completionHandler);
}

void ChallengeDialogViewAdjusting::Adjust() const {
    // The shift is added to the current position, so calls add up: with 20, two calls move both
    // parts by 40.
    for (const Ref<SceneObject>& part : {_parentForStartGameArrow, _parentForStartGameText})
        part->SetAnchoredPosition(part->AnchoredPosition() + Vec2(_shiftedPos, 0));
}

void FTUEChallengeCharging::OnCreated() {
    // A later component destroys itself and leaves Instance as it is.
    if (*Instance) return DestroyComponent();
    Instance = this;
}

void FTUEChallengeCharging::SetShown(bool shown) const {
    challengeCanvas->alpha = shown ? 1 : 0;
    challengeCanvas->interactable = shown;
}
