/*
 * Opens the photo picker on a driven screen, taps on names and buttons as a user would and checks
 * what the caller is told. Most tests go through pick, which presents the picker, lets the test
 * interfere while it is open, then taps and waits for the answer. The pictures come from a library
 * folder filled beforehand or while the picker is open. The last test does without a screen and
 * looks at how a live photo is split into two files.
 */
#include "Vantile/imports/PhotoPicker.h"

#include "Vantile/imports/LivePhoto.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/photos/PHPhotoLibrary.h"
#include "platform/ui/UIApplication.h"
#include "tests/photos/Pictures.h"
#include "tests/support/HomeFolder.h"
#include "tests/support/ScreenDriver.h"

#include <QDateTime>
#include <QFileInfo>

namespace {

class PhotoPicking : public testing::Test {
protected:
    // All members exist by now, also root, which is declared last. The pictures are declared
    // before the screen and so outlive it.
    PhotoPicking() { screen.window().setRootViewController(root); }

    void waitFor(const std::function<bool()>& condition) { EXPECT_TRUE(screen.until(condition)); }

    // What the caller hears after these taps.
    std::vector<PickedAsset>
    pick(int maxCount, const std::vector<const char*>& taps, const std::function<void()>& meanwhile = [] {}) {
        // The library must hold a wide.png, as its name on the screen is the sign that the list
        // has loaded. The picker has to be gone before it answers, so that a caller could present
        // something else at once.
        std::optional<std::vector<PickedAsset>> answer;
        root->present(make<UIHostingController>(PhotoPicker{.maxCount = maxCount,
                                                            .assetsPicked =
                                                                [&](const auto& assets) {
                                                                    EXPECT_FALSE(answer) << "one answer is enough";
                                                                    EXPECT_FALSE(root->presentedViewController());
                                                                    answer = assets;
                                                                }}),
                      true);
        screen.wait(0.5);
        waitFor([&] { return screen.shows("wide.png"); });
        // The pictures are on the screen but nothing is chosen yet: the moment to change files or
        // to look at the layout.
        meanwhile();
        for (const char* tap : taps)
            screen.tap(tap);
        waitFor([&] { return answer.has_value(); });
        return answer.value_or(std::vector<PickedAsset>());
    }

