#pragma once

#include "profile/player_profile.h"

NAMED_ENUM(LockType, Unlocked, InventoryItem);

struct UnlockableMetadata {
    bool IsUnlocked() const;  // by the mirrored inventory
    bool IsLocked() const { return !IsUnlocked(); }

    ::LockType LockType{};
    std::string LockData{};  // the id of the item that unlocks it
    JSON_FIELDS(LockType, LockData)
};

struct AvatarDefinition {
    NESTED_NAMED_ENUM(SpriteOverrideEnum, None, FacebookAvatar);

    ::AvatarId AvatarId{};
    std::string DefaultSprite{};
    SpriteOverrideEnum SpriteOverrideType{};
    UnlockableMetadata Unlockable{};
    JSON_FIELDS(AvatarId, DefaultSprite, SpriteOverrideType, Unlockable)
};

struct FrameDefinition {
    ::FrameId FrameId{};
    std::string Sprite{};
    UnlockableMetadata Unlockable{};
    JSON_FIELDS(FrameId, Sprite, Unlockable)
};

// Both list their definitions in the order in which they are offered. One that lacks an id can't be read.

class AvatarDatabase {
public:
    const std::vector<AvatarDefinition>& AllAvatars() const { return _definitions; }
    std::vector<AvatarDefinition> UnlockedAvatars() const;
    const AvatarDefinition& GetAvatar(AvatarId id) const;

    void Describe(JsonFields& fields);

private:
    std::vector<AvatarDefinition> _definitions;
};

class FrameDatabase {
public:
    const std::vector<FrameDefinition>& AllFrames() const { return _definitions; }
    std::vector<FrameDefinition> UnlockedFrames() const;
    const FrameDefinition& GetFrame(FrameId id) const;

    void Describe(JsonFields& fields);

private:
    std::vector<FrameDefinition> _definitions;
};
