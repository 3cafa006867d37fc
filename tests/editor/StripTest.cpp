#include "PellamComponents/SmallSlider.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/toolbars/AnimationPreview.h"
#include "Vantile/toolbars/SmallToolbarSliderView.h"
#include "Vantile/toolbars/SmallToolbarView.h"
#include "platform/foundation/Analytics.h"
#include "platform/foundation/JSON.h"
#include "tests/editor/EditorTest.h"

using namespace Qt::StringLiterals;

namespace {

// Somebody who changes what is on the page with the strip below it.
class StripTest : public EditorTest {
protected:
    void tap(const char* action) {
        // The row is long, and its end is found by the wheel.
        for (int tries = 0; tries < 12 && !screen.shows(action); ++tries) {
            screen.wheel({195, 806}, {120, 0});
            screen.wait(0.3);
        }
        screen.tap(action);
        screen.wait(0.6);
    }
    double shownValue() {
        const auto panel = as<SmallToolbarSliderView>(editor()->smallToolbar->customView());
        return panel ? panel->sliderView->value.get() : -1;
    }
};

} // namespace

TEST_F(StripTest, aPanelStaysWithItsElementAndShowsWhatItHas) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const Ref<EditorPreviewModel> photo = elements()[0];
    tap("Opacity");
    screen.drag({280, 806}, {-120, 0});
    const double chosen = photo->additionalInfo->alpha;
    EXPECT_LT(chosen, 0.9);
    screen.drag(placeOf(*photo), {30, -120});
    screen.wait(0.5);
    screen.save("strip-stays");
    EXPECT_EQ(shownValue(), chosen) << "moving the photo closes nothing";
    screen.tap("Undo");
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(photo->additionalInfo->alpha, 1);
    EXPECT_EQ(shownValue(), 1);
}

TEST_F(StripTest, aGroupChangesInOneStep) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto group = make<EditorGroupModel>(u"Harbour"_s, make<GroupAdditionalInfo>());
    page().addGroup(group, 0);
    page().moveItem(elements()[0]->id, {.groupID = group->id});
    page().focusedModelID = group->id;
    screen.wait(0.5);
    screen.save("strip-group");
    EXPECT_FALSE(screen.shows("Less")) << "all of it fits";
    tap("Opacity");
    screen.drag({280, 806}, {-50, 0});
    const double half = group->additionalInfo->alpha;
    EXPECT_LT(half, 0.9);
    tap("Settings");
    screen.save("strip-group-panel");
    screen.drag({200, 720}, {-100, 0});
    EXPECT_LT(group->additionalInfo->alpha, half);
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(group->additionalInfo->alpha, half);
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_EQ(group->additionalInfo->alpha, 1);
}

TEST_F(StripTest, whatWasMaskedCanBeSizedAgain) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto hasHandles = [&] {
        const CGPoint corner = placeOnPage(elements()[0]->normFrame->minX(), elements()[0]->normFrame->minY());
        // On the round corner of the line.
        return screen.picture(1).pixelColor(int(corner.x) + 5, int(corner.y) + 5).red() > 240;
    };
    EXPECT_TRUE(hasHandles());
    tap("Mask");
    screen.press(UIKey::Code::escape);
    screen.wait(0.8);
    screen.save("strip-after-mask");
    EXPECT_TRUE(hasHandles());
}

TEST_F(StripTest, aLongRowIsFoldedUp) {
    newProject();
    EXPECT_TRUE(screen.shows("Backdrop"));
    EXPECT_FALSE(screen.shows("Less")) << "short enough to be seen whole";
    addPhoto("Photo", "boat.jpg");
    tap("Less");
    screen.save("strip-folded");
    EXPECT_FALSE(screen.shows("Corners"));
    screen.tap({30, 90});
    screen.wait(0.5);
    screen.tap(placeOf(*elements()[0]));
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Corners"));
    screen.tap("All tools");
    EXPECT_TRUE(screen.shows("Corners"));
}

