#pragma once

#include <vector>

// The last ten prices per thousand ads, and the highest ever, kept on this device.
class AdCPMData {
public:
    static constexpr const char* Key_CPM_List = "CPM_List";
    static constexpr const char* key_HighestCPM = "HighestCPM";

    static void AddDataToCPMList(double value);
    static double GetHighestInt_CPM() { return LoadHighestCPM(); }
    static bool CanSendAvarage(int n);
    static double GetAverage(int n);  // missing values count as 0
    static double GetTrailing1Int_CPM() { return GetAverage(1); }
    static double GetTrailing5Int_CPM() { return GetAverage(5); }
    static double GetTrailing10Int_CPM() { return GetAverage(10); }
    static void DebugTestCall();

private:
    static std::vector<double> LoadSPMList();  // oldest first
    static void SaveCPMList(const std::vector<double>& CPMList);
    static double LoadHighestCPM();
    static void SaveHighestCPM(double value);  // if it is
};

struct AdHighValueTrack {
    static constexpr float RPM40 = 0.04f, RPM80 = 0.08f;

    static void SetAdHighValue(double revenue);
};
