#include "Vantile/canvas/StickerView.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/items/Sticker.h"
#include "tests/editor/EditorTest.h"

namespace {

class EditorStickersTest : public EditorTest {
protected:
    void openStickers() {
        if (!editor()->hasPanel()) screen.tap("Add");
        screen.wait(0.5);
        screen.tap("Sticker");
        screen.wait(0.6);
    }
    void openPack(const char* name) {
        screen.tap(name);
        screen.wait(0.4);
        seePicture("Garden/butterfly.png");
    }
    // Stickers are read in the background.
    void seePicture(const char* sticker) {
        const CGPoint place = screen.find(QString::fromUtf8(sticker))->convertTo(nullptr, CGPoint{42, 45});
        waitFor(sticker, [&] { return screen.picture(1).pixelColor(int(place.x), int(place.y)).red() > 60; });
    }
    void carry(const char* sticker, CGPoint to, double hold) {
        const Ref<UIView> cell = screen.find(QString::fromUtf8(sticker));
        const CGPoint from = cell->convertTo(nullptr, CGPoint{cell->bounds().midX(), cell->bounds().midY()});
        screen.touchDown(from);
        screen.wait(hold);
        for (int step = 1; step <= 5; ++step) {
            screen.moveTo(from + (to - from) * (step / 5.0));
            screen.wait(0.02);
        }
    }
    Ref<Sticker> sticker(std::size_t number) { return as<Sticker>(elements()[number]->item.get()); }
    bool hasStem(const EditorPreviewModel& element) {
        const QImage picture = element.realtimeFinalImage->cgImage()->pixels();
        const QColor color = picture.pixelColor(picture.width() / 2, picture.height() * 7 / 8);
        return color.green() > 100 && color.green() > color.red();
    }
};

} // namespace

TEST_F(EditorStickersTest, stickersArePeeledOffTheirList) {
    newProject();
    openStickers();
    openPack("Garden");
    const CGPoint inList{195, 800}, onPage{120, 250}, beside{195, 20};

    carry("Garden/butterfly.png", inList, 0.3);
    screen.touchUp();
    screen.wait(1);
    carry("Garden/butterfly.png", beside, 0.3);
    screen.touchUp();
    screen.wait(1);
    EXPECT_TRUE(elements().empty()) << "neither let go in the list nor beside the page";

    screen.hold("Garden/tulip.png", 0.5);
    screen.wait(1);
    EXPECT_TRUE(elements().empty()) << "held for long, but carried nowhere";

    carry("Garden/butterfly.png", onPage, 0.3);
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_TRUE(elements().empty()) << "it went back";
    EXPECT_TRUE(screen.shows("Garden/butterfly.png"));

    carry("Garden/butterfly.png", onPage, 0.3);
    screen.wait(0.4);
    screen.save("editor-peeled");
    screen.touchUp();
    screen.wait(0.7);
    const CGRect canvas = page().editorFrame;
    screen.wait(0.5);
    ASSERT_EQ(elements().size(), 1u);
    const CGRect place = elements()[0]->normFrame;
    EXPECT_NEAR(canvas.minX() + place.midX() * canvas.width(), onPage.x, 1);
    screen.save("editor-peeled-off");

    // The list is there for more.
    carry("Garden/tulip.png", {250, 300}, 1);
    screen.touchUp();
    screen.wait(1.2);
    EXPECT_EQ(elements().size(), 2u);
    screen.tap("Undo");
    EXPECT_EQ(elements().size(), 1u);
    screen.hold("Garden/tulip.png", 0.3);
    waitFor("a slow click chooses as well", [&] { return !editor()->presentedViewController(); });
    EXPECT_EQ(elements().size(), 2u);
}

