/*
 * Checks how a web page is shown, either in the system browser or in an embedded view. Without a
 * plugin maker the request goes to the URL opener; with one, a WebViewImpl drives the plugin and
 * reacts to its callbacks. The tests take the plugin's part, calling those callbacks by hand and
 * comparing the recorded calls.
 */
#include "foundation/util/web_view.h"

#include "engine/system/system.h"
#include "support/engine_test.h"
#include "ui/widgets/activity_overlay.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Writes each call into a list owned by the test, so the record outlives the plugin and can
// include its Destroy.
struct RecordingPlugin : services::WebViewPlugin {
    explicit RecordingPlugin(std::vector<std::string>& calls) : calls(calls) {}
    void Init() override { calls.push_back("Init"); }
    void SetMargins(int, int, int, int) override { calls.push_back("SetMargins"); }
    void SetVisibility(bool visible) override { calls.push_back(Format("SetVisibility {0}", visible)); }
    void LoadURL(const std::string& url) override { calls.push_back("LoadURL " + url); }
    void PostURL(const std::string& url, const std::string& data) override {
        calls.push_back("PostURL " + url + " " + data);
    }
    void Destroy() override { calls.push_back("Destroy"); }

    std::vector<std::string>& calls;
};

class WebViewTest : public EngineTest {
protected:
    Ref<WebViewImpl> ShowOnDevice(const std::string& url) {
        Ref<WebViewImpl> view;
        *services::WebViewPlugin::maker = [&](services::WebViewListener& listener) {
            // Captured by reference, so Show must call the maker before this function returns. The
            // listener handed over is the view itself, which gives the test its handle.
            view = static_cast<WebViewImpl*>(&listener);
            return std::make_unique<RecordingPlugin>(calls);
        };
        WebView::Show(
            WebViewRequest::GetRequest(url), [] { ADD_FAILURE() << "for the browser only"; }, true);
        return view;
    }

    std::vector<std::string> calls;
};

TEST_F(WebViewTest, OnADesktopThePageOpensInTheBrowser) {
    System::SetUrlOpener([&](const std::string& url) { calls.push_back(url); });
    const auto request = WebViewRequest::PostRequest("https://a.example", {{"a", "x y"}, {"b&", "1=é"}});
    WebView::Show(
        request, [&] { calls.push_back("done"); }, false);
    WebView::Show(request, nullptr, true);
    // Parameters become a query in which a space turns into a plus sign and é into its two UTF-8
    // bytes. With true as the last argument the address is opened bare, and a null callback is
    // accepted.
    EXPECT_THAT(calls, ElementsAre("https://a.example?a=x+y&b%26=1%3D%C3%A9", "done", "https://a.example"));
    EXPECT_THAT(SceneObject::Roots(), IsEmpty());
}

TEST_F(WebViewTest, OnADeviceTheLastQueuedPageLoadsAndStopsTheGame) {
    const Ref<WebViewImpl> view = ShowOnDevice("first");
    // Arrives before the plugin is ready and replaces the first page, which is never loaded. The
    // second onInitComplete must not send the page again.
    view->LoadRequest(WebViewRequest::PostRequest("second", {{"a", "&"}}));
    Frames();
    EXPECT_EQ(Clock::TimeScale(), 1);
    view->onInitComplete("");
    view->onInitComplete("");
    view->onLoadComplete("");
    view->onClosed("");
    Frames();
    EXPECT_THAT(calls, ElementsAre("Init", "PostURL second a=%26", "SetVisibility True", "Destroy"));
    // Closing the page does not start the clock again.
    EXPECT_EQ(Clock::TimeScale(), 0);
    EXPECT_FALSE(SceneObject::Find<WebViewImpl>());
    EXPECT_FALSE(SceneObject::Find<ActivityOverlay>());
}

TEST_F(WebViewTest, OnlyTheFirstCloseIsHeard) {
    int closes = 0;
    WebView::OnClose->Add(this, [&] { ++closes; });
    const Ref<WebViewImpl> views[] = {ShowOnDevice("terms"), ShowOnDevice("privacy")};
    EXPECT_NE(views[0]->Object().Name(), views[1]->Object().Name());
    // Two views close, but the listener may run once in total.
    for (const auto& view : views) view->onClosed("");
    Frames();
    EXPECT_EQ(closes, 1);
}

}  // namespace
