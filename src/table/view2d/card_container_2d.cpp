#include "table/view2d/card_container_2d.h"

#include "game/model/save_manager.h"
#include "table/cards/card_container.h"

void CardContainer2D::OnCardsChanged() {
    if (cardContainer) cardContainer->UpdateCard2D();
}

float CardContainer2D::GetTimeMoveCardToContainer() const {
    return SaveManager::Current().GetIsRoundLoadStateAndHaveSaveGame() ? 0 : timeMove;
}
