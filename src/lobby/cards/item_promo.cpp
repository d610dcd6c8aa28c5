/*
 * Builds the lobby's promotional cards and handles their taps: the tap starts a routine that plays
 * the sound, waits half a second and then calls the model's callback.
 */
#include "lobby/cards/item_promo.h"

#include "foundation/audio/sound_manager.h"
#include "lobby/lobby_pieces.h"
#include "ui/house/buttons.h"

using namespace house;

namespace {

const Template rulesCard("idItemPromoView", [](SceneObject& root) {
    root.Add<ItemPromoView>().BuildCard("window_midnight", "HOW TO PLAY", "The rules of Hearts");
    // The fan's centre is 14 below kMoon, at (0, 56).
    AddCardFan(root, 220, ItemPromoView::kMoon - Vec2(0, 14));
});

}  // namespace

Label& ItemPromoView::BuildCard(Sprite window, std::string title, std::string line) {
    SceneObject& card = Object().Place(kSize);
    AddPicture(card, std::move(window), Box::Fill());
    Label& label = AddText(card, std::move(title), type::Title(46).Colored(color::OnNight), Box::Band(56, 404, 26));
    AddText(card, std::move(line), type::Body(32).Colored(color::OnNightSoft), Box::Band(44, 456, 26));
    btn = MakeTappable(card);
    btn->onUsed.Clear();  // the presenter makes the sound
    return label;
}

void ItemPromoPresenter::DoSetView() {
    _view->btn->onClick.Add(this, [this] {
        // While the handle tests true, further taps are dropped, so they don't pile up during the
        // wait.
        if (!_click) _click = _view->StartRoutine(Click());
    });
}

Routine ItemPromoPresenter::Click() {
    SoundManager::PlaySound("GeneralUiClick");
    co_await Seconds{0.5f};
    // The callback is optional; without one a tap just makes the sound.
    if (_model->onClickCard) _model->onClickCard(*_model);
}
