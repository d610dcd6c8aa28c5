#pragma once

#include "foundation/core/app_controller.h"
#include "foundation/logging/log_managers.h"

// A feature's trace for the debug console: `ServiceLogCommand::Instance().AddLog("offer shown", offer)`.
// The data is anything that Json writes. Outside debug mode nothing is written or converted.
class LogChannel {
public:
    virtual ~LogChannel() = default;
    virtual bool ShowInDebugLog() const { return false; }  // whether entries go to the console too
    virtual EnumFeatureType FeatureType() const = 0;

    template <class Data = Json>
    void AddLog(std::string_view msg, const Data& msgData = {}) const {
        AddLogMessage({"LOG\n", msg}, msgData);
    }
    template <class CloudScriptRequest>
    void SendingRequest(const CloudScriptRequest& request) const {
        AddLogMessage({"Send Request\nSending request [", request.FunctionName, "]\n"}, request.FunctionParameter);
    }
    template <class Data = Json>
    void RequestResponse(std::string_view requestName, const Data& msgData = {}) const {
        AddLogMessage({"Request Response\nResponse from request [", requestName, "]\n"}, msgData);
    }
    template <class Data = Json>
    void RequestError(std::string_view requestName, std::string_view error, const Data& msgData = {}) const {
        AddLogMessage({"Request Error [", requestName, "]\n", error}, msgData);
    }
    template <class Data = Json>
    void ErrorInLogic(std::string_view msg, const Data& msgData = {}) const {
        AddLogMessage({"Logic Error:\n", msg}, msgData);
    }

private:
    using Pieces = std::initializer_list<std::string_view>;

    template <class Data>
    void AddLogMessage(Pieces text, const Data& data) const {
        if (AppController::IsDebug()) Write(text, Json::From(data, {.enumNames = true}));
    }
    void Write(Pieces text, const Json& data) const;
};

template <class TClass>
class LogicLogCommponent : public LogChannel, public SingleToneClass<TClass> {};

struct GamePlayLogCommand : LogicLogCommponent<GamePlayLogCommand> {
    EnumFeatureType FeatureType() const override { return EnumFeatureType::gamePlay; }
};

struct StatisticLogCommand : LogicLogCommponent<StatisticLogCommand> {
    EnumFeatureType FeatureType() const override { return EnumFeatureType::statistic; }
};

struct ServiceLogCommand : LogicLogCommponent<ServiceLogCommand> {
    EnumFeatureType FeatureType() const override { return EnumFeatureType::service; }
};

inline const LogChannel& ServiceLog() { return ServiceLogCommand::Instance(); }

struct AuthorizationLogCommponent : LogicLogCommponent<AuthorizationLogCommponent> {
    EnumFeatureType FeatureType() const override { return EnumFeatureType::authorization; }
};

inline const LogChannel& AuthorizationLog() { return AuthorizationLogCommponent::Instance(); }

struct AppsFlyerLogCommand : LogicLogCommponent<AppsFlyerLogCommand> {
    EnumFeatureType FeatureType() const override { return EnumFeatureType::appsFlyer; }
};

struct DDNAAnalyticLogCommand : LogicLogCommponent<DDNAAnalyticLogCommand> {
    EnumFeatureType FeatureType() const override { return EnumFeatureType::ddnaAnalytic; }
};

struct OmbrixLogCommand : LogicLogCommponent<OmbrixLogCommand> {
    EnumFeatureType FeatureType() const override { return EnumFeatureType::ombrixAnalytic; }
};

struct SubscriptionLogicCommand : LogicLogCommponent<SubscriptionLogicCommand> {
    bool ShowInDebugLog() const override { return true; }
    EnumFeatureType FeatureType() const override { return EnumFeatureType::subscriptions; }
};

struct AdLogCommand : LogicLogCommponent<AdLogCommand> {
    EnumFeatureType FeatureType() const override { return EnumFeatureType::AdLog; }
};
