#pragma once

#include "round/screens/offer_texts.h"
#include "round/screens/round_screen_view.h"

// Offers, before the pass, to swap the human's cards for a golden hand. It opens for a game whose pass check asks for
// it, which none of ours does.
class GoldenHandStateView : public RoundScreenView {
public:
    static void Build(SceneObject& root);

    void OnCreated() override;
    void Initialize() override;
    void SetSortOrder(int sortOrder) override;

    void UpdateGoldenHandButtonTexts(int currentAmount) const { _texts.Show(currentAmount); }

private:
    void OnPassStateCheck(Sender, const PassStateEventArgs& args);
    void OnGoldenHandMoveInAnimationComplete();

    // In the order in which they happen.
    void OnGoldenHandButtonClicked();
    void SendHandToGoldenHandContainer();
    void OnGoldenHandContainerReceivedCards();
    void OnGoldenHandWasUsed(Sender, const EventArgs&);
    void AnimateNextCardInWave();
    void ReturnGoldenHandToPlayerHandContainer();
    void OnGoldenHandEnd();
    void OnGoldenHandReturnedToPlayerHandContainer();

    Ref<Button> goldenHandButton;
    OfferTexts _texts;
    int cardWaveIndex = 0;  // cards still to turn gold
};
