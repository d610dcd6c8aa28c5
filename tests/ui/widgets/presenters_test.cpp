/*
 * Checks how presenters join models to views, singly and in a list that builds its children from
 * templates. TilePresenter writes each hook it gets into its Item's calls, so a test can read the
 * order of events as one string. An Item's type names the template to build, and the Tile in it
 * gives the width that the list adds up.
 */
#include "ui/widgets/presenters.h"

#include "support/engine_test.h"

namespace {

using testing::HasSubstr, testing::ThrowsMessage;

struct Item : IChildModel {
    explicit Item(std::string type = "TestTile") : type(std::move(type)) {}
    std::string GetType() const override { return type; }
    std::string type, calls;
};

struct Tile : ComponentView, IChildView {
    float GetWidth() const override { return 120; }
    void DestroyView() override { Object().Destroy(); }
};

struct TilePresenter : BasePresenter<Item, Tile> {
    void DoSetModel() override { _model->calls += "model "; }
    void DoSetView() override { _model->calls += "view "; }
    void OnSetup() override { _model->calls += "setup "; }
    void OnViewDestroy() override { _model->calls += "destroy "; }
};

struct PresenterTest : EngineTest {
    const Template tile{"TestTile", [](SceneObject& root) {
                            // Off the origin and at twice the size, so that the test can see the
                            // list reset both.
                            root.Place({120, 80}, {5, 5}).SetScale(2);
                            root.Add<Tile>();
                        }};
    std::shared_ptr<Item> item = std::make_shared<Item>();
    std::shared_ptr<ListElementsModel<Item, Tile>> items = std::make_shared<ListElementsModel<Item, Tile>>();
    ListElementsPresenter<TilePresenter, Item, Tile> list;
};

TEST_F(PresenterTest, HearsOnlyItsPresentViewGoAndOnlyOnce) {
    TilePresenter presenter;
    // Without a view the whole setup still runs, the view hook included.
    presenter.Setup(item, nullptr);
    EXPECT_EQ(item->calls, "model view setup ");
    Tile &former = Spawn<Tile>(), &present = Spawn<Tile>();
    // The present view is set twice, yet its end must be heard once; the former view's end must
    // not be heard at all.
    for (Tile* view : {&former, &present, &present}) presenter.SetView(view);
    item->calls = "";
    former.DestroyView();
    present.DestroyView();
    Frames();
    presenter.SetView(Spawn<Tile>());
    EXPECT_EQ(item->calls, "destroy view ");
}

TEST_F(PresenterTest, AListBuildsItsChildrenInOrderAndARebuildLeavesTheOldOnesWorking) {
    auto& view = Spawn<ListView>();
    list.Setup(items, nullptr);
    EXPECT_FALSE(list.GetObjectForSelectedFTUE());
    items->model = {item, std::make_shared<Item>()};
    list.Setup(items, view);
    EXPECT_EQ(list.ChildViewsList, view.Object().Children());
    EXPECT_EQ(list.width, 240);
    const Ref<SceneObject> first = list.GetObjectForSelectedFTUE();
    EXPECT_EQ(first->SiblingIndex(), 0);
    EXPECT_EQ(first->LocalPosition(), Vec3());
    EXPECT_EQ(first->LocalScale(), Vec3(1, 1, 1));

    items->model.erase(items->model.begin());
    list.SetView(view);
    // The rebuild lets go of the two old children without destroying them, so the view holds 2 +
    // 1. The presenter of the first old one still hears its view go.
    EXPECT_EQ(list.count(), 1);
    EXPECT_EQ(view.Object().ChildCount(), 3);
    first->DestroyNow();
    EXPECT_EQ(item->calls, "model view setup destroy ");
}

TEST_F(PresenterTest, AnUnknownTemplateStopsTheBuildAtThatChild) {
    items->model = {item, std::make_shared<Item>("NoSuchTile"), item};
    EXPECT_THAT([&] { list.Setup(items, Spawn<ListView>()); }, ThrowsMessage<std::exception>(HasSubstr("NoSuchTile")));
    // The first child stays in the list, and the third is not tried.
    EXPECT_EQ(list.count(), 1);
    TakeErrors();
}

}  // namespace
