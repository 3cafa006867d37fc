/*
 * Runs the drawing measurements and holds two of its own, on a canvas of thirty overlapping
 * elements. The first moves one element and compares the layers with plain QPainter calls, then
 * with a display that is kept between frames, and finally times the snapshots alone. The second
 * renders an animated page with one thread and with eight. Both build their layers from the same
 * list of elements, and a snapshot of the layers is what gets drawn.
 */
#include "bench/drawing/Dust.h"
#include "bench/drawing/Filters.h"
#include "bench/drawing/PhotoEditing.h"
#include "bench/drawing/RoomFrames.h"
#include "bench/support/Bench.h"
#include "platform/layers/CALayer.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/layers/draw.h"

#include <QPainter>

#include <atomic>
#include <cmath>
#include <numbers>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

// A page of 1080 x 1920 in the middle of the screen, as the canvas shows it: 780 x 1387 pixels.
constexpr double pageWidth = 1080, pageHeight = 1920;
constexpr QSize screen(780, 1688);
// 780 / 1080 is about 0.72, which turns the height of 1920 into 1387 pixels.
constexpr double zoom = screen.width() / pageWidth;

Ref<CGImage> picture(int width, int height, int seed) {
    QImage image(width, height, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // A circle of 0.48 times the width around the middle; the pixels outside are clear.
            const bool isInside = std::hypot(x - width / 2.0, y - height / 2.0) < width * 0.48;
            image.setPixel(x, y, isInside ? qRgb(x * seed % 256, y * 255 / height, seed * 8) : 0);
        }
    }
    return make<CGImage>(image);
}

struct Element {
    Ref<CGImage> image;
    CGPoint middle;
    double width;
    double angle;
};

// Five columns and six rows, closer together than the elements are wide, so they overlap. Number
// 17 has its middle at 540, 1100, is 500 wide and turned by 0.2.
std::vector<Element> elements() {
    std::vector<Element> result;
    for (int i = 0; i < 30; ++i) {
        result.push_back(
            {picture(600, 600, i + 3), {150.0 + i % 5 * 195, 200.0 + i / 5 * 300}, 380.0 + i % 3 * 60, i % 4 * 0.2});
    }
    return result;
}

Ref<CALayer> layer(const Element& element) {
    const auto result = make<CALayer>();
    result->setBounds({0, 0, element.width, element.width});
    // The position of a layer is its middle as long as the anchor point is left alone, so the turn
    // goes around the middle too.
    result->setPosition(element.middle);
    result->setTransform(CATransform3D::rotation(element.angle, 0, 0, 1));
    result->setContents(element.image);
    return result;
}

Ref<CALayer> page(const std::vector<Element>& elements, const Ref<CGImage>& background) {
    const auto page = make<CALayer>();
    page->setBounds({0, 0, pageWidth, pageHeight});
    page->setContents(background);
    for (const Element& element : elements)
        page->addSublayer(layer(element));
    return page;
}

