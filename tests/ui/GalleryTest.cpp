#include "tests/ui/Gallery.h"

#include "tests/support/ScreenDriver.h"

// For the eye: lay build/pictures/gallery-2x.png over the picture of the look.
TEST(GalleryTest, everyControlInEveryState) {
    ScreenDriver screen;
    const auto gallery = make<Gallery>();
    screen.window().setFrame({{}, Gallery::size});
    screen.window().addSubview(gallery);
    screen.wait(1);
    screen.save("gallery-2x", 2);
    screen.save("gallery-1x", 1);
}
