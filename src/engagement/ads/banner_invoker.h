#pragma once

#include "engine/core.h"

// Moves a piece of the table out of the banner's way, once; it stays there while the banner comes and goes.
class BannerInvoker : public Component {
public:
    // For the object that it is on.
    explicit BannerInvoker(float spacing = 0, float scale = 1)
        : bannerSpacingForObject(spacing), bannerScaleForObject(scale) {}

    void OnCreated() override;
    void OnFirstFrame() override { CheckBannerEligibility(); }
    void OnDestroyed() override;

    void InvokeBanner() { AdaptUIForBanner(); }
    static bool CheckForPhone() { return Screen::Aspect() > 1.6f; }
    static bool CheckForIpad() { return Screen::Aspect() < 1.4f; }

    float bannerSpacingForObject, bannerScaleForObject;
    bool isCanvasObject = true;
    bool useCustomSpacing = true;  // or else it moves down by the banner's height
    bool useScaler = false;        // times one of these
    float positionScalerPhone = 1.5f, positionScalerTab = 1.5f;
    Ref<SceneObject> bannerMoveObjectTransform;

private:
    void CheckBannerEligibility();
    Routine CheckAgainLater();
    float GetSpacingValue() const;
    void AdaptUIForBanner();
    void RevertToOriginalUI();

    bool _positionIsChanged = false;
    Vec3 originalObjectPosition;
};

// A point in the middle of the parent's top edge, for the seat across: it moves down and shrinks for the banner.
SceneObject& AddPlaceUnderBanner(SceneObject& parent);
