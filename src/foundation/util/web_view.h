#pragma once

#include "engine/core.h"
#include "services/web_view_plugin.h"

class ActivityOverlay;

struct WebViewRequest {
    enum class RequestType { GET, POST };
    using Parameters = OrderedMap<std::string, std::string>;

    static WebViewRequest GetRequest(std::string url) { return {std::move(url)}; }
    static WebViewRequest PostRequest(std::string url, Parameters postData);
    std::string urlWithQueryString() const;

    std::string url;
    RequestType requestType = RequestType::GET;
    std::string postData;  // the parameters as an escaped form
    Parameters postParams;
};

class WebView {
public:
    // On a desktop the page opens in the browser (with `basicUrl`, without its parameters), the handler runs at once,
    // and OnClose is never raised. With a plug-in the page opens over the game and the handler is never run; game time
    // stops, and the caller starts it again.
    static void Show(const WebViewRequest& request, const Callback& completionHandler, bool basicUrl);

    // Raised when a page over the game closes, and emptied by that.
    static inline Global<Event<>> OnClose;
};

// One page, from the spinner to its close.
class WebViewImpl : public Component, public services::WebViewListener {
public:
    void OnFirstFrame() override;
    void Init(Callback onInitialized);
    // Before the view is initialised the request waits, in the place of any earlier one.
    void LoadRequest(const WebViewRequest& page);
    void Close();

    virtual void SetCenterPositionWithScale(Vec2 center, Vec2 scale) = 0;
    virtual void SetMargins(int left, int top, int right, int bottom) = 0;
    virtual void SetVisibility(bool v) = 0;
    virtual void EvaluateJS(const std::string& js) = 0;

    void onInitComplete(const std::string& message) override;
    void onLoadComplete(const std::string& message) override;
    void onNavigate(const std::string& url) override;
    void onClosed(const std::string& message) override;
    void CallFromJS(const std::string& message) override;

    bool debugEnabled = false;

private:
    virtual void InitInternal() = 0;
    virtual void LoadRequestInternal(const WebViewRequest& page) = 0;
    void LoadQueuedRequest();
    void Trace(std::string line) const;

    std::optional<WebViewRequest> request;
    bool isInitialized = false;
    Callback initCompletionHandler;
    Ref<ActivityOverlay> overlay;
};

class WebViewImplDefault : public WebViewImpl {
public:
    void SetCenterPositionWithScale(Vec2, Vec2) override {}
    void SetMargins(int, int, int, int) override {}
    void SetVisibility(bool) override {}
    void EvaluateJS(const std::string&) override {}

private:
    void InitInternal() override {}
    void LoadRequestInternal(const WebViewRequest&) override {}
};

class WebViewAndroid : public WebViewImpl {
public:
    void OnCreated() override;
    void OnDestroyed() override;

    void SetCenterPositionWithScale(Vec2, Vec2) override {}
    void SetMargins(int left, int top, int right, int bottom) override {
        webView->SetMargins(left, top, right, bottom);
    }
    void SetVisibility(bool v) override { webView->SetVisibility(v); }
    void EvaluateJS(const std::string& js) override { webView->LoadURL("javascript:" + js); }

private:
    void InitInternal() override { webView->Init(); }
    void LoadRequestInternal(const WebViewRequest& page) override;

    std::unique_ptr<services::WebViewPlugin> webView;
};
