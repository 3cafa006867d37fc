/*
 * Lays out pictures of the first run from photos, stickers, letters and simple shapes, in the
 * measures of a page 270 wide. Small functions draw a page each, and pagePictures() pairs them
 * with a name, a canvas shape and a size. Building that list draws nothing: main.cpp hands the
 * stored functions on later, so whatever they refer to must still exist then. Words that differ by
 * language come from two Language tables. Later items lie over earlier ones, so the order of calls
 * within a page matters.
 */
#include "Vantile/items/ItemAdditionalInfo.h"
#include "tools/resources/first-days/FirstPicture.h"

#include <cmath>
#include <numbers>

namespace {

// Written as 0xRRGGBB, here and in the calls below.
constexpr std::uint32_t lamp = 0xFFDE54, ink = 0x14120F, milk = 0xFFF6E5;

// Of what is cut out.
const Effects rim = outline(0xFFFFFF, 0.6);

// Everything is found by position: `sayings` needs a word for each Line of a page, six at present,
// and `templates` needs three names, of which the first stands in front.
struct Language {
    std::vector<const char*> sayings;
    const char* caption;
    const char* spoken;
    std::vector<const char*> templates;
};
const Language english{{"slow", "Sunday", "made by hand", "wish", "stay a while", "hello"},
                       "did someone",
                       "say walk?",
                       {"template-slow-sunday", "template-live-tonight", "template-new-in"}};
const Language russian{{"тихо", "Суббота", "своими руками", "мечта", "останьтесь", "привет"},
                       "кто-то сказал",
                       "гулять?",
                       {"template-chaj-ili-kofe", "template-ishchu-dom", "template-open-9-21"}};

// Fonts

// One alphabet after the other, so that nobody has to read.
void alphabets(TemplatePage& page) {
    page.ground(lamp);
    // The pairs take turns between the two edges: those on the left start at 14 to 18, those on
    // the right are set with Side::right at 254 to 258, near the edge at 270.
    page.text("Аа", {14, 124}, {.font = "PlayfairDisplay-Black", .size = 118, .color = ink, .spacing = -10});
    page.text("Gg", {258, 116},
              {.font = "Pacifico", .size = 70, .color = 0xE0432B, .side = Letters::Side::right, .turn = 6});
    page.text("Жж", {16, 234}, {.font = "RussoOne", .size = 74, .color = 0x2C3E8F});
    page.text("Rr", {254, 234},
              {.font = "Comfortaa-Bold", .size = 88, .color = ink, .side = Letters::Side::right, .spacing = -8});
    page.text("Qq", {18, 338}, {.font = "Lobster", .size = 94, .color = 0x0F6B5C, .turn = -4});
    page.text("Яя", {256, 350},
              {.font = "Geologica-Black", .size = 88, .color = 0xE0432B, .side = Letters::Side::right, .spacing = -8});
}

// How one saying is set: `y` is its place down the page and `turn` its slant in degrees. The word
// itself comes from the language, so that one layout serves both.
struct Line {
    double y, size;
    const char* font;
    std::uint32_t color;
    double turn = 0;
};

void sayings(TemplatePage& page, const std::vector<const char*>& words, const std::vector<Line>& lines) {
    // Counts the lines, not the words: further words would be left out, but too few would be read
    // past their end. At 135 they are centred on a page 270 wide.
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const Line& line = lines[i];
        page.text(words[i], {135, line.y},
                  {.font = line.font, .size = line.size, .color = line.color, .side = middle, .turn = line.turn});
    }
}

void fontsCard(TemplatePage& page, const Language& language) {
    page.ground(0x2A1B4A);
    sayings(page, language.sayings,
            {{78, 68, "Comfortaa-Bold", 0xC9B8FF},
             {146, 60, "PlayfairDisplay-Black", milk},
             {198, 35, "Caveat-Bold", lamp},
             {268, 76, "Geologica-Black", 0xFF7D73, -3},
             {318, 37, "Lobster", 0x7FE3D0},
             {374, 50, "Unbounded-Black", milk}});
}

// The lower third lies under words.
void fontsScreen(TemplatePage& page, const Language& language) {
    page.ground(ink);
    // The same six sayings as on the card, but smaller and closer together. They end at 326 of
    // 480, where the card goes on to 374 of 405.
    sayings(page, language.sayings,
            {{70, 58, "Comfortaa-Light", milk},
             {126, 52, "PlayfairDisplay-Black", 0xFF6F91},
             {168, 32, "Caveat-Bold", lamp},
             {232, 62, "Geologica-Black", milk, -3},
             {276, 34, "Lobster", 0x7FE3D0},
             {326, 46, "Unbounded-Black", 0x6E5BFF}});
}

