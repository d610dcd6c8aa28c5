#pragma once

#include "ui/house/pieces.h"

// A bar whose width shows a ratio. It doesn't stop at 1.
class ProgressBar : public Component {
public:
    // On a stock track of that size, which is its object.
    static ProgressBar& AddTo(SceneObject& parent, const house::Box& box);

    void SetProgressBarValue(float progressAmount);
    void SetProgressBarValue(float currentValue, float threshold) { SetProgressBarValue(currentValue / threshold); }
    void SetProgressBarLine(float progressAmount) { line->SetActive(progressAmount > 0); }

    Ref<SceneObject> line;
    float xLengthMax = 740;
};
