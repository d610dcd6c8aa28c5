/*
 * Checks how the connection checker probes the network, keeps its answer and announces changes.
 * Two paths feed one shared state: the repeated rounds begun by StartCheckNetConnection, which
 * post "nc:internetState", and the one-off probe, which answers through its callback. The fixture
 * records the state seen at each announcement, so order and repetition both show.
 */
#include "engine/system/files.h"
#include "foundation/core/net_checker_manager.h"
#include "foundation/core/notification_manager.h"
#include "services/local_network.h"
#include "support/engine_test.h"

using services::Condition;
using services::LocalNetwork;
using testing::ElementsAre;

namespace {

class NetCheckerTest : public EngineTest {
protected:
    void Start() {
        NotificationManager::AddObserver("nc:internetState", this, [this](const Notification&) {
            announced.push_back(NetCheckerManager::InternetConnectonIsAvalible());
        });
        NetCheckerManager::StartCheckNetConnection();
    }

    bool ProbeOnce() {
        std::vector<bool> answers;
        NetCheckerManager::CheckNetUpdateWithCallbackStatic([&](bool online) { answers.push_back(online); });
        // The callback may not run inside the call; it has to come exactly once within the wait
        // and agree with the shared state.
        EXPECT_TRUE(answers.empty());
        Wait(2.1);
        EXPECT_THAT(answers, ElementsAre(NetCheckerManager::InternetConnectonIsAvalible()));
        return answers.at(0);
    }

    void WriteOwnSettings(std::string_view text) {
        Files::Write(Files::PathOf(Folder::Persistent, "services.json"), text);
    }

    std::vector<bool> announced;
};

TEST_F(NetCheckerTest, AnnouncesEachChangeOnce) {
    Start();
    EXPECT_FALSE(NetCheckerManager::InternetConnectonIsAvalible());
    Frames();
    EXPECT_THAT(announced, ElementsAre(true));

    LocalNetwork::SetCondition(Condition::Silent);
    // A silent network is reported only between 5.9 and 6.1 seconds from here, when the round's
    // probe has gone unanswered; the 13 silent seconds that follow add nothing.
    Wait(5.9);
    EXPECT_THAT(announced, ElementsAre(true));
    Wait(0.2);
    EXPECT_THAT(announced, ElementsAre(true, false));
    Wait(13);
    LocalNetwork::SetCondition(Condition::Working);
    Wait(6.1);
    EXPECT_THAT(announced, ElementsAre(true, false, true));
}

// Somebody may have asked for the state between the two probes.
TEST_F(NetCheckerTest, WhatAOneOffProbeFindsIsAnnouncedWithTheNextRound) {
    Start();
    Frames();
    LocalNetwork::SetCondition(Condition::Offline);
    EXPECT_FALSE(ProbeOnce());
    // The one-off probe has changed the state but posted nothing; the next round makes up for it.
    EXPECT_THAT(announced, ElementsAre(true));
    Wait(3);
    EXPECT_THAT(announced, ElementsAre(true, false));

    LocalNetwork::SetCondition(Condition::Working);
    EXPECT_TRUE(ProbeOnce());
    LocalNetwork::SetCondition(Condition::Offline);
    Wait(2);
    // The second false is no mistake: the one-off probe had found the network online in between,
    // unannounced, so going offline is a change again.
    EXPECT_THAT(announced, ElementsAre(true, false, false));
}

TEST_F(NetCheckerTest, ASlowAnswerIsOnlineAndAnErrorIsNot) {
    LocalNetwork::SetCondition("probe", Condition::Slow);
    EXPECT_TRUE(ProbeOnce());
    LocalNetwork::SetCondition(Condition::Error);
    EXPECT_FALSE(ProbeOnce());
}

TEST_F(NetCheckerTest, AsksThePlayersOwnAddressAndAcceptsOnly200) {
    WriteOwnSettings(R"({"probe":{"address":"https://own.example/"}})");
    // The built-in network does not answer for this address, so false shows that the player's
    // setting has replaced the default one.
    EXPECT_FALSE(ProbeOnce());
    for (const int status : {204, 200, 301}) {
        Http::SetTransport([status](const HttpRequest& request, const HttpReply& reply) {
            EXPECT_EQ(request.method, HttpMethod::Head);
            EXPECT_EQ(request.url, "https://own.example/");
            reply({.status = status});
        });
        EXPECT_EQ(ProbeOnce(), status == 200);
    }
}

TEST_F(NetCheckerTest, FaultySettingsOfThePlayersAreIgnored) {
    // The probe entry should be an object but is plain text, so the default address is used and
    // one error is logged.
    WriteOwnSettings(R"({"probe":"https://own.example/"})");
    EXPECT_TRUE(ProbeOnce());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

}  // namespace
