/*
 * Runs the photo library on folders filled for each test and checks what it lists, what it saves
 * and in which sizes it delivers pictures. The library answers through callbacks; fetch and change
 * turn these into plain results by running the event loop until the answer is there. Each test
 * begins with a Pictures object, through which it puts files into the library. Library and image
 * manager are shared by the whole process, so a setting changed for one check can reach the next.
 */
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/photos/PHImageManager.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "tests/photos/Pictures.h"
#include "tests/support/TestClock.h"

#include <QFile>

namespace {

// Without a type, all kinds are fetched. If no answer comes, the check fails and the list is
// empty.
std::vector<Ref<PHAsset>> fetch(std::optional<PHAssetMediaType> type = {}) {
    std::optional<std::vector<Ref<PHAsset>>> result;
    PHPhotoLibrary::shared().fetchAssets(type, [&](const auto& assets) { result = assets; });
    EXPECT_TRUE(runUntil([&] { return result.has_value(); }));
    return result.value_or(std::vector<Ref<PHAsset>>());
}

struct Outcome {
    // The defaults stand for no answer at all: no success, but no error either, so tests that ask
    // for an error fail then, too.
    bool success = false;
    std::optional<Error> error;
};

Outcome change(const std::function<void(PHPhotoLibrary::Changes&)>& block) {
    std::optional<Outcome> outcome;
    PHPhotoLibrary::shared().performChanges(
        block, [&](bool success, const std::optional<Error>& error) { outcome = {success, error}; });
    // Callers may rely on the answer coming later, never while performChanges is still running.
    EXPECT_FALSE(outcome) << "answered within the call";
    EXPECT_TRUE(runUntil([&] { return outcome.has_value(); }));
    return outcome.value_or(Outcome());
}

} // namespace

TEST(PhotoLibrary, APictureAndItsClipAreOneAsset) {
    const Pictures pictures;
    // IMG_1 becomes one live photo. IMG_2, a PNG with a clip of six seconds, stays two assets.
    // With Film.mp4 that makes four, two of them videos; broken.jpg has the right ending but no
    // picture in it and is left out.
    pictures.photo("IMG_1.jpg", {40, 30});
    pictures.video("IMG_1.mov", 2);
    pictures.photo("IMG_2.png");
    pictures.video("IMG_2.mov", 6);
    pictures.video("Film.mp4", 1);
    QFile broken(pictures.path("broken.jpg"));
    broken.open(QFile::WriteOnly);
    broken.write("no picture");
    broken.close();

    const auto all = fetch();
    ASSERT_EQ(all.size(), 4u);
    EXPECT_EQ(fetch(PHAssetMediaType::video).size(), 2u);
    std::map<QString, Ref<PHAsset>> byName;
    for (const auto& asset : all)
        byName[asset->filename()] = asset;
    const Ref<PHAsset> live = byName["IMG_1.jpg"];
    ASSERT_TRUE(live);
    EXPECT_EQ(live->mediaSubtypes(), PHAssetMediaSubtype::photoLive);
    EXPECT_EQ(live->pixelSize(), CGSize(40, 30));
    // The still picture comes first, its clip second.
    ASSERT_EQ(live->resources().size(), 2u);
    EXPECT_EQ(live->resources()[1].type, PHAssetResourceType::pairedVideo);
    EXPECT_EQ(live->resources()[1].uniformTypeIdentifier(), "com.apple.quicktime-movie");
    EXPECT_EQ(byName["IMG_2.png"]->mediaSubtypes(), 0u);
    EXPECT_NEAR(byName["IMG_2.mov"]->duration(), 6, 0.01);

    // The same files are the same assets, also for the next start of the program.
    for (const auto& asset : fetch())
        EXPECT_EQ(asset->localIdentifier(), byName[asset->filename()]->localIdentifier());
    // Without its clip, IMG_1.jpg must turn back into an ordinary photo, and the rewritten
    // IMG_2.png must report its new size, not one remembered from the first fetch.
    QFile::remove(pictures.path("IMG_1.mov"));
    pictures.photo("IMG_2.png", {10, 10});
    for (const auto& asset : fetch()) {
        EXPECT_EQ(asset->mediaSubtypes(), 0u);
        if (asset->filename() == "IMG_2.png") EXPECT_EQ(asset->pixelSize(), CGSize(10, 10));
    }
}

