#pragma once

#include "engine/draw/sprite.h"
#include "engine/motion/tween.h"

class ActiveChallenge;
class ActivityOverlay;
class ChallengesDialog;
class ProgressBar;
namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

// The base of the four views of a challenge, one for each state that the player sees. A view is on the card of the
// challenges dialog, or in the widget at the table, where it serves one challenge after another.
class ChallengeController : public Component {
public:
    void SetChallenge(Ref<ActiveChallenge> challenge);
    // On the card: it fades in, or fades out and ends.
    void ShowChallengeController();
    void HideChallengeController();
    void Dismiss() { Object().Destroy(); }

    void OnFirstFrame() override;
    void OnDestroyed() override { ActivityOverlayDismiss(); }

    // A template binds those that it has.
    Ref<Image> _rewardImage, _buttonRewardImage;
    Sprite largeMedal;  // for a reward image that is too large for the usual picture
    Ref<Label> descriptionLabel, progressLabel;
    Ref<ProgressBar> progressBar;

protected:
    // Fills the view, whenever it is given a challenge.
    virtual void LoadChallenge() {}
    void ShowProgress();
    Ref<ChallengesDialog> Dialog() const;  // none at the table

    // `shown` hears the item's price in gems, 0 if it has none; not before the catalog is there.
    void AskPrice(const std::string& itemId, std::function<void(int)> shown);
    // For a button that takes gems. It stands for a second before it answers: until then, a tap may have been meant for
    // what was in its place.
    void OfferForGems(Button& button, bool offered);
    // Behind a spinner, which is the callback's to dismiss. While that is up, further calls do nothing.
    void CheckNet(std::function<void(bool)> checked);
    void ActivityOverlayDismiss();
    // Dismisses the spinner, and says so if the back end can't be asked.
    bool RequireBackEnd(bool isOnline, std::string_view source);

    struct Purchase {
        std::string itemId;
        const char* trigger;
        bool skipError;
        const char* offlineSource;  // if the catalog hasn't the item
        // Runs also when the view has gone.
        std::function<void(ActiveChallenge&, int price)> deliver;
    };
    // If the challenge moves on by itself before it is paid for, the player keeps the gems.
    void BuyWithGems(Purchase purchase);

    Ref<ActiveChallenge> activeChallenge;

private:
    void SetRewardIcon();
    void ShowSpinner();

    Ref<ActivityOverlay> _activityOverlay;
    float _shownRatio = -1;
    Tween _filling;
    TimerHandle _hearing;
};

// A challenge that waits to be started. Only the widget shows one: the dialog starts it.
class AvailableChallenge : public ChallengeController {
public:
    static void BuildInWidget(SceneObject& root);
    void StartChallenge();
};
