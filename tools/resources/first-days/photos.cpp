/*
 * Lists the pictures that are a single photo filling its page, some with a shade over the lower
 * half. photo() and shot() return functions that draw later, when the size of the page is known,
 * and photoPictures() gives them names and widths. main.cpp adds this list to that of
 * pagePictures().
 */
#include "tools/resources/first-days/FirstPicture.h"

using namespace Qt::StringLiterals;

namespace {

std::function<void(TemplatePage&)> photo(const char* name, PhotoPart part = {}, double shaded = 0) {
    // Copies its values, since it runs long after photo() has returned. Of the name it copies just
    // the pointer, which is enough for literals.
    return [=](TemplatePage& page) {
        const CGSize size = page.size();
        page.photo(name, {0, 0, size.width, size.height}, {.part = part});
        if (shaded > 0) page.shade({0, size.height / 2, size.width, size.height / 2}, bottom, shaded);
    };
}

// Of a person who presses the button four times: no two are alike.
std::function<void(TemplatePage&)> shot(const char* name, PhotoPart part, int number) {
    constexpr PhotoPart moves[]{{{0, 0}, 1}, {{0.03, -0.02}, 1.09}, {{-0.03, 0.02}, 1.05}, {{0.02, 0.03}, 1.16}};
    // `number` has to be 0 to 3; it isn't checked.
    const PhotoPart& move = moves[number];
    // Middles are added and zooms multiplied: the dog at {0.55, 0.5} and 1.1 becomes {0.58, 0.48}
    // and about 1.2 in its second shot.
    return photo(name, {{part.middle.x + move.middle.x, part.middle.y + move.middle.y}, part.zoom * move.zoom});
}

} // namespace

std::vector<FirstPicture> photoPictures() {
    // main.cpp looks for "Before2" and "V5BgBag" by name to cut out their subjects, so renaming
    // them here loses the cut versions.
    std::vector<FirstPicture> all{{"HeroBg", tall, photo("dandelion", {{0.3, 0.5}, 1.15}, 0.7), 950},
                                  {"FeatureB", tall, photo("hill-tall"), 950},
                                  {"Before2", tall, photo("parrot-tall"), 950},
                                  {"V5SubsBg", tall, photo("dogs", {{0.42, 0.44}, 1.8}), 620},
                                  {"V5BgBag", tall, photo("airballoon-tall"), 620},
                                  {"V5TplPark", tall, photo("stream", {{0.5, 0.5}, 1}), 544},
                                  {"V5TplQuilo", tall, photo("dog-tall"), 544},
                                  {"V5TplGlasses", tall, photo("owl", {{0.55, 0.5}, 1}), 544},
                                  {"V5TplFriday", tall, photo("bulb", {{0.5, 0.5}, 1}), 544},
                                  {"V5TplTalk", tall, photo("mountains", {{0.45, 0.5}, 1}), 544}};
    constexpr std::pair<const char*, PhotoPart> subjects[]{{"dog", {{0.55, 0.5}, 1.1}},
                                                           {"mountains", {{0.55, 0.45}, 1.1}},
                                                           {"cat", {{0.5, 0.5}, 1.1}},
                                                           {"sunflower", {{0.5, 0.5}, 1.1}},
                                                           {"cocktail", {{0.5, 0.5}, 1.1}}};
    // Five subjects with four shots each; another subject needs four more rounds. For i = 7 it is
    // the second subject and its last shot, "photo2_4".
    for (int i = 0; i < 20; ++i) {
        const auto& [name, part] = subjects[i / 4];
        all.push_back({u"photo%1_%2"_s.arg(i / 4 + 1).arg(i % 4 + 1), card, shot(name, part, i % 4), 300});
    }
    return all;
}
