#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/global.h"

namespace services {

// What a plug-in reports, on the main thread.
class WebViewListener {
public:
    virtual void onInitComplete(const std::string& message) = 0;  // once, after Init
    virtual void onLoadComplete(const std::string& message) = 0;
    virtual void onNavigate(const std::string& url) = 0;
    virtual void onClosed(const std::string& message) = 0;  // by the player
    virtual void CallFromJS(const std::string& message) = 0;

protected:
    ~WebViewListener() = default;
};

// A device's way to draw one web page over the game.
class WebViewPlugin {
public:
    using Maker = std::function<std::unique_ptr<WebViewPlugin>(WebViewListener&)>;
    // Empty on a desktop, where pages open in the browser.
    static inline engine::Global<Maker> maker;

    virtual ~WebViewPlugin() = default;
    virtual void Init() = 0;
    virtual void SetMargins(int left, int top, int right, int bottom) = 0;
    virtual void SetVisibility(bool visible) = 0;
    virtual void LoadURL(const std::string& url) = 0;
    virtual void PostURL(const std::string& url, const std::string& postData) = 0;
    virtual void Destroy() = 0;
};

}  // namespace services
