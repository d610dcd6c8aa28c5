/*
 * Writes texts that depend on space, time or the build. The countdown compares a fixed finish time
 * with the clock in each frame, so slow or skipped frames don't make it drift, and it touches its
 * label only when the shown second changes or the end is reached.
 */
#include "ui/widgets/labels.h"

#include "analytics/system_info_manager.h"
#include "engine/ui/label.h"

void SetTextOnOneLine(Label& label, std::string_view text, float size) {
    label.SetText(text);
    label.format.fit = TextFit::Overflow;
    label.format.size = size;
    // Measured anew at each call, since the size changes in between. The lower bound of 1 keeps an
    // empty text from dividing by zero.
    const auto share = [&] {
        return std::min(1.0f, label.Object().Size().x / std::max(1.0f, label.PreferredSize().x));
    };
    // At size 40, a text twice too wide gets 30, not 20. It is then still 1.5 times too wide, and
    // the scale below squeezes it to about 0.67.
    label.format.size = std::ceil(size * std::max(share(), 0.75f));
    label.Object().SetScale(share(), 1);
}

void CountdownTimer::SetTimeRemaining(Duration remaining) {
    finishTime = Clock::UtcNow() + remaining;
    disableUpdate = false;
}

void CountdownTimer::OnFrame() {
    if (disableUpdate) return;
    const Duration remaining = timeRemaining();
    // The end switches the updates off, so "Ready" is written once.
    disableUpdate = remaining <= Duration::zero();
    const std::int64_t seconds = std::chrono::floor<std::chrono::seconds>(remaining).count();
    if (!disableUpdate && std::exchange(lastValue, seconds) == seconds) return;
    if (countLabelPro) countLabelPro->SetText(disableUpdate ? "Ready" : TextFor(seconds));
}

std::string CountdownTimer::TextFor(std::int64_t seconds) const {
    const std::int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    if (hours == 0 && isLessHourPattern) return Format(formatTimePatternLessHour, minutes, seconds % 60);
    if (days == 0) return Format(formatTimePatternDefault, hours, minutes % 60, seconds % 60);
    // 90000 seconds are 25 hours, shown as 1 day and 1 hour.
    return Format(formatTimePatternDayHour, days, hours % 24);
}

void CoinRewardLabel::SetAmount(std::int64_t amount) { coinLabel->SetText(std::to_string(amount)); }

std::string BundleVersionLabel::GetVersion() const {
    return "VERSION: " + versionPrefixText + Ombrix::SystemInfoManager::BundleVersion();
}

void BundleVersionLabel::OnFirstFrame() {
    if (const auto label = Object().Get<Label>()) label->SetText(GetVersion());
}
