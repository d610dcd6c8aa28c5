/*
 * Checks the audio manager by what reaches the mixer and the sources. A recorder in the fixture
 * lists played sounds in order, and tests index that list to look at a sound's source later. A
 * manager has to be spawned and initialized before it plays anything; time then advances by frames
 * or waits, at which fades, delays and ends of clips are measured. The last test leaves the
 * manager aside and examines the sample data of the game's clips.
 */
#include "foundation/audio/audio_manager.h"

#include "engine/system/assets.h"
#include "engine/system/preferences.h"
#include "foundation/audio/sound_manager.h"
#include "support/engine_test.h"
#include "support/heard.h"

namespace {

using enum eAudioTypes;
using Group = eAudioMixerGroup;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class AudioManagerTest : public EngineTest {
protected:
    AudioManager& Manager() {
        auto& manager = Spawn<AudioManager>();
        manager.Initialize();
        return manager;
    }
    // Numbers count sounds in the order played, not sources in the pool: two numbers may name the
    // same source.
    const AudioSource& Source(int played) { return *heard.sounds.at(played).source; }
    static AudioClipData Looping(eAudioTypes type) {
        auto data = AudioClipData::Of(type);
        data.loop = true;
        return data;
    }

    Heard heard;
};

TEST_F(AudioManagerTest, DrawsAmongTheClipsOfADescriptionWithoutTouchingTheDeal) {
    Manager();
    // A copy of the shared generator. If playing drew from the shared one, the two would give
    // different bits at the end.
    RandomSource deal = Random::Shared();
    auto data = AudioClipData::OneOf(SFX_gameplay_cards_play01, SFX_gameplay_cards_play03, Group::UIX);
    data.volume = 0.4f;
    for (int i = 0; i < 90; ++i) AudioManager::Play(data);

    ASSERT_EQ(heard.sounds.size(), 90u);
    // The mean is 30 and the standard deviation about 4.5, so the margin of 14 is some three
    // deviations.
    for (const char* path : {"sounds/card_play_1", "sounds/card_play_2", "sounds/card_play_3"})
        EXPECT_NEAR(std::ranges::count(heard.Paths(), path), 30, 14);
    Frames();
    EXPECT_EQ(Source(0).volume, 0.4f);
    EXPECT_EQ(Source(0).group, Group::UIX);
    EXPECT_EQ(Random::Shared().Bits(), deal.Bits());
}

TEST_F(AudioManagerTest, WhatCannotBePlayedPlaysNothing) {
    // Once without a manager and once with one that isn't initialized; neither may log an error,
    // as the first list of errors below has a single entry.
    AudioManager::Play(SFX_ui_pause);
    auto& manager = Spawn<AudioManager>();
    AudioManager::Play(SFX_ui_pause);
    const AudioDatabase database{{"sounds/nowhere"}};
    manager.database = &database;
    manager.Initialize();

    AudioManager::Play(nullptr);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Playing AudioClip with NULL data")));
    AudioManager::Play(AudioClipData{.audioClips = {"AMB_city_level1_day", "sfx_ui_pause"}});
    EXPECT_THAT(Logged(), Contains("Playing Audio with no clips"));
    AudioManager::Play(SFX_ui_pause);
    AudioManager::Play(AMB_city_level1_day);
    // Of everything since the errors were last taken, just the path without a file counts as an
    // error; the description without usable clips is merely logged.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("sounds/nowhere")));
    EXPECT_THAT(heard.Paths(), IsEmpty());
}

TEST_F(AudioManagerTest, SoundLevelZeroStopsOnlyNewClips) {
    auto& manager = Manager();
    AudioManager::Play(Looping(SFX_ui_loadscreen_loop));
    SoundManager::SetVolumeLevel(0);
    AudioManager::Play(SFX_ui_pause);
    manager.PlayAmbienceAndMusic(AudioClipData::Of(AMB_paris_loop_01), AudioClipData::Of(MUS_paris_loop_01));
    Wait(5);
    EXPECT_THAT(heard.Paths(), ElementsAre("sounds/loading"));
    EXPECT_TRUE(Source(0).IsPlaying());
}

TEST_F(AudioManagerTest, ThePoolGrowsOnlyWhenAllSourcesAreBusy) {
    auto& manager = Manager();
    const auto poolSize = [&] { return manager.Object().GetAllBelow<AudioSource>(Among::All).size(); };
    EXPECT_EQ(poolSize(), 10u);
    AudioManager::Play(Looping(SFX_ui_pause_resume));
    // The loop and these eleven need 12 sources at once, two more than the pool starts with.
    for (int i = 0; i < 11; ++i) AudioManager::Play(SFX_ui_pause);
    EXPECT_EQ(poolSize(), 12u);

    Wait(manager.GetAudioClip(SFX_ui_pause)->Length() + 2 * kFrame);
    AudioManager::Play(SFX_ui_click_generic);
    // Sound 12 is the first after the loop and the eleven short ones. It reuses the source of
    // sound 1, the earliest to become free, while the loop still holds its own.
    EXPECT_EQ(&Source(12), &Source(1));
    AudioManager::Stop(SFX_ui_pause_resume);
    EXPECT_FALSE(Source(0).IsPlaying());
    EXPECT_TRUE(Source(12).IsPlaying());
    EXPECT_EQ(poolSize(), 12u);
}

TEST_F(AudioManagerTest, AClipThatBeginsInALongFrameIsHeardWhole) {
    auto& manager = Manager();
    constexpr double kLong = 0.2;
    Timers::After(&manager, 0.01f, [] { AudioManager::Play(SFX_gameplay_cards_play01); });
    // The timer fires within this one long step. A clip charged with the whole step would be over
    // before the check, which comes two frames short of its length.
    Running().Step(kLong);
    ASSERT_EQ(heard.sounds.size(), 1u);
    Wait(manager.GetAudioClip(SFX_gameplay_cards_play01)->Length() - 2 * kFrame);
    EXPECT_TRUE(Source(0).IsPlaying());
}

TEST_F(AudioManagerTest, MuteSwitchesAreStoredAndWinOverTheDefaults) {
    // Lists the groups at exactly -80 decibels, in the order of the enumeration.
    const auto muted = [] {
        auto groups = EnumValues<Group>();
        std::erase_if(groups, [](Group group) { return AudioMixer::Decibels(group) != -80; });
        return groups;
    };
    auto& first = Manager();
    first.SetIsSFXMuted(true);
    EXPECT_THAT(muted(), ElementsAre(Group::UIX, Group::SFX));
    EXPECT_EQ(Preferences::GetInt("sfxMuted"), 1);

    Restart();
    auto& second = Spawn<AudioManager>();
    // A default set before Initialize() loses to what was stored before the restart, so music
    // stays audible.
    second.isMusicMuted = true;
    second.Initialize();
    EXPECT_THAT(muted(), ElementsAre(Group::UIX, Group::SFX));
    second.SetIsSFXMuted(false);
    second.SetIsMusicMuted(true);
    // Muting the master lowers its own group alone, and muting music takes the ambience with it;
    // the effects stay off the list.
    second.SetIsMasterMuted(true);
    EXPECT_THAT(muted(), ElementsAre(Group::Master, Group::Ambience, Group::Music));
}

TEST_F(AudioManagerTest, TheCurrentSnapshotIsNotBegunAgain) {
    Manager();
    const AudioSnapshotData& muted = AudioManager::Settings().mutedSnapshot;
    // Two waits of 0.6 make 1.2 transitions. Had the second call begun the transition again, it
    // would stand at 0.6 and the gain would still be above zero.
    for (int half = 0; half < 2; ++half) {
        EXPECT_GT(AudioMixer::Gain(Group::SFX), 0);
        AudioManager::SetCurrentSnapshot(muted);
        Wait(muted.transitionTime * 0.6);
    }
    EXPECT_EQ(AudioMixer::Gain(Group::SFX), 0);
}

TEST_F(AudioManagerTest, AnotherAmbienceFadesInWhileTheOldOneFadesOutFromWhereItWas) {
    const AudioSettingsAsset settings{.ambienceFadeInDuration = 2, .ambienceFadeOutDuration = 1};
    auto& manager = Manager();
    manager.settings = &settings;
    manager.PlayAmbience(AudioClipData::Of(AMB_paris_loop_01));
    Wait(1);
    // Neither this range nor the misspelt name below may start a second sound or disturb the fade
    // in progress.
    manager.PlayAmbience(AudioClipData::OneOf(AMB_london_loop_01, AMB_tokyo_loop_01));
    manager.PlayAmbience({.audioClips = {"misspelt"}});
    ASSERT_EQ(heard.sounds.size(), 1u);
    EXPECT_NEAR(Source(0).volume, 0.5, 0.02);

    manager.PlayAmbience(AudioClipData::Of(AMB_tokyo_loop_01));
    // The old clip fades from the 0.5 it had reached, not from 1: half of its one second leaves
    // 0.25. The new one is a quarter through its two seconds, also 0.25.
    Wait(0.5);
    EXPECT_NEAR(Source(0).volume, 0.25, 0.02);
    EXPECT_NEAR(Source(1).volume, 0.25, 0.02);
    Wait(20);
    EXPECT_FALSE(Source(0).IsPlaying());
    EXPECT_TRUE(Source(1).IsPlaying());
    EXPECT_EQ(Source(1).volume, 1);
}

TEST_F(AudioManagerTest, MusicFadesAtItsEndOrFasterWhenReplaced) {
    const AudioSettingsAsset settings{.musicFadeOutDuration = 2, .prevMusicFadeOutDuration = 0.5f};
    auto& manager = Manager();
    manager.settings = &settings;
    const auto music = AudioClipData::Of(MUS_paris_loop_01, Group::Music);
    manager.SetMusicData(AudioClipData::Of(MUS_tokyo_loop_01));
    Wait(1);
    manager.SetMusicData(music);
    // Setting the same music again while it plays has no effect; the count of two further down
    // would show a restart.
    manager.SetMusicData(music);
    Wait(0.25);
    EXPECT_NEAR(Source(0).volume, 0.5, 0.04);
    // Together with the 0.25 above this reaches one second before the end, the middle of the
    // two-second fade.
    Wait(manager.GetAudioClip(MUS_paris_loop_01)->Length() - 1.25);
    EXPECT_NEAR(Source(1).volume, 0.5, 0.04);
    Wait(2);
    EXPECT_EQ(heard.sounds.size(), 2u);
    // The music has run out by now, so the same description starts it afresh.
    manager.SetMusicData(music);
    EXPECT_EQ(heard.sounds.size(), 3u);
}

TEST_F(AudioManagerTest, ADelayedPlayerRepeatsUntilItIsDestroyed) {
    Manager();
    auto& player = Spawn<DelayedAudioPlayer>();
    // Looping keeps both sounds going, so that their silence at the end can only come from
    // destroying the player.
    player.audio = Looping(SFX_ui_pause);
    Wait(3);
    player.timeBetweenAudio = 2;
    Wait(1.9);
    EXPECT_THAT(heard.Paths(), IsEmpty());
    // Now 4.2 seconds after the interval was set, which covers the repeats at 2 and 4 seconds.
    Wait(2.3);
    EXPECT_EQ(heard.sounds.size(), 2u);
    player.Object().Destroy();
    Frames();
    EXPECT_FALSE(Source(0).IsPlaying() || Source(1).IsPlaying());
}

TEST_F(AudioManagerTest, ADescriptionIsReadByNamesOrNumbersAndSurvivesWriting) {
    const auto data =
        Json::Parse(R"({"Delay": 0.5, "AudioMixerGroup": 3, "AudioClips": ["SFX_ui_pause", 111]})").As<AudioClipData>();
    // Volume and loop are missing from the text and take their defaults, 1 and false. The number
    // 111 is turned into its name, so writing and reading again gives an equal value.
    EXPECT_EQ(data, (AudioClipData{1, 0.5f, false, Group::UIX, {"SFX_ui_pause", "SFX_ui_summary_rise"}}));
    EXPECT_EQ(Json::From(data).As<AudioClipData>(), data);
}

TEST_F(AudioManagerTest, EveryClipOfTheGameIsThereAudibleUnclippedAndCleanAtItsEnds) {
    // Maps each path to whether it is meant to loop. Later entries overwrite earlier ones, so a
    // clip that the sound configuration uses is held to the stricter rule for single sounds.
    std::map<std::string, bool> loops;
    for (const auto& [name, number] : EnumMembers<eAudioTypes>())
        loops[AudioManager::Database().audioAssets.at(number)] =
            name.starts_with("AMB") || engine::Contains(name, "_loop") || engine::Contains(name, "_idle");
    for (const auto& entry : Assets::Load<SoundManagerConfig>("SoundManagerConfig").soundConfiguration)
        for (const auto& variant : entry.clips) loops[variant.audioClip] = false;
    loops["sounds/podium"] = false;  // which its animation plays by itself

    for (const auto& [path, loop] : loops) {
        SCOPED_TRACE(path);
        const auto frames = AudioClip::Load(path)->Frames();
        int peak = 0;
        double sum = 0;
        for (const AudioClip::Frame *frame = frames.data(), *end = frame + frames.size(); frame != end; ++frame) {
            for (const int sample : {frame->left, frame->right})
                if (std::abs(sample) > peak) peak = std::abs(sample);
            sum += frame->left;
        }
        EXPECT_GT(peak, 1500);
        EXPECT_LT(peak, 30000);
        // A mean away from zero would be a constant offset in the recording.
        EXPECT_NEAR(sum / frames.size(), 0, 5);
        // A loop must join its own start: with a peak of 12000 the step may be 1200 at most. A
        // single sound begins within 10 of silence and ends on exactly zero.
        EXPECT_NEAR(frames.front().left, loop ? frames.back().left : 0, loop ? peak / 10 : 10);
        EXPECT_TRUE(loop || frames.back().left == 0);
    }
}

}  // namespace
