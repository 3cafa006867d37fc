/*
 * Draws eight pages that ask the viewer something, then joins the lists of the whole catalogue.
 * The pages imitate answer boxes, polls and game cards, with fixed coordinates or a loop that
 * works out a row or cell from its index. questions() returns them like the other subject
 * functions do, and allTemplates() calls ten such functions in turn and gathers what they return
 * in one vector. Nothing is cached, so a call builds the lists anew.
 */
#include "tools/resources/templates/Template.h"

namespace {

void askMe(TemplatePage& page) {
    page.ground(0xB9A2FF);
    page.shape(circle({250, 60}, 120), 0xD5C6FF);
    page.box({24, 176, 222, 150}, 0xFFFFFF, 24);
    // The header needs round corners above and straight ones below. The second rectangle covers y
    // 220 to 258, which includes the lower 24 where the first one is rounded, and both end at 258.
    page.shape(rectangle({24, 176, 222, 82}, 24).united(rectangle({24, 220, 222, 38})), 0x2B1A66);
    page.text("ask me\nanything", {135, 212},
              {.font = "Manrope-ExtraBold", .size = 26, .side = middle, .leading = 0.86});
    page.text("write here…", {135, 298}, {.font = "Manrope", .size = 19, .color = 0x7A7394, .side = middle});
    page.sticker("Party", "sparkles.png", {226, 168}, 66);
}

void teaOrCoffee(TemplatePage& page) {
    page.ground(0xF7E4CB);
    // The slanted edge runs from y 300 at the left to 180 at the right. The first word is dark on
    // the light part and the second text light on the dark part, so moving the edge can make
    // either one vanish.
    page.shape(polygon({{0, 300}, {270, 180}, {270, 480}, {0, 480}}), 0x4A2A1A);
    page.sticker("Breakfast", "teapot.png", {190, 126}, 118);
    page.sticker("Breakfast", "hot-beverage.png", {84, 366}, 118);
    page.text("чай", {22, 116}, {.font = "Geologica-Black", .size = 60, .color = 0x4A2A1A, .spacing = -10});
    page.text(
        "или\nкофе?", {250, 392},
        {.font = "Geologica-Black", .size = 44, .color = 0xF7E4CB, .side = right, .spacing = -8, .leading = 0.84});
}

void seaOrMountains(TemplatePage& page) {
    page.photo("dune", {0, 0, 270, 240}, {.part = {{0.5, 0.3}, 1}});
    page.photo("mountains", {0, 240, 270, 240}, {.part = {{0.5, 0.4}, 1}});
    page.text("sea", {20, 68}, {.font = "Oswald-Bold", .size = 58, .effects = shadow(0x0B2840, {0, 3}, 16, 0.5)});
    page.text("mountains", {250, 456},
              {.font = "Oswald-Bold", .size = 50, .side = right, .effects = shadow(0x0B2840, {0, 3}, 16, 0.6)});
    // The two photos meet at y 240, and the disc is centred on that seam.
    page.shape(circle({135, 240}, 34), 0xFFDE54);
    page.text("or", {135, 250}, {.font = "Pacifico", .size = 30, .color = 0x141210, .side = middle});
}

void guessFilm(TemplatePage& page) {
    page.ground(0x0E5F4F);
    page.text("угадай\nфильм", {135, 88},
              {.font = "RussoOne", .size = 52, .color = 0xFFE9A8, .side = middle, .leading = 0.8});
    page.box({20, 186, 230, 120}, 0x0A473B, 22);
    page.sticker("OnTheWay", "sailboat.png", {66, 246}, 62);
    page.sticker("Weather", "snowflake.png", {135, 246}, 62);
    page.sticker("WithLove", "ring.png", {204, 246}, 62);
    page.text("ответ завтра в полдень", {135, 360},
              {.font = "Nunito-Black", .size = 18, .color = 0xFFE9A8, .side = middle});
}

void bingo(TemplatePage& page) {
    constexpr std::uint32_t blue = 0x1A3A8F;
    page.ground(0xFFF4DA);
    page.text("home office bingo", {135, 76}, {.font = "PlaypenSans", .size = 27, .color = blue, .side = middle});
    // There must be nine entries, one for each cell, with line breaks set by hand to fit a width
    // of 76.
    constexpr const char* words[] = {"cat on\ncamera", "“you’re\nmuted”", "lunch\nat four",
                                     "two\nmugs",      "pyjama\nday",     "the bell\nrings",
                                     "no\nwifi",       "one more\ncall",  "done\nby five"};
    for (int i = 0; i < 9; ++i) {
        const CGRect frame{15 + i % 3 * 82.0, 108 + i / 3 * 104.0, 76, 98};
        // With three cells in a row, odd and even indices alternate down the columns as well,
        // which gives a checkerboard. An even number of columns would give stripes.
        page.box(frame, i % 2 ? 0xFFC9A3 : 0xBFD6FF, 10);
        page.text(words[i], {frame.midX(), frame.midY()},
                  {.font = "PlaypenSans", .size = 15, .color = blue, .side = middle, .leading = 0.9});
    }
    // The ring marks the cell with index 4: its frame starts at x 97 and y 212, so its middle is
    // {135, 261}. It follows the loop to lie over the card.
    page.sticker("Scribbles", "circle.png", {135, 261}, 92, {.tint = 0xE4432B});
    page.text("how many did you get?", {135, 448}, {.font = "PlaypenSans", .size = 16, .color = blue, .side = middle});
}

void whichCover(TemplatePage& page) {
    page.ground(0xF5F1EA);
    page.text("какую\nна обложку?", {20, 76},
              {.font = "GolosText-Bold", .size = 38, .color = 0x1D1D1F, .spacing = -6, .leading = 0.88});
    page.photo("hill", {14, 158, 118, 210}, {.part = {{0.5, 0.5}, 1}, .corner = 12});
    page.photo("lake", {138, 158, 118, 210}, {.part = {{0.5, 0.5}, 1}, .corner = 12});
    // The letters stand under the middles of the photos: 14 + 59 = 73 and 138 + 59 = 197.
    page.text("А", {73, 424}, {.font = "GolosText-Bold", .size = 50, .color = 0xE4572E, .side = middle});
    page.text("Б", {197, 424}, {.font = "GolosText-Bold", .size = 50, .color = 0xE4572E, .side = middle});
}

void threeThings(TemplatePage& page) {
    page.ground(0xFF8FB8);
    page.text("two truths,\none lie", {135, 82},
              {.font = "Nunito-Black", .size = 42, .color = 0x4A0F2C, .side = middle, .spacing = -4, .leading = 0.84});
    constexpr const char* lines[] = {"I once met a bear", "I can’t ride a bike", "I sang on the radio"};
    for (int i = 0; i < 3; ++i) {
        // Rows start at 178, 260 and 342. The corner of 33 is half of the 66 height, so the ends
        // are round, and the disc is centred at y + 33. The words get a slightly larger offset to
        // look centred.
        const double y = 178 + i * 82;
        page.box({20, y, 230, 66}, 0xFFFFFF, 33);
        page.shape(circle({53, y + 33}, 21), 0x4A0F2C);
        // The last branch takes whatever is left, so a fourth row would be numbered 3 as well
        // unless a case is added.
        page.text(i == 0   ? "1"
                  : i == 1 ? "2"
                           : "3",
                  {53, y + 41}, {.font = "Nunito-Black", .size = 23, .side = middle});
        page.text(lines[i], {86, y + 39}, {.font = "Nunito-Black", .size = 17, .color = 0x4A0F2C});
    }
}

void whatToRead(TemplatePage& page) {
    page.photo("books", {0, 0, 270, 270});
    // The panel begins 8 above the end of the photo and covers its edge.
    page.box({0, 262, 270, 218}, 0x3A2F5B);
    page.text("что почитать\nв отпуске?", {20, 318}, {.font = "Alice", .size = 38, .leading = 0.9});
    page.box({20, 388, 230, 54}, 0xFFFFFF, 27);
    page.text("посоветуйте книгу", {135, 421}, {.font = "Alice", .size = 19, .color = 0x6B6285, .side = middle});
}

} // namespace

std::vector<Template> questions() {
    return {{"ask-me", tall, askMe},
            {"chaj-ili-kofe", tall, teaOrCoffee},
            {"sea-or-mountains", tall, seaOrMountains},
            {"ugadaj-film", tall, guessFilm},
            {"bingo", tall, bingo},
            {"kakuyu-oblozhku", tall, whichCover},
            {"two-truths", tall, threeThings},
            {"chto-pochitat", tall, whatToRead}};
}

std::vector<Template> allTemplates() {
    std::vector<Template> all;
    // The braces hold function pointers, which works because the ten functions have the same
    // signature. Their order here is the order of the subjects in the result.
    for (const auto subject :
         {cafes, quietDays, invitations, journeys, shops, music, memories, questions, films, screens}) {
        // The returned vector lives until the inner loop ends, and push_back copies each entry out
        // of it. Entries keep their order within a subject, and equal names are not checked for or
        // merged.
        for (const Template& each : subject())
            all.push_back(each);
    }
    return all;
}
