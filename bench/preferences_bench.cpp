#include "bench.h"
#include "engine/system/preferences.h"

namespace {

void MeasureFlush() {
    constexpr int kKeys = 300, kFlushes = 3000;
    const bench::ScratchHome home;
    const Program program(home.Options());
    for (int i = 0; i < kKeys; ++i) Preferences::SetString(Format("key{0}", i), std::string(100, 'x'));
    Preferences::Flush();

    std::vector<double> samples;
    for (int i = 0; i < kFlushes; ++i) {
        Preferences::SetString(Format("key{0}", i % kKeys), std::string(100, 'x') + ToText(i));
        samples.push_back(bench::Milliseconds(Preferences::Flush));
    }
    bench::Report("preferences_flush_ms", bench::Percentile(samples, 0.5), "ms");
    bench::Report("preferences_flush_p99_ms", bench::Percentile(samples, 0.99), "ms");
}

const bench::Measurement flush("preferences_flush_ms", MeasureFlush);

}  // namespace
