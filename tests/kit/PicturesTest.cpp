/*
 * Tests what is read out of media: the main colours of a picture, sizes of files and pictures,
 * fonts found in a bundle, and a film in a view. Pictures are painted on the spot, and files are
 * written to temporary folders, so the expected numbers follow from the test itself. The font and
 * the film come from the main bundle. Results that arrive later are awaited with runUntil.
 */
#include "OrvaneKit/FileSizes.h"
#include "OrvaneKit/FontRegistrar.h"
#include "OrvaneKit/ImageColors.h"
#include "OrvaneKit/VideoView2.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIFont.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVPlayer.h"
#include "tests/support/ScreenDriver.h"

#include <QPainter>
#include <QTemporaryDir>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Stripes of these colours, so wide in percent.
Ref<UIImage> stripes(const std::vector<std::pair<QColor, int>>& colors) {
    QImage picture(100, 100, QImage::Format_ARGB32_Premultiplied);
    // A new QImage has undefined pixels. What the stripes do not cover has to be clear, so that it
    // counts for no colour.
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    int x = 0;
    for (const auto& [color, width] : colors) {
        painter.fillRect(x, 0, width, 100, color);
        x += width;
    }
    // The painter has to let go of the picture before it is handed on.
    painter.end();
    return make<UIImage>(make<CGImage>(picture));
}

} // namespace

TEST(ImageColorsTest, aPictureIsMostlyOfOneColor) {
    const UIColor white(1, 1, 1), black(0, 0, 0), red(1, 0, 0), blue(0, 0, 1);
    const QColor nearWhite(240, 240, 240), yellow(255, 220, 0), mint(120, 255, 200);
    // Where stripes meet there are others between them, which may come last.
    const struct {
        const char* name;
        Ref<UIImage> picture;
        // In the order background, primary, secondary, detail. It may hold fewer than four, and
        // then only those are compared.
        std::vector<UIColor> colors;
    } cases[] = {
        {"nothing", stripes({}), {black, white, white, white}},
        {"one dark colour", stripes({{Qt::red, 100}}), {red, white, white, white}},
        {"white", stripes({{Qt::white, 100}}), {white, black, black, black}},
        {"a real colour before white", stripes({{nearWhite, 70}, {Qt::blue, 30}}), {blue}},
        {"too little of it", stripes({{Qt::white, 80}, {Qt::blue, 20}}), {white, blue}},
        {"those that can be read",
         stripes({{Qt::blue, 60}, {yellow, 25}, {mint, 15}}),
         {blue, {1, 220 / 255.0, 0}, {120 / 255.0, 1, 200 / 255.0}}},
    };
    // Missing colours are filled with white on a dark background and black on a light one. Blue at
    // 30 against 70 of near white becomes the background, while at 20 against 80 it only comes
    // second.
    for (const auto& [name, picture, expected] : cases) {
        const auto found = getColors(picture, ImageColorsQuality::highest);
        ASSERT_TRUE(found) << name;
        std::vector<UIColor> colors{found->background, found->primary, found->secondary, found->detail};
        // Cuts off the colours a case says nothing about, such as the blends where stripes meet.
        colors.resize(expected.size());
        EXPECT_EQ(colors, expected) << name;
    }
    EXPECT_FALSE(getColors(nullptr));
}

TEST(ImageColorsTest, theAnswerComesOnTheMainThread) {
    TestClock clock;
    std::optional<ImageColors> colors;
    getColors(stripes({{Qt::red, 100}}), ImageColorsQuality::lowest, [&](const auto& found) { colors = found; });
    // Still empty right after the call, even for so small a picture: the answer needs the event
    // loop, which runUntil keeps going.
    EXPECT_FALSE(colors);
    EXPECT_TRUE(runUntil([&] { return colors.has_value(); }));
}

