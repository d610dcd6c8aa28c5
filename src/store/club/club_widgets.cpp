#include "store/club/club_widgets.h"

#include "foundation/core/notification_manager.h"
#include "lobby/cards/item_promo.h"
#include "store/club/benefits_controller.h"
#include "store/club/club_subscription_manager.h"
#include "store/club/subscription_manual_controller.h"
#include "store/screens/store_cards.h"
#include "ui/house/house.h"

using namespace house;
using Club = SubscriptionManualController;

namespace {

constexpr const char* kTimeLeft = "<color=yellow>{0}</color> LEFT";

bool IsMember() { return SubscriptionInfoController().IsSubscribed(); }

// The store's cards.

void SellByPriceButton(SceneObject& card) {
    StockButton& price = AddPriceButton(card);
    card.Add<SubscriptionStoreButton>(price).priceTextLabel = price.Caption();
}

const Template smallCard("idStoreClubCard", [](SceneObject& card) {
    AddSmallCard(card, "club_emblem");
    AddPlaque(card, "CLUB", {{188, 60}, {0, -164}, anchor::Top});
    SellByPriceButton(card);
});

const Template largeCard("bundle_idStoreClubCard", [](SceneObject& card) {
    card.Place(kLargeCard);
    AddPicture(card, "club_card", {{432, 724}, {0, 20}}).takesTouches = true;
    AddPicture(card, "club_emblem", {{132, 132}, {0, -150}, anchor::Top});
    AddText(card, "Dovrane Club", type::Title(52).Colored(color::OnNight), Box::Band(64, 376, 36));
    float x = -120;
    for (const char* benefit : {"club_no_ads", "club_fast_challenges", "club_more_xp"})
        AddPicture(card, benefit, {{112, 112}, {std::exchange(x, x + 120), -470}, anchor::Top});
    SellByPriceButton(card);
});

// The carousel's.

Button& BuildClubCard(SceneObject& card) {
    auto& view = card.Add<ItemPromoView>();
    view.BuildCard("window_royal", "DOVRANE CLUB", "No ads, more XP").color = color::Gold;
    AddPicture(card, "club_emblem", {{300, 300}, ItemPromoView::kMoon});
    return *view.btn;
}

const Template lobbyCard("idItemPromoSubscriptionView",
                         [](SceneObject& card) { card.Add<SubscriptionButtonView>(BuildClubCard(card)); });

const Template promoCard({"LocalOffer/Subscription/Basic", "LocalOffer/Subscription/Intermediate"},
                         [](SceneObject& card) {
                             AddClickSound(BuildClubCard(card));
                             card.Add<SubscriptionStoreButton>(*card.Get<Button>());
                         });

void AddMedallion(SceneObject& parent, float x, bool locked) {
    SceneObject& object = AddBox(parent, "Club", {{170, 200}, {x, 120}});
    auto& view = object.Add<SubscriptionButtonView>(MakeTappable(object));
    const Box emblem{{170, 170}, {0, 22}};
    view.promoIcon = AddPicture(object, "club_emblem", emblem).Object();
    view.lockIcon = AddPicture(object, "club_emblem", emblem, color::Locked).Object();
    AddPicture(*view.lockIcon, "padlock", {{72, 72}, {62, -28}});
    AddPlaque(object, "CLUB", {{164, 60}, {0, -72}});
    view.SetEnabled(locked);
    view.lockIcon->SetActive(locked);
}

const Sample smallPieces("ClubWidgets", [](SceneObject& page) {
    for (const auto& [id, x] : {std::pair("bundle_idStoreClubCard", -470.0f), std::pair("idStoreClubCard", 470.0f)}) {
        const auto card = Templates::Instantiate<SubscriptionStoreButton>(id, page);
        card->Object().SetAnchoredPosition({x, 0});
        card->priceTextLabel->SetText("$2.99");
    }
    AddMedallion(page, -100, false);
    AddMedallion(page, 130, true);
    // Without its component, which would hide it from one who is no member.
    SceneObject::Build("Holder", page,
                       [](SceneObject& holder) {
                           SubscriptionStatus::AddTo(holder.Place({272, 64}, {0, -120})).DestroyComponent();
                       })
        .GetBelow<Label>()
        ->SetText(Format(kTimeLeft, "30d"));
});

}  // namespace

