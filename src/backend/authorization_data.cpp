/*
 * Keeps the custom ID in memory and in the preferences alike, loading it on construction and
 * storing it whenever it is set.
 */
#include "backend/authorization_data.h"

#include "engine/system/preferences.h"
#include "foundation/logging/log_channels.h"

AuthorizationData::AuthorizationData() {
    SetCustomID(Preferences::GetString(kCustomIDKey));
    // Masked, so that the full ID stays out of the log.
    AuthorizationLogCommponent::Instance().AddLog("Custom ID in start", MaskedCustomID());
}

void AuthorizationData::SetCustomID(std::string value) {
    _customID = std::move(value);
    if (_customID.empty()) return Preferences::DeleteKey(kCustomIDKey);
    Preferences::SetString(kCustomIDKey, _customID);
    Preferences::Flush();
}
