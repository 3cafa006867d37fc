/*
 * Lays out six page designs, each as a function that fills the page with a photo and then sets
 * shade, lines or words on it. quietDays() draws nothing: it hands out the functions with an id
 * and a canvas shape, and the coordinates in a function hold only for the shape in that table.
 */
#include "Vantile/items/AnimationEffect.h"
#include "tools/resources/templates/Template.h"

namespace {

void whiteNights(TemplatePage& page) {
    page.ground(0x5A5AA8);
    page.photo("night", {0, 0, 270, 480}, {.part = {{0.62, 0.5}, 1}});
    page.text("БЕЛЫЕ\nНОЧИ", {135, 112},
              {.font = "Forum-Regular", .size = 56, .side = middle, .spacing = 8, .leading = 0.85});
    // The line runs from 115 to 155, so its middle is 135, the same x as the centred words.
    page.line({115, 190}, {155, 190}, 0.8, 0xFFFFFF);
    page.text("с 11 июня по 2 июля", {135, 216}, {.font = "Forum-Regular", .size = 17, .side = middle, .spacing = 8});
}

void getLost(TemplatePage& page) {
    page.photo("forest", {0, 0, 270, 405}, {.part = {{0.3, 0.5}, 1}});
    page.text("get lost", {135, 92}, {.font = "TenorSans", .size = 62, .side = middle, .spacing = -8});
    // 300 + 105 = 405, the photo's lower edge, so the words at y 380 lie on the shade.
    page.shade({0, 300, 270, 105}, bottom, 0.7);
    page.text("forest walks, every Saturday", {135, 380}, {.font = "Jost", .size = 17, .side = middle});
}

void makeAWish(TemplatePage& page) {
    page.photo("dandelion", {0, 0, 270, 480}, {.part = {{0.3, 0.5}, 1}});
    page.shade({0, 240, 270, 240}, bottom, 0.75, 0x14160A);
    page.text("make\na wish", {135, 372}, {.font = "DancingScript", .size = 70, .side = middle, .leading = 0.72});
}

void silence(TemplatePage& page) {
    page.photo("pier", {0, 0, 270, 360}, {.part = {{0.56, 0.5}, 1}});
    page.text("тишина", {135, 88}, {.font = "Comfortaa-Light", .size = 52, .side = middle, .spacing = -8});
}

void autumn(TemplatePage& page) {
    page.photo("leaves", {0, 0, 270, 480}, {.part = {{0.62, 0.5}, 1}});
    page.shade({0, 0, 270, 220}, top, 0.55, 0x2A0E02);
    page.text("осень", {135, 132}, {.font = "Caveat-Bold", .size = 104, .side = middle});
}

void takeABreath(TemplatePage& page) {
    page.photo("drop", {0, 0, 270, 480}, {.part = {{0.68, 0.5}, 1}});
    page.text("take\na breath", {24, 80}, {.font = "Montserrat", .size = 45, .spacing = -6, .leading = 0.88});
}

} // namespace

// Ids become file names such as images/white-nights.webp, so they must differ from those of other
// designs and stay within Latin-1.
std::vector<Template> quietDays() {
    return {{"white-nights", tall, whiteNights}, {"get-lost", poster, getLost}, {"make-a-wish", tall, makeAWish},
            {"tishina", card, silence},          {"osen", tall, autumn},        {"take-a-breath", tall, takeABreath}};
}
