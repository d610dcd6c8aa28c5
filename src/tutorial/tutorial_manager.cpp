#include "tutorial/tutorial_manager.h"

#include "analytics/variable_manager.h"
#include "backend/play_fab_manager.h"
#include "engine/system/preferences.h"
#include "foundation/logging/log_utils.h"
#include "game/engine/hearts_game.h"
#include "game/rules/card_data.h"
#include "table/game_hearts_manager.h"
#include "table/game_instance_manager.h"
#include "table/view2d/card_2d.h"
#include "tutorial/ftue_manager.h"

namespace {

using CardCodes = TutorialManager::CardCodes;

constexpr int kSeats = 4, kHandSize = 13, kNobody = -1;
constexpr const char *defValue = "disable", *kRailsOn = "variantA";

struct FixedDeal {
    const char* hand;           // the human's
    const char* selected = "";  // marked for the pass; the arrow goes from right to left, clear of what is raised
    int passer = kNobody;       // the seat that passes to the human
    const char* received = "";
};

constexpr FixedDeal kRounds[] = {
    {"3C 5C 6C 10D 5S 9S JS KS AS 4H 7H JH KH", "KH AS KS", 3, "QD KD 2C"},
    {"6C 8C 9D 3S 4S 7S KS AS 2H 4H 6H 8H JH", "JH AS KS", 1, "JC JD QD"},
    {"4C 5C 7C 8C JD QD 8S 9S 3H 7H 8H 10H QH", "QH QD JD", 2, "QS 10D JH"},
    {"9C AC 3D 10D QD 2S 4S 8S JS 7H 8H JH KH"},
};
constexpr FixedDeal kSkillCheck{"4C 6C 2D 7D 8D 2S 4S 5S QS AS 3H 6H AH"};

constexpr const char* allCards =
    "AC AH AS AD KC KD KH KS QC QH QD QS JH 2C 10S 4C 7D 4H 2S 3H 2H 3S 8C 9D 9S 4D "
    "8S JC 7C 7S 10H 9H 8D 8H 2D 3C 10C 6H 3D JD JS 6C 5C 10D 5S 5H 5D 4S 7H 9C 6D 6S";

CardCodes Codes(std::string_view list) {
    CardCodes codes;
    for (const std::string_view code : Split(list, ' '))
        if (!code.empty()) codes.emplace_back(code);
    return codes;
}

bool Holds(const CardCodes& cards, const std::string& code) { return std::ranges::count(cards, code) > 0; }

const FixedDeal* DealOf(int round) {
    return round >= 1 && round <= std::ssize(kRounds) ? &kRounds[round - 1] : nullptr;
}

int CurrentRound() {
    const HeartsGame* game = GameInstanceManager::RunningGame();
    return game ? game->CurrentRound() : 0;
}

PlayerHands FixedCards(const FixedDeal& deal) {
    PlayerHands hands{{HeartsGame::HumanPlayerIndex, Codes(deal.hand)}};
    for (int seat = 1; seat < kSeats; ++seat) hands[seat] = Codes(seat == deal.passer ? deal.received : "");
    return hands;
}

bool IsThisCardAdded(const std::string& cardForCheck, const PlayerHands& hands) {
    return std::ranges::any_of(hands, [&](const auto& hand) { return Holds(hand.second, cardForCheck); });
}

void AddRandomCardsToHands(PlayerHands& hands, RandomSource& random) {
    CardCodes pool = Codes(allCards);
    random.Shuffle(pool);
    for (const std::string& code : pool) {
        const auto open = std::ranges::find_if(hands, [](const auto& hand) { return hand.second.size() < kHandSize; });
        if (open != hands.end() && !IsThisCardAdded(code, hands)) open->second.push_back(code);
    }
}

bool IsMarked(const char* key) { return Preferences::HasKey(key) || PlayFabManager::GetFlag(key); }

}  // namespace

TutorialManager::TutorialManager() : cardsForSkillCheckRound(FixedCards(kSkillCheck)) {
    for (const FixedDeal& deal : kRounds) cardsForRounds.push_back(FixedCards(deal));
}

void TutorialManager::Initialize() {
    CheckVariableTypeRailsTutorial();
    RandomSource random = Random::Shared();  // a copy, so that the script never changes a seeded game's own deals
    if (IsTutorialGame())
        for (PlayerHands& hands : cardsForRounds) AddRandomCardsToHands(hands, random);
    AddRandomCardsToHands(cardsForSkillCheckRound, random);
    if (IsOnRails()) ArrowHelpOnPassState.Enable();
    LogUtils::Log("Initialize Tutorial Manager", "red");
}

void TutorialManager::CheckVariableTypeRailsTutorial() {
    typeRailsTutorial = VariableManager::GetVariable(ABTestPredefinedVariable::TypeRailsTutorial, defValue);
    if (typeRailsTutorial != kRailsOn) typeRailsTutorial = defValue;
}

bool TutorialManager::IsNeedRailTutor() const { return typeRailsTutorial == kRailsOn; }

bool TutorialManager::IsTutorialGame() const {
    if (!IsMarked(IS_TUTORIAL_GAME)) return true;
    SetEndTutorialGame();
    return false;
}

void TutorialManager::SetEndTutorialGame() const { FtueManager::SaveFlag(IS_TUTORIAL_GAME); }

bool TutorialManager::IsSkillCheckRound() const {
    return !IsTutorialGame() && IsNeedRailTutor() && !IsMarked(IS_SKILL_CHECK_ROUND);
}

void TutorialManager::SetEndSkillCheckRound() const { FtueManager::SaveFlag(IS_SKILL_CHECK_ROUND); }

bool TutorialManager::NeedIncrementTutorial() { return Preferences::GetInt(NEED_INCREMENT_TUTOR) == 0; }

void TutorialManager::SetDontIncrementTutorial() { Preferences::SetInt(NEED_INCREMENT_TUTOR, 1); }

std::optional<PlayerHands> TutorialManager::GetPlayerHands() const {
    if (!DealOf(CurrentRound())) return std::nullopt;
    return cardsForRounds[CurrentRound() - 1];
}

bool TutorialManager::IsNeedCardForReceived(int idPlayer) const {
    return IsOnRails() && !GetCardForReceivedById(idPlayer).empty();
}

CardCodes TutorialManager::GetCardForReceivedById(int playerId) const {
    const FixedDeal* deal = DealOf(CurrentRound());
    return Codes(deal && deal->passer == playerId ? deal->received : "");
}

CardCodes TutorialManager::CardsForSelectedRound(int round) {
    const FixedDeal* deal = DealOf(round);
    return Codes(deal ? deal->selected : "");
}

void TutorialManager::SelectedOnPassStateCheck() const {
    const auto table = GameHeartsManager::Instance();
    if (!table || !IsOnRails()) return;
    for (const std::string& code : CardsForSelectedRound(CurrentRound()))
        if (const Ref<Card2D> card = table->GetCard2dByID(code)) card->SetActiveTutorialSelected(true);
}

void TutorialManager::HideSelectedOnPassStateCheck() const {
    const auto table = GameHeartsManager::Instance();
    if (!table) return;
    for (const Ref<Card2D>& card : table->GetAllCard2D())
        if (card) card->SetActiveTutorialSelected(false);
}
