/*
 * Changes the shape of a page and checks where its elements end up. Frames are shares of the
 * page's width and height, so the same numbers mean another shape on another canvas, and
 * setCanvasType() has to rewrite them. The tests cover single and grouped elements, captions,
 * cut-out copies of the background, and backdrops with and without a picture. Several return to
 * the first shape at the end, to show that nothing is lost on the way.
 */
#include "PellamFoundation/Rects.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Coder.h"
#include "tests/document/Pages.h"
#include "tests/support/TestClock.h"

#include <array>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// The corners of an element as seen, in widths of the canvas, from the centre of the group or element that keeps its
// place.
std::array<CGPoint, 4> corners(const EditorModel& page, const EditorPreviewModel& model, CGPoint from) {
    const CGRect frame = model.globalFrame();
    const CATransform3D turn = model.globalTransform();
    std::array<CGPoint, 4> result;
    std::size_t next = 0;
    for (const double x : {-0.5, 0.5}) {
        for (const double y : {-0.5, 0.5}) {
            // Dividing by the aspect ratio turns shares of the height into widths: on a 9:16 page
            // the full height is 16 / 9 = 1.78 widths. This must happen before the turn, since a
            // rotation in units of unequal length would skew the corners.
            const CGPoint corner =
                applying(CGPoint{x * frame.width(), y * frame.height() / page.aspectRatio()}, turn.affine());
            const CGPoint middle = center(frame) - from;
            result[next++] = {corner.x + middle.x, corner.y + middle.y / page.aspectRatio()};
        }
    }
    return result;
}

TEST(Canvas, EverythingKeepsItsShapeAndItsCentre) {
    const auto page = make<EditorModel>();
    const auto alone = makePhoto({0.1, 0.2, 0.3, 0.1});
    alone->transform = CATransform3D::rotation(0.5, 0, 0, 1);
    page->addModel(alone);
    const std::vector inside{makePhoto({0.3, 0.5, 0.2, 0.1}), makePhoto({0.5, 0.7, 0.4, 0.2})};
    inside[0]->transform = CATransform3D::rotation(-1, 0, 0, 1);
    const auto group = addGroup(*page, u"turned"_s, inside);
    // Turned and enlarged, the group makes its members' global frames and transforms differ from
    // their own, so the corners depend on both.
    group->transform = CATransform3D::rotation(0.7, 0, 0, 1).scaledBy(1.5, 1.5, 1);

    const CGPoint aloneAt = center(alone->globalFrame()), groupAt = center(group->normFrame);
    const std::vector before{corners(*page, *alone, aloneAt), corners(*page, *inside[0], groupAt),
                             corners(*page, *inside[1], groupAt)};
    for (const CanvasType type : {CanvasType::canvas1x1, CanvasType::canvas2x1, CanvasType::canvas9x16}) {
        page->setCanvasType(type, {1080, 1920});
        EXPECT_NEAR(distance(center(alone->globalFrame()), aloneAt), 0, 1e-12);
        EXPECT_NEAR(distance(center(group->normFrame), groupAt), 0, 1e-12);
        EXPECT_DOUBLE_EQ(group->ratio, page->aspectRatio());
        const std::vector after{corners(*page, *alone, aloneAt), corners(*page, *inside[0], groupAt),
                                corners(*page, *inside[1], groupAt)};
        // Each corner is compared in widths of the canvas, so equal numbers mean the same size,
        // angle and distance from the centre, whatever the height of the page.
        for (std::size_t model = 0; model < before.size(); ++model) {
            for (std::size_t corner = 0; corner < 4; ++corner)
                EXPECT_NEAR(distance(before[model][corner], after[model][corner]), 0, 1e-12)
                    << rawValue(type).toStdString();
        }
    }
}

// They grow with its width.
TEST(Canvas, CaptionsStayOnThePageWhole) {
    const auto page = make<EditorModel>();
    page->setCanvasType(CanvasType::canvas9x16, {});
    page->setSubtitles(make<Subtitles>(std::vector<Ref<SubtitleSegment>>(), 5));
    const auto captions = page->subtitlesModel();
    const CGRect usual = captions->normFrame;
    // Once where captions usually are, and once 0.68 of the height further up, so that both edges
    // of the page are tried.
    for (const CGRect& place : {usual, usual.offsetBy(0, -0.68)}) {
        captions->normFrame = place;
        page->setCanvasType(CanvasType::canvas16x9, {});
        const CGRect wide = captions->normFrame;
        // Only the rows of words have to stay between 3 and 97 percent of the height. They fill
        // the share heightOfRows around the middle of the frame, which may itself reach further.
        EXPECT_GT(wide.midY() - Subtitles::heightOfRows / 2 * wide.height(), 0.03);
        EXPECT_LT(wide.midY() + Subtitles::heightOfRows / 2 * wide.height(), 0.97);
        page->setCanvasType(CanvasType::canvas9x16, {});
        // On the way back the captions must return to their old place, even if the wide page had
        // moved them.
        EXPECT_NEAR(captions->normFrame->minY(), place.minY(), 1e-9);
    }
}

