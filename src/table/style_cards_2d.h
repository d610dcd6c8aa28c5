#pragma once

#include "engine/core.h"
#include "engine/draw/sprite.h"
#include "engine/motion/ease.h"
#include "foundation/util/ease_utils.h"
#include "table/style_cards.h"

NAMED_ENUM(AspectRatioType, None, Wide, Tablet, UltraWide);
NAMED_ENUM(GradientType, text, icon);

struct AspectRatioDefinition {
    bool InRangeRatio(float ratio) const { return minRatio <= ratio && ratio <= maxRatio; }

    AspectRatioType type{};
    float minRatio = 0, maxRatio = 0;
    JSON_FIELDS(type, minRatio, maxRatio)
};

// The distances in the hands on one shape of screen.
struct StyleCardDefinition {
    AspectRatioType aspectRatioType{};
    float minDistanceBetweenUserCard2D = 0, maxDistanceBetweenUserCard2D = 0;
    float minOffsetYLegalUserCard2D = 0, maxOffsetYLegalUserCard2D = 0;
    float userContainerOffsetX = 0, distanceBetweenPlayerCard2D = 0;
    JSON_FIELDS(aspectRatioType, minDistanceBetweenUserCard2D, maxDistanceBetweenUserCard2D, minOffsetYLegalUserCard2D,
                maxOffsetYLegalUserCard2D, userContainerOffsetX, distanceBetweenPlayerCard2D)
};

// Pictures go by the names of their drawings.
using SmallIconInfo = OnePerSuit<std::string>;
struct BigIconInfo : OnePerSuit<std::string> {
    std::string name;
    Ranks ranks{};
    JSON_FIELDS(name, ranks, clubs, diamonds, hearts, spades)
};

struct ColorGradientInfo {
    std::string name;
    GradientType gradientType{};
    ColorType colorType{};
    Color clr1, clr2;  // left and right
    JSON_FIELDS(name, gradientType, colorType, clr1, clr2)
};

// How the cards on the canvas look, lie and move. Distances are canvas units, times seconds.
struct StyleCards2D {
    // Both follow the screen's present shape, and throw for one that has no definition.
    AspectRatioType GetAspecRatio() const;
    const StyleCardDefinition& GetStyleCardDefinition() const;
    float GetMinDistanceBetweenUserCard2D() const { return GetStyleCardDefinition().minDistanceBetweenUserCard2D; }
    float GetMaxDistanceBetweenUserCard2D() const { return GetStyleCardDefinition().maxDistanceBetweenUserCard2D; }
    float GetMinOffsetYLegalUserCard2D() const { return GetStyleCardDefinition().minOffsetYLegalUserCard2D; }
    float GetMaxOffsetYLegalUserCard2D() const { return GetStyleCardDefinition().maxOffsetYLegalUserCard2D; }
    float GetUserContainerOffsetX() const { return GetStyleCardDefinition().userContainerOffsetX; }
    float GetDistanceBetweenPlayerCard2D() const { return GetStyleCardDefinition().distanceBetweenPlayerCard2D; }

    // By the names of suit and rank. An unknown suit is logged and gives none.
    Sprite GetBigIcon(std::string_view suit, std::string_view rank) const;
    Sprite GetSmallIcon(std::string_view suit) const;
    Sprite GetBackSprite() const { return sprBack; }
    Sprite GetForwardSprite() const { return sprForward; }
    const ColorGradientInfo* GetColorGradient(std::string_view suit, GradientType type) const;
    static ColorType ConvertSuitToColor(std::string_view suit) { return StyleCards::ConvertSiutToColor(suit); }

    float GetOffSetInPassState() const { return offSetInPassState; }
    float GetDeltaYhandUser() const { return deltaYhandUser; }
    float GetDistanceBetweenUserCard2D() const { return distanceBetweenUserCard2D; }
    float GetRadiusOffset() const { return radiusOffset; }
    float GetAngleArcCards() const { return angleArcCards; }
    float GetTimeMoveCardToContainer() const { return timeMoveCardToContainer; }
    float GetTimeRotateCardToContainer() const { return timeRotateCardToContainer; }
    float GetTimeWaitCardsDeal() const { return timeWaitCardsDeal; }
    float GetTimeDelayOnStartCardsDeal() const { return timeDelayOnStartCardsDeal; }
    float GetTimeWaitDealForHuman() const { return timeWaitDealForHuman; }
    float GetTimeMoveCardOnSelect() const { return timeMoveCardOnSelect; }
    float GetTimeFadeCard2d() const { return timeFadeCard2d; }
    float GetTimeMoveModalUp() const { return timeMoveModalUp; }
    float GetTimeMoveModalDown() const { return timeMoveModalDown; }
    EaseUtils::EaseType GetEaseTypeCardArc() const { return easeTypeCardArc; }
    Ease GetEaseMoveCard() const { return easeMoveCard; }

    // Names the icons and gradients after what they are for.
    void SetupTest();

    std::vector<AspectRatioDefinition> aspectRatioDefinitions;  // the first that fits counts
    std::vector<StyleCardDefinition> styleCardDefinitions;

    float offSetInPassState = 0;  // how far a card rises when it is picked for the pass
    float deltaYhandUser = 0;     // a card is played if dropped with its lower edge less than this below the middle
    float distanceBetweenUserCard2D = 0, distanceBetweenPlayerCard2D = 0;
    float radiusOffset = 0, angleArcCards = 0;
    EaseUtils::EaseType easeTypeCardArc{};

    float timeMoveCardToContainer = 0, timeRotateCardToContainer = 0;
    float timeWaitCardsDeal = 0;          // between two dealt cards
    float timeDelayOnStartCardsDeal = 0;  // between two seats' deals
    float timeWaitDealForHuman = 0;
    float timeMoveCardOnSelect = 0, timeFadeCard2d = 0;
    float timeMoveModalUp = 0, timeMoveModalDown = 0;
    Ease easeMoveCard{};

    std::string sprBack, sprForward;
    std::vector<BigIconInfo> listBigIconInfo;
    SmallIconInfo smallIconInfo;
    std::vector<ColorGradientInfo> listColorGradientInfo;

    JSON_FIELDS(aspectRatioDefinitions, styleCardDefinitions, offSetInPassState, deltaYhandUser,
                distanceBetweenUserCard2D, distanceBetweenPlayerCard2D, radiusOffset, angleArcCards, easeTypeCardArc,
                timeMoveCardToContainer, timeRotateCardToContainer, timeWaitCardsDeal, timeDelayOnStartCardsDeal,
                timeWaitDealForHuman, timeMoveCardOnSelect, timeFadeCard2d, timeMoveModalUp, timeMoveModalDown,
                easeMoveCard, sprBack, sprForward, listBigIconInfo, smallIconInfo, listColorGradientInfo)
};

// How far the playable cards of the human's hand stand apart and rise: between the style's least and most, as two
// remote variables say.
class AB_CardsAssitants {
public:
    static constexpr float LegalCardSpaceDefaultValue = 0, LegalCardRaisedDefaultValue = 0;

    static float GetDistanceBetweenActiveCards2D();
    static float GetOffsetYActiveCards2D();
    static constexpr float GetMultiplyMinDistanceBetweenCards2D() { return 0.75f; }
};
