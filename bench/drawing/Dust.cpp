/*
 * Measures the frames of a page that turns to dust. A plain picture is given to a DustEffectLayer,
 * and a test clock then moves on by a sixtieth of a second per frame until the layer has no
 * sublayers left. The middle of the frame times is reported.
 */
#include "bench/drawing/Dust.h"

#include "DustEffect/DustEffectLayer.h"
#include "bench/support/Bench.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "tests/support/TestClock.h"

#include <algorithm>
#include <chrono>
#include <vector>

namespace {

// At scale 2 these are the 780 by 1312 pixels of the picture below.
constexpr CGRect page{0, 90, 390, 656};
constexpr double scale = 2;

// Sorts a copy only as far as needed. Of four times it takes the third smallest; there has to be
// at least one.
double middle(std::vector<double> times) {
    std::ranges::nth_element(times, times.begin() + std::ptrdiff_t(times.size() / 2));
    return times[times.size() / 2];
}

} // namespace

// From the beat of the clock to the finished picture, over the whole time that a page takes to go.
void blowAPageAway() {
    QImage pixels(780, 1312, QImage::Format_ARGB32_Premultiplied);
    pixels.fill(qRgb(200, 120, 60));
    TestClock clock;
    const auto root = make<CALayer>();
    root->setFrame({0, 0, 390, 844});
    root->beginShowing([] {});
    const auto dust = make<DustEffectLayer>();
    dust->setFrame(root->bounds());
    root->addSublayer(dust);
    dust->addItem(make<UIImage>(make<CGImage>(pixels), scale), page);
    LayerDisplay display;
    std::vector<double> frames;
    const auto now = [] { return std::chrono::steady_clock::now(); };
    while (!dust->sublayers().empty()) {
        const auto begin = now();
        // Within the measured time, so work done on the beat of the clock counts towards the
        // frame.
        clock.advance(1.0 / 60);
        display.update(snapshot(*root), clock.mediaTime(), scale);
        frames.push_back(std::chrono::duration<double, std::milli>(now() - begin).count());
    }
    root->endShowing();
    report("a frame of a page that turns to dust", middle(frames), 16.7, "ms");
}
