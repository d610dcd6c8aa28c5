#pragma once

#include "engine/core.h"

namespace engine {
class Button;
class Canvas;
}  // namespace engine

enum class TypeFtueTextBlock { lobby, finishNow, getMedal, none, newChallenge };

// A screen on which one element can be singled out for a new player.
class IFTUESelected {
public:
    virtual ~IFTUESelected() = default;
    virtual void SetFtueStep(TypeFtueTextBlock typeFtueTextBlock, Callback actionComplete) = 0;
    virtual Ref<SceneObject> GetObjectForSelected() const = 0;
    virtual Ref<Button> GetBtnOnSelectedObj() const = 0;
};

// What the host says at one kind of step.
struct BlockFtueText {
    TypeFtueTextBlock typeFtueTextBlock;
    Ref<SceneObject> text;
};

// Singles out an element until its button is tapped: the rest of the screen is darkened and deaf, an arrow swings and
// the host explains. The kinds `none` and `newChallenge` darken nothing.
class FtueObjectSelected : public Component {
public:
    static constexpr const char* TemplateId = "idFtueObjectSelected";

    static void Build(SceneObject& root);

    // Once. The arrow's tip swings to the right from `offSet`, in the space of `objectForArrow`.
    void Setup(TypeFtueTextBlock typeFtueTextBlock, SceneObject& parent, Ref<SceneObject> objectForSelected,
               Ref<Button> clickBtn, Ref<SceneObject> objectForArrow, Vec2 offSet, Callback actionComplete,
               float scaleFactor);
    // Completes the step, once. The lobby's highlight stays until the lobby is left; any other goes.
    void OnClick();
    void OnDestroyed() override;

private:
    void Lift(SceneObject& element);
    void SetupArrow(SceneObject& parentForArrow, Vec2 offset, float scaleFactor);
    void EnableNeedTextBlock();

    Ref<SceneObject> arrow, fade;
    std::vector<BlockFtueText> listBlockTextLobby;
    Ref<Canvas> canvasSort;  // on the element
    Callback _actionComplete;
    TypeFtueTextBlock _typeFtueTextBlock = TypeFtueTextBlock::none;
};
