#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

struct AvatarDefinition;
struct FrameDefinition;

// The names of both are stored in accounts.
NAMED_ENUM(AvatarId, Default, Male, Female, PegsBlue, PegBlueFace, Desert, Hills, Mountain, RedStar, Skunk);
NAMED_ENUM(FrameId, DefaultBasicWhite, BasicBlue, BasicRed, BasicGreen, BasicOrange, BasicPink, RedBanner, Skunk);

// As JSON: {"AvatarId":"Male","FrameId":"BasicBlue"}. A name that is missing or unknown is the first of its kind.
struct PlayerPortrait {
    PlayerPortrait() = default;
    PlayerPortrait(::AvatarId avatarId, ::FrameId frameId) : AvatarId(avatarId), FrameId(frameId) {}
    PlayerPortrait(std::string_view avatarId, std::string_view frameId);

    static PlayerPortrait FromJson(const Json& json);
    Json ToJson() const;
    // From the text of that JSON. An empty one is the plain portrait; so is a damaged one, which is logged.
    static PlayerPortrait Parse(std::string_view text);

    const AvatarDefinition& Avatar() const;
    const FrameDefinition& Frame() const;

    bool operator==(const PlayerPortrait&) const = default;
    int GetHashCode() const { return static_cast<int>(FrameId) ^ (static_cast<int>(AvatarId) * 397); }

    ::AvatarId AvatarId{};
    ::FrameId FrameId{};
};

// Who the player is to others.
class PlayerProfile {
public:
    PlayerProfile() = default;
    PlayerProfile(std::string name, PlayerPortrait portrait) : _name(std::move(name)), _portrait(portrait) {}

    std::string Name() const { return IsNameDefault() ? "Player" : _name; }  // typed by the player: show it plainly
    void SetName(std::string name) { _name = std::move(name); }
    bool IsNameDefault() const { return _name.empty(); }
    PlayerPortrait Portrait() const { return _portrait; }

    PlayerProfile With(PlayerPortrait portrait) const { return {_name, portrait}; }
    bool operator==(const PlayerProfile&) const = default;

private:
    std::string _name;
    PlayerPortrait _portrait;
};
