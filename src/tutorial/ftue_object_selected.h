#pragma once

#include "engine/core.h"

namespace engine {
class Button;
}

enum class TypeFtueTextBlock { lobby, finishNow, getMedal, none, newChallenge };

// A screen on which one element can be singled out for a new player.
class IFTUESelected {
public:
    virtual ~IFTUESelected() = default;
    virtual void SetFtueStep(TypeFtueTextBlock typeFtueTextBlock, Callback actionComplete) = 0;
    virtual Ref<SceneObject> GetObjectForSelected() const = 0;
    virtual Ref<Button> GetBtnOnSelectedObj() const = 0;
};

// Singles out an element until its button is tapped. It shows nothing, and only waits for the tap.
class FtueObjectSelected : public Component {
public:
    static constexpr const char* TemplateId = "idFtueObjectSelected";

    void Setup(TypeFtueTextBlock typeFtueTextBlock, SceneObject& parent, Ref<SceneObject> objectForSelected,
               Ref<Button> clickBtn, Ref<SceneObject> objectForArrow, Vec2 offSet, Callback actionComplete,
               float scaleFactor);
    void OnClick();

private:
    Callback _actionComplete;
};
