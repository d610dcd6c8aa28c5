#include "round/animations/table_banners.h"

#include "foundation/audio/sound_manager.h"
#include "ui/house/house.h"

namespace {

constexpr const char* kMoonState = "Shoot The Moon";

class ShootTheMoonPlaySoundAnim : public StateBehaviour {
public:
    void OnStateEnter(Animator&, const AnimatorState&) override { SoundManager::PlaySound("ShootTheMoon"); }
};

// The moon rises, a heart shoots past it, and the ribbon is stamped on.
Clip BuildMoonShow(SceneObject& show) {
    using namespace house;
    constexpr float kLeave = 2.3f, kEnd = 2.55f;
    constexpr Vec2 kMoon{0, 80};

    AddFade(show).takesTouches = false;
    Image& glow = AddPicture(show, "glow", {{1300, 1300}, kMoon}, Color::Hex(0xFFE0A0).WithAlpha(0.4f));
    glow.additive = true;
    SceneObject& rays = AddPicture(show, "moon_rays", {{940, 940}, kMoon}).Object();
    SceneObject& moon = AddBox(show, "Moon", {{}, kMoon});
    AddPicture(moon, "moon_big", {{576, 608}, {0, 32}});
    SceneObject& rocket = AddPicture(show, "moon_rocket_heart", {{480, 300}}).Object();
    SceneObject& ribbon = *AddRibbon(show, "SHOOT THE MOON!", {{920, 128}, {0, -220}}).Object().Parent();

    return Clip()
        .Alpha(show, {{0, 0}, {0.2f, 1}, {kLeave, 1}, {kEnd, 0}})
        .Y(moon, {{0, -160}, {0.55f, kMoon.y, Ease::OutBack}})
        .Scale(moon, {{0, 0.4f}, {0.55f, 1, Ease::OutBack}, {kLeave, 1.04f}, {kEnd, 0.7f, Ease::InQuad}})
        .Angle(moon, {{0.75f, 0}, {0.95f, -9, Ease::OutQuad}, {1.35f, 4, Ease::InOutQuad}, {1.8f, 0, Ease::InOutQuad}})
        .Scale(rays, {{0.2f, 0}, {0.8f, 1, Ease::OutCubic}, {kEnd, 1.08f}})
        .Angle(rays, {{0, 0}, {kEnd, -28}})
        .X(rocket, {{0.3f, -1450}, {1, 340, Ease::OutCubic}, {1.9f, 420}, {kLeave, 1450, Ease::InCubic}})
        .Y(rocket, {{0.3f, -520}, {1, 150, Ease::OutCubic}, {1.9f, 180}, {kLeave, 570, Ease::InCubic}})
        .Alpha(ribbon, {{0.55f, 0}, {0.65f, 1}})
        .Scale(ribbon, {{0.55f, 1.6f}, {0.87f, 1, Ease::OutBack}});
}

const house::Sample bannerSample(
    "table/shoot_the_moon",
    [](SceneObject& canvas) {
        ShootTheMoonAnimation::Create(canvas).Object().Get<Animator>()->SetTrigger(ShootTheMoonAnimation::Trigger);
    },
    1.4f);

}  // namespace

ShootTheMoonAnimation& ShootTheMoonAnimation::Create(SceneObject& canvas) {
    const auto build = [](SceneObject& root) {
        root.Stretch().Add<ShootTheMoonAnimation>();
        const Clip show = BuildMoonShow(house::AddBox(root, "Show"));
        show.Pose(0);
        auto& animator = root.Add<Animator>();
        animator.AddState("Idle", show.Still(0));
        animator.AddState(kMoonState, show)
            .Then("Idle")
            .Add<EnterExitStateBehaviour>()
            .Add<ShootTheMoonPlaySoundAnim>();
        animator.Go("Idle", kMoonState).On(Trigger);
    };
    return *SceneObject::Build("ShootTheMoon", canvas, build).Get<ShootTheMoonAnimation>();
}

void ShootTheMoonAnimation::OnCreated() {
    const Callback complete = Bind(this, &ShootTheMoonAnimation::OnShootTheMoonAnimationComplete);
    _states.try_emplace(Animator::StringToHash(kMoonState), kMoonState,
                        AnimationData::CallbackMap{{AnimationUpdateType::Exit, complete}});
}