TEST_F(StripTest, aTextIsChangedWhileItIsTyped) {
    newProject();
    addText("make a wish");
    const auto lineSpacing = [&] { return as<Font>(elements().back()->item.get())->lineSpacing.get(); };
    const double before = lineSpacing();
    tap("Lines");
    screen.save("strip-lines");
    screen.drag({200, 806}, {60, 0});
    EXPECT_GT(lineSpacing(), before);
    screen.tap("Close");
    screen.wait(0.3);
    screen.tap("Lines");
    screen.wait(0.3);
    // The way to all that there is about it.
    screen.tap("Settings");
    screen.wait(0.8);
    screen.save("strip-lines-panel");
    EXPECT_TRUE(editor()->presentedViewController());
    ASSERT_EQ(elements().size(), 1u);
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);

    screen.doubleTap(placeOf(*elements().back()));
    screen.wait(0.6);
    tap("Blur");
    screen.save("strip-typing-blur");
    EXPECT_TRUE(editor()->presentedViewController());
}

TEST_F(StripTest, allPagesGetTheShape) {
    newProject();
    addPhoto("Background", "tower.jpg");
    screen.tap("Pages");
    screen.wait(0.5);
    screen.tap("Add page");
    screen.wait(0.6);
    screen.tap("More");
    screen.wait(0.4);
    takeReportedEvents();
    screen.tap("Page size");
    const std::vector<AnalyticsEvent> reported = takeReportedEvents();
    ASSERT_EQ(reported.size(), 1U);
    EXPECT_EQ(writeJSON(reported[0].parameters), R"({"ShowCanvasController":""})");
    screen.wait(0.6);
    for (const char* tried : {"4x5", "Square"}) {
        screen.tap(tried);
        screen.wait(0.5);
    }
    screen.save("strip-shapes");
    EXPECT_FALSE(screen.shows("Add page")) << "the pages have made room";
    const auto project = editor()->project;
    EXPECT_EQ(project->model(0)->canvasType, CanvasType::canvas1x1);
    EXPECT_EQ(project->model(1)->canvasType, CanvasType::canvas1x1);
    screen.tap("Save");
    screen.wait(0.6);
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(project->model(0)->canvasType, CanvasType::canvas9x16);
    EXPECT_EQ(project->model(1)->canvasType, CanvasType::canvas9x16) << "also after other shapes";

    screen.tap("More");
    screen.wait(0.4);
    screen.tap("Page size");
    screen.wait(0.6);
    for (const char* tried : {"Square", "Story"}) {
        screen.tap(tried);
        screen.wait(0.5);
    }
    screen.tap("Save");
    screen.wait(0.6);
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(project->numberOfPages, 1) << "nothing was changed since the page came";
}

TEST_F(StripTest, aFolderKeepsToItsPage) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const auto group = make<EditorGroupModel>(u"Harbour"_s, make<GroupAdditionalInfo>());
    page().addGroup(group, 0);
    page().moveItem(elements()[0]->id, {.groupID = group->id});
    screen.tap("More");
    screen.wait(0.4);
    screen.tap("Page size");
    screen.wait(0.8);
    screen.save("strip-folder");
    // The page is smaller now, and so is the photo in the folder.
    const CGPoint edge = placeOnPage(group->normFrame->maxX(), 0.5);
    const auto isPhoto = [&, picture = screen.picture(1)](double x) {
        return picture.pixelColor(int(x), int(edge.y)).blue() > 90;
    };
    EXPECT_TRUE(isPhoto(edge.x - 4));
    EXPECT_FALSE(isPhoto(edge.x + 4));
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("Backdrop")) << "Esc leads back to the page";
}

