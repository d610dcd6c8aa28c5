/*
 * Checks the card styles held by the shared settings object: pictures and colours by suit and
 * rank, and distances by window shape and remote variables. The 3D and the flat styles are looked
 * up with the same names, so they are compared with each other over the whole catalog.
 */
#include "analytics/variable_manager.h"
#include "game/rules/card_data.h"
#include "support/engine_test.h"
#include "table/so_controller.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;

class CardStyles : public EngineTest {
protected:
    const StyleCards& bodies = SOController::inst().styleCards;
    const StyleCards2D& flat = SOController::inst().styleCards2D;
};

TEST_F(CardStyles, EveryCardHasItsPictures) {
    for (const CardData& card : CardCatalog::Cards()) {
        const std::string &suit = card.Suit().Name(), &rank = card.Rank().Name();
        EXPECT_TRUE(bodies.GetRankSuitMaterial(suit, rank) && bodies.GetSuitMaterial(suit));
        // The flat icon must show the same texture as the large material of the 3D card, or the
        // two views would differ.
        EXPECT_EQ(flat.GetBigIcon(suit, rank), Sprite(bodies.GetLargeSuitMaterial(suit, rank)->texture));
        EXPECT_TRUE(flat.GetSmallIcon(suit));
    }
    EXPECT_EQ(flat.GetBigIcon("Spades", "Queen"), Sprite("card_spades_queen"));
    EXPECT_EQ(flat.GetBigIcon("Hearts", "Four"), Sprite("card_hearts_number"));
    EXPECT_EQ(flat.GetColorGradient("Diamonds", GradientType::icon)->name, "icon red");
    EXPECT_EQ(flat.GetColorGradient("Clubs", GradientType::text)->name, "text black");

    // Unknown names return nothing and log one error per lookup.
    EXPECT_FALSE(flat.GetBigIcon("Cups", "Ace"));
    EXPECT_FALSE(bodies.GetRankSuitMaterial("Clubs", "One"));
    EXPECT_THAT(TakeErrors(),
                ElementsAre(StartsWith(" GetBigIcon Cups Ace"), StartsWith(" GetRankSuitMaterial Clubs One")));
}

TEST_F(CardStyles, EveryWindowShapeHasItsDistances) {
    // With a height of 1000 the width gives the aspect ratio: 1700 is 1.7 and still gets 92, while
    // 1701 already gets 106, so the limit belongs to the lower band.
    for (const auto& [width, distance] : {std::pair{50, 92}, {1700, 92}, {1701, 106}, {1950, 106}, {9000, 124}}) {
        Screen::Resize(Vec2(width, 1000));
        EXPECT_EQ(flat.GetMinDistanceBetweenUserCard2D(), distance) << width;
    }
    EXPECT_THROW(StyleCards2D().GetAspecRatio(), std::runtime_error);
}

TEST_F(CardStyles, RemoteVariablesSpreadAndRaiseThePlayableCards) {
    Screen::Resize({1920, 1080});
    EXPECT_EQ(AB_CardsAssitants::GetDistanceBetweenActiveCards2D(), 106);
    // The share is clamped to 0..1 and adds up to 20: 0.5 gives 106 + 10 = 116, 1.7 counts as 1
    // and gives 126, -0.3 counts as 0.
    for (const auto& [share, distance] : {std::pair{0.5f, 116}, {1.7f, 126}, {-0.3f, 106}}) {
        VariableManager::Pin("legalCardSpaceMultiplicator", share);
        EXPECT_EQ(AB_CardsAssitants::GetDistanceBetweenActiveCards2D(), distance);
    }
    VariableManager::Pin("legalCardRaisedMultiplicator", 1.0f);
    EXPECT_EQ(AB_CardsAssitants::GetOffsetYActiveCards2D(), 72);
}

}  // namespace
