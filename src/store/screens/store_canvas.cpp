#include "store/screens/store_canvas.h"

#include "analytics/analytics_manager.h"
#include "analytics/variable_getters.h"
#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "challenges/challenges_popup_controller.h"
#include "challenges/screens/challenges_dialog.h"
#include "engagement/ads/ad_manager.h"
#include "engine/system/assets.h"
#include "foundation/audio/sound_manager.h"
#include "foundation/core/app_controller.h"
#include "foundation/core/constants.h"
#include "foundation/core/notification_manager.h"
#include "lobby/leagues/league_manager.h"
#include "lobby/leagues/medal_strip.h"
#include "round/screens/round_end_state_view.h"
#include "store/club/club_subscription_manager.h"
#include "store/currency_manager.h"
#include "store/offers/active_offer_provider.h"
#include "store/screens/currency_button.h"
#include "store/screens/store_cards.h"
#include "store/screens/store_item_button.h"
#include "store/screens/store_loader.h"
#include "store/store_item_custom_data.h"
#include "store/store_manager.h"
#include "store/ui_store_controler.h"
#include "ui/house/house.h"
#include "ui/widgets/canvas_helpers.h"
#include "ui/widgets/layer_order_tracker.h"

using namespace house;

namespace {

constexpr float kLoadSeconds = 10;
constexpr int kCondensedBundles = 2, kCondensedItems = 3;
constexpr float kGap = 32, kCounterLine = 168;  // the cards' feet, above the screen's lower edge
constexpr float kNarrowestNotes = 1000;
constexpr Vec2 kMedalStrip{902, ItemUnlockProgressBlock::kHeight}, kGemCounter{288, 88};

// The template's id comes from the back end: one that is unknown is the caller's to report.
template <class TButton>
Ref<TButton> NewCard(const std::string& templateId, SceneObject& parent) {
    return Templates::Has(templateId) ? TemplateRegistry::GetNewObjectByType<TButton>(templateId, parent) : nullptr;
}

}  // namespace

std::string PresentableStore::GetStoreItemTemplateID(const StorePlayFabDataModel& model) {
    const auto data = StoreItemCustomDataManager::GetBundleData(model.storeItem);
    return data && !data->prefabId.empty() ? data->prefabId : model.storeItem.ItemId;
}

void PresentableStore::OnCreated() {
    PresentableCanvas::OnCreated();
    flowLayout = container->Get<FlowLayout>();
}

void PresentableStore::OnFirstFrame() {
    if (isUseSpecialOffer)
        LoadSpecialOffers(ActiveOfferProvider::ActiveOffers(), Bind(this, &PresentableStore::SpecialOffersLoaded));
    LoadStoreItems(Bind(this, &PresentableStore::StoreItemsLoaded));
}

void PresentableStore::SpecialOffersLoaded() {
    specialOffersLoaded = true;
    ReorderItems();
}

void PresentableStore::StoreItemsLoaded() {
    storeItemsLoaded = true;
    ReorderItems();
}

void PresentableStore::ReorderItems() {
    if (!specialOffersLoaded || !storeItemsLoaded || storeSpecialOfferButtons.empty()) return;
    for (const Buttons* buttons : {&storeSpecialOfferButtons, &storeItemButtons})
        for (const auto& button : *buttons) button->Object().SetAsLastSibling();
}

template <class TButton>
void PresentableStore::LoadStoreItemButton(const StorePlayFabDataModel& model) {
    const std::string templateId = GetStoreItemTemplateID(model);
    const Ref<TButton> button = NewCard<TButton>(templateId, *container);
    if (!button)
        return Log::Error("Store Item : " + model.storeItem.ItemId + " is not available. Prefab id: " + templateId);
    button->catalogItem = model.catalogItem;
    button->Camera = usingCamera;
    button->storeItem = model.storeItem;
    storeItemButtons.push_back(button);
}

Ref<StoreItemButtonBase> PresentableStore::GetCheapestStoreItem() const {
    Ref<StoreItemButtonBase> cheapest;
    for (const auto& button : storeItemButtons) {
        if (!button.As<StoreItemButton>()) {
            cheapest = nullptr;
        } else if (!cheapest || button->RealMoneyPrice() < cheapest->RealMoneyPrice()) {
            cheapest = button;
        }
    }
    return cheapest;
}

void PresentableStore::Dismiss() {
    if (!IsAlive()) return;
    AnalyticsManager::LogEvent("Store_Visited", {{"StoreType", StoreTypeForAnalytics()},
                                                 {"Result", _purchaseHasBeenMade ? "purchased" : "abandoned"}});
    PresentableCanvas::Dismiss();
}

