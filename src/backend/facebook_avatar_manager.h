#pragma once

#include <deque>
#include <map>

#include "engine/draw/sprite.h"
#include "foundation/core/singletons.h"

// The pictures of Facebook users: one request at a time, and each picture only once in a run, also one that failed.
class FacebookAvatarManager : public SceneSingleton<FacebookAvatarManager> {
public:
    // Called once, inside the call if the picture is known. The sprite is none if it couldn't be loaded.
    using Handler = std::function<void(Sprite, const std::string& userID)>;

    static void LoadAvatar_38(const std::string& userID, Handler callBack);
    static void LoadAvatar_128(const std::string& userID, Handler callBack);

    static std::string GetPictureURL(std::string_view facebookID, int size);  // the request for a picture's address
    // Sends it, and downloads the picture; none if either fails.
    static void FetchPicture(const std::string& path, std::function<void(std::optional<Pixels>)> handler);

private:
    void LoadPicture(const std::string& userID, Handler callBack, int size);
    void RequestNext();
    void ImageWasLoaded(const std::string& path, Sprite sprite);

    std::map<std::string, Sprite> _imageCache;  // these three by request path
    std::map<std::string, std::vector<Handler>> _loadingAvatars;
    std::map<std::string, std::string> _fbUIDByAvatarURL;
    std::deque<std::string> _loadingProcess;
    bool _isRequesting = false;
};
