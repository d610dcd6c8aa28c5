/*
 * Holds the avatars and frames a player can choose from. Reading a database runs DescribeAll,
 * which fails unless each id has a definition; after that GetAvatar and GetFrame find what they
 * ask for by a walk through the list, and Unlocked filters by what the player owns now.
 */
#include "profile/portrait_databases.h"

#include "backend/play_fab_data_store.h"

namespace {

// The first match wins if an id is listed twice.
template <class Definition, class Id>
const Definition& Find(const std::vector<Definition>& definitions, Id Definition::*member, Id id) {
    for (const Definition& definition : definitions)
        if (definition.*member == id) return definition;
    throw JsonError("expected a definition of " + EnumName(id));
}

template <class Definition, class Id>
void DescribeAll(JsonFields& fields, std::vector<Definition>& definitions, Id Definition::*member) {
    fields("_definitions", definitions, JsonFields::ByName);
    // The results are dropped: the look-ups are there to throw at load rather than when a portrait
    // is shown.
    for (const Id id : EnumValues<Id>()) Find(definitions, member, id);
}

// Takes the list by value, so erasing leaves the database whole.
template <class Definition>
std::vector<Definition> Unlocked(std::vector<Definition> definitions) {
    std::erase_if(definitions, [](const Definition& definition) { return definition.Unlockable.IsLocked(); });
    return definitions;
}

}  // namespace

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
