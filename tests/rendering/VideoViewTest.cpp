/*
 * Checks that the video preview follows its page: the time and picture shown, the player's item,
 * and the shape of the canvas. The fixture moves page and player together, then draws a snapshot
 * of the view's layers and reads the number painted on the film. Changes to the page reach the
 * view by themselves; tests only look at the result.
 */
#include "Vantile/rendering/PreviewVideoView.h"
#include "platform/layers/draw.h"
#include "platform/media/AVPlayer.h"
#include "platform/media/AVPlayerLayer.h"
#include "tests/document/ClipPage.h"
#include "tests/support/TestClock.h"

namespace {

class VideoView : public testing::Test {
protected:
    void seek(double time) {
        page->currentTime = at(time);
        view->playerLayer->player()->seek(page->currentTime);
    }

    // Which picture of the film is seen; -1 on black.
    int shownNumber() {
        view->setFrame({0, 0, 320, 180});
        view->layoutIfNeeded();
        QImage picture(320, 180, QImage::Format_ARGB32_Premultiplied);
        draw(snapshot(*view->layer()), 0, picture, 1, view->bounds());
        return numberOn(picture);
    }
    // Draws again and again until the number appears, since a picture may arrive some time after
    // seeking.
    bool shows(int number) {
        return runUntil([&] { return shownNumber() == number; });
    }

    TestClock clock;
    // Must stay above the view, which is built from it; members are made in the order of
    // declaration.
    const ClipPage page{2, 3};
    const Ref<PreviewVideoView> view = make<PreviewVideoView>(page->backgroundModel.get(), page.page);
};

TEST_F(VideoView, KeepsToTheTimeOfThePageWhenTheClipsChange) {
    page->canvasType = CanvasType::canvas16x9;
    seek(2.5);
    EXPECT_TRUE(shows(15)) << "half a second into the second clip";
    const auto before = view->playerLayer->player()->currentItem().get();
    page->removeClip(0);
    EXPECT_NE(view->playerLayer->player()->currentItem().get(), before);
    // The page stays at 2.5 seconds, now inside the remaining clip: at 30 pictures a second that
    // is 75, where it was 0.5 * 30 = 15 before.
    EXPECT_TRUE(shows(75));
}

TEST_F(VideoView, AMovedClipStaysInThePlayer) {
    const auto film = view->playerLayer->player()->currentItem().get();
    const auto places = film->videoComposition.get();
    page->setClipPlacement(0, CGRect(0.25, 0.25, 0.5, 0.5), CATransform3D());
    EXPECT_EQ(view->playerLayer->player()->currentItem().get(), film);
    // Only the composition is replaced; a new item would make the player load the film again.
    EXPECT_NE(film->videoComposition.get(), places);
}

TEST_F(VideoView, ShowsItsPlayerBeforeTheElementHasAPicture) {
    page->canvasType = CanvasType::canvas16x9;
    page->backgroundModel->letGoOfImages();
    const auto early = make<PreviewVideoView>(page->backgroundModel.get(), page.page);
    early->setFrame({0, 0, 320, 180});
    early->layoutIfNeeded();
    ASSERT_FALSE(page->backgroundModel->realtimeFinalImage);
    const CGSize film = early->playerLayer->bounds().size;
    ASSERT_GT(film.width, 0);
    EXPECT_NEAR(film.width / film.height, 16.0 / 9, 0.01);
}

TEST_F(VideoView, HasTheShapeOfThePage) {
    page->canvasType = CanvasType::canvas1x2;
    EXPECT_EQ(view->contentSize(), (CGSize{160, 320}));
    EXPECT_EQ(view->contentAspectRatio(), 0.5);
    page->canvasType = CanvasType::canvas2x1;
    EXPECT_EQ(view->contentSize(), (CGSize{320, 160}));
    // Without a page there is no canvas to follow, and the size stays 16:9.
    const auto alone = make<PreviewVideoView>(page->backgroundModel.get());
    EXPECT_EQ(alone->contentSize(), (CGSize{320, 180}));
}

} // namespace
