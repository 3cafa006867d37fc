/*
 * Draws nine greeting and invitation pages and returns them as a list of name, format and drawing
 * function. A page is built from back to front: a plain colour or a named picture as the ground,
 * then shapes, photos or stickers, then the words. Several pages get an outline or a ring by
 * laying a smaller figure over a larger one with the same centre, so sizes and centres in such
 * pairs have to change together. The drawing functions keep nothing between calls.
 */
#include "tools/resources/templates/Template.h"

namespace {

void happyBirthday(TemplatePage& page) {
    page.ground(0xF8B4C8);
    page.shape(circle({135, 196}, 114), 0xFCD3DF);
    page.sticker("Party", "wrapped-gift.png", {135, 190}, 176, {.turn = -6});
    page.text("с днём\nрождения!", {135, 362},
              {.font = "Lobster", .size = 49, .color = 0xA3123B, .side = middle, .leading = 0.78});
}

void itsAParty(TemplatePage& page) {
    page.ground(0x6B3DF0);
    // Both circles run past the page on purpose: this one reaches x 328 and y -58, the next one x
    // -74 and y 366, on a page 270 wide. What remains are coloured corners.
    page.shape(circle({236, 34}, 92), 0xFF6FB1);
    page.shape(circle({30, 262}, 104), 0x8A5CFF);
    page.sticker("Party", "mirror-ball.png", {218, 74}, 84);
    page.text("it’s a\nparty", {22, 86}, {.font = "Pacifico", .size = 58, .color = 0xFFE04A, .leading = 0.66});
    page.text("Saturday, 8 pm\nMia’s roof", {24, 224}, {.font = "Nunito-Black", .size = 18, .leading = 0.95});
}

void saveTheDate(TemplatePage& page) {
    constexpr std::uint32_t cream = 0xF6E9D3;
    page.ground(0x244534);
    page.shape(arch({22, 34, 226, 412}), cream);
    // The second arch is inset by 1.2 on each side: 22 becomes 23.2, and 226 loses 2.4 to give
    // 223.6. It repeats the ground colour, so a cream outline 1.2 thick is left. If the ground
    // changes, this colour must change with it.
    page.shape(arch({23.2, 35.2, 223.6, 409.6}), 0x244534);
    page.photo("dahlia", {80, 66, 110, 110}, {.part = {{0.5, 0.5}, 1}, .corner = 55});
    page.text("Save\nthe date", {135, 250},
              {.font = "DancingScript", .size = 60, .color = cream, .side = middle, .leading = 0.74});
    page.text("14 · 09 · 2026", {135, 352},
              {.font = "Forum-Regular", .size = 24, .color = cream, .side = middle, .spacing = 16});
    page.text("Nora & Elias", {135, 392}, {.font = "Forum-Regular", .size = 20, .color = cream, .side = middle});
}

void womensDay(TemplatePage& page) {
    page.ground(0xFFC9A3);
    // The outline starts at x -30 and ends at 300, outside the 270 of the page, and closes at y
    // 400, so its sides and base stay out of sight. The next blob has a lower upper edge and
    // covers part of this one, which gives two bands.
    page.shape(blob({{-30, 240}, {70, 170}, {150, 214}, {300, 150}, {300, 400}, {-30, 400}}), 0xFF9E7A);
    page.shape(blob({{-30, 304}, {80, 250}, {180, 300}, {300, 254}, {300, 400}, {-30, 400}}), 0xF26D5B);
    page.sticker("Garden", "tulip.png", {135, 222}, 150, {.turn = 6});
    page.text("8 марта", {135, 98}, {.font = "Yeseva one", .size = 56, .color = 0x8A1538, .side = middle});
}

void newYear(TemplatePage& page) {
    page.ground("AfterDark", "lights.webp");
    page.text("С новым\nгодом", {135, 190},
              {.font = "Forum-Regular", .size = 58, .color = 0xFFE7B0, .side = middle, .leading = 0.86});
    page.text("2027", {135, 348}, {.font = "GoldLeaf", .size = 92, .side = middle});
}

void newBorn(TemplatePage& page) {
    page.ground(0xDDEBF4);
    page.shape(circle({135, 176}, 104), 0xFFFFFF);
    page.sticker("WithLove", "teddy-bear.png", {135, 176}, 146);
    page.text("привет, Миша", {135, 340}, {.font = "BadScript", .size = 36, .color = 0x2E4A66, .side = middle});
    page.text("3 540 г · 52 см\n4 мая, 6:20 утра", {135, 384},
              {.font = "Jost", .size = 19, .color = 0x2E4A66, .side = middle});
}

void halloween(TemplatePage& page) {
    page.ground(0x14101C);
    page.shape(circle({135, 256}, 114), 0xF28C28);
    // The photo has the centre of the orange circle, 47 + 88 = 135 and 168 + 88 = 256. Its corner
    // of 88 makes it round, and the radius of 114 behind it leaves a ring 26 wide.
    page.photo("owl", {47, 168, 176, 176}, {.part = {{0.5, 0.5}, 1}, .corner = 88});
    page.text("who’s\nthere?", {135, 66},
              {.font = "AmaticSC-Bold", .size = 64, .color = 0xF28C28, .side = middle, .leading = 0.62});
    page.text("Halloween at No. 13\nOctober 31, after dark", {135, 420},
              {.font = "Neucha", .size = 21, .side = middle, .leading = 0.95});
}

void valentine(TemplatePage& page) {
    page.ground(0xC8102E);
    page.sticker("WithLove", "love-letter.png", {135, 170}, 170, {.turn = -7});
    page.text("be mine?", {135, 64}, {.font = "Pacifico", .size = 46, .color = 0xFFD5DC, .side = middle});
    page.text("dinner, Sunday, my place", {135, 254}, {.font = "Jost", .size = 16, .color = 0xFFD5DC, .side = middle});
}

void thankYou(TemplatePage& page) {
    page.ground("PaperSheets", "white.webp");
    page.photo("marigold", {30, 30, 210, 190}, {.part = {{0.7, 0.5}, 1.2}, .corner = 8});
    page.text("thank you", {135, 274}, {.font = "Sacramento", .size = 68, .color = 0x7B2D12, .side = middle});
    page.text("for a whole year of kindness", {135, 328},
              {.font = "Forum-Regular", .size = 17.5, .color = 0x7B2D12, .side = middle});
}

} // namespace

std::vector<Template> invitations() {
    // Names are spelled in Latin letters even where the page is in Russian, as in s-novym-godom.
    // The two square pages and the two card pages keep their content higher up than the tall ones
    // do.
    return {{"happy-birthday", tall, happyBirthday},
            {"its-a-party", square, itsAParty},
            {"save-the-date", tall, saveTheDate},
            {"8-marta", card, womensDay},
            {"s-novym-godom", tall, newYear},
            {"privet-misha", tall, newBorn},
            {"whos-there", tall, halloween},
            {"be-mine", square, valentine},
            {"thank-you", card, thankYou}};
}
