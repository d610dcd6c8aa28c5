/*
 * Turns the JSON texts and string maps that come with offers into typed records, mostly by handing
 * them straight to the JSON reader.
 */
#include "backend/offer_records.h"

// The inherited fields have to be described here as well, or they would be missing from the JSON.
void GrantedItemInstance::Describe(JsonFields& fields) {
    ItemInstance::Describe(fields);
    fields("Annotation", Annotation)("PlayFabId", PlayFabId)("Result", Result)("UsesIncrementedBy", UsesIncrementedBy);
}

OfferCustomData OfferCustomData::Parse(std::string_view json) { return Json::Parse(json).As<OfferCustomData>(); }

std::optional<RevampedCatalogCustomData> RevampedCatalogCustomData::Parse(std::string_view json) {
    // An empty text is answered here, before the parser can throw on it.
    if (!json.empty()) return Json::Parse(json).As<std::optional<RevampedCatalogCustomData>>();
    Log::Error("Data Json for RevampedCatalogCustomData is Null:");
    return std::nullopt;
}

RevampedInstanceCustomData RevampedInstanceCustomData::Parse(const StringMap& instanceCustomData) {
    // Every value of the map is a string, so the number and the enum are read from text too.
    return Json::From(instanceCustomData).As<RevampedInstanceCustomData>();
}

RevampedInstanceExtraData RevampedInstanceExtraData::Parse(std::string_view json) {
    return Json::Parse(json).As<RevampedInstanceExtraData>();
}

OfferContainer OfferContainer::Parse(std::string_view json) { return Json::Parse(json).As<OfferContainer>(); }
