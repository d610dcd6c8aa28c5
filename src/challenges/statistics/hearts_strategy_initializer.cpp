#include "challenges/statistics/hearts_strategy_initializer.h"

#include "backend/account_keys.h"
#include "challenges/statistics/statistic_extension.h"
#include "challenges/statistics/statistic_strategy_utils.h"
#include "engagement/ads/ad_manager.h"
#include "engine/system/preferences.h"
#include "foundation/core/notification_manager.h"
#include "foundation/util/event_names.h"
#include "game/engine/hearts_game.h"
#include "game/engine/hearts_states.h"
#include "game/model/local_player_controller.h"
#include "game/model/save_manager.h"
#include "game/rules/card_data.h"
#include "round/powerups/powerup_manager.h"
#include "store/club/club_subscription_manager.h"
#include "store/purchase_manager.h"
#include "table/cards/card.h"
#include "table/cards/card_container.h"
#include "table/cards/level_info.h"
#include "table/hearts_game_events.h"

namespace {

using Keys = StatisticsKeysHolder;
using Events = StatisticEventsHolder;

constexpr std::string_view kTwoOfClubs = "2C";
constexpr const char* kCountedInRound = "statistics:countedInRound";

const AccountKeys accountKeys({kCountedInRound});

// A resumed game plays its unfinished trick again, and a round's last trick, which is never saved. So what happens
// only once in a round is marked when it is counted, by its statistic's key.
bool IsFirstInRound(std::string_view key) {
    const std::string counted = Preferences::GetString(kCountedInRound);
    if (std::ranges::count(Split(counted, ' '), key) > 0) return false;
    Preferences::SetString(kCountedInRound, Format("{0} {1}", counted, key));
    return true;
}

void ClearMarksForNewRound() {
    if (!SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame()) Preferences::DeleteKey(kCountedInRound);
}

bool HasWon(const HeartsGame& game) { return StatisticStrategyUtils::GetPlayerPlacement(game) == 0; }
bool IsAtLeastSecond(const HeartsGame& game) { return StatisticStrategyUtils::GetPlayerPlacement(game) <= 1; }
bool TookNoPoints(const HeartsGame& game) { return StatisticStrategyUtils::GetHumanPlayerRoundScore(game) == 0; }

// The trick that is being collected.
struct Trick {
    explicit Trick(const HeartsGame& game) {
        const int winner = game.TrickHeartsState().TrickWinner();
        isHumans = game.PlayerInfos().at(winner).IsHuman();
        for (const Ref<Card>& card : game.Pawn(winner).CollectContainer().Cards()) cards.push_back(&card->CardData());
    }

    int OfSuit(std::string_view suit) const {
        return static_cast<int>(std::ranges::count(cards, suit, [](auto card) { return card->Suit().ID(); }));
    }
    int OfRank(std::string_view rank) const {
        return static_cast<int>(std::ranges::count(cards, rank, [](auto card) { return card->Rank().ID(); }));
    }
    bool Holds(std::string_view cardID) const { return std::ranges::count(cards, cardID, &CardData::ID) > 0; }

    bool isHumans;
    std::vector<const CardData*> cards;
};

class TrackingStrategy : public IProgressTrackingStrategy {
public:
    void Initialize(IStatisticsManager& statisticsManager) final {
        _statisticsManager = statisticsManager;
        Subscribe();
    }

protected:
    virtual void Subscribe() = 0;

    // A notification with data of another kind is passed over.
    template <class Data, class F>
    void On(std::string_view name, F handler) {
        NotificationManager::AddObserver(name, this, [handler](const Notification& notification) {
            if (const Data* data = std::any_cast<Data>(&notification.data)) handler(*data);
        });
    }
    void OnGame(std::string_view name, std::function<void(const HeartsGame&)> handler) {
        On<HeartsGame*>(name, [handler](const HeartsGame* game) {
            if (game) handler(*game);
        });
    }
    // `key` is one of those that the handler counts.
    void OnTrick(const char* key, std::function<void(const Trick&)> handler) {
        OnGame(Events::TrickCollected, [=](const HeartsGame& game) {
            if (!game.AreHandsEmpty() || IsFirstInRound(key)) handler(Trick(game));
        });
    }

    void CountEvery(std::string_view name, std::string key) {
        NotificationManager::AddObserver(name, this, [this, key](const Notification&) { Add(key); });
    }
    void CountOnceInRoundIfByHuman(std::string_view name, const char* key) {
        On<bool>(name, [this, key](bool byHuman) {
            if (byHuman && IsFirstInRound(key)) Add(key);
        });
    }
    void CountIf(std::string_view name, bool (*holds)(const HeartsGame&), const char* key) {
        OnGame(name, [=, this](const HeartsGame& game) {
            if (holds(game)) Add(key);
        });
    }
    // How often in a row the condition has held, and how often at best.
    void CountRun(std::string_view name, bool (*holds)(const HeartsGame&), const char* runKey, const char* bestKey) {
        OnGame(name, [=, this](const HeartsGame& game) {
            if (!holds(game)) return Add(runKey, -Read(runKey));
            Add(runKey);
            OfferBest(bestKey, Read(runKey));
        });
    }

