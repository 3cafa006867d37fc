/*
 * Shows the gallery in a window of its size, saves pictures at two scales and compares chosen
 * pixels with expected colours. The gallery sits at the window's origin and the compared picture
 * has one pixel to a point, so the places in the table can be worked out from the coordinates in
 * Gallery.cpp.
 */
#include "tests/ui/Gallery.h"

#include "tests/support/ScreenDriver.h"

#include <QColor>

// For the eye there is build/pictures/gallery-2x.png, to be laid over the picture of the look. The colours here are
// those of that picture.
TEST(GalleryTest, everyStateHasItsColours) {
    ScreenDriver screen;
    screen.window().setFrame({{}, Gallery::size});
    screen.window().addSubview(make<Gallery>());
    // The spinners have gone round once.
    screen.wait(1);
    screen.save("gallery-2x", 2);
    screen.save("gallery-1x", 1);
    const QImage picture = screen.picture(1);

    // The focused button begins at 469 - 62 = 407, so 406 is the gap and 404 the ring. A pressed
    // one would begin at 271, but has shrunk, and the card shows there.
    const struct {
        const char* name;
        int x, y;
        QRgb color;
    } points[] = {{"next step", 145, 135, 0xFFDE54},
                  {"pressed", 280, 135, 0xE6C84C},
                  {"beyond its smaller edge", 271, 135, 0x161513},
                  {"line of the focus", 404, 135, 0xFFDE54},
                  {"gap within that line", 406, 135, 0x161513},
                  {"disabled", 555, 135, 0x8B7A33},
                  {"quiet", 145, 195, 0x2B2926},
                  {"quiet, pressed", 280, 195, 0x3F3C37},
                  {"quiet, disabled", 555, 195, 0x201F1C},
                  {"plain, pressed", 280, 255, 0x282725},
                  {"danger", 145, 315, 0x3B231F},
                  {"icon in a panel", 118, 530, 0x2B2926},
                  {"icon in a bar, pressed", 165, 591, 0x282725},
                  {"segment", 470, 453, 0x2B2926},
                  {"chosen segment", 580, 453, 0x55514A},
                  {"switch that is off", 500, 596, 0x57534D},
                  {"its knob", 475, 596, 0xFFFFFF},
                  {"switch that is on", 535, 596, 0xFFDE54},
                  {"its knob", 560, 596, 0x14120F},
                  {"chosen chip", 525, 664, 0xF7F3EC},
                  {"track of a slider", 60, 1097, 0x616161},
                  {"field", 300, 1276, 0x2B2926},
                  {"field with an error", 300, 1428, 0x412724},
                  {"progress", 660, 1122, 0xFFDE54},
                  {"what is left of it", 790, 1122, 0x3B3A38}};
    for (const auto& [name, x, y, expected] : points) {
        // QColor ignores the alpha of a QRgb, so the table can leave it out.
        const QColor seen = picture.pixelColor(x, y), wanted(expected);
        // The channel that is furthest off counts: 0xFFDC55 against 0xFFDE54 differs by 0, 2 and
        // 1, which makes 2 and passes.
        const int difference = std::max({std::abs(seen.red() - wanted.red()), std::abs(seen.green() - wanted.green()),
                                         std::abs(seen.blue() - wanted.blue())});
        EXPECT_LE(difference, 3) << name << ": " << seen.name().toStdString();
    }
}