TEST_F(StripTest, anAnimationIsPlayedOnThePage) {
    newFilm(3);
    addPhoto("Photo", "boat.jpg");
    tap("Animation");
    screen.tap("In");
    screen.wait(0.4);
    const auto isSeen = [&] {
        const CGPoint middle = placeOf(*elements()[0]);
        const QColor color = screen.picture(1).pixelColor(int(middle.x), int(middle.y));
        return color.blue() > color.red() + 40;
    };
    ASSERT_TRUE(isSeen());
    // The first one after "none": a fade.
    screen.tap({215, 617});
    screen.wait(0.1);
    EXPECT_FALSE(isSeen());
    screen.wait(1);
    screen.save("strip-arrived");
    EXPECT_TRUE(isSeen()) << "it does not stay away";

    // Esc takes the way back, too.
    for (const char* place : {"Loop", "Animation", "Backdrop"}) {
        EXPECT_FALSE(screen.shows(place));
        screen.press(UIKey::Code::escape);
        screen.wait(0.4);
        EXPECT_TRUE(screen.shows(place));
    }
}

TEST_F(StripTest, theAnimationOfAFilmLeavesWhatBeginsAtThePlayheadInSight) {
    newFilm(3);
    const CMTime time(1'234, 1000);
    page().currentTime = time;
    addText("now");
    endTyping();
    ASSERT_EQ(elements()[0]->additionalInfo->startTime.get(), time);
    AnimationPreview preview(editor()->page());
    preview.play(*page().backgroundModel->additionalInfo.get(), AnimationPreview::Part::entrance);
    screen.wait(1);
    EXPECT_EQ(page().currentTime.get(), time);

    // It stands still a moment before each half second.
    const CMTime half(1500, 1000);
    page().currentTime = half;
    page().backgroundModel->additionalInfo->animationLoop = AnimationEffect::shake;
    preview.play(*page().backgroundModel->additionalInfo.get(), AnimationPreview::Part::between);
    screen.wait(3);
    EXPECT_EQ(page().currentTime.get(), half);
}

TEST_F(StripTest, effectsOnTheWayToAnotherAreOneStep) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    const Ref<ItemAdditionalInfo> look = elements()[0]->additionalInfo;
    tap("Corners");
    while (!screen.shows("Filter"))
        screen.wheel({195, 822}, {0, 60});
    screen.tap("Filter");
    screen.wait(0.8);
    screen.drag({195, 580}, {-300, 0});
    screen.wait(1);
    screen.save("strip-effects");
    ASSERT_TRUE(look->filterIsEnabled);
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    screen.tap("Undo");
    screen.wait(0.3);
    EXPECT_FALSE(look->filterIsEnabled);
    EXPECT_EQ(elements().size(), 1u);
}

TEST_F(StripTest, subtitlesAppearInAnotherWay) {
    newProject();
    addPhoto("Photo", "boat.jpg");
    std::vector<Ref<SubtitleSegment>> words;
    for (const char* word : {"Wind", "from", "the", "east"})
        words.push_back(make<SubtitleSegment>(QString::fromLatin1(word), 0, 2, SubtitleSegmentBreakMode::auto_));
    page().setSubtitles(make<Subtitles>(words, 2));
    const Ref<EditorPreviewModel> element = page().subtitlesModel();
    page().currentTime = CMTime(1, 1);
    screen.wait(0.5);
    screen.tap(placeOf(*element));
    screen.wait(0.5);
    screen.save("strip-subtitles");
    const auto effect = [&] { return element->additionalInfo->subtitles->style->animationEffect.get(); };
    const auto before = effect();
    tap("Effect");
    screen.save("strip-subtitle-effects");
    screen.tap("Lyrics");
    screen.wait(0.5);
    EXPECT_EQ(effect(), SubtitlesAnimationEffect::lyrics);
    screen.save("strip-subtitle-lyrics");
    screen.tap("Undo");
    screen.wait(0.5);
    EXPECT_EQ(effect(), before);

    screen.doubleTap(placeOf(*element));
    screen.wait(1);
    EXPECT_EQ(page().subtitlesModel(), element) << "nothing is typed in its place";
}