    IStatisticsManager& Statistics() const { return *_statisticsManager; }
    int Read(const std::string& key) const { return Statistics().GetStatisticByKey(key); }
    void Add(const std::string& key, int value = 1) const { Statistics().IncrementStatisticByKey(key, value); }
    void OfferBest(const std::string& key, int value) const {
        if (value > Read(key)) Statistics().SetHighScoreStatisticValueByKey(key, value);
    }

private:
    Ref<IStatisticsManager> _statisticsManager;
};

// Tricks.

class CollectTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        OnTrick(Keys::COLLECT_CLUBS_KEY, [this](const Trick& trick) {
            if (!trick.isHumans) return;
            Add(Keys::COLLECT_CLUBS_KEY, trick.OfSuit("C"));
            Add(Keys::COLLECT_HEARTS_KEY, trick.OfSuit("H"));
            Add(Keys::COLLECT_SPADES_KEY, trick.OfSuit("S"));
            Add(Keys::COLLECT_DIAMONDS_KEY, trick.OfSuit("D"));
            Add(Keys::COLLECT_FACES_KEY, trick.OfRank("J") + trick.OfRank("Q") + trick.OfRank("K"));
        });
    }
};

class QueenOfSpadesLoseTrickTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        OnGame(Events::TrickCollected, [this](const HeartsGame& game) {
            if (GaveTheQueenAway(game) && IsFirstInRound(Keys::PLAY_QUEEN_OF_SPADES_LOSE_KEY))
                Add(Keys::PLAY_QUEEN_OF_SPADES_LOSE_KEY);
        });
    }

    static bool GaveTheQueenAway(const HeartsGame& game) {
        const LocalPlayerController* human = StatisticStrategyUtils::GetHumanPlayerController(game);
        return human && human->LastCardPlayChoice() == kQueenOfSpades && !Trick(game).isHumans;
    }
};

class TricksTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        OnTrick(Keys::WIN_TRICKS_KEY, [this](const Trick& trick) {
            if (trick.isHumans) return Add(Keys::WIN_TRICKS_KEY);
            if (trick.Holds(kQueenOfSpades)) Add(Keys::AVOID_QUEEN_OF_SPADES_KEY);
            if (const int hearts = trick.OfSuit("H")) Add(Keys::AVOID_HEARTS_KEY, hearts);
            Add(Keys::AVOID_TRICKS_KEY);
        });
        CountOnceInRoundIfByHuman(Events::PlayerBreakHeartsPlayed, Keys::BREAK_HEARTS_KEY);
    }
};

// Rounds.

class StartRoundOn2OfClubsTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        On<std::string>(Events::PlayCardNotification, [this](const std::string& cardID) {
            if (cardID == kTwoOfClubs && IsFirstInRound(Keys::START_ROUNDS_WITH_2CLUBS_KEY))
                Add(Keys::START_ROUNDS_WITH_2CLUBS_KEY);
        });
    }
};

class ShootTheMoonTrackingStrategy : public TrackingStrategy {
    void Subscribe() override { CountOnceInRoundIfByHuman(Events::ShootTheMoonNotification, Keys::SHOOT_THE_MOON_KEY); }
};

class RoundTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        Hearts::NotificationManager::AddObserverToEvent(HeartsGameEvents::OnCardsDealt, this,
                                                        [](Sender, const auto&) { ClearMarksForNewRound(); });
        CountEvery(Events::RoundCompletedNotification, Keys::PLAY_ROUNDS_KEY);
        OnGame(Events::RoundCompletedNotification, [this](const HeartsGame& game) {
            if (const int points = StatisticStrategyUtils::GetHumanPlayerRoundScore(game))
                Add(kRoundPointsStatistic, points);
        });
    }
};

class RoundOverZeroPointTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        CountIf(Events::RoundCompletedNotification, TookNoPoints, Keys::COLLECT_ZERO_POINT_ROUNDS_KEY);
    }
};

class RoundOverZeroPointInRowTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        CountRun(Events::RoundCompletedNotification, TookNoPoints, Keys::COLLECT_ZERO_POINT_ROUNDS_IN_ROW_KEY,
                 Keys::COLLECT_ZERO_POINT_ROUNDS_IN_ROW_MAX_KEY);
    }
};

// Games.

class GameSummaryTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        CountEvery(GamePlayEventsHolder::GameStarted, Keys::TOTAL_GAME_STARTED_COUNT_STATISTIC_KEY);
        CountEvery(Events::GameEndedNotification, Keys::GAME_COMPLETION_COUNTER_KEY);
        OnGame(Events::GameEndedNotification, [this](const HeartsGame& game) { AddResult(game, HasWon(game)); });
        OnGame(Events::GameForfeitedNotification, [this](const HeartsGame& game) { AddResult(game, false); });
    }

    void AddResult(const HeartsGame& game, bool won) const {
        Add(won ? Keys::TOTAL_WIN_COUNT_STATISTIC_KEY : Keys::TOTAL_LOSE_COUNT_STATISTIC_KEY);
        Add((won ? Keys::TOTAL_WIN_COUNT_LEAGUE_STATISTIC_KEY : Keys::TOTAL_LOSS_COUNT_LEAGUE_STATISTIC_KEY) +
            game.LeagueId());
    }
};

