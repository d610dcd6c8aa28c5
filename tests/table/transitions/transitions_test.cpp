/*
 * Checks how cards travel into a container: their timing, path, turn, sounds, interruption and
 * tuning through files. Most tests give a SmoothTransitionSettings to a transition, hand it over
 * together with the cards, and then watch the container's state while the clock runs. A container
 * counts as in transition until its last card has finished, and a new arrival ends the running
 * move at once.
 */
#include "engine/system/files.h"
#include "engine/system/json.h"
#include "foundation/audio/audio_manager.h"
#include "support/cards_test.h"
#include "support/heard.h"
#include "table/dormant/transition_factory_logger.h"
#include "table/transitions/smooth_transition.h"
#include "table/view2d/card_container_2d.h"

namespace {

// The cards lie at the origin and face forward; their destination stands 10 to the right, turned by 90 degrees.
class CardMoves : public CardsTest {
protected:
    CardMoves() {
        to.Object().SetLocalPosition({10, 0, 0});
        to.Object().SetLocalRotation(Quat::Euler({0, 90, 0}));
    }

    // The cards come from no container, and the delay is added before the first of them starts.
    void Move(std::string_view ids, SmoothTransitionSettings settings, float delay = 0, TransitionCurves curves = {}) {
        to.AddCards(nullptr, Some(ids), TransitionFactory::GetTransition(false, {settings, curves, {}}), delay);
    }
    Vec3 Place(std::string_view id) const { return One(id)->Object().WorldPosition(); }
    // Measures the angle from the unrotated pose, so it gives the amount of the turn but not its
    // direction.
    float Turn(std::string_view id) const { return AngleBetween({}, One(id)->Object().WorldRotation()); }

