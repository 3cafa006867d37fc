/*
 * Decodes short picture hashes and checks the pixels: one against the picture it belongs to, one
 * of a single colour, and several malformed ones that must give no image.
 */
#include "PellamFoundation/BlurHash.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/SourceTree.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

QImage decoded(const QString& text, CGSize size) {
    const auto image = decodeBlurHash(text, size);
    // A refused hash becomes a null image, whose size then fails the callers' assertions before
    // any pixel is read.
    return image ? image->cgImage()->pixels() : QImage();
}

TEST(BlurHash, LooksLikeThePictureFromAfar) {
    const auto picture = UIImage::fromFile(inSourceTree(u"tools/backend/data/files/previews/slow-sunday.webp"_s));
    ASSERT_TRUE(picture);
    const QImage far = picture->cgImage()->pixels().scaled(3, 5, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    const QImage hash = decoded(u"daOV+2ae_MoeVrWBkWoe~pWVIVjuyCkBjFa#OYoenhWX"_s, {18, 32});
    ASSERT_EQ(hash.size(), QSize(18, 32));
    // Picture and hash are both averaged down to 3 by 5 pixels, since a hash keeps only broad
    // colours; fine detail would drown the comparison.
    const QImage other = hash.scaled(3, 5, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    for (int y = 0; y < far.height(); ++y) {
        for (int x = 0; x < far.width(); ++x) {
            EXPECT_NEAR(qRed(far.pixel(x, y)), qRed(other.pixel(x, y)), 64) << x << ' ' << y;
            EXPECT_NEAR(qBlue(far.pixel(x, y)), qBlue(other.pixel(x, y)), 64) << x << ' ' << y;
        }
    }
    const QImage plain = decoded(u"00TI:j"_s, {3, 2});
    ASSERT_EQ(plain.size(), QSize(3, 2));
    EXPECT_EQ(plain.pixel(0, 0), plain.pixel(2, 1)) << "one component is one colour";
}

TEST(BlurHash, RefusesWhatIsNone) {
    // One component takes exactly six characters, so one fewer and one more are both refused.
    for (const QString& text : {u""_s, u"00TI:"_s, u"LHF5?xYk^6#M@-5c"_s, u"00TI:jj"_s})
        EXPECT_FALSE(decodeBlurHash(text, {4, 4})) << text.toStdString();
    EXPECT_FALSE(decodeBlurHash(u"00TI:j"_s, {0, 4}));
}

} // namespace
