#pragma once

#include <span>

// Exact halves go to the even side. Without a step to round to, a value stays as it is.
namespace RoundCalculation {

// To a multiple of `rounded`.
int RoundedCalculation(int calculating, float rounded);
// The end for a value within less than half the range's width of it; for any other, the start.
int RoundedByDiapazone(int startDiapazone, int endDiapazone, int value);
// The first element that isn't below the value.
int RoundedByArrayElements(std::span<const int> elements, int value, int outArray);
// To a rung of a ladder whose steps begin `changingValue` wide; `stepAmount` keep the width, then one doubles it.
int RoundWithStep(int value, int changingValue, int stepAmount);

}  // namespace RoundCalculation
