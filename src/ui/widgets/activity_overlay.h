#pragma once

#include "ui/dialogs/template_registry.h"

// A spinner over the whole screen. Whoever shows it keeps it, and dismisses it.
class ActivityOverlay : public Component {
public:
    // None without its template.
    static Ref<ActivityOverlay> Show() {
        return TemplateRegistry::GetNewObjectByType<ActivityOverlay>("idActivityOverlay");
    }
    void Dismiss() { Object().Destroy(); }
};