class FinishGameAtLeast2TrackingStrategy : public TrackingStrategy {
    void Subscribe() override { CountIf(Events::GameEndedNotification, IsAtLeastSecond, Keys::PLACE_AT_LEAST_2_KEY); }
};

class FinishGameAtLeast2InRowTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        CountRun(Events::GameEndedNotification, IsAtLeastSecond, Keys::PLACE_AT_LEAST_2_IN_ROW_KEY,
                 Keys::PLACE_AT_LEAST_2_IN_ROW_MAX_KEY);
    }
};

class WinStreakInRowTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        CountRun(Events::GameEndedNotification, HasWon, Keys::WIN_GAME_IN_ROW_KEY, Keys::WIN_GAME_IN_ROW_MAX_KEY);
    }
};

class WinGameInRoundsTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        OnGame(Events::GameEndedNotification, [this](const HeartsGame& game) {
            if (HasWon(game)) AddWin(game.CurrentRound());
        });
    }

    void AddWin(int rounds) const {
        const int fewest = Read(Keys::WIN_GAME_IN_ROUNDS_MIN_KEY);
        if (fewest == 0) Statistics().SetStatisticValueByKey(Keys::WIN_GAME_IN_ROUNDS_MIN_KEY, rounds);
        if (rounds < fewest) Add(Keys::WIN_GAME_IN_ROUNDS_MIN_KEY, rounds - fewest);
        OfferBest(Keys::WIN_GAME_IN_ROUNDS_MAX_KEY, rounds);
        Statistics().SetStatisticValueByKey(Keys::LAST_WIN_GAME_IN_ROUNDS_KEY, rounds);
    }
};

// Round the table.

class RVWatchTrackingStrategy : public TrackingStrategy {
    static constexpr float kDelay = 2;  // the video's own window closes first

    void Subscribe() override {
        NotificationManager::AddObserver(AdManager::RewardedVideoCompleted, this, [this](const auto&) {
            Timers::After(this, kDelay, [this] { Add(Keys::WATCH_RV_KEY); });
        });
    }
};

class PowerUpUsingStrategy : public TrackingStrategy {
    void Subscribe() override {
        for (const PowerupType type : EnumValues<PowerupType>())
            if (type != PowerupType::None)
                CountEvery(PowerupManager::BalanceUpdatedNotification(type), Keys::POWER_UP_USED + EnumName(type));
    }
};

class SubscriptionsStatisticsTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        CountEvery(ClubSubscriptionManager::ShowSubscriptionOfferNotification, Keys::SHOW_SUBSCRIPTION_OFFER_COUNT);
    }
};

class TotalSpentGemsTrackingStrategy : public TrackingStrategy {
    void Subscribe() override {
        using Spent = PurchaseManager::CurrencySpent;
        On<Spent>(PurchaseManager::CurrencySpentNotification, [this](const Spent& spent) {
            const unsigned* gems = spent.Find(PurchaseManager::GemsCurrencyID);
            if (!gems || *gems == 0) return;
            Add(Keys::TOTAL_SPENT_GEMS_KEY, static_cast<int>(*gems));
            Log::Info(Format("[SpentGemsStatistics] Total spent gems: {0}. Last delta: {1}",
                             StatisticExtension::TotalSpentGems(Statistics()), *gems));
        });
    }
};

template <class... Strategies>
std::vector<std::unique_ptr<IProgressTrackingStrategy>> OneOfEach() {
    std::vector<std::unique_ptr<IProgressTrackingStrategy>> strategies;
    (strategies.push_back(std::make_unique<Strategies>()), ...);
    return strategies;
}

}  // namespace

// Those that share a notification hear it in this order, and so do analytics.
void HeartsStrategyInitializer::Initialize(IStatisticsManager& statisticsManager) {
    _strategies =
        OneOfEach<CollectTrackingStrategy, FinishGameAtLeast2InRowTrackingStrategy, FinishGameAtLeast2TrackingStrategy,
                  GameSummaryTrackingStrategy, QueenOfSpadesLoseTrickTrackingStrategy,
                  RoundOverZeroPointInRowTrackingStrategy, RoundOverZeroPointTrackingStrategy, RoundTrackingStrategy,
                  RVWatchTrackingStrategy, ShootTheMoonTrackingStrategy, StartRoundOn2OfClubsTrackingStrategy,
                  TricksTrackingStrategy, WinGameInRoundsTrackingStrategy, WinStreakInRowTrackingStrategy,
                  PowerUpUsingStrategy, SubscriptionsStatisticsTrackingStrategy, TotalSpentGemsTrackingStrategy>();
    for (const auto& strategy : _strategies) strategy->Initialize(statisticsManager);
}
