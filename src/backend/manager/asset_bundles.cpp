#include "analytics/system_info_manager.h"
#include "backend/asset_bundle.h"
#include "backend/manager/requests.h"
#include "engine/system/http.h"

using namespace play_fab;
using Ombrix::SystemInfoManager;

namespace {

struct Bundles {
    std::map<std::string, std::string> bundleUrlCache;
    std::map<std::string, AssetBundle> bundleCache;
    bool assetBundleLoadInProgress = false;
};
Global<Bundles> bundles;

// Empty on a platform for which no bundles are made.
std::string GetPlatformKey(const std::string& key) {
    constexpr std::pair<RuntimePlatform, const char*> suffixes[] = {{RuntimePlatform::IPhonePlayer, "_iOS"},
                                                                    {RuntimePlatform::Android, "_Android"},
                                                                    {RuntimePlatform::WebGLPlayer, "_WebGL"}};
    for (const auto& [platform, suffix] : suffixes)
        if (SystemInfoManager::IsRuntimePlatform(platform)) return key + suffix;
    Log::Error("Unsupported platform");
    return {};
}

Routine Download(std::string name, std::string key) {
    if (!bundles->bundleUrlCache.contains(key)) {
        const auto answered = std::make_shared<WaitForPlayFabCompletion>();
        const auto onAnswer = [key, answered](const GetContentDownloadUrlResult* result, const PlayFabError* error) {
            if (error) Log::Error(error->ErrorMessage);
            if (result) bundles->bundleUrlCache[key] = result->URL;
            answered->Complete();
        };
        PlayFabManager::GetContentDownloadUrl(key, onAnswer);
        co_await answered;
        if (!bundles->bundleUrlCache.contains(key)) co_return;
    }
    HttpRequest request;
    request.url = bundles->bundleUrlCache.at(key);
    Log::Info("URL: " + request.url);
    const auto call = Http::Send(request);
    co_await call;
    if (call->response.IsNetworkError() || call->response.IsHttpError()) {
        Log::Error(Format("Error loading asset bundle '{0}': {1} --> {2}", name, request.url, call->response.error));
        co_return;
    }
    Log::Info(Format("Successfully loaded asset bundle from {0}", request.url));
    bundles->bundleCache[key].bytes = std::move(call->response.body);
}

Routine GetAssetBundleRoutine(AssetBundleInfo info, std::function<void(const AssetBundle*)> handler) {
    Log::Info("Loading asset bundle " + info.key);
    while (bundles->assetBundleLoadInProgress) co_await NextFrame{};
    bundles->assetBundleLoadInProgress = true;
    const std::string key = GetPlatformKey(info.key);
    if (!key.empty() && !bundles->bundleCache.contains(key)) co_await Download(info.key, key);
    co_await NextFrame{};
    bundles->assetBundleLoadInProgress = false;
    Inform(handler, bundles->bundleCache.contains(key) ? &bundles->bundleCache.at(key) : nullptr);
}

}  // namespace

void PlayFabManager::GetContentDownloadUrl(const std::string& key, Reply<GetContentDownloadUrlResult> handler) {
    Send("GetContentDownloadUrl", Json::Object{{"Key", key}}, std::move(handler));
}

void PlayFabManager::GetAssetBundle(const std::optional<AssetBundleInfo>& info, Handler<const AssetBundle*> handler) {
    if (!info) {
        Log::Info("No asset bundle to load");
        return Inform(handler, nullptr);
    }
    if (!SystemInfoManager::CheckMinimumBundleVersion(info->minVersion)) {
        Log::Warning(Format("Skipping asset bundle '{0}'. App does not meet minimum bundle requirement: {1}", info->key,
                            info->minVersion.value_or("")));
        return Inform(handler, nullptr);
    }
    sharedManager().StartRoutine(GetAssetBundleRoutine(*info, std::move(handler)));
}

std::shared_ptr<WaitForAssetBundle> PlayFabManager::GetAssetBundle(const std::optional<AssetBundleInfo>& info) {
    auto wait = std::make_shared<WaitForAssetBundle>();
    GetAssetBundle(info, [wait](const AssetBundle* bundle) { wait->Complete(bundle); });
    return wait;
}
