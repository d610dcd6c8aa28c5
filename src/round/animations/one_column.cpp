#include "round/animations/one_column.h"

#include "engine/motion/idle.h"
#include "engine/motion/tween.h"
#include "foundation/core/constants.h"
#include "round/animations/celebration.h"
#include "round/animations/final_score_diagram_animation.h"
#include "ui/house/pieces.h"

using namespace house;

namespace {

constexpr Box kToken{{124, 124}, {0, 64}, anchor::Bottom};
// The plaque widens for a long name, short of its neighbours.
constexpr float kNarrowestPlaque = 260, kWidestPlaque = 332, kNameMargin = 16;

}  // namespace

OneColumn& OneColumn::Create(SceneObject& parent, int place, float x, float height) {
    SceneObject& object = AddBox(parent, "Column", {{270, height}, {x, 0}, anchor::Bottom});
    object.SetPivot(anchor::Bottom);
    OneColumn& column = place == 0 ? object.Add<OneColumn1Place>() : object.Add<OneColumn>();
    column.colunmPlace = place;
    column.finalHeight = height;
    column.Build();
    return column;
}

void OneColumn::Build() {
    SceneObject& column = Object();
    const bool first = colunmPlace == 0;
    column.Add<Image>("column", color::Places[colunmPlace]);
    AddText(column, std::to_string(colunmPlace + 1),
            type::Number(first ? 124 : 100).Colored(color::OnPaper.WithAlpha(0.86f)),
            Box::Band(130, first ? 124 : 116));

    blockAvatar = AddBox(column, "Player", {{}, {0, -4}, anchor::Top});
    const float size = first ? 190 : 156;
    const Avatar avatar = AddAvatar(*blockAvatar, {{size, size}, {0, size / 2 + 16}});
    avatarPlayer = avatar.picture;
    backFrame = avatar.frame;
    Box line = Box::Fill({kNameMargin, 2});
    line.position.y = 2;
    TextStyle name = type::Name(34).Colored(color::OnNight);
    name.format.lineSpacing = 1;
    namePlayerText = AddText(AddNightPanel(*blockAvatar, {{kNarrowestPlaque, 68}}).Object(), "", name, line);

    hearts1Place1 = AddPicture(column, "heart_token", kToken);
    hearts2Place1 = AddPicture(column, "heart_token", kToken);
    hearts1Place1->gradient = hearts2Place1->gradient = Color().WithAlpha(0.55f);
    Image& token = AddPicture(column, "heart_token", kToken);
    scorePlayerText = AddText(token.Object(), "", type::Number(56).Colored(Color::White()), {{76, 60}, {0, 8}});
    Decorate(avatar.object, token);
}

void OneColumn::Setup() {
    startScale = blockAvatar->LocalScale().x;
    ResetHearts();
}

void OneColumn::Setup(const PlayerScoreInfo& row) {
    namePlayerText->SetText(row.namePlayer);
    const float wanted = namePlayerText->PreferredSize().x + 3 * kNameMargin;
    namePlayerText->Object().Parent()->SetSize(Horizontal, std::clamp(wanted, kNarrowestPlaque, kWidestPlaque));
    _scorePlayer = static_cast<float>(row.scorePlayer);
    backFrame->sprite = row.backFrame;
    avatarPlayer->sprite = row.avatar;
}

void OneColumn::Resets() { ShowGrowth(0); }

void OneColumn::ShowGrowth(float progress) {
    Object().SetSize(Vertical, Lerp(startHeight, finalHeight, progress));
    const float counted = std::min(_scorePlayer * progress * 1.2f, _scorePlayer);
    scorePlayerText->SetText(std::to_string(static_cast<int>(counted)));
    blockAvatar->SetScale(Lerp(0.3f, startScale, progress));
}

void OneColumn::ShowAnimation(int humanPlace) {
    Tween::Value(this, 0.f, 1, timeShow, [this](float progress) {
        ShowGrowth(progress);
    }).OnComplete([this, humanPlace] {
        if (colunmPlace != 0 && colunmPlace == humanPlace) HeartsPlaceLoop();
    });
    VirtualShowAnimation(humanPlace);
}

