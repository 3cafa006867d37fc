/*
 * Checks what becomes of the times of elements when a page gets, changes or loses its film.
 * Elements are added at a chosen current time, and timesOf() is compared with the expected start
 * and end in seconds. Undo groups are closed by hand, so that a single undo shows which changes
 * belong to one step.
 */
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "tests/document/ClipPage.h"
#include "tests/document/Pages.h"
#include "tests/support/TestClock.h"

namespace {

TEST(Background, AFilmGivesNewElementsTheirTimes) {
    const TestClock clock;
    const ClipPage page{11};
    const auto add = [&](EditorModel& page, double now) {
        page.currentTime = at(now);
        const auto model = makePhoto({});
        page.addModel(model);
        return model;
    };
    // A new element gets 3 seconds from the current time, cut at the end of the film, hence 10 to
    // 11. At the very end nothing would be left, so there it gets the last 3 seconds, 8 to 11.
    const auto early = add(*page, 2), late = add(*page, 10);
    EXPECT_EQ(timesOf(*early), Times(2, 5));
    EXPECT_EQ(timesOf(*late), Times(10, 11));
    EXPECT_EQ(timesOf(*add(*page, 11)), Times(8, 11)) << "when the film has been watched to its end";
    const ClipPage two{5, 4}, brief{2, 4};
    // With another clip behind it, an element ends a millisecond before its own clip does, at
    // 4.999 of 5. Too little is left after 4.998, so the start moves back to 2.
    const auto overFirst = add(*two, 4.998), overSecond = add(*two, 5);
    EXPECT_EQ(timesOf(*overFirst), Times(2, 4.999)) << "over the clip whose last picture is seen";
    EXPECT_EQ(timesOf(*overSecond), Times(5, 8));
    // The copy's 5 seconds come before the second clip, so what lies over that moves from 5 to 10.
    two->duplicateClip(0);
    EXPECT_EQ(timesOf(*overFirst), Times(2, 4.999));
    EXPECT_EQ(timesOf(*overSecond), Times(10, 13));
    two->trimClip(0, 0, 4);
    EXPECT_EQ(timesOf(*overFirst), Times(2, 3.999));
    EXPECT_EQ(timesOf(*add(*brief, 1.998)), Times(0, 1.999));
    const auto backdrop = makePhoto({});
    page->setBackdropModel(backdrop);
    EXPECT_EQ(timesOf(*backdrop), Times(0, 11));

    // Each keeps its length if it can.
    setFirstClip(*page, newClip(4));
    // The film now ends at 4, so 2 to 5 becomes 1 to 4, and 10 to 11 becomes 3 to 4.
    EXPECT_EQ(timesOf(*early), Times(1, 4));
    EXPECT_EQ(timesOf(*late), Times(3, 4));
    EXPECT_EQ(page->currentTime, CMTime(1, 1000));

    const auto still = make<EditorModel>();
    const auto timeless = add(*still, 1);
    EXPECT_EQ(timesOf(*timeless), Times(0, 0));
    EXPECT_FALSE(timeless->additionalInfo->timeInitialized);
}

// As a design is, before a film comes behind it.
TEST(Background, WhatIsAlwaysSeenStaysSoWithAnyFilm) {
    const TestClock clock;
    const auto page = make<EditorModel>();
    page->undoManager = make<UndoManager>();
    const auto title = makePhoto({}), backdrop = makePhoto({}), brief = makePhoto({});
    page->addModel(title);
    page->setBackdropModel(backdrop);
    // From an empty list, one undo that leaves nothing more to undo proves that film and times
    // were one step.
    forgetUndo(*page);
    for (const double length : {5, 11, 4, 8}) {
        setFirstClip(*page, newClip(length));
        EXPECT_EQ(timesOf(*title), Times(0, length));
        EXPECT_EQ(timesOf(*backdrop), Times(0, length));
        page->undoManager->closeGroup();
        if (length != 5) continue;
        page->undoManager->undo();
        EXPECT_FALSE(title->additionalInfo->timeInitialized) << "in the same step";
        EXPECT_FALSE(page->undoManager->canUndo());
        page->undoManager->redo();
        EXPECT_EQ(timesOf(*title), Times(0, 5));
        page->currentTime = at(1);
        page->addModel(brief);
    }
    // It got 1 to 4 under the film of 5 seconds, and neither 11 nor 8 may stretch it.
    EXPECT_EQ(timesOf(*brief), Times(1, 4)) << "somebody may have set its time";
}

TEST(Background, APhotoEndsWhatNeedsAFilm) {
    const TestClock clock;
    const ClipPage page{5};
    const auto moving = page.addOverlay(1, 2);
    moving->additionalInfo->animationLoop = AnimationEffect::spin;
    page->editorFrame = CGRect(0, 0, 333, 600);
    page->setSubtitles(make<Subtitles>(std::vector<Ref<SubtitleSegment>>(), 5));
    const auto subtitles = page->subtitlesModel();
    EXPECT_EQ(timesOf(*subtitles), Times(0, 5));
    EXPECT_NEAR(subtitles->normFrame->minY(), 0.75, 1e-12);
    EXPECT_NEAR(subtitles->normFrame->height(), 1 / 6.0, 1e-12);
    // Keeps the subtitles out of the step that the undo below takes back.
    page->undoManager->closeGroup();

    page->setBackground(makePhoto({}));
    EXPECT_FALSE(page->subtitlesModel());
    EXPECT_TRUE(page->videoClips.empty() && !page->videoAsset);
    EXPECT_EQ(moving->additionalInfo->animationLoop, AnimationEffect::none);

    page->undoManager->undo();
    EXPECT_EQ(page->subtitlesModel()->id, subtitles->id);
    EXPECT_EQ(page->videoClips.size(), 1u);
    EXPECT_TRUE(page->videoAsset);
    EXPECT_EQ(moving->additionalInfo->animationLoop, AnimationEffect::spin);
}

} // namespace
