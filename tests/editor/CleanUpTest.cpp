#include "OrvaneKit/OrvaneProgressView.h"
#include "PellamComponents/TutorialCardView.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "tests/editor/EditorTest.h"
#include "tests/support/FullDisk.h"

#include <QPainter>

using namespace Qt::StringLiterals;

TEST_F(EditorTest, theMainScreenTakesThingsOutOfAPhoto) {
    // More pixels than a canvas needs.
    QImage lawn(2400, 2400, QImage::Format_RGB32);
    lawn.fill(QColor(70, 110, 90));
    QPainter painter(&lawn);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(200, 40, 30));
    painter.drawEllipse(QPoint(1200, 1200), 160, 160);
    painter.end();
    lawn.save(pictures.path("lawn.png"));

    screen.drag("Collage", {-250, 0});
    screen.wait(1);
    screen.tap("Clean up");
    screen.wait(0.5);
    see("lawn.png");
    screen.resize({1366, 768});
    screen.wait(0.5);
    screen.tap("lawn.png");
    see("Paint what to remove · then Erase");
    screen.wait(0.5);
    const char* const hint = "Paint over what should go, then press Erase. Ctrl + wheel brings you closer.";
    // It was opened in a wide window.
    screen.resize({390, 844});
    screen.wait(0.5);
    const auto card = onScreen<TutorialCardView>();
    EXPECT_TRUE(screen.window().bounds().contains(card->convertTo(nullptr, card->bounds())));
    screen.tap(hint);
    screen.wait(0.5);
    screen.drag(CGPoint{175, 367}, {40, 0});
    screen.save("clean-up-painted");
    screen.tap("Erase");
    see("Removed · paint to erase more");
    screen.save("clean-up-removed");
    {
        const FullDisk disk;
        screen.tap("Done");
        waitFor("the editor closes", [&] { return !screen.shows("Cancel"); });
        see("Cancel");
    }
    screen.wait(1);
    waitFor("the photo", [&] { return screen.picture(1).pixelColor(195, 367).green() > 80; });
    screen.save("clean-up-not-saved");
    EXPECT_TRUE(pictures.saved().empty());
    screen.press(UIKey::Code::escape);
    see("Your changes are not saved yet.");
    screen.tap("Cancel");
    screen.wait(0.5);
    screen.tap("Done");
    bool isLostAtTheEnd = false;
    waitFor("the file", [&] {
        const bool isSaved = !pictures.saved().empty();
        isLostAtTheEnd = isLostAtTheEnd || (!isSaved && screen.window().programMayEnd());
        return isSaved;
    });
    EXPECT_FALSE(isLostAtTheEnd);
    const QImage saved(PHPhotoLibrary::ownFolder() + u"/Clean up.png"_s);
    EXPECT_EQ(saved.size(), lawn.size());
    EXPECT_LT(qRed(saved.pixel(1200, 1200)), 80);
}

TEST_F(EditorTest, whoeverGoesOnIsNotCalledBackToAPhotoThatHasBeenRead) {
    pictures.photo("lawn.jpg", {4000, 4000}, "olive");
    screen.drag("Collage", {-250, 0});
    screen.wait(1);
    screen.tap("Clean up");
    see("lawn.jpg");
    screen.wait(0.5);
    screen.touchDown("lawn.jpg");
    screen.touchUp();
    Ref<OrvaneProgressView> sign;
    waitFor("the sign", [&] {
        sign = onScreen<OrvaneProgressView>();
        return sign && sign->alpha() == 1 && !screen.shows("lawn.jpg");
    });
    // The photo is there, and its preview not yet.
    waitFor("the photo", [&] { return sign->alpha() == 0; });
    screen.touchDown("Collage");
    screen.touchUp();
    EXPECT_FALSE(screen.until([&] { return screen.shows("Brush"); }, 2)) << "over the collages";
    EXPECT_FALSE(screen.shows("Clean up"));
}
