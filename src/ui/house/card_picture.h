#pragma once

#include <memory>

#include "engine/ui/graphic.h"
#include "ui/house/palette.h"

class CardData;

namespace house {

// A playing card over its object's rectangle, with its shadow. One that can't be played has the `color`
// color::MoonShadow.
class CardPicture : public Graphic {
public:
    struct Face {
        Sprite paper, picture, suit;
        std::string rank;
        Shading suitInk, rankInk;
    };

    static constexpr Vec2 SizeFor(float height) { return {height * 5 / 7, height}; }
    // Gets the whole deck ready in the background for being shown that high.
    static void Prepare(float height);

    explicit CardPicture(const CardData* card = nullptr);
    ~CardPicture() override;

    void SetFace(Face face);  // in place of a `card`
    void Draw(Painter& painter) override;

    const CardData* card;  // without one, or a face, it shows its back
    bool faceUp = true;
    Sprite back = "card_back";
    float shadowDistance = 1;  // 0.5 in an opponent's hand; 0 for no shadow
    float rim = 0;             // the alpha of the gold rim of a picked card

private:
    struct Parts;
    void DrawFace(Painter& painter, Rect rect);

    std::unique_ptr<Parts> _parts;
};

CardPicture& AddCard(SceneObject& parent, const CardData* card, float height, Vec2 position = {});

}  // namespace house