Ref<StoreLoader> StoreCanvas::Show(Callback loadCompleteHandler, Callback handler, bool isExtended,
                                   Ref<Camera> inCamera, std::string source) {
    const Ref<StoreLoader> loader = SceneObject::Create("StoreLoader").Add<StoreLoader>(kLoadSeconds);
    loader->isExtended = isExtended;
    _source = std::move(source);
    isExtendedState = isExtended;
    loader->LoadStoreCanvas(GetMainStoreIdentifier(), LoadStore, std::move(loadCompleteHandler), std::move(handler),
                            std::move(inCamera));
    return loader;
}

std::string StoreCanvas::GetMainStoreIdentifier() {
    if (*isExtendedState) return ABTestExpandedBundleStore::ExpandedStoreID();
    return VariableManager::GetVariable(ABTestPredefinedVariable::MainStoreId, "BundleStoreCheapCondensed_Default");
}

void StoreCanvas::LoadStore(std::vector<StorePlayFabDataModel> storeDataModel, Callback loadCompleteHandler,
                            Callback handler, Ref<Camera> inCamera) {
    StoreCanvas& store = *LoadTemplate<StoreCanvas>(GetStoreTemplateID());
    UIStoreControler::storeCanvas = store;
    store.completionHandler = std::move(handler);
    store.storeDataModel = std::move(storeDataModel);
    store.usingCamera = inCamera ? inCamera : Ref(Camera::Main());
    LayerOrderTracker::BringToFront(store.Object(), store.usingCamera);
    if (loadCompleteHandler) loadCompleteHandler();
}

bool StoreCanvas::IsBundle(const CatalogItem& item) { return item.HasTag("Bundle"); }

bool StoreCanvas::HasSpecialOffers() {
    return ActiveOfferProvider::IsRevampedOfferActive() && !ActiveOfferProvider::GetActiveOffers().empty();
}

void StoreCanvas::LoadStoreItems(Callback handler) {
    for (const StorePlayFabDataModel& model : storeDataModel) LoadStoreItemButton<StoreItemButton>(model);
    flowLayout->SizeToFit();
    handler();
}

void StoreCanvas::LoadSpecialOffers(std::vector<ItemInstance> offers, Callback handler) {
    if (!offers.empty())
        Log::Error(Format("StoreCanvas wants to display {0} Special offers? it needs help doing this",
                          std::min<std::size_t>(offers.size(), 2)));
    handler();
}

namespace {

// Small cards on two shelves, as wide as they need.
class TwoShelves : public LayoutGroup {
public:
    Vec2 ContentSize() const override {
        return {std::max(0.0f, Columns() * (kSmallCard.x + kGap) - kGap), kLargeCard.y};
    }

    bool byColumns = false;

private:
    int Columns() const { return static_cast<int>(std::ranges::count_if(Object().ChildSpan(), IsArranged) + 1) / 2; }

    void Apply() override {
        const int columns = Columns();
        const Vec2 first = (ContentSize() - kSmallCard) / 2 * Vec2(-1, 1), pitch = kSmallCard + Vec2(kGap, kGap);
        Object().SetSize(ContentSize());
        int index = 0;
        for (SceneObject* card : Object().ChildSpan()) {
            if (!IsArranged(card)) continue;
            const int column = byColumns ? index / 2 : index % columns, row = byColumns ? index % 2 : index / columns;
            card->SetAnchoredPosition(first + pitch * Vec2(column, -row));
            ++index;
        }
    }
};

// A market stall: large cards for the bundles, and small ones beside them. The condensed one shows a few of each, and
// leads to the expanded one, which scrolls.
class BundleStoreCanvas : public StoreCanvas {
public:
    static void Build(SceneObject& root);

    void OnCreated() override;
    void OnLateFrame() override;
    void Dismiss() override;

private:
    void BuildCounter(SceneObject& screen);
    void BuildCardRow(SceneObject& screen);
    void SetScrollStartPosition();
    void LoadStoreItems(Callback handler) override;
    void SetSpecialOffer() const;
    void CheckSubscriptionPromo();
    bool LoadSubScriptionClubButtton(const StorePlayFabDataModel& model);
    void SetBundleItemLayout();
    void SetItemLayout();
    void SetMoreOffersButtonState();
    void RaiseCards() const;
    void RegisterNotification();
    Routine RebuildTransform();
    void MoreOffersPress();