TEST(Canvas, KnowsItsSizes) {
    const auto page = make<EditorModel>();
    const struct {
        CanvasType type;
        double width, height;
    } cases[] = {{CanvasType::canvas9x16, 1080, 1920}, {CanvasType::canvas16x9, 1920, 1080},
                 {CanvasType::canvas1x1, 1920, 1920},  {CanvasType::canvasFB, 820, 820 / 2.628},
                 {CanvasType::canvasVK, 1590, 530},    {CanvasType::canvasCustom, 500, 1000},
                 {CanvasType::original, 1080, 1920}};
    // The second argument gives the size of canvasCustom alone. The other types keep their own,
    // and original gives 1080 × 1920 here, on a page without a background.
    for (const auto& [type, width, height] : cases) {
        page->setCanvasType(type, {500, 1000});
        EXPECT_DOUBLE_EQ(page->renderSize().width, width) << rawValue(type).toStdString();
        EXPECT_DOUBLE_EQ(page->renderSize().height, height) << rawValue(type).toStdString();
    }
    EXPECT_EQ(page->availableCanvasTypes().size(), 13u);
}

// Words stand between the two.
TEST(Canvas, WhoIsCutOutStaysOverHisPhoto) {
    const auto page = make<EditorModel>();
    page->setBackground(makePhoto({}));
    // The copy has exactly the frame of the background, while the other element has one of its own
    // and must not be pulled along.
    const auto copy = makePhoto(page->backgroundModel->normFrame), other = makePhoto({0.1, 0.2, 0.3, 0.1});
    page->addModel(copy);
    page->addModel(other);
    const auto inFolder = makePhoto(page->backgroundModel->normFrame);
    addGroup(*page, u"with its words"_s, {inFolder, makePhoto({0.7, 0.8, 0.5, 0.1})});
    for (const CanvasType type : {CanvasType::canvas4x5, CanvasType::canvas16x9, CanvasType::canvas9x16}) {
        page->setCanvasType(type, {});
        // A member of a group is compared by its global frame and with a small tolerance, as its
        // place is worked out through the group. The copy outside must match exactly.
        const CGRect place = page->backgroundModel->normFrame, seen = inFolder->globalFrame();
        EXPECT_EQ(copy->normFrame.get(), place) << rawValue(type).toStdString();
        EXPECT_LT(distance(seen.origin, place.origin), 1e-9) << rawValue(type).toStdString();
        EXPECT_NEAR(seen.width(), place.width(), 1e-9) << rawValue(type).toStdString();
    }
    EXPECT_NEAR(other->normFrame->width(), 0.3, 1e-9);
}

TEST(Canvas, BackdropsFillItUnlessThePersonTurnedThem) {
    const auto page = make<EditorModel>();
    const auto backdrop = makePhoto({});
    page->setBackdropModel(backdrop);
    // A square picture on a 9:16 page.
    EXPECT_NEAR(backdrop->normFrame->width(), 16.0 / 9, 1e-12);
    // To cover a page of height 1, the square needs the same length across, which is 16 / 9 of the
    // width. On the 2:1 page below the width decides, and the same length is 2 heights.
    EXPECT_NEAR(backdrop->normFrame->height(), 1, 1e-12);
    page->setCanvasType(CanvasType::canvas2x1, {});
    EXPECT_NEAR(backdrop->normFrame->height(), 2, 1e-12);

    // Once turned, the backdrop counts as placed by hand, and its frame must stay as it is on the
    // new canvas.
    backdrop->transform = CATransform3D::rotation(1, 0, 0, 1);
    const CGRect turned = backdrop->normFrame;
    page->setCanvasType(CanvasType::canvas1x1, {});
    EXPECT_EQ(backdrop->normFrame.get(), turned);
}

TEST(Canvas, BackdropsOfPagesFarAwayKeepTheirShape) {
    const auto page = make<EditorModel>();
    const auto backdrop =
        make<EditorPreviewModel>(make<Backdrop>(), make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1));
    page->setBackdropModel(backdrop);
    // With no picture to ask, the shape can only come from the frame, which fills the 9:16 page
    // and so is 9:16 itself.
    ASSERT_FALSE(backdrop->aspectRatio()) << "its picture isn't there";
    for (const auto& [type, width, height] : {std::tuple(CanvasType::canvas1x1, 1.0, 16.0 / 9),
                                              {CanvasType::canvas1x2, 9.0 / 8, 1.0},
                                              {CanvasType::canvas9x16, 1.0, 1.0}}) {
        // On the square page the width is filled and the height becomes 16 / 9. On the 1:2 page,
        // 9:16 is the wider shape, so the height is filled and the width is (9 / 16) / (1 / 2) = 9
        // / 8. The last case is back at the start.
        page->setCanvasType(type, {});
        EXPECT_NEAR(backdrop->normFrame->width(), width, 1e-9);
        EXPECT_NEAR(backdrop->normFrame->height(), height, 1e-9);
    }
}

} // namespace
