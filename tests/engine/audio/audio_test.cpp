/*
 * Checks playback by listening: sources play a clip of constant level, and the tests read the
 * samples that come out. The first fixture renders the mixer by hand in step with the frames, so
 * moments and gains can be compared exactly. The second opens a real device through SDL, whose
 * disk driver writes to a file, and has to wait by the machine's clock. There the file is swapped
 * for a link, a pipe or nothing to make the device fail, hang or be missing.
 */
#include <SDL.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/audio/audio_device.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/voice_mixer.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Half of full scale from the first frame to the last: the worst case for clicks.
std::shared_ptr<const AudioClip> Steady(float seconds) {
    // 16384 of 32768 is 0.5, the level that tests expect at full volume. As it is constant, a
    // sample shows the gain directly: 0.25 means that the volume is halved.
    return std::make_shared<AudioClip>("steady",
                                       std::vector(seconds * AudioClip::kRate, AudioClip::Frame{16384, 16384}));
}

// A click is a jump between neighbouring samples, so the largest difference measures the worst
// one. Fewer than two samples give 0.
float LargestStep(const std::vector<float>& samples) {
    float largest = 0;
    for (std::size_t i = 1; i < samples.size(); ++i) largest = std::max(largest, std::abs(samples[i] - samples[i - 1]));
    return largest;
}

class AudioTest : public EngineTest {
protected:
    AudioTest() { ConnectAudioOutput(output); }

    // The source is returned before it plays, so that a test can set pitch, loop or group first.
    AudioSource& Source(float seconds) {
        auto& source = Spawn<AudioSource>();
        source.clip = Steady(seconds);
        return source;
    }
    // Runs the frames and the output side by side, and gives the last sample.
    float Listen(double seconds) {
        // Holds a sixtieth of a second in stereo, with left and right alternating; the loop below
        // keeps every second value, the left ones.
        std::vector<float> buffer(2 * AudioClip::kRate / 60);
        for (int frame = 0; frame < std::lround(seconds * 60); ++frame) {
            Frames();
            output->Render(buffer);
            for (std::size_t i = 0; i < buffer.size(); i += 2) left.push_back(buffer[i]);
        }
        return left.back();
    }

    std::shared_ptr<VoiceMixer> output = std::make_shared<VoiceMixer>();
    // Starts with a sample of silence, so that a hard start counts as a step. It grows across
    // calls of Listen, so seams between them are checked too.
    std::vector<float> left{0};
};

