#pragma once

#include "ui/dialogs/idle_popup.h"

class IWindowManager;

struct ReviewUIPopupData : BaseUIPopupData {};

// Decides when to ask for a rating: never.
class ReviewManager : public IdlePopup<ReviewUIPopupData> {
public:
    static ReviewManager& WorkAroundInitialization(IWindowManager&) { return *_instance; }

private:
    static inline Global<ReviewManager> _instance;
};
