/*
 * Drives the strip of small panels below a canvas element by touch and checks what reaches the
 * element's settings. The fixture puts a rendered picture and the strip into one window; its tests
 * hand a panel to show(), tap or drag, and then read the settings, the strip's title or the count
 * of modifications. The settings object belongs to the element, so a panel's choice can be read
 * back with no further call. Animation panels also get the page, whose video decides what they
 * offer. The last test stands apart and taps a single segmented item.
 */
#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BlurInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/FilterInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/pictures/PreviewSubtitlesView.h"
#include "Vantile/toolbars/AnimationKind.h"
#include "Vantile/toolbars/AnimationsView.h"
#include "Vantile/toolbars/SmallToolbarAnimationsView.h"
#include "Vantile/toolbars/SmallToolbarOperationView.h"
#include "Vantile/toolbars/SmallToolbarView.h"
#include "Vantile/toolbars/base/SegmentedItemView.h"
#include "platform/media/AVAsset.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIViewController.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"
#include "tests/toolbars/Pictures.h"

using namespace Qt::StringLiterals;

namespace {

// An element on the canvas, and the strip below.
class SmallPanels : public testing::Test {
protected:
    SmallPanels() {
        view->setFrame({45, 300, 300, 200});
        screen.window().setRootViewController(root);
        root->view()->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s));
        root->view()->addSubview(view);
        root->view()->addSubview(strip);
        strip->titleChanged = [this](const auto& next) { title = next.value_or(QString()); };
        // Runs events until the element has its final picture; the counting of modifications
        // starts only after that.
        EXPECT_TRUE(runUntil([&] { return element->thumbnailFinalImage() != nullptr; }));
        counting = element->isModified.sink([this](bool) { ++steps; });
    }
    // Takes the root view off the window while the members still exist; they are destroyed after
    // this body, the last declared first.
    ~SmallPanels() override { screen.window().setRootViewController(nullptr); }

    // Places the panel without animation and then waits for its pictures, so that a test taps
    // samples that are there and the saved image shows them filled.
    void show(const Ref<SmallToolbarCustomView>& panel, const char* name) {
        strip->showCustomView(panel, false);
        screen.wait(0.5);
        waitForPictures(panel);
        screen.save(name);
    }
    // Of those in sight.
    void tapSample(double x) {
        // The strip reaches from y 776 to 836, so 806 is its middle line and x alone picks the
        // sample.
        screen.tap({x, 806});
        screen.wait(0.5);
    }

    // Members are initialised in the order written: the home before whatever may use it, the
    // element before the settings and the view that are made from it.
    const TemporaryHome home;
    ScreenDriver screen;
    const Ref<EditorPreviewModel> element = picture();
    const Ref<ItemAdditionalInfo> settings = element->additionalInfo.get();
    const Ref<PreviewRenderView> view = make<PreviewRenderView>(element);
    const Ref<SmallToolbarView> strip = make<SmallToolbarView>(CGRect(20, 776, 350, 60));
    const Ref<UIViewController> root = make<UIViewController>();
    const Ref<EditorModel> page = make<EditorModel>();
    QString title;
    int steps = 0;
    // Declared after the counter its callback adds to, so it is destroyed before it.
    Token counting;
};

} // namespace

TEST_F(SmallPanels, AnEffectKeepsItsStrengthAndAStrengthItsEffect) {
    settings->filterInfo = make<FilterInfo>(FilterInfo::FilterType::none, 0.8);
    // Setting the filter from here may count as a modification too, so the count starts over.
    steps = 0;
    show(make<SmallToolbarOperationView>(element, EffectFamily::filter), "strip-filter");
    EXPECT_EQ(title, settings->filterInfo->tipText());

    screen.tap(FilterInfo(FilterInfo::FilterType::vignette).tipText());
    screen.wait(0.5);
    // A tap on another effect replaces the type alone: the strength of 0.8 carries over, and both
    // together are one modification.
    EXPECT_EQ(*settings->filterInfo.get(), FilterInfo(FilterInfo::FilterType::vignette, 0.8));
    EXPECT_EQ(title, settings->filterInfo->tipText());
    EXPECT_EQ(steps, 1);

    screen.tap("Settings");
    screen.wait(0.5);
    // Sixty points to the left must take more than 0.2 off the strength of 0.8, and the whole drag
    // counts as a single step.
    screen.drag({260, 806}, {-60, 0});
    screen.save("strip-filter-strength");
    EXPECT_EQ(settings->filterInfo->filterType, FilterInfo::FilterType::vignette);
    EXPECT_LT(settings->filterInfo->filterValue, 0.6);
    EXPECT_EQ(steps, 2);

    screen.tap("Back");
    screen.wait(0.5);
    // Pulls the row of samples to the right, back towards its start, where the sample for no
    // filter can be tapped.
    screen.drag({240, 806}, {200, 0});
    screen.wait(1);
    screen.tap(FilterInfo().tipText());
    screen.wait(0.5);
    EXPECT_FALSE(settings->filterIsEnabled);
    // There is no strength to set.
    screen.tap("Settings");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Back"));
}

