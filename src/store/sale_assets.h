#pragma once

#include "engine/draw/sprite.h"
#include "engine/system/json.h"

struct ItemInstance;

struct SceneAssetData {
    const std::string& AssetName() const { return assetName; }
    const std::string& AssetObject() const { return assetObject; }
    Sprite GetAssetSprite() const { return assetObject; }

    std::string assetName;
    std::string assetObject;  // the name of a drawing
    JSON_FIELDS(assetName, assetObject)
};

// Pictures by names that come from outside. An unknown name gives none, and logs nothing.
struct NamedPictures {
    static Sprite GetAsset(std::string_view assetName, const std::vector<SceneAssetData>& list);
    Sprite GetAsset(std::string_view assetName) const { return GetAsset(assetName, assetList); }
    Sprite GetAssetSprite(std::string_view assetID) const { return GetAsset(assetID); }

    std::vector<SceneAssetData> assetList;
};

// The icons of goods by their ids in the catalog, "GM" for gems, and those of the first three ranks.
struct GameAssetConfig : NamedPictures {
    static const GameAssetConfig& Get();
    JSON_FIELDS(assetList)
};

struct SaleTemplateAsset {
    std::string offerType, templateName;
    void Describe(JsonFields& fields);
};

// The pictures of bundles and offers, and the templates that show an offer. A template that isn't there is "".
struct RevampedSaleAssets : NamedPictures {
    enum class TemplateType { LobbyCard, StoreCard, Popper, FullScreen };
    using TemplateList = std::vector<SaleTemplateAsset>;

    static const RevampedSaleAssets& Get();

    static std::string GetTemplateIdByInstance(const ItemInstance& offer);
    static std::string GetSaleTemplate(std::string_view name, const TemplateList& templates);
    std::string GetSaleTemplateByName(std::string_view name, TemplateType type) const;
    std::string GetLobbyCardTemplate(const ItemInstance& offer) const;
    std::string GetStoreCardTemplate(const ItemInstance& offer) const;
    std::string GetPopperTemplate(const ItemInstance& offer) const;
    std::string GetFullScrenDialogTemplate(const ItemInstance& offer) const;

    TemplateList saleLobbyTemplateAsset, salePopperTemplateAsset, saleStoreTemplateAsset, saleFullScreenTemplateAsset;
    JSON_FIELDS(assetList, saleLobbyTemplateAsset, salePopperTemplateAsset, saleStoreTemplateAsset,
                saleFullScreenTemplateAsset)
};
