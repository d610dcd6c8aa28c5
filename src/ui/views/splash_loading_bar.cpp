#include "ui/views/splash_loading_bar.h"

#include "engine/ui/label.h"
#include "table/splash_load_screen.h"

void SplashLoadingBar::Setup() {
    width = Object().Size().x - 12;
    UpdateView(0.05f, 0);
}

void SplashLoadingBar::UpdateView(float value, float time) {
    tween.Kill();
    // The player waits for this bar, so it covers most of its way early.
    tween = Tween::Value(this, lastValue, value, time, [this](float shown) { Show(shown); }).With(Ease::OutQuart);
}

void SplashLoadingBar::Show(float value) {
    lastValue = value;
    bar->SetSize(Horizontal, width * value);
    text->SetText(Format("{0}/{1}", std::lrint(maxNumber * value), maxNumber));  // halves go to the even number
    if (value > 0.98f) SplashLoadScreen::barLoadEnd = true;
}
