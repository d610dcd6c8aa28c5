/*
 * Checks the sound manager, which plays sounds by identifier from a configuration and calls back
 * when they end. Most tests use the small configuration of the fixture, and the others spawn the
 * manager without one and get the game's sounds. Play() counts callbacks, so a test can tell a
 * sound that finished from one that was refused.
 */
#include "foundation/audio/sound_manager.h"

#include "foundation/core/storage_manager.h"
#include "support/engine_test.h"
#include "support/heard.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class SoundManagerTest : public EngineTest {
protected:
    void Play(std::string_view identifier) {
        SoundManager::PlaySound(identifier, [this] { ++callbacks; });
    }

    // The chime has volume 0.5, pitch 1 and a pitch spread of 0.2. The last two entries differ:
    // one leaves its clips at their default, the other gives an empty list.
    SoundManagerConfig config{.soundConfiguration = {{"Chime", {{"sounds/chime", 0.5f, 1, 0.2f}}},
                                                     {"Either", {{"sounds/click_1"}, {"sounds/click_2"}}},
                                                     {"Unassigned"},
                                                     {"bare", {}}}};
    Heard heard;
    int callbacks = 0;
};

TEST_F(SoundManagerTest, AOneShotCallsBackAfterItsLengthAndLeavesNothingBehind) {
    Spawn<SoundManager>(&config);
    Play("Chime");
    ASSERT_THAT(heard.Paths(), ElementsAre("sounds/chime"));
    EXPECT_EQ(heard.sounds[0].volume, 0.5f);
    Wait(AudioClip::Load("sounds/chime")->Length() - 0.05);
    EXPECT_EQ(callbacks, 0);
    EXPECT_TRUE(SceneObject::FindNamed("One Shot Audio"));
    // From 0.05 seconds before the end to 0.05 after it.
    Wait(0.1);
    EXPECT_EQ(callbacks, 1);
    EXPECT_FALSE(SceneObject::FindNamed("One Shot Audio"));
}

TEST_F(SoundManagerTest, VariantAndPitchAreDrawn) {
    Spawn<SoundManager>(&config);
    for (int i = 0; i < 60; ++i) Play("Chime");
    const auto [lowest, highest] = std::ranges::minmax(heard.sounds, {}, &Heard::Sound::pitch);
    // The spread is the full width, so pitches run from 0.9 to 1.1, and 60 draws should come
    // within 0.02 of both ends.
    EXPECT_NEAR(lowest.pitch, 0.91, 0.01);
    EXPECT_NEAR(highest.pitch, 1.09, 0.01);
    for (int i = 0; i < 20; ++i) Play("Either");
    EXPECT_THAT(heard.Paths(), testing::IsSupersetOf({"sounds/click_1", "sounds/click_2"}));
}

TEST_F(SoundManagerTest, ARequestThatFailsIsSilentAndNeverCallsBack) {
    // Fails for a different reason at each stage: no manager, no configuration, unusable
    // identifiers (case matters), and finally volume level zero.
    Play("Chime");
    Spawn<SoundManager>(nullptr);
    Play("Chime");
    Spawn<SoundManager>(&config);
    for (const char* identifier : {"", "chime", "bare", "Unassigned"}) Play(identifier);
    SoundManager::SetVolumeLevel(0);
    Play("Chime");
    Wait(3);

    EXPECT_THAT(heard.Paths(), IsEmpty());
    EXPECT_EQ(callbacks, 0);
    EXPECT_THAT(Logged(),
                testing::IsSupersetOf({"Cannot play (null) sound", "Error! Sound indentifier: chime not found"}));
    // Exactly one error: the other refusals are logged at most.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Unassigned has an unassigned audio clip")));
}

TEST_F(SoundManagerTest, TheVolumeStartsAtTwoStepsInACircleAndIsKept) {
    Spawn<SoundManager>();
    Frames();
    // The first toggle leads to 3, hence a start at 2; after 3 the circle goes on with 0.
    for (const auto& [level, volume] : {std::pair{3, 1.0f}, {0, 0}, {1, 0.25f}, {2, 0.5f}, {3, 1}}) {
        SoundManager::ToggleSound();
        EXPECT_EQ(AudioListener::Volume(), volume);
        EXPECT_EQ(StorageManager::LocalValue("volumeLevel"), level);
    }
    // Out of range, but kept: ignoring it would leave level 3 and a volume of 1 after the restart.
    SoundManager::SetVolumeLevel(7);
    Restart();
    Spawn<SoundManager>();
    Frames();
    EXPECT_EQ(AudioListener::Volume(), 0);
}

TEST_F(SoundManagerTest, ComponentsSoundOnEveryActivationAndClick) {
    Spawn<SoundManager>();
    // Sounds once on being spawned and again on reactivation; switching it off is silent.
    SceneObject& object = Spawn<PlaySoundOnAwake>("LevelUp").Object();
    object.SetActive(false);
    object.SetActive(true);
    object.Add<ButtonClickSound>("HeartsBroken").OnPointerClick({});
    EXPECT_THAT(heard.Paths(), ElementsAre("sounds/level_up", "sounds/level_up", "sounds/hearts_broken"));
}

}  // namespace
