#pragma once

// The numbered steps of a new player's funnel. There is no provider to send them to.
class FtueAnalytics {
public:
    static void Send_app_launch() {}
    static void Send_launch_scene() {}
    static void Send_round_1_pass_start() {}
    static void Send_round_1_pass_complete() {}
    static void Send_round_1_dialog_dismiss() {}
    static void Send_round_2_pass_complete() {}
    static void Send_round_2_dialog_dismiss() {}
};
