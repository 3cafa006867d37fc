/*
 * Drives the photo picker, the film player and the share sheet by taps, touches and keys, and
 * checks what the clipboard keeps. The tests of screens present a controller from a bare root, let
 * the screen's time go on and look at what comes back through a delegate, a completion or the
 * player's state. The fixture's pictures serve as the library, so a test draws its photos and
 * films before it opens the screen that shows them.
 */
#include "platform/foundation/OpenURL.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/SoundOutput.h"
#include "platform/screens/AVPlayerViewController.h"
#include "platform/screens/PHPickerViewController.h"
#include "platform/screens/UIActivityViewController.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/photos/Pictures.h"
#include "tests/support/ScreenDriver.h"

#include <QColor>

namespace {

class PickerLog : public Object, public PHPickerViewControllerDelegate {
public:
    void pickerDidFinishPicking(PHPickerViewController& picker, const std::vector<PHPickerResult>& chosen) override {
        // Each answer replaces the results of the one before, so only this count can tell that a
        // picker answered twice.
        ++answers;
        results = chosen;
        picker.dismiss(true);
    }

    int answers = 0;
    std::vector<PHPickerResult> results;
};

class SystemScreens : public testing::Test {
protected:
    SystemScreens() {
        SoundOutput::replace(nullptr);
        screen.window().setRootViewController(root);
    }

    // What threads make arrives; time goes on only as far as the screen needs it to show that.
    void waitFor(const std::function<bool()>& condition) { EXPECT_TRUE(screen.until(condition)); }

    // In place of the surface on which it will lie.
    void waitForPictureAt(int x, int y) {
        // Saturation goes up to 255. A gray has 0 and steelblue about 156, so more than 60 means
        // that a colorful picture has been drawn at this point.
        waitFor([&] { return QColor(screen.picture(1).pixel(x, y)).hsvSaturation() > 60; });
    }

    // Members are made in this order: the library's folder is set before there is a screen, and it
    // is removed only after the screen is gone.
    const Pictures pictures;
    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
};

} // namespace

TEST_F(SystemScreens, PhotosAreChosenInOrder) {
    const char* const colors[] = {"steelblue", "tomato", "seagreen", "goldenrod", "orchid", "slategray", "peru"};
    for (int i = 0; i < 7; ++i)
        pictures.photo(QString("photo%1.jpg").arg(i), i % 2 ? QSize(300, 400) : QSize(400, 300), colors[i]);
    // It shares its base name with photo6.jpg, and the two are expected below as one live photo.
    pictures.video("photo6.mov", 1);
    pictures.video("film.mov", 6);
    const auto log = make<PickerLog>();
    // Returns once the first photo can be seen, so that the taps which follow have something to
    // hit.
    const auto open = [&](const PHPickerConfiguration& configuration) {
        const auto picker = make<PHPickerViewController>(configuration);
        picker->delegate = log;
        root->present(picker, true);
        screen.wait(0.5);
        waitFor([&] { return screen.shows("photo0.jpg"); });
        return picker;
    };

    open({.selectionLimit = 3});
    waitForPictureAt(195, 400);
    screen.tap("photo3.jpg");
    screen.tap("film.mov");
    screen.tap("photo0.jpg");
    EXPECT_TRUE(screen.shows("3 at most"));
    screen.tap("photo1.jpg"); // one too many
    screen.tap("photo3.jpg"); // not this one after all
    screen.tap("photo6.jpg");
    screen.wait(0.5);
    screen.save("photo-picker");
    screen.tap("Add");
    // What remains is the film, photo0 and photo6, in the order of the taps: photo1 came when
    // three were already chosen, and the second tap on photo3 took it out again.
    ASSERT_EQ(log->results.size(), 3u);
    EXPECT_TRUE(log->results[0].itemProvider.hasItemConformingTo("public.movie"));
    EXPECT_FALSE(log->results[1].itemProvider.hasItemConformingTo("public.movie"));
    EXPECT_FALSE(log->results[1].itemProvider.canLoadLivePhoto());
    EXPECT_TRUE(log->results[2].itemProvider.canLoadLivePhoto());
    std::optional<QUrl> file;
    // The file may arrive later, through the callback, so the optional stays empty until then. It
    // is the library's own file and not a copy.
    log->results[1].itemProvider.loadFileRepresentation("public.image", [&](const auto& url) { file = url; });
    waitFor([&] { return file.has_value(); });
    EXPECT_EQ(file->toLocalFile(), pictures.path("photo0.jpg"));

    screen.wait(0.5);
    const QString known = log->results[1].assetIdentifier.value();
    // The photo known from the first round is chosen from the start, so "Add" gives it back
    // without a tap. The filter keeps the film out of sight.
    open({.selectionLimit = 0, .filter = PHPickerFilter::images, .preselectedAssetIdentifiers = {known}});
    EXPECT_FALSE(screen.shows("film.mov"));
    screen.tap("Add");
    ASSERT_EQ(log->results.size(), 1u);
    EXPECT_EQ(log->results[0].assetIdentifier, known);

    screen.wait(0.5);
    // With the default configuration a single photo is the whole choice: the tap on it answers at
    // once, without "Add".
    open({});
    screen.tap("photo5.jpg");
    EXPECT_EQ(log->results.size(), 1u);
    screen.wait(0.5);
    open({});
    // Closing is an answer as well, but an empty one, which replaces the photo chosen before.
    screen.tap("Close");
    EXPECT_TRUE(log->results.empty());
    screen.wait(0.5);
    // Twice "Add", one tap on a photo and one "Close" make four.
    EXPECT_EQ(log->answers, 4);

    open({.selectionLimit = 0});
    screen.tap("photo1.jpg");
    screen.wait(1);
    screen.doubleTap("photo2.jpg");
    screen.wait(0.5);
    EXPECT_EQ(log->answers, 5) << "a double click adds at once";
    EXPECT_EQ(log->results.size(), 2u);
    open({.selectionLimit = 0});
    screen.tap("photo1.jpg");
    screen.press(UIKey::Code::enter);
    screen.wait(0.5);
    EXPECT_EQ(log->answers, 6) << "so does Return";
    EXPECT_EQ(log->results.size(), 1u);
    open({.selectionLimit = 0});
    screen.tap("photo1.jpg");
    // The arrow leads from photo1 to another photo. The first Return there only adds it to the
    // choice, and the second one answers with both.
    screen.press(UIKey::Code::right);
    screen.press(UIKey::Code::enter);
    EXPECT_EQ(log->answers, 6) << "on another photo it chooses that, too";
    screen.press(UIKey::Code::enter);
    screen.wait(0.5);
    EXPECT_EQ(log->answers, 7);
    EXPECT_EQ(log->results.size(), 2u);
}

