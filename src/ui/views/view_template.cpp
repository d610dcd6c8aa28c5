/*
 * Registers a view's template and a sample that, without a state machine, calls Initialize first
 * and then starts OnEnter as a routine.
 */
#include "ui/views/view_template.h"

#include "ui/views/ui_view.h"

ViewTemplate::ViewTemplate(const std::string& className, SceneObject::Builder build)
    : _template("Views/" + className, std::move(build)), _sample("Views/" + className, [className](SceneObject&) {
          UIView& view = *Templates::Instantiate<UIView>("Views/" + className);
          view.Initialize();
          view.StartRoutine(view.OnEnter({}));
      }) {}
