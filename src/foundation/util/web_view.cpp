/*
 * Opens a web page in the system browser or, where a plug-in maker is set, in a view over the
 * game. In the second case Show creates the view and queues the request, and the first frame
 * starts the plug-in's initialisation. The plug-in then reports back through the listener methods:
 * onInitComplete releases the queued request, onLoadComplete makes the page visible, and onClosed
 * raises OnClose and destroys the object.
 */
#include "foundation/util/web_view.h"

#include "engine/system/http.h"
#include "engine/system/json.h"
#include "engine/system/system.h"
#include "ui/widgets/activity_overlay.h"

namespace {

std::string FormText(const WebViewRequest::Parameters& parameters) {
    std::vector<std::string> pairs;
    // Key and value are escaped separately, so that a separator inside either one can't split the
    // pair.
    for (const auto& [key, value] : parameters)
        pairs.push_back(Format("{0}={1}", Http::Escape(key), Http::Escape(value)));
    return Join(pairs, "&");
}

}  // namespace

WebViewRequest WebViewRequest::PostRequest(std::string url, Parameters postData) {
    // Braced initialisers are evaluated from left to right, so FormText reads the parameters
    // before they are moved away.
    WebViewRequest request{std::move(url), RequestType::POST, FormText(postData), std::move(postData)};
    Log::Info(Json::From(request.postParams).Dump());
    Log::Info("WebViewRequest.postData: " + request.postData);
    return request;
}

std::string WebViewRequest::urlWithQueryString() const { return url + "?" + FormText(postParams); }

void WebView::Show(const WebViewRequest& request, const Callback& completionHandler, bool basicUrl) {
    if (!*services::WebViewPlugin::maker) {
        System::OpenUrl(basicUrl ? request.url : request.urlWithQueryString());
        if (completionHandler) completionHandler();
        return;
    }
    SceneObject& object = SceneObject::Create(Format("WebView_{0:X}", Random::Cosmetic().Range(1000, 10'000'000)));
    auto& view = object.Add<WebViewAndroid>();
    Log::Info("New web view: " + object.Name() + "->" + view.ClassName());
    view.debugEnabled = true;
    // The view isn't initialised yet, so this only stores a copy of the request. Debugging is
    // switched on first to have that traced.
    view.LoadRequest(request);
}

void WebViewImpl::OnFirstFrame() {
    overlay = ActivityOverlay::Show();
    Trace("Initializing");
    Init(Bind(this, &WebViewImpl::LoadQueuedRequest));
}

void WebViewImpl::Init(Callback onInitialized) {
    // Stored before the plug-in is started, so the handler is in place even if the answer comes
    // during InitInternal.
    initCompletionHandler = std::move(onInitialized);
    InitInternal();
}

void WebViewImpl::LoadRequest(const WebViewRequest& page) {
    if (!isInitialized) {
        Trace("Queuing url: " + Object().Name());
        request = page;
        return;
    }
    Clock::SetTimeScale(0);
    Trace("Loading url: " + Object().Name());
    LoadRequestInternal(page);
}

void WebViewImpl::Close() {
    Trace("Destroying: " + Object().Name());
    // There is no overlay if the view is closed before its first frame.
    if (overlay) overlay->Dismiss();
    Object().Destroy();
}

void WebViewImpl::onInitComplete(const std::string& message) {
    Trace("onInitComplete: " + message);
    // The handler is taken out before it runs, so a repeated report finds nothing to call.
    if (const Callback handler = std::exchange(initCompletionHandler, nullptr)) handler();
}

void WebViewImpl::onLoadComplete(const std::string& message) {
    Trace("onLoadComplete: " + message);
    SetVisibility(true);
}

void WebViewImpl::onNavigate(const std::string& url) { Trace("onNavigate: " + url); }
void WebViewImpl::CallFromJS(const std::string& message) { Trace("CallFromJS: " + message); }

void WebViewImpl::onClosed(const std::string& message) {
    Trace("onClosed: " + message);
    // The handlers are taken out before they run, so one added meanwhile waits for the next close.
    // They run before Close() asks for the object's destruction.
    std::exchange(*WebView::OnClose, {}).InvokeGuarded("a handler of a web view's close");
    Close();
}

void WebViewImpl::LoadQueuedRequest() {
    Trace("Initialization Complete");
    // Must be set before LoadRequest is called, which would otherwise queue the request again.
    isInitialized = true;
    if (const auto queued = std::exchange(request, std::nullopt)) {
        Trace("Loading url post initialzation");
        LoadRequest(*queued);
    }
}

void WebViewImpl::Trace(std::string line) const {
    if (debugEnabled) Log::Info(std::move(line));
}

void WebViewAndroid::OnCreated() { webView = (*services::WebViewPlugin::maker)(*this); }

void WebViewAndroid::OnDestroyed() {
    // Moving the pointer out leaves webView null while the plug-in is being destroyed, and makes a
    // second call do nothing.
    if (const auto ended = std::move(webView)) ended->Destroy();
}

void WebViewAndroid::LoadRequestInternal(const WebViewRequest& page) {
    if (page.requestType == WebViewRequest::RequestType::POST) {
        webView->PostURL(page.url, page.postData);
    } else {
        webView->LoadURL(page.url);
    }
}
