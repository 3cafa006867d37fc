/*
 * Checks how an EditorPreviewModel asks for pictures, drops the ones that have gone stale, filters
 * them and fits its frame to them. The fixture puts Plates in place of the text drawing, and its
 * semaphore lets a test decide when a drawing may go on. Requests with true as the second argument
 * are waited for with runUntil, while those with false are checked straight after the call and so
 * need their permits beforehand. Which drawings took place is read from the list in Plates, and
 * which picture arrived is told by its width.
 */
#include "PellamFoundation/Rects.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/document/ElementPictures.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "Vantile/items/NoiseInfo.h"
#include "platform/foundation/Semaphore.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "tests/document/Pages.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/TestClock.h"

#include <QPainter>
#include <QTemporaryDir>

#include <algorithm>
#include <mutex>

using namespace Qt::StringLiterals;

namespace {

// Only the left half is filled, so the picture has both painted and clear pixels. With the scale
// at 1, the size in points is also the size in pixels.
Ref<UIImage> plate(double width, double height) {
    return UIGraphicsImageRenderer({width, height}, 1).image([&](CGContext& context) {
        context.fill(CGRect(0, 0, width / 2, height), UIColor(0.8, 0.3, 0.1));
    });
}

// Draws texts as plates of their length, one at a time, when it is allowed to.
class Plates : public ElementPictures {
public:
    // Waits for a permit before taking the lock, so a drawing that is held back does not stop a
    // test from reading the list. The width tells the texts apart: "one" gives 60 and "three"
    // gives 100. An empty text is recorded too, but yields no picture.
    Ref<UIImage> text(const Ref<Font>& font, const ItemAdditionalInfo& settings, double /*scale*/) const override {
        permits.wait();
        const std::scoped_lock guard(lock);
        drawn.push_back(font->fontID + u':' + settings.currentText.get());
        return settings.currentText->isEmpty() ? nullptr : plate(20.0 * double(settings.currentText->size()), 20);
    }

    // Starts at zero, so a drawing blocks until a test signals. Tests mostly signal nine times,
    // more than they need, so that a surplus drawing shows up in the list instead of hanging.
    mutable Semaphore permits{0};
    mutable std::mutex lock;
    mutable std::vector<QString> drawn;
};

class ElementImages : public testing::Test {
protected:
    // The members are initialised before this body runs, so plates exists when it is installed.
    // The destructor takes it out again, so that later tests do not draw with it.
    ElementImages() { ElementPictures::install(plates); }
    ~ElementImages() override { ElementPictures::install(nullptr); }

    static Ref<Font> font(const char* id) { return make<Font>(make<TextFontModel>(QString::fromUtf8(id))); }

