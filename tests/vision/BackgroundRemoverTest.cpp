/*
 * Checks that several ways of cutting out a subject give an upright mask, and that a picture with
 * nothing in it ends in an exception instead of a callback. The masks arrive through a completion
 * or an awaited result, and one set of expectations reads each at a point in the disc and at a
 * point beside it. The rest covers the steps around the network: a picture turned into numbers,
 * numbers or pixel buffers turned into gray masks, and the named values that go in and come out.
 */
#include "RemoveBG/BackgroundRemover.h"

#include "RemoveBG/CoreMLProcessing.h"
#include "RemoveBG/RemoveBG.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "tests/support/WaitFor.h"

#include <QFile>
#include <QPainter>
#include <QTemporaryDir>

namespace {

// A lying picture with a disc in its left half.
Ref<CGImage> discPhoto() {
    QImage image(800, 500, QImage::Format_RGB32);
    image.fill(QColor(200, 205, 190));
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(160, 20, 120));
    painter.drawEllipse(QPoint(260, 250), 150, 150);
    painter.end();
    return make<CGImage>(image);
}

Ref<UIImage> plainPhoto() {
    QImage image(300, 200, QImage::Format_RGB32);
    image.fill(Qt::gray);
    return make<UIImage>(make<CGImage>(image));
}

int at(const Ref<UIImage>& mask, int x, int y) {
    return mask->cgImage()->pixels().constScanLine(y)[x];
}

MLMultiArray filled(float value) {
    return MLMultiArray(MLShapedArray{{1, 1, 4, 4}, std::vector<float>(16, value)});
}

} // namespace

TEST(BackgroundRemover, AllWaysFindTheDiscAndSayWhenThereIsNone) {
    // Held sideways: upright the disc is in the upper half, 500 × 800 pixels and half as many points.
    const auto photo = make<UIImage>(discPhoto(), 2, UIImage::Orientation::right);
    Ref<UIImage> mask;
    Ref<MLMultiArray> output;
    const BackgroundRemover::Completion keepBoth = [&](const Ref<UIImage>& found, const Ref<MLMultiArray>& numbers) {
        mask = found;
        output = numbers;
    };
    // A failed ASSERT leaves only this lambda, so the test goes on with the next way.
    const auto expectDisc = [&](const char* way, int width, int height) {
        SCOPED_TRACE(way);
        ASSERT_TRUE(mask);
        ASSERT_TRUE(mask->cgImage()->isGray());
        ASSERT_EQ(mask->cgImage()->width(), width);
        ASSERT_EQ(mask->cgImage()->height(), height);
        // The disc's centre is stored at x = 260 of 800, and that becomes its row once the photo
        // is upright. In a mask 400 high this is row 130, in one 800 high row 260.
        EXPECT_GT(at(mask, width / 2, height * 26 / 80), 250);
        EXPECT_LT(at(mask, width / 2, height * 3 / 4), 5);
    };
    BackgroundRemover::removeBackground(photo, keepBoth);
    expectDisc("things", 250, 400);
    // This way has no numbers to give, but still hands over an array, one without a shape, and not
    // null.
    EXPECT_TRUE(output->shape().empty());
    BackgroundRemover::removeBackgroundWithModel(photo, keepBoth);
    expectDisc("model", 250, 400);
    EXPECT_EQ(output->shape(), (std::vector{1, 1, 320, 320}));

    mask = waitFor(BackgroundRemover::liftSubjectMask(photo));
    // Here the mask has the photo's 500 × 800 pixels, not its 250 × 400 points.
    expectDisc("lifted", 500, 800);

    // Cleared so that the last line can tell: a completion called with a mask would set it again.
    mask = nullptr;
    EXPECT_THROW(waitFor(BackgroundRemover::liftSubjectMask(plainPhoto())), BackgroundRemover::RemoverError);
    EXPECT_THROW(BackgroundRemover::removeBackground(plainPhoto(), keepBoth), BackgroundRemover::RemoverError);
    EXPECT_THROW(BackgroundRemover::segmentPerson(plainPhoto(), keepBoth), BackgroundRemover::RemoverError);
    EXPECT_THROW(BackgroundRemover::removeBackgroundWithModel(plainPhoto(), keepBoth), Error);
    EXPECT_FALSE(mask) << "after a failure nobody is called";
}

