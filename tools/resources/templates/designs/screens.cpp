// Covers, slides and posters.

#include "tools/resources/templates/Template.h"

namespace {

void liveAtEight(TemplatePage& page) {
    page.ground(0x2B1BD6);
    // A corner of 115 is half of the 230 side, which rounds the square photo into a circle.
    page.photo("gamepad", {222, 20, 230, 230}, {.corner = 115});
    // 28 + 62 / 2 = 59, the x of the centred word below, so the box and the word must move
    // together.
    page.box({28, 34, 62, 26}, 0xFF3B5C, 6);
    page.text("LIVE", {59, 53}, {.font = "Inter-Black", .size = 17, .side = middle});
    page.text("boss\nfight", {24, 138}, {.font = "RussoOne", .size = 74, .leading = 0.78});
    page.text("tonight at eight", {28, 240}, {.font = "Inter-Black", .size = 20, .color = 0xFFDE54});
}

void noSugar(TemplatePage& page) {
    page.ground(0xFFD23F);
    page.sticker("Breakfast", "cupcake.png", {374, 138}, 190, {.turn = 10});
    page.shape(burst({436, 56}, 34, 14, 0.2), 0xE4432B);
    // Shares the burst's x of 436; its y is 11 further down the page than the burst's centre, 67
    // against 56.
    page.text("30", {436, 67}, {.font = "Unbounded-Black", .size = 30, .side = middle, .spacing = -8});
    page.text("месяц\nбез\nсахара", {24, 84},
              {.font = "Unbounded-Black", .size = 58, .color = 0x1A1208, .spacing = -16, .leading = 0.82});
}

void bookClub(TemplatePage& page) {
    page.ground(0xE8DDF2);
    // The arch is centred as well: 45 + 180 / 2 = 135. It spans y 126 to 336, between the title
    // and the line at 374.
    page.photo("books", arch({45, 126, 180, 210}), {.part = {{0.5, 0.4}, 1}});
    page.text("книжный\nклуб", {135, 56},
              {.font = "Yeseva one", .size = 42, .color = 0x3E2460, .side = middle, .leading = 0.8});
    page.text("каждый второй четверг, 19:00", {135, 374},
              {.font = "Jost", .size = 15.5, .color = 0x3E2460, .side = middle});
}

void exhibition(TemplatePage& page) {
    page.photo("lines", {0, 0, 270, 405}, {.part = {{0.35, 0.5}, 1}});
    // 262 + 143 = 405, so the box covers the photo's lower part down to its edge and carries both
    // texts.
    page.box({0, 262, 270, 143}, 0xFF4F1F);
    page.text("light\n& line", {18, 312},
              {.font = "Manrope-ExtraBold", .size = 50, .color = 0x120602, .spacing = -12, .leading = 0.76});
    page.text("photographs, till May 30", {20, 390}, {.font = "Manrope-ExtraBold", .size = 14, .color = 0x120602});
}

void monday(TemplatePage& page) {
    page.ground(0xF2F0EB);
    // The centre lies on the lower edge of the 480 high page, so just the upper half of the circle
    // shows. It rises to 480 − 190 = 290, below the line at 212.
    page.shape(circle({135, 480}, 190), 0xFF5A36);
    page.text(
        "back on\nMonday", {135, 110},
        {.font = "Manrope-ExtraBold", .size = 52, .color = 0x171717, .side = middle, .spacing = -10, .leading = 0.84});
    page.text("until then, I’m outside", {135, 212},
              {.font = "Manrope", .size = 18, .color = 0x171717, .side = middle});
}

void needsHome(TemplatePage& page) {
    page.photo("dog", {0, 0, 270, 320}, {.part = {{0.5, 0.5}, 1}});
    // Starts 20 above the photo's end at 320, so no strip of bare page can show between them.
    page.box({0, 300, 270, 180}, 0xFFF3DC);
    page.text("ищу дом", {135, 362},
              {.font = "Comfortaa-Bold", .size = 52, .color = 0x6B3A12, .side = middle, .spacing = -8});
    page.text("Бублик, два года\nлюбит детей и сыр", {135, 394},
              {.font = "Nunito-Black", .size = 20, .color = 0xB86A1E, .side = middle});
}

void parrot(TemplatePage& page) {
    page.ground(0x1F9E8F);
    page.photo("parrot", {0, 60, 270, 210}, {.part = {{0.5, 0}, 1}});
    page.text("сегодня я — Кеша", {135, 42}, {.font = "ShantellSans", .size = 27, .side = middle});
}

void pencils(TemplatePage& page) {
    page.ground(0xFFFFFF);
    // Ends at 45 + 270 = 315, which leaves room for the last line at 342.
    page.photo("pencils", {0, 45, 270, 270});
    page.text("first day\nof school", {135, 174},
              {.font = "PlaypenSans", .size = 19, .color = 0x1A3A8F, .side = middle, .leading = 0.9});
    page.text("1B, here we come", {135, 342}, {.font = "PlaypenSans", .size = 22, .color = 0xE4432B, .side = middle});
}

} // namespace

// The shapes must match the coordinates above: the wide designs use x up to about 480, the others
// are laid out for a width of 270.
std::vector<Template> screens() {
    return {{"boss-fight", wide, liveAtEight},   {"bez-sahara", wide, noSugar},
            {"knizhnyj-klub", poster, bookClub}, {"light-and-line", poster, exhibition},
            {"back-on-monday", tall, monday},    {"ishchu-dom", tall, needsHome},
            {"kesha", square, parrot},           {"first-day", card, pencils}};
}
