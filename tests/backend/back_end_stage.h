#pragma once

#include "backend/play_fab_data_store.h"
#include "backend/play_fab_manager.h"
#include "engine/system/http.h"
#include "stage/stage.h"

// The back-end manager and the real cloud, with a wire between them on which a test can listen and meddle. Unlike the
// direct line it takes its time, so an answer can be lost after the cloud has done the work. A request goes by its
// name, a script by that of its function.
class BackEndStage : public Stage {
protected:
    using Manager = PlayFabManager;
    using Store = PlayFabDataStore;

    BackEndStage();

    // Another run without any scene, after a kill.
    void Kill();
    // These return once the line is quiet.
    void LogIn();
    void SyncNow();
    void Settle();

    // The bodies, or a script's parameters, oldest first.
    Json::List Sent(const std::string& name) const;
    // Data, inventory, balances and statistics of the account with that custom id, by default the device's.
    Json InCloud(std::string customId = {});
    static int StatisticIn(const Json& account, std::string_view name);
    static int GemsIn(const Json& account) { return account["UserVirtualCurrency"]["GM"].As<int>(); }
    static std::string DataIn(const Json& account, std::string_view key) {
        return account["UserData"][key]["Value"].ToText();
    }

    std::map<std::string, Json> forgedAnswers;  // in the place of the data, or of what a script returned
    std::set<std::string> lostAnswers;
    std::set<std::string> lostRequests;  // never reach the cloud; one of each name

private:
    void Carry(const HttpRequest& request, const HttpReply& reply);

    std::vector<std::pair<std::string, Json>> _sent;
    int _underWay = 0;
};
