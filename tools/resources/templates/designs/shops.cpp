/*
 * Holds ten page designs for shops, services and notices, built from flat colours, shapes, photos
 * and text. Each function starts with the ground and adds what lies on it in order, so moving a
 * call can hide what came before it. shops() returns the functions with their ids and shapes, and
 * a caller runs them later with a page. The functions share no state, so one design can change
 * without touching another.
 */
#include "tools/resources/templates/Template.h"

#include <array>

namespace {

void newIn(TemplatePage& page) {
    page.ground(0x6FC0B4);
    page.box({0, 238, 270, 242}, 0x0C5C68);
    // Points at x 300 and 320 and at y 500 lie beyond the 270 by 480 page, so the shape runs off
    // it instead of ending in a visible rim.
    page.shape(blob({{112, 500}, {118, 380}, {190, 276}, {300, 230}, {320, 500}}), 0xF8B84A);
    page.shape(circle({84, 324}, 52), 0xF4F0E6);
    page.text("new\nin", {20, 104}, {.font = "Jost", .size = 104, .color = 0x0A3A44, .spacing = -10, .leading = 0.58});
    page.text("ceramics, spring 2027", {23, 216}, {.font = "Jost", .size = 18, .color = 0x0A3A44});
}

void openHours(TemplatePage& page) {
    page.ground(0x06235C);
    // Both polygons share the edge x = 148 from y 184 down to 480. A change to that edge in one
    // needs the same change in the other, or a gap opens.
    page.shape(polygon({{0, 214}, {148, 184}, {148, 480}, {0, 480}}), 0x0B5A78);
    page.shape(polygon({{148, 184}, {270, 226}, {270, 480}, {148, 480}}), 0xD6F2E2);
    page.text("Открыты\n9–21", {20, 78},
              {.font = "Geologica-Black", .size = 47, .color = 0xD6F2E2, .spacing = -8, .leading = 0.84});
    page.text("без выходных", {22, 162}, {.font = "Jost", .size = 19, .color = 0xD6F2E2});
}

void minusFifty(TemplatePage& page) {
    page.ground(0x111111);
    page.shape(burst({196, 196}, 96, 18, 0.14), 0xFFDE3B);
    page.text("−50%", {14, 92}, {.font = "Unbounded-Black", .size = 66, .spacing = -14});
    // Centred at the burst's x of 196 and in the ground's colour, so it reads on the yellow.
    page.text("only\ntoday", {196, 192},
              {.font = "Unbounded-Black",
               .size = 28,
               .color = 0x111111,
               .side = middle,
               .spacing = -6,
               .leading = 0.88,
               .turn = -8});
}

void joinUs(TemplatePage& page) {
    page.ground(0xCDBBFF);
    page.text("join\nus", {20, 82},
              {.font = "Unbounded-Black", .size = 66, .color = 0x2A1766, .spacing = -14, .leading = 0.78});
    // 18 + 234 = 252 leaves 18 on the right as on the left; the text starts another 18 further in.
    page.box({18, 174, 234, 78}, 0x2A1766, 22);
    page.text("We need a barista\nwho likes mornings", {36, 207},
              {.font = "Manrope-ExtraBold", .size = 18.5, .leading = 0.95});
    page.sticker("Breakfast", "hot-beverage.png", {208, 96}, 88, {.turn = 8});
}

void portfolio(TemplatePage& page) {
    page.ground(0x111111);
    // 232 + 248 = 480, the right edge of a wide page.
    page.photo("lines", {232, 0, 248, 270}, {.part = {{0.5, 0.5}, 1}});
    page.text("port\nfolio", {24, 128}, {.font = "Montserrat-ExtraBold", .size = 80, .spacing = -14, .leading = 0.76});
    page.text("Ada Holm, architect", {28, 242}, {.font = "Montserrat", .size = 16});
}

void priceList(TemplatePage& page) {
    constexpr std::uint32_t wine = 0x5A1733;
    page.ground(0xF7DDE3);
    page.text("Маникюр", {135, 92}, {.font = "Forum-Regular", .size = 56, .color = wine, .side = middle});
    page.text("цены с первого марта", {135, 120}, {.font = "Jost", .size = 17, .color = wine, .side = middle});
    // The count of 5 must match the rows: a missing row would be filled with null pointers and
    // still reach page.text. Prices are text, which lets "от 100" stand beside plain sums.
    constexpr std::array<std::pair<const char*, const char*>, 5> prices{{{"классический", "1 500"},
                                                                         {"с покрытием", "2 400"},
                                                                         {"дизайн, ноготь", "от 100"},
                                                                         {"снять покрытие", "500"},
                                                                         {"педикюр", "2 900"}}};
    // Rows stand at 190, 234, 278, 322 and 366, with the last line at 380. A sixth would come at
    // 410, with its line at 424, close to the words at 438.
    double y = 190;
    for (const auto& [name, price] : prices) {
        page.text(name, {26, y}, {.font = "Jost", .size = 19, .color = wine});
        // 244 is 270 − 26, so the prices end as far from the right edge as the names start from
        // the left.
        page.text(price, {244, y}, {.font = "Jost", .size = 19, .color = wine, .side = right});
        page.line({26, y + 14}, {244, y + 14}, 0.7, 0xD99BAB);
        y += 44;
    }
    page.text("запись в сообщениях", {135, 438}, {.font = "BadScript", .size = 20, .color = wine, .side = middle});
}

void weMoved(TemplatePage& page) {
    page.ground(0xFF6B3D);
    page.text("мы\nпере\nехали", {18, 110},
              {.font = "Inter-Black", .size = 84, .color = 0x1A0B05, .spacing = -18, .leading = 0.74});
    page.box({18, 322, 234, 116}, 0x1A0B05, 16);
    page.text("Садовая, 14", {34, 366}, {.font = "Inter-Black", .size = 29, .color = 0xFFFFFF, .spacing = -6});
    page.text("вход со двора, под вывеской\n«Книги и кофе»", {35, 392},
              {.font = "Inter", .size = 13.5, .color = 0xFFD2C2});
}

void flatForRent(TemplatePage& page) {
    page.ground(0xF5F1EA);
    page.photo("room", {0, 0, 270, 208}, {.part = {{0.5, 0.3}, 1}});
    page.text("Сдаётся\nквартира", {20, 260},
              {.font = "GolosText-Bold", .size = 36, .color = 0x26302B, .spacing = -6, .leading = 0.9});
    page.text("две комнаты у парка, с 1 июня", {21, 330}, {.font = "GolosText-Bold", .size = 13.5, .color = 0x7C5A2B});
}

void kindWords(TemplatePage& page) {
    page.ground(0xE8F0E4);
    page.text("“", {14, 112}, {.font = "PlayfairDisplay-Black", .size = 130, .color = 0x7FA37A});
    page.text("The chair came on\nTuesday. The cat has\nnot left it since.", {22, 124},
              {.font = "SourceSerif4", .size = 23.5, .color = 0x1F3323, .leading = 1});
    page.text("Judith, Leeds", {23, 242}, {.font = "Jost", .size = 17, .color = 0x4E6B4C});
}

void lostCat(TemplatePage& page) {
    page.ground(0xFFFFFF);
    page.text("Пропал кот", {135, 74},
              {.font = "Roboto-Bold", .size = 45, .color = 0xD1202B, .side = middle, .spacing = -4});
    page.photo("tabby", {20, 96, 230, 200}, {.part = {{0.5, 0.5}, 1}});
    page.text("Рыжий, зовут Персик", {135, 332},
              {.font = "Roboto-Bold", .size = 21, .color = 0x1A1A1A, .side = middle});
    page.text("ушёл 3 мая у Речного вокзала\nпугливый, не ловите, позвоните", {135, 358},
              {.font = "Roboto", .size = 15.5, .color = 0x1A1A1A, .side = middle});
    // Has the x and width of the photo above, 20 and 230, which leaves 20 on both sides.
    page.box({20, 402, 230, 48}, 0xFFE14D, 10);
    page.text("8 900 555-01-42", {135, 434}, {.font = "Roboto-Bold", .size = 25, .color = 0x1A1A1A, .side = middle});
}

} // namespace

// The id names the output files and picks a design on the command line of make-templates, so
// renaming one changes both.
std::vector<Template> shops() {
    return {{"new-in", tall, newIn},         {"open-9-21", tall, openHours},  {"minus-50", square, minusFifty},
            {"join-us", square, joinUs},     {"portfolio", wide, portfolio},  {"manikyur", tall, priceList},
            {"my-pereehali", tall, weMoved}, {"sdaetsya", card, flatForRent}, {"kind-words", square, kindWords},
            {"propal-kot", tall, lostCat}};
}
