#include "Vantile/items/ImageItem.h"
#include "Vantile/items/Sticker.h"
#include "tests/editor/EditorTest.h"

// Photos and films on their way to the page.
class MediaTest : public EditorTest {
protected:
    void openPicker(const char* tile) {
        screen.tap("Add");
        screen.wait(0.5);
        screen.tap(tile);
        screen.wait(0.5);
        see("boat.jpg");
        screen.wait(0.5);
    }
    void pickerCloses() {
        waitFor("the picker closes", [&] { return !editor()->presentedViewController(); });
        screen.wait(0.5);
    }
};

TEST_F(MediaTest, severalPhotosAreSeenBesideEachOtherAndOneIsReplaced) {
    newProject();
    openPicker("Photo");
    screen.tap("boat.jpg");
    screen.tap("tower.jpg");
    screen.save("media-photos");
    screen.tap("Add");
    pickerCloses();
    screen.save("media-two-photos");
    ASSERT_EQ(elements().size(), 2u);
    const auto tower = elements()[1];
    EXPECT_GT(tower->normFrame->midX(), elements()[0]->normFrame->midX());
    EXPECT_EQ(editor()->baseEditorView->focusedPreview->preview->placebleModel->id, tower->id);

    const auto before = as<Sticker>(tower->item.get());
    before->tintColor = Gradient();
    const CGPoint place = placeOf(*tower);
    screen.openMenu(placeOf(*tower));
    screen.wait(0.5);
    screen.save("media-menu");
    screen.tap("Replace photos");
    see("boat.jpg");
    screen.wait(0.5);
    screen.save("media-replace");
    screen.tap("boat.jpg");
    pickerCloses();
    const auto after = as<Sticker>(tower->item.get());
    EXPECT_NE(after, before);
    EXPECT_EQ(after->tintColor, before->tintColor);
    EXPECT_EQ(after->image()->size(), CGSize(400, 300));
    EXPECT_EQ(placeOf(*tower), place);
    screen.save("media-replaced");
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(as<Sticker>(tower->item.get())->image()->size(), CGSize(300, 600));
}

TEST_F(MediaTest, aPageKeepsToPhotosOrToFilms) {
    pictures.video("waves.mov", 2, {180, 320});
    newProject();
    openPicker("Full page");
    EXPECT_TRUE(screen.shows("waves.mov"));
    screen.tap("tower.jpg");
    pickerCloses();
    const auto background = page().backgroundModel.get();
    openPicker("Full page");
    EXPECT_FALSE(screen.shows("waves.mov"));
    screen.tap("tower.jpg");
    pickerCloses();
    EXPECT_EQ(page().backgroundModel.get(), background) << "the same photo again changes nothing";
    openPicker("Full page");
    screen.tap("boat.jpg");
    pickerCloses();
    EXPECT_NE(page().backgroundModel.get(), background);
}
