#include "support/cards_test.h"

#include "table/atlas_setter.h"
#include "table/cards/golden_hand_container.h"
#include "table/cards/level_info.h"
#include "table/cards/trick.h"
#include "table/so_controller.h"
#include "table/view2d/card_2d.h"
#include "table/view2d/card_container_2d.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;

using CardBody = CardsTest;

TEST_F(CardBody, WearsItsSuitGoldAndDarkness) {
    const CardMaterials& all = SOController::inst().styleCards.cardMaterials;
    const Ref<Card> heart = One("5H"), club = One("5C");
    const auto wearing = [](auto paper, auto suit) { return ElementsAre(paper, paper, suit, suit, suit); };
    const auto model = [](Ref<Card> card) { return card->Object().GetBelow<MeshRendererAtlasSetter>(); };

    for (const Ref<Card>& card : {heart, club}) card->SetColourSuit();
    EXPECT_THAT(model(heart)->materials, wearing(&all.normalMaterial, &all.redMaterial));
    EXPECT_THAT(model(club)->materials, wearing(&all.normalMaterial, &all.blackMaterial));

    club->SetColourGold();
    club->SetDarkened(true);
    club->SetColourGold();
    EXPECT_THAT(model(club)->materials, wearing(&all.normalDarkenedMaterial, &all.bronzeDarkenedMaterial));
    club->SetDarkened(false);
    EXPECT_THAT(model(club)->materials, wearing(&all.normalMaterial, &all.bronzeMaterial));
    EXPECT_EQ(model(club)->mesh.uvs[4].x, CardData::CardBackGoldOffsetX);

    auto& deck = Spawn<Deck>();
    deck.Initialize();
    club->SetDarkened(true);
    Snap(deck, "5C");
    EXPECT_THAT(model(club)->materials, wearing(&all.normalMaterial, &all.blackMaterial));
    EXPECT_EQ(model(club)->mesh.uvs[4].x, CardData::CardBackOffsetX);
}

TEST_F(CardBody, FollowsItsTargetAtALimitedSpeedAndOnlyWhenShown) {
    const Ref<Card> card = One("AS");
    card->PositionCard([](const Card&) { return Vec3(30, 0, 0); }, {}, {}, {});
    Wait(0.2);
    EXPECT_EQ(card->Object().LocalPosition(), Vec3());

    SOController::inst().globalGameValue.show3dCards = true;
    Wait(1);
    EXPECT_NEAR(card->Object().LocalPosition().x, 13.5f, 1.5f);
    EXPECT_FALSE(card->IsCardInPosition());
    EXPECT_TRUE(WaitUntil([&] { return card->IsCardInPosition(); }, 3));
}

TEST_F(CardBody, ItsGlowShrinksAway) {
    const Ref<Card> card = One("AS");
    const Ref<SceneObject> halo = card->Object().FindChild("Glow");
    card->EnableGlow({.MinSize = 0.2f, .MaxSize = 0.4f});
    Frames();
    EXPECT_FLOAT_EQ(halo->LocalScale().x, 1.3f);
    card->DisableGlow();
    Wait(0.25);
    EXPECT_TRUE(halo->ActiveSelf());
    Wait(0.1);
    EXPECT_FALSE(halo->ActiveSelf());
}

class Containers : public CardsTest {
protected:
    CardContainer &a = Spawn<CardContainer>(), &b = Spawn<CardContainer>(), &c = Spawn<CardContainer>();
};

TEST_F(Containers, AMoveTellsEachSourceOnceAndThenTheDestination) {
    Snap(a, "2C 3C 4C");
    Snap(b, "2H");
    Snap(c, "AS");
    std::string heard;
    a.OnCardRemoved.Add(this, [&](Ref<Card> card) { heard += card->CardID() + " "; });
    a.OnCardsChanged.Add(this, [&] { heard += "a"; });
    b.OnCardsChanged.Add(this, [&] { heard += "b"; });
    c.OnCardsChanged.Add(this, [&] { heard += "c"; });
    One("2C")->onTouchObjectDown.Add(this, [&](Ref<Card>, Vec3) { heard += "touched"; });

    Snap(c, "2H 4C AS 2C");
    One("2C")->OnDown({});
    EXPECT_EQ(heard, "4C 2C bac");
    EXPECT_EQ(Text(c.Cards()), "AS 2H 4C 2C");
    EXPECT_THAT(a.CardsId(), ElementsAre("3C"));
    EXPECT_EQ(One("2C")->CurrentContainer(), Ref(c));
    EXPECT_EQ(One("2C")->Object().Parent(), Ref(c.Object()));
    EXPECT_TRUE(c.HaveThisCard("2H") && c.HaveThisSuit("H"));
    EXPECT_FALSE(a.HaveThisCard("2C") || a.HaveThisSuit("H"));
}

TEST_F(Containers, TakeASourcesOwnList) {
    Snap(a, "2C 3C 4C");
    b.AddCards(a, a.Cards(), nullptr);
    EXPECT_EQ(Text(b.Cards()), "2C 3C 4C");
    EXPECT_TRUE(a.Cards().empty());
}

