// What is bought, used up and given for a video.

#include "backend/catalog_records.h"
#include "challenges/active_challenge.h"
#include "challenges/challenge_manager.h"
#include "challenges/screens/in_progress_challenge.h"
#include "challenges/screens/recharging_challenge.h"
#include "engagement/ads/rewarded_ads_attemptable_dialog.h"
#include "engagement/rvoffer/bonus_reward_offer_view.h"
#include "engine/ui/image.h"
#include "foundation/core/notification_manager.h"
#include "profile/screens/name_dialogs.h"
#include "round/powerups/choose_powerup_pack_view.h"
#include "round/powerups/points_blocker.h"
#include "round/powerups/re_deal.h"
#include "season/ledger_books.h"
#include "services/ads/max_sdk.h"
#include "store/purchase_manager.h"
#include "store/screens/free_store_view.h"
#include "ui/widgets/activity_overlay.h"

namespace season {
namespace {

using namespace counted;

int GemPrice(const Json& item) { return item["VirtualCurrencyPrices"]["GM"].As<int>(); }

// A tap orders a thing, once. It is paid for when its receipt comes or the thing itself, whichever is first; if neither
// does, it costs nothing. Prices and contents are the catalog's.
class ShopClerk : public Clerk {
public:
    // OnUsed only notes orders and intentions. The counts change when one of these notices
    // confirms them, so a tap that the game doesn't honour leaves no trace in the books.
    explicit ShopClerk(Books& books) : Clerk(books) {
        Hear(PurchaseManager::PurchaseItemNotification,
             [this](const Notification& id) { Settle(id.Data<std::string>()); });
        Hear(ChallengeManager::SkipChallengeTimerNotification, [this](const auto&) { Settle(kSkippedWait); });
        Hear(ChallengeManager::ChallengeCompletedNotification, [this](const Notification& challenge) {
            // A challenge that was finished by playing costs nothing, so it must not settle an
            // order left from an earlier tap.
            if (challenge.Data<ActiveChallenge*>()->Skipped()) Settle(kFinishedChallenge);
        });
        Hear(PurchaseManager::PurchaseCompletedNotification, [this](const Notification& notification) {
            // Asking by pointer gives null for data of another type, where the other form of
            // any_cast would throw.
            if (const auto* item = std::any_cast<CatalogItem>(&notification.data)) OnDelivery(item->ItemId);
        });
        Hear("ReDealBalanceUpdated", [this](const auto&) { UseUp(kNewHands, "PowerUpUsed_ReDeal"); });
        Hear("PointBlockerBalanceUpdated", [this](const auto&) { UseUp(kPointBlockers, "PowerUpUsed_PointBlocker"); });
    }

    // The window around the control tells what its words mean, and the first match decides. The
    // price is the first number on the control, and without one most branches order nothing.
    void OnUsed(SceneObject& control, const std::string& words) override {
        const std::optional<int> price = FirstNumberIn(words);
        if (const SceneObject* window = WindowAround(control, "idPayWindow")) {
            // Both ways of paying lead to a delivery, so both count as a payment.
            if (words == "PAY" || words == "PAY LATER") Pay(*window);
        } else if (control.GetAbove<ChoosePowerupPackView>()) {
            if (price) OrderPack(TextsOn(*control.Parent()), *price);
        } else if (control.GetAbove<InProgressChallenge>()) {
            if (price) Order(kFinishedChallenge, 1, *price);
        } else if (control.GetAbove<RechargingChallenge>()) {
            // Only a button that shows the bare price counts, not one with a number among other
            // words.
            if (price && words == ToText(*price)) Order(kSkippedWait, 1, *price);
        } else if (control.GetAbove<ChangeNameDialog>()) {
            if (price) Order("change.name", 1, *price);
        } else if (control.Name() == "BuyLeague") {
            // Orders the medals missing to the next league, priced by the medal: with 12 medals
            // and the next league at 35, the quantity is 23.
            const int medals = Own()[kMedals], next = std::min(shipped::LeagueAt(medals) + 1, shipped::TopLeague());
            Order(kMedal, shipped::MedalsToReach(next) - medals, price.value());
        } else if (words == "USE" && control.GetAbove<ReDealPowerUpView>()) {
            _beingUsed.insert(kNewHands);
        } else if (words.starts_with("BLOCK") && control.GetAbove<PointsBlockerPowerUpView>()) {
            _beingUsed.insert(kPointBlockers);
        }
    }

