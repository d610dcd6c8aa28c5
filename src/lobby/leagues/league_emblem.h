#pragma once

#include "ui/house/pieces.h"

struct League;

// A league's icon, with its power on a shield.
struct LeagueEmblem {
    static LeagueEmblem AddTo(SceneObject& parent, const house::Box& box);  // a square one

    void Show(const League& league) const;
    void Show(Sprite icon, int power) const;  // no shield for 0

    Ref<Image> imgIcon;
    Ref<Label> textPowerLeague;
};

// For a league's name on coloured ground.
TextStyle LeagueNameStyle(float size);
