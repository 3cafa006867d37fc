#include "PhotoEditorKit/EditSession.h"

#include "PhotoEditorKit/model/ImageProcessor.h"
#include "PhotoEditorKit/model/PhotoEditorRenderer.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/filters/Pictures.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

using enum AdjustmentKind;
using Values = AdjustmentValues::Values;

namespace {

class EditSessionTest : public testing::Test {
protected:
    EditSessionTest() {
        session->load(original);
        session->onChange = [this] { ++changes; };
    }

    // As a drag of the ruler does it.
    void set(AdjustmentKind kind, double value) {
        session->beginLiveEdit();
        session->setValue(kind, value / 2);
        session->setValue(kind, value);
        session->commitLiveEdit();
    }
    Values values() const { return session->committedValues().storage; }
    Ref<UIImage> cropped(const CGRect& rect) const {
        return make<UIImage>(session->cropSource()->pixels()->cropping(rect));
    }

    const Ref<UIImage> original = make<UIImage>(photo());
    const Ref<EditSession> session = make<EditSession>();
    int changes = 0;
};

Ref<CIImage> leftHalf() {
    QImage mask(20, 10, QImage::Format_Grayscale8);
    mask.fill(0);
    for (int y = 0; y < 10; ++y)
        std::fill_n(mask.scanLine(y), 10, uchar(255));
    return make<CIImage>(make<CGImage>(mask));
}

} // namespace

TEST_F(EditSessionTest, eachDragIsAStepUnlessItLeadsNowhere) {
    session->undo();
    set(contrast, 0);
    EXPECT_EQ(changes, 0);
    EXPECT_FALSE(session->canUndo());

    set(contrast, 30);
    set(exposure, -20);
    EXPECT_EQ(values(), (Values{{contrast, 30}, {exposure, -20}}));
    session->undo();
    EXPECT_EQ(values(), (Values{{contrast, 30}}));
    set(tint, 10);
    EXPECT_FALSE(session->canRedo());
    session->undo();
    session->undo();
    EXPECT_EQ(values(), Values());
    EXPECT_EQ(changes, 6);
}

TEST_F(EditSessionTest, autoGivesBackWhatItReplaced) {
    set(vibrance, -70);
    set(contrast, 15);
    const Values own = values();
    session->toggleAuto();
    const Values automatic = values();
    EXPECT_EQ(automatic.at(auto_), 25);
    EXPECT_FALSE(automatic.contains(vibrance) && automatic.at(vibrance) == -70);
    set(auto_, 50);
    session->toggleAuto();
    EXPECT_EQ(values(), own);

    // What was changed since the last time is what comes back, also after a way through the history.
    set(vibrance, 40);
    session->toggleAuto();
    session->undo();
    set(vibrance, 5);
    session->toggleAuto();
    session->undo();
    session->redo();
    session->toggleAuto();
    EXPECT_EQ(values().at(vibrance), 5);

    // Whoever changes something else takes over from it.
    session->toggleAuto();
    Values taken = values();
    set(contrast, 80);
    taken.erase(auto_);
    taken[contrast] = 80;
    EXPECT_EQ(values(), taken);
    EXPECT_FALSE(session->isAutoOn());
}

TEST_F(EditSessionTest, autoLeavesNothingBehindInAPhotoThatHasChanged) {
    QImage misty(300, 200, QImage::Format_RGB32);
    for (int x = 0; x < misty.width(); ++x)
        for (int y = 0; y < misty.height(); ++y)
            misty.setPixelColor(x, y, QColor(80 + x / 4, 80 + x / 4, 90 + x / 4));
    session->load(make<UIImage>(make<CGImage>(misty)));
    session->toggleAuto();
    const Values before = values();
    session->applyCrop(original, {});
    set(auto_, 50);
    EXPECT_NE(values().contains(brightness), before.contains(brightness)) << "it finds something else there";
    session->toggleAuto();
    EXPECT_EQ(values(), Values());
}

