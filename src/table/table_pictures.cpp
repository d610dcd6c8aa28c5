#include "table/table_pictures.h"

#include "foundation/core/constants.h"
#include "ui/house/card_picture.h"

void PrepareTablePictures() {
    for (const Sprite garden : {"table_moon", "table_left", "table_right", "paper_grain"})
        garden.Prepare(garden.Size().y);
    const float inHand = Constants::isLowAspectRatio() ? 257 : 302, inTrick = 244, atOpponent = 122;
    for (const float height : {inHand, inTrick}) house::CardPicture::Prepare(height);
    Sprite("card_back").Prepare(atOpponent);
}