TEST_F(AudioTest, DelayAndPitchDecideWhenASourceSoundsEvenAtTimeScaleZero) {
    Clock::SetTimeScale(0);
    auto& source = Source(1);
    source.pitch = 2;
    // The delay is half a second regardless of pitch, while the clip of one second lasts half as
    // long at pitch 2. It sounds from 0.5 to 1.0, and the samples are taken at 0.45, 0.55, 0.95
    // and 1.05.
    source.Play(0.5f);
    EXPECT_EQ(Listen(0.45), 0);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_FLOAT_EQ(Listen(0.1), 0.5f);
    EXPECT_FLOAT_EQ(Listen(0.4), 0.5f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(Listen(0.1), 0);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, NeitherStartNorSeamNorChangeNorPauseNorEndClicks) {
    // At pitch 1.3 the loop starts over about every 0.023 seconds, so the first 0.2 seconds cross
    // eight seams.
    auto& source = Source(0.03f);
    source.loop = true;
    source.pitch = 1.3f;
    source.Play();
    EXPECT_FLOAT_EQ(Listen(0.2), 0.5f);
    source.volume = 0.5f;
    EXPECT_FLOAT_EQ(Listen(0.1), 0.25f);
    Running().SetPaused(true);
    EXPECT_EQ(Listen(0.1), 0);
    Running().SetPaused(false);
    EXPECT_FLOAT_EQ(Listen(0.1), 0.25f);
    source.Object().Destroy();
    EXPECT_EQ(Listen(0.1), 0);
    // A bare cut from 0.5 to silence would be a step of 0.5. Staying under 0.02 takes a ramp of
    // more than 25 samples.
    EXPECT_LT(LargestStep(left), 0.02f);
}

TEST_F(AudioTest, APauseSilencesWithoutAFurtherFrameAndKeepsThePlace) {
    auto& source = Source(0.3f);
    source.Play();
    Listen(0.1);
    Running().SetPaused(true);
    std::vector<float> buffer(2048);
    // No frame runs between the pause and this call, so the pause itself has to tell the output to
    // fade.
    output->Render(buffer);
    EXPECT_EQ(buffer.back(), 0);
    // This is longer than the 0.2 seconds that the clip has left; it would be over if its place
    // moved on during the pause.
    Listen(1);
    Running().SetPaused(false);
    EXPECT_FLOAT_EQ(Listen(0.1), 0.5f);
    EXPECT_TRUE(source.IsPlaying());
}

TEST_F(AudioTest, ASoundCanStillBeStoppedAfterAPauseWithoutFrames) {
    auto& source = Source(1);
    source.Play();
    Listen(0.1);
    Running().SetPaused(true);
    Running().SetPaused(false);
    // One step of 60 seconds takes the game's clock far past the end of the clip, but the output
    // has rendered nothing meanwhile and still has sound left. Stop has to reach it all the same.
    Running().Step(60);
    source.Stop();
    EXPECT_EQ(Listen(0.1), 0);
}

TEST_F(AudioTest, GroupMasterAndListenerMultiplyAndAMuteIsSilence) {
    auto& source = Source(5);
    source.group = MixerGroup::SFX;
    source.Play();
    // About -6.02 dB is a factor of 0.5 and -20 dB one of 0.1. With the listener's 0.5 and the
    // clip's 0.5 this makes 0.0125.
    AudioMixer::SetDecibels(MixerGroup::SFX, -6.0206f);
    AudioMixer::SetDecibels(MixerGroup::Master, -20);
    AudioMixer::SetDecibels(MixerGroup::Music, AudioMixer::kMuted);
    AudioListener::SetVolume(0.5f);
    EXPECT_NEAR(Listen(0.1), 0.5 * 0.5 * 0.1 * 0.5, 1e-5);
    source.group = MixerGroup::Music;
    EXPECT_EQ(Listen(0.1), 0);
    // Without a group neither the group's gain nor the master's applies; the listener's 0.5
    // remains and gives 0.25.
    source.group.reset();
    EXPECT_FLOAT_EQ(Listen(0.1), 0.25f);
}

TEST_F(AudioTest, SnapshotsBlendByWeightFromWhereTheMixIs) {
    const MixerSnapshot snapshots[] = {{}, {{0, 0, AudioMixer::kMuted, 0, 0}}};
    // Weights of 1 and 3 count as a quarter and three quarters, so the music heads for a gain of
    // 0.25. Halfway there from 1 it stands at 0.625.
    AudioMixer::TransitionToSnapshots(snapshots, std::array{1.0f, 3.0f}, 1);
    Frames(30);
    EXPECT_NEAR(AudioMixer::Gain(MixerGroup::Music), 0.625, 1e-3);
    AudioMixer::TransitionToSnapshots(snapshots, std::array{1.0f, 0.0f}, 1);
    // Weights that add up to 0 leave the running blend alone. It goes from 0.625 towards 1 and is
    // at 0.8125 after half its second.
    AudioMixer::TransitionToSnapshots(snapshots, std::array{0.0f, 0.0f}, 0);
    Frames(30);
    EXPECT_NEAR(AudioMixer::Gain(MixerGroup::Music), 0.8125, 1e-3);
    EXPECT_FLOAT_EQ(AudioMixer::Gain(MixerGroup::SFX), 1);
}

TEST_F(AudioTest, ManySoundsAtOnceStayInRangeAndTheLimiterLetsGoAgain) {
    Source(3).Play();
    // Twenty-one voices of 0.5 would add up to 10.5. The short ones end after 0.2 seconds, and the
    // one left must return to its full 0.5.
    for (int i = 0; i < 20; ++i) Source(0.2f).Play();
    EXPECT_GT(Listen(0.1), 0.9f);
    EXPECT_FLOAT_EQ(Listen(1), 0.5f);
    EXPECT_LT(std::ranges::max(left), 1);
}

TEST_F(AudioTest, AnOutputThatComesLateJoinsWhatIsPlaying) {
    ConnectAudioOutput(nullptr);
    Source(1).Play();
    EXPECT_EQ(Listen(0.7), 0);
    // The output joins 0.7 seconds into the clip. That the sound is over at 1.1 shows that it did
    // not begin again from the start.
    ConnectAudioOutput(output);
    EXPECT_FLOAT_EQ(Listen(0.2), 0.5f);
    EXPECT_EQ(Listen(0.2), 0);
}

TEST_F(AudioTest, AMissingOrDamagedClipIsLoggedOnceAndPlaysAsSilence) {
    // Taken from the original folder before the option is pointed elsewhere.
    const auto whole = options.generatedFolder / "sounds/chime.wav";
    options.generatedFolder = options.persistentFolder / "generated";
    std::filesystem::create_directories(options.generatedFolder);
    std::filesystem::copy_file(whole, options.generatedFolder / "cut.wav");
    std::filesystem::resize_file(options.generatedFolder / "cut.wav", 1000);
    std::ofstream(options.generatedFolder / "text.wav") << std::string(100, 'x');
    Restart();
    // The restart is what makes the new folder count, and the output is connected again after it.
    ConnectAudioOutput(output);

    for (const std::string path : {"missing", "cut", "text"}) {
        auto& source = Spawn<AudioSource>();
        source.clip = AudioClip::Load(path);
        source.Play();
        EXPECT_EQ(Listen(0.05), 0);
        // Loads the clip a second time. The single error expected below shows that the failure was
        // remembered.
        EXPECT_TRUE(AudioClip::Load(path)->IsPlaceholder());
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(path + ".wav")));
    }
}

