/*
 * Draws seven pages for songs, concerts and releases, several of them built from plain figures
 * instead of photos. Records, clouds and hills come from circles and outlines stacked or united in
 * a set order, and player bars are a full-length track with a shorter bar over it. Such drawings
 * depend on repeated centres and colours, which are written out at each use and must be changed
 * together. music() pairs the functions with names and formats for the catalogue.
 */
#include "tools/resources/templates/Template.h"

namespace {

void friday(TemplatePage& page) {
    page.photo("gradient", {0, 0, 270, 480}, {.part = {{0.35, 0.5}, 1}});
    page.text("friday", {135, 118}, {.font = "Comfortaa-Light", .size = 72, .side = middle, .spacing = -8});
    page.text("on repeat", {135, 148}, {.font = "Nunito-Black", .size = 20, .side = middle});
    page.box({20, 336, 230, 108}, 0x1B1038, 20);
    page.photo("lamps", {36, 352, 46, 46}, {.corner = 9});
    page.text("Warm rain", {94, 373}, {.font = "Nunito-Black", .size = 18});
    page.text("The Porch", {94, 393}, {.font = "Nunito-Black", .size = 14, .color = 0xB9A9E8});
    page.box({36, 420, 198, 4}, 0x5D4F87, 2);
    // The played part starts with the track and is 78 long, so it ends at 36 + 78 = 114, where the
    // knob is centred. To show another position, change this width and the knob's x together.
    page.box({36, 420, 78, 4}, 0xFFFFFF, 2);
    page.shape(circle({114, 422}, 6), 0xFFFFFF);
}

void liveTonight(TemplatePage& page) {
    page.ground(0xF03A2E);
    page.photo("bulb", {35, 92, 200, 200}, {.corner = 100});
    page.text("LIVE", {135, 78}, {.font = "Bebas Neue", .size = 92, .color = 0x140505, .side = middle, .spacing = 4});
    page.text("THE PORCH", {135, 342}, {.font = "Bebas Neue", .size = 53, .side = middle, .spacing = 6});
    page.text("Thursday, 9 pm · Cellar 12 · no tickets", {135, 374},
              {.font = "Oswald", .size = 15, .color = 0x140505, .side = middle});
}

void songsForRain(TemplatePage& page) {
    page.ground(0x2C3E8F);
    // The parts are united into one shape before filling, so the cloud is a single figure. The
    // rectangle closes the gaps below: its base, 110 + 36 = 146, is also the lowest point of the
    // two outer circles.
    page.shape(circle({96, 116}, 30)
                   .united(circle({140, 92}, 42))
                   .united(circle({184, 118}, 28))
                   .united(rectangle({96, 110, 88, 36})),
               0xDCE4FF);
    // Four drops start 36 apart, and each slants 10 to the left over a fall of 26.
    for (const double x : {82.0, 118.0, 154.0, 190.0})
        page.line({x, 160}, {x - 10, 186}, 5, 0x8FA6FF);
    page.text("songs for rain", {135, 238}, {.font = "Comfortaa-Bold", .size = 30, .side = middle, .spacing = -4});
}

void vinylNight(TemplatePage& page) {
    page.ground(0xEFE7D8);
    page.shape(circle({135, 258}, 128), 0x141414);
    // A groove is a lighter disc with a black one 0.9 smaller on top. The radii must go from large
    // to small, because each black disc would cover the smaller rings drawn before it.
    for (const double radius : {114.0, 100.0, 86.0, 72.0}) {
        page.shape(circle({135, 258}, radius), 0x2E2E2E);
        page.shape(circle({135, 258}, radius - 0.9), 0x141414);
    }
    page.shape(circle({135, 258}, 46), 0xE4572E);
    // The hole is a dot in the ground colour, so it has to follow any change of the ground.
    page.shape(circle({135, 258}, 5), 0xEFE7D8);
    page.text("вечер\nвинила", {135, 66},
              {.font = "RussoOne", .size = 46, .color = 0x141414, .side = middle, .leading = 0.8});
    page.text("приносите свои пластинки", {135, 424},
              {.font = "Jost", .size = 18.5, .color = 0x141414, .side = middle});
    page.text("сб, 20:00", {135, 450}, {.font = "RussoOne", .size = 20, .color = 0xE4572E, .side = middle});
}

void karaoke(TemplatePage& page) {
    page.ground("AfterDark", "velvet.webp");
    page.sticker("Party", "microphone.png", {135, 262}, 168, {.turn = 12});
    // The shadow has no offset, so it spreads evenly around the letters and reads as a glow.
    page.text("sing\nit badly", {135, 92},
              {.font = "Pacifico",
               .size = 56,
               .color = 0x7CF3FF,
               .side = middle,
               .leading = 0.64,
               .effects = shadow(0x22C7FF, {0, 0}, 24)});
    page.text("karaoke, every Thursday", {135, 430}, {.font = "Nunito-Black", .size = 19, .side = middle});
}

void albumOut(TemplatePage& page) {
    page.photo("moonwalk", {0, 0, 270, 270});
    page.box({0, 264, 270, 216}, 0x0B0B0D);
    page.text("new\nalbum", {18, 330}, {.font = "Unbounded", .size = 52, .spacing = -14, .leading = 0.82});
    page.text("“Far side”, out at midnight", {20, 412}, {.font = "Jost", .size = 17.5, .color = 0xB8B8C4});
    page.line({20, 436}, {250, 436}, 3, 0x3A3A44);
    // The white line covers the first 76 of the 230 of the track, about a third.
    page.line({20, 436}, {96, 436}, 3, 0xFFFFFF);
}

void openAir(TemplatePage& page) {
    page.ground(GradientType::trueSunset);
    page.shape(circle({135, 250}, 82), 0xFFE9A8);
    // Drawn after the sun, this hill hides its lower part, as the sun reaches down to y 332. Both
    // hills go past the page at the sides and close at y 520, and the second, darker one stands in
    // front.
    page.shape(blob({{-40, 330}, {50, 276}, {150, 312}, {310, 262}, {310, 520}, {-40, 520}}), 0x8C1D4B);
    page.shape(blob({{-40, 396}, {70, 352}, {190, 386}, {310, 350}, {310, 520}, {-40, 520}}), 0x4A0F38);
    page.text("музыка\nна холме", {135, 88},
              {.font = "Comfortaa-Bold", .size = 46, .side = middle, .spacing = -8, .leading = 0.86});
    page.text("5 июля, с заката", {135, 440}, {.font = "Nunito-Black", .size = 22, .color = 0xFFE9A8, .side = middle});
}

} // namespace

std::vector<Template> music() {
    return {{"friday", tall, friday},
            {"live-tonight", poster, liveTonight},
            {"songs-for-rain", square, songsForRain},
            {"vecher-vinila", tall, vinylNight},
            {"sing-it-badly", tall, karaoke},
            {"new-album", tall, albumOut},
            {"muzyka-na-holme", tall, openAir}};
}
