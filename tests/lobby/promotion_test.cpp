#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "foundation/core/notification_manager.h"
#include "lobby/dormant/promotional_area.h"
#include "lobby/promotion/scroll_pagination.h"
#include "lobby/promotion/scroll_rect_snap_cs.h"
#include "stage/stage.h"
#include "ui/dialogs/popup_manager.h"
#include "ui/house/house.h"

namespace {

class CarouselTest : public Stage {
protected:
    void Build(std::string_view names) {
        SetWindow(k16By9);
        SceneObject& screen = house::MakeScreen(SceneObject::Create("Screen")).Object();
        window = house::AddBox(screen, "Window", {{400, 500}});
        cards = house::AddBox(*window, "Cards", {{400, 500}, {}, anchor::Top});
        cards->SetPivot(anchor::Top);
        for (const char name : names)
            house::MakeTappable(house::AddBox(*cards, {name}, {{400, 500}})).onClick.Add(this, [this] { ++taps; });
        carousel = ScrollRectSnapCs::AddTo(screen, *window, *cards);
        carousel->Init({});
        Frames(2);
    }
    // The cards that show in the window, from the top.
    std::string Seen() const {
        std::map<float, std::string> byDepth;
        for (const SceneObject* card : cards->ChildSpan())
            if (card->ActiveSelf() && std::abs(card->WorldPosition().y) < 499.5f)
                byDepth[-card->WorldPosition().y] = card->Name();
        std::string names;
        for (const auto& [depth, name] : byDepth) names += name;
        return names;
    }
    static std::string Dots() {
        std::string dots;
        for (const auto& page : SceneObject::FindAll<PageBehaviour>())
            dots += page->Object().Child(1).ActiveSelf() ? '*' : '.';
        return dots;
    }

    Ref<SceneObject> window, cards;
    Ref<ScrollRectSnapCs> carousel;
    int taps = 0;
};

TEST_F(CarouselTest, ItGoesRoundInOneDirectionAndFollowsTheCardsThatAreOn) {
    Build("ABC");
    std::vector<std::string> seen{Seen()};
    const auto watch = [&](std::size_t count) {
        return WaitUntil([&] {
            if (Seen() != seen.back()) seen.push_back(Seen());
            return seen.size() == count;
        });
    };
    ASSERT_TRUE(watch(9));
    EXPECT_EQ(Join(seen, " "), "A AB B BC C CA A AB B");
    EXPECT_EQ(Dots(), ".*.");

    cards->Child(1).SetActive(false);
    Frames();
    seen = {Seen()};
    ASSERT_TRUE(watch(5));
    EXPECT_EQ(Join(seen, " "), "A AC C CA A");
    EXPECT_EQ(Dots(), "*.");

    cards->Child(0).SetActive(false);
    Wait(4.2);
    EXPECT_EQ(Seen() + Dots(), "C");
}

TEST_F(CarouselTest, ADragOfMoreThanAHundredMovesOneCardAndIsNoTap) {
    Build("ABCD");
    const std::pair<Vec2, std::string> drags[] = {
        {{0, -100}, "A*..."}, {{0, -102}, "D...*"}, {{0, 900}, "A*..."}, {{0, 102}, "B.*.."}, {{300, 150}, "B.*.."}};
    for (const auto& [by, after] : drags) {
        DragFrom(CentreOf(*window), by);
        Wait(1);
        EXPECT_EQ(Seen() + Dots(), after) << by.y;
    }
    EXPECT_EQ(taps, 0);
}

TEST_F(CarouselTest, ItsKeysAreForDevelopers) {
    Build("ABC");
    for (const bool debug : {false, true}) {
        Preferences::SetInt("IsTestFlightBuildOverride", debug);
        for (const Key key : {Key::N, Key::P}) {
            Press(key);
            Wait(1);
            EXPECT_EQ(Seen(), debug && key == Key::N ? "C" : "A");
        }
    }
}

TEST_F(CarouselTest, ItHoldsUnderAFingerAndAPopup) {
    Build("AB");
    Input::PointerDown(CentreOf(*window));
    Input::PointerMove(CentreOf(*window) + Vec2(0, 60));
    Wait(6);
    Input::PointerUp(CentreOf(*window) + Vec2(0, 60));
    NotificationManager::PostNotification(PopupManager::BeginShowPopups);
    NotificationManager::PostNotification(PlayFabManager::SyncCompletedNotification);
    Press(Key::P);
    Wait(6);
    EXPECT_EQ(Seen(), "A");
    NotificationManager::PostNotification(PopupManager::EndShowPopups);
    Wait(5);
    EXPECT_EQ(Seen(), "B");
}

// Gives a card for each priority, named after it.
class PerkSystem : public PromotionalTypeSystem {
public:
    PerkSystem(const char* id, std::vector<int> priorities)
        : PromotionalTypeSystem(typeid(PerkSystem), {}, 0), _id(id), _priorities(std::move(priorities)) {}
    const char* ID() const override { return _id; }