TEST_F(SystemScreens, WithoutPhotosThePickerSaysHowToGetSome) {
    root->present(make<PHPickerViewController>(PHPickerConfiguration()), true);
    waitFor([&] { return screen.shows("No photos yet"); });
    screen.wait(0.5);
    screen.save("photo-picker-empty");
    root->dismiss(true);
    screen.wait(0.5);
    // The text for an empty library depends on the filter, so the picker is presented a second
    // time for videos alone.
    root->present(make<PHPickerViewController>(PHPickerConfiguration{.filter = PHPickerFilter::videos}), true);
    waitFor([&] { return screen.shows("No videos yet"); });
    EXPECT_FALSE(screen.shows("Photos"));
}

TEST_F(SystemScreens, AFilmPlaysAndIsScrubbed) {
    const auto player =
        make<AVPlayer>(make<AVPlayerItem>(QUrl::fromLocalFile(pictures.video("film.mov", 8, {360, 640}))));
    const auto controller = make<AVPlayerViewController>();
    controller->setPlayer(player);
    root->present(controller, true);
    screen.wait(0.5);
    // The first picture is read while the film still stands, so there is something to see before
    // "Play".
    waitFor([&] { return player->picture().get() != nullptr; });
    screen.save("player");
    screen.tap("Play");
    // CMTime takes a value and a timescale: (1, 1) is one second, and (1, 2) further down is half
    // a second.
    waitFor([&] { return player->currentTime() > CMTime(1, 1); });
    EXPECT_TRUE(screen.shows("Pause"));
    screen.save("player-playing");
    screen.wait(3.5);
    EXPECT_EQ(controller->view()->subviews()[0]->alpha(), 0) << "in the way";
    screen.tap({195, 300});
    screen.wait(0.5);

    screen.touchDown(CGPoint(90, 802));
    screen.moveTo({200, 802});
    // While the finger is down the film stands still. Lifting it lets the film go on, because it
    // was playing before the touch.
    EXPECT_EQ(player->rate(), 0);
    screen.save("player-scrubbing");
    screen.moveTo({120, 802});
    screen.touchUp();
    waitFor([&] { return player->timeControlStatus() == AVPlayerTimeControlStatus::playing; });
    // The film had passed 1 second and then ran through waits of 3.5 and 0.5 seconds, so a time
    // below 4 shows that the drag took it back.
    EXPECT_GT(player->currentTime(), CMTime(1, 2));
    EXPECT_LT(player->currentTime(), CMTime(4, 1));
    screen.tap("Close");
    screen.wait(0.5);
    EXPECT_EQ(player->rate(), 0);
}

