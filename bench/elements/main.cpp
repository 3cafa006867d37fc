/*
 * Times three jobs of the editor's canvas and reports each figure beside the number it should stay
 * under. The first two build a page of preview views over picture files, lay it out, take a
 * snapshot of its layers and pass that to a LayerDisplay, so they time the whole way from a
 * changed view to an updated display. The third, typing, is called from main but lives elsewhere.
 * The picture files go through FileManager, so its root has to be set before the first sticker is
 * made. The result of benchResult() becomes the exit code.
 */
#include "PellamFoundation/Rects.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "animated-image/ZqImageEncoder.h"
#include "bench/elements/Typing.h"
#include "bench/support/Bench.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"

#include <QGuiApplication>
#include <QPainter>
#include <QTemporaryDir>

#include <algorithm>
#include <chrono>
#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

// Measures a single run, so that a caller can keep each figure and sort them afterwards. The
// steady clock is used because it does not jump when the system time is set.
double once(const std::function<void()>& work) {
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

// The canvas of a phone, at the two pixels a point of its screen.
constexpr CGRect canvas(0, 0, 390, 693);
constexpr double screenScale = 2;

// The number picks the colours and turns the gradient, so pictures with different numbers look
// different. Number 13 gives the hues 17 (377 modulo 360) and 137 and a turn of 78 degrees; the
// numbers 0 to 59 go through 0 to 354 degrees.
QImage disc(int size, int number) {
    QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    QConicalGradient colors(size / 2.0, size / 2.0, number * 6);
    colors.setColorAt(0, QColor::fromHsv(number * 29 % 360, 200, 240));
    colors.setColorAt(1, QColor::fromHsv((number * 29 + 120) % 360, 200, 200));
    painter.setBrush(colors);
    painter.setPen(Qt::NoPen);
    painter.drawEllipse(QRectF(4, 4, size - 8, size - 8));
    return image;
}

// The bytes are written to the document directory first, and the item then refers to them by name
// and folder. Every element needs a name of its own, or it would share a file with another.
Ref<EditorPreviewModel> sticker(const QByteArray& file, const QString& name) {
    const QUrl folder = FileManager::documentDirectory();
    FileManager::write(file, appendingPathComponent(folder, name));
    const auto item = Sticker::withPicture(StickerKind::photo, name, folder);
    return make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(), CGRect());
}

Ref<PreviewRenderView> show(const Ref<EditorPreviewModel>& element, const CGRect& frame, UIView& page) {
    const auto view = make<PreviewRenderView>(element);
    view->setFrame(frame);
    page.addSubview(view);
    return view;
}

// Five columns 70 points apart, and rows 100 points apart. The division is one of whole numbers,
// so number 7 lands in column 2 of row 1, at 150, 110. Elements larger than these steps overlap
// their neighbours, which gives the display something to blend.
CGRect place(int number, double size) {
    return {10 + number % 5 * 70.0, 10 + number / 5 * 100.0, size, size};
}