TEST_F(SmallPanels, EveryFamilyShowsItsSamples) {
    show(make<SmallToolbarOperationView>(element, EffectFamily::blur), "strip-blur");
    screen.tap(BlurInfo(BlurInfo::BlurType::bokeh2).tipText());
    EXPECT_EQ(settings->blurInfo->blurType, BlurInfo::BlurType::bokeh2);
    // Nothing is chosen here; show() itself fails the test if a sample's picture does not arrive.
    show(make<SmallToolbarOperationView>(element, EffectFamily::noise), "strip-noise");
    show(make<SmallToolbarOperationView>(element, EffectFamily::compositionFilter), "strip-blend");
    tapSample(190);
    EXPECT_TRUE(settings->compositionFilterIsEnabled);
}

TEST_F(SmallPanels, AnElementComesGoesAndMovesInBetween) {
    show(make<SmallToolbarAnimationsView>(view, page), "strip-animations-without-video");
    EXPECT_FALSE(screen.shows("In")) << "nothing moves without a video, and the strip says so";
    // That the page has an asset is enough for the panel to offer In. A new panel is made for it
    // after the page has changed.
    page->videoAsset = make<AVURLAsset>(QUrl());
    show(make<SmallToolbarAnimationsView>(view, page), "strip-animations");
    screen.tap("In");
    screen.wait(1.4);
    screen.save("strip-animations-in");
    tapSample(215);
    EXPECT_EQ(settings->animationIn, AnimationEffect::fadeIn);
    EXPECT_TRUE(settings->animationIsEnabled);
    EXPECT_EQ(steps, 1);

    screen.tap("Duration");
    screen.wait(0.5);
    // The finger ends at x 470, well past the strip's edge at 370, so the duration for In stops at
    // its limit of 3 while the one for Out keeps its 0.5.
    screen.drag({170, 806}, {300, 0});
    screen.save("strip-animations-duration");
    EXPECT_EQ(settings->animationInDuration, 3);
    EXPECT_EQ(settings->animationOutDuration, 0.5);
    EXPECT_EQ(steps, 2);

    // The first Back leaves the duration, the second leaves the samples of In, and only then can
    // Loop be tapped.
    screen.tap("Back");
    screen.tap("Back");
    screen.wait(0.5);
    screen.save("strip-animations-chosen");
    screen.tap("Loop");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Duration"));
    tapSample(155);
    screen.wait(1.4);
    screen.save("strip-animations-loop");
    EXPECT_EQ(settings->animationLoop, AnimationEffect::blink);
}

TEST_F(SmallPanels, AGroupMovesAsOne) {
    const auto group = make<EditorGroupModel>(QString(), make<GroupAdditionalInfo>());
    page->videoAsset = make<AVURLAsset>(QUrl());
    show(make<SmallToolbarAnimationsView>(make<PreviewGroupView>(group), page), "strip-animations");
    screen.tap("Out");
    screen.wait(1.4);
    screen.save("strip-animations-group");
    tapSample(215);
    // The choice lands in the group's own settings. The same place, x 215, is fade in among the
    // samples of In and fade out among those of Out.
    EXPECT_EQ(group->additionalInfo->animationOut, AnimationEffect::fadeOut);
}

TEST_F(SmallPanels, CaptionsOnlyMoveWhileTheyAreThere) {
    const auto captions = make<ItemAdditionalInfo>();
    captions->subtitles =
        make<Subtitles>(std::vector{make<SubtitleSegment>("Night", 0, 1, SubtitleSegmentBreakMode::auto_)}, 1);
    // This local view hides the fixture's member. Its model gets the captions' settings, which the
    // test holds on to so that it can read the choice back.
    const auto view = make<PreviewSubtitlesView>(make<EditorPreviewModel>(
        captions->subtitles->style->font.get(), captions, CATransform3D(), CGRect(0, 0, 1, 1)));
    page->videoAsset = make<AVURLAsset>(QUrl());
    show(make<SmallToolbarAnimationsView>(view, page), "strip-animations-captions");
    EXPECT_TRUE(screen.shows("Loop"));
    EXPECT_FALSE(screen.shows("In"));
    // The larger panel has to reach the same settings as the strip; here it goes straight into the
    // window.
    const auto panel = make<AnimationsView>(view, page);
    panel->setFrame({0, 100, 390, 500});
    screen.window().addSubview(panel);
    screen.wait(0.5);
    screen.save("panel-animations-captions");
    // Inside the fixture the member called title hides the free function of that name, hence the
    // leading colons.
    screen.tap(::title(AnimationEffect::blink));
    EXPECT_EQ(captions->animationLoop, AnimationEffect::blink);
}

TEST(SegmentedItemTest, aWordIsTapped) {
    ScreenDriver screen;
    const auto item = make<SegmentedItemView>(CGRect(40, 100, 120, 44));
    item->titleLabel->setFrame(item->bounds());
    item->titleLabel->setText(u"Week"_s);
    screen.window().addSubview(item);
    screen.wait(0.1);
    // A tap while no handler is set must pass quietly. Only the second tap, made after onTap is
    // assigned, is counted.
    screen.tap(CGPoint{100, 120});
    int taps = 0;
    item->onTap = [&] { ++taps; };
    screen.tap(CGPoint{100, 120});
    EXPECT_EQ(taps, 1);
}