TEST(PhotoLibrary, CamerasTellWhenAPictureWasTaken) {
    const Pictures pictures;
    pictures.photo("new.jpg", {400, 300});
    QFile file(pictures.photo("old.jpg", {400, 300}));
    file.open(QFile::ReadWrite);
    QByteArray bytes = file.readAll();
    // A list with the way to a second list, which holds the date.
    const QByteArray exif("Exif\0\0II*\0\x08\0\0\0"
                          "\x01\0\x69\x87\x04\0\x01\0\0\0\x1a\0\0\0\0\0\0\0"
                          "\x01\0\x03\x90\x02\0\x14\0\0\0\x2c\0\0\0\0\0\0\0"
                          "2019:05:04 03:02:01\0",
                          6 + 8 + 18 + 18 + 20);
    // The text above contains zeros, so its size is given as a sum, 70 bytes. A JPEG segment
    // counts its two length bytes as well, which makes 72, written with the high byte first.
    const int length = int(exif.size()) + 2;
    // Position 2 is right behind the two bytes with which a JPEG begins.
    bytes.insert(2, QByteArray("\xff\xe1") + char(length >> 8) + char(length) + exif);
    // Reading has moved the position to the end. The new contents are longer than the old, so
    // writing from the start leaves nothing of them behind.
    file.seek(0);
    file.write(bytes);
    file.close();

    const auto assets = fetch();
    ASSERT_EQ(assets.size(), 2u);
    EXPECT_EQ(assets[0]->filename(), "new.jpg");
    // Local time, since the date in the picture names no time zone. The picture with this older
    // date comes second.
    const QDateTime taken(QDate(2019, 5, 4), QTime(3, 2, 1));
    EXPECT_EQ(assets[1]->creationDate().timeIntervalSince1970(), double(taken.toSecsSinceEpoch()));
}

TEST(PhotoLibrary, AFilmIsSavedBeforeTheProgramEnds) {
    const Pictures pictures;
    const QTemporaryDir exports;
    QFile film(exports.filePath("film.mov"));
    // resize gives the file its length without 100 million bytes being written here.
    ASSERT_TRUE(film.open(QFile::WriteOnly) && film.resize(100'000'000));
    PHPhotoLibrary::shared().performChanges(
        [&](PHPhotoLibrary::Changes& changes) {
            changes.addAsset(PHAssetResourceType::video, QUrl::fromLocalFile(film.fileName()));
        },
        [](bool, const std::optional<Error>&) {});
    // Nothing here waits with runUntil: when this call returns, the film must already be in its
    // place.
    PHPhotoLibrary::finishSaving();
    EXPECT_EQ(pictures.saved(), QStringList("film.mov"));
}

TEST(PhotoLibrary, AllPagesAreSavedOrNone) {
    const Pictures pictures;
    const QTemporaryDir exports;
    QStringList pages;
    for (int i = 0; i < 3; ++i) {
        pages << exports.filePath(QString("page%1.png").arg(i));
        // The same x.png is written anew each time, 20, 21 and 22 pixels wide, and copied out of
        // the library, so the pages come from outside.
        QFile::copy(pictures.photo("x.png", {20 + i, 20}), pages.back());
    }
    // Reads the list at the time of the call, so the changes made to it further down take effect.
    const auto addPages = [&](PHPhotoLibrary::Changes& changes) {
        for (const QString& page : pages)
            changes.addAsset(PHAssetResourceType::photo, QUrl::fromLocalFile(page));
    };
    EXPECT_TRUE(change(addPages).success);
    // The names are taken now, so the second set gets a 2 behind each name and replaces nothing.
    EXPECT_TRUE(change(addPages).success);
    EXPECT_EQ(pictures.saved(),
              QStringList({"page0 2.png", "page0.png", "page1 2.png", "page1.png", "page2 2.png", "page2.png"}));

    // Not as the moving part of a picture that was saved before.
    const QString film = exports.filePath("page1.mov");
    QFile::copy(pictures.video("x.mov", 1), film);
    const auto addFilm = [&](PHPhotoLibrary::Changes& changes) {
        changes.addAsset(PHAssetResourceType::video, QUrl::fromLocalFile(film));
    };
    EXPECT_TRUE(change(addFilm).success);
    // "page1" and "page1 2" belong to pictures, so the film becomes number 3, although no film has
    // either name.
    EXPECT_TRUE(pictures.saved().contains("page1 3.mov"));

    // The first two pages exist and only the last is missing. Still the number stays at 6 + 1 = 7,
    // and hidden files are counted as well, so no half-finished copy may remain.
    pages[2] = exports.filePath("none.png");
    const Outcome missing = change(addPages);
    ASSERT_TRUE(missing.error);
    EXPECT_EQ(missing.error->code(), PHPhotosError::missingResource);
    EXPECT_EQ(pictures.saved().size(), 7);
    EXPECT_EQ(QDir(PHPhotoLibrary::ownFolder()).entryList(QDir::Files | QDir::Hidden).size(), 7);

    // Only pages that exist are left, so the errors below can't come from a missing file.
    pages.pop_back();
    PHPhotoLibrary::shared().setAuthorizationStatus(PHAuthorizationStatus::denied);
    const Outcome denied = change(addPages);
    // Permission is given back before the next attempt, whose failure has to come from the folder:
    // /proc takes no new files.
    PHPhotoLibrary::shared().setAuthorizationStatus(PHAuthorizationStatus::authorized);
    UserDefaults::standard().set(std::vector<QString>{"/proc"}, "photoLibraryFolders");
    const Outcome readOnly = change(addPages);
    for (const Outcome& outcome : {denied, readOnly}) {
        ASSERT_TRUE(outcome.error);
        EXPECT_EQ(outcome.error->code(), PHPhotosError::accessRestricted);
    }
}

