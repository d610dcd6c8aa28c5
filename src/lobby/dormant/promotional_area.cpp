/*
 * Shows the current promotions as a scrolling column of cards with page marks, next to a separator
 * line. The manager requests the list on its first frame and again at each update notification,
 * and every answer replaces the whole area. The area makes a shell for each promotion, and the
 * shell instantiates the card view whose template the promotion names. A tap on such a view posts
 * the promotion's reaction event, which is how the rest of the program learns of it.
 */
#include "lobby/dormant/promotional_area.h"

#include "backend/offer_records.h"
#include "backend/play_fab_manager.h"
#include "foundation/core/notification_manager.h"
#include "lobby/cards/item_promo.h"
#include "lobby/lobby_pieces.h"
#include "lobby/promotion/scroll_pagination.h"
#include "ui/house/controls.h"
#include "ui/house/house.h"
#include "ui/widgets/labels.h"

using namespace house;

namespace {

constexpr const char* kClubTemplate = "LocalOffer/Subscription/Intermediate";

// Gives the card its size and window picture, then an empty title on top, which InitPromoData
// fills in later.
Label& AddCardTitle(SceneObject& card, Sprite window) {
    AddPicture(card.Place(ItemPromoView::kSize), std::move(window), Box::Fill());
    return AddText(card, "", type::Title(46).Colored(color::OnNight), Box::Band(56, 404, 26));
}

class CrossPromoCardView : public BasePromoCardView {
public:
    static void Build(SceneObject& root) {
        root.Add<CrossPromoCardView>()._label = AddCardTitle(root, "window_midnight");
        AddCardFan(root, 220, ItemPromoView::kMoon);
    }

    void InitPromoData(Promotion data) override {
        // The cast gives null for another kind of promotion, and the title then stays empty. The
        // base gets the data last because it is moved away there.
        _crossPromotialData = std::dynamic_pointer_cast<const CrossPromotionalData>(data);
        if (_crossPromotialData) _label->SetPlainText(_crossPromotialData->buttonLabel);
        BasePromoCardView::InitPromoData(std::move(data));
    }

private:
    void OnPromoButtonClick() override {
        // Unlike the base class, this sends the view and the promotion's data along with the
        // event.
        NotificationManager::PostNotification(this, _basePromotional->reactionEventName, _crossPromotialData);
    }

    Ref<Label> _label;
    std::shared_ptr<const CrossPromotionalData> _crossPromotialData;
};

// Ties one multiplier of an offer, named by a pointer to member, to the look of the card that
// announces it.
struct EventPerkPromoCardViewData {
    int OfferCustomData::*multiplier;
    int PerkMultiplier;
    const char *BgroundSprite, *icon, *Description;
};

// The order decides when an offer has several perks: with medals and XP both at 2, the medal look
// wins.
constexpr EventPerkPromoCardViewData kPerkLooks[] = {
    {&OfferCustomData::medalMultiplier, 2, "window_dawn", "medal_large", "Double medals"},
    {&OfferCustomData::expMultiplier, 2, "window_noon", "xp_double", "Double XP"},
    {&OfferCustomData::coinMultiplier, 2, "window_royal", "gem", "Double gems"},
};

class EventPerkPromoCardView : public BasePromoCardView {
public:
    static void Build(SceneObject& root) {
        auto& view = root.Add<EventPerkPromoCardView>();
        view._eventTitle = AddCardTitle(root, "window_dusk");
        // Fetched before the plaque is added, while the window is the only picture this method has
        // made.
        view.bground = root.GetBelow<Image>();
        view._eventDescription = AddText(root, "", type::Body(32).Colored(color::OnNight), Box::Band(44, 456, 26));
        view._countdownTimer = root.Add<CountdownTimer>();
        view._countdownTimer->countLabelPro = AddPlaque(root, "", {{200, 60}, {0, -84}});
        // The countdown stays off until InitPromoData has given it a finish time.
        view._countdownTimer->SetDisableUpdate(true);
    }

    void InitPromoData(Promotion data) override {
        // The reference cast throws std::bad_cast for another kind of promotion. `item` lies
        // inside the shared promotion, not in the pointer, so it outlives the move below as long
        // as someone still holds the promotion; the calling shell does.
        const ItemInstance& item = dynamic_cast<const EventPerkPromotionalData&>(*data).itemData;
        BasePromoCardView::InitPromoData(std::move(data));
        _countdownTimer->finishTime = item.Expiration.value_or(UtcTime());
        _countdownTimer->SetDisableUpdate(false);
        _eventTitle->SetPlainText(item.DisplayName);
        // Without a catalog item the card keeps its dusk window and has no icon or description.
        if (const CatalogItem* offer = PlayFabManager::CatalogItemForOffer(item))
            Guard("a perk's card", [&] { Dress(OfferCustomData::Parse(offer->CustomData)); });
    }

