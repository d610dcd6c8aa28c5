#include "tutorial/ftue_object_selected.h"

#include "engine/ui/button.h"

namespace {

const Template overlay(FtueObjectSelected::TemplateId, [](SceneObject& root) { root.Add<FtueObjectSelected>(); });

}  // namespace

void FtueObjectSelected::Setup(TypeFtueTextBlock, SceneObject& parent, Ref<SceneObject>, Ref<Button> clickBtn,
                               Ref<SceneObject>, Vec2, Callback actionComplete, float) {
    Object().SetParent(parent);
    _actionComplete = std::move(actionComplete);
    if (clickBtn) clickBtn->onClick.Add(this, &FtueObjectSelected::OnClick);
}

void FtueObjectSelected::OnClick() {
    Object().Destroy();
    if (_actionComplete) _actionComplete();
}
