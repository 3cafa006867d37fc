/*
 * Times masking with a brush and cutting out a subject, both on a generated photo of 12
 * megapixels. Strokes go through a MaskableView on a driven screen, where the finger's move and
 * the new picture are timed apart. The cut-out calls the vision functions directly, and the mask
 * that the first one finds is the input of the second. Single runs are timed by once and summed up
 * by middle, as a stroke can't be repeated unchanged.
 */
#include "MaskableView/MaskableView.h"
#include "bench/support/Bench.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/vision/SubjectMask.h"
#include "tests/support/ScreenDriver.h"

#include <QGuiApplication>
#include <QPainter>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <vector>

namespace {

constexpr double scale = 2;

// Of a single run: the next one would find nothing to do.
double once(const std::function<void()>& work) {
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

// Others may disturb some of them.
double middle(std::vector<double> times) {
    // Works on its own copy, so the caller's order stays. Of 60 times it takes the one at index
    // 30, the upper of the two in the middle. The list mustn't be empty.
    std::ranges::nth_element(times, times.begin() + std::ptrdiff_t(times.size() / 2));
    return times[times.size() / 2];
}

// 12 megapixels, with a bright thing in the middle and much that is fine.
QImage photo() {
    QImage image(3000, 4000, QImage::Format_RGB32);
    for (int y = 0; y < image.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x) {
            // The edge waves between 940 and 1060 pixels from the centre, so the outline isn't a
            // plain circle.
            const bool isInside = std::hypot(x - 1500, y - 2100) < 1000 + 60 * std::sin(x * 0.02);
            // Between 0 and 22, which keeps every colour below 256. The sum stays under 450
            // million and fits an int.
            const int grain = (x * 7919 + y * 104729) % 23;
            row[x] = isInside ? qRgb(200 + grain, 60 + x % 40, 30) : qRgb(60, 90 + grain, 70 + y % 30);
        }
    }
    return image;
}

void strokes(const QImage& picture) {
    ScreenDriver screen;
    // The view has the photo's proportions, 3 to 4, so one point is about 7.7 pixels of the mask.
    const auto view = make<MaskableView>(CGRect(0, 172, 390, 520));
    screen.window().addSubview(view);
    view->setShowBlurImage(false);
    view->setHighResOriginalImage(make<UIImage>(make<CGImage>(picture)));
    QImage mask(picture.size(), QImage::Format_Grayscale8);
    mask.fill(255);
    view->setMask(make<CGImage>(mask));
    // Comes after setMask, since it takes the view's current mask as the reference.
    view->setSmartReferenceMask(view->currentMask());
    view->maskingAvailable = true;
    screen.wait(0.1);
    LayerDisplay display;
    const auto show = [&] { display.update(snapshot(*screen.window().layer()), screen.clock().mediaTime(), scale); };
    // The first picture is made outside the timing.
    show();
    double slowest = 0;
    for (const auto kind : MaskableView::brushKinds) {
        for (const double size : {50.0, 120.0}) {
            view->brushKind = kind;
            view->setBrushSize(size);
            view->setBrushStrength(0.5);
            CGPoint finger{100, 300};
            screen.touchDown(finger);
            std::vector<double> moving, painting;
            for (int i = 0; i < 60; ++i) {
                // A zigzag that gains 10 points across and 6 down every four moves. After 60 moves
                // the finger is at 250, 390, still inside the view.
                finger = finger + CGPoint{i % 2 ? 9.0 : -4.0, i % 4 < 2 ? 12.0 : -9.0};
                moving.push_back(once([&] { screen.moveTo(finger); }));
                painting.push_back(once(show));
            }
            screen.touchUp();
            const double stamping = middle(moving), showing = middle(painting);
            std::printf("%-6s brush of %3.0f: %5.2f ms on the main loop, then %5.2f ms to the picture\n",
                        MaskableView::title(kind).toUtf8().constData(), size, stamping, showing);
            // Keeps the worst pair of brush and size, so a quick brush can't hide a slow one.
            slowest = std::max(slowest, stamping + showing);
        }
    }
    report("a brush on 12 megapixels, from the finger to the picture", slowest, 16.7, "ms");
}

void cutOuts(const QImage& picture) {
    const auto image = make<CGImage>(picture);
    Ref<CGImage> mask;
    const double looking = milliseconds([&] { mask = subjectMask(image); }, 3);
    report("finding the subject of 12 megapixels", looking / 1000, 1.5, "s");
    // Without a subject there is nothing to cut out, and this report is left out.
    if (mask) report("the cut-out at full size", milliseconds([&] { (void)cutOut(image, mask); }, 3) / 1000, 1, "s");
}

} // namespace

int main(int count, char** arguments) {
    // Needs no display.
    if (qEnvironmentVariableIsEmpty("DISPLAY")) qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(count, arguments);
    const QImage picture = photo();
    strokes(picture);
    cutOuts(picture);
    return benchResult();
}