SubscriptionStoreButton::SubscriptionStoreButton(Button& buyButton) : _buyButton(buyButton) {}

void SubscriptionStoreButton::OnCreated() { _buyButton->onClick.Add(this, &SubscriptionStoreButton::OnClickBuyButton); }

void SubscriptionStoreButton::ReloadData() {
    if (catalogItem) StoreItemButton::ReloadData();
}

void SubscriptionStoreButton::OnClickBuyButton() {
    if (const Ref<Club> club = Club::Current())
        club->ShowOffer(Bind(this, &SubscriptionStoreButton::OnJoined), {}, source);
}

SubscriptionChallengeChargeButton::SubscriptionChallengeChargeButton(Button& buyButton, Label& label)
    : SubscriptionStoreButton(buyButton), _label(label) {}

void SubscriptionChallengeChargeButton::OnFirstFrame() {
    _label->SetText(Format("JOIN TO RECHARGE CHALLENGES <color=#FCD937>{0}%</color> FASTER!",
                           BenefitsController::ChallengeTimerReduction() * 100));
}

void SubscriptionSaleButtonOldStore::OnJoined() {
    Object().SetActive(false);
    DismissStore();
}

SubscriptionButtonView::SubscriptionButtonView(Button& promoButton) : _promoButton(promoButton) {}

void SubscriptionButtonView::OnFirstFrame() {
    _promoButton->onClick.Add(this, [] { OnPromoButtonClickHandler(); });
    CheckSubscriptionStatus();
}

bool SubscriptionButtonView::IsLocked() { return !SubscriptionManagerAuxiliaryGetters::IsSubscriptionsActivated(); }

void SubscriptionButtonView::CheckSubscriptionStatus() {
    if (lockIcon) lockIcon->SetActive(IsLocked());
    if (promoIcon) promoIcon->SetActive(!IsLocked());
}

void SubscriptionButtonView::OnPromoButtonClickHandler() {
    if (const Ref<Club> club = Club::Current()) club->ShowOffer({}, {}, "");
}

SubscriptionStatus& SubscriptionStatus::AddTo(SceneObject& holder) {
    return *SceneObject::Build("ClubStatus", holder, [](SceneObject& bar) {
                auto& status = bar.Stretch().Add<SubscriptionStatus>();
                bar.Add<Surface>("panel_royal", Surface::kLowShadow);
                AddPicture(bar, "club_member_badge", {{84, 84}, {22, 0}, anchor::Left});
                TextStyle style = type::Title(32).Colored(color::OnNight);
                style.format.smallestSize = 24;
                status._timerLabel = AddText(bar, "", style, {{190, 48}, {25, 2}});
                status._statusButton = MakeTappable(bar);
            }).Get<SubscriptionStatus>();
}

void SubscriptionStatus::OnCreated() {
    NotificationManager::AddObserver(ClubSubscriptionManager::SubscriptionUpdateEvent, this,
                                     [this](const Notification&) { RefreshStatusBarVisibility(); });
    _statusButton->onClick.Add(this, [] { OnStatusButtonClickedHandler(); });
    RefreshStatusBarVisibility();
}

void SubscriptionStatus::OnActivated() { StartRoutine(CountDown()); }

void SubscriptionStatus::RefreshStatusBarVisibility() { Object().SetActive(IsMember()); }

Routine SubscriptionStatus::CountDown() {
    while (IsMember()) {
        _timerLabel->SetText(Format(kTimeLeft, Club::Current()->SubscribeTimeLeftAsString()));
        co_await RealSeconds{1};
    }
    RefreshStatusBarVisibility();
}

void SubscriptionStatus::OnStatusButtonClickedHandler() {
    Log::Info("OnStatusButtonClickedHandler");
    if (IsMember()) Club::Current()->ShowSubsriptionStatus();
}

void SubscriptionGoStateSetter::OnFrame() { Object().SetActive(IsMember() == ActiveWithSubscription); }