// Stickers and photos

void stickers(TemplatePage& page) {
    const CGSize size = page.size();
    // The first two numbers say which point of the photo to put in the middle, as parts of its
    // width and height; the last is the zoom. Here the view is moved a little to the right.
    page.photo("dog", {0, 0, size.width, size.height}, {.part = {{0.56, 0.5}, 1}});
    page.sticker("Party", "crown.png", {98, 62}, 96, {.turn = -14});
    page.sticker("WithLove", "red-heart.png", {222, 74}, 58, {.turn = 14});
    page.sticker("Garden", "butterfly.png", {232, 196}, 56, {.turn = 18});
    page.sticker("WithLove", "two-hearts.png", {38, 246}, 56, {.turn = -12});
    page.sticker("Garden", "hibiscus.png", {52, 346}, 86, {.turn = -10});
    page.sticker("Party", "sparkles.png", {216, 330}, 64, {.turn = 8});
}

void anythingOnTop(TemplatePage& page) {
    page.photo("mountains", {0, 0, 270, 405}, {.part = {{0.55, 0.5}, 1}});
    // The "cut-" pictures are made by gather() in main.cpp before any page is drawn. Their
    // transparent surroundings let the mountains show, and the rim follows the cut edge.
    page.photo("cut-airballoon", {96, 18, 176, 176}, {.turn = 5, .effects = rim});
    page.sticker("Scribbles", "loop.png", {70, 92}, 84, {.turn = -8, .tint = lamp});
    page.photo("cut-dog", {4, 204, 206, 206}, {.effects = rim});
    page.sticker("OnTheWay", "compass.png", {226, 256}, 56, {.turn = 12});
    page.sticker("Scribbles", "sparks.png", {206, 330}, 60, {.turn = 10, .tint = lamp});
}

// Captions

void caption(TemplatePage& page, const char* before, const char* now) {
    page.photo("dogs", {0, 0, 270, 405}, {.part = {{0.38, 0.46}, 1.9}});
    // Darkens the page from 230 down to its lower edge, 230 + 175 = 405, so that the words at 330
    // and 370 stand out from the photo.
    page.shade({0, 230, 270, 175}, bottom, 0.75);
    const Effects dark = shadow(0x000000, {0, 2}, 8, 0.6);
    page.text(before, {135, 330}, {.font = "Montserrat-ExtraBold", .size = 29, .side = middle, .effects = dark});
    page.text(now, {135, 370},
              {.font = "Montserrat-ExtraBold", .size = 38, .color = lamp, .side = middle, .effects = dark});
}

// Templates

void leaningCard(TemplatePage& page, const char* name, CGPoint middle, double width, double turn) {
    // Cards have the shape of a phone screen, 9 to 16: a width of 180 gives a height of 320. They
    // are placed by their middle, so half of each is taken off for the frame.
    const double height = width * 16 / 9;
    page.photo(name, {middle.x - width / 2, middle.y - height / 2, width, height},
               {.corner = width * 0.08, .turn = turn, .effects = shadow(0x000000, {0, 8}, 24, 0.4)});
}

void fan(TemplatePage& page, const std::vector<const char*>& templates, double width) {
    const CGSize size = page.size();
    // The outer cards are moved by 0.62 of the width. At 180 that is 111.6, so their middles lie
    // at 23.4 and 246.6 and they run off a page of 270. At 112 it is about 69, and the whole fan
    // fits.
    const double middle = size.width / 2, y = size.height / 2, away = width * 0.62;
    leaningCard(page, templates[1], {middle - away, y + 8}, width * 0.8, -10);
    leaningCard(page, templates[2], {middle + away, y + 8}, width * 0.8, 10);
    // Last, so that it lies over the inner edges of the two leaning cards.
    leaningCard(page, templates[0], {middle, y}, width, 0);
}

void templates(TemplatePage& page, const Language& language) {
    page.ground(0x3A57E8);
    fan(page, language.templates, 180);
}

// Collages

