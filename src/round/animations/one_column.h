#pragma once

#include "engine/ui/label.h"
#include "round/animations/sparkles.h"
#include "round/screens/player_score_info.h"

// One place of the final score diagram: a column that grows while its score counts up. The human's beats like a heart.
class OneColumn : public Component {
public:
    static constexpr float timeShow = 1.1f;

    // Stands on that point of its parent's lower edge. For the first place it is a OneColumn1Place.
    static OneColumn& Create(SceneObject& parent, int place, float x, float height);

    void Setup();  // once, before all else
    void Setup(const PlayerScoreInfo& row);
    virtual void Resets();
    void ShowAnimation(int humanPlace);

    Ref<Label> namePlayerText, scorePlayerText;

protected:
    // Adds a kind's own parts to the finished column.
    virtual void Decorate(SceneObject& /*avatar*/, Image& /*token*/) {}
    virtual void VirtualShowAnimation(int /*humanPlace*/) {}
    void HeartsPlaceLoop();

private:
    static constexpr float startHeight = 190;
    static constexpr float timeHeartScale = 1, heartScale = 1.75f, timePauseBetween = 0.3f, timePause = 0.5f;
    static constexpr Ease easeHearts = Ease::OutCubic;

    void Build();
    void ShowGrowth(float progress);
    void ResetHearts();

    int colunmPlace = 0;
    float finalHeight = 0, startScale = 1;
    float _scorePlayer = 0;
    Ref<SceneObject> blockAvatar;
    Ref<Image> avatarPlayer, backFrame, hearts1Place1, hearts2Place1;
};

// The winner's, with a crown and two trees; and with fireworks if the winner is the human.
class OneColumn1Place : public OneColumn {
public:
    void OnFirstFrame() override;
    void Resets() override;

private:
    static constexpr float bigScale = 1.06f, timeToBig = 0.45f, timeToSmall = 0.65f;
    static constexpr Ease easeOne = Ease::OutSine, easeTwo = Ease::InOutSine;

    void Decorate(SceneObject& avatar, Image& token) override;
    void VirtualShowAnimation(int humanPlace) override;
    void AvatarLoopScale();
    void StartBackWaveSmallParticle();

    Ref<SceneObject> leftTree, rightTree, crown, blockOnlyAvatar;
    Ref<Image> hearts1, hearts2;
    std::vector<Ref<ParticleSystemGroup>> listBackParticleSystemGroup;
};
