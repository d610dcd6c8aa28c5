#pragma once

#include "engine/core.h"

namespace engine {
class Label;
}

// A badge with one of the breadcrumb controller's counts.
class BaseBreadcrumbView : public Component {
public:
    void OnCreated() override { SetContentActive(false); }
    void OnActivated() override;
    void OnDeactivated() override;

    virtual void SetContentActive(bool state);
    void SetBreadcrumbText(std::string_view text);
    virtual void OnBreadcrumbCountUpdated() = 0;

    Ref<Label> _breadcrumbText;
    Ref<SceneObject> _contentContainer;
};

// Shows that a challenge is new, or waits to be collected.
class ChallengesBreadcrumb : public BaseBreadcrumbView {
public:
    void OnBreadcrumbCountUpdated() override;
};

// On the button's top right corner.
ChallengesBreadcrumb& AddChallengesBadge(SceneObject& button);
