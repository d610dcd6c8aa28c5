#include "backend/play_fab_data_store.h"
#include "profile/player_profile_manager.h"
#include "profile/portrait_databases.h"

namespace {

template <class Definition, class Id>
const Definition& Find(const std::vector<Definition>& definitions, Id Definition::*member, Id id) {
    for (const Definition& definition : definitions)
        if (definition.*member == id) return definition;
    throw JsonError("expected a definition of " + EnumName(id));
}

template <class Definition, class Id>
void DescribeAll(JsonFields& fields, std::vector<Definition>& definitions, Id Definition::*member) {
    fields("_definitions", definitions, JsonFields::ByName);
    for (const Id id : EnumValues<Id>()) Find(definitions, member, id);
}

template <class Definition>
std::vector<Definition> Unlocked(std::vector<Definition> definitions) {
    std::erase_if(definitions, [](const Definition& definition) { return definition.Unlockable.IsLocked(); });
    return definitions;
}

}  // namespace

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
    if (!text.empty()) Guard("reading a portrait", [&] { portrait = FromJson(Json::Parse(text)); });
    return portrait;
}

const AvatarDefinition& PlayerPortrait::Avatar() const {
    return PlayerProfileManager::AvatarDatabase().GetAvatar(AvatarId);
}

const FrameDefinition& PlayerPortrait::Frame() const { return PlayerProfileManager::FrameDatabase().GetFrame(FrameId); }

bool UnlockableMetadata::IsUnlocked() const {
    switch (LockType) {
        case LockType::Unlocked: return true;
        case LockType::InventoryItem: return PlayFabDataStore::InventoryItemForId(LockData) != nullptr;
    }
    throw std::out_of_range("no such lock type: " + EnumName(LockType));
}

std::vector<AvatarDefinition> AvatarDatabase::UnlockedAvatars() const { return Unlocked(_definitions); }
void AvatarDatabase::Describe(JsonFields& fields) { DescribeAll(fields, _definitions, &AvatarDefinition::AvatarId); }

const AvatarDefinition& AvatarDatabase::GetAvatar(AvatarId id) const {
    return Find(_definitions, &AvatarDefinition::AvatarId, id);
}

std::vector<FrameDefinition> FrameDatabase::UnlockedFrames() const { return Unlocked(_definitions); }
void FrameDatabase::Describe(JsonFields& fields) { DescribeAll(fields, _definitions, &FrameDefinition::FrameId); }

const FrameDefinition& FrameDatabase::GetFrame(FrameId id) const {
    return Find(_definitions, &FrameDefinition::FrameId, id);
}
