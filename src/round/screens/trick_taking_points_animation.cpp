#include "round/screens/trick_taking_points_animation.h"

#include "foundation/audio/audio_manager.h"
#include "foundation/util/interpolators.h"
#include "game/engine/hearts_game.h"
#include "game/rules/hearts_rules.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/hearts_game_events.h"
#include "table/transitions/transition_factory.h"
#include "ui/house/house.h"

using Bus = Hearts::NotificationManager;
using AnimationSettings = TrickTakingPointsAnimation::AnimationSettings;

namespace {

constexpr int kQueenPoints = 13, kMoonPoints = HeartsRules::ShootTheMoonScore;
constexpr int kPoolSize = 4;
constexpr float textAnimationDelay = 0.18f;
constexpr float kBadgeSize = 170, kLandedScale = 0.4f;  // it lands as large as the seat's token

// For one point to four, and for more.
using TakePointsAudio = std::array<eAudioTypes, 5>;
using enum eAudioTypes;
constexpr TakePointsAudio playerTakePointsAudio{SFX_gameplay_hearts_player_takeA, SFX_gameplay_hearts_player_takeB,
                                                SFX_gameplay_hearts_player_takeC, SFX_gameplay_hearts_player_takeD,
                                                SFX_gameplay_hearts_queen_of_spades};
constexpr TakePointsAudio opponentTakePointsAudio{
    SFX_gameplay_hearts_opponent_takeA, SFX_gameplay_hearts_opponent_takeB, SFX_gameplay_hearts_opponent_takeC,
    SFX_gameplay_hearts_opponent_takeD, SFX_gameplay_hearts_opponent_takeD};

HeartsGame& Game() { return *GameInstanceManager::RunningGame(); }

AnimationSettings Flight(Ref<SceneObject> start, std::vector<Ref<SceneObject>> stops, std::vector<float> shares,
                         float seconds, const Curve& scale) {
    const Curve way = Curve::Along(Ease::InOutCubic);
    return {std::move(start),      std::move(stops),  seconds,
            std::move(shares),     {way, way, way},   {{0, 0}, {0.35f, 1, Ease::OutBack}},
            {scale, scale, scale}, Curve::Constant(1)};
}

Label& AddToken(SceneObject& parent, Sprite sprite, Vec2 position = {}) {
    using namespace house;
    SceneObject& token = AddPicture(parent, std::move(sprite), {{kBadgeSize, kBadgeSize}, position}).Object();
    return AddText(token, "", type::Number(80).Colored(Color::White()).Fitted(TextFit::Overflow), {{}, {0, 2}});
}

}  // namespace

// One badge: a heart or the spade with its points, or the two side by side.
class TrickTakingPointsText : public Component {
public:
    static TrickTakingPointsText& Create(SceneObject& parent) {
        SceneObject& root = house::AddBox(parent, "PointsText", {});
        root.SetActive(false);
        auto& badge = root.Add<TrickTakingPointsText>();
        badge.text = AddToken(root, "heart_token");
        badge.onlyHeartTransform = badge.text->Object().Parent();
        badge.backImage = badge.onlyHeartTransform->Get<Image>();

        SceneObject& both = house::AddBox(root, "HeartAndSpades", {});
        badge.heartAndSpadesTransform = both;
        AddToken(both, "spade_points", {-76, 0}).SetText(std::to_string(kQueenPoints));
        badge.textHearts = AddToken(both, "heart_token", {76, 0});

        badge.transformInterpolator = root.Add<TransformInterpolator>();
        badge.alphaInterpolator = root.Add<AlphaInterpolator>();
        badge.alphaInterpolator->SetText(badge.text);
        return badge;
    }

    void Dress(int points) {
        Point = points;
        const bool single = points <= kQueenPoints || points == kMoonPoints;
        onlyHeartTransform->SetActive(single);
        heartAndSpadesTransform->SetActive(!single);
        text->SetText(std::to_string(points));
        textHearts->SetText(std::to_string(points - kQueenPoints));
        if (const auto root = GameHeartsManager::Instance())
            backImage->sprite = points == kQueenPoints ? root->backScoreSpades : root->backScoreHearts;
    }

