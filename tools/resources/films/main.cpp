// Records the films of the first days from the program itself: make-films <photos> <target folder> [name…]
#include "Vantile/document/EditorModel.h"
#include "tests/speech/Reader.h"
#include "tools/resources/films/Studio.h"

#include <QGuiApplication>

#include <cmath>
#include <cstdio>

namespace {

using Side = Letters::Side;

void fonts(Studio& studio, const QString& target) {
    studio.design().photo("lake", {0, 0, 270, 480});
    studio.design().text("slow\nsummer", {135, 200},
                         {.font = "Montserrat-ExtraBold", .size = 44, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.openTool("Font");
    studio.wait(0.5);
    for (const CGPoint tile : {CGPoint{65, 620}, {325, 620}, {65, 685}, {325, 685}, {195, 685}}) {
        studio.tap(tile);
        studio.wait(0.9);
    }
    studio.cut();
}

void stickers(Studio& studio, const QString& target) {
    studio.design().photo("leaves", {0, 0, 270, 480});
    studio.film(target);
    studio.tap("Add");
    studio.wait(0.3);
    studio.tap("Sticker");
    studio.wait(0.5);
    studio.tap(CGPoint{95, 640});
    studio.wait(0.6);
    studio.tap(CGPoint{65, 570});
    studio.wait(0.6);
    const CGPoint middle = studio.placeOfElement();
    studio.drag({middle, middle + CGPoint{-70, -150}});
    // By the ring around its corner.
    const CGPoint corner = studio.placeOfElement({1, 0}) + CGPoint{12, -12}, center = studio.placeOfElement();
    std::vector<CGPoint> arc;
    const CGPoint radius = corner - center;
    for (double angle = 0; angle < 0.6; angle += 0.05)
        arc.push_back(center + CGPoint{radius.x * std::cos(angle) - radius.y * std::sin(angle),
                                       radius.x * std::sin(angle) + radius.y * std::cos(angle)});
    studio.drag(arc, 1.2);
    studio.wait(0.8);
    studio.cut();
}

// Somebody tells a story while the dog looks on.
void captions(Studio& studio, const QString& target) {
    studio.bringFilm("dog", readPassages()[4].sound);
    studio.film(target);
    studio.tap("Captions");
    studio.wait(0.6);
    studio.tap(QStringLiteral("Make captions – English"));
    studio.wait(1);
    studio.until([&] { return studio.page().subtitlesModel() != nullptr; });
    studio.wait(0.6);
    // The words pass by under the playhead, and each stands in the picture.
    studio.drag({{330, 722}, {90, 722}}, 2.5);
    studio.screen.save("film-b");
    studio.drag({{330, 722}, {90, 722}}, 2.5);
    studio.wait(0.6);
    studio.cut();
}

void masks(Studio& studio, const QString& target) {
    studio.design().ground(0xF1E3CE);
    studio.design().photo("fig", {35, 110, 200, 240});
    studio.selectElement();
    studio.film(target);
    studio.openTool("Mask");
    studio.wait(0.3);
    studio.tap(CGPoint{290, 640});
    studio.wait(0.6);
    studio.tap(CGPoint{306, 680});
    studio.wait(1);
    studio.tap(CGPoint{65, 680});
    studio.wait(1.5);
    studio.cut();
}

void marker(Studio& studio, const QString& target) {
    studio.design().ground(0x1F3B30);
    studio.design().text("over the hill", {135, 200},
                         {.font = "Montserrat-ExtraBold", .size = 34, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.openTool("Curve");
    studio.wait(0.3);
    studio.tap(CGPoint{318, 570});
    studio.wait(1);
    studio.tap(CGPoint{30, 400});
    studio.wait(0.5);
    studio.tap(CGPoint{195, 600});
    studio.wait(0.5);
    studio.screen.save("film-8");
    studio.openTool("Draw");
    studio.wait(0.6);
    studio.tap("Marker");
    studio.tap("Yellow");
    std::vector<CGPoint> wave;
    for (int x = 60; x <= 330; x += 10)
        wave.push_back({double(x), 430 + 16 * std::sin(x / 18.0)});
    studio.drag(wave, 1.6);
    studio.wait(0.8);
    studio.screen.save("film-a");
    studio.cut();
}

const std::vector<std::pair<const char*, void (*)(Studio&, const QString&)>> films{
    {"ShowFontsVideo", fonts}, {"showStickers", stickers}, {"showSubtitles", captions},
    {"ShowBlurMasks", masks},  {"bendMarker", marker},
};

} // namespace

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    if (count < 3) return std::fputs("make-films <photos> <target folder> [name…]\n", stderr), 2;
    const QStringList wanted = QGuiApplication::arguments().mid(3);
    for (const auto& [name, play] : films) {
        if (!wanted.isEmpty() && !wanted.contains(QLatin1String(name))) continue;
        Studio studio(QDir(QString::fromLocal8Bit(arguments[1])));
        play(studio, QString::fromLocal8Bit(arguments[2]) + u'/' + QLatin1String(name) + QStringLiteral(".mp4"));
        std::printf("%s\n", name);
    }
    return 0;
}