TEST_F(EditorStickersTest, besideThePageTheListIsThereForMore) {
    const CGPoint back{42, 100};
    screen.resize({1366, 768});
    newProject();
    openStickers();
    openPack("Garden");
    screen.tap("Garden/butterfly.png");
    screen.wait(0.5);
    screen.tap(back);
    screen.wait(0.5);
    openPack("Garden");
    seePicture("Garden/tulip.png");
    carry("Garden/tulip.png", placeOnPage(0.5, 0.2), 0.3);
    screen.touchUp();
    screen.wait(1);
    ASSERT_EQ(elements().size(), 2u);

    screen.tap("Sticker");
    screen.wait(0.5);
    screen.tap(back);
    screen.wait(0.5);
    screen.tap("Symbol");
    screen.wait(0.5);
    screen.tap("ear");
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    screen.save("editor-symbol-beside");
    EXPECT_TRUE(screen.shows("Choose a symbol"));
    screen.shortcut('z');
    screen.wait(0.5);
    screen.save("editor-symbol-taken-back");
    EXPECT_FALSE(screen.shows("Choose a symbol")) << "the element shows a tulip again";
    EXPECT_TRUE(screen.shows("Garden/tulip.png"));

    // A symbol is carried, too.
    screen.press(UIKey::Code::escape);
    screen.tap("Add");
    screen.wait(0.5);
    openStickers();
    screen.tap("Symbol");
    screen.wait(0.7);
    carry("ear", placeOnPage(0.3, 0.7), 0.3);
    const double held = onScreen<StickerView>()->bounds().height();
    screen.touchUp();
    screen.wait(1);
    ASSERT_EQ(elements().size(), 3u);
    EXPECT_LT(distance(center(elements()[2]->normFrame), {0.3, 0.7}), 0.01);
    EXPECT_NEAR(elements()[2]->normFrame->height() * elements()[2]->transform->m22 * page().editorFrame->height(), held,
                0.5);
}

TEST_F(EditorStickersTest, aStickerIsFoundByWhatItShowsAndReplaced) {
    newProject();
    openStickers();
    screen.tap("Search stickers");
    screen.type("zzz");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Nothing found"));
    screen.save("editor-stickers-none");
    screen.shortcut('a');
    screen.type("ladybug");
    screen.wait(0.5);
    screen.save("editor-stickers-found");
    EXPECT_FALSE(screen.shows("Nothing found"));
    EXPECT_FALSE(screen.shows("Weather"));
    openPack("Garden");
    screen.tap("Garden/butterfly.png");
    waitFor("the stickers close", [&] { return !editor()->presentedViewController(); });
    screen.wait(0.5);
    ASSERT_EQ(elements().size(), 1u);

    sticker(0)->contentMode = UIViewContentMode::scaleAspectFill;
    screen.tap("Sticker");
    screen.wait(0.8);
    screen.tap("Garden/sunflower.png");
    waitFor("a flower", [&] { return hasStem(*elements()[0]); });
    screen.save("editor-sticker-replaced");
    EXPECT_EQ(sticker(0)->contentMode, UIViewContentMode::scaleAspectFill);
    closePanel();
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(sticker(0)->stickerID, "butterfly.png");
}

TEST_F(EditorStickersTest, photosAreReplacedInTheirPanels) {
    pictures.photo("torn.jpg");
    newProject();
    addPhoto("Photo", "boat.jpg");
    ASSERT_EQ(elements().size(), 1u);
    screen.tap("Photo");
    screen.wait(0.8);
    screen.save("editor-photo-panel");
    screen.tap("Replace");
    see("torn.jpg");
    screen.wait(0.5);
    FileManager::write("torn", QUrl::fromLocalFile(pictures.path("torn.jpg")));
    screen.tap("torn.jpg");
    see("“torn.jpg” can't be opened. Please choose another picture.");
    screen.wait(0.5);
    screen.tap("OK");
    screen.wait(0.5);
    EXPECT_EQ(sticker(0)->image()->size(), CGSize(400, 300));
    screen.tap("Replace");
    see("tower.jpg");
    screen.wait(0.5);
    screen.tap("tower.jpg");
    waitFor("the other photo", [&] { return sticker(0)->image()->size() == CGSize(300, 600); });
    screen.wait(0.8);
    screen.press(UIKey::Code::escape);
    screen.wait(0.8);

    addPhoto("Background", "boat.jpg");
    screen.openMenu({50, 650});
    screen.wait(0.5);
    screen.tap("Edit");
    screen.wait(0.8);
    screen.save("editor-background-panel");
    screen.tap("Replace");
    see("tower.jpg");
    screen.wait(0.5);
    screen.tap("tower.jpg");
    waitFor("the other background", [&] { return page().backgroundPhoto.get()->size() == CGSize(300, 600); });
}