    // A video or the club may end a wait too; that order stands only while its spinner turns.
    void AfterFrame() override {
        if (_orders.contains(kSkippedWait) && !SceneObject::Find<ActivityOverlay>()) _orders.erase(kSkippedWait);
    }

    // Emptying the list makes each loss known once. Should the thing come after all, OnDelivery no
    // longer finds it and books nothing.
    void BeforeAudit() override {
        for (const std::string& id : std::exchange(Own().undelivered, {}))
            books.Complain(id + " was paid for, and never came");
    }

private:
    static constexpr const char *kSkippedWait = "challenge.skipRecharge", *kFinishedChallenge = "challenge.complete",
                                *kMedal = "league.medal";

    template <class F>
    void Hear(std::string_view name, F handler) {
        NotificationManager::AddObserver(name, this, std::move(handler));
    }

    // A wrong price is reported, but the order stands and is later settled at the catalog's price.
    // A second tap on the same thing overwrites the quantity, so it isn't bought twice.
    void Order(const std::string& id, int quantity, int shownPrice) {
        const int price = quantity * GemPrice(shipped::CatalogItem("ItemId", id));
        if (price != shownPrice)
            books.Complain(Format("{0} x {1} is offered for {2} gems, not {3}", quantity, id, shownPrice, price));
        _orders[id] = quantity;
    }

    // Its tile reads "3", "New Hand".
    void OrderPack(const std::vector<std::string>& tile, int shownPrice) {
        // The catalog names packs in the plural, so this tile becomes "3 New Hands". A tile with
        // fewer than two texts makes at() throw.
        const std::string name = Format("{0} {1}s", tile.at(0), tile.at(1));
        Order(shipped::CatalogItem("DisplayName", name)["ItemId"].ToText(), 1, shownPrice);
    }

    void Settle(const std::string& id) {
        // Taking the order out means that of two confirmations only the first is charged. What
        // nobody ordered is ignored.
        const auto order = _orders.extract(id);
        if (!order) return;
        const Json& item = shipped::CatalogItem("ItemId", id);
        // The quantity multiplies the price: 23 medals at 2 gems take 46 from the gems and add 46
        // to the gems spent.
        Own().Add(kGems, -order.mapped() * GemPrice(item));
        Own().Add("TotalSpentGems", order.mapped() * GemPrice(item));
        Own().AddContentsOf(item);
        // Medals are a count of the league and not part of a bundle, so they are added here by
        // quantity.
        if (id == kMedal) Own().Add(kMedals, order.mapped());
    }

    void UseUp(const std::string& powerUp, const std::string& statistic) {
        // The balance notice counts only after a tap on the power-up's own button, and each tap is
        // good for one notice.
        if (_beingUsed.erase(powerUp) == 0) return;
        Own().Add(powerUp, -1);
        Own().Add(statistic);
    }

    void Pay(const SceneObject& window) {
        // Remembers the window, so a second tap in the same one doesn't count as a second payment.
        if (std::exchange(_paidWindow, &window).Get() == &window) return;
        // The window names its goods only by text, so each label is tried as a display name and
        // those unknown to the catalog are passed over.
        for (const std::string& text : TextsOn(window))
            if (const Json& item = shipped::CatalogItem("DisplayName", text); !item.IsNull())
                Own().undelivered.push_back(item["ItemId"].ToText());
    }

    void OnDelivery(const std::string& id) {
        Account& own = Own();
        // Only what was paid for is booked, and one entry goes per delivery, so the same thing
        // bought twice needs two.
        const auto paid = std::ranges::find(own.undelivered, id);
        if (paid == own.undelivered.end()) return;
        own.undelivered.erase(paid);
        const Json& item = shipped::CatalogItem("ItemId", id);
        own.AddContentsOf(item);
        own.Add("RMPurchaseCount");
        // Time is added to the end of a running membership, or to now if that has passed: 30 days
        // bought with 3 left end in 33 days.
        if (const int seconds = item["Consumable"]["UsagePeriod"].Or(0))
            own.memberUntil = std::max(own.memberUntil, Clock::UtcNow()) + std::chrono::seconds(seconds);
    }

