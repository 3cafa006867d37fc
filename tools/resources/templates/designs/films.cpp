// Pages with a film, on which the words arrive.

#include "Vantile/items/AnimationEffect.h"
#include "tools/resources/templates/Template.h"

namespace {

using enum AnimationEffect;

// Forwards to the static function of the same name in TemplatePage, so the pages below can write
// the call without the class name. The effect names are bare too, thanks to the using enum above.
Effects arriving(AnimationEffect effect, double seconds) {
    return TemplatePage::arriving(effect, seconds);
}

// The greeting is given 1.2 and the line under it 1.8, so the two do not arrive together. The
// pages below keep the same order, with the larger number on the later words.
void goodEvening(TemplatePage& page) {
    page.evening();
    page.text("добрый вечер", {135, 428},
              {.font = "Alice", .size = 38, .side = middle, .effects = arriving(fadeIn, 1.2)});
    page.text("день был длинный. отдыхайте", {135, 456},
              {.font = "Jost", .size = 17, .side = middle, .effects = arriving(slideUpIn, 1.8)});
}

// The point moves a little and the number beside it grows from 1 to 1.35 between the two film
// parts. The two phrases are 2 seconds apart, 1.5 and 3.5, to pace the breath.
void breathe(TemplatePage& page) {
    page.film("pier", {{0.56, 0.5}, 1}, {{0.56, 0.46}, 1.35});
    page.text("breathe in", {135, 92},
              {.font = "Comfortaa-Light", .size = 40, .side = middle, .effects = arriving(fadeIn, 1.5)});
    page.text("breathe out", {135, 420},
              {.font = "Comfortaa-Light", .size = 40, .side = middle, .effects = arriving(fadeIn, 3.5)});
}

void windIsUp(TemplatePage& page) {
    page.film("kite", {{0.62, 0.4}, 1}, {{0.74, 0.34}, 1.7});
    page.text("ветер\nесть!", {22, 352},
              {.font = "RussoOne", .size = 66, .leading = 0.8, .effects = arriving(slideUpIn, 0.8)});
    page.text("поле за школой, в пять", {24, 454}, {.font = "Jost", .size = 19, .effects = arriving(fadeIn, 1.6)});
}

// Here the film parts keep the same point and the number falls from 1.3 to 1, the reverse of the
// growth in the two pages above.
void lastLight(TemplatePage& page) {
    page.film("hill", {{0.5, 0.5}, 1.3}, {{0.5, 0.5}, 1});
    page.text(
        "made it\nto the top", {135, 356},
        {.font = "Caveat-Bold", .size = 62, .side = middle, .leading = 0.72, .effects = arriving(scaleCenterUp, 0.9)});
    page.text("1 482 m, 6 hours, 3 sandwiches", {135, 452},
              {.font = "Jost", .size = 17, .side = middle, .effects = arriving(fadeIn, 1.8)});
}

// The number stays at 1.6 in both parts and the point alone moves, so the gradient drifts without
// changing scale.
void comingSoon(TemplatePage& page) {
    page.film("gradient", {{0.1, 0.2}, 1.6}, {{0.42, 0.35}, 1.6});
    page.text("coming\nsoon", {135, 210},
              {.font = "Unbounded",
               .size = 46,
               .side = middle,
               .spacing = -10,
               .leading = 0.82,
               .effects = arriving(scaleCenterUp, 1)});
    page.text("Friday, noon", {135, 320},
              {.font = "Jost", .size = 24, .side = middle, .effects = arriving(fadeIn, 2.2)});
}

void stillAwake(TemplatePage& page) {
    page.film("twilight", {{0.35, 0.5}, 1}, {{0.62, 0.5}, 1});
    page.text("не спится", {135, 112},
              {.font = "BadScript", .size = 46, .side = middle, .effects = arriving(fadeIn, 1.4)});
    page.text("а вам?", {135, 164}, {.font = "BadScript", .size = 34, .side = middle, .effects = arriving(fadeIn, 3)});
}

} // namespace

// The six pages share the tall format, and their words are placed for it, down to y 456.
std::vector<Template> films() {
    return {{"dobryj-vecher", tall, goodEvening}, {"breathe", tall, breathe},        {"veter-est", tall, windIsUp},
            {"made-it", tall, lastLight},         {"coming-soon", tall, comingSoon}, {"ne-spitsya", tall, stillAwake}};
}
