#include "round/powerups/power_up_card_animation.h"

#include "engine/ui/image.h"
#include "foundation/util/ui_tween_helpers.h"
#include "game/engine/hearts_game.h"
#include "table/cards/card.h"
#include "table/cards/hand.h"
#include "table/cards/level_info.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_2d.h"

void PowerUpCardAnimation::Show(Vec3 start, Vec3 through, Vec3 end, float startAngle, float endAngle, float time,
                                Callback shown) {
    Object().SetSize(smallSize);
    Object().SetAnchoredPosition(start.XY());
    Object().SetAngle(startAngle);
    image->SetEnabled(true);
    for (const auto& group : enableOnShow) group->alpha = 0;

    Fly(bigSize, time, through, end, showBezier, time);
    JoinTrails(&TrailData::show, time);
    JoinEnableOnShowCanvasGroupsAlpha(1, time);
    Sequence.Join(Tween::Turn(Object(), endAngle, time)).With(Ease::InOutQuad).OnComplete(std::move(shown));
    Object().SetActive(true);
}

void PowerUpCardAnimation::Hide(Vec3 through, Vec3 end, float endAngle, float time, float itemsHideTime,
                                float afterCloseTime, Callback hidden) {
    Fly(smallSize, time, through, end, hideBezier, time);
    JoinTrails(&TrailData::hide, time);
    JoinEnableOnShowCanvasGroupsAlpha(0, itemsHideTime);
    Sequence.Join(Tween::Turn(Object(), endAngle, time))
        .Call([this, hidden] {
            image->SetEnabled(false);
            if (hidden) hidden();
        })
        .Wait(afterCloseTime)
        .With(Ease::InOutQuad)
        .OnComplete([this] { Object().SetActive(false); });
}

// Scaled, not resized: a picture is drawn anew for every size.
void PowerUpCardAnimation::OnLateFrame() { face->SetScale(Object().Size().y / bigSize.y); }

void PowerUpCardAnimation::Fly(Vec2 size, float resizeTime, Vec3 through, Vec3 end, const BezierOffsets& offsets,
                               float time) {
    const Vec3 start = Object().AnchoredPosition();
    const auto near = [&](Vec3 point, int offset) { return point + Vec3(offsets[offset]); };
    const std::vector<Vec3> path{through, near(start, 0), near(through, 1), end, near(through, 2), near(end, 3)};
    KillSequence();
    Sequence = Tween::Sequence(this)
                   .Append(Tween::Resize(Object(), size, resizeTime))
                   .Join(UiTweenHelpers::AnchoredPath3D(Object(), path, time, PathType::CubicBezier));
}

void PowerUpCardAnimation::JoinTrails(TrailCurves TrailData::*curves, float time) {
    for (const TrailData& data : trailsData)
        Sequence.Join(UiTweenHelpers::ResizeTrail(data.trail, (data.*curves).start, (data.*curves).end, time));
}

void PowerUpCardAnimation::JoinEnableOnShowCanvasGroupsAlpha(float alpha, float time) {
    for (const auto& group : enableOnShow) Sequence.Join(Tween::Fade(group, alpha, time));
}

void ReDealPowerUpCardAnimation::StarReDealAnimation(const ReDealTimingParameters& timing, Vec3 through, Vec3 end,
                                                     Vec3 hidePoint, float endAngle, Callback readyToGlow,
                                                     Callback readyToReDeal, Callback completed) {
    Fly(smallSize, timing.resizeDuration, through, end, hideBezier, timing.totalDuration);
    JoinTrails(&TrailData::reDeal, timing.resizeDuration);
    JoinEnableOnShowCanvasGroupsAlpha(0, timing.additionalElementsFadeDuration);
    Sequence
        .Join(Tween::Turn(Object(), endAngle, timing.cardRotateDuration)
                  .Delay(timing.totalDuration - timing.cardRotateDuration))
        .CallAt(timing.enableGlowingDelay, std::move(readyToGlow))
        .Append(Tween::Move(Object(), hidePoint.XY(), timing.cardHidingDuration))
        .Join(CreateTweenHideAllCards(timing.cardHidingDuration))
        .Call(std::move(readyToReDeal))
        .Append(Tween::Fade(Ref<Graphic>(image), 0, timing.cardFadeDuration))
        .OnComplete([this, completed] {
            image->SetEnabled(false);
            image->SetAlpha(1);
            Object().SetActive(false);
            if (completed) completed();
        });
}

Tween ReDealPowerUpCardAnimation::CreateTweenHideAllCards(float duration) {
    const TweenSequence all = Tween::Sequence(this);
    const HeartsGame* game = GameInstanceManager::RunningGame();
    for (int seat = 0; game && seat < game->PlayerCount(); ++seat) {
        for (const Ref<Card>& card : game->Pawn(seat).HandContainer().Cards()) {
            SceneObject& twin = card->card2D->Object();
            all.Join(Tween::Move(twin, twin.AnchoredPosition() - Vec2(0, twin.Size().y), duration));
        }
    }
    return all;
}

void PowerUpCardAdditionalElementsController::OnActivated() {
    for (const Ref<Graphic>& element : additionalElements) {
        element->SetAlpha(0);
        Tween::Fade(element, 1, additionalElementsAppearTime).InRealTime();
    }
}
