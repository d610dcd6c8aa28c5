#pragma once

#include "ui/house/sample.h"

// Registers a screen's view under "Views/" and its class name, with a gallery page that shows it entered.
class ViewTemplate {
public:
    ViewTemplate(const std::string& className, SceneObject::Builder build);

private:
    Template _template;
    house::Sample _sample;
};
