#include "PellamFoundation/Rects.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "bench/support/Bench.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "tests/canvas/CanvasScreen.h"

#include <QGuiApplication>
#include <QPainter>
#include <QTemporaryDir>

#include <cstdio>

namespace {

constexpr double scale = 2;

// The same pictures in their places, and nothing else.
double plainPainter(const CanvasScreen& screen, const QImage& background) {
    QImage target(780, 1688, QImage::Format_ARGB32_Premultiplied);
    return milliseconds([&] {
        target.fill(Qt::black);
        QPainter painter(&target);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        painter.scale(scale, scale);
        painter.translate(15, 90);
        painter.drawImage(QRectF(0, 0, 360, 640), background);
        for (const auto& view : screen.canvas->previews.get()) {
            const CGRect frame = scaled(view->model->normFrame, 360, 640);
            painter.drawImage(QRectF(frame.minX(), frame.minY(), frame.width(), frame.height()),
                              view->realtimePreviewImage()->cgImage()->pixels());
        }
    });
}

// A finger that drags one of 30 stickers over a photo, from the touch to the finished picture.
void dragAmongThirtyElements() {
    CanvasScreen screen;
    const QImage background = CanvasScreen::landscape();
    screen.setBackground(background);
    for (int i = 0; i < 30; ++i)
        screen.add(CanvasScreen::ring(), {50.0 + i % 5 * 65, 60.0 + double(i / 5) * 104}, 110);
    screen.wait(1);
    const double painter = plainPainter(screen, background);

    LayerDisplay display;
    const auto show = [&](LayerDisplay& on) {
        on.update(snapshot(*screen.window().layer()), screen.clock().mediaTime(), scale);
    };
    show(display);
    const CGPoint start = CanvasScreen::at(180, 268);
    double time = screen.clock().mediaTime(), way = 0;
    const auto move = [&](UITouch::Phase phase) {
        const CGPoint finger{start.x + 60 * std::sin(way), start.y + way * 3};
        screen.window().sendTouches({{1, phase, finger}}, time += 0.016);
        way += 0.05;
    };
    move(UITouch::Phase::began);
    constexpr int frames = 20;
    const double dragged = milliseconds([&] {
                               for (int frame = 0; frame < frames; ++frame) {
                                   move(UITouch::Phase::moved);
                                   show(display);
                               }
                           }) /
                           frames;
    const double whole = milliseconds([&] {
        move(UITouch::Phase::moved);
        LayerDisplay anew;
        show(anew);
    });
    const double hand = milliseconds([&] {
                            for (int frame = 0; frame < frames; ++frame)
                                move(UITouch::Phase::moved);
                        }) /
                        frames;
    move(UITouch::Phase::ended);
    std::printf("a frame %.2f ms, of the whole screen %.2f ms, without its picture %.3f ms, plain painter %.2f ms\n",
                dragged, whole, hand, painter);
    report("dragging one of 30 elements / painting their pictures", dragged / painter, 1.5, "x");
}

} // namespace

int main(int count, char** arguments) {
    // Needs no display.
    if (qEnvironmentVariableIsEmpty("DISPLAY")) qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(count, arguments);
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    dragAmongThirtyElements();
    return benchResult();
}
