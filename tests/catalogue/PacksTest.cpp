// Stickers and backgrounds: their files, thumbnails and what is made of them for others.

#include "Vantile/catalogue/model/BackgroundPackModel.h"
#include "Vantile/catalogue/model/ItemProto.h"
#include "Vantile/catalogue/model/ResourceLocations.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "animated-image/ZqImage.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "tests/catalogue/Catalogue.h"
#include "tests/support/TestClock.h"

using namespace Qt::StringLiterals;

namespace {

// Frames of 40, 80, 120 … milliseconds.
QByteArray film(int frames) {
    ZqImageEncoder encoder(ZqImageType::webp);
    // Counted from 1, so the frame at index n lasts 0.04 × (n + 1) seconds: index 1 lasts 0.08 and
    // index 4 lasts 0.2. No two are alike, so a lost or shifted frame shows in the checks.
    for (int i = 1; i <= frames; ++i)
        encoder.addImage(UIImage::fromData(picture(60, 40)), 0.04 * i);
    return encoder.encode();
}

// The catalogue names sun alone. Each test writes the files of the pack before it asks the shared
// manager for the item.
class Packs : public testing::Test {
protected:
    Ref<StickerPackModel> load(const std::vector<QString>& stickers) {
        catalogue.addStickerPack(u"sun"_s, stickers);
        return as<StickerPackModel>(ItemsManager::shared()->item(u"sun"_s));
    }

    const Catalogue catalogue{{{u"stickerNames"_s, {u"sun"_s}}}};
};

// A file that gives no picture has an empty size, so the comparison fails and no null image is
// touched.
CGSize sizeOf(const QUrl& file) {
    const auto image = UIImage::fromFile(file.toLocalFile());
    return image ? image->size() : CGSize{};
}

} // namespace

TEST_F(Packs, MembersShareThePack) {
    const auto pack = load({u"a.png"_s, u"b.webp"_s, u"c.gif"_s});
    EXPECT_TRUE(pack->isAnimated);
    EXPECT_EQ(pack->members().size(), 3U);
    // A member goes by its full file name; without the ending it is not found.
    EXPECT_FALSE(pack->member(u"a"_s));
    const auto still = as<StickerModel>(pack->member(u"a.png"_s)), moving = as<StickerModel>(pack->member(u"c.gif"_s));
    EXPECT_EQ(still->itemKey(), u"sun/a.png"_s);
    EXPECT_EQ(still->thumbnailURL()->fileName(), u"thumb_a.png"_s);
    // The thumbnail of a gif is a webp, while that of a png keeps its ending.
    EXPECT_EQ(moving->thumbnailURL()->fileName(), u"thumb_c.webp"_s);
    EXPECT_FALSE(*still == *moving);
    EXPECT_TRUE(still->isDownloaded);

    // The tint belongs to the pack: saved through one sticker, it is seen by the pack and by the
    // other sticker.
    still->saveTintColor(Gradient(UIColor::black()));
    EXPECT_EQ(pack->tintColor(), moving->tintColor());
    EXPECT_EQ(ItemsManager::shared()->item(u"sun"_s, u"b.webp"_s)->itemKey(), u"sun/b.webp"_s);
    // The manager throws for an unknown member or pack, where the pack's own member() gives null.
    EXPECT_THROW(ItemsManager::shared()->item(u"sun"_s, u"d.png"_s), ItemManagerError);
    EXPECT_THROW(ItemsManager::shared()->item(u"moon"_s), ItemManagerError);

    const auto again = decodePropertyList<Ref<StickerPackModel>>(encodePropertyList(pack));
    EXPECT_EQ(again->stickerNames, pack->stickerNames);
}

TEST_F(Packs, ThumbnailsAreMadeOnce) {
    const auto sticker = load({u"a.png"_s})->stickers[0];
    EXPECT_EQ(sticker->thumbnail(std::nullopt)->size(), CGSize(384, 192)); // covers 192 × 192
    // A picture of another size takes the place of the thumbnail. Getting 7 × 7 back shows that
    // the file is read and not made anew.
    FileManager::write(picture(7, 7), *sticker->thumbnailURL());
    EXPECT_EQ(sticker->thumbnail(std::nullopt)->size(), CGSize(7, 7));
}

TEST_F(Packs, ThumbnailsOfMovingStickersComeLater) {
    const auto sticker = [&] {
        catalogue.addStickerPack(u"sun"_s, {u"a.webp"_s});
        // Follows addStickerPack, so that the film is what a.webp holds in the end.
        catalogue.write(u"sun/a.webp"_s, film(3));
        return as<StickerPackModel>(ItemsManager::shared()->item(u"sun"_s))->stickers[0];
    }();
    EXPECT_EQ(sticker->thumbnail(std::nullopt)->size(), CGSize(60, 40)); // the sticker itself
    // The call above answered at once with the sticker; the smaller film is written later, so the
    // test has to wait for its file.
    ASSERT_TRUE(runUntil([&] { return FileManager::fileExists(*sticker->thumbnailURL()); }));
    const auto thumbnail = sticker->thumbnail(std::nullopt);
    EXPECT_EQ(thumbnail->size().width, 192);
    ASSERT_EQ(thumbnail->animatedImageFrameCount(), 3);
    EXPECT_NEAR(thumbnail->animatedImageDurationAtIndex(1), 0.08, 0.001);
    // The last frame lasts 0.12 seconds in the sticker but a whole second in the thumbnail, while
    // the one before it keeps its 0.08.
    EXPECT_NEAR(thumbnail->animatedImageDurationAtIndex(2), 1, 0.001);
}