    CardContainer& to = Spawn<CardContainer>();
};

TEST_F(CardMoves, ASnapIsOverAtOnceAndReportedInTheNextFrame) {
    int ended = 0;
    to.OnTransitionEnded = [&] { ++ended; };
    Snap(to, "2C");
    EXPECT_THAT(Place("2C"), IsNear(Vec3(10, 0, 0)));
    EXPECT_FALSE(to.IsInTransition() || One("2C")->isTransitioning);
    // The cards are in place when the call returns, but listeners hear of it later and just once,
    // so code that reacts to the end cannot run inside the call that began the move.
    EXPECT_EQ(ended, 0);
    Frames(3);
    EXPECT_EQ(ended, 1);
}

TEST_F(CardMoves, CardsStartOneAfterAnother) {
    // Reverse order starts with 5C at 0.5 seconds; 4C, 3C and 2C follow at steps of 0.1, so 2C
    // moves from 0.8 to 0.9. The checks fall at 0.48, 0.76 and 0.98.
    Move("2C 3C 4C 5C", {.reverseOrder = true, .totalMovementTime = 0.1f, .moveCardDelay = 0.1f}, 0.5f);
    Wait(0.48);
    EXPECT_THAT(Place("5C"), IsNear(Vec3()));
    Wait(0.28);
    EXPECT_THAT(Place("5C"), IsNear(Vec3(10, 0, 0)));
    EXPECT_THAT(Place("2C"), IsNear(Vec3()));
    EXPECT_FALSE(One("5C")->isTransitioning);
    EXPECT_TRUE(One("2C")->isTransitioning && to.IsInTransition());
    Wait(0.22);
    EXPECT_THAT(Place("2C"), IsNear(Vec3(10, 0, 0)));
    EXPECT_FALSE(to.IsInTransition());
}

TEST_F(CardMoves, FollowTheEaseAndTheCurves) {
    Move("2C", {.totalMovementTime = 1, .totalRotationTime = 1}, 0, {.yOffsetCurve = Curve::Along(Ease::Linear)});
    Frames(27);  // with the head start, half the way
    // Path and turn stand at one half, 5 of 10 and 45 of 90 degrees, while the linear offset curve
    // gives 0.45. The lift therefore does not read the same progress value as the path.
    EXPECT_THAT(Place("2C"), IsNear(Vec3(5, 0.45f, 0)));
    EXPECT_NEAR(Turn("2C"), 45, 0.1f);
}

TEST_F(CardMoves, LastUntilEveryStageIsOver) {
    struct Case {
        SmoothTransitionSettings settings;
        double seconds;
    };
    // A turn starts after its own delay, but no later than the end of the movement: 0.1 + 0.5 =
    // 0.6, whereas a delay of 9 is cut to 0.3 and gives 0.8. The reset delay counts only if there
    // is an offset to return from, 0.3 + 0.4 = 0.7. With all three axes frozen the turn takes no
    // time.
    for (const auto& [settings, seconds] : {
             Case{{}, 0},
             Case{{.totalMovementTime = 0.3f, .useAnimation = true}, 0.3},
             Case{{.totalMovementTime = 0.3f, .totalRotationTime = 0.5f, .rotateCardDelay = 0.1f}, 0.6},
             Case{{.totalMovementTime = 0.3f, .totalRotationTime = 0.5f, .rotateCardDelay = 9}, 0.8},
             Case{{.totalMovementTime = 0.3f, .resetPositionDelay = 0.4f}, 0.3},
             Case{{.totalMovementTime = 0.3f, .resetPositionDelay = 0.4f, .positionOffset = {0, 1, 0}}, 0.7},
             Case{{.totalRotationTime = 5, .freezeRotationX = true, .freezeRotationY = true, .freezeRotationZ = true},
                  0},
         }) {
        const double start = Clock::GameTime();
        Move("2C", settings);
        ASSERT_TRUE(WaitUntil([&] { return !to.IsInTransition(); }));
        // Accepts from the exact duration up to 0.07 seconds more, so ending early fails. From the
        // second case on the card already lies at its destination, so the time must come from the
        // settings and not from the distance.
        EXPECT_NEAR(Clock::GameTime() - start, seconds + 0.035, 0.035) << Json::From(settings).Dump();
        EXPECT_NEAR(Turn("2C"), 90, 0.1f);
    }
}

TEST_F(CardMoves, ANewMoveEndsTheRunningOne) {
    Move("2C 3C", {.totalMovementTime = 1, .moveCardDelay = 1, .positionOffset = {0, 1, 0}});
    // At this moment 2C is under way and 3C, which waits a full second, has not started.
    Wait(0.2);
    to.AddCard(nullptr, One("4C"), nullptr);
    EXPECT_FALSE(to.IsInTransition() || One("2C")->isTransitioning);
    // Longer than the old move would have needed for 2C, so a routine that was still running would
    // show.
    Wait(1.5);
    // The interrupted 2C ends at its offset place without the way back, 3C goes straight to the
    // destination, and 4C, added without a transition, stays where it was.
    EXPECT_THAT(Place("2C"), IsNear(Vec3(10, 1, 0)));
    EXPECT_THAT(Place("3C"), IsNear(Vec3(10, 0, 0)));
    EXPECT_THAT(Place("4C"), IsNear(Vec3()));
}

TEST_F(CardMoves, AMutedMirrorSilencesOnlyTheImmediateSounds) {
    Spawn<AudioManager>().Initialize();
    AudioClipData now = AudioClipData::Of(eAudioTypes::SFX_gameplay_cards_play01);
    AudioClipData later = AudioClipData::Of(eAudioTypes::SFX_gameplay_cards_play02);
    later.delay = 0.3f;
    to.cardContainer2D = Spawn<CardContainer2D>();

    for (const bool muted : {false, true}) {
        // Built anew in each round, so the counts start at zero.
        const Heard heard;
        to.cardContainer2D->muteSound = muted;
        Move("2C", {.totalMovementTime = 0.5f, .audioClips = {now, later}});
        Wait(0.25);
        // Only the sound without a delay can have played by 0.25 seconds. Muting drops that one,
        // while the sound due at 0.3 is heard in both rounds.
        EXPECT_EQ(heard.sounds.size(), muted ? 0u : 1u);
        Wait(0.5);
        EXPECT_EQ(heard.sounds.size(), muted ? 1u : 2u);
    }
}

TEST_F(CardMoves, EveryKindOfTheGameEndsUnlessAllSnap) {
    using Factory = TransitionFactory;
    // The third factory is never initialized; its transitions must snap just like those of the one
    // told to skip.
    Factory factory, skipping, empty;
    factory.Initialize();
    skipping.Initialize();
    skipping.skipTransitions = true;
    for (const auto kind :
         {&Factory::GetDealTransitionFlip, &Factory::GetDealTransitionNoFlip, &Factory::GetSendPassTransition,
          &Factory::GetReceivePassTransition, &Factory::GetLocalPlayTransition, &Factory::GetOpponentPlayTransition,
          &Factory::GetTrickCollectTransition, &Factory::GetTrickWonTransition, &Factory::GetGoldenHandMoveInTransition,
          &Factory::GetGoldenHandMoveOutTransition}) {
        for (const Factory* snapping : {&skipping, &empty}) {
            to.AddCard(nullptr, One("2C"), (snapping->*kind)());
            EXPECT_FALSE(to.IsInTransition());
        }
        Factory::Transition move = (factory.*kind)();
        // Copied while the transition is still owned here, because it is moved into the container
        // below. The cast throws if a kind is not a smooth transition.
        const SmoothTransitionSettings settings = dynamic_cast<SmoothTransition&>(*move).Settings();
        for (const AudioClipData& sound : settings.audioClips) EXPECT_TRUE(sound.AudioClips());
        to.AddCard(nullptr, One("2C"), std::move(move));
        // Looks shortly before the end of the movement: a movement of 0.5 seconds is checked at
        // 0.45, a very short one at 0.1. After that it has 0.3 seconds to finish.
        Wait(std::max(0.1, 0.9 * settings.totalMovementTime));
        EXPECT_TRUE(to.IsInTransition());
        EXPECT_TRUE(WaitUntil([&] { return !to.IsInTransition(); }, 0.3));
    }
}

TEST_F(CardMoves, AreTunedThroughFiles) {
    TransitionFactory factory;
    factory.Initialize();
    // A copy, since loading changes the factory's settings in place.
    const TransitionSettingsAsset before = *factory.settings;
    TransitionFactoryLogger logger(factory);
    logger.SaveDealTransition();

    const auto file = Files::PathOf(Folder::Persistent, "transition_dealFlip_.txt");
    Json edited = Json::Parse(Files::Read(file).value());
    edited.Set("TotalMovementTime", 2);
    Files::Write(file, edited.Dump());
    // An empty object under this name must leave the send-pass settings as they were.
    Files::Write(Files::PathOf(Folder::Persistent, "old_send_pass"), "{}");
    logger.LoadDealTransition();
    logger.LoadSendPassTransition();

    // Only the edited value may differ after the round trip; the curves must not be lost either.
    SmoothTransitionSettings expected = before.dealFlip.settings;
    expected.totalMovementTime = 2;
    EXPECT_EQ(factory.settings->dealFlip.settings, expected);
    EXPECT_FALSE(factory.settings->dealFlip.curves.IsEmpty());
    EXPECT_EQ(factory.settings->sendPass.settings, before.sendPass.settings);
}

}  // namespace
