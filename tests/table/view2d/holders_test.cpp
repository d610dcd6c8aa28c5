#include "analytics/variable_manager.h"
#include "support/cards_test.h"
#include "table/cards/level_info.h"
#include "table/dormant/coro_anim_controller.h"
#include "table/safe_area_controller.h"
#include "table/so_controller.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/card_animation.h"
#include "table/view2d/table_cards_2d.h"
#include "table/view2d/user_hand_2d.h"
#include "ui/house/card_picture.h"
#include "ui/house/pieces.h"

namespace {

class Holders : public CardsTest {
protected:
    Holders() {
        for (const Ref<Card>& card : allCards) {
            card->card2D = Templates::Instantiate<Card2D>(Card2D::kTemplate);
            card->card2D->Setup(card->CardData(), *card);
        }
    }

    LevelInfo& table = BuildTable(FirstSeat::Human);
    TableCards2D& layer = AddTableCards(house::MakeScreen(SceneObject::Create("Canvas")).Object(), table);
};

TEST_F(Holders, TheFanRisesToItsMiddleAndTurnsFromEndToEnd) {
    StyleCards2D style;
    style.radiusOffset = style.angleArcCards = 8;
    style.easeTypeCardArc = EaseUtils::EaseType::linear;
    const struct {
        int k, n;
        float height, tilt;
    } places[] = {{0, 13, 2, 6}, {6, 13, 8, 0}, {7, 13, 7, -1},  {12, 13, 2, -6}, {0, 12, 2, 6},
                  {5, 12, 7, 1}, {6, 12, 7, 0}, {11, 12, 2, -5}, {0, 1, 8, 0}};
    for (const auto& [k, n, height, tilt] : places) {
        EXPECT_FLOAT_EQ(Card2DMathUtils::GetCircleOffSetForCard(k, n, style).y, height) << k << " of " << n;
        EXPECT_FLOAT_EQ(Card2DMathUtils::GetAngleArcCard(k, n, style).z, tilt) << k << " of " << n;
    }
}

TEST_F(Holders, DarkenedCardsMakeRoomForTheOthers) {
    VariableManager::Pin("legalCardSpaceMultiplicator", 1.0f);  // 126 in place of 106
    const CardList hand(allCards.begin(), allCards.begin() + 13);
    const auto gapRightOf = [&](int i) {
        return layer.userHand2D->GetLocalPositionInContainer(hand[i - 1]->CardData(), hand).localPos.x -
               layer.userHand2D->GetLocalPositionInContainer(hand[i]->CardData(), hand).localPos.x;
    };
    const struct {
        int active;
        float activeGap, darkenedGap;
    } cases[] = {{3, 126, 100}, {10, 126, 79.5f}, {12, 116, 106}};
    for (const auto& [active, activeGap, darkenedGap] : cases) {
        for (int i = 0; i < 13; ++i) hand[i]->SetDarkened(i >= active);
        EXPECT_NEAR(gapRightOf(1), activeGap, 0.01f) << active;
        EXPECT_NEAR(gapRightOf(12), darkenedGap, 0.01f) << active;
    }
}

TEST_F(Holders, ACardTurnsOverHalfWayAlsoIfItIsSentOnMeanwhile) {
    const Ref<Card> card = One("QS");
    const auto picture = card->card2D->Object().GetBelow<house::CardPicture>();
    const auto send = [&](CardContainer& to) {
        to.Initialize();
        to.AddCard(nullptr, card, nullptr);
    };
    send(table.DeckContainer());
    EXPECT_FALSE(table.DeckContainer().IsInTransition());
    send(table.Players()[1]->PlayContainer());
    Wait(0.1);
    EXPECT_EQ(card->card2D->GetStateCard(), StateCard::open);
    EXPECT_FALSE(picture->faceUp);

    send(table.Players()[0]->HandContainer());
    Wait(0.5);
    EXPECT_TRUE(picture->faceUp);
    EXPECT_NEAR(picture->Object().WorldBounds().Width(), Card2D::kHeight * 5 / 7, 0.1f);
}

TEST_F(Holders, ANotchMovesTheFanOnItsSide) {
    const auto x = [&](int seat) {
        return table.Players()[seat]->HandContainer().cardContainer2D->Object().WorldPosition().x;
    };
    const float left = x(1), right = x(3);
    Screen::Resize(Screen::Size(), 44, 0);
    Wait(2.2);
    EXPECT_NEAR(x(1), left + 120, 0.1f);
    EXPECT_NEAR(x(3), right, 0.1f);
    Screen::Resize(Screen::Size(), 0, 44);
    Wait(2.2);
    EXPECT_NEAR(x(1), left, 0.1f);
    EXPECT_NEAR(x(3), right - 120, 0.1f);
}

TEST_F(Holders, EveryRequestToTheSpotsIsCompleted) {
    Wait(1);
    const Ref<CanvasGroup> spots = SceneObject::FindNamed("CardSpots")->Get<CanvasGroup>();
    for (const bool visible : {true, false, false, true}) {
        int completed = 0;
        Hearts::NotificationManager::PostEventNotification(UIEvents::SetCardSpotsVisible, this,
                                                           {visible, [&] { ++completed; }});
        Wait(1);
        EXPECT_EQ(completed, 1);
        EXPECT_EQ(spots->alpha, visible);
    }
}

TEST_F(Holders, AFlipIsReportedOnceUnlessCancelled) {
    const Ref<Card> card = Templates::Instantiate<Card>("Game/Card");
    card->Initialize(One("QS")->CardData());
    CardAnimation& animation = card->CardAnimation();
    int reports = 0;
    animation.onAnimationFinished.Add(this, [&](Ref<Card>) { ++reports; });
    animation.PlayFlipAnimation(0.5f);
    Wait(0.4);
    EXPECT_EQ(reports, 0);
    Wait(0.2);
    animation.AnimationFinished();
    EXPECT_EQ(reports, 1);

    animation.PlayFlipAnimation(1);
    animation.CancelAnimation();
    Wait(1);
    EXPECT_EQ(reports, 1);
}

TEST_F(Holders, OnlyTheFloatLerpPassesOverALongFrame) {
    float number = -1;
    Vec2 point;
    bool complete = false;
    CoroAnimController::LerpFloat(
        0, 10, 1, [&](float value) { number = value; }, [&] { complete = true; });
    CoroAnimController::LerpVector2({}, {10, 0}, 1, [&](Vec2 value) { point = value; });
    Running().Step(0.2);
    Wait(0.5);
    EXPECT_NEAR(number, 5, 0.2f);
    EXPECT_NEAR(point.x, 7, 0.2f);
    Wait(0.55);
    EXPECT_TRUE(complete && number == 10);
}

}  // namespace
