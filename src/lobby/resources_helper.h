#pragma once

#include "engine/core.h"
#include "engine/draw/sprite.h"

enum class ChallengeRewardType { Gem, Medal };

enum class TypeCardGameMode { threeCards, fiveCards };

struct CardInfoGameMode {
    TypeCardGameMode typeCardGameMode{};
    Sprite icon, window;
    Color backColor;  // of the card's borders
};

struct RewardAssetInfo {
    ChallengeRewardType Type{};
    engine::Sprite Sprite;
};

// The pictures that data asks for by name or kind. What isn't known gives none.
class ResourcesHelper {
public:
    static Sprite GetSpriteInfoByName(std::string_view name);  // a league's icon, in exactly that spelling
    static std::optional<CardInfoGameMode> GetCardInfoGameModeByTypeGame(std::string_view gameMode);
    static CardInfoGameMode GetCardInfoGameModeByTyped(TypeCardGameMode type);
    static std::optional<RewardAssetInfo> GetRewardAsset(ChallengeRewardType type);
    static std::vector<Sprite> soundList();  // by level
};
