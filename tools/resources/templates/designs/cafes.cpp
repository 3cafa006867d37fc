/*
 * Draws ten ready-made pages about food and cafés and lists them for the template catalogue. A
 * page function gets a TemplatePage by reference, lays a ground and puts photos, shapes, stickers
 * and words on it. Call order is stacking order, so a later call covers an earlier one where they
 * overlap. The functions share no state and sit in an unnamed namespace, so cafes() is the way in:
 * it joins a function to a name and a page format without calling it.
 */
#include "tools/resources/templates/Template.h"

#include <array>

namespace {

void slowSunday(TemplatePage& page) {
    page.ground(0xF1E3CE);
    page.photo("coffee", arch({40, 40, 190, 250}));
    // Options left out of the braces take their defaults. Those given must stay in the order the
    // struct declares them, or the designated initialisers do not compile.
    page.text("slow\nsunday", {135, 346},
              {.font = "PlayfairDisplay", .size = 60, .color = 0x6B2415, .side = middle, .leading = 0.68});
    page.text("BREAKFAST TILL FOUR", {135, 430},
              {.font = "Jost", .size = 11.5, .color = 0x6B2415, .side = middle, .spacing = 40});
}

void breakfastMenu(TemplatePage& page) {
    constexpr std::uint32_t cream = 0xF6E9D3;
    page.ground(0x1F3B30);
    // A corner of 80 is half of the 160 side, which turns the square photo into a circle. It spans
    // x 55 to 215, so its middle is 135, the same x as the centred words.
    page.photo("fig", {55, 40, 160, 160}, {.part = {{0.48, 0.5}, 1.1}, .corner = 80});
    page.text("Завтраки", {135, 256}, {.font = "Yeseva one", .size = 47, .color = cream, .side = middle});
    // The count of 3 has to follow the rows: a fourth row would not compile, and a missing one
    // would leave null pointers for the loop to pass on as text.
    constexpr std::array<std::pair<const char*, const char*>, 3> dishes{
        {{"Сырники с инжиром", "420"}, {"Каша на кокосовом", "360"}, {"Тост с рикоттой", "390"}}};
    // Rows fall at 302, 340 and 378, with their rules 12 lower. A fourth row would stand at 416
    // with a rule at 428, running into the closing words at 436.
    double y = 302;
    for (const auto& [dish, price] : dishes) {
        page.text(dish, {30, y}, {.font = "Jost", .size = 15.5, .color = cream});
        page.text(price, {240, y}, {.font = "Jost", .size = 15.5, .color = cream, .side = right});
        page.line({30, y + 12}, {240, y + 12}, 0.7, 0x5E7468);
        y += 38;
    }
    page.text("до полудня", {135, 436}, {.font = "BadScript", .size = 19, .color = cream, .side = middle});
}

void secondCup(TemplatePage& page) {
    page.ground(0xEB432E);
    page.photo("cups", {0, 258, 270, 222});
    page.text("30%", {18, 104}, {.font = "Unbounded-Black", .size = 76, .color = 0xF6E9D3, .spacing = -8});
    page.text("off every\nsecond cup", {20, 152},
              {.font = "Unbounded-Black", .size = 25, .color = 0xF6E9D3, .leading = 0.92});
    page.text("Fridays, 8 to 11", {21, 226}, {.font = "Jost", .size = 16, .color = 0xF6E9D3});
}

void soupWeek(TemplatePage& page) {
    page.ground(0xFBE3C0);
    page.shape(circle({135, 322}, 150), 0xFFFFFF);
    page.shape(circle({135, 322}, 134), 0xE8761A);
    // This disc is 8 smaller in radius than the one under it and sits 4 lower, so the darker
    // orange shows as a rim 12 wide at the top and 4 wide at the bottom.
    page.shape(circle({135, 326}, 126), 0xF59A36);
    page.shape(
        blob(
            {{70, 282}, {112, 252}, {168, 262}, {176, 296}, {146, 308}, {118, 294}, {134, 280}, {112, 276}, {94, 300}}),
        0xFFF1DC);
    constexpr CGPoint seeds[] = {{206, 286}, {220, 304}, {198, 312}, {62, 322}, {84, 336}};
    for (const CGPoint& seed : seeds)
        page.shape(circle(seed, 4.5), 0x5E7A2E);
    page.text("soup\nweek", {135, 84},
              {.font = "Montserrat-ExtraBold",
               .size = 74,
               .color = 0x7A2A0C,
               .side = middle,
               .spacing = -10,
               .leading = 0.7});
}

void sushiNight(TemplatePage& page) {
    page.ground(0x16181D);
    page.photo("sushi", {0, 0, 270, 270});
    // The shade lies between photo and words and covers y 110 to 270, where both lines stand.
    // Drawn before the photo it would be hidden.
    page.shade({0, 110, 270, 160}, bottom, 0.9, 0x0B0712);
    page.text("суши-среда", {18, 222}, {.font = "Unbounded-Black", .size = 31, .spacing = -8});
    page.text("второй сет за полцены", {19, 246}, {.font = "Jost", .size = 16.5, .color = 0xF3D9E8});
}

void pancakes(TemplatePage& page) {
    page.ground(0x8E1B1F);
    page.photo("pancakes", {24, 190, 222, 222}, {.corner = 111});
    page.text("Масленица", {135, 94}, {.font = "Lobster", .size = 48, .color = 0xFFD98A, .side = middle});
    page.text("печём блины\nвсю неделю", {135, 130}, {.font = "Neucha", .size = 24, .side = middle, .leading = 0.9});
    page.text("16–22 февраля", {135, 446}, {.font = "Jost", .size = 17, .color = 0xFFD98A, .side = middle});
}

void happyHour(TemplatePage& page) {
    page.ground(0xFFF2DC);
    page.photo("cocktail", {0, 150, 270, 330}, {.part = {{0.52, 0.5}, 1}});
    page.text("happy\nhour", {20, 68}, {.font = "Pacifico", .size = 54, .color = 0xE2333F, .leading = 0.62});
    page.text("5–7", {250, 70}, {.font = "Oswald-Bold", .size = 42, .color = 0x0E8CA8, .side = right});
    page.text("every day", {250, 92}, {.font = "Jost", .size = 16, .color = 0x0E8CA8, .side = right});
}

void freshBread(TemplatePage& page) {
    page.ground(0xF4C95D);
    page.shape(circle({135, 262}, 112), 0xF8DA8C);
    // The sticker shares the circle's centre. Half of its 176 is 88 against a radius of 112, which
    // leaves about 24 of the paler disc on either side.
    page.sticker("Breakfast", "croissant.png", {135, 262}, 176, {.turn = -8});
    page.text("хлеб\nиз печи", {135, 82},
              {.font = "Yeseva one", .size = 52, .color = 0x5B2A0B, .side = middle, .leading = 0.8});
    page.text("в 8:00 и в 16:00", {135, 424},
              {.font = "GolosText-Bold", .size = 22, .color = 0x5B2A0B, .side = middle});
}

void lemonade(TemplatePage& page) {
    constexpr std::uint32_t green = 0x1D4D3A;
    page.ground(0xFFF9E3);
    page.box({0, 0, 270, 128}, 0xFFD84A);
    page.text("Lemonade", {20, 74}, {.font = "Yeseva one", .size = 43, .color = green});
    page.text("for four, in ten minutes", {21, 102}, {.font = "Jost", .size = 16, .color = green});
    // Five items step by 36 from 168 to 312, which leaves room before the last line at 374. A
    // sixth would stand at 348.
    double y = 168;
    for (const char* each :
         {"5 lemons", "1 l cold water", "4 spoons of honey", "a handful of mint", "ice, lots of it"}) {
        // The mark is set 6 higher than the y of its words, at 162 for the first item, to line up
        // with the letters.
        page.sticker("Scribbles", "check.png", {32, y - 6}, 20, {.tint = 0xE8A400});
        page.text(each, {52, y}, {.font = "ShantellSans", .size = 20, .color = green});
        y += 36;
    }
    page.text("Squeeze, stir, sit outside.", {21, 374}, {.font = "Caveat-Bold", .size = 25, .color = 0xC98A00});
}

void weOpen(TemplatePage& page) {
    page.ground(0xF3EEE6);
    page.photo("lamps", {0, 0, 270, 300}, {.part = {{0.5, 0.4}, 1}});
    page.text("we open\non Saturday", {20, 350},
              {.font = "Manrope-ExtraBold", .size = 38, .color = 0x1B1B1B, .spacing = -8, .leading = 0.82});
    page.text("first coffee is on us\n12 Mill Lane, from 9", {21, 424},
              {.font = "Manrope", .size = 15.5, .color = 0x1B1B1B, .leading = 0.95});
}

} // namespace

std::vector<Template> cafes() {
    // The format has to suit the coordinates in the function: sushiNight fills 270 by 270 and is
    // listed as square. A page function missing from this list cannot be reached from outside.
    return {{"slow-sunday", tall, slowSunday}, {"zavtraki", tall, breakfastMenu},   {"second-cup", tall, secondCup},
            {"soup-week", card, soupWeek},     {"sushi-sreda", square, sushiNight}, {"maslenitsa", tall, pancakes},
            {"happy-hour", tall, happyHour},   {"hleb-iz-pechi", tall, freshBread}, {"lemonade", poster, lemonade},
            {"we-open", tall, weOpen}};
}
