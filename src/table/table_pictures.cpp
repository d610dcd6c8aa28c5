/*
 * Prepares four sprites, each at its own full height, and then the card pictures.
 */
#include "table/table_pictures.h"

#include "engine/draw/sprite.h"
#include "table/view2d/table_cards_2d.h"

void PrepareTablePictures() {
    for (const Sprite garden : {"table_moon", "table_left", "table_right", "paper_grain"})
        garden.Prepare(garden.Size().y);
    PrepareCardPictures();
}
