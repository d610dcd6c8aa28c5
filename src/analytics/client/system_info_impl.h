/*
 * Defines the interface for platform questions, with one implementation for Android and one for
 * running without a device. The base class supplies neutral answers, so a platform overrides just
 * what it can tell, apart from the few methods that have no default. It also holds the state that
 * doesn't depend on the platform: the last reachability and the recent errors.
 */
#pragma once

#include <deque>

#include "analytics/system_info_manager.h"

namespace Ombrix {

// The answers of one platform.
class SystemInfoManager::SystemInfoImpl : public Trackable {
public:
    // Subscribes to the log, so errors are collected from the moment an implementation exists.
    SystemInfoImpl();

    virtual std::string locale() const = 0;
    virtual DeviceType deviceType() const = 0;
    virtual std::string bundleVersion() const = 0;
    virtual std::string bundleIdentifier() const = 0;
    virtual std::string advertisingIdentifier() const { return {}; }
    virtual std::string vendorIdentifier() const { return {}; }
    virtual bool IsAmazonStore() const { return false; }
    virtual bool IsGoogleStore() const { return false; }
    virtual bool IsIPhoneStore() const { return false; }
    virtual bool IsBuildWebGL() const { return false; }
    virtual bool IsBuildAndroid() const { return false; }
    virtual bool IsBuildIOS() const { return false; }
    virtual bool CanOpenApp(std::string_view /*appIdentifer*/) const { return false; }
    // By default a platform counts as reachable, whatever lastReachabilty says; the Android
    // override is the one that looks at it.
    virtual bool IsReachable() const { return true; }
    virtual std::string PlatformIdentifer() const { return "Editor"; }
    virtual float ApiLevel() const { return 0; }
    virtual std::string ClipboardContents() const;
    virtual void SetClipboardContents(const std::string& text);

    void onReachabilityUpdated(const std::string& value);  // throws for a text that names no Reachability

    // Changed by onReachabilityUpdated, which compares each report with it to drop repeats.
    Reachability lastReachabilty = Reachability::Unknown;
    std::deque<std::string> m_loggedStatements;  // the last ten errors

private:
    void RememberError(const LogEntry& entry);
};

// Takes its answers from the Android device, with the store decided by a single check that the
// other store answers build on.
class SystemInfoManager::SystemInfoAndroid : public SystemInfoImpl {
public:
    std::string locale() const override;
    DeviceType deviceType() const override;
    std::string bundleVersion() const override;
    std::string bundleIdentifier() const override;
    std::string advertisingIdentifier() const override;
    bool IsAmazonStore() const override;
    // There is no third case: a package that isn't from Amazon counts as Google's, and
    // PlatformIdentifer follows with "goog".
    bool IsGoogleStore() const override { return !IsAmazonStore(); }
    bool IsBuildAndroid() const override { return true; }
    bool IsReachable() const override;
    std::string PlatformIdentifer() const override { return IsGoogleStore() ? "goog" : "amzn"; }
    float ApiLevel() const override;
    // Reading gives an empty text here, while SetClipboardContents is inherited and still writes
    // to the system clipboard.
    std::string ClipboardContents() const override { return {}; }
};

// For a platform without a device behind it.
class SystemInfoManager::SystemInfoDummy : public SystemInfoImpl {
public:
    std::string locale() const override { return "en-us"; }
    DeviceType deviceType() const override { return DeviceType::Desktop; }
    std::string bundleVersion() const override;
    std::string bundleIdentifier() const override { return "com.ombrix.hearts"; }
};

}  // namespace Ombrix
