/*
 * Keeps a short history of CPM values in the preferences, as JSON text, and averages the newest of
 * them. Nothing is held in memory: each query reads the stored text again, and AddDataToCPMList
 * updates the highest value and then the list.
 */
#include "engagement/dormant/ad_revenue.h"

#include "engine/system/preferences.h"
#include "foundation/logging/log_channels.h"

namespace {

constexpr int kKeptValues = 10;

// A key that isn't stored yields an empty list or 0, so the callers need no case for the first
// use.
template <class T>
T Stored(const char* key) {
    T value{};
    if (Preferences::HasKey(key)) Guard(key, [&] { value = Json::Parse(Preferences::GetString(key)).As<T>(); });
    return value;
}

}  // namespace

std::vector<double> AdCPMData::LoadSPMList() { return Stored<std::vector<double>>(Key_CPM_List); }
double AdCPMData::LoadHighestCPM() { return Stored<double>(key_HighestCPM); }

void AdCPMData::SaveCPMList(const std::vector<double>& CPMList) {
    Preferences::SetString(Key_CPM_List, Json::From(CPMList).Dump());
}

void AdCPMData::SaveHighestCPM(double value) {
    // Before the first save the highest reads as 0, so only a value above 0 is ever stored.
    if (value > LoadHighestCPM()) Preferences::SetString(key_HighestCPM, Json(value).Dump());
}

void AdCPMData::AddDataToCPMList(double value) {
    SaveHighestCPM(value);
    std::vector<double> values = LoadSPMList();
    values.push_back(value);
    // Drops from the front, where the oldest are: with 11 values, the first goes.
    if (std::ssize(values) > kKeptValues) values.erase(values.begin(), values.end() - kKeptValues);
    SaveCPMList(values);
}

// As ten values are kept at most, a larger n is never reached.
bool AdCPMData::CanSendAvarage(int n) { return std::ssize(LoadSPMList()) >= n; }

double AdCPMData::GetAverage(int n) {
    const std::vector<double> values = LoadSPMList();
    double sum = 0;
    // Counts back from the newest. With 2, 4 and 6 stored and n = 5, the result is 12 / 5 = 2.4.
    for (int i = 1; i <= n && i <= std::ssize(values); ++i) sum += values[values.size() - i];
    return n > 0 ? sum / n : 0;
}

// Adds to the same stored list that the averages read.
void AdCPMData::DebugTestCall() {
    for (int i = 0; i < 2; ++i) AddDataToCPMList(Random::Cosmetic().Fraction());
}

void AdHighValueTrack::SetAdHighValue(double revenue) {
    ServiceLogCommand::Instance().AddLog("Log Ad Revenue value  : " + ToText(revenue));
}