// The same drag runs twice, once with a new display for every frame and once with one display that
// is kept. A plain painter that draws equal pictures at equal places gives the measure for both.
void dragAmongThirtyElements() {
    const auto page = make<UIView>(canvas);
    std::vector<QImage> pictures;
    for (int i = 0; i < 30; ++i) {
        pictures.push_back(disc(600, i));
        show(sticker(pngData(make<CGImage>(pictures.back())), u"%1.png"_s.arg(i)), place(i, 150), *page);
    }
    // The page holds nothing but the thirty views, in the order they were added, so index 15 is
    // the element in the first column of the fourth row, with others below and above it.
    const Ref<UIView> moving = page->subviews()[15];
    constexpr int frames = 20;
    const auto drag = [&](LayerDisplay* display) {
        for (int frame = 0; frame < frames; ++frame) {
            // 0.7 points are 1.4 pixels at this scale, so the element mostly comes to lie between
            // whole pixels.
            moving->setCenter({moving->center().x + 0.7, moving->center().y});
            page->layoutIfNeeded();
            const LayerTree tree = snapshot(*page->layer());
            // Without a display of the caller's, a temporary one does each update and can carry
            // nothing over from the frame before.
            display ? display->update(tree, 0, screenScale) : LayerDisplay().update(tree, 0, screenScale);
        }
    };
    LayerDisplay display;
    const double anew = milliseconds([&] { drag(nullptr); }) / frames;
    // The first update of the kept display, which has nothing to build on yet, is part of this
    // mean of twenty frames.
    const double shown = milliseconds([&] { drag(&display); }) / frames;

    QImage target(int(canvas.size.width * screenScale), int(canvas.size.height * screenScale),
                  QImage::Format_ARGB32_Premultiplied);
    const double plain =
        milliseconds([&] {
            for (int frame = 0; frame < frames; ++frame) {
                target.fill(0);
                QPainter painter(&target);
                painter.setRenderHint(QPainter::SmoothPixmapTransform);
                painter.scale(screenScale, screenScale);
                for (int i = 0; i < 30; ++i) {
                    const CGRect at = place(i, 150);
                    // A picture of 600 pixels goes to 150 points, which are 300 pixels, so the
                    // painter scales smoothly as well.
                    painter.drawImage(QRectF(at.minX(), at.minY(), at.width(), at.height()), pictures[std::size_t(i)]);
                }
            }
        }) /
        frames;
    std::printf("canvas frame %.2f ms, all of it anew %.2f ms, plain painter %.2f ms\n", shown, anew, plain);
    // Reported as a ratio, since a slow machine slows both sides.
    report("a canvas frame, one of 30 elements dragged / plain painter calls", shown / plain, 1.5, "x");
}

// Sixty frames a sticker, thirty pictures a second.
void playElevenStickers() {
    ZqImageEncoder file(ZqImageType::webp);
    for (int frame = 0; frame < 60; ++frame)
        file.addImage(make<UIImage>(make<CGImage>(disc(512, frame))), 1 / 30.0);
    // Encoded once; the eleven stickers get equal bytes under different names.
    const QByteArray bytes = file.encode();
    std::vector<Ref<EditorPreviewModel>> elements;
    for (int i = 0; i < 11; ++i)
        elements.push_back(sticker(bytes, u"%1.webp"_s.arg(i)));

    const auto page = make<UIView>(canvas);
    std::vector<Ref<PreviewRenderView>> views;
    std::vector<double> opening, playing;
    // Only what show() does before it returns is timed here. Doubling the number spreads the
    // stickers over the places 0, 2, 4 and so on to 20.
    for (int i = 0; i < 11; ++i)
        opening.push_back(once([&] { views.push_back(show(elements[std::size_t(i)], place(i * 2, 130), *page)); }));
    const auto isPlaying = [](const auto& view) { return !view->contentLayer->animationKeys().empty(); };
    // The rest of the opening arrives by way of events. The playing must not be timed before every
    // view has its animation, or the first pictures would come out too cheap.
    while (!std::ranges::all_of(views, isPlaying))
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);

    LayerDisplay display;
    for (int frame = 0; frame < 60; ++frame) {
        playing.push_back(once([&] {
            for (const auto& view : views) {
                view->currentTime = CMTime(frame, 30);
                view->updateForCurrentTime();
            }
            page->layoutIfNeeded();
            display.update(snapshot(*page->layer()), 0, screenScale);
        }));
    }
    // After sorting, front and back are the shortest and the longest time, and index 30 of the
    // sixty is the upper of the two middle ones, so a single slow picture does not decide the
    // result.
    std::ranges::sort(opening);
    std::ranges::sort(playing);
    std::printf("opening a moving sticker took %.1f to %.1f ms, a picture %.1f to %.1f ms\n", opening.front(),
                opening.back(), playing.front(), playing.back());
    report("the main loop's part of opening a moving sticker", opening.front(), 16, "ms");
    // At thirty pictures a second, one of them has about 33 ms.
    report("a picture while eleven stickers of 60 frames play, 30 a second", playing[30], 33, "ms");
}

} // namespace

int main(int count, char** arguments) {
    // Qt chooses its platform while the application object is constructed, so the variable has to
    // be set before that. An unset DISPLAY counts as empty too.
    if (qEnvironmentVariableIsEmpty("DISPLAY")) qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(count, arguments);
    // The folder is removed with its contents when main returns, so the pictures of a run do not
    // pile up.
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    dragAmongThirtyElements();
    playElevenStickers();
    typeIntoALongText();
    return benchResult();
}
