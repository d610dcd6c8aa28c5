/*
 * Turns a portrait into JSON and back, and finds the definitions of its avatar and frame. Parse
 * goes through FromJson into the constructor that takes names, so an unknown name costs the player
 * that one part, while unreadable text costs both.
 */
#include "profile/player_profile.h"

#include "profile/player_profile_manager.h"
#include "profile/portrait_databases.h"

PlayerPortrait::PlayerPortrait(std::string_view avatarId, std::string_view frameId)
    : AvatarId(ParseEnum<::AvatarId>(avatarId).value_or(AvatarId::Default)),
      FrameId(ParseEnum<::FrameId>(frameId).value_or(FrameId::DefaultBasicWhite)) {}

PlayerPortrait PlayerPortrait::FromJson(const Json& json) {
    return {json["AvatarId"].ToText(), json["FrameId"].ToText()};
}

Json PlayerPortrait::ToJson() const {
    return Json::Object{{"AvatarId", EnumName(AvatarId)}, {"FrameId", EnumName(FrameId)}};
}

PlayerPortrait PlayerPortrait::Parse(std::string_view text) {
    PlayerPortrait portrait;
    // A throw comes before the assignment, so portrait then still holds both defaults.
    if (!text.empty()) Guard("reading a portrait", [&] { portrait = FromJson(Json::Parse(text)); });
    return portrait;
}

const AvatarDefinition& PlayerPortrait::Avatar() const {
    return PlayerProfileManager::AvatarDatabase().GetAvatar(AvatarId);
}

const FrameDefinition& PlayerPortrait::Frame() const { return PlayerProfileManager::FrameDatabase().GetFrame(FrameId); }