void collage(TemplatePage& page) {
    page.ground(milk);
    // Margins are 10 and gaps 8, so the frames depend on each other: 10 + 160 + 8 = 178 starts the
    // right column, and 178 + 82 = 260 leaves 10 at the edge. Whoever changes one cell has to move
    // its neighbours.
    const auto cell = [&](const char* name, const CGRect& frame, PhotoPart part = {}) {
        page.photo(name, frame, {.part = part, .corner = 10});
    };
    cell("cat", {10, 10, 160, 152}, {{0.5, 0.5}, 1.1});
    cell("sunflower", {178, 10, 82, 110});
    cell("cocktail", {178, 128, 82, 140}, {{0.5, 0.52}, 1.15});
    cell("pancakes", {10, 170, 76, 98});
    cell("fig", {94, 170, 76, 98}, {{0.58, 0.45}, 1.7});
    cell("mountains", {10, 276, 250, 119}, {{0.5, 0.42}, 1});
}

// Before and after

void dogOutside(TemplatePage& page) {
    page.photo("dog", {0, 0, 270, 405}, {.part = {{0.56, 0.5}, 1}});
}

void dogCutOut(TemplatePage& page) {
    page.ground(0xFF6F91);
    page.shape(burst({135, 210}, 190, 18, 0.2), lamp);
    // As high as the page but wider, from -93 to 312, so the sides of the square frame fall
    // outside the page.
    page.photo("cut-dog", {-93, 0, 405, 405}, {.effects = rim});
}

// The ways out

void ready(TemplatePage& page) {
    page.photo("airballoon", {0, 0, 270, 405}, {.part = {{0.5, 0.5}, 1}});
    // The three labels differ in name, place, colour and slant; the rest is kept the same here.
    const auto kind = [&](const char* name, CGPoint place, std::uint32_t color, double turn) {
        page.text(
            name, place,
            {.font = "Inter-Black", .size = 34, .side = middle, .turn = turn, .effects = plate(color, 0.4, -0.7)});
    };
    kind("MP4", {72, 318}, 0x3A57E8, -7);
    kind("GIF", {196, 300}, 0xE0432B, 6);
    kind("PNG", {142, 372}, 0x0F8A6B, -2);
}

void story(TemplatePage& page) {
    // This page is 480 high, not 405 like the posters, and the places below count on that.
    page.photo("hill-tall", {0, 0, 270, 480});
    page.text("hello", {135, 118}, {.font = "Pacifico", .size = 84, .side = middle, .turn = -6});
    page.sticker("Scribbles", "underline.png", {138, 150}, 150, {.turn = -6, .tint = lamp});
    page.photo("cut-airballoon", {44, 166, 170, 170}, {.turn = -4, .effects = rim});
    page.sticker("Weather", "cloud.png", {216, 250}, 74);
}

void emptyPage(TemplatePage& page) {
    page.ground(0x3A3733);
    page.shape(circle({135, 240}, 42), lamp);
    // A plus made of two bars, both centred on the circle: 115 + 20 = 135 across and 237 + 3 = 240
    // down. A corner of 3, half the thickness, makes their ends round.
    page.box({115, 237, 40, 6}, ink, 3);
    page.box({132, 220, 6, 40}, ink, 3);
}

// Lessons: white and grey, and yellow is what they are about

constexpr std::uint32_t grey = 0x8F887E, dim = 0x57514A;

// Sets a phrase letter by letter along an arc, since each letter needs its own place and slant.
// The widths are added up first, so that the phrase can start half its length to the left of the
// top.
void bend(TemplatePage& page) {
    // Letters on a bow around this point.
    constexpr CGPoint heart{135, 232};
    constexpr double radius = 112, size = 35;
    // Angles are in radians, from straight up and growing to the right. Up is minus, because y
    // grows downwards: on(0, 112) is {135, 120}.
    const auto on = [&](double angle, double far) {
        return CGPoint{heart.x + far * std::sin(angle), heart.y - far * std::cos(angle)};
    };
    // How wide each one is, as a part of its size.
    constexpr std::pair<const char*, double> letters[]{{"g", 0.58}, {"o", 0.6},  {"o", 0.6},  {"d", 0.64},
                                                       {" ", 0.3},  {"m", 0.95}, {"o", 0.6},  {"r", 0.5},
                                                       {"n", 0.68}, {"i", 0.36}, {"n", 0.68}, {"g", 0.58}};
    // Where the next letter starts, in letter sizes. The widths add up to 7.07, so it begins at
    // -3.535 and the phrase is balanced around angle 0.
    double way = 0;
    for (const auto& [letter, width] : letters)
        way -= width / 2;
    for (const auto& [letter, width] : letters) {
        // Length along the arc over its radius gives the angle. For the first letter that is
        // (-3.535 + 0.29) * 35 / 106, about -1.07 or 61 degrees to the left. Dividing by 106 and
        // not 112 spreads the letters by some 6 percent.
        const double angle = (way + width / 2) * size / (radius - 6);
        way += width;
        // Skipped only after `way` has moved on, otherwise the gap between the words would close.
        if (*letter == ' ') continue;
        const CGPoint middle = on(angle, radius);
        // Letters turn around the middle of their line.
        page.text(letter, {middle.x, middle.y + size * 0.3},
                  {.font = "PlayfairDisplay-Black",
                   .size = size,
                   .side = Letters::Side::middle,
                   .turn = angle * 180 / std::numbers::pi});
    }
    // A dotted arc of 25 points, from -1.2 to 1.2 radians, inside the letters at a radius of 78.
    for (int i = -12; i <= 12; ++i)
        page.shape(circle(on(i * 0.1, radius - 34), 1.6), grey);
    // Drawn after the dots, as it has to cover the one at the top. With a radius of 10 it hides
    // its two neighbours too, which are about 7.8 away.
    page.shape(circle(on(0, radius - 34), 10), lamp);
}