// The device writes what it plays into a file.
class AudioDeviceTest : public EngineTest {
protected:
    AudioDeviceTest() {
        std::filesystem::create_directories(file.parent_path());
        // Both variables must be set before a device is opened, since SDL looks them up then.
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    }
    ~AudioDeviceTest() override { unsetenv("SDL_AUDIODRIVER"); }

    // The device lives on the machine's clock.
    bool Await(const std::function<bool()>& condition) {
        // Simulated seconds can pass faster than a real device opens, so each check sleeps for a
        // moment of real time.
        return WaitUntil(
            [&] {
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
                return condition();
            },
            60);
    }
    void PlayOn() {
        auto& source = Spawn<AudioSource>();
        source.clip = Steady(0.1f);
        // Looping keeps the sound going however late the device gets ready.
        source.loop = true;
        source.Play();
    }
    // Reads the file from its beginning at each call. The exact 0.5 comes once the fade-in is
    // complete; a missing file counts as not heard.
    bool IsHeard() const {
        std::ifstream written(file, std::ios::binary);
        for (float sample; written.read(reinterpret_cast<char*>(&sample), sizeof sample);)
            if (sample == 0.5f) return true;
        return false;
    }

    const std::filesystem::path file = options.persistentFolder / "device.raw";
};

TEST_F(AudioDeviceTest, WhatIsPlayedReachesTheDevice) {
    const AudioDevice device;
    PlayOn();
    EXPECT_TRUE(Await([this] { return IsHeard(); }));
}

TEST_F(AudioDeviceTest, ALostDeviceIsOpenedAgainAndPlaysOn) {
    std::filesystem::create_symlink("/dev/full", file);  // it fails at the first sample
    const AudioDevice device;
    PlayOn();
    ASSERT_TRUE(Await([&] { return device.IsOpen(); }));
    // Removes the link and not its target, so the next attempt to open creates an ordinary file
    // there.
    std::filesystem::remove(file);
    EXPECT_TRUE(Await([this] { return IsHeard(); }));
    EXPECT_THAT(Logged(), testing::IsEmpty());
}

TEST_F(AudioDeviceTest, ASoundServerThatHangsDoesNotKeepTheProgramFromEnding) {
    // Opening a pipe for writing blocks until somebody reads from it, which stands in for the
    // hanging server.
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    std::optional<AudioDevice> device(std::in_place);
    ASSERT_TRUE(Await([] { return SDL_GetCurrentAudioDriver() != nullptr; }));
    // Has to return although the opening is still blocked.
    device.reset();
    // The reader releases the blocked opening, and the clean-up that was left behind can finish;
    // O_NONBLOCK keeps this call from waiting for a writer.
    const int listener = open(file.c_str(), O_RDONLY | O_NONBLOCK);  // it answers at last
    EXPECT_TRUE(Await([] { return SDL_GetCurrentAudioDriver() == nullptr; }));
    close(listener);
}

TEST_F(AudioDeviceTest, AMachineWithoutSoundCostsOneLine) {
    // SDL has no driver of this name, so each attempt fails. The further second of waiting shows
    // that the message is not repeated.
    setenv("SDL_AUDIODRIVER", "none", 1);
    const AudioDevice device;
    ASSERT_TRUE(Await([&] { return !Logged().empty(); }));
    Wait(1);
    EXPECT_FALSE(device.IsOpen());
    EXPECT_THAT(Logged(), ElementsAre(HasSubstr("No sound")));
}

}  // namespace
