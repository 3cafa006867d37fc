/*
 * Writes one small scene of four coloured quarters in eight formats, reads it back through
 * CGImageSource or UIImage, and compares sizes, colours, alpha, delays and turns with what went
 * in. look() boils a decoded picture down to four letters, so "rgbw" means that the scene came
 * back upright. Other tests cut the same files short, overwrite random bytes in them or announce
 * huge sizes in their headers. Tests that pick a format by its index depend on the order of the
 * list in filesOfAllTypes().
 */
#include "tests/decoders/ImageFiles.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/GifDestination.h"
#include "platform/graphics/ImageData.h"

#include <QColorSpace>

#include <random>

using namespace Qt::StringLiterals;

namespace {

using Type = CGImageSource::Type;

// Red, green, blue and white quarters, large enough to survive lossy formats.
QImage quarters(int width = 48, int height = 32) {
    QImage image(width, height, QImage::Format_RGB32);
    const QRgb colors[] = {qRgb(255, 0, 0), qRgb(0, 255, 0), qRgb(0, 0, 255), qRgb(255, 255, 255)};
    for (int y = 0; y < height; ++y) {
        // The two comparisons make an index from 0 to 3. In 48 × 32, the pixel (30, 10) is right
        // of the middle (60 >= 48) and above it (20 < 32), so it takes colour 1, green.
        for (int x = 0; x < width; ++x)
            image.setPixel(x, y, colors[2 * (2 * y >= height) + (2 * x >= width)]);
    }
    return image;
}

// One letter for the colour nearest to each quarter's middle, row by row.
QString look(const Ref<CGImage>& image) {
    QString result;
    for (const double y : {0.25, 0.75}) {
        for (const double x : {0.25, 0.75}) {
            const QRgb pixel = image->pixels().pixel(int(x * image->width()), int(y * image->height()));
            // A channel counts as on above 128, and the three make a binary number that picks the
            // letter: red and green without blue is 4 + 2 = 6, y. Lossy formats can shift a
            // channel a good deal before the letter changes.
            const int red = qRed(pixel) > 128, green = qGreen(pixel) > 128, blue = qBlue(pixel) > 128;
            result += u"kbgcrmyw"_s.at(4 * red + 2 * green + blue);
        }
    }
    return result;
}

// The test of announced giants takes JPEG, PNG, GIF and BMP from here by the indices 0, 1, 2 and
// 4, so a new format belongs at the end.
std::vector<std::pair<Type, QByteArray>> filesOfAllTypes() {
    const QImage image = quarters();
    GifDestination gif;
    gif.add(make<CGImage>(image), 0.1);
    return {{Type::jpeg, jpegData(make<CGImage>(image), 0.9)},
            {Type::png, pngData(make<CGImage>(image))},
            {Type::gif, gif.finalize()},
            {Type::tiff, tiffFile(image)},
            {Type::bmp, writtenByQt(image, "bmp")},
            {Type::ico, writtenByQt(image, "ico")},
            {Type::heic, heicFile(image)},
            {Type::webp, webpFile(image)}};
}

TEST(ImageFiles, AreToldByTheirContentAndRead) {
    for (const auto& [type, bytes] : filesOfAllTypes()) {
        const auto source = CGImageSource::create(bytes);
        ASSERT_TRUE(source) << int(type);
        EXPECT_EQ(source->type(), type);
        EXPECT_EQ(source->size(0), (CGSize{48, 32})) << int(type);
        const auto image = source->image(0);
        ASSERT_TRUE(image) << int(type);
        EXPECT_EQ(look(image), u"rgbw"_s) << int(type);
        EXPECT_FALSE(source->image(1));
        const auto thumbnail = source->thumbnail(12);
        // The longer side becomes 12, a quarter of 48, and the other follows with 32 / 4 = 8.
        EXPECT_EQ(thumbnail->width(), 12);
        EXPECT_EQ(thumbnail->height(), 8);
        EXPECT_EQ(look(thumbnail), u"rgbw"_s) << int(type);
    }
    EXPECT_FALSE(CGImageSource::create("no picture at all, but long enough"));
    EXPECT_FALSE(CGImageSource::create({}));
}

TEST(ImageFiles, CutOffFilesGiveNoPicture) {
    for (const auto& [type, bytes] : filesOfAllTypes()) {
        if (type == Type::jpeg) continue;
        for (int part = 0; part < 40; ++part) {
            // The parts run from an empty file to 39/40, so the whole file is never tried. Either
            // create() or image(0) may be the one that refuses.
            const auto source = CGImageSource::create(bytes.first(bytes.size() * part / 40));
            EXPECT_FALSE(source && source->image(0)) << int(type) << " cut to " << part << "/40";
        }
    }
}

// Photos come off broken cards: what is there can be seen, and the rest is clear.
TEST(ImageFiles, CutOffPhotosShowThePartThatIsThere) {
    QImage noisy(320, 240, QImage::Format_RGB32);
    // Red varies between 200 and 239, which spreads the compressed data over the rows, so that a
    // cut in the bytes falls somewhere down the picture.
    for (int y = 0; y < 240; ++y) {
        for (int x = 0; x < 320; ++x)
            noisy.setPixel(x, y, qRgb(200 + x * y % 40, 60, 30));
    }
    const QByteArray jpeg = jpegData(make<CGImage>(noisy), 0.9);
    const auto partOf = [&](double part) {
        const auto source = CGImageSource::create(jpeg.first(qsizetype(double(jpeg.size()) * part)));
        return source ? source->image(0) : nullptr;
    };
    const auto half = partOf(0.6);
    ASSERT_TRUE(half);
    EXPECT_EQ(half->pixels().size(), noisy.size());
    EXPECT_NEAR(qRed(half->pixels().pixel(100, 20)), 215, 30);
    EXPECT_EQ(qAlpha(half->pixels().pixel(100, 20)), 255);
    // The picture keeps its full size, and row 230 of 240 lies well beyond what 60 percent of the
    // data covers.
    EXPECT_EQ(qAlpha(half->pixels().pixel(100, 230)), 0);
    EXPECT_FALSE(partOf(0.05)) << "hardly anything";
    EXPECT_FALSE(partOf(1)->hasAlpha());
}

TEST(ImageFiles, PrintersColorsGoThroughTheirProfile) {
    // The colour given is the one the profile shows, not the inks stored, so the same three
    // numbers are expected back, with 2 for rounding.
    for (const QColor& color : {QColor(99, 188, 74), QColor(53, 82, 163), QColor(201, 117, 84)}) {
        for (const QByteArray& file : {inkJpeg(color), inkTiff(color)}) {
            const auto source = CGImageSource::create(file);
            ASSERT_TRUE(source && source->image(0));
            const QColor seen = source->image(0)->pixels().pixelColor(8, 8);
            EXPECT_NEAR(seen.red(), color.red(), 2);
            EXPECT_NEAR(seen.green(), color.green(), 2);
            EXPECT_NEAR(seen.blue(), color.blue(), 2);
            EXPECT_EQ(source->thumbnail(8)->width(), 8);
        }
    }
}

TEST(ImageFiles, DamagedFilesDoNoHarm) {
    // The fixed seed damages the same bytes in each run, so a failure can be repeated.
    std::mt19937 random(7);
    for (const auto& [type, bytes] : filesOfAllTypes()) {
        for (int round = 0; round < 150; ++round) {
            QByteArray damaged = bytes;
            // Headers matter most.
            const auto end = round % 2 ? damaged.size() : std::min<qsizetype>(damaged.size(), 64);
            for (int i = 0; i < 3; ++i)
                damaged[qsizetype(random() % std::size_t(end))] = char(random());
            const auto source = CGImageSource::create(damaged);
            if (!source) continue;
            // Damage may change the number of frames, so at most three are read. Nothing is
            // expected of the results, as a damaged file may still give a picture: only a crash or
            // a hang would show here.
            for (int index = 0; index < std::min(source->count(), 3); ++index)
                source->image(index);
            source->thumbnail(16);
        }
    }
}

TEST(ImageFiles, AnnouncedGiantsAreRefusedBeforeTheyTakeMemory) {
    // Puts in as many bytes as it takes out, so the fields behind them keep their offsets.
    const auto announcing = [](QByteArray file, qsizetype offset, QByteArrayView size) {
        return file.replace(offset, size.size(), size.toByteArray());
    };
    const auto files = filesOfAllTypes();
    // The checksum of the header goes with it.
    const QByteArray png =
        announcing(files[1].second, 16, QByteArrayView("\0\0\xFF\xFF\0\0\xFF\xFF\x08\x02\0\0\0\x39\x67\x4E\x07", 17));
    // Width and height stand at byte 16, behind the signature (8) and the length and name of the
    // first chunk (4 each). Both become 65,535. With a wrong checksum the file could be refused
    // for that instead of for its size.
    EXPECT_FALSE(CGImageSource::create(png));
    EXPECT_FALSE(CGImageSource::create(announcing(files[2].second, 6, "\xFF\xFF\xFF\xFF")));
    // The sides of a BMP are 32-bit numbers from byte 18, lowest byte first, so this is 65,535
    // twice. The length is given because a plain string would end at the first zero.
    EXPECT_FALSE(CGImageSource::create(announcing(files[4].second, 18, QByteArrayView("\xFF\xFF\0\0\xFF\xFF\0\0", 8))));

    // Height and width of a JPEG.
    const QByteArray& jpeg = files[0].second;
    // Behind the marker come two bytes of length and one of precision, which makes 5 up to the
    // height. A progressive JPEG has FF C2 here, so this needs a baseline one.
    const qsizetype sides = jpeg.indexOf("\xFF\xC0") + 5;
    EXPECT_FALSE(CGImageSource::create(announcing(jpeg, sides, "\xFF\x10\xFF\x10")));
    // Phones take photos of 16320 × 12240, which are only seen in a smaller size.
    const auto large = CGImageSource::create(announcing(jpeg, sides, "\x2F\xD0\x3F\xC0"));
    // Height comes first: 0x2FD0 is 12,240 and 0x3FC0 is 16,320. At about 200 million pixels the
    // file is still accepted, but only its thumbnail can be had.
    ASSERT_TRUE(large);
    EXPECT_FALSE(large->image(0));
    EXPECT_TRUE(large->thumbnail(16));
}

TEST(ImageFiles, KeepTheTurnOfTheCameraAsAFlag) {
    // The same scene, as cameras held in eight ways store it.
    constexpr const char* stored[] = {"rgbw", "grwb", "wbgr", "bwrg", "rbgw", "gwrb", "wgbr", "brwg"};
    const QImage scene = quarters(64, 32);
    for (int exif = 1; exif <= 8; ++exif) {
        // Puts the scene through the reverse of the turn that the flag asks for. From 5 on the
        // sides are swapped first: for 6, rgbw becomes rbgw, and mirrored top to bottom gwrb, as
        // in the table.
        QImage turned = scene;
        if (exif == 2 || exif == 3) turned = turned.mirrored(true, false);
        if (exif == 3 || exif == 4) turned = turned.mirrored(false, true);
        if (exif >= 5) turned = turned.transformed(QTransform(0, 1, 1, 0, 0, 0));
        if (exif == 6 || exif == 7) turned = turned.mirrored(false, true);
        if (exif == 7 || exif == 8) turned = turned.mirrored(true, false);

        const QByteArray jpeg = jpegData(make<CGImage>(turned), 1);
        for (const QByteArray& file :
             {tiffFile(turned, exif), withExifOrientation(jpeg, exif),
              pngWithExifOrientation(pngData(make<CGImage>(turned)), exif), webpFile(turned, exif)}) {
            const auto image = UIImage::fromData(file);
            ASSERT_TRUE(image);
            EXPECT_EQ(image->orientation(), orientationFromExif(exif));
            EXPECT_EQ(look(image->cgImage()), QLatin1String(stored[exif - 1])) << exif;
            // cgImage() keeps the pixels as stored, 32 × 64 from 5 on, while size() is that of the
            // upright scene.
            EXPECT_EQ(image->size(), (CGSize{64, 32})) << exif;
            EXPECT_EQ(look(upright(image)->cgImage()), u"rgbw"_s) << exif;
            EXPECT_EQ(look(UIImage::fromData(pngData(image))->cgImage()), u"rgbw"_s) << exif;
            const auto thumbnail = CGImageSource::create(file)->thumbnail(16);
            // Unlike the pixels above, a thumbnail is already upright, so its longer side is the
            // width.
            EXPECT_EQ(thumbnail->width(), 16) << exif;
            EXPECT_EQ(look(thumbnail), u"rgbw"_s) << exif;
        }
    }
}

TEST(ImageFiles, ComeInSRGBWhateverTheirProfile) {
    QImage image = quarters();
    image.fill(qRgb(200, 100, 50));
    image.setColorSpace(QColorSpace::SRgb);
    image.convertToColorSpace(QColorSpace::DisplayP3);
    // If the conversion had left the numbers alone, a reader that ignores profiles would pass as
    // well.
    ASSERT_NE(image.pixel(0, 0), qRgb(200, 100, 50));
    for (const char* format : {"png", "jpeg"}) {
        const QRgb pixel = CGImageSource::create(writtenByQt(image, format))->image(0)->pixels().pixel(5, 5);
        EXPECT_NEAR(qRed(pixel), 200, 3) << format;
        EXPECT_NEAR(qGreen(pixel), 100, 3) << format;
        EXPECT_NEAR(qBlue(pixel), 50, 3) << format;
    }
}

// As films do.
TEST(ImageFiles, PhotosOfAHighRangeKeepTheirTones) {
    constexpr int quantizer = 16, hybrid = 18;
    // Stored values are shares of 255 on the curve: 148 is 0.58 of the quantizer's and 191 is 0.75
    // of the hybrid one. Paper is expected at 240, which leaves room above it for brighter things
    // such as the lamp.
    const struct {
        const char* what;
        int transfer;
        QColor stored, expected;
    } cases[] = {
        {"black", quantizer, {0, 0, 0}, {0, 0, 0}},
        {"paper", quantizer, {148, 148, 148}, {240, 240, 240}},
        {"a lamp", quantizer, {192, 192, 192}, {255, 255, 255}},
        {"skin, 40 candelas", quantizer, {107, 107, 107}, {123, 123, 123}},
        {"paper, hybrid", hybrid, {191, 191, 191}, {240, 240, 240}},
        {"red", quantizer, {148, 0, 0}, {249, 0, 0}},
    };
    for (const auto& [what, transfer, stored, expected] : cases) {
        // A half-clear picture must show the same tones as an opaque one, and its alpha must not
        // go through the curve.
        for (const int alpha : {255, 128}) {
            QImage image(64, 64, alpha < 255 ? QImage::Format_ARGB32 : QImage::Format_RGB32);
            image.fill(QColor(stored.red(), stored.green(), stored.blue(), alpha));
            const QColor color =
                CGImageSource::create(heicFile(image, transfer))->image(0)->pixels().pixelColor(32, 32);
            EXPECT_NEAR(color.red(), expected.red(), 4) << what << alpha;
            EXPECT_NEAR(color.green(), expected.green(), 4) << what << alpha;
            EXPECT_NEAR(color.blue(), expected.blue(), 4) << what << alpha;
            EXPECT_NEAR(color.alpha(), alpha, 1) << what;
        }
    }
}

TEST(ImageFiles, FramesOfAGifAreSeenWholeInAnyOrder) {
    const std::vector<unsigned char> red(8, 1), green(2, 2), blue(4, 3), clear(8, 0);
    const QByteArray file = gifFile(4, 2,
                                    {{0, 0, 4, 2, 1, red, 7},
                                     {1, 0, 2, 1, 3, green, 0},
                                     {0, 0, 2, 2, 2, blue, 250},
                                     {0, 0, 4, 2, 1, clear},
                                     {2, 1, 2, 1, 1, green}});
    // Two rows of four, one after the other. Frame 1 has disposal 3, so its green is gone again
    // before frame 2. Frame 2 has disposal 2, which clears its 2 × 2 corner before frame 3, and
    // that one, being all clear pixels, shows what remains. Frame 4 adds green at the lower right.
    constexpr const char* seen[] = {"rrrrrrrr", "rggrrrrr", "bbrrbbrr", "..rr..rr", "..rr..gg"};
    const auto colors = [](const Ref<CGImage>& image) {
        QString result;
        for (int i = 0; i < 8; ++i) {
            const QRgb pixel = image->pixels().pixel(i % 4, i / 4);
            result += qAlpha(pixel) == 0 ? u'.' : qRed(pixel) ? u'r' : qGreen(pixel) ? u'g' : u'b';
        }
        return result;
    };
    const auto source = CGImageSource::create(file);
    ASSERT_EQ(source->count(), 5);
    EXPECT_EQ(source->loopCount(), 1);
    EXPECT_EQ(source->delay(0), 0.07);
    EXPECT_EQ(source->delay(1), 0);
    EXPECT_EQ(source->delay(2), 2.5);
    // Frames build on earlier ones, so going backwards, repeating and jumping shows whether a
    // result depends on what was read before.
    for (const int index : {4, 3, 2, 1, 0, 0, 2, 4, 1, 3})
        EXPECT_EQ(colors(source->image(index)), QLatin1String(seen[index])) << index;
}

TEST(ImageFiles, AWrittenGifKeepsDelaysPlaysAndClearPixels) {
    GifDestination gif(3);
    // 4,096 colours: more than fit, so they are chosen and mixed.
    QImage many(64, 64, QImage::Format_ARGB32_Premultiplied);
    for (int i = 0; i < 4096; ++i)
        many.setPixel(i % 64, i / 64, qRgb(i % 64 * 4, i / 64 * 4, 128));
    QImage half = many;
    for (int y = 0; y < 64; ++y)
        std::fill_n(reinterpret_cast<QRgb*>(half.scanLine(y)), 32, 0);
    gif.add(make<CGImage>(many), 0.1);
    // A thirtieth of a second is 3.33 of the hundredths that GIF counts in. Rounded one by one,
    // three frames would last 0.09; the sum of 0.1 needs the remainder carried on.
    gif.add(make<CGImage>(half), 1.0 / 30);
    gif.add(make<CGImage>(half), 1.0 / 30);
    gif.add(make<CGImage>(half), 1.0 / 30);

    const auto source = CGImageSource::create(gif.finalize());
    ASSERT_TRUE(source);
    ASSERT_EQ(source->count(), 4);
    EXPECT_EQ(source->loopCount(), 3);
    EXPECT_EQ(source->delay(0), 0.1);
    EXPECT_NEAR(source->delay(1) + source->delay(2) + source->delay(3), 0.1, 1e-9);
    EXPECT_EQ(qAlpha(source->image(1)->pixels().pixel(10, 10)), 0);

    const QImage read = source->image(0)->pixels();
    double difference = 0;
    for (int i = 0; i < 4096; ++i) {
        const QRgb a = many.pixel(i % 64, i / 64), b = read.pixel(i % 64, i / 64);
        // Divided by the pixels and the three channels below, this becomes the mean error of a
        // channel, as single mixed pixels may be further off.
        difference += std::abs(qRed(a) - qRed(b)) + std::abs(qGreen(a) - qGreen(b)) + std::abs(qBlue(a) - qBlue(b));
    }
    EXPECT_LT(difference / 4096 / 3, 8);
}

TEST(ImageFiles, PngsSayThatTheyAreSRGB) {
    const QByteArray png = pngData(make<CGImage>(quarters()));
    // The second chunk starts at byte 33, behind 8 of signature and 25 of header chunk. Its 13
    // bytes are the length (4), the name (4), one of data and the checksum (4).
    EXPECT_EQ(png.mid(33, 13), QByteArray("\0\0\0\1sRGB\0\xAE\xCE\x1C\xE9", 13));
}

} // namespace