    const std::shared_ptr<Plates> plates = std::make_shared<Plates>();
    const Ref<EditorPreviewModel> element = make<EditorPreviewModel>(font("serif"), make<ItemAdditionalInfo>(),
                                                                     CATransform3D(), CGRect(0.1, 0.1, 0.4, 0.2));
};

TEST_F(ElementImages, TheLatestRequestWaitsAndTheOthersGo) {
    const auto old = plate(20, 20);
    // Gives the wait below a picture to compare with. Setting the text is enough to start a
    // drawing, and the single permit lets just that one through.
    element->applyImage(old);
    element->additionalInfo->currentText = u"one"_s;
    plates->permits.signal();
    ASSERT_TRUE(runUntil([&] { return element->baseImage != old; }));

    // No permits are left, so "first" is held in text() while the others come in. Each later
    // request takes the place of the one waiting, which leaves only "fourth" to follow.
    for (const char* id : {"first", "second", "third", "fourth"})
        element->regenerateImage(font(id), true);
    for (int i = 0; i < 9; ++i)
        plates->permits.signal();
    // Copies the list under the lock, because drawings may be adding to it at the same time.
    const auto drawn = [&] {
        const std::scoped_lock guard(plates->lock);
        return plates->drawn;
    };
    ASSERT_TRUE(runUntil([&] { return drawn().size() >= 3; }));
    EXPECT_EQ(drawn(), (std::vector<QString>{"serif:one", "first:one", "fourth:one"}));
}

TEST_F(ElementImages, APictureOfWhatWasTakenBackComesTooLate) {
    for (int i = 0; i < 9; ++i)
        plates->permits.signal();
    element->additionalInfo->currentText = u"one"_s;
    element->regenerateImage(nullptr, false);
    // Taken while the text is "one", so restoring it makes the 100 wide picture of "three" out of
    // date although it has already been asked for.
    const auto before = element->makeSnapshot();
    element->additionalInfo->currentText = u"three"_s;
    element->regenerateImage(nullptr, true);
    element->restore(before, true);

    std::vector<double> widths;
    const auto token =
        element->realtimeFinalImage.sink([&](const Ref<UIImage>& next) { widths.push_back(next->size().width); });
    element->regenerateImage(font("next"), true);
    ASSERT_TRUE(runUntil([&] { return widths.size() > 1; }));
    // The first 60 is the current picture, handed over on subscribing, and the second is that of
    // "next". A 100 between them would be the late picture of "three".
    EXPECT_EQ(widths, (std::vector{60.0, 60.0}));
}

TEST_F(ElementImages, WhatWaitsGoesWithTheItemThatIsTakenBack) {
    element->additionalInfo->currentText = u"one"_s;
    const auto before = element->makeSnapshot();
    element->item = font("next");
    element->regenerateImage(element->item, true);
    // The same request twice: the first gets under way and the second waits behind it. Restoring
    // must drop the waiting one, so "next:one" is counted once and not twice.
    element->regenerateImage(element->item, true);
    for (int i = 0; i < 9; ++i)
        plates->permits.signal();
    element->restore(before, true);
    ASSERT_TRUE(runUntil([&] { return !element->isMakingImages(); }));
    EXPECT_EQ(std::ranges::count(plates->drawn, u"next:one"_s), 1);
}

TEST_F(ElementImages, APictureOfAnItemThatHasGoneComesTooLate) {
    element->additionalInfo->currentText = u"three"_s;
    element->regenerateImage(nullptr, true);
    // Replacing the item makes the request for "three" stale while it is still held back for want
    // of a permit.
    element->item = font("next");
    element->additionalInfo->currentText = u"one"_s;
    element->regenerateImage(nullptr, true);

    std::vector<double> widths;
    const auto token = element->realtimeFinalImage.sink([&](const Ref<UIImage>& next) {
        // The element has no picture yet when the sink is attached, so null has to be let past.
        if (next) widths.push_back(next->size().width);
    });
    for (int i = 0; i < 9; ++i)
        plates->permits.signal();
    ASSERT_TRUE(runUntil([&] { return !widths.empty() && widths.back() == 60; }));
    // If the picture of the former item had been shown on the way, the list would be 100, 60.
    EXPECT_EQ(widths, (std::vector{60.0}));
}

// As a double click on a font does it: the second choice changes nothing, but is another object.
TEST_F(ElementImages, WhatIsChosenTwiceIsDrawn) {
    for (int i = 0; i < 9; ++i)
        plates->permits.signal();
    element->additionalInfo->currentText = u"one"_s;
    // Waits for idleness as well as for a picture, so that the picture kept for comparison is not
    // replaced by a drawing still under way.
    ASSERT_TRUE(runUntil([&] { return element->baseImage && !element->isMakingImages(); }));
    const Ref<UIImage> before = element->baseImage;
    for (int click = 0; click < 2; ++click) {
        element->modelChangeState = EditorPreviewModelState::editing;
        // font() makes a new object on every call, so the second round sets an equal font that is
        // not the same one. The change of state from editing to finished sets off the drawing;
        // nothing here calls regenerateImage.
        element->item = font("next");
        element->modelChangeState = EditorPreviewModelState::finished;
        ASSERT_TRUE(runUntil([&] { return element->isMakingImages(); }));
    }
    EXPECT_TRUE(runUntil([&] { return element->baseImage != before; }, 5));
}

TEST_F(ElementImages, AChangeDoesNotReachThePictureUnderWay) {
    element->additionalInfo->currentText = u"one"_s;
    const auto later = picture(element->item, element->additionalInfo->copy(false), 1);
    element->additionalInfo->currentText = u"two"_s;
    // The settings were handed over as a copy, but the font is the very object given to picture().
    // Changing it in place shows that its name was taken before the drawing began.
    as<Font>(element->item.get())->fontID = u"sans"_s;
    plates->permits.signal();
    later();
    EXPECT_EQ(plates->drawn, (std::vector<QString>{"serif:one"}));
}

TEST_F(ElementImages, TextsAreDrawnAgainOnlyWhenTheyLookDifferent) {
    for (int i = 0; i < 9; ++i)
        plates->permits.signal();
    element->additionalInfo->currentText = u"one"_s;
    element->regenerateImage(nullptr, false);
    ASSERT_TRUE(runUntil([&] { return element->baseImage != nullptr; }));
    // Later counts are compared with this one, since setting the text may have caused a drawing of
    // its own.
    const std::size_t before = plates->drawn.size();
    element->additionalInfo->shadowRadius = 7;
    element->regenerateImage(nullptr, false);
    // A shadow does not alter the drawn letters, so the text is not drawn again. The font size
    // does, and adds exactly one drawing.
    EXPECT_EQ(plates->drawn.size(), before);
    element->additionalInfo->fontSize = 2;
    element->regenerateImage(nullptr, false);
    EXPECT_EQ(plates->drawn.size(), before + 1);
}

TEST_F(ElementImages, ASliderEndsWithItsLastValue) {
    element->applyImage(plate(60, 40));
    std::vector<Ref<UIImage>> shown;
    const auto token = element->realtimeFinalImage.sink([&](const Ref<UIImage>& next) { shown.push_back(next); });
    // Ten values from 0.1 to 1.0 arrive without the event loop running in between. At most three
    // pictures may be shown for them, counting the one handed over on subscribing, and the last
    // must have the full strength.
    for (int value = 1; value <= 10; ++value)
        element->additionalInfo->filterInfo = make<FilterInfo>(FilterInfo::FilterType::sepia, value / 10.0);

    const auto pixels = [](const Ref<UIImage>& image) { return image->cgImage()->pixels(); };
    const auto expected = applyFilters(element->baseImage, {make<BlurInfo>(), make<NoiseInfo>(),
                                                            make<FilterInfo>(FilterInfo::FilterType::sepia, 1.0)});
    // Without a visible difference between filtered and plain, the wait below could succeed before
    // any filter had been applied.
    ASSERT_NE(pixels(expected), pixels(element->baseImage));
    EXPECT_TRUE(runUntil([&] { return pixels(element->realtimeFinalImage.get()) == pixels(expected); }));
    EXPECT_LE(shown.size(), 3u);
}

TEST_F(ElementImages, PhotosAreReadAndFiltered) {
    const QTemporaryDir folder;
    QImage evening(3000, 1500, QImage::Format_RGB32);
    QPainter painter(&evening);
    QLinearGradient sky(0, 0, 0, 1500);
    // The top left corner starts as 30, 40, 110, with more blue than red. Sepia has to turn that
    // round, which is what the last check looks at.
    sky.setStops({{0, QColor(30, 40, 110)}, {0.7, QColor(250, 140, 60)}, {0.71, QColor(20, 60, 70)}, {1, Qt::black}});
    painter.fillRect(evening.rect(), sky);
    painter.setBrush(QColor(255, 240, 200));
    painter.drawEllipse(QPoint(2100, 800), 200, 200);
    painter.end();
    evening.save(folder.filePath("evening.png"));

    const auto photo = makePhoto({0, 0, 1, 1}, u"evening.png"_s);
    // The photo is named by its file name alone, so the folder has to be known before the picture
    // is asked for.
    photo->item->projectURL = QUrl::fromLocalFile(folder.path());
    photo->regenerateImage(nullptr, true);
    ASSERT_TRUE(runUntil([&] { return photo->baseImage != nullptr; }));
    EXPECT_EQ(photo->baseImage->size(), CGSize(3000, 1500));
    // The base picture keeps its full size, while the shown one is limited to 2048 on its longer
    // side: 3000 by 1500 becomes 2048 by 1024.
    EXPECT_EQ(photo->realtimeFinalImage->size(), CGSize(2048, 1024));

    const auto before = photo->realtimeFinalImage.get();
    photo->additionalInfo->blurInfo = make<BlurInfo>(BlurInfo::BlurType::gaussian, 0.4);
    photo->additionalInfo->filterInfo = make<FilterInfo>(FilterInfo::FilterType::sepia, 1.0);
    ASSERT_TRUE(runUntil([&] { return photo->realtimeFinalImage != before; }));
    const QImage seen = keep("filtered-photo", photo->realtimeFinalImage->cgImage()->pixels());
    EXPECT_EQ(seen.size(), QSize(2048, 1024));
    // The edges stay opaque, and blue has become brown.
    const QColor corner = seen.pixelColor(0, 0);
    // A blur that mixed in clear pixels from beyond the border would lower the alpha here.
    EXPECT_EQ(corner.alpha(), 255);
    EXPECT_GT(corner.red(), corner.blue());
}

TEST_F(ElementImages, HiddenElementsKeepTheirThumbnailsOnly) {
    element->additionalInfo->currentText = u"one"_s;
    element->applyImage(plate(400, 200));
    EXPECT_EQ(element->thumbnailImage()->size().width, 165);
    element->additionalInfo->isHidden = true;
    ASSERT_TRUE(runUntil([&] { return !element->baseImage && !element->realtimeFinalImage; }));
    EXPECT_TRUE(element->thumbnailFinalImage());

    // Hiding has dropped the base picture, so showing the element again needs a new drawing and
    // therefore permits.
    for (int i = 0; i < 9; ++i)
        plates->permits.signal();
    element->additionalInfo->isHidden = false;
    EXPECT_TRUE(runUntil([&] { return element->baseImage && element->realtimeFinalImage; }));
}

TEST_F(ElementImages, TheFrameFollowsTheShapeOfThePicture) {
    // On a canvas that is twice as high as it is wide.
    const auto expectFrame = [](const EditorPreviewModel& element, const CGRect& expected) {
        // Origin and centre together also fix the size, so two distances are enough to compare the
        // frames.
        EXPECT_NEAR(distance(element.normFrame->origin, expected.origin), 0, 1e-12);
        EXPECT_NEAR(distance(center(element.normFrame), center(expected)), 0, 1e-12);
    };
    const auto photo = make<EditorPreviewModel>(make<ItemIdentifiable>(), make<ItemAdditionalInfo>(), CATransform3D(),
                                                CGRect(0.1, 0.1, 0.4, 0.2));
    photo->applyImage(plate(20, 20));
    expectFrame(*photo, {0.1, 0.1, 0.4, 0.2});
    photo->applyImage(plate(40, 20));
    // The frame was square on this canvas. At twice the width to the height, the width of 0.4
    // stays, the height halves to 0.1, and the centre at 0.2 puts the top at 0.15.
    expectFrame(*photo, {0.1, 0.15, 0.4, 0.1});
    int moves = 0;
    const Token watching = photo->normFrame.onChange([&] { ++moves; });
    photo->applyImage(plate(60, 30));
    EXPECT_EQ(moves, 0) << "only sharper";
    photo->applyImage(nullptr);
    expectFrame(*photo, {0.1, 0.15, 0.4, 0.1});

    // The letters of a text keep their size as long as there is room.
    const auto page = make<EditorModel>();
    page->addModel(element);
    element->applyImage(plate(20, 20));
    element->applyImage(plate(40, 20));
    // The height of 0.2 stays and the width doubles to 0.8 around the centre at 0.3, so the left
    // edge goes to -0.1.
    expectFrame(*element, {-0.1, 0.1, 0.8, 0.2});
    element->applyImage(plate(80, 20));
    // Keeping the height would need a width of 1.6, so it stops at 1. A quarter of that width is
    // 0.125 of the height, and the centre at 0.2 gives a top of 0.1375.
    expectFrame(*element, {-0.2, 0.1375, 1, 0.125});

    // What fills the page from behind goes on doing so, and reaches no further than it has to.
    page->setCanvasType(CanvasType::canvasCustom, {500, 1000});
    const auto ground = makePhoto({0, 0, 1, 1});
    ground->applyImage(plate(20, 40));
    page->setBackground(ground);
    ground->applyImage(plate(40, 20));
    // To cover the height of 1000, a picture of two to one must be 2000 wide, four times the
    // canvas, and centring it puts the left edge at -1.5.
    expectFrame(*ground, {-1.5, 0, 4, 1});
    ground->applyImage(plate(20, 40));
    expectFrame(*ground, {0, 0, 1, 1});
    // A background that no longer covers the page is not stretched to cover it. Its longer side of
    // 500 becomes the width, which is 1, and the height of 250 is 0.25 around the same centre.
    ground->normFrame = CGRect(0.25, 0.25, 0.5, 0.5);
    ground->applyImage(plate(40, 20));
    expectFrame(*ground, {0, 0.375, 1, 0.25});
}

} // namespace
