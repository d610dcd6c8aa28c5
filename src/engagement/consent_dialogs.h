#pragma once

#include "engine/system/json.h"
#include "ui/platform/platform_window.h"

namespace engine {
class Label;
}

// The data-protection consent. It lies over everything and stops game time until the player accepts, which is the only
// way out.
class ApplovinGDPRDialog : public PlatformWindow {
public:
    static void ShowDialog(Callback handler);  // called at the tap
    static bool IsActive() { return *isActive; }

    static void Build(SceneObject& root);
    void OnCreated() override;

    void AcceptButtonPress();
    void TermsOfServicePress() { CreateWebView("terms"); }
    void PrivacyPolicyPress() { CreateWebView("privacy"); }

private:
    void CreateWebView(std::string_view link);

    static inline Global<bool> isActive, WebViewOpening;
};

struct IDFAPreAttDialogText {
    struct DialogText {
        std::string id, _titleText, _bodyText;
        JSON_FIELDS(id, _titleText, _bodyText)
    };

    const DialogText* GetDialogText(std::string_view id) const;

    std::vector<DialogText> dialogTexts;
    JSON_FIELDS(dialogTexts)
};

// Explains the device's own question about tracking, where it has one.
class IDFAPreAttDialogControler : public PresentableCanvas {
public:
    static void ShowPopup(const std::string& dialogID, Callback callback);

    static void Build(SceneObject& root);
    void OnCreated() override;
    void CloseDialog() override;
    void SetDialogText(const std::string& contentId);

private:
    Ref<Label> _titleText, _bodyText;
};
