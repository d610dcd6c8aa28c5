#include "tutorial/ftue_object_selected.h"

#include "tutorial/host_pieces.h"
#include "tutorial/move_arrow_for_tutor.h"
#include "ui/house/house.h"

using namespace house;
using enum TypeFtueTextBlock;

namespace {

constexpr float kSwing = 60;
constexpr Vec2 kArrowSize{118, 134};

// Over the challenges dialog, or across its lower edge.
SceneObject& AddChallengeBlock(SceneObject& root, const char* text, Vec2 position, Vec2 anchorPoint) {
    SceneObject& block = AddBox(root, "Block", {{}, position, anchorPoint});
    host::AddFigure(block, 200, {-350, 0}, anchor::Centre);
    AddTip(block, text, {{640, 150}, {100, 110}}, anchor::Left).format.size = 40;
    return block;
}

SceneObject::Builder Showing(TypeFtueTextBlock kind) {
    return [kind](SceneObject& screen) {
        SceneObject& tile = AddPaperPanel(screen, {{440, 440}, {kind == lobby ? -472.0f : 0, 0}}).Object();
        AddPicture(tile, kind == lobby ? "mode_cards_three" : "medal_large", Box::Fill({40, 40}));
        Templates::Instantiate<FtueObjectSelected>(FtueObjectSelected::TemplateId)
            ->Setup(kind, screen, tile, nullptr, tile, {200, -50}, {}, 1);
    };
}

const Template overlay(FtueObjectSelected::TemplateId, FtueObjectSelected::Build);
const Sample selectionSamples[] = {{FtueObjectSelected::TemplateId, Showing(lobby)},
                                   {"idFtueObjectSelected/getMedal", Showing(getMedal)}};

}  // namespace

void FtueObjectSelected::Build(SceneObject& root) {
    auto& highlight = root.Add<FtueObjectSelected>();
    Image& fade = AddFade(root);
    fade.SetAlpha(0);
    Tween::Fade(fade, 0.75f, 0.2f).InRealTime();
    highlight.fade = fade.Object();

    SceneObject& invitation = AddBox(root, "Block", {{}, {40, 0}, anchor::Bottom});
    host::AddFigure(invitation, 360, {}, anchor::Centre);
    host::AddSpeechBubble(invitation, "Ready for another game?\nTap this card to play!", {{540, 230}, {340, 412}});
    constexpr Vec2 kOnView{0, 262};
    highlight.listBlockTextLobby = {
        {lobby, invitation},
        {finishNow,
         AddChallengeBlock(root, "This one is on the house:\ntap to skip the wait!", kOnView, anchor::Centre)},
        {getMedal, AddChallengeBlock(root, "Challenge done!\nCollect your medal.", kOnView, anchor::Centre)},
        {newChallenge, AddChallengeBlock(root, "Here is your next one.\nLet's play!", {}, anchor::Bottom)}};

    highlight.arrow = AddBox(root, "HelpArrow", {});
    AddPicture(*highlight.arrow, "help_arrow", {kArrowSize, {kArrowSize.y / 2, 0}}).Object().SetAngle(-90);
}

void FtueObjectSelected::Setup(TypeFtueTextBlock typeFtueTextBlock, SceneObject& parent,
                               Ref<SceneObject> objectForSelected, Ref<Button> clickBtn,
                               Ref<SceneObject> objectForArrow, Vec2 offSet, Callback actionComplete,
                               float scaleFactor) {
    _typeFtueTextBlock = typeFtueTextBlock;
    _actionComplete = std::move(actionComplete);
    Object().SetParent(parent);
    Object().Stretch();
    fade->SetActive(typeFtueTextBlock != none && typeFtueTextBlock != newChallenge);
    if (objectForSelected) Lift(*objectForSelected);
    arrow->SetActive(bool(objectForArrow));
    if (objectForArrow) SetupArrow(*objectForArrow, offSet, scaleFactor);
    EnableNeedTextBlock();
    if (clickBtn) clickBtn->onClick.Add(this, &FtueObjectSelected::OnClick);
}

// Just over its own screen, so that a dialog which comes on top of that still covers it.
void FtueObjectSelected::Lift(SceneObject& element) {
    const Ref<Canvas> screen = Object().GetAbove<Canvas>();
    canvasSort = element.Add<Canvas>(Canvas::Nested);
    canvasSort->overrideSorting = true;
    canvasSort->sortingLayer = screen->sortingLayer;
    canvasSort->camera = screen->camera;
    canvasSort->sortingOrder = screen->sortingOrder + 1;
}

void FtueObjectSelected::SetupArrow(SceneObject& parentForArrow, Vec2 offset, float scaleFactor) {
    arrow->SetParent(parentForArrow);
    arrow->SetScale(scaleFactor);
    SceneObject& picture = arrow->Child(0);
    if (_typeFtueTextBlock == newChallenge) {
        // Right of a close button the screen may end: this arrow comes from the left, and stops at the button's edge.
        picture.SetAngle(90);
        picture.SetAnchoredPosition({-(parentForArrow.Size().x + kArrowSize.y) / 2 - kSwing, 0});
    } else {
        // However wide the target, the tip stays off its label.
        const float toEdge = std::max(0.0f, parentForArrow.Size().x / 2 - offset.x);
        picture.SetAnchoredPosition({kArrowSize.y / 2 + toEdge / scaleFactor, 0});
    }
    MoveArrowForTutor().SetupArrow(*arrow, offset, {1, 0, 0}, kSwing * scaleFactor);
}

void FtueObjectSelected::EnableNeedTextBlock() {
    for (const auto& [kind, block] : listBlockTextLobby) {
        block->SetActive(kind == _typeFtueTextBlock);
        block->SetScale(0.6f);
        if (block->ActiveSelf()) Tween::Scale(block, 1, 0.5f).With(Ease::OutBack).InRealTime();
    }
}

void FtueObjectSelected::OnClick() {
    if (_typeFtueTextBlock != lobby) Object().Destroy();
    if (const Callback action = std::exchange(_actionComplete, {})) action();
}

// The lift and the arrow are on other objects, which stay.
void FtueObjectSelected::OnDestroyed() {
    if (canvasSort) canvasSort->DestroyComponent();
    if (arrow) arrow->Destroy();
}