TEST_F(Packs, ExportsAreNeverAnotherSticker) {
    catalogue.addStickerPack(u"sun"_s, {u"small.png"_s, u"large.png"_s, u"film.webp"_s, u"gone.png"_s, u"gone.webp"_s});
    catalogue.write(u"sun/large.png"_s, picture(300, 200));
    catalogue.write(u"sun/film.webp"_s, film(12));
    // Both files exist but cannot be decoded, one as a still and one as a moving sticker.
    for (const char* gone : {"sun/gone.png", "sun/gone.webp"})
        catalogue.write(QLatin1String(gone), "no picture");
    const auto stickers = as<StickerPackModel>(ItemsManager::shared()->item(u"sun"_s))->stickers;

    EXPECT_EQ(sizeOf(stickers[0]->exportedFileURL().value()), CGSize(500, 500));
    const QUrl still = stickers[1]->exportedFileURL().value();
    // Looked at before the next export is asked for: by the end of the test neither this file nor
    // the moving one is left, so an exported file has to be used before further exports.
    EXPECT_EQ(sizeOf(still), CGSize(300, 200));
    const QUrl moving = stickers[2]->exportedFileURL().value();
    const auto gif = ZqImage::fromFile(moving.toLocalFile());
    ASSERT_EQ(gif->animatedImageFrameCount(), 12);
    EXPECT_EQ(gif->animatedImageLoopCount(), 0);
    // Index 4 is the fifth frame, and 5 × 0.04 is 0.2 seconds.
    EXPECT_NEAR(gif->animatedImageDurationAtIndex(4), 0.2, 0.001);

    EXPECT_FALSE(stickers[3]->exportedFileURL());
    EXPECT_FALSE(stickers[4]->exportedFileURL());
    EXPECT_FALSE(FileManager::fileExists(still));
    EXPECT_FALSE(FileManager::fileExists(moving));
}

TEST_F(Packs, MakersGetTheFilesOfTheCatalogue) {
    const auto pack = load({u"a.png"_s, u"b.webp"_s});
    // The pack has two stickers, so 9 points at none. The strip is written all the same, 1536
    // wide, which is three squares of 512.
    pack->stickerPreviews = {1, 0, 9};
    pack->writePromoStrip();
    pack->writeAnimatedStickers512();
    const QUrl folder = appendingPathComponent(FileManager::documentDirectory(), u"sun"_s);
    EXPECT_EQ(sizeOf(appendingPathComponent(folder, u"sunPromo.webp"_s)), CGSize(1536, 512));
    // The longer side becomes 512 and the shape is kept.
    EXPECT_EQ(sizeOf(appendingPathComponent(folder, u"b.webp"_s)), CGSize(512, 256));
}

TEST(BackgroundPack, IsShownByItsThumbnails) {
    const TemporaryHome home;
    const auto pack = decodePropertyList<Ref<BackgroundPackModel>>(
        "<plist><dict><key>id</key><string>sky</string><key>name</key><string/><key>nameEn</key><string/>"
        "<key>backgrounds</key><array><string>day.png</string></array></dict></plist>");
    // The pack is decoded without a manager, so its proto has to be set by hand before the
    // download state is refreshed.
    pack->proto = ItemProto::fromEntry(u"sky"_s, ItemType::background);
    const QUrl folder = appendingPathComponent(downloadedItemsURL(), u"sky"_s);
    FileManager::createDirectory(folder);

    pack->refreshDownloadState();
    // Only the thumbnail is needed for the first stage; day.png is missing too but not named here.
    // With the thumbnail there, the pack counts as initially downloaded and not yet as downloaded.
    EXPECT_EQ(pack->missingInitialFiles(), std::vector{u"sky/thumb_day.png"_s});
    EXPECT_FALSE(pack->backgrounds[0]->thumbnail(std::nullopt));
    FileManager::write(picture(3, 5), appendingPathComponent(folder, u"thumb_day.png"_s));
    pack->refreshDownloadState();
    EXPECT_TRUE(pack->isInitialyDownloaded);
    EXPECT_FALSE(pack->isDownloaded);
    FileManager::write(picture(30, 50), appendingPathComponent(folder, u"day.png"_s));
    int refreshed = 0;
    // Set only now, so the count covers just the refresh that finds day.png.
    pack->backgrounds[0]->downloadingStateUpdateHandler = [&] { ++refreshed; };
    pack->refreshDownloadState();
    EXPECT_TRUE(pack->backgrounds[0]->isDownloaded);
    EXPECT_EQ(refreshed, 1);
    // The two files differ in size, which tells which of them was read: the thumbnail is not made
    // anew from the large picture.
    EXPECT_EQ(pack->backgrounds[0]->thumbnail(std::nullopt)->size(), CGSize(3, 5));
    EXPECT_EQ(pack->backgrounds[0]->image(std::nullopt)->size(), CGSize(30, 50));

    pack->removeFiles(false);
    // The state changes with the removal itself, without another refresh.
    EXPECT_FALSE(pack->isInitialyDownloaded);
}
