/*
 * Puts picked photos on a page, as its background or in place of a sticker's photo, and checks
 * what undo, redo and an unreadable file do. The photos come from picked(), which writes them to a
 * temporary file whose URL goes to setBackgroundMedia or replacePhoto. The two answer a failure
 * differently, one by throwing Error and the other by returning false, and both must leave the
 * page as it was.
 */
#include "Vantile/imports/PageMedia.h"

#include "PellamFoundation/Images.h"
#include "Vantile/imports/PickedAsset.h"
#include "Vantile/imports/StickerURL.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UndoManager.h"
#include "platform/graphics/ImageData.h"
#include "tests/canvas/CanvasScreen.h"

#include <array>

using namespace Qt::StringLiterals;

namespace {

// The name is fixed, so a later call writes to the same URL. The unused zero bytes come after the
// end of the PNG data, where they enlarge the file without changing the picture.
QUrl picked(const QImage& photo, qsizetype unusedBytes = 0) {
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), u"picked.png"_s);
    FileManager::write(pngData(make<CGImage>(photo)) + QByteArray(unusedBytes, 0), file);
    return file;
}

} // namespace

TEST(PageMediaTest, aPhotoFillsThePage) {
    CanvasScreen screen;
    setBackgroundMedia(screen.page(), {.url = picked(screen.landscape()), .id = u"7"_s});
    screen.wait(0.2);
    ASSERT_TRUE(screen.canvas->backgroundAssetView.get());
    EXPECT_EQ(as<ImageItem>(screen.page().backgroundModel->item.get())->assetID, u"7");
    EXPECT_EQ(screen.picture(1).pixelColor(200, 100), QColor(248, 211, 164));
    screen.canvas->undoManager()->undo();
    EXPECT_FALSE(screen.canvas->backgroundAssetView.get());
    screen.canvas->undoManager()->redo();
    EXPECT_TRUE(screen.canvas->backgroundAssetView.get());

    const auto present = screen.page().backgroundModel.get();
    EXPECT_THROW(setBackgroundMedia(screen.page(), {.url = QUrl(u"file:///nowhere.png"_s)}), Error);
    EXPECT_EQ(screen.page().backgroundModel.get(), present);
}

TEST(PageMediaTest, aStickerGetsAnotherPhoto) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 320}, 120);
    const auto old = as<Sticker>(item->item.get());
    old->tintColor = Gradient(UIColor(1, 0, 0));
    old->contentMode = UIViewContentMode::scaleAspectFill;
    screen.forgetUndo();
    ASSERT_TRUE(replacePhoto(*item, {.url = picked(screen.landscape()), .assetID = u"8"_s}));
    // The change puts a new Sticker into the item and leaves the old one as it was, so the two can
    // be compared.
    const auto now = as<Sticker>(item->item.get());
    EXPECT_NE(now, old);
    EXPECT_EQ(now->assetID, u"8");
    EXPECT_EQ(now->tintColor.get(), old->tintColor.get());
    EXPECT_EQ(aspectRatio(now->editedImage()), 1) << "cropped to the shape of the old one";
    EXPECT_FALSE(replacePhoto(*item, {QUrl(u"file:///nowhere.png"_s)}));
    EXPECT_EQ(item->item.get(), now);
    screen.canvas->undoManager()->undo();
    EXPECT_EQ(as<Sticker>(item->item.get())->imageName.get(), old->imageName.get());
}

// The canvas shows 1024 pixels of both photos, and the first is read again in the background.
TEST(PageMediaTest, undoOfAnotherPhotoPutsMaskAndShadowBack) {
    CanvasScreen screen;
    const auto item = screen.addSquare({180, 320}, 120);
    // While new pictures are being made, baseImage may still be the one from before, so both
    // conditions are needed.
    const auto isDrawn = [&item] { return item->baseImage && !item->isMakingImages(); };
    ASSERT_TRUE(replacePhoto(*item, {.url = picked(screen.square().scaled(2400, 2400), 1'000'000)}));
    ASSERT_TRUE(screen.until(isDrawn));
    as<Sticker>(item->item.get())->forgetImage();
    const auto settings = item->additionalInfo.get();
    settings->mask = as<Sticker>(screen.addSquare({40, 40})->item.get());
    settings->maskTransform = CATransform3D::translation(600, 300, 0);
    settings->shadowOffset = CGSize(240, 120);
    settings->shadowEnabled = true;
    screen.forgetUndo();
    const auto view = screen.view(*item);
    const auto look = [&view] {
        const CATransform3D mask = view->maskLayer->transform();
        const CGSize shadow = view->snapshotLayer()->shadowOffset();
        return std::array{mask.m41, mask.m42, shadow.width, shadow.height};
    };
    // Mask and shadow are set in pixels of the photo and drawn at 1024 of its 2400: 600 * 1024 /
    // 2400 = 256 and 240 * 1024 / 2400 = 102.4.
    constexpr std::array usual{256.0, 128.0, 102.4, 51.2};
    EXPECT_EQ(look(), usual);

    ASSERT_TRUE(replacePhoto(*item, {.url = picked(screen.square().scaled(1200, 1200))}));
    ASSERT_TRUE(screen.until(isDrawn));
    // With 1200 pixels a translation of 600 would be drawn at 512, so the look stays the same only
    // if the other size is allowed for.
    EXPECT_EQ(look(), usual);
    screen.canvas->undoManager()->undo();
    ASSERT_TRUE(screen.until(isDrawn));
    EXPECT_EQ(look(), usual);
}