    std::map<std::string, int> _orders;  // quantities, by id
    std::set<std::string> _beingUsed;
    Ref<const SceneObject> _paidWindow;
};

// A video that was watched to its end promises what its offer showed. That is the player's once its window has closed,
// in whatever way, or once the game is quit; only a kill before that forfeits it.
class GiftClerk : public Clerk {
public:
    // A gift moves from _offered, when WATCH is tapped, to _promised, when the video pays out, and
    // is booked when the window that shows it is done. Other clerks put their gifts straight into
    // _promised through the books.
    explicit GiftClerk(Books& books) : Clerk(books) {
        books.onPromised.Add(this, [this](const Gift& gift) { _promised.push_back(gift); });
        services::MaxSdkCallbacks::All().OnRewardedAdReceivedRewardEvent.Add(this,
                                                                             [this](const auto&...) { OnVideo(); });
    }

    void OnOpened(SceneObject& window) override {
        if (window.Name() != kCollectWindow) return;
        // A gift from an earlier window is booked first, before _shown is overwritten.
        Collect();
        _window = window;
        _shown = GiftIn(window);
    }

    // A window that is swept away untapped pays too.
    void AfterFrame() override {
        // Relies on the reference reading as null once its window is gone. Collect does nothing
        // without a shown gift, so it may be called each frame.
        if (!_window) Collect();
    }

    void OnUsed(SceneObject& control, const std::string& words) override {
        if (WindowAround(control, kCollectWindow)) {
            Collect();
        } else if (const auto offer = control.GetAbove<BonusRewardOfferView>(); offer && words == "WATCH") {
            _offered = BonusIn(offer->Object());
        } else if (control.GetAbove<FreeStoreView>() && words == "WATCH") {
            // While one video is being fetched, another tap must not change what it was offered
            // for.
            if (IsVideoOnItsWay()) return;
            const Json& store =
                shipped::File("title_data/freeStoreData")[shipped::Variable("freeStoreVariant").ToText()];
            // The tile around the button tells the two offers apart. The empty name stands for
            // double experience, with the amount in minutes.
            const bool isForGems = !Says(*control.Parent(), "100 XP");
            _offered =
                isForGems ? Gift{kGems, store["HardCurrency"].As<int>()} : Gift{"", store["DoubleExpTime"].As<int>()};
        } else if (words == "XP x2" || words == "FREE" || words.starts_with('+')) {
            // Otherwise an offer whose video never came would be promised for this one.
            _offered.reset();  // another clerk's video
        }
    }

    void OnEnd(bool isKilled) override {
        if (!isKilled) {
            // The shown gift goes first, which also takes it off the promises, so that the loop
            // doesn't book it a second time.
            Collect();
            for (const Gift& gift : std::exchange(_promised, {})) Receive(gift);
        }
        // A video this recent may or may not have been counted by the game, so only the lower end
        // drops: 5 becomes 4 to 5. This holds for a quit as well as a kill.
        if (Clock::RealTime() <= _lastVideo + kSecondsUntilVideoCounts) --Own().counts[kVideos].least;
    }

    void BeforeAudit() override {
        // While a gift is on display, the others may still be waiting for their own window.
        if (_shown) return;
        for (const Gift& gift : std::exchange(_promised, {}))
            books.Complain(Describe(gift) + " never came to be collected");
    }

private:
    static constexpr const char *kCollectWindow = "idCollectRewardsView", *kVideos = "WatchRVCount";
    static constexpr double kSecondsUntilVideoCounts = 2.1;

    static std::string Describe(const Gift& gift) {
        return Format("the reward of {0} {1}", gift.amount,
                      gift.name.empty() ? "minutes of double experience" : gift.name);
    }