void cutout(TemplatePage& page) {
    constexpr double side = 27;
    for (int i = 0; i < 100; ++i) {
        // A chessboard of ten by ten squares, 27 each, which fills 270. i / 10 is the row, and i
        // is odd or even like its column: 10 gives 1 + 10, odd, and is painted; 11 gives 12 and is
        // left out. Without the row every line would look the same and make stripes.
        if ((i / 10 + i) % 2) page.box({i % 10 * side, int(i / 10) * side, side, side}, 0x3D3934);
    }
    page.photo("cut-dog", {41, 4, 188, 188}, {.effects = rim});
}

void captions(TemplatePage& page) {
    constexpr double heights[]{14, 30, 52, 26, 64, 40, 74, 34, 58, 24, 44, 18};
    // Bars of different heights, all centred on y = 74: half of the height goes above it. A bar of
    // 64 reaches from 42 to 106.
    for (int i = 0; i < 12; ++i)
        page.box({54 + i * 14.0, 74 - heights[i] / 2, 6, heights[i]}, grey, 3);
    // Both rows of pills are centred on 135: the upper runs from 42 to 228, the lower from 74 to
    // 196. A corner of 12 is half their height.
    page.box({42, 132, 70, 24}, 0xFFFFFF, 12);
    page.box({120, 132, 108, 24}, lamp, 12);
    page.box({74, 164, 122, 24}, dim, 12);
}

void collageLesson(TemplatePage& page) {
    page.photo("airballoon", {49, 14, 82, 82}, {.corner = 12});
    page.photo("fig", {139, 14, 82, 82}, {.part = {{0.58, 0.45}, 1.6}, .corner = 12});
    page.photo("tabby", {49, 104, 82, 82}, {.part = {{0.5, 0.5}, 1}, .corner = 12});
    // The fourth cell of a grid of 82 with gaps of 8 is left without a photo and gets a plus,
    // whose bars cross at x = 180, the middle between 139 and 221.
    page.box({139, 104, 82, 82}, lamp, 12);
    page.box({165, 142, 30, 5}, ink, 2.5);
    page.box({177.5, 129.5, 5, 30}, ink, 2.5);
}

// Starts at the tip, goes up the left side to the notch and comes back down the right as its
// mirror image. The curves don't reach their outer points at 1.7 w but turn at about w, so the
// heart is about as wide as `width`. At 164 the tip lies 82 below the middle and the notch 41
// above it.
QPainterPath heart(CGPoint middle, double width) {
    const double w = width / 2;
    QPainterPath path(QPointF(middle.x, middle.y + w));
    path.cubicTo(middle.x - w * 1.7, middle.y - w * 0.1, middle.x - w * 0.9, middle.y - w * 1.4, middle.x,
                 middle.y - w * 0.5);
    path.cubicTo(middle.x + w * 0.9, middle.y - w * 1.4, middle.x + w * 1.7, middle.y - w * 0.1, middle.x,
                 middle.y + w);
    return path;
}

void shapeLesson(TemplatePage& page) {
    page.photo("sunflower", heart({135, 104}, 164), {.part = {{0.5, 0.48}, 1.5}});
}

void draw(TemplatePage& page) {
    // The photo is faded through the item that the call returns, so that the bright line over it
    // is what one sees.
    page.photo("portrait", {0, 0, 270, 270}, {.part = {{0.5, 0.4}, 1}}).alpha = 0.35;
    page.sticker("Scribbles", "wave.png", {135, 104}, 210, {.turn = -6, .tint = lamp});
}

