#pragma once

#include "engine/motion/tween.h"
#include "round/animations/sparkles.h"
#include "round/screens/player_score_info.h"

class FinalScoreDiagramAnimation;
namespace engine {
class JsonFields;
}

// The banner of one place: an entry of data/place_banners.json, and the pictures made from it.
struct PlaceInfo {
    void Describe(JsonFields& fields);

    std::string emblem, title, pulseStar, soundName;
    float timeScaleY = 0, timeBlockTextSlowToBig = 0, scalePulsarStars = 1;
    bool needStartAngleMove = false, needSlowToBig = false, needMiddleStarMove = false;
    bool needBackBigParticle = false, needPulseStar = false, needWaveParticle = false;
    bool moveDownRightPartAnimation = false, bigSmallLeftRightAnimation = false;
    Ref<Image> leftImage;   // the emblem; its parent is the banner
    Ref<Image> rightImage;  // the ribbon, where it moves by itself: for the first place and the last
};

// Stamps the human's place on the screen. Then comes the experience window, and after that the diagram.
class WinTextAnimationOnEndRound : public Component {
public:
    static constexpr int SortingOrder = 11;  // over the whole table, under every dialog

    static WinTextAnimationOnEndRound& Create(SceneObject& parent, Ref<FinalScoreDiagramAnimation> diagram);

    // Hides all of it, before the frame of its activation is drawn.
    void OnCreated() override;
    // Once in a scene.
    void ShowFinalScore(const std::vector<PlayerScoreInfo>& rows);

    Event<> onLeaving;  // as it gives way to the experience window

private:
    static constexpr float timeToBigScaleTextBlock = 0.32f, bigScaleTextBlock = 1.22f, startRotationZTextBlock = -8;
    static constexpr float timeToNormalScaleTextBlock = 0.22f, normalScaleTextBlock = 1, slowBigScaleTextBlock = 1.1f;
    static constexpr float sizeScaleY = 1.1f;
    static constexpr Ease easeScaleSmallText = Ease::InOutSine;
    static constexpr float angleBackBigStar = -70, timeBackBigStar = 5;
    static constexpr float moveTimeMiddleStarMove = 1.05f, alfaMiddleStar = 1;
    static constexpr Ease smallStarEaseMiddleStarMove = Ease::OutSine;
    static constexpr float timeToBigSmallHeart = 0.9f;

    void Build();
    void ShowPlace(Callback callback, int place, int experience);
    void ShowAnimation(const PlaceInfo& info, Callback left);
    void ShowBackBigParticle();
    void Grow(const PlaceInfo& info);
    void Pulse(const PlaceInfo& info);
    void ShowExperience(Callback callback, int place, int experience);
    void ShowFade(bool on, float time);
    void WaveSmallHearts(float fullTime, const PlaceInfo& info);
    void StartBackWaveSmallParticle();
    static void ScaleYText(Ref<SceneObject> box, float timeUp, float timeBack);

    Ref<FinalScoreDiagramAnimation> _diagram;
    std::array<PlaceInfo, 4> placeInfos;
    Ref<SceneObject> fullBlockParent, blockText;
    Ref<Image> imgFade, backBigStar, backSmallStar;
    Ref<ParticleSystem> heartsRain, star1, star2;
    Ref<StarMove> middleStarMove;
    Vec2 leftDownCorner, rightUpCorner;
    std::vector<Ref<SmallPulseStar>> listSmallPulseStar;
    std::vector<Ref<ParticleSystemGroup>> listBackParticleSystemGroup;
    bool iMoveBack = false;
};
