#include "backend/facebook_avatar_manager.h"

#include "engine/draw/pixels.h"
#include "engine/system/http.h"
#include "services/social_sign_in.h"

std::string FacebookAvatarManager::GetPictureURL(std::string_view facebookID, int size) {
    return Format("/{0}/picture?g&width={1}&height={1}&redirect=false", Http::Escape(facebookID), size);
}

void FacebookAvatarManager::FetchPicture(const std::string& path, std::function<void(std::optional<Pixels>)> handler) {
    services::FacebookClient::Api(path, [handler = std::move(handler)](const services::SocialResult& result) {
        if (!result.error.empty()) Log::Error(result.error);
        const std::string url = Json::TryParse(result.rawResult).value_or(nullptr)["data"]["url"].ToText();
        if (!result.error.empty() || url.empty()) return handler(std::nullopt);
        Http::Send({.url = url}, [handler](const HttpResponse& response) { handler(Pixels::Decode(response.body)); });
    });
}

void FacebookAvatarManager::LoadAvatar_38(const std::string& userID, Handler callBack) {
    Instance().LoadPicture(userID, std::move(callBack), 38);
}

void FacebookAvatarManager::LoadAvatar_128(const std::string& userID, Handler callBack) {
    Instance().LoadPicture(userID, std::move(callBack), 128);
}

void FacebookAvatarManager::LoadPicture(const std::string& userID, Handler callBack, int size) {
    const std::string path = GetPictureURL(userID, size);
    if (const auto cached = _imageCache.find(path); cached != _imageCache.end())
        return callBack(cached->second, userID);
    _fbUIDByAvatarURL[path] = userID;
    if (!_loadingAvatars.contains(path)) _loadingProcess.push_back(path);
    _loadingAvatars[path].push_back(std::move(callBack));
    RequestNext();
}

void FacebookAvatarManager::RequestNext() {
    if (_loadingProcess.empty() || std::exchange(_isRequesting, true)) return;
    const std::string path = std::move(_loadingProcess.front());
    _loadingProcess.pop_front();
    FetchPicture(path, Bind(this, [this, path](std::optional<Pixels> picture) {
                     ImageWasLoaded(path, picture ? Sprite::FromPixels(std::move(*picture), path) : Sprite());
                 }));
}

// Cached first: a callback may ask for the same picture again.
void FacebookAvatarManager::ImageWasLoaded(const std::string& path, Sprite sprite) {
    _imageCache[path] = sprite;
    const auto waiting = _loadingAvatars.extract(path);
    for (const Handler& callBack : waiting.mapped())
        Guard("a caller for an avatar", [&] { callBack(sprite, _fbUIDByAvatarURL[path]); });
    _isRequesting = false;
    RequestNext();
}
