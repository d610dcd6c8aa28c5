#pragma once

#include "engine/core.h"
#include "engine/input/input.h"
#include "engine/motion/tween.h"
#include "table/view2d/card_container_2d.h"
#include "tutorial/move_arrow_for_tutor.h"

namespace house {
class CardPicture;
}

enum class StateCard { none, open, close };

// A card's twin on the canvas: what the player sees, taps and drags.
class Card2D : public Component, public IPointerClickHandler, public IDragHandler {
public:
    static constexpr const char* kTemplate = "Game/Card2D";
    static constexpr float kHeight = 302;  // at scale 1, as in the human's hand

    static inline Global<bool> staticIsOnBeginDrag;  // some card is being dragged, or was a moment ago
    static inline Global<bool> staticIsClicked;      // a tapped card is about to be played; none can be dragged

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnPauseChanged(bool paused) override;

    void Setup(const CardData& data, Card& card);
    void SetupView(std::string_view suitName, std::string_view rankName, std::string rankID);

    // Does nothing without a holder. The state counts at once, also while the card is still turning over.
    void SetStateCard(StateCard newStateCard, bool instant);
    StateCard GetStateCard() const { return currentStateCard; }
    void SetDarkened(bool darkened);
    void SetDarkTrue() { SetDarkened(true); }
    void SetDarkFalse() { SetDarkened(false); }
    bool IsDarkened() const { return isDarkened; }
    // With `refresh` it rises or sinks now, else at the next layout.
    void SetSelectedInPassState(bool picked, bool refresh);
    bool IsSelectedInPassPhase() const { return isSelectedInPassPhase; }
    void AnimateGlowing(float fadeDuration, float inDelay, float outDelay);
    void SetActiveTutorialSelected(bool show);  // it shows only if asked for during the pass
    void SetActiveHelpArrow(bool show);

    // It stays where it is on screen until the holder is laid out.
    void SetCardContainer2D(Ref<CardContainer2D> holder);
    // To its slot among `cards`. A card that is there, or on its way there, goes on undisturbed.
    void MoveCard2D(const CardList& cards, float time, float wait, bool reorder);
    void HardMove();
    bool IsInTransition() const { return isInTransition; }
    SceneObject& GetRectTransform() const { return Object(); }

    void OnPointerClick(const PointerData&) override;
    void OnBeginDrag(const PointerData& pointer) override;
    void OnDrag(const PointerData& pointer) override;
    // Always ends the drag: a card that isn't played goes back into the hand.
    void OnEndDrag(const PointerData& pointer) override;
    bool IsBeingDragged() const { return isOnBeginDrag; }

    const CardData* cardData = nullptr;
    bool thisCardIsFlash = false;  // the tutorial has asked for its highlight

    // For a card that only illustrates something; read on its first frame.
    bool hardSetupTypeCard = false, hardDarkned = false;
    std::string hardSuitName, hardRankName, hardRankID;

private:
    friend void BuildCard2D(SceneObject& root);

    // Where a move ends.
    struct Aim {
        bool operator==(const Aim&) const = default;

        CardPosAndAngleInfo slot;
        float scale;
    };

    void Move(float time, float wait, Ease ease);
    void Arrive(const Aim& aim);
    void Fly(const Aim& aim, float time, Ease ease);
    void StopMoving();
    void Rescale(float time, Ease ease);
    void HangUnder(SceneObject& parent);

    bool TakesInput() const;
    bool MayBePlayed() const;
    void DoCardMove();
    void RecalculationPivot(Vec2 localPoint);
    void ResetPivot();
    void StopDragging(bool play);
    void LetGo();
    void WaitWhenPressStopped();

    static inline Global<bool> moveBack;  // a card has just been released

    Ref<SceneObject> _body;  // narrows as the card turns over
    Ref<house::CardPicture> _picture;
    Ref<CanvasGroup> _visibility, reDealGlowing;
    Ref<Graphic> imgTutorialSelected;
    Ref<SceneObject> rtHelpArrow;
    MoveArrowForTutor moveArrowForTutor;

    Ref<Card> currentCard3D;
    Ref<CardContainer2D> currentCardContainer2D;
    CardList lastCards;
    std::optional<Aim> _aim;
    StateCard currentStateCard = StateCard::none;
    float needScaleCard = 0;
    bool isInTransition = false, isDarkened = false, isOnBeginDrag = false, isSelectedInPassPhase = false;
    bool goToOnePos = false;  // its next move leads to the holder's single point
    TimerHandle _start, _release, _atOnePos;
    Tween tweenMove, tweenRotate, tweenScale, tweenDarkened, _flip, _fade;
};
