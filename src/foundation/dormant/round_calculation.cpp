#include "foundation/dormant/round_calculation.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace RoundCalculation {
namespace {

int Saturated(double value) {
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

int NearerBound(long long start, long long end, int value) {
    const bool nearEnd = start != end && std::nearbyint(static_cast<float>(value - start) / (end - start)) == 1;
    return Saturated(nearEnd ? end : start);
}

}  // namespace

int RoundedCalculation(int calculating, float rounded) {
    return rounded == 0 ? calculating : Saturated(std::nearbyint(calculating / rounded) * rounded);
}

int RoundedByDiapazone(int startDiapazone, int endDiapazone, int value) {
    return NearerBound(startDiapazone, endDiapazone, value);
}

int RoundedByArrayElements(std::span<const int> elements, int value, int outArray) {
    const auto found = std::ranges::find_if(elements, [value](int element) { return element >= value; });
    return found == elements.end() ? outArray : *found;
}

int RoundWithStep(int value, int changingValue, int stepAmount) {
    if (changingValue <= 0) return value;
    long long step = changingValue, end = 0;
    for (int counter = 0; end < value; end += step) {
        if (counter++ != stepAmount) continue;
        step *= 2;
        counter = 0;
    }
    return NearerBound(end - step, end, value);
}

}  // namespace RoundCalculation