TEST_F(Containers, RefuseNothingAndWhatTheyDontHold) {
    Snap(a, "2C");
    Snap(a, "");
    b.RemoveCard(One("2C"));
    EXPECT_THAT(TakeErrors(),
                ElementsAre(StartsWith("addedCards.Count == 0"),
                            StartsWith("Removing card Card3DFake 2C, that is not in container CardContainer")));
    EXPECT_EQ(One("2C")->CurrentContainer(), Ref(a));
}

TEST_F(Containers, LayTheTwinsOutInTheirMirror) {
    for (const Ref<Card>& card : Some("2C 3C")) {
        card->card2D = Templates::Instantiate<Card2D>(Card2D::kTemplate);
        card->card2D->Setup(card->CardData(), *card);
    }
    a.cardContainer2D = Spawn<CardContainer2D>();
    a.Initialize();
    Snap(a, "2C 3C");
    EXPECT_THAT(a.cardContainer2D->Object().ChildSpan(),
                ElementsAre(&One("3C")->card2D->Object(), &One("2C")->card2D->Object()));
}

TEST_F(Containers, TheDeckShufflesAllItHoldsAndHidesWhenEmpty) {
    auto& deck = Spawn<Deck>();
    deck.deckImage2D = SceneObject::Create("Picture");
    deck.AddCards(nullptr, allCards, nullptr);
    const CardList first = deck.Cards();
    Snap(deck, "2C");
    EXPECT_NE(first, allCards);
    EXPECT_NE(deck.Cards(), first);
    EXPECT_TRUE(std::ranges::is_permutation(deck.Cards(), allCards));

    Frames();
    EXPECT_TRUE(deck.deckImage2D->ActiveSelf());
    a.AddCards(deck, allCards, nullptr);
    Frames();
    EXPECT_FALSE(deck.deckImage2D->ActiveSelf());
}

TEST_F(Containers, ATrickIsCentred) {
    Snap(Spawn<Trick>(), "2C 3C 4C");
    EXPECT_THAT(One("2C")->Object().LocalPosition(), IsNear(Vec3(-0.5000625f, 0, 0)));
    EXPECT_THAT(One("4C")->Object().LocalPosition(), IsNear(Vec3(0.5000625f, 0.02f, 1.3f)));
}

TEST_F(Containers, TheGoldenFanSpreadsFromItsMiddle) {
    auto& fan = Spawn<GoldenHandContainer>();
    Snap(fan, "5C");
    EXPECT_THAT(One("5C")->Object().LocalPosition(), IsNear(Vec3()));

    Snap(fan, "2H AC");
    EXPECT_EQ(Text(fan.Cards()), "2H AC 5C");
    fan.PrepareToChangeHandToGold();
    Snap(fan, "5C 2H AC");
    EXPECT_EQ(Text(fan.Cards()), "5C AC 2H");
    EXPECT_THAT(One("5C")->Object().LocalPosition(), IsNear(Vec3(-0.9f, 0, -0.8f)));
    EXPECT_NEAR(One("2H")->Object().LocalRotation().EulerAngles().y, fan.MaxRotation(), 0.01f);
}

using CardTable = CardsTest;

TEST_F(CardTable, HasItsContainersAndOnlyAHumansHandIsSorted) {
    for (const auto& [firstSeat, order] :
         {std::pair{FirstSeat::Human, "2H KS 10C 9C"}, {FirstSeat::Computer, "9C KS 2H 10C"}}) {
        LevelInfo& table = BuildTable(firstSeat);
        EXPECT_EQ(LevelInfo::Instance(), Ref(table));
        EXPECT_EQ(table.Object().GetAllBelow<CardContainer>().size(), 18u);
        Hand& hand = table.Players()[0]->HandContainer();
        Snap(hand, "9C KS 2H 10C");
        EXPECT_EQ(Text(hand.Cards()), order);
        EXPECT_THAT(hand.CardsId(), testing::UnorderedElementsAre("9C", "KS", "2H", "10C"));
    }
}

TEST_F(CardBody, OwnTexturesAreNotMappedOntoTheAtlas) {
    SOController::inst().globalGameValue.useKXCardStyle = true;
    const StyleCards& style = SOController::inst().styleCards;
    const Ref<Card> card = One("QH");
    card->SetColourGold();
    card->SetDarkened(true);
    const auto model = card->Object().GetBelow<MeshRendererAtlasSetter>();
    EXPECT_EQ(model->mesh.uvs[2], Vec2(1.276f, 1.06f) + Vec2(0.266f, 0.524f));
    EXPECT_EQ(model->mesh.uvs[6], Vec2(1, 1));
    EXPECT_EQ(model->materials[AtlasSetter::CardRankSubmeshIndex], style.GetRankSuitMaterial("Hearts", "Queen"));
    EXPECT_EQ(model->suitColor, style.redDark);
}

}  // namespace
