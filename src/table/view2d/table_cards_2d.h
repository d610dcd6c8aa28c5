#pragma once

#include "engine/core.h"

class CardContainer2D;
class LevelInfo;
class UserHand2D;
namespace engine {
class CanvasGroup;
}

// The layer of the table on which the cards lie. It keeps everything in its place when the window changes.
class TableCards2D : public Component {
public:
    void OnCreated() override;

    Ref<UserHand2D> userHand2D;
    Ref<CardContainer2D> defaultCardContainer2D;  // for new cards, until the deck takes them
    Ref<SceneObject> parentForDragCard2d;
    Ref<CanvasGroup> canvasGroupAll2d;

private:
    friend TableCards2D& AddTableCards(SceneObject& canvas, const LevelInfo& table);
    void Arrange();

    Ref<SceneObject> _sides;  // what keeps its distance to a side of the screen hangs on this
};

// Adds that layer to a canvas: the card spots, a mirror for each of the table's containers, the drag layer and the
// SafeAreaController. Call it before a game begins.
TableCards2D& AddTableCards(SceneObject& canvas, const LevelInfo& table);

// Has the cards drawn in the background, at the sizes at which that layer shows them.
void PrepareCardPictures();