void dragAmongThirtyElements() {
    std::vector<Element> all = elements();
    const auto background = picture(1080, 1920, 1);
    const auto canvas = page(all, background);
    // Has 15 elements below it and 14 above, so a change touches both sides.
    const Ref<CALayer> moving = canvas->sublayers()[15];
    QImage target(screen, QImage::Format_ARGB32_Premultiplied);
    // The screen shows about 2337 points of height, 417 more than the page has. Half of that lies
    // above the page, so the region starts at about -209.
    const CGRect region(0, -(screen.height() / zoom - pageHeight) / 2, pageWidth, screen.height() / zoom);
    CGPoint place = moving->position();

    const double ours = milliseconds([&] {
                            for (int frame = 0; frame < 10; ++frame) {
                                place.x += 1.7;
                                moving->setPosition(place);
                                draw(snapshot(*canvas), 0, target, zoom, region);
                            }
                        }) /
                        10;

    // The same picture by hand: the same element moves by the same step, with the same zoom and
    // region.
    const double painter =
        milliseconds([&] {
            for (int frame = 0; frame < 10; ++frame) {
                all[15].middle.x += 1.7;
                // The page has clear parts, where the last frame would otherwise shine through.
                target.fill(0);
                QPainter painter(&target);
                painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
                painter.scale(zoom, zoom);
                painter.translate(-region.minX(), -region.minY());
                painter.drawImage(QRectF(0, 0, pageWidth, pageHeight), background->pixels());
                for (const Element& element : all) {
                    painter.save();
                    painter.translate(element.middle.x, element.middle.y);
                    // QPainter counts in degrees, the layers in radians: 0.2 becomes about 11.5.
                    painter.rotate(element.angle * 180 / std::numbers::pi);
                    painter.drawImage(QRectF(-element.width / 2, -element.width / 2, element.width, element.width),
                                      element.image->pixels());
                    painter.restore();
                }
            }
        }) /
        10;
    std::printf("canvas frame %.2f ms, plain painter %.2f ms\n", ours, painter);
    report("a canvas frame, one of 30 elements moving / plain painter calls", ours / painter, 1.5, "x");

    // Lives through all frames, so it can compare each one with the last.
    LayerDisplay display;
    const double shown = milliseconds([&] {
                             for (int frame = 0; frame < 10; ++frame) {
                                 place.x += 1.7;
                                 moving->setPosition(place);
                                 display.update(snapshot(*canvas), 0, zoom);
                             }
                         }) /
                         10;
    report("the same on a display, which repaints what changed", shown / painter, 0.5, "x");

    constexpr int rounds = 1000;
    const double snapshots = milliseconds([&] {
        for (int i = 0; i < rounds; ++i) {
            place.x += 0.01;
            moving->setPosition(place);
            (void)snapshot(*canvas);
        }
    });
    // Milliseconds for a thousand rounds, turned into microseconds for one: 12 ms in total are 12
    // us each.
    report("a snapshot after one element moved", snapshots * 1000 / rounds, 20, "us");
}

void filmOnAllCores() {
    const auto film = page(elements(), picture(1080, 1920, 1));
    for (const auto& element : film->sublayers()) {
        if (element == film->sublayers()[3]) element->setShadowOpacity(0.8);
    }
    for (std::size_t i = 0; i < 8; ++i) {
        CABasicAnimation turn(u"transform.rotation.z"_s);
        // A begin time of plain zero means "now" to Core Animation, so this constant stands for
        // the start of the film.
        turn.beginTime = AVCoreAnimationBeginTimeAtZero;
        // The film has 240 frames at 30 a second, so its eight seconds lie within the animation.
        turn.duration = 10;
        turn.toValue = 6.28;
        film->sublayers()[i * 3]->add(turn, QString());
    }
    // Taken once, before the threads start. They only read it, and each paints into an image of
    // its own.
    const LayerTree tree = snapshot(*film);
    const auto frames = [&](int threadCount) {
        std::atomic<int> next = 0;
        std::vector<std::thread> threads;
        for (int i = 0; i < threadCount; ++i) {
            threads.emplace_back([&] {
                QImage frame(int(pageWidth), int(pageHeight), QImage::Format_ARGB32_Premultiplied);
                // The atomic counter gives each frame to just one thread, and faster threads take
                // more of them. A thread ends when it draws a number from 240 on.
                for (int number; (number = next++) < 240;)
                    draw(tree, number / 30.0, frame, 1, {0, 0, pageWidth, pageHeight});
            });
        }
        // The threads use the counter by reference, so they have to end before it goes.
        for (auto& thread : threads)
            thread.join();
    };
    const double one = milliseconds([&] { frames(1); }, 1), eight = milliseconds([&] { frames(8); }, 3);
    std::printf("240 frames: one core %.0f ms, eight %.0f ms\n", one, eight);
    // Perfect sharing would give 8. The time for starting the threads and making their images
    // counts too.
    reportAtLeast("240 frames of one tree, one core / eight", one / eight, 5, "x");
}

} // namespace

int main() {
    dragAmongThirtyElements();
    filmOnAllCores();
    measureRoom();
    measureFilters();
    measurePhotoEditing();
    blowAPageAway();
    return benchResult();
}
