/*
 * Exercises MaskCanvas through its public calls and checks the resulting pixels. Strokes go in
 * through paint and erase, and results come back through combined for the live selection or
 * exportMask for the mask, its box and the spared area. Undo works on states recorded by
 * pushSnapshot, so strokes must be followed by that call.
 */
#include "PhotoEditorKit/MaskCanvas.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <gtest/gtest.h>

namespace {

// A null combined image means nothing is selected, so it reads as alpha 0.
int selectedAt(const MaskCanvas& canvas, int x, int y) {
    return canvas.combined() ? qAlpha(canvas.combined()->cgImage()->pixels().pixel(x, y)) : 0;
}

} // namespace

TEST(MaskCanvas, isAsLargeAsThePhotoUpToItsLimit) {
    EXPECT_EQ(MaskCanvas({4000, 3000}).size(), (CGSize{1024, 768}));
    // The height of 0.2 must become 1, not round down to an empty canvas.
    EXPECT_EQ(MaskCanvas({300, 0.2}).size(), (CGSize{300, 1}));
}

TEST(MaskCanvas, KnowsWhatWasTakenOutOfTheSelection) {
    MaskCanvas canvas({200, 100});
    canvas.paint({20, 50}, {180, 50}, 15);
    EXPECT_FALSE(canvas.exportMask()->spared);
    canvas.erase({100, 50}, {160, 50}, 15);
    // With radius 15 the erasure spans x 85 to 175 and this stroke restores 135 to 195, so 110
    // stays spared while 160 does not.
    canvas.paint({150, 50}, {180, 50}, 15);
    const QImage spared = canvas.exportMask()->spared->cgImage()->pixels();
    EXPECT_EQ(qGray(spared.pixel(60, 50)), 0);
    EXPECT_EQ(qGray(spared.pixel(110, 50)), 255);
    EXPECT_EQ(qGray(spared.pixel(160, 50)), 0) << "painted again";
}

TEST(MaskCanvas, paintsErasesAndInverts) {
    MaskCanvas canvas({200, 100});
    EXPECT_FALSE(canvas.exportMask());
    canvas.paint({50, 50}, {150, 50}, 10);
    for (int x = 50; x <= 150; ++x)
        EXPECT_GT(selectedAt(canvas, x, 50), 200) << x;
    EXPECT_EQ(selectedAt(canvas, 100, 65), 0);
    const auto mask = canvas.exportMask();
    // The stroke ends at 50 and 150 reach out by the radius 10, to about 40 and 160; the tolerance
    // absorbs soft edges.
    EXPECT_NEAR(mask->box.minX(), 41, 1.5);
    EXPECT_NEAR(mask->box.maxX(), 160, 1.5);
    EXPECT_EQ(mask->mask->cgImage()->pixels().pixelColor(100, 50), QColor(Qt::white));

    canvas.invert();
    EXPECT_EQ(selectedAt(canvas, 5, 5), 255);
    EXPECT_LT(selectedAt(canvas, 100, 50), 20);
    canvas.paint({100, 50}, {100, 50}, 10);
    EXPECT_GT(selectedAt(canvas, 100, 50), 200);
    canvas.erase({0, 50}, {200, 50}, 20);
    EXPECT_LT(selectedAt(canvas, 100, 50), 20) << "from both layers";
    canvas.clear();
    EXPECT_FALSE(canvas.combined());
}

TEST(MaskCanvas, undoesWholeStrokes) {
    MaskCanvas canvas({100, 100});
    EXPECT_FALSE(canvas.undo());
    canvas.paint({20, 20}, {30, 20}, 5);
    canvas.paint({30, 20}, {80, 20}, 5);
    // Both segments precede one snapshot, so a single undo removes them together.
    canvas.pushSnapshot();
    EXPECT_TRUE(canvas.undo());
    EXPECT_FALSE(canvas.combined());
    EXPECT_TRUE(canvas.redo());
    EXPECT_GT(selectedAt(canvas, 60, 20), 200);
    // Leaves a redo pending, which the new strokes must discard.
    canvas.undo();
    for (int step = 0; step < 40; ++step) {
        canvas.paint({50, 50}, {50, 50}, 5);
        canvas.pushSnapshot();
    }
    EXPECT_FALSE(canvas.canRedo());
    int steps = 0;
    while (canvas.undo())
        ++steps;
    // Forty snapshots give only 23 undo steps because the history is capped.
    EXPECT_EQ(steps, 23);
}