    int reactions = 0;

private:
    void ReactionListener(const Notification&) override { ++reactions; }
    Promotions CollectPromotionalItems() override {
        Promotions cards;
        for (const int priority : _priorities)
            cards.push_back(std::make_shared<EventPerkPromotionalData>(
                ReactionEventName(), ItemInstance{.DisplayName = ToText(priority)}, priority));
        return cards;
    }

    const char* _id;
    std::vector<int> _priorities;
};

using PromotionalAreaTest = Stage;

TEST_F(PromotionalAreaTest, OnceSwitchedOnItShowsAFullSetOfTheMostUrgentCardsOrNone) {
    SetVariable("promotionalAreaConfigId", "test");
    StartAs({});
    auto& manager = PromotionalItemsManager::Instance();
    const auto shown = [&] {
        manager.PostUpdateNotification();
        std::string priorities;
        for (const auto& card : SceneObject::FindAll<PromotionalCard>())
            priorities += ToText(card->PromoData()->Priority);
        return priorities;
    };
    auto first = std::make_unique<PerkSystem>("first", std::vector{7, 2, 5});
    const PerkSystem& system = *first;
    manager.Register(std::move(first));
    manager.Register(std::make_unique<PerkSystem>("second", std::vector{9, 1}));
    manager.SetCapacity(3);
    manager.SetWasActivated(true);
    EXPECT_EQ(shown(), "") << "without the account's setting";
    PlayFabManager::SetBoolValue(PromotionalItemsManager::NEW_PROMOTIONAL_AREA, true);
    EXPECT_EQ(shown(), "125");
    manager.SwitchBannedItem("second");
    EXPECT_EQ(shown(), "257");

    const SceneObject& row = SceneObject::Find<PromotionalAreaManager>()->Object();
    EXPECT_TRUE(row.Child(0).Get<PromotionalAreaViewBehaviour>());
    EXPECT_EQ(row.Child(1).Name(), "Separator");
    SceneObject::Find<PromotionalCard>()->Object().Get<Button>()->Click();
    EXPECT_EQ(system.reactions, 1);

    manager.SwitchBannedItem("second");
    manager.SwitchBannedItem("first");
    EXPECT_EQ(shown(), "");
    EXPECT_FALSE(row.FindChild("Separator"));
}

TEST_F(PromotionalAreaTest, ACardsOwnActionHearsTheReactionOfItsPresentData) {
    const auto perk = [](const char* reaction) {
        return std::make_shared<EventPerkPromotionalData>(reaction, ItemInstance(), 1);
    };
    std::vector<std::string> heard;
    PromotionalCard& card = PromotionalCard::AddTo(house::MakeScreen(SceneObject::Create("Screen")).Object());
    card.InitPromoCard(0, perk("first"), [&](const std::string& reaction) { heard.push_back(reaction); });
    card.Object().Get<Button>()->Click();
    card.SetPromoData(perk("second"));
    card.Object().Get<Button>()->Click();
    EXPECT_THAT(heard, testing::ElementsAre("first", "second"));
}

}  // namespace