    const Pictures pictures;
    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

} // namespace

TEST_F(PhotoPicking, GivesCopiesInTheOrderOfChoice) {
    pictures.photo("wide.png", {9000, 90});
    pictures.photo("live.jpg");
    pictures.video("live.mov", 1);
    pictures.video("film.mov", 1);

    // The answer follows the taps, not the order in the library: film, live photo, wide picture.
    const auto assets = pick(3, {"film.mov", "live.jpg", "wide.png", "Add"});
    ASSERT_EQ(assets.size(), 3u);
    EXPECT_TRUE(assets[0].isVideo);
    EXPECT_FALSE(assets[1].isVideo);
    for (const PickedAsset& asset : assets) {
        EXPECT_TRUE(FileManager::fileExists(asset.url));
        // Copies, so the caller keeps its files whatever happens in the library.
        EXPECT_FALSE(asset.url.toLocalFile().startsWith(pictures.path("")));
        EXPECT_TRUE(asset.id);
    }
    // The longer side is limited to 8192: 90 * 8192 / 9000 = 81.92, cut to 81.
    EXPECT_EQ(CGImageSource::create(FileManager::read(assets[2].url))->size(0), CGSize(8192, 81));

    UserDefaults::standard().set(true, "UseLivePhotosAsVideos");
    // Where only one may be chosen, the first tap is already the answer, without "Add".
    const auto live = pick(1, {"live.jpg"});
    ASSERT_EQ(live.size(), 1u);
    EXPECT_TRUE(live[0].isVideo);
    EXPECT_EQ(QFileInfo(live[0].url.toLocalFile()).suffix(), "mov");
}

TEST_F(PhotoPicking, WhoComesBackWithANewPhotoFindsIt) {
    std::vector<PickedAsset> answer;
    root->present(
        make<UIHostingController>(PhotoPicker{.maxCount = 3, .assetsPicked = [&](const auto& all) { answer = all; }}),
        true);
    screen.wait(0.5);
    waitFor([&] { return screen.shows("No photos yet"); });
    const auto comeBackWith = [&](const char* name) {
        pictures.photo(name);
        // The file is written before the program becomes active again, which is when the picker
        // looks for new ones.
        NotificationCenter::default_().post(UIApplication::didBecomeActiveNotification);
        waitFor([&] { return screen.shows(QString::fromLatin1(name)); });
    };
    comeBackWith("first.png");
    EXPECT_FALSE(screen.shows("No photos yet"));
    screen.tap("first.png");
    // The first picture is already chosen when the list is loaded again. Two pictures in the
    // answer show that this choice was kept.
    comeBackWith("second.png");
    screen.tap("second.png");
    screen.tap("Add");
    waitFor([&] { return answer.size() == 2; });
}

TEST_F(PhotoPicking, WhatWasSavedHereFollowsUnlessItIsNew) {
    const auto picture = [&](const QString& name, int minutes) {
        pictures.photo(name);
        QFile file(pictures.path(name));
        // Append leaves the contents as they are. The time is set last, since writing would change
        // it again.
        ASSERT_TRUE(file.open(QFile::Append));
        // Counted from the program's own clock, not from the system's.
        const double saved = Clock::current().now().timeIntervalSince1970() - 60 * minutes;
        ASSERT_TRUE(file.setFileTime(QDateTime::fromSecsSinceEpoch(qint64(saved)), QFile::FileModificationTime));
    };
    // The folder must exist before pictures can be written into it.
    ASSERT_TRUE(QDir().mkpath(PHPhotoLibrary::ownFolder()));
    const QString own = QFileInfo(PHPhotoLibrary::ownFolder()).fileName() + u'/';
    // By age alone, old.png with 60 minutes would come before wide.png with 90. As it was saved by
    // the program and is no longer new, it goes behind; new.png, one minute old, keeps its place
    // in front.
    picture(own + "new.png", 1);
    picture(own + "old.png", 60);
    picture("wide.png", 90);
    // Compared while the picker is open, as the pictures have no place on the screen afterwards.
    // The tap only closes it.
    pick(1, {"wide.png"}, [&] {
        const auto place = [&](const char* name) { return screen.find(QString::fromLatin1(name))->frame().minX(); };
        EXPECT_LT(place("new.png"), place("wide.png"));
        EXPECT_LT(place("wide.png"), place("old.png"));
    });
}

TEST_F(PhotoPicking, OtherFoldersAreNoPartOfTheLibrary) {
    pictures.photo("wide.png");
    pictures.video("film.mov", 1);
    const QTemporaryDir elsewhere;
    for (const char* name : {"wide.png", "film.mov"})
        ASSERT_TRUE(QFile::copy(pictures.path(name), elsewhere.filePath(u"other-"_s + QLatin1String(name))));
    // Set before the picker opens. The prefix "other-" keeps these copies apart from the library's
    // files of the same kind.
    const HomeFolder home(elsewhere.path());
    const auto assets = pick(1, {"Other folders", "other-wide.png"});
    ASSERT_EQ(assets.size(), 1u);
    EXPECT_FALSE(assets[0].id) << "nobody could find it there again";

    const QString why = u"no films today"_s;
    // With a reason given, tapping a film must show that reason.
    root->present(make<UIHostingController>(PhotoPicker{.whyNoFilms = why}), true);
    screen.wait(0.5);
    waitFor([&] { return screen.shows("wide.png"); });
    screen.tap("Other folders");
    screen.wait(0.5);
    screen.tap("other-film.mov");
    waitFor([&] { return screen.shows(why); });
}

TEST_F(PhotoPicking, APhotoThatWasDeletedMeanwhileIsNamed) {
    pictures.photo("wide.png");
    pictures.photo("gone.png");
    // Deleted after its name is on the screen, so it can still be tapped. The caller gets the one
    // picture that is left, and the user is told about the other.
    const auto assets = pick(2, {"gone.png", "wide.png", "Add"}, [&] { QFile::remove(pictures.path("gone.png")); });
    EXPECT_EQ(assets.size(), 1u);
    waitFor([&] { return screen.shows("“gone.png” can't be opened. Please choose another picture."); });
    screen.tap("OK");
}

TEST_F(PhotoPicking, GivingUpIsAnAnswer) {
    pictures.photo("wide.png");
    // An empty list, not silence: without any answer, pick would fail while waiting.
    EXPECT_TRUE(pick(1, {"Close"}).empty());
}

TEST(LivePhotos, GiveTwoFilesOfTheirOwnOrNothing) {
    const TemporaryHome home;
    const auto file = [](const char* name) { return appendingPathComponent(FileManager::documentDirectory(), name); };
    FileManager::write("still", file("a.heic"));
    FileManager::write("film", file("a.mov"));
    FileManager::write("film", file("a.unknown"));
    const auto extracted = [&](const char* film) {
        // The outer optional tells whether the answer has come, the inner one whether there are
        // files in it. Failure is an answer, too.
        std::optional<std::optional<LivePhotoResources>> answer;
        extractLivePhoto({{PHAssetResourceType::photo, file("a.heic")}, {PHAssetResourceType::pairedVideo, file(film)}},
                         [&](const auto& files) { answer = files; });
        EXPECT_TRUE(runUntil([&] { return answer.has_value(); }));
        return answer.value_or(std::nullopt);
    };
    EXPECT_FALSE(extracted("b.mov")) << "the film is missing";
    EXPECT_FALSE(extracted("a.unknown")) << "a copy without a kind could not be opened";
    auto files = extracted("a.mov");
    ASSERT_TRUE(files);
    // Both addresses are copied out, because they are needed after the files have been given up.
    const auto [still, film] = std::pair(files->pairedImage, files->pairedVideo);
    EXPECT_EQ(FileManager::read(still), "still");
    EXPECT_EQ(FileManager::read(film), "film");
    EXPECT_TRUE(film.path().endsWith(".mov"));
    EXPECT_NE(film, file("a.mov"));
    // Lets go of the last holder of the two files, which must delete them.
    files.reset();
    EXPECT_FALSE(FileManager::fileExists(still) || FileManager::fileExists(film)) << "nobody has taken them";
}