TEST_F(EditSessionTest, anAreaChangesAloneAndLaterStepsGoOnTop) {
    set(exposure, 30);
    const QImage before = painted(session->renderFull());
    session->beginRegion();
    session->selectRegion(leftHalf());
    set(saturation, -60);
    set(brightness, 15);
    const QImage seen = painted(session->renderFull());
    const QRect left(0, 0, 185, 300), right(215, 0, 185, 300);
    EXPECT_GT(difference(seen.copy(left), before.copy(left)), 30);
    EXPECT_EQ(difference(seen.copy(right), before.copy(right)), 0);

    session->applyRegion();
    EXPECT_EQ(values(), (Values{{exposure, 30}}));
    const QImage baked = painted(session->renderFull());
    EXPECT_LE(difference(baked.copy(right), before.copy(right)), 1);
    // What the photo's own adjustments make too bright to be stored is lost there.
    EXPECT_LT(difference(baked.copy(left), seen.copy(left)), 16);
    session->undo();
    EXPECT_EQ(painted(session->renderFull()), before);

    session->beginRegion();
    session->selectRegion(leftHalf());
    session->applyRegion();
    EXPECT_TRUE(session->canRedo()) << "an area in which nothing was changed is no step";
}

TEST_F(EditSessionTest, anAreaStaysAsItWasSeenWhateverThePhotoHasItself) {
    struct {
        Values whole, area, left;
    } const cases[] = {
        {{{definition, 60}, {sharpness, 60}, {noiseReduction, 50}, {vignette, 60}},
         {{exposure, 10}},
         {{definition, 60}, {sharpness, 60}, {noiseReduction, 50}, {vignette, 60}}},
        // What is white in an area that stays bright has no room above it.
        {{{exposure, -60}, {saturation, 20}}, {{exposure, 0}}, {{saturation, 20}}},
        {{{contrast, -80}}, {{contrast, 40}}, {}},
    };
    for (const auto& each : cases) {
        session->load(original);
        for (const auto& [kind, value] : each.whole)
            set(kind, value);
        session->beginRegion();
        session->selectRegion(leftHalf());
        for (const auto& [kind, value] : each.area)
            set(kind, value);
        const QImage seen = painted(session->renderFull());
        session->applyRegion();
        EXPECT_LE(difference(painted(session->renderFull()), seen), 20) << int(each.whole.begin()->first);
        EXPECT_EQ(values(), each.left);
    }
}

// An eye is a thousandth of the photo.
TEST_F(EditSessionTest, aSmallAreaCountsAsMuchAsALargeOne) {
    QImage gray(400, 300, QImage::Format_RGB32), eye(400, 300, QImage::Format_Grayscale8);
    gray.fill(QColor(190, 180, 170));
    eye.fill(0);
    for (int y = 100; y < 110; ++y)
        std::fill_n(eye.scanLine(y) + 200, 12, uchar(255));
    session->load(make<UIImage>(make<CGImage>(gray)));
    set(exposure, -60);
    session->beginRegion();
    session->selectRegion(make<CIImage>(make<CGImage>(eye)));
    set(exposure, 60);
    const QImage seen = painted(session->renderFull());
    session->applyRegion();
    EXPECT_LE(difference(painted(session->renderFull()), seen), 20);
}

TEST_F(EditSessionTest, undoAlsoLeadsBackToWhatACropWasTakenFrom) {
    const Ref<BasePicture> photo = session->base();
    const auto cleaned = make<BasePicture>(marked(UIColor(0, 1, 0)));
    session->replaceBase(cleaned);
    const CropState state{.straightenDegrees = 3};
    session->applyCrop(cropped({10, 20, 100, 60}), state);
    EXPECT_EQ(session->base()->size(), (CGSize{100, 60}));
    EXPECT_EQ(session->cropSource(), cleaned);
    EXPECT_EQ(session->savedCropState(), state);

    session->undo();
    EXPECT_EQ(session->savedCropState(), std::nullopt);
    session->undo();
    EXPECT_EQ(session->cropSource(), photo);
    session->redo();
    session->redo();
    EXPECT_EQ(session->cropSource(), cleaned);
}

TEST_F(EditSessionTest, undoThroughAllStepsLeadsToTheFirstBytes) {
    session->toggleAuto();
    session->beginRegion();
    session->selectRegion(leftHalf());
    set(exposure, 50);
    session->applyRegion();
    session->applyCrop(cropped({10, 20, 100, 60}), {});
    session->replaceBase(make<BasePicture>(marked(UIColor(0, 1, 0))));
    while (session->canUndo())
        session->undo();
    EXPECT_EQ(session->finished().painted()->cgImage()->pixels(), original->cgImage()->pixels());
}

