#include "tournament/crowns/crown_scroll_asset.h"

#include "analytics/variable_manager.h"
#include "engine/system/assets.h"
#include "engine/ui/image.h"
#include "tournament/tournament_season.h"

namespace {

Sprite CrownOf(const CrownSeasonBundle& bundle, int level) {
    if (level < 0 || bundle.crownSprites.empty()) return {};
    return bundle.crownSprites[std::min<std::size_t>(level, bundle.crownSprites.size() - 1)];
}

}  // namespace

const CrownScrollAsset& CrownScrollAsset::Get() { return Assets::Load<CrownScrollAsset>("CrownAssets"); }

void CrownScrollAsset::InitAssets() const { ChooseBundle(Tournament::TournamentSeason::GetSeasonId().value_or("")); }

void CrownScrollAsset::ChooseBundle(std::string_view seasonId) const {
    if (seasonId.empty()) return bundleAsset->reset();
    if (const CrownSeasonBundle* bundle = LastBundleOf(SeasonKey(seasonId))) bundleAsset = *bundle;
}

const CrownSeasonBundle& CrownScrollAsset::Bundle() const {
    return *bundleAsset ? **bundleAsset : crownSeasonAssets.at(0).crownSeasonBundle;
}

const CrownSeasonBundle* CrownScrollAsset::FirstBundleOf(std::string_view key) const {
    for (const CrownSeasonAsset& season : crownSeasonAssets)
        if (season.assetName == key) return &season.crownSeasonBundle;
    return nullptr;
}

const CrownSeasonBundle* CrownScrollAsset::LastBundleOf(std::string_view key) const {
    const CrownSeasonBundle* found = nullptr;
    for (const CrownSeasonAsset& season : crownSeasonAssets)
        if (season.assetName == key) found = &season.crownSeasonBundle;
    return found;
}

Sprite CrownScrollAsset::GetSeasonAsset(CrownAssetType type) const {
    switch (type) {
        case CrownAssetType::Popup: return GetCrownPopupImage();
        case CrownAssetType::Table: return GetCrownTableImage();
        case CrownAssetType::SeasonIco: return GetCrownSeasonImage();
        case CrownAssetType::Crown: return GetTopItem();
    }
    return {};
}

Sprite CrownScrollAsset::GetCrownSpriteBylevel(int level) const { return CrownOf(Bundle(), level); }

Sprite CrownScrollAsset::GetCrownSeasonImagebyId(std::string_view key) const {
    const CrownSeasonBundle* bundle = FirstBundleOf(key);
    return bundle ? bundle->seasonsInfoPanelImage : Sprite();
}

Sprite CrownScrollAsset::GetActiveCrownSeasonImagebyId(std::string_view key) const {
    const CrownSeasonBundle* bundle = FirstBundleOf(key);
    return bundle ? bundle->activeSeasonsInfoPanelImage : Sprite();
}

Sprite CrownScrollAsset::GetSeasonCrownSpriteBylevel(int level, std::string_view seasonId) const {
    const CrownSeasonBundle* bundle = LastBundleOf(SeasonKey(seasonId));
    return bundle ? CrownOf(*bundle, level) : Sprite();
}

std::string CrownScrollAsset::GetCrownScrollItem(bool isSeasonScroll) const {
    if (isSeasonScroll) return progressCrownItems.at(0).progressCrownItem;
    std::string variant = VariableManager::GetVariable("alternativeLeaderboardScreenID", "Default");
    if (variant.empty()) variant = "Default";
    std::string found;
    for (const CrownItemAsset& item : progressCrownItems)
        if (item.assetName == variant) found = item.progressCrownItem;
    return found;
}

void CrownIconAssetLoader::OnCreated() {
    Object().Get<Image>()->sprite = CrownScrollAsset::Get().GetSeasonAsset(crownAssetType);
}
