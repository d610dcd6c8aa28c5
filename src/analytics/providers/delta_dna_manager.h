#pragma once

#include "foundation/core/singletons.h"
#include "services/analytics/provider_clients.h"

struct CatalogItem;
namespace services {
struct PurchaseEventArgs;
}

class IDeltaDNAImageMessageFilter {
public:
    virtual ~IDeltaDNAImageMessageFilter() = default;
    // Only a no keeps the message from being shown.
    virtual std::optional<bool> ShouldDisplayImageMessageOfType(const std::optional<std::string>& messageType) = 0;
};

// Talks to the DeltaDNA client: starts it, records events and purchases, and shows its campaigns' messages.
class DeltaDNAManager : public SceneSingleton<DeltaDNAManager> {
public:
    using ImageMessage = services::DeltaDNAClient::ImageMessage;

    static constexpr float k_backOffDelayMin = 3, k_backOffDelayMax = 600;

    Routine InitDeltaDNA();
    // Held until the client's first upload is over.
    void RecordEvent(std::string_view eventName, Json::Object eventParams);
    virtual void OnProductPurchased(const services::PurchaseEventArgs& purchase);
    // The parameters of a "transaction". The item may be null.
    static Json::Object Transaction(const services::PurchaseEventArgs& purchase, const CatalogItem* item);
    static std::string GetPurchaseLocation() { return "store"; }

    void TermsOfServiceAccepted() { Record("privacyForm", {}); }
    void IdfaPromptDisplayed() { Record("idfaNativePromptShown", {}); }
    void IOSPromptDialogTrigger(std::string_view location, int secondsSinceLastPrompt, int promptCount);
    void CheckDeltaEventOnStart() { CheckIOSNotificationEnableDefault(); }

    void AddImageMessageFilter(std::shared_ptr<IDeltaDNAImageMessageFilter> filter);
    ImageMessage RecreateImageMessage(const ImageMessage& dismissed);

    Event<const Json&> GameParametersReceived;
    Event<const ImageMessage&, const std::string&> ImageMessageActionReceived;  // and the action's value
    Event<const std::optional<std::string>&> ImageMessageDismissed;             // with its type

    bool _disabled = false;

private:
    void Record(std::string_view eventName, Json::Object parameters);
    Routine CompleteInitialization(bool reload);
    Routine CheckIfSegmentationIsReady();
    void OnIsInitializedHandler(const Json& parameters);
    void CheckIOSNotificationEnableDefault();
    void DefaultGameParameterHandler(const Json& parameters);
    void ImageMessageDialogHandler(ImageMessage message);
    bool ShouldShowImageMessage(const std::optional<std::string>& type) const;
    void ListenTo(ImageMessage& message);

    bool _complete = false;
    std::vector<std::pair<std::string, Json::Object>> _waiting;
    std::vector<std::shared_ptr<IDeltaDNAImageMessageFilter>> _imageMessageFilters;
    int _numberOfRetries = 0;
};
