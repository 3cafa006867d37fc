#include "tests/editor/EditorTest.h"

TEST_F(EditorTest, theFilmOfAPageHasARowWithItsClips) {
    pictures.video("surf.mov", 2);
    newProject();
    addPhoto("Background", "surf.mov");
    ASSERT_TRUE(page().videoAsset.get());
    addText("waves");
    endTyping();
    screen.tap("Layers");
    screen.wait(0.5);
    see("VIDEO");
    EXPECT_TRUE(screen.shows("waves"));
    page().splitClip(CMTime::fromSeconds(1, 1000));
    see("VIDEO · 2 clips");
    screen.tap("lock.open");
    EXPECT_TRUE(page().backgroundModel->additionalInfo->isLocked);
    waitFor("its pictures", [&] { return screen.picture(1).pixelColor(100, 538).saturation() > 60; });
    screen.save("layers-film");
}