void animate(TemplatePage& page) {
    const auto letter = [&](const char* words, CGPoint place, std::uint32_t color, double turn) {
        page.text(words, place, {.font = "Unbounded-Black", .size = 92, .color = color, .side = middle, .turn = turn});
    };
    // One letter in four moments: it turns by 12 degrees each time, from -24 to 12, and gets
    // brighter. The yellow one comes last and lies on top.
    letter("A", {62, 176}, 0x3D3934, -24);
    letter("A", {92, 152}, dim, -12);
    letter("A", {128, 136}, grey, 0);
    letter("A", {176, 142}, lamp, 12);
}

void layers(TemplatePage& page) {
    const std::uint32_t colors[]{dim, grey, lamp};
    for (int i = 0; i < 3; ++i) {
        // From the bottom up: the middles lie at 146, 112 and 78. Each sheet is 92 high but only
        // 34 above the one before, so it covers part of it, and the yellow one stays whole.
        const double y = 146 - i * 34;
        page.shape(polygon({{135, y - 46}, {225, y}, {135, y + 46}, {45, y}}), colors[i]);
    }
}

void word(TemplatePage& page) {
    // There is no ground, so nothing but the letters is drawn. The width of 0 in the list has the
    // page cut down to them, and their place matters only in that they must fit on it.
    page.text("VANTILE", {240, 150}, {.font = "Inter-Black", .size = 50, .side = middle, .spacing = 90});
}

} // namespace

std::vector<FirstPicture> pagePictures() {
    // In page measures; main.cpp turns it into pixels. Within this function the name hides the
    // canvas shape `card` that photos.cpp uses.
    constexpr double card = 20;
    const auto in = [](const Language& language, void (*draw)(TemplatePage&, const Language&)) {
        // Keeps a reference to the language, not a copy. That works for `english` and `russian`,
        // which live as long as the program; a temporary one would be gone before the page is
        // drawn.
        return [&language, draw](TemplatePage& page) { draw(page, language); };
    };
    const auto said = [](const Language& language) {
        return [&language](TemplatePage& page) { caption(page, language.caption, language.spoken); };
    };
    // Each name becomes the name of a file and can be given on the command line. Entries that end
    // after the function take the width of 780 and the square corners set in FirstPicture.
    std::vector<FirstPicture> all{
        {"TovikOnboarding_1", poster, alphabets},
        {"TovikOnboarding_2", poster, stickers},
        {"TovikOnboarding_3_en", poster, in(english, templates)},
        {"TovikOnboarding_3_ru", poster, in(russian, templates)},
        // Dogs speak both languages.
        {"TovikOnboarding_4", poster, [](TemplatePage& page) { caption(page, "гав, гав!", "woof!"); }},
        {"TovikOnboarding_5", poster, collage},
        {"TovikOnboarding_6_before", poster, dogOutside},
        {"TovikOnboarding_6_after", poster, dogCutOut},
        {"OnboardingPreview1", poster, alphabets, 684, card},
        {"OnboardingPreview2", poster, anythingOnTop, 684, card},
        {"OnboardingPreview3", poster, ready, 684, card},
        {"fluentOnboardingPreview1", poster, in(russian, fontsCard), 652, card},
        {"fluentOnboardingPreview1En", poster, in(english, fontsCard), 652, card},
        {"fluentOnboardingPreview2", poster, stickers, 652, card},
        {"fluentOnboardingPreview3", poster, said(russian), 652, card},
        {"fluentOnboardingPreview3En", poster, said(english), 652, card},
        {"fluentOnboardingPreview4", poster, in(russian, templates), 652, card},
        {"fluentOnboardingPreview4En", poster, in(english, templates), 652, card},
        {"onboarding0", square, [](TemplatePage& page) { fan(page, english.templates, 112); }, 748},
        {"onboardingAdd", tall, emptyPage, 600, card},
        {"onboardingFinal", tall, story, 600, card},
        {"AppFonts", tall, in(russian, fontsScreen), 950},
        {"AppFontsEN", tall, in(english, fontsScreen), 950},
        {"VARNEL", wide, word, 0}};
    constexpr std::pair<const char*, void (*)(TemplatePage&)> lessons[]{
        {"tutorial_bend", bend},         {"tutorial_cutout", cutout},
        {"tutorial_captions", captions}, {"tutorial_collage", collageLesson},
        {"tutorial_shape", shapeLesson}, {"tutorial_draw", draw},
        {"tutorial_animate", animate},   {"tutorial_layers", layers}};
    // Lessons share a shape and a width and need no language, so their functions go into the list
    // as they are.
    for (const auto& [name, draw] : lessons)
        all.push_back({name, square, draw, 346});
    return all;
}