    static bool IsVideoOnItsWay() {
        return std::ranges::any_of(SceneObject::FindAll<RewardedAdsAttemptableDialog>(),
                                   [](const auto& video) { return video->IsTrying(); });
    }

    // "Watch video and get 5 Gems": one of the things that can be drawn.
    Gift BonusIn(const SceneObject& offer) const {
        const std::string text = Join(TextsOn(offer), " ");
        const char* name = Contains(text, "New Hand")        ? kNewHands
                           : Contains(text, "Point Blocker") ? kPointBlockers
                                                             : kGems;
        // The amount is the first number in the whole text of the offer, and 0 if it has none,
        // which then shows up as a gift in no table.
        const Gift gift{name, FirstNumberIn(text).value_or(0)};
        // A row that yields gems has to match in amount; one that yields an item stands for a
        // single piece of it.
        const auto isIt = [&gift](const Json& row) {
            const Json& item = shipped::CatalogItem("ItemId", row["ResultItemId"].ToText());
            const int gems = item["Bundle"]["BundledVirtualCurrencies"]["GM"].Or(0);
            return gift == (gems > 0 ? Gift{kGems, gems} : Gift{item["ItemId"].ToText(), 1});
        };
        const Json& table = shipped::File("cloud/drop_tables")[shipped::Variable("bonusRewardDropTableId").ToText()];
        // Only a complaint: the gift is kept as shown, so it can still be matched with the window
        // that hands it out.
        if (std::ranges::none_of(table.Items(), isIt)) books.Complain(Describe(gift) + " is in no drop table");
        return gift;
    }

    // The picture decides the kind, and the first one recognised wins; without one it is gems.
    // Double experience is shown in hours and kept in minutes, so 1 becomes 60.
    static Gift GiftIn(const SceneObject& window) {
        const int amount = FirstNumberIn(Join(TextsOn(window), " ")).value_or(0);
        for (const Ref<Image>& picture : window.GetAllBelow<Image>()) {
            if (picture->sprite == Sprite("xp_double")) return {"", amount * 60};
            if (picture->sprite == Sprite("bundle_redeal_small")) return {kNewHands, amount};
            if (picture->sprite == Sprite("bundle_points_blocker_small")) return {kPointBlockers, amount};
        }
        return {kGems, amount};
    }

    // Each rewarded video adds to the statistic, whoever offered it. The offer is used up here, so
    // a second video without a new offer promises nothing from this clerk.
    void OnVideo() {
        Own().Add(kVideos);
        _lastVideo = Clock::RealTime();
        if (const auto gift = std::exchange(_offered, std::nullopt)) _promised.push_back(*gift);
    }

    void Collect() {
        if (!_shown) return;
        // Cleared at once, so a tap followed by the closing of the window books the gift once.
        const Gift gift = *std::exchange(_shown, std::nullopt);
        const auto promise = std::ranges::find(_promised, gift);
        // Name and amount must both fit. Otherwise nothing is booked, and the real promise stays
        // open until an audit reports it or a quit pays it.
        if (promise == _promised.end()) return books.Complain(Describe(gift) + " was never earned");
        _promised.erase(promise);
        Receive(gift);
    }

    void Receive(const Gift& gift) {
        if (!gift.name.empty()) return Own().Add(gift.name, gift.amount);
        // Starts the time anew from now and doesn't add to what is left: 60 minutes received at
        // 12:00 end at 13:00, even if 20 were still running.
        Own().doubleExperienceUntil = Clock::UtcNow() + std::chrono::minutes(gift.amount);
    }

    std::optional<Gift> _offered, _shown;
    std::vector<Gift> _promised;
    Ref<SceneObject> _window;
    // Minus infinity stands for no video yet, and keeps the test in OnEnd false.
    double _lastVideo = -std::numeric_limits<double>::infinity();
};

}  // namespace

std::unique_ptr<Clerk> MakeShopClerk(Books& books) { return std::make_unique<ShopClerk>(books); }
std::unique_ptr<Clerk> MakeGiftClerk(Books& books) { return std::make_unique<GiftClerk>(books); }

}  // namespace season
