/*
 * Draws eight travel pages and returns them with their names and formats. Where a photo fills the
 * page, the words are made readable by a shade laid between photo and words, or by a shadow passed
 * with the text itself; the other pages use a plain or paper ground. Two pages are drawn 480 wide
 * and 270 high, so their coordinates do not fit the upright formats. The functions are independent
 * of one another and are reached through journeys().
 */
#include "tools/resources/templates/Template.h"

namespace {

void weekendAtTheLake(TemplatePage& page) {
    page.photo("boats", {0, 0, 270, 480}, {.part = {{0.42, 0.5}, 1}});
    // The shade takes the upper half, 0 to 240, where the title stands, and leaves the lower half
    // of the photo as it is.
    page.shade({0, 0, 270, 240}, top, 0.6);
    page.text("weekend\nat the lake", {20, 84},
              {.font = "PlayfairDisplay-Black", .size = 46, .spacing = -4, .leading = 0.76});
}

void toTheMountains(TemplatePage& page) {
    page.photo("mountains", {0, 0, 270, 360}, {.part = {{0.5, 0.5}, 1}});
    page.text("в горы!", {135, 80},
              {.font = "RussoOne", .size = 57, .side = middle, .effects = shadow(0x16324F, {0, 4}, 18, 0.5)});
}

void helloSky(TemplatePage& page) {
    page.photo("kite", {0, 0, 480, 270}, {.part = {{0.5, 0.35}, 1}});
    page.text("hello,\nsky", {34, 122}, {.font = "Comfortaa-Bold", .size = 86, .spacing = -12, .leading = 0.82});
}

void packingList(TemplatePage& page) {
    page.ground(0x1B4D5C);
    page.sticker("OnTheWay", "luggage.png", {208, 84}, 84, {.turn = 8});
    page.text("взять\nс собой", {22, 78},
              {.font = "Geologica-Black", .size = 40, .color = 0xFFD9A0, .spacing = -8, .leading = 0.82});
    // Six items step by 44, from 184 to 404. Box and words both hang on y, so moving the start or
    // the step moves the whole list except the check mark drawn after it.
    double y = 184;
    for (const char* each : {"паспорт", "зарядка", "тёплый свитер", "пластырь", "книга в поезд", "ключи соседке"}) {
        page.box({24, y - 16, 20, 20}, 0xFFD9A0, 5);
        // The empty box is made of two: the inner one is inset by 1.6 on each side, so 20 becomes
        // 16.8, and has the ground colour. The outer colour is left as a frame.
        page.box({25.6, y - 14.4, 16.8, 16.8}, 0x1B4D5C, 3.6);
        page.text(each, {58, y}, {.font = "ShantellSans", .size = 23});
        y += 44;
    }
    // This ticks the first box, which spans x 24 to 44 and y 168 to 188. It comes after the loop
    // so that the inner fill cannot cover it.
    page.sticker("Scribbles", "check.png", {35, 172}, 22, {.tint = 0xFFD9A0});
}

void greetings(TemplatePage& page) {
    page.photo("valley", {0, 0, 480, 270}, {.part = {{0.5, 0.42}, 1}});
    page.shade({0, 130, 480, 140}, bottom, 0.65, 0x14210F);
    page.text("greetings from", {28, 190}, {.font = "Caveat-Bold", .size = 30, .color = 0xFFE2A8});
    page.text("the Basque hills", {26, 236}, {.font = "Yeseva one", .size = 50});
}

void balloonFlight(TemplatePage& page) {
    page.ground(0x8CC4F0);
    page.photo("airballoon", {0, 0, 270, 270});
    // The panel starts at 258, 12 above the end of the photo, so no seam can show between them. It
    // ends at 258 + 147 = 405.
    page.box({0, 258, 270, 147}, 0xFFF6E5);
    page.text("выше\nоблаков", {20, 318},
              {.font = "Geologica-Black", .size = 50, .color = 0xE0432B, .spacing = -10, .leading = 0.78});
    page.text("полёты на рассвете, май — октябрь", {21, 392}, {.font = "Jost", .size = 14, .color = 0x1C2B4A});
}

void dayThree(TemplatePage& page) {
    page.ground("PaperSheets", "craft.webp");
    page.photo("stream", {28, 60, 214, 260},
               {.part = {{0.5, 0.55}, 1}, .turn = -3, .effects = shadow(0x000000, {0, 10}, 30, 0.35)});
    // The tape lies over the middle of the photo's upper edge: 28 + 214 / 2 = 135, and the edge is
    // at y 60. It must follow the photo to look as if it holds it.
    page.sticker("Paper", "tape-stripes.png", {135, 62}, 96, {.turn = -6});
    page.text("day three", {34, 382}, {.font = "Caveat-Bold", .size = 58, .color = 0x2A2018});
    page.text("18 km, two blisters, one waterfall", {36, 412},
              {.font = "ShantellSans", .size = 13.5, .color = 0x2A2018});
}

void bikeTour(TemplatePage& page) {
    page.ground(0xFFE14D);
    page.sticker("OnTheWay", "bicycle.png", {135, 270}, 220);
    page.text("ride\nwith us", {20, 92},
              {.font = "Inter-Black", .size = 66, .color = 0x111111, .spacing = -14, .leading = 0.76});
    page.text("40 km along the river\nSunday, 9 am, Old Bridge", {22, 406},
              {.font = "Inter", .size = 17, .color = 0x111111});
}

} // namespace

std::vector<Template> journeys() {
    return {{"weekend-at-the-lake", tall, weekendAtTheLake},
            {"v-gory", card, toTheMountains},
            {"hello-sky", wide, helloSky},
            {"vzyat-s-soboj", tall, packingList},
            {"greetings-from", wide, greetings},
            {"vyshe-oblakov", poster, balloonFlight},
            {"day-three", tall, dayThree},
            {"ride-with-us", tall, bikeTour}};
}