TEST(CoreMLProcessing, TurnsNumbersIntoMasks) {
    // A number at or below the limit of .1 becomes 0, though .1 × 255 would be about 26. Above it
    // the number is not stretched: .5 × 255 = 127.5 is rounded to 128. What lies outside 0 to 1 is
    // clamped.
    const std::pair<float, int> cases[] = {{.1f, 0}, {.5f, 128}, {1, 255}, {1.2f, 255}, {-1, 0}};
    for (const auto& [value, expected] : cases) {
        const auto mask = CoreMLProcessing::postprocessing(filled(value), .1f, 4, {10.7, 15.2});
        EXPECT_EQ(mask->cgImage()->width(), 10);
        EXPECT_EQ(mask->cgImage()->height(), 15);
        EXPECT_EQ(at(mask, 5, 7), expected) << value;
    }
    // A side of 5 does not fit the 16 numbers and throws, while a target without width gives null
    // and no exception.
    EXPECT_THROW(CoreMLProcessing::postprocessing(filled(1), .1f, 5, {10, 10}), Error);
    EXPECT_FALSE(CoreMLProcessing::postprocessing(filled(1), .1f, 4, {0, 10}));

    // Rows of 1001 bytes are padded.
    QImage people(1001, 2, QImage::Format_Grayscale8);
    people.fill(127);
    // Rows take 1004 bytes in memory, so this point is byte 2004; counting 1001 a row would read
    // byte 2001 and find 127. The two values also fix the cut: 127 becomes 0 and 128 becomes 255.
    people.scanLine(1)[1000] = 128;
    const CVPixelBuffer found(people);
    const auto sharp = CoreMLProcessing::postprocessingMask(found, {1001, 2});
    EXPECT_EQ(at(sharp, 999, 1), 0);
    EXPECT_EQ(at(sharp, 1000, 1), 255);

    QImage cut(3, 3, QImage::Format_ARGB32_Premultiplied);
    // The alpha of 200 is taken over as it is, not cut to 0 or 255.
    cut.fill(qRgba(10, 20, 30, 200));
    EXPECT_EQ(at(CoreMLProcessing::postprocessingMask4(CVPixelBuffer(cut), {3, 3}), 1, 1), 200);
}

TEST(CoreMLProcessing, NormalisesPicturesAndRefusesOtherFiles) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("picture.jpeg");
    MLMultiArray array({1, 3, 8, 8});
    for (const auto& [color, expected] : {std::pair(Qt::black, std::array{-2.118f, -2.036f, -1.804f}),
                                          std::pair(Qt::white, std::array{2.249f, 2.429f, 2.64f})}) {
        QImage picture(16, 8, QImage::Format_RGB32);
        picture.fill(color);
        ASSERT_TRUE(picture.save(path, "jpeg", 100));
        CoreMLProcessing::preprocessing(array, 8, path);
        // Planes follow one another with 8 × 8 = 64 numbers each, so these are the first and last
        // corner of a plane. Both must carry the picture's colour, so a picture of 16 × 8 has to
        // fill the square without a border.
        for (std::size_t plane = 0; plane < 3; ++plane) {
            EXPECT_NEAR(array.data()[plane * 64], expected[plane], .001);
            EXPECT_NEAR(array.data()[plane * 64 + 63], expected[plane], .001);
        }
    }
    // Opening for writing empties the picture: the name still ends in jpeg, but the contents
    // cannot be decoded.
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("no picture");
    file.close();
    EXPECT_THROW(CoreMLProcessing::preprocessing(array, 8, path), Error);
}

TEST(RemoveBG, AnswersByItsNamesOnly) {
    const auto input = make<RemoveBGInput>(MLShapedArray{{1}, {.5f}});
    EXPECT_EQ(input->featureNames(), std::set<QString>{"input1"});
    EXPECT_EQ(input->featureValue("input1").multiArray, input->input1);
    // Names are compared with their case, and an unknown one gives a value without an array
    // instead of throwing.
    EXPECT_FALSE(input->featureValue("Input1").multiArray);
    EXPECT_EQ(make<RemoveBGOutput>(input->input1)->featureNames(), std::set<QString>{"2169"});
    // The input has no value under the name 2169, so asking for the answer throws.
    EXPECT_THROW(make<RemoveBGOutput>(Ref<MLFeatureProvider>(input))->feature2169(), Error);
    EXPECT_TRUE(RemoveBG::load()->predictions({}).empty());
    EXPECT_THROW(RemoveBG::load()->prediction(input), Error) << "one number is no picture";
    EXPECT_THROW(RemoveBG::load(QUrl("file:///nowhere")), Error);
}
