#pragma once

#include "ui/dialogs/base_window_view.h"

// The experience that a game has earned. While there are no levels, it closes without having been seen.
class PlayerEarnedExperienceView : public BaseWindowView {
public:
    static constexpr const char* TemplateId = "idPlayerEarnedExperience";

    // Calls back once, when it closes. The first place is 0.
    void Setup(Callback actionAfterEndAddExp, int place, int addExp);
};