TEST_F(SystemScreens, SharingAnswersOnce) {
    const QUrl file = QUrl::fromLocalFile(pictures.photo("Wind.png", {300, 500}, "tomato"));
    std::vector<std::optional<UIActivityType>> answers;
    // Presents a new sheet, does one thing to it and leaves time for it to answer. The completion
    // notes only the activity, so a sheet that answers twice leaves two entries.
    const auto share = [&](const std::function<void()>& act) {
        const auto sheet = make<UIActivityViewController>(std::vector{file});
        sheet->completion = [&](std::optional<UIActivityType> activity, bool) { answers.push_back(activity); };
        root->present(sheet, true);
        screen.wait(0.5);
        act();
        screen.wait(0.6);
    };
    share([&] {
        waitForPictureAt(48, 600);
        screen.save("share-sheet");
        screen.tap("Copy");
    });
    EXPECT_TRUE(UIPasteboard::general().hasImages());
    QUrl opened;
    // The replacement refers to a local variable and would serve the whole program, so the former
    // browser is put back right after the sheet has used it.
    const Browser former = replaceBrowser([&](const QUrl& url) {
        opened = url;
        return true;
    });
    share([&] { screen.tap("Open in another program"); });
    replaceBrowser(former);
    EXPECT_EQ(opened, file);
    // This tap lies near the top of the screen, off the sheet. It closes the sheet with no
    // activity, which arrives as nullopt.
    share([&] { screen.tap({195, 60}); });
    // Comparing the whole list also catches an answer too many and a wrong order.
    EXPECT_EQ(answers, (std::vector<std::optional<UIActivityType>>{UIActivityType::copyToPasteboard,
                                                                   UIActivityType::openInOtherProgram, std::nullopt}));
}

TEST_F(SystemScreens, AnAnimationSurvivesTheClipboard) {
    UIPasteboard& pasteboard = UIPasteboard::general();
    // One clear pixel.
    const QByteArray gif = QByteArray::fromBase64("R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7");
    pasteboard.setData(gif, "com.compuserve.gif");
    const int ours = pasteboard.changeCount();
    EXPECT_EQ(pasteboard.data("com.compuserve.gif"), gif);
    EXPECT_TRUE(pasteboard.hasImages());
    EXPECT_EQ(pasteboard.image()->size(), CGSize(1, 1));

    // Setting anything replaces all that was there: the film removes the GIF, the image removes
    // the film, and the string removes the image.
    pasteboard.setData("film", "public.mpeg-4");
    EXPECT_FALSE(pasteboard.hasImages());
    EXPECT_EQ(pasteboard.data("public.mpeg-4"), "film");
    EXPECT_GT(pasteboard.changeCount(), ours);
    pasteboard.setImage(UIImage::fromFile(pictures.photo("a.png", {12, 8})));
    EXPECT_EQ(pasteboard.image()->size(), CGSize(12, 8));
    EXPECT_FALSE(pasteboard.data("com.compuserve.gif"));
    pasteboard.setString("Wind");
    EXPECT_FALSE(pasteboard.hasImages());
}

TEST_F(SystemScreens, WhatExpiresLeavesOnlyAnEmptyClipboard) {
    UIPasteboard& pasteboard = UIPasteboard::general();
    const QString background = "com.example.background";
    // Asks the clock at each call, so the second item gets a full minute of its own although 61
    // seconds have gone by since the first.
    const auto inAMinute = [] { return Clock::current().now().addingTimeInterval(60); };
    pasteboard.setItem({{"public.png", "picture"}, {background, "color"}}, inAMinute());
    EXPECT_EQ(pasteboard.data("public.png"), "picture");
    // After 59 seconds the item is still whole. Two more make 61, past its minute, and both of its
    // types are gone.
    screen.wait(59);
    EXPECT_EQ(pasteboard.data(background), "color");
    screen.wait(2);
    EXPECT_FALSE(pasteboard.data(background));
    EXPECT_FALSE(pasteboard.hasImages());

    pasteboard.setItem({{background, "color"}}, inAMinute());
    // The string takes the item's place before the minute is over. The deadline belongs to the
    // item, so it must not clear what was copied later.
    pasteboard.setString("copied since");
    screen.wait(61);
    EXPECT_EQ(pasteboard.string(), "copied since");
}