TEST(PhotoLibrary, PicturesComeInTheWantedSize) {
    const Pictures pictures;
    pictures.photo("wide.png", {800, 400});
    pictures.video("film.mov", 1, {320, 180});
    // Asks for one picture and waits for it. A request number above 0 is expected each time.
    const auto size = [&](const Ref<PHAsset>& asset, CGSize wanted, PHImageContentMode mode) {
        std::optional<CGSize> result;
        EXPECT_GT(PHImageManager::default_().requestImage(asset, wanted, mode,
                                                          [&](const Ref<UIImage>& image) { result = image->size(); }),
                  0);
        EXPECT_TRUE(runUntil([&] { return result.has_value(); }));
        return result.value_or(CGSize());
    };
    const Ref<PHAsset> photo = fetch(PHAssetMediaType::image).at(0), film = fetch(PHAssetMediaType::video).at(0);
    // 800 by 400 fits into 100 by 100 at 1/8, which gives 100 by 50; to fill it, 1/4 is needed,
    // which gives 200 by 100. A larger wish than the file itself brings no enlargement.
    EXPECT_EQ(size(photo, {100, 100}, PHImageContentMode::aspectFit), CGSize(100, 50));
    EXPECT_EQ(size(photo, {100, 100}, PHImageContentMode::aspectFill), CGSize(200, 100));
    EXPECT_EQ(size(photo, {9000, 9000}, PHImageContentMode::aspectFit), CGSize(800, 400));
    EXPECT_EQ(size(film, {160, 160}, PHImageContentMode::aspectFit), CGSize(160, 90));

    pictures.photo("wide.png", {100, 300});
    // Fetched again to get the new size: 100 by 300 at 1/3 is 33.3 by 100, rounded to 33.
    EXPECT_EQ(size(fetch(PHAssetMediaType::image).at(0), {100, 100}, PHImageContentMode::aspectFit), CGSize(33, 100));

    // What takes long is remembered, until the file changes.
    const QDir thumbnails(FileManager::cachesDirectory().toLocalFile() + "/thumbnails");
    EXPECT_EQ(thumbnails.entryList(QDir::Files).size(), 1);
    QFile::remove(pictures.path("film.mov"));
    // Called for its effect alone: the fetch notices that the film is gone and drops its
    // thumbnail. The photos have left none.
    fetch();
    EXPECT_EQ(thumbnails.entryList(QDir::Files).size(), 0);

    int answers = 0;
    const PHImageRequestID request = PHImageManager::default_().requestImage(
        photo, {50, 50}, PHImageContentMode::aspectFit, [&](const auto&) { ++answers; });
    PHImageManager::default_().cancelImageRequest(request);
    // A second request, waited for to the end, gives the cancelled one time to answer by mistake.
    size(photo, {60, 60}, PHImageContentMode::aspectFit);
    EXPECT_EQ(answers, 0);
}
