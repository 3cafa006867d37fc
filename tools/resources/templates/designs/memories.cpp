/*
 * Draws seven pages of keepsakes: loose prints, grids, a strip of film and full-page photos. The
 * helper print() builds one tilted paper print out of a white box and a photo, and two of the
 * pages use it; the others place their photos directly. Grids work out their frames from an index
 * or use fixed numbers whose gaps have to be kept by hand. memories() returns the list of pages,
 * and the functions hold no state between them.
 */
#include "tools/resources/templates/Template.h"

#include <cmath>

namespace {

// A printed photo with a white rim.
void print(TemplatePage& page, const char* name, CGPoint middle, double width, double turn, PhotoPart part = {}) {
    // The parameter called middle hides the text side of the same name inside this function. For a
    // width of 164 the rim is 9.84 and the height 196.8.
    const double rim = width * 0.06, height = width * 1.2;
    page.box({middle.x - width / 2, middle.y - height / 2, width, height}, 0xFFFFFF, 1, turn,
             shadow(0x1A120A, {0, 8}, 26, 0.3));
    // Turned around the middle of the print, not around its own.
    const double side = width - 2 * rim, down = height / 2 - rim - side / 2, angle = turn * 3.14159265 / 180;
    // The photo sits above the middle of the paper, since the rim below is wider, and that offset
    // has to turn with the paper. For a width of 164, side is 144.32 and down is 16.4. At a turn
    // of -5 the centre moves from {114, 138} to about {112.6, 121.7}. Without this the photo would
    // slide off its rim as the turn grows.
    const CGPoint at{middle.x + down * std::sin(angle), middle.y - down * std::cos(angle)};
    // The rectangle is given unturned around the new centre, and the same turn is passed on, so
    // photo and paper stay parallel.
    page.photo(name, {at.x - side / 2, at.y - side / 2, side, side}, {.part = part, .turn = turn});
}

void ourSummer(TemplatePage& page) {
    page.ground(0xE9E5DA);
    print(page, "boats", {114, 138}, 164, -5, {{0.4, 0.5}, 1});
    // This print spans about y 192 to 388 before its turn and the one above ends near 236, so it
    // overlaps that one and lies on top.
    print(page, "kite", {164, 290}, 164, 5, {{0.72, 0.4}, 1.6});
    page.sticker("Weather", "sun.png", {46, 336}, 62);
    page.text("наше лето", {135, 442}, {.font = "Caveat-Bold", .size = 50, .color = 0x2B2B2B, .side = middle});
}

void photoDump(TemplatePage& page) {
    page.ground(0xFFFFFF);
    // Two columns of 122 with gaps of 6. The left one holds 176 then 122 and the right one 122
    // then 176, so both end at 314.
    page.photo("dog", {10, 10, 122, 176}, {.corner = 6});
    page.photo("sunflower", {138, 10, 122, 122}, {.corner = 6});
    page.photo("cocktail", {138, 138, 122, 176}, {.corner = 6});
    page.photo("car", {10, 192, 122, 122}, {.corner = 6});
    page.text("july", {10, 406}, {.font = "Inter-Black", .size = 112, .color = 0x111111, .spacing = -20});
    page.text("the good parts", {16, 458}, {.font = "Inter", .size = 22, .color = 0x111111});
}

void catBirthday(TemplatePage& page) {
    page.ground(0xFFB84D);
    page.photo("cat", {30, 110, 210, 210}, {.corner = 105});
    page.sticker("Party", "crown.png", {92, 122}, 74, {.turn = -22});
    page.text("Рыжику три", {135, 76}, {.font = "Lobster", .size = 45, .color = 0x4A2306, .side = middle});
}

void yearInPictures(TemplatePage& page) {
    page.ground(0x0F0F10);
    // The fifth entry keeps the indices in step with the cells. The loop draws a box with words at
    // index 4 and does not use it as a photo name.
    constexpr const char* photos[] = {"mountains", "coffee", "parrot", "forest", "2026",
                                      "pancakes",  "leaves", "books",  "night"};
    for (int i = 0; i < 9; ++i) {
        // i / 3 is whole division and gives the row, i % 3 the column. For i = 5 the frame starts
        // at x 12 + 2 * 83 = 178 and y 62 + 83 = 145. The 83.0 also makes the values double, as a
        // plain int variable would be a narrowing conversion inside the braces.
        const CGRect frame{12 + i % 3 * 83.0, 62 + i / 3 * 83.0, 80, 80};
        if (i == 4) {
            page.box(frame, 0xFFDE54, 4);
            page.text("2026", {frame.midX(), frame.midY() + 10},
                      {.font = "Oswald-Bold", .size = 31, .color = 0x0F0F10, .side = middle});
        } else {
            page.photo(photos[i], frame, {.corner = 4});
        }
    }
    page.text("хороший\nбыл год", {14, 362}, {.font = "Geologica-Black", .size = 50, .spacing = -10, .leading = 0.82});
    page.text("и вы в нём", {16, 450}, {.font = "Caveat-Bold", .size = 30, .color = 0xFFDE54});
}

void filmStrip(TemplatePage& page) {
    page.ground(0xE4D8C4);
    // The strip starts at -10 and ends at 490, so its short ends lie off the page and it seems to
    // run on.
    page.box({52, -10, 166, 500}, 0x141210);
    for (int i = 0; i < 17; ++i) {
        // The holes are patches of the ground colour, 7 from either edge of the strip, which spans
        // x 52 to 218. The last pair starts at 4 + 16 * 29 = 468.
        for (const double x : {59.0, 201.0})
            page.box({x, 4 + i * 29.0, 10, 15}, 0xE4D8C4, 3);
    }
    page.photo("lake", {76, 16, 118, 142}, {.part = {{0.4, 0.5}, 1}});
    page.photo("portrait", {76, 168, 118, 142});
    page.photo("clock", {76, 320, 118, 142}, {.part = {{0.55, 0.5}, 1}});
    page.text("one roll,", {30, 246},
              {.font = "PlayfairDisplay", .size = 28, .color = 0x141210, .side = middle, .turn = -90});
    page.text("no do-overs", {246, 240},
              {.font = "PlayfairDisplay", .size = 28, .color = 0x141210, .side = middle, .turn = -90});
}

void mumsDay(TemplatePage& page) {
    page.photo("yellow", {0, 0, 270, 480}, {.part = {{0.62, 0.5}, 1}});
    page.shade({0, 0, 270, 230}, top, 0.7);
    page.text("мама,\nспасибо", {20, 86}, {.font = "PlayfairDisplay", .size = 56, .leading = 0.76});
}

void oneYearAgo(TemplatePage& page) {
    page.ground(0x2F4A3C);
    print(page, "ladybird", {135, 218}, 206, -3, {{0.62, 0.5}, 1});
    page.text("a year ago today", {135, 62}, {.font = "Caveat-Bold", .size = 36, .color = 0xF3E7C9, .side = middle});
    page.text("we planted the garden", {135, 396},
              {.font = "Forum-Regular", .size = 22, .color = 0xF3E7C9, .side = middle});
}

} // namespace

std::vector<Template> memories() {
    return {{"our-summer", tall, ourSummer},        {"july", tall, photoDump},     {"ryzhiku-tri", card, catBirthday},
            {"horoshij-god", tall, yearInPictures}, {"one-roll", tall, filmStrip}, {"mama-spasibo", tall, mumsDay},
            {"a-year-ago", tall, oneYearAgo}};
}
