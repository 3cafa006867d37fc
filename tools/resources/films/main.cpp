// Records the films of the first days from the program itself: make-films <photos> resources/films [name…]
#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/model/CollagesDataManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/launch/OwnCatalogue.h"
#include "platform/layers/CAGradientLayer.h"
#include "tests/speech/Reader.h"
#include "tools/resources/films/Studio.h"

#include <QFile>
#include <QGuiApplication>

#include <cmath>
#include <cstdio>
#include <numbers>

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
    studio.openTool("Draw");
    studio.wait(0.6);
    studio.tap("Marker");
    studio.tap("Yellow");
    std::vector<CGPoint> wave;
    for (int x = 60; x <= 330; x += 10)
        wave.push_back({double(x), 430 + 16 * std::sin(x / 18.0)});
    studio.drag(wave, 1.6);
    studio.wait(0.8);
    studio.cut();
}

void bend(Studio& studio, const QString& target) {
    studio.design().ground(0x2A1B4A);
    studio.design().text("good morning", {135, 200},
                         {.font = "PlayfairDisplay-Black", .size = 36, .color = 0xFFDE54, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.openTool("Curve");
    studio.wait(0.3);
    studio.tap(CGPoint{318, 570});
    studio.wait(1.2);
    studio.cut();
}

void drawing(Studio& studio, const QString& target) {
    studio.design().photo("hill", {0, 0, 270, 480});
    studio.film(target);
    studio.openTool("Draw");
    studio.wait(0.6);
    studio.tap("Marker");
    studio.tap("Yellow");
    std::vector<CGPoint> wave;
    for (int x = 110; x <= 290; x += 6)
        wave.push_back({double(x), 160 + 26 * std::sin(x / 14.0)});
    studio.drag(wave, 2);
    studio.wait(0.8);
    studio.cut();
}

void cutOut(Studio& studio, const QString& target) {
    studio.design().ground(0xFF6F91);
    studio.design().photo("dog", {25, 120, 220, 220});
    studio.selectElement();
    studio.film(target);
    studio.openTool("Cut out");
    studio.until([&] { return studio.screen.shows("Remove background"); });
    studio.wait(0.6);
    studio.tap("Remove background");
    studio.until([&] { return studio.screen.shows("Restore"); });
    studio.wait(2.5);
    studio.tap("Done");
    studio.until([&] { return !studio.screen.shows("Restore"); });
    studio.wait(1.2);
    studio.cut();
}

void layers(Studio& studio, const QString& target) {
    studio.design().ground(0xF6E9D3);
    studio.design().text("behind", {135, 230},
                         {.font = "Unbounded-Black", .size = 52, .color = 0xEB432E, .side = Side::middle});
    studio.design().photo("pancakes", {70, 150, 130, 130}, {.corner = 65});
    studio.film(target);
    studio.tap("Layers");
    studio.wait(0.8);
    studio.drag({{43, 657}, {43, 590}}, 1);
    studio.wait(1.2);
    studio.tap("xmark");
    studio.wait(1);
    studio.cut();
}

void animate(Studio& studio, const QString& target) {
    studio.bringFilm("parrot", readPassages()[1].sound);
    studio.design().text("hello!", {135, 240}, {.font = "Pacifico", .size = 64, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.openTool("Animation");
    studio.wait(0.4);
    studio.tap("In");
    studio.wait(0.8);
    studio.tap(CGPoint{200, 617});
    studio.wait(1.4);
    studio.tap(CGPoint{270, 617});
    studio.wait(1.4);
    studio.cut();
}

void collage(Studio& studio, const QString& target) {
    for (const char* name : {"sunflower", "car", "sushi"})
        QFile::copy(studio.photos.filePath(QLatin1String(name) + QStringLiteral(".jpg")),
                    studio.pictures.path(QLatin1String(name) + QStringLiteral(".jpg")));
    CollagesDataManager::shared()->loadLocalCollages();
    studio.design().ground(0xFFFFFF);
    studio.film(target);
    studio.openTool("Collage");
    studio.wait(0.5);
    studio.tap("Add photos");
    studio.until([&] { return studio.screen.shows("sushi.jpg"); });
    studio.wait(0.8);
    for (const char* name : {"sunflower.jpg", "car.jpg", "sushi.jpg"})
        studio.tap(name);
    studio.tap("Add");
    // The layouts are painted on other threads.
    studio.until([tries = 0]() mutable { return ++tries > 100; });
    studio.wait(1);
    studio.tap(CGPoint{110, 250});
    studio.until([tries = 0]() mutable { return ++tries > 60; });
    studio.wait(1.5);
    studio.cut();
}

void begin(Studio& studio, const QString& target) {
    studio.screen.tap("Back");
    studio.until([&] { return studio.screen.shows("Templates"); });
    // All samples of fonts are painted.
    studio.until([tries = 0]() mutable { return ++tries > 150; });
    studio.film(target);
    studio.tap("Templates");
    studio.until([&] { return studio.screen.shows("See all"); });
    studio.until([tries = 0]() mutable { return ++tries > 100; });
    studio.wait(0.8);
    studio.tap(CGPoint{195, 420});
    studio.until([tries = 0]() mutable { return ++tries > 60; });
    studio.wait(0.8);
    studio.tap("Use this template");
    studio.until([&] { return studio.screen.shows("Layers"); });
    studio.wait(1.2);
    studio.cut();
}

void words(Studio& studio, const QString& target) {
    studio.design().photo("boats", {0, 0, 270, 480});
    studio.design().text("weekend", {135, 230}, {.font = "Unbounded-Black", .size = 36, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.openTool("Type");
    studio.wait(0.6);
    for (int i = 0; i < 7; ++i) {
        studio.screen.press(UIKey::Code::backspace);
        studio.wait(0.05);
    }
    studio.type(QStringLiteral("at the lake"));
    studio.wait(0.8);
    studio.tap("Done");
    studio.wait(1);
    studio.cut();
}

// Lights that drift behind words, and are back where they began after ten seconds.
void lights(Studio& studio, const QString& target) {
    constexpr double seconds = 10;
    const CGRect all = studio.screen.window().bounds();
    const auto ground = make<UIView>(all);
    ground->setBackgroundColor(rgb(0x14120F));
    studio.screen.window().addSubview(ground);
    struct Light {
        std::uint32_t color;
        CGPoint middle, way;
        double size;
    };
    constexpr Light lights[]{{0x6E5BFF, {60, 160}, {90, 120}, 620},
                             {0xFF6F91, {340, 360}, {-80, 140}, 560},
                             {0xF2994A, {80, 640}, {120, -90}, 520},
                             {0x2F7F86, {330, 800}, {-110, -80}, 560}};
    for (const Light& light : lights) {
        const auto layer = make<CAGradientLayer>();
        layer->setType(CAGradientLayerType::radial);
        layer->setColors({rgb(light.color).withAlphaComponent(0.75), rgb(light.color).withAlphaComponent(0.25),
                          rgb(light.color).withAlphaComponent(0)});
        layer->setStartPoint({0.5, 0.5});
        layer->setEndPoint({1, 1});
        layer->setBounds({0, 0, light.size, light.size});
        CAKeyframeAnimation drift(QStringLiteral("position"));
        for (int i = 0; i <= 40; ++i) {
            const double angle = i * std::numbers::pi / 20;
            drift.values.emplace_back(CGPoint{light.middle.x + light.way.x * std::sin(angle),
                                              light.middle.y + light.way.y * (1 - std::cos(angle)) / 2});
        }
        drift.duration = seconds;
        drift.repeatCount = 10;
        layer->add(drift, drift.keyPath());
        ground->layer()->addSublayer(layer);
    }
    studio.film(target);
    studio.wait(seconds + 0.4);
    studio.cut();
    ground->removeFromSuperview();
}

const std::vector<std::pair<const char*, void (*)(Studio&, const QString&)>> films{
    {"ShowFontsVideo", fonts},
    {"showStickers", stickers},
    {"showSubtitles", captions},
    {"ShowBlurMasks", masks},
    {"bendMarker", marker},
    {"onboardingProject1", begin},
    {"onboardingProject2", words},
    {"onboardingBackground", lights},
    {"onboardingProject4", cutOut},
    {"../tutorials/layers", layers},
    {"../tutorials/animate", animate},
    {"../tutorials/collage", collage},
    {"../tutorials/bend", bend},
    {"../tutorials/draw", drawing},
};

} // namespace

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    if (count < 3) return std::fputs("make-films <photos> <target folder> [name…]\n", stderr), 2;
    OwnCatalogue templates(QGuiApplication::applicationDirPath());
    templates.use();
    const QStringList wanted = QGuiApplication::arguments().mid(3);
    for (const auto& [name, play] : films) {
        if (!wanted.isEmpty() && !wanted.contains(QLatin1String(name))) continue;
        Studio studio(QDir(QString::fromLocal8Bit(arguments[1])));
        play(studio, QString::fromLocal8Bit(arguments[2]) + u'/' + QLatin1String(name) + QStringLiteral(".mp4"));
        std::printf("%s\n", name);
    }
    return 0;
}
