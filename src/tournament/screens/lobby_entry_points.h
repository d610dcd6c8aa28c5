#pragma once

#include "lobby/cards/item_promo.h"

class CountdownTimer;
namespace engine {
class Image;
}
namespace Tournament {
class ITournamentData;
}

// The tournament's card in the lobby's carousel.
class TournamentPromoCardView : public ItemPromoView {
public:
    static void Build(SceneObject& root);
    void InitPromoData(const Tournament::ITournamentData* tournament);

private:
    Ref<CountdownTimer> _tournamentTimer;
    Ref<Image> iconImage;
};

// Shows that card while the tournament can be joined. A tap on it presses the play button.
class TournamentPromoController : public Component {
public:
    TournamentPromoController(Button& playButton, SceneObject& promoContent);
    void OnFirstFrame() override;

private:
    void FindPromoCardView();
    void DisablePromoCardView() { SetCardShown(false); }
    void SetCardShown(bool shown);
    void UpdatePromCardView();
    void OnPromoCardClicked();

    Ref<Button> _playButton;
    Ref<SceneObject> _promoContent;
    Ref<TournamentPromoCardView> _promoCardView;
};

// Opens the seasons, for a player who has taken part. It wears the player's crown.
class UISeasonMenuButton : public Component {
public:
    static UISeasonMenuButton& AddTo(SceneObject& holder);
    void OnCreated() override;

private:
    void SetSeasonButtonState();
    void SetCrownLevelImage();
    void OnSeasonButtonPressed();

    Ref<Image> crownImmageIco, _emptyPlace;
    Ref<SceneObject> seasonButtonObject;
};
