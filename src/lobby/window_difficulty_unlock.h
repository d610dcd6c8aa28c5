#pragma once

#include "engine/core.h"
#include "engine/draw/sprite.h"
#include "lobby/leagues/league.h"
#include "ui/dialogs/idle_popup.h"

struct WindowDifficultyUnlockPopupData : BaseUIPopupData {
    explicit WindowDifficultyUnlockPopupData(::League league) : League(std::move(league)) {}

    ::League League;
};

class WindowDifficultyUnlockPopupController : public IdlePopup<WindowDifficultyUnlockPopupData> {};

// Announces the next league. While there is only one, no window opens: it gives none, and completes at once.
class WindowDifficultyUnlock : public Component {
public:
    static Ref<WindowDifficultyUnlock> Show(const Callback& callback) {
        if (callback) callback();
        return nullptr;
    }
    void SetTier(Sprite /*tierIcon*/, std::string_view /*tierName*/, int /*diffPower*/) {}
};
