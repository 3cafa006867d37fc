/*
 * Drives the layer panel by touch and checks it against the page. The fixture holds the screen and
 * a panel that is not yet in the window. A test first puts its items on the page, then calls
 * open(), and from there works with window coordinates. The panel grows upwards from a fixed lower
 * edge by 55 points a row plus 16 of padding, so the place of a row follows from the number of
 * rows.
 */
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/layers/LayerView.h"
#include "platform/foundation/UndoManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/ui/UIViewController.h"
#include "tests/canvas/CanvasScreen.h"

namespace {

class Layers : public testing::Test {
protected:
    // The frame ends at 58 + 688 = 746, on which the row positions in the tests rely. The wait
    // lets the panel finish opening before it is measured or touched.
    void open() {
        panel->setFrame({0, 58, 390, 688});
        screen.window().rootViewController()->view()->addSubview(panel);
        panel->setDataSource(screen.canvas);
        panel->expandPanel();
        screen.wait(0.5);
    }
    QStringList rows() { return screen.text().split('\n'); }

    CanvasScreen screen;
    const Ref<LayerView> panel = make<LayerView>();
};

} // namespace

TEST_F(Layers, RowsFollowThePageAndChangeIt) {
    screen.setBackground(CanvasScreen::landscape());
    const auto sun = screen.addSquare({100, 200});
    const auto cloud = screen.add(CanvasScreen::square(Qt::white), {250, 200}, 80);
    const auto photo = screen.add(CanvasScreen::landscape(), {180, 450}, 160);
    const auto folder = screen.group({sun, cloud});
    folder->title = "Night sky";
    photo->additionalInfo->shadowEnabled = true;
    photo->additionalInfo->alpha = 0.8;
    const auto mask = Sticker::withPicture(StickerKind::photo);
    mask->serializedImageData = pngData(make<CGImage>(CanvasScreen::ring()));
    photo->additionalInfo->mask = mask;
    open();
    // Six rows make 346 points, so the panel starts at 746 - 346 = 400. After 8 of padding the
    // fourth row, the photo's, covers 573 to 628.
    screen.tap({150, 590});
    screen.wait(0.5);
    EXPECT_EQ(screen.selected(), photo->id);
    screen.save("layers");
    // Folder, two in it, the photo with its mask, the background.
    EXPECT_EQ(panel->panelHeight(), 16 + 6 * 55);

    screen.tap("Night sky");
    screen.wait(0.5);
    EXPECT_FALSE(folder->additionalInfo->isExpanded);
    EXPECT_EQ(panel->panelHeight(), 16 + 4 * 55);
    photo->additionalInfo->mask = nullptr;
    screen.wait(0.5);
    EXPECT_EQ(panel->panelHeight(), 16 + 3 * 55);
}

TEST_F(Layers, ARowIsDraggedIntoAFolderAndBack) {
    const auto sun = screen.addSquare({100, 200});
    const auto star = screen.add(CanvasScreen::ring(), {250, 200}, 80);
    const auto folder = screen.group({sun});
    folder->title = "Night sky";
    screen.forgetUndo();
    open();
    EXPECT_EQ(screen.page().groupWith(star->id)->id, screen.page().rootGroup->id);
    const Ref<UIView> row = screen.find("Night sky");
    const double top = row->convertTo(nullptr, row->bounds()).midY();
    screen.save("layers-drag");
    // The star lies behind the folder or before it.
    const bool isBelow = screen.page().rootGroup->rows().back() == star->id;
    // A star below starts two rows under the folder, past the sun's row, and goes up to top + 60.
    // A star above starts one row over the folder and goes down to top + 5.
    screen.drag({42, isBelow ? top + 110 : top - 55}, {0, isBelow ? -50.0 : 60.0}, 1);
    screen.wait(0.5);
    screen.save("layers-dropped");
    EXPECT_EQ(screen.page().groupWith(star->id), folder);
    screen.canvas->undoManager()->undo();
    EXPECT_EQ(screen.page().groupWith(star->id)->id, screen.page().rootGroup->id);

    // One that is put back has not been moved.
    screen.forgetUndo();
    screen.touchDown(CGPoint{42, isBelow ? top + 110 : top - 55});
    // The last stop is 0, so the finger lifts where it began.
    for (const double way : {isBelow ? -50.0 : 60.0, 0.0}) {
        screen.moveTo({42, (isBelow ? top + 110 : top - 55) + way});
        screen.wait(0.3);
    }
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_FALSE(screen.canvas->undoManager()->canUndo());
}

TEST_F(Layers, ARowArrivesAlsoWhileAFilmPlays) {
    const auto sun = screen.addSquare({100, 200});
    const auto star = screen.add(CanvasScreen::ring(), {250, 200}, 80);
    open();
    const auto order = [&] { return screen.page().rootGroup->rows(); };
    const auto before = order();
    const double firstRow = 746 - panel->panelHeight() + 8 + 55 / 2.0;
    screen.touchDown(CGPoint{42, firstRow});
    screen.wait(0.6);
    // A row is 55 high, so 70 points carry it past its neighbour.
    for (const double way : {20, 50, 70}) {
        screen.moveTo({42, firstRow + way});
        screen.wait(0.1);
    }
    // The time of the page changes while the row is still held; the drag must outlive that.
    screen.page().currentTime = CMTime(1, 2);
    screen.wait(0.1);
    screen.touchUp();
    screen.wait(0.5);
    ASSERT_EQ(before.size(), 2U);
    EXPECT_EQ(order(), (std::vector{before[1], before[0]}));
}