void OneColumn::ResetHearts() {
    for (const auto& heart : {hearts1Place1, hearts2Place1}) {
        heart->color = Constants::colorWhiteAlfa;
        heart->Object().SetScale(0.8f);
    }
}

void OneColumn::HeartsPlaceLoop() {
    ResetHearts();
    const auto beat = Tween::Sequence(this);
    for (const auto& [heart, start] : {std::pair(hearts1Place1, 0.f), std::pair(hearts2Place1, timePauseBetween)}) {
        const float half = timeHeartScale / 2;
        beat.Insert(0, Tween::Tint(heart, Color(), 0.2f))
            .Insert(start, Tween::Scale(heart->Object(), heartScale, timeHeartScale).With(easeHearts))
            .Insert(start + half, Tween::Tint(heart, Constants::colorWhiteAlfa, half));
    }
    beat.Wait(timePause).OnComplete([this] { Idle::WhenAwake(this, [this] { HeartsPlaceLoop(); }); });
}

void OneColumn1Place::Decorate(SceneObject& avatar, Image& token) {
    blockOnlyAvatar = avatar;
    crown = AddPicture(avatar, "crown_gold", {{126, 105}, {4, -32}, anchor::Top}).Object();
    crown->SetPivot(anchor::Bottom);
    crown->SetAngle(-4);

    leftTree = AddPicture(Object(), "tree", {{118, 186}, {-138, -6}, anchor::Bottom}).Object();
    rightTree = AddPicture(Object(), "tree", {{118, 186}, {138, -6}, anchor::Bottom}).Object();
    for (const auto& tree : {leftTree, rightTree}) tree->SetPivot(anchor::Bottom);

    // The winner's heart lights up.
    token.sprite = "heart_token_zero";
    hearts1 = token;
    hearts2 = AddPicture(token.Object(), "heart_token", Box::Fill());
    hearts2->Object().SetAsFirstSibling();
}

void OneColumn1Place::OnFirstFrame() {
    listBackParticleSystemGroup = SetUpParticleGroups(Object().GetAbove<FinalScoreDiagramAnimation>()->Object());
}

void OneColumn1Place::Resets() {
    OneColumn::Resets();
    hearts1->color = Color();
    hearts2->color = Constants::colorWhiteAlfa;
    leftTree->SetAngle(-25);
    rightTree->SetAngle(25);
    for (const auto& part : {crown, leftTree, rightTree}) part->SetScale(0.7f);
}

void OneColumn1Place::VirtualShowAnimation(int humanPlace) {
    for (const auto& tree : {leftTree, rightTree}) Tween::Turn(tree, 0, 2).With(Ease::OutBack);
    for (const auto& part : {crown, leftTree, rightTree}) Tween::Scale(part, 1, 2).With(Ease::OutBack);
    Timers::After(this, 0.5f, [this] {
        Tween::Sequence(this)
            .Append(Tween::Tint(hearts2, Color(), 1.5f))
            .Append(Tween::Tint(hearts1, Constants::colorWhiteAlfa, 0.2f));
    });
    if (humanPlace != 0) return;
    Timers::After(this, 1.2f, [this] { AvatarLoopScale(); });
    Timers::After(this, 1.8f, [this] {
        StartBackWaveSmallParticle();
        HeartsPlaceLoop();
    });
}

void OneColumn1Place::AvatarLoopScale() {
    Tween::Sequence(this)
        .Append(Tween::Scale(blockOnlyAvatar, bigScale, timeToBig).With(easeOne))
        .Append(Tween::Scale(blockOnlyAvatar, 1, timeToSmall).With(easeTwo))
        .Forever();
}

void OneColumn1Place::StartBackWaveSmallParticle() { PlayInWaves(listBackParticleSystemGroup, 2, 10); }
