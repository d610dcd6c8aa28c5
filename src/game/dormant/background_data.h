/*
 * Describes the backgrounds as loaded data: a database holds a list of wrapper entries, and each
 * wrapper holds one background with its ID, texture paths and accent colours. The getters are
 * const, and the larger values are handed out by reference, so they last no longer than their
 * owner.
 */
#pragma once

#include "engine/core.h"
#include "engine/system/json.h"

// One background of the collection screen.
class BackgroundData {
public:
    const std::string& ID() const { return id; }
    const std::string& TexturePath() const { return texturePath; }
    const std::string& ThumbnailTexturePath() const { return thumbnailTexturePath; }
    Color TopAccentColor() const { return topAccentColor; }
    Color BottomAccentColor() const { return bottomAccentColor; }

    JSON_FIELDS(id, texturePath, thumbnailTexturePath, topAccentColor, bottomAccentColor)

private:
    std::string id, texturePath, thumbnailTexturePath;
    Color topAccentColor, bottomAccentColor;
};

class BackgroundDataAsset {
public:
    // The leading :: is needed because the method hides the type of the same name inside this
    // class.
    const ::BackgroundData& BackgroundData() const { return backgroundData; }

    JSON_FIELDS(backgroundData)

private:
    ::BackgroundData backgroundData;
};

class BackgroundDatabaseAsset {
public:
    static const BackgroundDatabaseAsset& Load();  // data/backgrounds.json

    const std::vector<BackgroundDataAsset>& BackgroundDatas() const { return backgroundData; }
    // Returns null for an unknown ID, so callers must check before using it.
    const BackgroundData* GetBackgroundData(std::string_view backgroundDataID) const;  // an unknown one is logged

    JSON_FIELDS(backgroundData)

private:
    std::vector<BackgroundDataAsset> backgroundData;
};
