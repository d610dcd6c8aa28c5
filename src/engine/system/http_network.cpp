#include <curl/curl.h>
#include <dlfcn.h>

#include <future>
#include <list>
#include <thread>

#include "engine/core/global.h"
#include "engine/core/program.h"
#include "engine/system/http.h"

namespace engine {
namespace {

constexpr int kPollMilliseconds = 50;
constexpr int kMostRedirects = 8;
constexpr std::size_t kLargestAnswer = 16 << 20;

// Linking libcurl would load thirty more libraries at every start, and most runs never need it.
struct Curl {
    Curl() {
        if (global_init(CURL_GLOBAL_DEFAULT) != CURLE_OK) throw std::runtime_error("libcurl can't start");
    }

    void* Find(const char* name) const {
        if (void* function = library ? dlsym(library, name) : nullptr) return function;
        throw std::runtime_error("libcurl can't be loaded");
    }

    void* const library = dlopen("libcurl.so.4", RTLD_LAZY);
#define CURL_FUNCTION(name) decltype(&curl_##name) name = reinterpret_cast<decltype(&curl_##name)>(Find("curl_" #name))
    CURL_FUNCTION(global_init);
    CURL_FUNCTION(easy_init);
    CURL_FUNCTION(easy_setopt);
    CURL_FUNCTION(easy_getinfo);
    CURL_FUNCTION(easy_strerror);
    CURL_FUNCTION(easy_cleanup);
    CURL_FUNCTION(multi_init);
    CURL_FUNCTION(multi_add_handle);
    CURL_FUNCTION(multi_perform);
    CURL_FUNCTION(multi_poll);
    CURL_FUNCTION(multi_info_read);
    CURL_FUNCTION(multi_cleanup);
    CURL_FUNCTION(slist_append);
    CURL_FUNCTION(slist_free_all);
#undef CURL_FUNCTION
};

std::size_t Receive(char* bytes, std::size_t, std::size_t count, void* target) {
    auto& body = *static_cast<std::string*>(target);
    if (body.size() + count > kLargestAnswer) return 0;
    body.append(bytes, count);
    return count;
}

void Configure(const Curl& curl, CURL* easy, const HttpRequest& request) {
    curl.easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    curl.easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl.easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl.easy_setopt(easy, CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>(request.timeoutSeconds * 1000)));
    curl.easy_setopt(easy, CURLOPT_NOBODY, long{request.method == HttpMethod::Head});
    if (request.method == HttpMethod::Post) {
        curl.easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        curl.easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
    }
}

// In short steps, so that quitting needn't wait for a silent server.
CURLcode Perform(const Curl& curl, CURL* easy, const std::stop_token& stop) {
    const std::unique_ptr<CURLM, decltype(curl.multi_cleanup)> multi(curl.multi_init(), curl.multi_cleanup);
    curl.multi_add_handle(multi.get(), easy);
    int count = 0;
    while (!stop.stop_requested() && curl.multi_perform(multi.get(), &count) == CURLM_OK) {
        if (const CURLMsg* done = curl.multi_info_read(multi.get(), &count)) return done->data.result;
        curl.multi_poll(multi.get(), nullptr, 0, kPollMilliseconds, nullptr);
    }
    return CURLE_ABORTED_BY_CALLBACK;
}

struct Answer {
    HttpResponse response;
    std::string redirect;
};

Answer Ask(const std::stop_token& stop, const HttpRequest& request) {
    static const Curl curl;
    std::unique_ptr<curl_slist, decltype(curl.slist_free_all)> headers(nullptr, curl.slist_free_all);
    for (const auto& [name, value] : request.headers)
        headers.reset(curl.slist_append(headers.release(), (name + ": " + value).c_str()));

    std::string body;
    const std::unique_ptr<CURL, decltype(curl.easy_cleanup)> easy(curl.easy_init(), curl.easy_cleanup);
    Configure(curl, easy.get(), request);
    curl.easy_setopt(easy.get(), CURLOPT_HTTPHEADER, headers.get());
    curl.easy_setopt(easy.get(), CURLOPT_WRITEFUNCTION, &Receive);
    curl.easy_setopt(easy.get(), CURLOPT_WRITEDATA, &body);
    if (const CURLcode result = Perform(curl, easy.get(), stop))
        return {{.error = result == CURLE_WRITE_ERROR ? "The answer is too large" : curl.easy_strerror(result)}};

    long status = 0;
    const char* redirect = nullptr;
    curl.easy_getinfo(easy.get(), CURLINFO_RESPONSE_CODE, &status);
    curl.easy_getinfo(easy.get(), CURLINFO_REDIRECT_URL, &redirect);
    return {{static_cast<int>(status), std::move(body)}, redirect ? redirect : ""};
}

// Scheme, host and port.
std::string_view OriginOf(std::string_view url) { return url.substr(0, url.find_first_of("/?#", url.find("://") + 3)); }

// Redirects are followed here: libcurl would take our headers along to any host.
HttpResponse Fetch(std::stop_token stop, HttpRequest request) try {
    for (int redirects = 0; redirects <= kMostRedirects; ++redirects) {
        Answer answer = Ask(stop, request);
        if (answer.redirect.empty() || request.method != HttpMethod::Get) return std::move(answer.response);
        if (OriginOf(answer.redirect) != OriginOf(request.url)) request.headers.clear();
        request.url = std::move(answer.redirect);
    }
    return {.error = "Too many redirects"};
} catch (const std::exception& error) {
    return {.error = error.what()};
}

struct Transfer {
    HttpReply reply;
    std::future<HttpResponse> response;
    std::jthread worker;
};

Global<std::list<Transfer>> transfers;

void CollectFinished() {
    transfers->remove_if([](Transfer& transfer) {
        if (transfer.response.wait_for(Duration::zero()) != std::future_status::ready) return false;
        transfer.reply(transfer.response.get());
        return true;
    });
}

const FrameStep transferStep(Phase::Transfers, CollectFinished);

}  // namespace

void Http::SendOverNetwork(const HttpRequest& request, HttpReply reply) {
    std::packaged_task fetch(Fetch);
    transfers->push_back({std::move(reply), fetch.get_future(), std::jthread(std::move(fetch), request)});
}

}  // namespace engine
