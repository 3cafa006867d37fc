/*
 * Takes three screenshots of the app and joins them into one transparent image with rounded
 * windows. Each shot starts a Studio of its own, taps its way to the wanted screen and ends in
 * take(), which lets the screen come to rest before it grabs the window. takePictures() then puts
 * the editor on top across the full width, with the templates and the timeline side by side below
 * it.
 */
#include "tools/resources/films/pictures.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "tests/speech/Reader.h"
#include "tools/resources/films/Studio.h"

#include <QPainter>
#include <QPainterPath>

namespace {

// Of the picture, in pixels; of the windows on it, as people would have them.
constexpr int wide = 1800, gap = 24;
constexpr double corner = 22;
constexpr CGSize large{1120, 630}, small{900, 506};

QImage take(Studio& studio, int width) {
    studio.wait(1);
    studio.settle();
    // The scale is the wanted width over that of the window: 1800 / 1120, about 1.61, for the
    // large one and 888 / 900 for the small ones.
    return studio.screen.picture(width / studio.screen.window().bounds().width());
}

void showTemplates(Studio& studio) {
    studio.screen.tap("Back");
    studio.until([&] { return studio.screen.shows("Templates"); });
    studio.screen.tap("Templates");
    studio.until([&] { return studio.screen.shows("See all"); });
    studio.settle();
}

// A template that has just been taken, and all fonts for its words.
QImage takeEditor(const QDir& photos) {
    Studio studio(photos, large);
    showTemplates(studio);
    studio.screen.tap(studio.placeOfTemplate());
    studio.screen.tap("Use this template");
    studio.until([&] { return studio.screen.shows("Layers"); });
    studio.screen.tap("Layers");
    studio.wait(1);
    studio.screen.tap(studio.placeOnPage({0.5, 0.7}));
    return take(studio, wide);
}

QImage takeTemplates(const QDir& photos) {
    Studio studio(photos, small);
    showTemplates(studio);
    return take(studio, (wide - gap) / 2);
}

QImage takeTimeline(const QDir& photos) {
    Studio studio(photos, small);
    constexpr QSize size(1280, 720);
    // Passages 1 and 4 are used below without a check, so there have to be at least five.
    const auto sounds = readPassages();
    studio.bringFilm("boats", sounds[1].sound, size);
    QStringList clips;
    for (const char* photo : {"mountains", "forest", "kite"})
        clips.append(studio.makeFilm(QString::fromLatin1(photo), sounds[4].sound, size));
    studio.screen.tap("Add photo or video");
    for (const QString& clip : clips) {
        studio.until([&] { return studio.screen.shows(clip); });
        studio.screen.tap(clip);
    }
    studio.screen.tap("Add");
    // What the editor presents has to be closed before the sticker and the words are added.
    studio.until([&] { return !studio.editor()->presentedViewController(); });
    const auto stay = [](ItemAdditionalInfo& element, double seconds) {
        element.startTime = CMTime::zero;
        // Counted in 600ths of a second, so 7 seconds become 4200.
        element.endTime = CMTime::fromSeconds(seconds, 600);
        element.timeInitialized = true;
    };
    stay(studio.design().sticker("Garden", "butterfly.png", {410, 60}, 60), 7);
    stay(studio.design().text("the long\nway home", {240, 130},
                              {.font = "Unbounded-Black", .size = 48, .side = Letters::Side::middle}),
         12);
    studio.selectElement();
    return take(studio, (wide - gap) / 2);
}

} // namespace

void takePictures(const QDir& photos, const QString& target) {
    const QImage editor = takeEditor(photos), templates = takeTemplates(photos), timeline = takeTimeline(photos);
    QImage all(wide, editor.height() + gap + templates.height(), QImage::Format_ARGB32_Premultiplied);
    all.fill(Qt::transparent);
    QPainter painter(&all);
    painter.setRenderHint(QPainter::Antialiasing);
    const auto put = [&](const QImage& window, int x, int y) {
        QPainterPath shape;
        shape.addRoundedRect(QRectF(QPointF(x, y), window.size()), corner, corner);
        // A picture in a brush starts at the painter's origin, not at the shape. Unless it is
        // moved along, a window further down would be filled with the wrong part of itself.
        QBrush brush(window);
        brush.setTransform(QTransform::fromTranslate(x, y));
        painter.fillPath(shape, brush);
    };
    put(editor, 0, 0);
    put(templates, 0, editor.height() + gap);
    // Set from the right edge: 1800 - 888 = 912, which is the 888 of the templates plus the gap of
    // 24.
    put(timeline, wide - timeline.width(), editor.height() + gap);
    painter.end();
    all.save(target);
}
