#include "engine/system/http.h"

#include <arpa/inet.h>
#include <unistd.h>

#include <thread>

#include "engine/system/system.h"
#include "support/engine_test.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

using HttpTest = EngineTest;
using SystemTest = EngineTest;

TEST_F(HttpTest, AnswersOnceAndNeverInsideTheCall) {
    Http::SetTransport([](const HttpRequest&, const HttpReply& reply) {
        reply({.status = 404});
        reply({.status = 200});
    });
    std::vector<int> statuses;
    const HttpReply note = [&](const HttpResponse& response) { statuses.push_back(response.status); };
    const auto call = Http::Send({.url = "https://a.example"}, [&](const HttpResponse& response) {
        note(response);
        Http::Send({.url = "https://b.example"}, note);
        throw std::runtime_error("a careless handler");
    });
    EXPECT_TRUE(call->KeepWaiting());
    Frames();
    EXPECT_THAT(statuses, ElementsAre(404));
    EXPECT_TRUE(call->response.IsHttpError() && !call->response.IsNetworkError());
    Frames(3);
    EXPECT_THAT(statuses, ElementsAre(404, 404));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(HttpTest, TimesOutInRealTimeAndIgnoresALateReply) {
    HttpReply late;
    Http::SetTransport([&](const HttpRequest&, HttpReply reply) { late = std::move(reply); });
    Clock::SetTimeScale(0);
    const auto call = Http::Send({.url = "https://a.example", .timeoutSeconds = 1});
    Wait(0.9);
    EXPECT_FALSE(call->isDone);
    Wait(0.1);
    late({.status = 200});
    Frames();
    EXPECT_TRUE(call->isDone && call->response.IsNetworkError());
}

TEST_F(HttpTest, AReplyThatCameDuringAStallCounts) {
    Http::SetTransport(
        [](const HttpRequest&, HttpReply reply) { Timers::After(nullptr, 0.2f, [reply] { reply({.status = 200}); }); });
    const auto call = Http::Send({.url = "https://a.example", .timeoutSeconds = 2});
    Running().Step(60);
    Frames();
    EXPECT_EQ(call->response.status, 200);
}

// Answers one request that ends with the given text, on this machine's loopback.
class OneShotServer {
public:
    OneShotServer(std::string ending, std::string answer) {
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}};
        auto* general = reinterpret_cast<sockaddr*>(&address);
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(_listener, general, size) | listen(_listener, 1) | getsockname(_listener, general, &size), 0);
        url = Format("http://127.0.0.1:{0}/path", ntohs(address.sin_port));
        _worker = std::thread([this, ending, answer] {
            const int peer = accept(_listener, nullptr, nullptr);
            for (char c; !_request.ends_with(ending) && read(peer, &c, 1) == 1;) _request += c;
            send(peer, answer.data(), answer.size(), MSG_NOSIGNAL);
            close(peer);
        });
    }

    std::string Finish() {
        shutdown(_listener, SHUT_RDWR);
        _worker.join();
        close(_listener);
        return _request;
    }

    std::string url;

private:
    int _listener = socket(AF_INET, SOCK_STREAM, 0);
    std::string _request;
    std::thread _worker;
};

TEST_F(HttpTest, TheRealTransportSpeaksHttpAndNothingElse) {
    setenv("no_proxy", "*", true);
    Http::SetTransport(Http::SendOverNetwork);
    OneShotServer server("the body", "HTTP/1.1 503 Busy\r\nContent-Length: 5\r\n\r\nlater");
    const auto post = Http::Send({HttpMethod::Post, server.url, {{"X-Kind", "test"}}, "the body"});
    const auto file = Http::Send({.url = "file:///etc/passwd"});
    for (; !post->isDone || !file->isDone; Frames()) usleep(10'000);

    EXPECT_THAT(server.Finish(), AllOf(StartsWith("POST /path "), HasSubstr("\r\nX-Kind: test\r\n")));
    EXPECT_EQ(post->response.status, 503);
    EXPECT_EQ(post->response.body, "later");
    EXPECT_EQ(file->response.error, "Unsupported protocol");
}

TEST_F(HttpTest, OurHeadersStayWithTheirHostAndAnAnswerHasALimit) {
    setenv("no_proxy", "*", true);
    Http::SetTransport(Http::SendOverNetwork);
    OneShotServer other("\r\n\r\n", "HTTP/1.1 200 OK\r\n\r\nmoved here");
    OneShotServer ours("\r\n\r\n", "HTTP/1.1 302 Found\r\nLocation: " + other.url + "\r\n\r\n");
    OneShotServer flood("\r\n\r\n", "HTTP/1.1 200 OK\r\n\r\n" + std::string(17 << 20, 'x'));
    const auto moved = Http::Send({.url = ours.url, .headers = {{"X-Ticket", "secret"}}});
    const auto large = Http::Send({.url = flood.url});
    for (; !moved->isDone || !large->isDone; Frames()) usleep(10'000);

    EXPECT_THAT(ours.Finish(), HasSubstr("secret"));
    EXPECT_THAT(other.Finish(), testing::Not(HasSubstr("secret")));
    EXPECT_EQ(moved->response.body, "moved here");
    flood.Finish();
    EXPECT_EQ(large->response.error, "The answer is too large");
}

TEST_F(HttpTest, ARequestWithALineBreakInAHeaderIsNotSent) {
    Http::SetTransport([](const HttpRequest&, const HttpReply& reply) { reply({.status = 200}); });
    for (const auto& [name, value] : {std::pair{"X-Name", "a\nX-Evil: 1"}, {"X-Name", "a\rb"}, {"X\r\nY", "a"}}) {
        const auto call = Http::Send({.url = "https://a.example", .headers = {{name, value}}});
        Frames();
        EXPECT_TRUE(call->isDone && call->response.IsNetworkError()) << name << value;
    }
}

TEST_F(SystemTest, OpensOnlyWebAndStoreAddresses) {
    std::vector<std::string> opened;
    System::SetUrlOpener([&](const std::string& url) { opened.push_back(url); });
    for (const char* url : {"HTTPS://a.example/?q=$(x)", "file:///etc/passwd", "--help", "javascript:x", "",
                            "http://a\nb", "market://details?id=x"})
        System::OpenUrl(url);
    EXPECT_THAT(opened, ElementsAre("HTTPS://a.example/?q=$(x)", "market://details?id=x"));
}

TEST_F(SystemTest, TheLanguageFollowsTheLocale) {
    using enum SystemLanguage;
    EXPECT_EQ(System::Language(), English);
    for (const auto& [locale, language] :
         {std::pair{"fr-CA", French}, {"zh-TW", ChineseTraditional}, {"zh", Chinese}, {"fil-PH", Unknown}}) {
        System::SetLocale(locale);
        EXPECT_EQ(System::Language(), language) << locale;
    }
}

}  // namespace
