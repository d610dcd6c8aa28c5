#include "engagement/consent_dialogs.h"

#include "engagement/attribution_manager.h"
#include "engine/system/assets.h"
#include "foundation/logging/log_channels.h"
#include "foundation/util/web_view.h"
#include "services/service_settings.h"
#include "ui/house/house.h"
#include "ui/platform/local_page.h"

using namespace house;

namespace {

constexpr const char* kConsentId = "idGDPRDialog";
constexpr const char* kPreTrackingId = "idIDFAPreAttDialog";

const Template consentTemplate(kConsentId, ApplovinGDPRDialog::Build);
const Template preTrackingTemplate(kPreTrackingId, IDFAPreAttDialogControler::Build);
const Sample preTrackingSample(kPreTrackingId, [](SceneObject&) {
    Templates::Instantiate<IDFAPreAttDialogControler>(kPreTrackingId)->SetDialogText("Default");
});

}  // namespace

void ApplovinGDPRDialog::ShowDialog(Callback handler) {
    LoadTemplate<ApplovinGDPRDialog>(kConsentId)->completionHandler = std::move(handler);
    isActive = true;
}

void ApplovinGDPRDialog::Build(SceneObject& root) {
    auto& dialog = root.Add<ApplovinGDPRDialog>();
    DialogPanel panel(root, {1060, 660});
    root.Get<Canvas>()->sortingLayer = kPlatformLayer - 1;  // under the pages that it opens
    panel.Emblem("sealed_letter");
    panel.Content(24);
    panel.Title("YOUR PRIVACY");
    Label& text = panel.Text(Assets::Load<Json>("client_values")["texts"]["consent"].ToText(), 196);
    text.Object().SetSize(Horizontal, 800);
    const auto addLink = [&](std::string caption, float x) -> Button& {
        return AddButton(panel.Object(), ButtonKind::Paper, std::move(caption),
                         {{400, kTileButton}, {x, -494}, anchor::Top});
    };
    addLink("TERMS", -216).onClick.Add(&dialog, &ApplovinGDPRDialog::TermsOfServicePress);
    addLink("PRIVACY", 216).onClick.Add(&dialog, &ApplovinGDPRDialog::PrivacyPolicyPress);
    panel.Buttons().Primary("ACCEPT").onClick.Add(&dialog, &ApplovinGDPRDialog::AcceptButtonPress);
}

void ApplovinGDPRDialog::OnCreated() {
    Object().KeepAcrossLoads();
    PresentableCanvas::OnCreated();
    Clock::SetTimeScale(0);
}

void ApplovinGDPRDialog::AcceptButtonPress() {
    if (IsClosing()) return;
    GamePlayLogCommand::Instance().AddLog("GDPR APPLOVIN Close");
    Clock::SetTimeScale(1);
    isActive = false;
    AnimateOut();
    if (const Callback accepted = std::exchange(completionHandler, nullptr)) accepted();
}

void ApplovinGDPRDialog::CreateWebView(std::string_view link) {
    if (std::exchange(*WebViewOpening, true)) return;
    const std::string url = services::SettingsOf("links")[link].ToText();
    const Callback closed = [] { WebViewOpening = false; };
    if (IsLocalPage(url)) return OpenLink(url, closed);
    WebView::OnClose->Add(nullptr, closed);
    WebView::Show(WebViewRequest::GetRequest(url), closed, true);
}

const IDFAPreAttDialogText::DialogText* IDFAPreAttDialogText::GetDialogText(std::string_view id) const {
    for (const DialogText& text : dialogTexts)
        if (text.id == id) return &text;
    return nullptr;
}

void IDFAPreAttDialogControler::ShowPopup(const std::string& dialogID, Callback callback) {
    const bool canAsk = AttributionManager::CanRequestAuthorization();
    ServiceLogCommand::Instance().AddLog("AttributionManager.CanRequestAuthorization ", canAsk);
    if (!canAsk) return callback();
    const auto dialog = LoadTemplate<IDFAPreAttDialogControler>(kPreTrackingId);
    dialog->completionHandler = std::move(callback);
    dialog->SetDialogText(dialogID);
}

void IDFAPreAttDialogControler::Build(SceneObject& root) {
    auto& dialog = root.Add<IDFAPreAttDialogControler>();
    DialogPanel panel(root, {1060, 480});
    panel.Emblem("sealed_letter");
    dialog._titleText = panel.Title();
    dialog._bodyText = panel.Text();
    panel.Buttons().Primary("CONTINUE").onClick.Add(&dialog, &IDFAPreAttDialogControler::CloseDialog);
}

void IDFAPreAttDialogControler::OnCreated() {
    Object().KeepAcrossLoads();
    PresentableCanvas::OnCreated();
}

void IDFAPreAttDialogControler::SetDialogText(const std::string& contentId) {
    const auto* text = Assets::Load<IDFAPreAttDialogText>("IDFAPreAttDialogText").GetDialogText(contentId);
    if (!text) return Log::Error("Load IDFAPreAttDialogControler Text From AB test" + contentId + " is FAILED");
    _titleText->SetText(text->_titleText);
    _bodyText->SetText(text->_bodyText);
}

void IDFAPreAttDialogControler::CloseDialog() {
    Clock::SetTimeScale(1);
    AnimateOut();
}