    Ref<SetInitialScrollPosition> scrollPosition;
    Ref<SceneObject> bundleTransform, itemTransform;
    Ref<Button> moreOffersButton;
    Ref<ItemUnlockProgressBlock> _progressBlock;
    bool subscriptionBundleActive = false;
    int specialOfferCount = 0;
    Ref<SceneObject> rtTapToDiss;
    Ref<ScrollView> _scroll;
    Ref<SceneObject> _moreOffersCard, _notes;
    const bool _isExpanded = *isExtendedState;
};

void BundleStoreCanvas::Build(SceneObject& root) {
    auto& store = root.Add<BundleStoreCanvas>();
    root.Add<PlaySoundOnAwake>("DialogOpen");
    SceneObject& screen = ModalScreen(root, {.shade = color::Ink}).Object();
    AddPicture(screen, "splash_back", Box::Fill(), Color::Hex(0x8470A8)).mode = Image::Mode::Covering;
    store.BuildCounter(screen);
    AddPicture(screen, "awning", {{2400, 190}, {0, -81}, anchor::Top});
    store.BuildCardRow(screen);
    SceneObject& header = AddBox(screen, "Header", {{kMedalStrip.x + kGap + kGemCounter.x, 0}, {0, -86}, anchor::Top});
    store._progressBlock = ItemUnlockProgressBlock::AddTo(header, {kMedalStrip, {kMedalStrip.x / 2, 0}, anchor::Left});
    CurrencyButton::AddTo(header, {kGemCounter, {-kGemCounter.x / 2, 0}, anchor::Right});
}

void BundleStoreCanvas::BuildCounter(SceneObject& screen) {
    AddPicture(screen, "store_counter", {{2400, 200}, {0, 92}, anchor::Bottom});
    _notes = AddBox(screen, "Notes", {{kNarrowestNotes, 56}, {0, 54}, anchor::Bottom});
    const TextStyle note = type::Body(34).Fitted(TextFit::Overflow);
    AddText(*_notes, "No real money is used here. Nothing is charged.",
            note.Colored(Color::Hex(0xF9C2B4)).Aligned(anchor::Left));
    Box clearOfNotch = Box::Fill();
    clearOfNotch.position.x = -60;
    rtTapToDiss =
        AddText(*_notes, "Tap to close", note.Colored(color::OnNight).Aligned(anchor::Right), clearOfNotch).Object();
}

void BundleStoreCanvas::BuildCardRow(SceneObject& screen) {
    SceneObject& view = AddBox(screen, "Cards");
    _scroll = view.Add<ScrollView>();
    _scroll->vertical = false;
    scrollPosition = view.Add<SetInitialScrollPosition>();
    scrollPosition->position = SetInitialScrollPosition::Position::MiddleCenter;

    SceneObject& outside = AddBox(view, "Outside");
    outside.Add<TouchArea>();
    outside.Add<Button>().onClick.Add(this, [this] {
        SoundManager::PlaySound("DialogClose");
        Leave();
    });

    container = AddBox(view, "Row", {kLargeCard, {}, anchor::Bottom});
    auto& flow = container->Add<HorizontalFlowLayout>();
    flow.spacing = kGap;
    flow.autoResize = true;
    _scroll->SetContent(container);
    bundleTransform = AddBox(*container, "Bundles", {kLargeCard});
    bundleTransform->Add<HorizontalLayout>(kGap);
    bundleTransform->Add<SizeFitter>(SizeFitter::Fit::Width);
    itemTransform = AddBox(*container, "Items", {kSmallCard});
    itemTransform->Add<TwoShelves>().byColumns = _isExpanded;

    _moreOffersCard = itemTransform->AddChild("MoreOffers");
    AddSmallCard(*_moreOffersCard, "gems_6");
    _moreOffersCard->FindChild("gems_6")->Place({240, 208}, {0, -78}, anchor::Top);
    moreOffersButton = AddButton(*_moreOffersCard, ButtonKind::Paper, "MORE", {{260, 88}, {0, 78}, anchor::Bottom});
    _moreOffersCard->SetActive(false);
}

void BundleStoreCanvas::OnCreated() {
    PresentableStore::OnCreated();
    moreOffersButton->onClick.Add(this, &BundleStoreCanvas::MoreOffersPress);
    SetScrollStartPosition();
    _progressBlock->Setup();
    if (std::abs(Screen::SafeArea().Width() - Screen::Width()) <= Constants::floatZero)
        rtTapToDiss->SetAnchoredPosition({});
    TakeBackKey([this] { Leave(); });
    AdManager::DestroyBanner();
}

void BundleStoreCanvas::SetScrollStartPosition() {
    if (!_isExpanded) return;
    scrollPosition->position = SetInitialScrollPosition::Position::MiddleLeft;
    flowLayout->padding = {60, 60};
}

void BundleStoreCanvas::OnLateFrame() {
    const float room = Object().Size().x, width = container->Size().x;
    const float scale = _isExpanded || width <= room - 80 ? 1 : (room - 80) / width;
    _scroll->horizontal = width * scale > room;
    container->SetScale(scale);
    container->SetAnchoredPosition(
        {_scroll->horizontal ? container->AnchoredPosition().x : 0, kCounterLine + kLargeCard.y / 2 * scale});
    const float cards = std::min(width * scale, room) - flowLayout->padding.Along(Horizontal);
    _notes->SetSize(Horizontal, std::max(kNarrowestNotes, cards));
}

void BundleStoreCanvas::LoadStoreItems(Callback handler) {
    for (const StorePlayFabDataModel& model : storeDataModel) LoadStoreItemButton<StoreItemButtonBase>(model);
    SetSpecialOffer();
    CheckSubscriptionPromo();
    SetBundleItemLayout();
    SetItemLayout();
    SetMoreOffersButtonState();
    Layout::RebuildNow(*container);
    if (_isExpanded) _scroll->SetNormalizedPosition(Horizontal, 0);  // from the first frame on
    RaiseCards();
    handler();
    RegisterNotification();
}

void BundleStoreCanvas::SetSpecialOffer() const {
    if (HasSpecialOffers()) Log::Error("BundleStoreCanvas wants to set Special Offers, but doesn't know how");
}

// While the club is being introduced, its small card gives way to a large one.
void BundleStoreCanvas::CheckSubscriptionPromo() {
    const auto club = ClubSubscriptionManager::Instance();
    if ((specialOfferCount >= kCondensedBundles && !_isExpanded) || subscriptionBundleActive) return;
    if (!club || !SubscriptionManagerAuxiliaryGetters::CheckPromoOnDuration() || club->CheckForActiveSale()) return;
    const auto found = std::ranges::find_if(storeItemButtons, [](const Ref<StoreItemButtonBase>& button) {
        return SubscriptionUtils::IsSubscriptionItem(*button->catalogItem);
    });
    if (found == storeItemButtons.end()) return;
    const Ref<StoreItemButtonBase> replaced = *found;
    if (!LoadSubScriptionClubButtton({*replaced->storeItem, *replaced->catalogItem})) return;
    std::erase(storeItemButtons, replaced);
    replaced->Object().Destroy();
    subscriptionBundleActive = true;
    ++specialOfferCount;
}

bool BundleStoreCanvas::LoadSubScriptionClubButtton(const StorePlayFabDataModel& model) {
    const auto data = StoreItemCustomDataManager::GetBundleData(model.storeItem);
    if (!data || data->prefabId.empty()) {
        Log::Error("Cant load subscription store card. CustomData is Empty");
        return false;
    }
    const auto card = NewCard<StoreItemButtonBase>("bundle_" + data->prefabId, *bundleTransform);
    if (!card) {
        Log::Error(Format("Store Item : {0} isnot avalible in Resources ", model.storeItem.ItemId));
        return false;
    }
    card->catalogItem = model.catalogItem;
    card->storeItem = model.storeItem;
    card->Object().SetSiblingIndex(specialOfferCount);
    storeItemButtons.push_back(card);
    return true;
}

void BundleStoreCanvas::SetBundleItemLayout() {
    for (const auto& button : storeItemButtons) {
        if (!IsBundle(*button->catalogItem)) continue;
        if (_isExpanded || bundleTransform->ChildCount() < kCondensedBundles) {
            button->Object().SetParent(bundleTransform);
        } else {
            button->Object().SetActive(false);
        }
    }
    bundleTransform->SetActive(bundleTransform->ChildCount() > 0);
}

void BundleStoreCanvas::SetItemLayout() {
    int shown = 0;
    for (const auto& button : storeItemButtons) {
        const CatalogItem& item = *button->catalogItem;
        if (IsBundle(item) || (subscriptionBundleActive && SubscriptionUtils::IsSubscriptionItem(item))) continue;
        if (_isExpanded || shown++ < kCondensedItems) {
            button->Object().SetParent(itemTransform);
        } else {
            button->Object().SetActive(false);
        }
    }
}

// Without an expanded store there is nothing more to offer.
void BundleStoreCanvas::SetMoreOffersButtonState() {
    _moreOffersCard->SetAsLastSibling();
    _moreOffersCard->SetActive(!_isExpanded && ABTestExpandedBundleStore::CheckOnABTest());
}

// Whoever waits for this store to close waits for the expanded one from then on, and the way back is the same.
void BundleStoreCanvas::MoreOffersPress() {
    const auto giveWay = [this] {
        (*UIStoreControler::storeCanvas)->completionHandler = std::exchange(completionHandler, {});
        Leave();
    };
    Show(Bind(this, giveWay), {}, true, nullptr, *_source);
}

void BundleStoreCanvas::RaiseCards() const {
    constexpr float kRise = 40, kSeconds = 0.3f, kApart = 0.05f;
    float delay = 0;
    for (const auto& area : {bundleTransform, itemTransform}) {
        for (SceneObject* card : area->ChildSpan()) {
            const Vec2 home = card->AnchoredPosition();
            auto& group = card->GetOrAdd<CanvasGroup>();
            group.alpha = 0;
            card->SetAnchoredPosition(home - Vec2(0, kRise));
            Tween::MoveY(card, home.y, kSeconds).With(Ease::OutBack).Delay(delay).InRealTime();
            Tween::Fade(group, 1, kSeconds / 2).Delay(delay).InRealTime();
            delay += kApart;
        }
    }
}

void BundleStoreCanvas::RegisterNotification() {
    const auto onConsumed = [this](const Notification& notification) {
        std::erase_if(storeSpecialOfferButtons, [&](const Ref<StoreItemButtonBase>& button) {
            if (!button->itemInstance || button->itemInstance->ItemId != notification.Data<ItemInstance>().ItemId)
                return false;
            button->Object().Destroy();
            return true;
        });
        StartRoutine(RebuildTransform());
    };
    NotificationManager::AddObserver(PlayFabManager::OfferConsumedNotification, this, onConsumed);
}

Routine BundleStoreCanvas::RebuildTransform() {
    co_await NextFrame{};
    Layout::RebuildNow(*container);
}

void BundleStoreCanvas::Dismiss() {
    if (!IsAlive()) return;
    const bool inLobby = AppController::State() == AppController::ApplicationState::MainMenu;
    const bool anotherIsOpen = *UIStoreControler::storeCanvas && UIStoreControler::storeCanvas->Get() != this;
    if (*_source == "Challenge" && !anotherIsOpen) {
        if (inLobby) {
            PopupManager::Instance()->SetPopupAtFirst(std::make_shared<ChallengesPopupController>());
        } else if (IsClosing() && !SceneObject::Find<RoundEndStateView>()) {
            // Not if the table has cleared it away for the scores, nor over them.
            ChallengesDialog::Show(ChallengesDialog::From::InGame, {});
        }
    }
    if (!inLobby && !anotherIsOpen) AdManager::InvokeBanner();
    PresentableStore::Dismiss();
}

// The shipped items with those ids, at their listed prices.
void ShowSample(bool expanded, std::initializer_list<std::string_view> ids) {
    const auto catalog = Assets::Load<Json>("cloud/catalog")["Catalog"].Items();
    const auto listed = Assets::Load<Json>("cloud/stores")["Stores"][1]["Store"].As<std::vector<StoreItem>>();
    std::vector<StorePlayFabDataModel> models;
    StringMap prices;
    for (const std::string_view id : ids) {
        Json entry = *std::ranges::find(catalog, Json(id), [](const Json& item) { return item["ItemId"]; });
        entry.Set("CustomData", "");
        const StoreProduct product(entry.As<CatalogItem>());
        prices[product.productId] = "$" + product.priceString;
        models.push_back({*std::ranges::find(listed, id, &StoreItem::ItemId), product.catalogItem});
    }
    SceneObject::Create("LeagueManager").Add<LeagueManager>();
    StoreManager::SetCachedPrices(prices);
    CurrencyManager::ChangeTempModifier(expanded ? 10'000'004 : 1'000'000);
    VariableManager::Pin("store.main.expanded", "BundleStoreExpanded_Default");
    StoreCanvas::isExtendedState = expanded;
    StoreCanvas::LoadStore(std::move(models), {}, {}, nullptr);
}

const Template storeTemplate("idBundleStore", BundleStoreCanvas::Build);
const Sample condensedSample("idBundleStore", [](SceneObject&) {
    ShowSample(false, {"bundle.seedling", "bundle.gardener", "gems.1", "gems.2", "gems.3"});
});
const Sample expandedSample("ExpandedStore", [](SceneObject&) {
    ShowSample(true,
               {"bundle.freshStart", "bundle.welcome", "gems.1", "gems.2", "gems.3", "gems.4", "gems.5", "gems.6"});
});

}  // namespace
