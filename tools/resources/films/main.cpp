// Records the films of the first run and of the lessons from the program itself; `make` beside this file calls it:
// make-films <photos> <folder> <name>, and without them it lists all names.
#include "PellamFoundation/HexColors.h"
#include "Vantile/catalogue/model/CollagesDataManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/launch/OwnCatalogue.h"
#include "Vantile/layers/LayerView.h"
#include "platform/layers/CAGradientLayer.h"
#include "tests/speech/Reader.h"
#include "tools/resources/films/Studio.h"
#include "tools/resources/films/pictures.h"

#include <QFile>
#include <QGuiApplication>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>
#include <string_view>

using namespace Qt::StringLiterals;

namespace {

using Side = Letters::Side;

// The last font is the one the text begins with, so the end of the film fits its beginning.
void fonts(Studio& studio, const QString& target) {
    studio.design().photo("lake", {0, 0, 270, 270});
    studio.design().text("slow\nsummer", {135, 115},
                         {.font = "Montserrat-ExtraBold", .size = 44, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    for (const char* font : {"Marck Script", "Yeseva One", "Lobster", "Amatic Bold", "Montserrat ExtraBold"}) {
        studio.click(font);
        studio.wait(0.9);
    }
    studio.cut();
}

void stickers(Studio& studio, const QString& target) {
    studio.design().photo("leaves", {0, 0, 270, 270});
    studio.film(target);
    studio.click("Sticker");
    studio.wait(0.4);
    studio.click("Garden");
    studio.wait(0.4);
    // The sticker is now the newest element, and `placeOfElement()` refers to it from here on.
    studio.click("Garden/butterfly.png");
    studio.wait(0.6);
    const CGPoint middle = studio.placeOfElement();
    studio.drag({middle, middle + CGPoint{-80, -120}});
    // By the ring around its corner.
    const CGPoint corner = studio.placeOfElement({1, 0}) + CGPoint{12, -12}, center = studio.placeOfElement();
    // Turns the corner around the centre at an unchanged distance. As y goes down, a growing angle
    // runs clockwise: a radius of {60, -60} is about {81, -24} at 0.5. Both points were read after
    // the first drag, which had moved the sticker.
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
    // Bringing in the film happens before the recording, so nothing of it is seen.
    studio.bringFilm("dog", readPassages()[4].sound);
    studio.film(target);
    studio.click("Captions");
    studio.wait(0.6);
    studio.click(u"Make captions – English"_s);
    studio.wait(1);
    // The work on the captions is left out, apart from the second waited before.
    studio.until([&] { return studio.page().subtitlesModel() != nullptr; });
    studio.wait(0.6);
    // Where the playhead goes, the words stand in the picture.
    for (const char* word : {"might", "made", "itself"}) {
        // Words are found by their text, so these three have to occur in the captions made from
        // the passage.
        studio.click(word);
        studio.wait(0.5);
    }
    studio.cut();
}

void masks(Studio& studio, const QString& target) {
    studio.design().ground(0xF1E3CE);
    // Smaller than the page, so the ground shows around it.
    studio.design().photo("fig", {25, 20, 220, 230});
    studio.selectElement();
    studio.film(target);
    studio.click("Mask");
    studio.wait(0.3);
    studio.click("Scribbles");
    studio.wait(0.6);
    studio.click("Scribbles/crown.png");
    studio.wait(1);
    studio.click("Scribbles/heart.png");
    studio.wait(1.5);
    studio.cut();
}

void marker(Studio& studio, const QString& target) {
    studio.design().ground(0x1F3B30);
    studio.design().text("over the hill", {135, 135},
                         {.font = "Montserrat-ExtraBold", .size = 34, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.click("Curve");
    studio.wait(0.3);
    studio.click("Circle");
    studio.wait(1);
    // Lets go of the text before the drawing begins.
    studio.click(Studio::besidePage);
    studio.wait(0.3);
    studio.click("Drawing");
    studio.wait(0.4);
    studio.click("Marker");
    studio.click("Yellow");
    // A wave across the page from 0.15 to 0.85, swinging by 0.03 of its height around 0.62. The
    // sine covers 0.7 × 24 = 16.8 radians, a little more than two and a half waves. All points are
    // ready before the pen touches the page.
    std::vector<CGPoint> wave;
    for (double x = 0.15; x <= 0.85; x += 0.01)
        wave.push_back(studio.placeOnPage({x, 0.62 + 0.03 * std::sin(x * 24)}));
    studio.drag(wave, 1.6);
    studio.wait(0.5);
    studio.click("Done");
    studio.wait(0.8);
    studio.cut();
}

void bend(Studio& studio, const QString& target) {
    studio.design().ground(0x2A1B4A);
    studio.design().text("good morning", {135, 145},
                         {.font = "PlayfairDisplay-Black", .size = 36, .color = 0xFFDE54, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.click("Curve");
    studio.wait(0.4);
    studio.click("Circle");
    // The knob is looked up next by the label "Circle (25)", so the slider has to show that value
    // by now.
    studio.wait(0.8);
    // The slider below its value.
    const CGPoint knob = studio.screen.placeOf("Circle (25)") + CGPoint{44, 28};
    // Right, far to the left and back to where it began, so the curve ends as it started. Halfway
    // through the three seconds the pointer is on the second stretch, at 25 left of the knob.
    studio.drag({knob, knob + CGPoint{70, 0}, knob - CGPoint{120, 0}, knob}, 3);
    studio.wait(0.8);
    studio.cut();
}

void drawing(Studio& studio, const QString& target) {
    studio.design().photo("hill", {0, 0, 270, 270});
    studio.film(target);
    studio.click("Drawing");
    studio.wait(0.4);
    // A heart in one stroke, from the notch around and back close to it. The height is subtracted
    // because y goes down: at angle 0 it is 6, which gives 0.33 of the page, and at π it is -16,
    // which gives 0.66, the tip. Across, it reaches from 0.24 to 0.76.
    std::vector<CGPoint> heart;
    for (double angle = 0; angle < 2 * std::numbers::pi; angle += 0.1) {
        const double height = 13 * std::cos(angle) - 5 * std::cos(2 * angle) - 2 * std::cos(3 * angle);
        heart.push_back(studio.placeOnPage({0.5 + 0.26 * std::pow(std::sin(angle), 3), 0.42 - height * 0.015}));
    }
    studio.drag(heart, 2.4);
    studio.wait(0.5);
    studio.click("Done");
    studio.wait(0.8);
    studio.cut();
}

void cutOut(Studio& studio, const QString& target) {
    studio.design().ground(0xFF6F91);
    studio.design().photo("dog", {25, 25, 220, 220});
    studio.selectElement();
    studio.film(target);
    studio.click("Cut out");
    // Each wait for words on the screen leaves the work before them out of the film.
    studio.until([&] { return studio.screen.shows("Remove background"); });
    studio.wait(0.6);
    studio.click("Remove background");
    // "Restore" serves as the sign for both ends: it appears once the background is gone, and it
    // disappears when "Done" has closed the tool.
    studio.until([&] { return studio.screen.shows("Restore"); });
    studio.wait(2.5);
    studio.click("Done");
    studio.until([&] { return !studio.screen.shows("Restore"); });
    studio.wait(1.2);
    studio.cut();
}

void layers(Studio& studio, const QString& target) {
    studio.design().ground(0xF6E9D3);
    studio.design().text("behind", {135, 153},
                         {.font = "Unbounded-Black", .size = 52, .color = 0xEB432E, .side = Side::middle});
    // Comes after the text and so lies over it, which is what the drag in the list changes. A
    // corner of 65 on a side of 130 makes it a circle.
    studio.design().photo("pancakes", {70, 70, 130, 130}, {.corner = 65});
    studio.film(target);
    studio.click("Layers");
    studio.wait(0.8);
    // By the dots at its left.
    const UIView& list = *studio.editor()->layerView;
    // The distance across is taken from the left edge of the list in the window, the height from
    // the label of the row.
    const CGPoint row{list.convertTo(nullptr, list.bounds()).minX() + 18, studio.screen.placeOf("behind").y};
    studio.drag({row, row - CGPoint{0, 60}}, 1);
    studio.wait(1.2);
    studio.cut();
}

void animate(Studio& studio, const QString& target) {
    studio.bringFilm("parrot", readPassages()[1].sound);
    // Added after the film was brought in, so the text is the newest element and the one that gets
    // selected.
    studio.design().text("hello!", {180, 165}, {.font = "Pacifico", .size = 72, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.click("Animation");
    studio.wait(0.6);
    studio.click("From the left");
    studio.wait(1.4);
    studio.click("From below");
    studio.wait(1.4);
    studio.cut();
}

void collage(Studio& studio, const QString& target) {
    // The photos have to be among the person's pictures before "Add photos" can offer them.
    for (const char* name : {"sunflower", "car", "sushi"})
        QFile::copy(studio.photos.filePath(QLatin1String(name) + u".jpg"_s),
                    studio.pictures.path(QLatin1String(name) + u".jpg"_s));
    CollagesDataManager::shared()->loadLocalCollages();
    studio.design().ground(0xFFFFFF);
    studio.film(target);
    studio.click("Collage");
    studio.wait(0.5);
    studio.click("Add photos");
    studio.until([&] { return studio.screen.shows("sushi.jpg"); });
    studio.wait(0.8);
    for (const char* name : {"sunflower.jpg", "car.jpg", "sushi.jpg"})
        studio.click(name);
    studio.click("Add");
    // The names of the photos are gone when the choice is closed, but the pictures may still be
    // loading, so both are waited for.
    studio.until([&] { return !studio.screen.shows("sushi.jpg") && !studio.screen.shows("Loading"); });
    // Lets other threads finish painting without time in the film.
    studio.settle();
    studio.wait(1);
    studio.click("Layout 2, photos: 3");
    studio.until([&] { return studio.screen.shows("Shuffle"); });
    studio.settle();
    studio.wait(1.5);
    studio.cut();
}

void begin(Studio& studio, const QString& target) {
    // Tapped through `screen`, because there is no pointer before `film()`. From here until the
    // template opens there is no page, and `studio.page()` would throw.
    studio.screen.tap("Back");
    studio.until([&] { return studio.screen.shows("Templates"); });
    studio.film(target);
    studio.click("Templates");
    studio.until([&] { return studio.screen.shows("See all"); });
    studio.settle();
    studio.wait(0.8);
    studio.click(studio.placeOfTemplate());
    studio.settle();
    studio.wait(0.8);
    studio.click("Use this template");
    // "Layers" belongs to the editor, so its appearance shows that the template has been opened.
    studio.until([&] { return studio.screen.shows("Layers"); });
    studio.wait(1.2);
    studio.cut();
}

void words(Studio& studio, const QString& target) {
    studio.design().photo("boats", {0, 0, 270, 270});
    studio.design().text("weekend", {135, 145}, {.font = "Unbounded-Black", .size = 36, .side = Side::middle});
    studio.selectElement();
    studio.film(target);
    studio.click("Type");
    studio.wait(0.6);
    // One for each letter of "weekend", so the new words start from an empty text.
    for (int i = 0; i < 7; ++i) {
        studio.screen.press(UIKey::Code::backspace);
        studio.wait(0.05);
    }
    studio.type(u"at the lake"_s);
    studio.wait(0.8);
    studio.click(Studio::besidePage);
    studio.wait(1);
    studio.cut();
}

// Lights that drift behind words, and are back where they began after ten seconds.
void lights(Studio& studio, const QString& target) {
    constexpr double seconds = 10;
    const CGRect all = studio.screen.window().bounds();
    const auto ground = make<UIView>(all);
    ground->setBackgroundColor(rgb(0x14120F));
    // Lies over the whole window, editor and all, so only the lights are filmed.
    studio.screen.window().addSubview(ground);
    // All measures are parts of the window's.
    struct Light {
        std::uint32_t color;
        CGPoint middle, way;
        double size;
    };
    constexpr Light lights[]{{0x6E5BFF, {0.25, 0.15}, {0.12, 0.2}, 1.1},
                             {0xFF6F91, {0.8, 0.3}, {-0.12, 0.3}, 1},
                             {0xF2994A, {0.2, 0.9}, {0.14, -0.2}, 0.9},
                             {0x2F7F86, {0.7, 1}, {-0.14, -0.2}, 1}};
    for (const Light& light : lights) {
        const auto layer = make<CAGradientLayer>();
        layer->setType(CAGradientLayerType::radial);
        // Fades to nothing at the rim, so that the lights blend into the ground without an edge.
        layer->setColors({rgb(light.color).withAlphaComponent(0.75), rgb(light.color).withAlphaComponent(0.25),
                          rgb(light.color).withAlphaComponent(0)});
        layer->setStartPoint({0.5, 0.5});
        layer->setEndPoint({1, 1});
        // Taken from the width for both sides, so that the lights stay round in a window that
        // isn't square.
        const double size = light.size * all.width();
        layer->setBounds({0, 0, size, size});
        CAKeyframeAnimation drift(u"position"_s);
        // The 41 values run from 0 to a full turn, so the last place is the first one again. In a
        // window of 1120 × 672 the first light starts at {280, 100.8}, is at about {414, 168}
        // after a quarter, and has gone its whole way down at half the turn, back in the middle
        // across.
        for (int i = 0; i <= 40; ++i) {
            const double angle = i * std::numbers::pi / 20;
            drift.values.emplace_back(
                CGPoint{all.width() * (light.middle.x + light.way.x * std::sin(angle)),
                        all.height() * (light.middle.y + light.way.y * (1 - std::cos(angle)) / 2)});
        }
        drift.duration = seconds;
        // Ten rounds last far longer than the film, so the lights don't stop while it is recorded.
        drift.repeatCount = 10;
        layer->add(drift, drift.keyPath());
        ground->layer()->addSublayer(layer);
    }
    studio.film(target, false);
    // The 0.4 seconds are the twelve pictures of the melt at 30 a second. The melt therefore
    // begins after a full round, when the lights are about where the film began.
    studio.wait(seconds + 0.4);
    studio.cut();
    ground->removeFromSuperview();
}

// Not a film: the name stands for a picture, which `main` has `takePictures` make.
constexpr char firstPage[] = "docs/vantile";

// The names are what is given on the command line, and also the paths of the films below the
// target folder, without their ending.
const std::vector<std::pair<const char*, void (*)(Studio&, const QString&)>> films{
    {"films/ShowFontsVideo", fonts},
    {"films/showStickers", stickers},
    {"films/showSubtitles", captions},
    {"films/ShowBlurMasks", masks},
    {"films/bendMarker", marker},
    {"films/onboardingProject1", begin},
    {"films/onboardingProject2", words},
    {"films/onboardingBackground", lights},
    {"films/onboardingProject4", cutOut},
    {"tutorials/layers", layers},
    {"tutorials/animate", animate},
    {"tutorials/collage", collage},
    {"tutorials/bend", bend},
    {"tutorials/draw", drawing},
};

} // namespace

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    if (count < 4) {
        for (const auto& [name, play] : films)
            std::printf("%s\n", name);
        std::printf("%s\n", firstPage);
        return 0;
    }
    // Declared before the studio, so it is in use when the program starts and still there when the
    // studio is taken down.
    OwnCatalogue templates(QGuiApplication::applicationDirPath());
    templates.use();
    const QDir photos(QString::fromLocal8Bit(arguments[1])), target(QString::fromLocal8Bit(arguments[2]));
    const std::string_view wanted = arguments[3];
    // Handled before the search, as `films` has no entry for it.
    if (wanted == firstPage) return takePictures(photos, target.filePath(u"docs/vantile.png"_s)), 0;
    const auto film = std::ranges::find(films, wanted, [](const auto& each) { return std::string_view(each.first); });
    // Ends with 2 before a studio is made, so a wrong name opens no window.
    if (film == films.end()) return std::fprintf(stderr, "There is no film %s\n", arguments[3]), 2;
    Studio studio(photos);
    film->second(studio, target.filePath(QString::fromLocal8Bit(arguments[3]) + u".mp4"_s));
    return 0;
}
