#pragma once

#include "engine/core.h"
#include "engine/draw/sprite.h"
#include "engine/system/json.h"

enum class CrownAssetType { Popup, Table, SeasonIco, Crown };

// The names of one season's pictures.
struct CrownSeasonBundle {
    std::vector<std::string> crownSprites;  // the lowest crown first
    std::string crownTablePanelImage, popupCrownImage, seasonsInfoPanelImage, activeSeasonsInfoPanelImage;
    JSON_FIELDS(crownSprites, crownTablePanelImage, popupCrownImage, seasonsInfoPanelImage, activeSeasonsInfoPanelImage)
};

struct CrownSeasonAsset {
    std::string assetName;  // a season key
    CrownSeasonBundle crownSeasonBundle;
    JSON_FIELDS(assetName, crownSeasonBundle)
};

struct CrownItemAsset {
    std::string assetName;          // a layout variant
    std::string progressCrownItem;  // a template
    JSON_FIELDS(assetName, progressCrownItem)
};

// The art of the crown seasons. What isn't there is given as none.
struct CrownScrollAsset {
    static const CrownScrollAsset& Get();
    // "winter" of "winter_2026".
    static std::string_view SeasonKey(std::string_view seasonId) { return seasonId.substr(0, seasonId.find('_')); }

    // Chooses the active season's art. Until then, that of the first season is shown.
    void InitAssets() const;
    void ChooseBundle(std::string_view seasonId) const;

    // Of the chosen season. A level past the top gives the top crown, one below 0 none.
    Sprite GetSeasonAsset(CrownAssetType type) const;
    Sprite GetCrownSpriteBylevel(int level) const;
    int GetCrownCount() const { return static_cast<int>(Bundle().crownSprites.size()); }
    Sprite GetTopItem() const { return GetCrownSpriteBylevel(GetCrownCount() - 1); }
    Sprite GetCrownTableImage() const { return Bundle().crownTablePanelImage; }
    Sprite GetCrownPopupImage() const { return Bundle().popupCrownImage; }
    Sprite GetCrownSeasonImage() const { return Bundle().seasonsInfoPanelImage; }

    // Of any season.
    Sprite GetCrownSeasonImagebyId(std::string_view key) const;
    Sprite GetActiveCrownSeasonImagebyId(std::string_view key) const;
    Sprite GetSeasonCrownSpriteBylevel(int level, std::string_view seasonId) const;

    // The names of templates.
    std::string GetCrownScrollItem(bool isSeasonScroll) const;
    const std::string& GetSeasonItem() const { return seasonItem; }

    std::string seasonItem;
    std::vector<CrownItemAsset> progressCrownItems;
    std::vector<CrownSeasonAsset> crownSeasonAssets;
    JSON_FIELDS(seasonItem, progressCrownItems, crownSeasonAssets)

private:
    const CrownSeasonBundle& Bundle() const;
    const CrownSeasonBundle* FirstBundleOf(std::string_view key) const;
    const CrownSeasonBundle* LastBundleOf(std::string_view key) const;

    static inline Global<std::optional<CrownSeasonBundle>> bundleAsset;
};

// Makes the image beside it show the current season's art.
class CrownIconAssetLoader : public Component {
public:
    explicit CrownIconAssetLoader(CrownAssetType type) : crownAssetType(type) {}
    void OnCreated() override;

private:
    CrownAssetType crownAssetType;
};
