#pragma once

#include "round/screens/round_screen_view.h"

namespace engine {
class Image;
}

// The finger that points a new player to the next thing to tap. It fades in, and vanishes at once.
class TutorialFingerStateView : public RoundScreenView {
public:
    static inline Global<Ref<SceneObject>> PassButtonRectTransform;

    static void Build(SceneObject& root);

    bool HasMoveInAnimation() const override { return false; }
    bool HasMoveOutAnimation() const override { return false; }
    void Initialize() override;
    void SetSortOrder(int sortOrder) override;
    void OnFrame() override;
    void OnDeactivated() override { SetAlpha(0); }

    void SetFingerIsVisible(bool isVisible);
    void PointAtCard(Ref<Card> card);
    void PointAtWorldPosition(Vec3 world, Vec2 offset);
    void PointAtScreenPosition(Vec2 position, Vec2 offset);  // from the middle of the screen
    float Alpha() const;

private:
    void SetAlpha(float alpha);
    void OnGameInitialized(Sender, const HeartsGameInitializedEventArgs&);
    void OnTutorialMessage(Sender, const TutorialMessageEventArgs& args);
    void OnSetTutorialFingerVisible(Sender, const SetTutorialFingerVisibleEventArgs& args);
    void OnSetTutorialFingerPosition(Sender, const SetTutorialFingerPositionEventArgs& args);
    void OnPlayStart(Sender, const EventArgs&);
    void OnPassStateCheck(Sender, const PassStateEventArgs& args);
    void OnCardsPassed(Sender, const CardsPassedEventArgs&);
    void OnCardsSelected(const CardList& cards);
    void OnCardDragStarted(Ref<Card>);
    void OnCardDragCanceled(Ref<Card>);

    Ref<SceneObject> rectTransform;  // its tip
    Ref<Image> icon;
    Ref<Card> targetCard;
    CardList passTutorialCards;
    TutorialMessageData pendingMessage;
    bool visible = false;
};
