/*
 * Maps names and kinds from data to pictures and colours. Lookups by text or by reward type check
 * their input against what is known here and answer with an empty result otherwise, so callers
 * have to be ready for that.
 */
#include "lobby/resources_helper.h"

#include "analytics/variable_getters.h"

namespace {

constexpr std::string_view listIconLeague[] = {"league_sprout", "league_clover",    "league_rose",     "league_bush",
                                               "league_tulip",  "league_sunflower", "league_birch",    "league_oak",
                                               "league_arbour", "league_maze",      "league_fountain", "league_palace"};

constexpr const char* rewards[] = {"gem", "medal_large"};  // in the order of ChallengeRewardType

}  // namespace

// The list decides what is accepted: "league_oak" gives its sprite, "League_Oak" an empty one.
Sprite ResourcesHelper::GetSpriteInfoByName(std::string_view name) {
    return std::ranges::count(listIconLeague, name) > 0 ? Sprite(name) : Sprite();
}

std::optional<CardInfoGameMode> ResourcesHelper::GetCardInfoGameModeByTypeGame(std::string_view gameMode) {
    if (gameMode == AB_gameModeCount::quick_game) return GetCardInfoGameModeByTyped(TypeCardGameMode::threeCards);
    if (gameMode == AB_gameModeCount::play_hearts || gameMode == AB_gameModeCount::full_game)
        return GetCardInfoGameModeByTyped(TypeCardGameMode::fiveCards);
    return std::nullopt;
}

// Any type other than threeCards gets the look of five cards.
CardInfoGameMode ResourcesHelper::GetCardInfoGameModeByTyped(TypeCardGameMode type) {
    if (type == TypeCardGameMode::threeCards)
        return {type, "mode_cards_three", "mode_window_dawn", Color::Hex(0x3E9C7E)};
    return {type, "mode_cards_five", "mode_window_dusk", Color::Hex(0xC9507A)};
}

std::optional<RewardAssetInfo> ResourcesHelper::GetRewardAsset(ChallengeRewardType type) {
    const auto index = static_cast<std::size_t>(type);
    // The cast turns a negative value into a huge one, so this single test covers both ends.
    // Medal, 1, gives "medal_large"; 2 gives nothing.
    if (index >= std::size(rewards)) return std::nullopt;
    return RewardAssetInfo{type, rewards[index]};
}

// The position in the list is the sound level, so the order matters.
std::vector<Sprite> ResourcesHelper::soundList() { return {"sound_0", "sound_1", "sound_2", "sound_3"}; }
