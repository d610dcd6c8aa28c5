#pragma once

#include "ui/dialogs/presentable_canvas.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
enum class SubscriptionType;

// What the club's offer and its status have in common: the artwork of its type, its benefits, and a way out.
class ClubDialog : public PresentableCanvas {
public:
    void OnCreated() override;
    void CloseDialog() override { AnimateOut(); }

protected:
    // These two return the parent for the rest: the column beside the gate, and the panel.
    SceneObject& BuildFullScreen(std::string heading);
    SceneObject& BuildPanel();

    void SetupDialogByType(SubscriptionType type);
    void SetupBenefitsTexts();
    void SetDescriptionText();

    Ref<SceneObject> _basicPart, _intermediatePart;

private:
    void AddArtwork(SceneObject& parent, float size, Vec2 position);
    void KeepBenefitLabels(const std::vector<Ref<Label>>& labels);

    Ref<Button> _closeButton;
    Ref<Label> _rechargeLabel, _experienceLabel, _descriptionLabel;
};

// Sells the club. It closes as soon as the purchase has begun.
class SubscriptionManualOffer : public ClubDialog {
public:
    static void BuildFullScreenOffer(SceneObject& root, std::string heading, std::string callToAction);
    static void BuildDialogOffer(SceneObject& root);

    void Initialize(SubscriptionType type, Callback onSubscribe, Callback onComplete);
    void InitializeSale(SubscriptionType type, Callback onComplete);  // without price and texts
    void OnCreated() override;

private:
    void InitPrice();
    void OnClickSubscribeButton();

    Ref<Button> _subscribeButton;
    Ref<Label> _priceLabel;
    Callback onClickSubscribe;
};

// Shows a member the benefits and the time left, and closes when that is over.
class SubscriptionManualStatusDialog : public ClubDialog {
public:
    static void Build(SceneObject& root);

    void Initialize(SubscriptionType type);
    void OnCreated() override;
    void SetBasicSubscriptionParentActivity(bool shown) { _basicPart->SetActive(shown); }
    void SetIntermediateSubscriptionActivity(bool shown) { _intermediatePart->SetActive(shown); }

private:
    Routine CountDown(std::string format);
    void OnSubscriptionsUpdatedNotification();

    Ref<Label> _expiryLabel;
};