    // Takes the first look whose multiplier matches exactly, so a medal multiplier of 3 changes
    // nothing. Each match adds another icon picture, so call it with a matching perk once per
    // card.
    void Dress(const OfferCustomData& perk) {
        for (const EventPerkPromoCardViewData& look : kPerkLooks) {
            if (perk.*look.multiplier != look.PerkMultiplier) continue;
            bground->sprite = look.BgroundSprite;
            AddPicture(Object(), look.icon, {{220, 220}, ItemPromoView::kMoon});
            return _eventDescription->SetText(look.Description);
        }
    }

private:
    void OnPromoButtonClick() override {
        LogClick();
        BasePromoCardView::OnPromoButtonClick();
    }

    Ref<Image> bground;
    Ref<Label> _eventTitle, _eventDescription;
    Ref<CountdownTimer> _countdownTimer;
};

const Template crossCard("Prefabs/PromoCard/PromoCard-CrossPromo", CrossPromoCardView::Build);
const Template perkCard("Prefabs/PromoCard/PromoCard-EventPerk", EventPerkPromoCardView::Build);

const Sample crossSample(crossCard.Names().front(), [](SceneObject& screen) {
    auto data = std::make_shared<CrossPromotionalData>("", "", 0);
    data->buttonLabel = "MORE GAMES";
    Templates::Instantiate<CrossPromoCardView>(crossCard.Names().front(), screen)->InitPromoData(data);
});
const Sample perkSample(perkCard.Names().front(), [](SceneObject& screen) {
    auto data = std::make_shared<EventPerkPromotionalData>("", ItemInstance(), 0);
    data->itemData.DisplayName = "MEDAL RUSH";
    data->itemData.Expiration = Clock::UtcNow() + std::chrono::hours(5);
    OfferCustomData perk;
    perk.medalMultiplier = 2;
    const auto card = Templates::Instantiate<EventPerkPromoCardView>(perkCard.Names().front(), screen);
    card->InitPromoData(data);
    // A medal multiplier of 2 matches the first look: the dawn window, the large medal and "Double
    // medals".
    card->Dress(perk);
});

}  // namespace

// The method is virtual, so the tap reaches the override of the actual card, though the base class
// is named here.
void BasePromoCardView::InitButton(Button& button) { button.onClick.Add(this, &BasePromoCardView::OnPromoButtonClick); }

void BasePromoCardView::LogClick() const {
    Log::Info(Format("[{0}][OnPromoButtonClick] ID: {1}", ClassName(), _basePromotional->reactionEventName));
}

void BasePromoCardView::OnPromoButtonClick() {
    LogClick();
    NotificationManager::PostNotification(_basePromotional->reactionEventName);
}

PromotionalCard& PromotionalCard::AddTo(SceneObject& column) {
    SceneObject& shell = AddBox(column, "Card", {ItemPromoView::kSize});
    auto& card = shell.Add<PromotionalCard>();
    card._promoButton = MakeTappable(shell);
    // Reads the action at the time of the tap, because InitPromoCard sets it after the button is
    // wired. Without an action this handler does nothing, and the one that the card view adds in
    // InitButton still runs.
    card._promoButton->onClick.Add(&card, [&card] {
        if (card._promoAction) card._promoAction(card._promoData->reactionEventName);
    });
    return card;
}

void PromotionalCard::InitPromoCard(int index, Promotion data, std::function<void(const std::string&)> action) {
    _id = index;
    _promoAction = std::move(action);
    // Must come before CreatePromotionalCard, which takes the template's name from the stored
    // promotion.
    SetPromoData(std::move(data));
    CreatePromotionalCard();
}

void PromotionalCard::CreatePromotionalCard() {
    const std::string path = Format("Prefabs/PromoCard/{0}", _promoData->TemplateName());
    // Leaves out the first letter so that the word matches with a capital or a small s. Such a
    // promotion gets the club template, whatever its own template is called.
    if (Contains(path, "ubscription")) {
        Templates::Instantiate(kClubTemplate, Object());
        _promoButton->SetEnabled(false);  // the club's card has its own
    } else if (const auto view = Templates::Instantiate<BasePromoCardView>(path, Object())) {
        // The data goes in before the button is wired, since a tap reads the event's name from it.
        // If no view comes back, the shell stays empty but still counts as a card and a page.
        view->InitPromoData(_promoData);
        view->InitButton(*_promoButton);
    }
}

