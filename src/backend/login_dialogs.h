#pragma once

#include "engine/core.h"

// There are no accounts to choose between, so neither of these opens.

class LoginScreenDialog : public Component {
public:
    static Ref<LoginScreenDialog> Show(Callback /*guestLogin*/, Callback /*appleLogin*/, Callback /*facebookLogin*/) {
        return nullptr;
    }
    void CloseDialog() { Object().Destroy(); }
};

class LoginLoadDataDialog {
public:
    static void Show() {}
};
