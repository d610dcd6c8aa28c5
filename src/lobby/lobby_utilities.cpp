#include "lobby/lobby_utilities.h"

#include "backend/play_fab_manager.h"
#include "engine/system/unicode.h"
#include "engine/ui/label.h"

Routine SafeArea::Watch() {
    while (true) {
        if (Screen::SafeArea() != lastSafeArea) ApplySafeArea();
        co_await Seconds{0.5f};
    }
}

void SafeArea::ApplySafeArea() {
    lastSafeArea = Screen::SafeArea();
    const Vec2 perPixel(1 / Screen::Width(), 1 / Screen::Height());
    Object().SetAnchors(lastSafeArea.min * perPixel, lastSafeArea.max * perPixel);
}

void PlayFabIdLabel::OnFirstFrame() {
    PlayFabManager::onLogin->Add(this, &PlayFabIdLabel::PlayFabManagerOnLogin);
    PlayFabManagerOnLogin();
}

void PlayFabIdLabel::PlayFabManagerOnLogin() {
    Object().Get<Label>()->SetPlainText("USERID: " + Unicode::ToUpper(PlayFabManager::PlayFabId()));
}