TEST_F(EditSessionTest, photosAreUprightHoweverTheCameraWasHeldAndStayClearWhereTheyAre) {
    QImage pixels = marked(UIColor(0.2, 0.4, 0.6, 0.5))->pixels();
    for (int orientation = 0; orientation < 8; ++orientation) {
        const auto held = make<UIImage>(make<CGImage>(pixels), 1, UIImageOrientation(orientation));
        session->load(held);
        const QImage seen = session->finished().painted()->cgImage()->pixels();
        EXPECT_EQ(seen, upright(held)->cgImage()->pixels()) << orientation;
        set(exposure, -40);
        const QImage darker = session->finished().painted()->cgImage()->pixels();
        const QPoint middle = seen.rect().center();
        EXPECT_EQ(qAlpha(darker.pixel(middle)), qAlpha(seen.pixel(middle)));
        EXPECT_NE(darker.pixel(middle), seen.pixel(middle));
    }
}

TEST_F(EditSessionTest, aPhotoOpensAgainAsItWasLeft) {
    EXPECT_EQ(QString::fromUtf8(encodeJSON(session->finished().wholeState())),
              uR"({"values":{"storage":{},"disabled":[]}})"_s);

    set(warmth, 40);
    session->setEnabled(warmth, false);
    set(contrast, 25);
    session->applyCrop(cropped({50, 0, 200, 200}), {.zoomScale = 2});
    const FinishedEdit done = session->finished();
    const EditState state = decodeJSON<EditState>(encodeJSON(done.wholeState()));
    EXPECT_FALSE(state.cropBasePNG) << "the photo itself is at hand";
    const QImage result = done.painted()->cgImage()->pixels();
    EXPECT_EQ(result, PhotoEditorRenderer::render(original, encodeJSON(state))->cgImage()->pixels());

    const auto again = make<EditSession>();
    again->restore(StoredEdit(state));
    EXPECT_FALSE(again->hasPhoto());
    again->load(original);
    again->restore(StoredEdit(state));
    EXPECT_EQ(again->finished().painted()->cgImage()->pixels(), result);
    EXPECT_EQ(again->cropSource()->size(), (CGSize{400, 300}));
    EXPECT_EQ(again->committedValues(), session->committedValues());
}

TEST_F(EditSessionTest, theScreenGetsPicturesOfItsSize) {
    const auto longer = [](const Ref<CIImage>& image) { return image->extent().width(); };
    EXPECT_EQ(longer(session->previewBase()), 400);
    session->setPreviewMaxDimension(200);
    EXPECT_EQ(longer(session->previewBase()), 200);
    EXPECT_EQ(longer(session->interactiveBase()), 100);
    session->setInteractiveScale(0.35);
    EXPECT_EQ(longer(session->interactiveBase()), 70);
}

TEST_F(EditSessionTest, aLargePhotoIsAsSharpAsItIsSeen) {
    // A dark half beside a bright one.
    const auto halves = [](int scale) {
        QImage picture(2048 * scale, 8 * scale, QImage::Format_RGB32);
        picture.fill(QColor(110, 110, 110));
        QPainter(&picture).fillRect(picture.rect().adjusted(1024 * scale, 0, 0, 0), QColor(140, 140, 140));
        return picture;
    };
    const auto sharp = [](const QImage& picture) {
        return painted(ImageProcessor::apply(make<CIImage>(make<CGImage>(picture)), {{sharpness, 100}}));
    };
    const QImage plain = halves(1), seen = sharp(plain),
                 saved = sharp(halves(3)).scaled(plain.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    EXPECT_GT(difference(seen, plain), 10);
    EXPECT_LT(difference(seen, saved), 4);

    // Also under a finger, when it is there with fewer pixels.
    session->load(make<UIImage>(make<CGImage>(halves(3))));
    session->setPreviewMaxDimension(2048);
    session->beginLiveEdit();
    session->setValue(sharpness, 100);
    const QImage moving = painted(session->render(session->interactiveBase()));
    const QImage expected = seen.scaled(moving.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    ASSERT_EQ(moving.width(), 1024);
    for (const int besideEdge : {509, 510, 513, 514})
        EXPECT_NEAR(qRed(moving.pixel(besideEdge, 2)), qRed(expected.pixel(besideEdge, 2)), 2) << besideEdge;
}

TEST_F(EditSessionTest, aPictureForTheScreenIsNotMadeTwice) {
    const PhotoPreview ready(original->cgImage(), 200);
    const auto next = make<EditSession>();
    next->readyPreviews = {ready};
    next->setPreviewMaxDimension(200);
    next->load(original);
    EXPECT_EQ(next->previewBase(), ready.image);
    next->setPreviewMaxDimension(100);
    EXPECT_EQ(next->previewBase()->extent().width(), 100);
}
