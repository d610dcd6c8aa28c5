#include "challenges/screens/progress_bar.h"

ProgressBar& ProgressBar::AddTo(SceneObject& parent, const house::Box& box) {
    Image& fill = house::AddBar(parent, box);
    fill.fillAmount = 1;
    SceneObject& line = fill.Object();
    const Vec2 inset = line.OffsetMin(), size = box.size - inset * 2;
    line.Place(size, {inset.x, 0}, anchor::Left).SetPivot(anchor::Left);

    auto& bar = line.Parent()->Add<ProgressBar>();
    bar.line = line;
    bar.xLengthMax = size.x;
    bar.SetProgressBarValue(0);
    return bar;
}

void ProgressBar::SetProgressBarValue(float progressAmount) {
    SetProgressBarLine(progressAmount);
    // Narrower than high, it would be a pointed sliver.
    if (progressAmount > 0) line->SetSize(Horizontal, std::max(progressAmount * xLengthMax, line->Size().y));
}