    // The flight begins with the next activation.
    void ApplySettingsToText(const AnimationSettings& settings, Ref<SceneObject> seat) {
        Settings = &settings;
        auto stops = settings.pointsTextStops;
        if (!stops.back()) stops.back() = std::move(seat);
        transformInterpolator->SetStartTransform(settings.pointsTextStart);
        transformInterpolator->SetStops(std::move(stops));
        transformInterpolator->SetDurations(settings.pointsTextTotalDuration, 0, settings.pointsTextDurationsPercs);
        transformInterpolator->SetPositionCurves(settings.pointsTextPositionCurves);
        transformInterpolator->SetRotationCurve(settings.pointsTextRotationCurve);
        transformInterpolator->SetScaleCurves(settings.pointsTextScaleCurves);
        alphaInterpolator->SetDuration(settings.pointsTextTotalDuration);
        alphaInterpolator->SetOpacityCurve(settings.pointsTextOpacityCurve);
        Object().SetLocalScale(settings.pointsTextScaleCurves.Evaluate(0));
    }

    void Retire() {
        inFlight = false;
        Object().SetActive(false);
    }

    const AnimationSettings* Settings = nullptr;
    int Point = 0, TargetPlayerID = -1;
    bool inFlight = false;

private:
    Ref<Label> text, textHearts;
    Ref<Image> backImage;
    Ref<SceneObject> onlyHeartTransform, heartAndSpadesTransform;
    Ref<TransformInterpolator> transformInterpolator;
    Ref<AlphaInterpolator> alphaInterpolator;
};

TrickTakingPointsAnimation& TrickTakingPointsAnimation::Create(SceneObject& canvas,
                                                               std::vector<Ref<SceneObject>> scoreBoards) {
    SceneObject& root = house::AddBox(canvas, "TrickPoints");
    auto& animation = root.Add<TrickTakingPointsAnimation>();
    animation.scoreBoards = std::move(scoreBoards);
    for (int i = 0; i < kPoolSize; ++i) animation.pointsTexts.emplace_back(TrickTakingPointsText::Create(root));

    // Beside the trick, whose cards are still being read.
    SceneObject& appears = house::AddBox(root, "Appears", {{}, {270, -170}});
    appears.SetAngle(18);
    SceneObject& hovers = house::AddBox(root, "Hovers", {{}, {280, -140}});
    SceneObject& middle = house::AddBox(root, "Middle", {{}, {0, 90}});
    constexpr float kMoonScale = 1.6f;
    animation.avoidPointsSettings =
        Flight(appears, {hovers, nullptr}, {0.45f, 0.55f}, 0.9f,
               {{0, 0}, {0.28f, 1, Ease::OutBack}, {0.5f, 1}, {1, kLandedScale, Ease::InQuad}});
    animation.shootTheMoonStartSettings = Flight(nullptr, {middle, middle}, {0.7f, 0.3f}, 0.9f,
                                                 {{0, kLandedScale}, {0.75f, kMoonScale, Ease::InOutQuad}});
    animation.shootTheMoonEndSettings =
        Flight(middle, {nullptr}, {1}, 0.6f, {{0, kMoonScale}, {1, kLandedScale, Ease::InOutQuad}});
    return animation;
}

void TrickTakingPointsAnimation::Initialize() {
    Uninitialize();
    Bus::AddObserverToEvent(HeartsGameEvents::OnPlayerRoundScoreAdded, this,
                            &TrickTakingPointsAnimation::OnPlayerRoundScoreUpdated);
}

void TrickTakingPointsAnimation::Uninitialize() {
    Bus::RemoveObserverFromEvent(HeartsGameEvents::OnPlayerRoundScoreAdded, this,
                                 &TrickTakingPointsAnimation::OnPlayerRoundScoreUpdated);
    StopAllRoutines();
    for (const auto& badge : pointsTexts)
        if (badge) badge->Retire();
    if (HeartsGame* game = GameInstanceManager::RunningGame()) game->RemoveAnimation(PointsTextAnimationID);
}

bool TrickTakingPointsAnimation::SkipAnimations() { return Game().TransitionFactory().skipTransitions; }

void TrickTakingPointsAnimation::PlayTakePointsAudio(int seat, int points) {
    const auto& clips = Game().GetPlayerInfoByID(seat).IsHuman() ? playerTakePointsAudio : opponentTakePointsAudio;
    AudioManager::Play(AudioClipData::Of(clips[std::min<std::size_t>(points, clips.size()) - 1]));
}