PromotionalAreaViewBehaviour& PromotionalAreaViewBehaviour::AddTo(SceneObject& row) {
    SceneObject& tile = AddPaperPanel(row, {kLobbyTile}).Object();
    auto& block = tile.Add<PromotionalAreaViewBehaviour>();
    block._scrollRect = AddScrollList(tile, {ItemPromoView::kSize, {0, 4}}, Vertical, 0);
    block._paginationBehaviour = ScrollPaginationBehaviour::AddTo(tile);
    return block;
}

void PromotionalAreaViewBehaviour::InitCards(const Promotions& cards) {
    for (const Promotion& data : cards) AddPromotionalCard(data);
}

void PromotionalAreaViewBehaviour::AddPromotionalCard(Promotion data) {
    PromotionalCard& card = PromotionalCard::AddTo(*_scrollRect->Content());
    // The size before the append is the new card's index, so the first card gets 0.
    card.InitPromoCard(std::ssize(_promotionalCards), std::move(data));
    _promotionalCards.emplace_back(card);
    // One page per card: each addition here is matched by a RemovePage when the card goes.
    _paginationBehaviour->AddPage();
}

void PromotionalAreaViewBehaviour::RemovePromotionalCard(const Promotion& data) {
    // Compares shared pointers, so `data` must be the very object the card was made with, not an
    // equal copy. Returning at the first match also matters because the removal changes the list
    // being walked.
    for (const Ref<PromotionalCard>& card : _promotionalCards)
        if (card && card->PromoData() == data) return RemovePromotionalCard(card);
}

// Takes the Ref by value because callers may pass an element of the list, which the erase would
// otherwise change underneath it.
void PromotionalAreaViewBehaviour::RemovePromotionalCard(Ref<PromotionalCard> card) {
    if (!card) return;
    std::erase(_promotionalCards, card);
    card->Object().Destroy();
    _paginationBehaviour->RemovePage();
    // The content is shorter now, so the column goes back to its starting position.
    _scrollRect->Content()->SetAnchoredPosition({});
}

void PromotionalAreaViewBehaviour::ClearAllPromoCard() {
    // Walks a copy, since each removal erases from the list itself.
    for (const Ref<PromotionalCard>& card : std::vector(_promotionalCards)) RemovePromotionalCard(card);
}

void PromotionalAreaViewBehaviour::SetActiveCards(int index) {
    // The position is a fraction of the content, whose size is only right once the new cards are
    // laid out.
    Layout::RebuildNow(Object());
    // With four cards, index 0 gives 0.25 and index 3 gives 1. The list must not be empty, or this
    // divides by zero; InitPromo is only called with at least one card.
    _scrollRect->SetNormalizedPosition(Vertical, (index + 1.0f) / _promotionalCards.size());
}

void PromotionalAreaManager::OnFirstFrame() {
    Log::Info(ClassName());
    // Serves both as the observer and, called by hand below, as the first request; it ignores the
    // notification's content.
    const auto request = [this](const Notification&) {
        PromotionalItemsManager::Instance().GetPromotionalItems(
            Bind(this, &PromotionalAreaManager::GetPromotionalItemsCallback));
    };
    NotificationManager::AddObserver(PromotionalTypeSystem::UPDATE_EVENT_NAME, this, request);
    request({});
}

void PromotionalAreaManager::GetPromotionalItemsCallback(const Promotions& cards) {
    Log::Info(Format("[{0}][GetPromotionalItemsCallback] Was Getted: {1} datas", ClassName(), cards.size()));
    // The old area goes even when new cards follow. The separator goes only when none do, and is
    // otherwise used again.
    if (_viewBehaviour) ClearPromoData(cards.empty());
    if (!cards.empty()) InitPromo(cards);
}

// Needs an area to be present, so the caller checks _viewBehaviour first; InitPromo makes the
// separator along with it.
void PromotionalAreaManager::ClearPromoData(bool destroySeparator) {
    _viewBehaviour->ClearAllPromoCard();
    _viewBehaviour->Object().Destroy();
    if (destroySeparator) _delimeter->Destroy();
}

void PromotionalAreaManager::InitPromo(const Promotions& cards) {
    // Made only if there is none, so a refresh that brings new cards keeps the old line.
    if (!_delimeter)
        _delimeter = AddBox(Object(), "Separator", {{4, 480}}).Add<Image>(nullptr, color::PaperLine).Object();
    _delimeter->SetAsFirstSibling();
    _viewBehaviour = PromotionalAreaViewBehaviour::AddTo(Object());
    // Put first after the separator was, so the order becomes area, separator, then the row's
    // other children.
    _viewBehaviour->Object().SetAsFirstSibling();
    _viewBehaviour->InitCards(cards);
    // Has to follow InitCards, because the position is worked out from the number of cards.
    _viewBehaviour->SetActiveCards(0);
}