TEST(FileSizesTest, sizesAreWholeUnits) {
    const QTemporaryDir folder;
    const QUrl file = QUrl::fromLocalFile(folder.filePath(u"film.mov"_s));
    EXPECT_EQ(fileSize(file), 0);
    // A missing file has size 0 in bytes but no value at all in megabytes, unlike the 0 below,
    // which is a real answer.
    EXPECT_FALSE(fileSizeInMB(file));
    // One byte short of 1024 * 1024, so no whole megabyte yet.
    FileManager::write(QByteArray(1'048'575, 'a'), file);
    EXPECT_EQ(fileSizeInMB(file), 0);
    FileManager::write(QByteArray(3'000'000, 'a'), file);
    // 3,000,000 / 1,048,576 is about 2.86 and is cut to 2, while the text for the same file says 3
    // MB.
    EXPECT_EQ(fileSizeInMB(file), 2);
    EXPECT_EQ(fileSizeString(file), "3 MB");

    const auto picture = stripes({{Qt::red, 100}});
    const qint64 bytes = pngData(picture).size();
    // A picture is as large as its PNG data.
    EXPECT_EQ(fileSizeIn(picture, DataUnits::byte), bytes);
    EXPECT_EQ(fileSizeIn(picture, DataUnits::kilobyte), bytes / 1024);
}

TEST(FontRegistrarTest, fontsAreFoundHoweverDeepTheyLie) {
    const QTemporaryDir folder;
    const QUrl root = QUrl::fromLocalFile(folder.path()), nested = appendingPathComponent(root, "More.bundle");
    FileManager::createDirectory(nested);
    const auto shipped = FileManager::itemsInDirectory(QUrl::fromLocalFile(Bundle::main().path() + "/fonts"));
    const auto font = std::find_if(shipped.begin(), shipped.end(),
                                   [](const auto& each) { return each.url.fileName().endsWith(".ttf"); });
    // An assertion that ends the test, because the next step reads through the iterator.
    ASSERT_NE(font, shipped.end());
    // The second dot checks that only the last part of the name counts as its ending.
    FileManager::copyItem(font->url, appendingPathComponent(nested, "a.b.ttf"));
    FileManager::write("no font", appendingPathComponent(root, "broken.otf"));
    QStringList names;
    FontRegistrar::registerFonts(Bundle(folder.path()), [&](const QStringList& all) { names = all; });
    // The handler has run by the time registerFonts returns. The broken file is left out and does
    // not keep the good one from being registered.
    ASSERT_EQ(names.size(), 1);
    EXPECT_TRUE(UIFont::named(names.front(), 12));
    FontRegistrar::registerFonts(Bundle(folder.path()));
    // Registering the same folder again adds no second entry.
    EXPECT_EQ(FontRegistrar::registeredFontNames(), names);
}

TEST(VideoViewTest, aFilmPlaysAgainAndStopsAtATap) {
    ScreenDriver screen;
    const auto view = make<VideoView2>(AVLayerVideoGravity::resizeAspect);
    view->setFrame({0, 100, 390, 400});
    screen.window().addSubview(view);
    const QUrl film = *Bundle::main().url(u"evening.mov"_s, {}, u"clips"_s);
    const AVPlayer& player = *view->player;
    const auto isPlaying = [&] { return player.timeControlStatus() == AVPlayerTimeControlStatus::playing; };
    EXPECT_TRUE(player.isMuted());
    view->setVideo(film, false);
    EXPECT_TRUE(runUntil([&] { return player.picture().get() != nullptr; }));
    screen.save("kit-video");
    // The first picture is there, yet the film stands still, as the false given to setVideo asks.
    EXPECT_EQ(player.rate(), 0);

    const CMTime end = player.currentItem()->duration();
    // A fifth of the timescale is 0.2 s: with 600 units a second, 120 units before the end.
    view->player->seek({end.value - end.timescale / 5, end.timescale});
    screen.tap(Ref<UIView>(view));
    EXPECT_TRUE(runUntil(isPlaying));
    EXPECT_GT(player.currentTime().seconds(), 1);
    EXPECT_TRUE(runUntil([&] {
        // The clock is moved by hand, one picture at a time, until the time has jumped back below
        // one second with the film still playing.
        screen.clock().advance(1 / 60.0);
        return player.currentTime().seconds() < 1 && isPlaying();
    })) << "begins anew";
    screen.tap(Ref<UIView>(view));
    EXPECT_EQ(player.rate(), 0);
    view->removeVideo();
    EXPECT_FALSE(player.currentItem().get());
}
