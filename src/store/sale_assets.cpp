#include "store/sale_assets.h"

#include "backend/offer_records.h"
#include "engine/system/assets.h"

Sprite NamedPictures::GetAsset(std::string_view assetName, const std::vector<SceneAssetData>& list) {
    for (const SceneAssetData& asset : list)
        if (asset.AssetName() == assetName) return asset.GetAssetSprite();
    return {};
}

const GameAssetConfig& GameAssetConfig::Get() { return Assets::Load<GameAssetConfig>("GameAssetConfig"); }

void SaleTemplateAsset::Describe(JsonFields& fields) { fields("offerType", offerType)("template", templateName); }

const RevampedSaleAssets& RevampedSaleAssets::Get() { return Assets::Load<RevampedSaleAssets>("RevampedSaleAssets"); }

std::string RevampedSaleAssets::GetTemplateIdByInstance(const ItemInstance& offer) {
    const std::string extraData = RevampedInstanceCustomData::Parse(offer.CustomData).extraData;
    return extraData.empty() ? "" : RevampedInstanceExtraData::Parse(extraData).prefabId;
}

std::string RevampedSaleAssets::GetSaleTemplate(std::string_view name, const TemplateList& templates) {
    for (const SaleTemplateAsset& asset : templates)
        if (asset.offerType == name) return asset.templateName;
    return {};
}

std::string RevampedSaleAssets::GetSaleTemplateByName(std::string_view name, TemplateType type) const {
    const TemplateList* const byType[] = {&saleLobbyTemplateAsset, &saleStoreTemplateAsset, &salePopperTemplateAsset,
                                          &saleFullScreenTemplateAsset};
    return name.empty() ? "" : GetSaleTemplate(name, *byType[static_cast<int>(type)]);
}

std::string RevampedSaleAssets::GetLobbyCardTemplate(const ItemInstance& offer) const {
    return GetSaleTemplateByName(GetTemplateIdByInstance(offer), TemplateType::LobbyCard);
}

std::string RevampedSaleAssets::GetStoreCardTemplate(const ItemInstance& offer) const {
    return GetSaleTemplateByName(GetTemplateIdByInstance(offer), TemplateType::StoreCard);
}

std::string RevampedSaleAssets::GetPopperTemplate(const ItemInstance& offer) const {
    return GetSaleTemplateByName(GetTemplateIdByInstance(offer), TemplateType::Popper);
}

std::string RevampedSaleAssets::GetFullScrenDialogTemplate(const ItemInstance& offer) const {
    return GetSaleTemplateByName(GetTemplateIdByInstance(offer), TemplateType::FullScreen);
}