void TrickTakingPointsAnimation::OnPlayerRoundScoreUpdated(Sender, const RoundScoreAddedEventArgs& args) {
    if (args.AddAmount <= 0 || args.AddAmount == kMoonPoints) return;
    PlayTakePointsAudio(args.PlayerID, args.AddAmount);
    PlayQueuedAnimation(avoidPointsSettings, PreparePointsTexts(args.AddAmount, {args.PlayerID}, avoidPointsSettings));
}

void TrickTakingPointsAnimation::DoShootTheMoonStartAnimation(int shooter) {
    shootTheMoonPlayerID = shooter;
    if (SetPlayerRoundScore) SetPlayerRoundScore(shooter, -kMoonPoints, 0);
    shootTheMoonStartSettings.pointsTextStart = scoreBoards.at(shooter);
    PlayQueuedAnimation(shootTheMoonStartSettings,
                        PreparePointsTexts(kMoonPoints, {shooter}, shootTheMoonStartSettings));
}

void TrickTakingPointsAnimation::DoShootTheMoonEndAnimation() {
    const int seats = Game().PlayerCount();
    std::vector<int> others;
    for (int step = 1; step < seats; ++step) others.push_back((shootTheMoonPlayerID + step) % seats);
    PlayQueuedAnimation(shootTheMoonEndSettings, PreparePointsTexts(kMoonPoints, others, shootTheMoonEndSettings));
}

TrickTakingPointsAnimation::Badges TrickTakingPointsAnimation::PreparePointsTexts(int points,
                                                                                  const std::vector<int>& seats,
                                                                                  const AnimationSettings& settings) {
    Badges badges;
    for (const int seat : seats) {
        const auto badge = SkipAnimations() ? nullptr : GetAvailablePointsText();
        if (!badge) {
            Credit(seat, points);
            continue;
        }
        badge->TargetPlayerID = seat;
        badge->Dress(points);
        badge->ApplySettingsToText(settings, scoreBoards.at(seat));
        badges.push_back(badge);
    }
    return badges;
}

Ref<TrickTakingPointsText> TrickTakingPointsAnimation::GetAvailablePointsText() {
    for (const auto& badge : pointsTexts)
        if (!std::exchange(badge->inFlight, true)) return badge;
    Log::Error("GetAvailablePointsText returns NULL, shouldnt happen");
    return nullptr;
}

void TrickTakingPointsAnimation::PlayQueuedAnimation(const AnimationSettings& settings, Badges badges) {
    if (badges.empty()) return OnAllAnimationsEnded(settings);
    if (Game().AreHandsEmpty() || Game().AnyPlayerAtShootTheMoonScore()) Game().AddAnimation(PointsTextAnimationID);
    for (int before = 0; const auto& badge : badges) StartRoutine(Fly(badge, textAnimationDelay * before++));
}

Routine TrickTakingPointsAnimation::Fly(Ref<TrickTakingPointsText> badge, float delay) {
    if (delay > 0) co_await Seconds(delay);
    badge->Object().SetActive(true);
    co_await Seconds(badge->Settings->pointsTextTotalDuration);
    badge->Retire();
    if (!GameInstanceManager::RunningGame()) co_return;
    Credit(badge->TargetPlayerID, badge->Point);
    if (IsAllAnimationsEnded()) OnAllAnimationsEnded(*badge->Settings);
}

void TrickTakingPointsAnimation::Credit(int seat, int points) {
    if (IncrementPlayerRoundScore)
        IncrementPlayerRoundScore(seat, points, Game().GetPlayerInfoByID(seat).CurrentRoundScore());
}

bool TrickTakingPointsAnimation::IsAllAnimationsEnded() const {
    return std::ranges::none_of(pointsTexts, [](const auto& badge) { return badge->inFlight; });
}

void TrickTakingPointsAnimation::OnAllAnimationsEnded(const AnimationSettings& settings) {
    Game().RemoveAnimation(PointsTextAnimationID);
    if (&settings == &shootTheMoonStartSettings) {
        DoShootTheMoonEndAnimation();
    } else if (&settings == &shootTheMoonEndSettings) {
        OnShootTheMoonAnimationFinished.Invoke();
    }
}
