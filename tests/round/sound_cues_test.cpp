/*
 * Checks that sounds go with what is seen. One test plays to a moment on the screen, notes when it
 * shows, and compares that with the time at which the sound started. The other mixes the sound
 * itself, frame by frame, while a column of the podium grows, and looks for silence.
 */
#include "engine/audio/voice_mixer.h"
#include "lobby/experience/player_earned_experience_view.h"
#include "round/animations/animation_manager.h"
#include "round/animations/final_score_diagram_animation.h"
#include "round/animations/one_column.h"
#include "round/screens/player_stats_view.h"
#include "round/screens/round_end_state_view.h"
#include "stage/table_stage.h"
#include "support/heard.h"

namespace {

class SoundCues : public TableStage {
protected:
    void OpenBoard() {
        SitDown({.hands = {"AS", "QS", "KS", "2H"}, .gameScores = {6, 9, 12, 9}, .round = 2});
        PlayCard();
        Await("the board", [this] { return CanTap("CONTINUE"); });
    }
    static float Alpha(const SceneObject& object) { return object.GetAbove<CanvasGroup>()->alpha; }
    // Needs an open board with a row for seat 0. The icon counts as shown as soon as its alpha has
    // left 0.
    static bool ShieldIsShown() {
        const auto rows = SceneObject::Find<RoundEndStateView>()->Object().GetAllBelow<PlayerStatsView>();
        const auto human = std::ranges::find(rows, 0, [](const auto& row) { return row->PlayerID; });
        return Alpha(*(*human)->Object().FindChild("powerup_points_blocker_icon")) > 0;
    }
};

TEST_F(SoundCues, ASoundStartsWithItsPicture) {
    struct Cue {
        std::string picture;
        std::function<void()> lead;
        std::function<bool()> shows;
        std::string sound;
    };
    const auto leaveBoard = [this] {
        OpenBoard();
        Tap("CONTINUE");
    };
    const auto blockPoints = [this] {
        OpenBoard();
        SceneObject::Find<RoundEndStateView>()->UpdatePointsAfterPointBlocker();
    };
    std::vector<Cue> cues = {
        {"the board leaves", leaveBoard, [this] { return Alpha(*ObjectWith("ROUND 2")) < 1; }, "sounds/sweep_up"},
        {"the blocker locks the points", blockPoints, ShieldIsShown, "sounds/lock"}};
    // The hearts go to seat 3, whose 46 + 4 = 50 points end the game. The human's 0, 20 or 60 then
    // means first, second or last place, so the experience is tried after different banners.
    for (const int score : {0, 20, 60}) {
        const auto endGame = [this, score] {
            SitDown({.hands = {"2H", "3H", "4H", "5H"}, .gameScores = {score, 10, 25, 46}, .round = 3});
            PlayCard();
        };
        cues.push_back({Format("the experience comes after the banner of {0} points", score), endGame,
                        [] { return bool(SceneObject::Find<PlayerEarnedExperienceView>()); }, "sounds/summary_drop"});
    }

    for (const Cue& cue : cues) {
        SCOPED_TRACE(cue.picture);
        Restart();
        // Made after the restart and before the lead, so it hears only what belongs to this cue.
        const Heard heard;
        cue.lead();
        Await(cue.picture, cue.shows);
        const double shown = Clock::RealTime();
        // A sound that comes late is still recorded, and then fails by its time instead of seeming
        // to be missing.
        Wait(2);
        const auto sound = std::ranges::find(heard.sounds, cue.sound, &Heard::Sound::path);
        ASSERT_NE(sound, heard.sounds.end());
        EXPECT_NEAR(sound->time, shown, 0.1);
    }
}

TEST_F(SoundCues, ThePodiumsColumnsDoNotGrowInSilence) {
    SitDown();
    const auto output = std::make_shared<VoiceMixer>();
    ConnectAudioOutput(output);
    AnimationManager::Instance()->DebugSetWin3Place(true);
    const SceneObject& column =
        AnimationManager::Instance()->GetFinalScoreDiagramAnimation()->listOneColumn.front()->Object();

    int growing = 0, heard = 0;
    // Room for a sixtieth of a second in two channels, to go with one frame.
    std::vector<float> samples(2 * AudioClip::kRate / 60);
    for (int frame = 0; frame < 3 * 60; ++frame) {
        const float before = column.Size().y;
        Frames();
        output->Render(samples);
        // Frames in which the column rests may be silent, so they are left out.
        if (column.Size().y <= before) continue;
        ++growing;
        heard += std::ranges::max(samples) > 0.002f;
    }
    EXPECT_GT(growing, 60);
    // Up to a tenth of the growing frames may be silent: of 100, at least 91 must be heard.
    EXPECT_GT(heard, 0.9 * growing);
}

}  // namespace
