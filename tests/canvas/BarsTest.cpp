/*
 * Tests the bars that stand for a page's elements on the video timeline. Timeline builds the panel
 * by hand: bars above a film strip in one scroll view, with the canvas as data source and itself
 * as the delegate that writes dragged edges back as times. The fixture puts elements with times on
 * the page, show() brings up the panel, and tests then touch points worked out by at(), or change
 * the model and look at the bars. The last two tests use Words as the source instead, with
 * subtitles that keep clear of one another.
 */
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/subtitles/model/SubtitleSegment.h"
#include "Vantile/video/AVAssetTimeSelector.h"
#include "Vantile/video/ComponentView.h"
#include "Vantile/video/ComponentsView.h"
#include "Vantile/video/SubtitlesComponentView.h"
#include "Vantile/video/VideoEditorView.h"
#include "Vantile/video/componentColors.h"
#include "platform/foundation/UndoManager.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVPlayer.h"
#include "platform/ui/UIViewController.h"
#include "tests/canvas/CanvasScreen.h"
#include "tests/support/SourceTree.h"

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

// 60 points are a second, and a row is 27 points high. The first row begins at 690 on the screen:
// the panel at 654 plus the scroll view 36 below its top.
constexpr double second = 60, top = 690, row = 27;

// The elements of a page as bars over a film of six seconds. The panel shows two rows and a half.
class Timeline final : public Object, public ComponentsViewDelegate {
public:
    explicit Timeline(const CanvasScreen& screen) {
        const auto panel = make<UIView>(CGRect(0, 654, 390, 190));
        panel->setBackgroundColor(UIColor::named("toolbarBackgroundColor"));
        panel->addSubview(scrollView);
        screen.canvas->superview()->addSubview(panel);
        scrollView->addSubview(bars);
        scrollView->addSubview(film);
        // Half of the screen's 390 points on either side, so that the first and the last moment of
        // the film can both come to the middle.
        scrollView->setContentInset({0, 195, 0, 195});
        scrollView->setContentSize({6 * second, 150});
        film->setAsset(make<AVURLAsset>(QUrl::fromLocalFile(inSourceTree("resources/clips/evening.mov"))));
        bars->timingsDelegate = this;
        bars->assetView = film;
        bars->videoScrollView = scrollView;
        bars->setDataSource(Weak<ComponentsViewDataSource>(screen.canvas));
        // The offset becomes -60, which puts second 0 at 60 points from the left. at() counts on
        // this.
        scrollTo(-1);
    }
    // This second is at the left end of the screen.
    void scrollTo(double seconds) {
        scrollView->setContentOffset({seconds * second, 0});
        bars->setOffset(seconds * second);
    }

    void componentTimingDidBegin() override {}
    // Bars and film both begin at 0 in the scroll view with the same scale, so an edge of the bar
    // can be read as a place on the film. It has to lie where timeAt() gives a time.
    void componentEdgeDidMove(ComponentView& bar, PullViewPosition edge) override {
        const auto settings = bar.model.lock()->additionalInfo.get();
        if (edge == PullViewPosition::left) settings->startTime = *film->timeAt(bar.frame().minX());
        if (edge == PullViewPosition::right) settings->endTime = *film->timeAt(bar.frame().maxX());
    }
    void componentEdgeDidEndMoving(ComponentView&, PullViewPosition) override {}
    // At 25 pictures a second: 1.03 is nearest to picture 26, so way 1 gives 27 / 25 = 1.08 and
    // way -1 gives 1.
    double pictureBeside(double time, int way) const override { return (std::round(time * 25) + way) / 25; }
    CMTime playhead() const override { return {}; }

    const Ref<UIScrollView> scrollView = make<UIScrollView>(CGRect(0, 36, 390, 154));
    const Ref<AVAssetTimeSelector> film = make<AVAssetTimeSelector>(CGRect(0, 81, 6 * second, 46));
    const Ref<ComponentsView> bars = make<ComponentsView>(CGRect(0, 0, 6 * second, 71));
};

class Bars : public testing::Test {
protected:
    Bars() { ItemsManager::replaceShared(make<ItemsManager>()); }
    ~Bars() override { ItemsManager::replaceShared(nullptr); }

    Ref<EditorPreviewModel> add(CGPoint middle, double start, double end,
                                const QImage& picture = CanvasScreen::square()) {
        const auto model = screen.add(picture, middle, 80);
        setTimes(*model, start, end);
        return model;
    }
    // The frame is given in parts of the page, not in points: on 360 × 640 it is 288 × 64 points,
    // 36 from the left and 512 from the top.
    Ref<EditorPreviewModel> add(const Ref<ItemIdentifiable>& item, const QString& words, double start, double end) {
        const auto settings = make<ItemAdditionalInfo>();
        settings->currentText = words;
        const auto model = make<EditorPreviewModel>(item, settings, CATransform3D(), CGRect(0.1, 0.8, 0.8, 0.1));
        screen.page().addModel(model);
        setTimes(*model, start, end);
        return model;
    }
    void setTimes(EditorPreviewModel& model, double start, double end) {
        model.additionalInfo->timeInitialized = true;
        model.additionalInfo->startTime = CMTime::fromSeconds(start, 1000);
        model.additionalInfo->endTime = CMTime::fromSeconds(end, 1000);
        // Undo starts empty after the times are set, so the first undo of a test takes back the
        // test's own change.
        screen.forgetUndo();
    }
    void show() {
        timeline = make<Timeline>(screen);
        screen.wait(0.5);
    }
    // Null when the element has no bar, which is how a test sees that it is gone. rowOf() needs
    // one that is there.
    Ref<ComponentView> bar(const Ref<EditorPreviewModel>& model) {
        for (const auto& view : timeline->bars->subviews()) {
            const auto bar = as<ComponentView>(view);
            if (bar && bar->model.lock() == model) return bar;
        }
        return nullptr;
    }
    int rowOf(const Ref<EditorPreviewModel>& model) { return int(bar(model)->frame().minY() / row); }
    // The middle of a row at a given time, as long as the timeline stands as show() leaves it:
    // at(1.5, 1) is x 150, y 730.5.
    static CGPoint at(double seconds, int inRow) { return {(seconds + 1) * second, top + (inRow + 0.5) * row}; }
    static double start(const Ref<EditorPreviewModel>& model) { return model->additionalInfo->startTime->seconds(); }
    static double end(const Ref<EditorPreviewModel>& model) { return model->additionalInfo->endTime->seconds(); }

    CanvasScreen screen;
    Ref<Timeline> timeline;
};

} // namespace

TEST_F(Bars, LieInAsFewRowsAsTheirTimesAllow) {
    // The third begins just as the first ends, and touching is not overlapping, so it goes back to
    // row 0. The local named second hides the constant, so the frame below is in plain points: 60
    // for the start, 120 for two seconds.
    const auto first = add({100, 100}, 0, 2), second = add({200, 100}, 1, 3), third = add({300, 100}, 2, 4);
    show();
    EXPECT_EQ((std::vector{rowOf(first), rowOf(second), rowOf(third)}), (std::vector{0, 1, 0}));
    EXPECT_EQ(bar(second)->frame(), CGRect(60, 27, 120, 27));
    const auto kept = bar(third);

    // As changes of the page do, and taking them back.
    first->additionalInfo->endTime = CMTime(3, 1);
    screen.wait(0.5);
    EXPECT_EQ(rowOf(third), 2);
    screen.canvas->undoManager()->undo();
    screen.wait(0.5);
    EXPECT_EQ(rowOf(third), 0);
    screen.page().removeModel(first);
    screen.group({third});
    screen.wait(0.5);
    EXPECT_FALSE(bar(first));
    EXPECT_EQ(bar(third), kept);
}

TEST_F(Bars, AreSelectedInStepWithThePage) {
    const auto sun = add({100, 100}, 0, 2), cloud = add({250, 100}, 1, 3);
    show();
    screen.tap(at(1.5, 1));
    EXPECT_EQ(screen.selected(), cloud->id);
    EXPECT_TRUE(bar(cloud)->isSelected());
    EXPECT_EQ(bar(sun)->alpha(), 0.8);
    screen.tap(CanvasScreen::at(100, 100));
    EXPECT_TRUE(bar(sun)->isSelected());
    EXPECT_FALSE(bar(cloud)->isSelected());
    screen.tap(at(3.5, 0));
    EXPECT_EQ(screen.selected(), std::nullopt);
    EXPECT_EQ(bar(sun)->alpha(), 1);

    screen.doubleTap(at(1, 0));
    EXPECT_EQ(screen.selected(), sun->id);
    EXPECT_EQ(screen.listener->log, QStringList("edit"));
    screen.openMenu(at(1.5, 1));
    EXPECT_EQ(screen.listener->log.last(), "element");
}

TEST_F(Bars, TheirEndsAreDragged) {
    // Rows go by the earlier start, not by the order of adding: cloud begins at 0 and takes row 0,
    // so sun is the one in row 1.
    const auto sun = add({100, 100}, 1, 2), cloud = add({250, 100}, 0, 2.8);
    show();
    screen.tap(at(1.5, 1));
    screen.wait(0.3);
    screen.save("bars-selected");
    struct Case {
        const char* what;
        const char* handle;
        double way, start, end;
    };
    // Each case starts from where the last one ended, at 60 points a second. 22 points would bring
    // the end to 2.87, but it catches on cloud's 2.8; 30 back from there give 2.3. The start would
    // land at -0.23 and stops at 0. The last drag would leave 0.13 seconds, but 50 points, or 0.83
    // seconds, are the least.
    for (const Case& each : {Case{"a later end", "End", 30, 1, 2.5},
                             {"it catches on the end of the other", "End", 22, 1, 2.8},
                             {"and is torn off", "End", -30, 1, 2.3},
                             {"an earlier start", "Start", -24, 0.6, 2.3},
                             {"no earlier than the film", "Start", -50, 0, 2.3},
                             {"never too short to be taken hold of", "End", -130, 0, 50 / second}}) {
        screen.drag(each.handle, {each.way, 0}, 1);
        screen.wait(0.4);
        EXPECT_NEAR(start(sun), each.start, 0.011) << each.what;
        EXPECT_NEAR(end(sun), each.end, 0.011) << each.what;
    }
    screen.canvas->undoManager()->undo();
    EXPECT_NEAR(end(sun), 2.3, 0.011) << "one drag is one step";
    screen.wait(0.5);
    screen.doubleTap("End");
    EXPECT_NEAR(end(sun), 6, 0.011) << "as far as it can go";
    screen.canvas->undoManager()->undo();
    EXPECT_NEAR(end(sun), 2.3, 0.011);
}

TEST_F(Bars, SayWhatTheyAre) {
    const auto item = [](auto... id) { return ItemsManager::shared()->item(QString::fromUtf8(id)...); };
    const auto text = add(make<Font>(as<FontModel>(item("Caveat"))), "guess who\nis home", 0, 4);
    text->additionalInfo->animationIn = AnimationEffect::fadeIn;
    text->additionalInfo->animationOut = AnimationEffect::fadeOut;
    const auto heart = add(make<Sticker>(as<StickerModel>(item("WithLove", "heart-with-arrow.png"))), {}, 0, 2.5);
    heart->additionalInfo->isLocked = true;
    const auto photo = add({250, 100}, 0.5, 3.5, CanvasScreen::landscape());
    photo->additionalInfo->isHidden = true;
    add({100, 100}, 3, 6);
    add({250, 300}, 1, 6);
    show();
    screen.tap(at(1, 0));
    screen.wait(0.5);
    screen.save("bars");
    EXPECT_TRUE(screen.shows("guess who is home"));
    screen.tap("Unlock");
    EXPECT_FALSE(heart->additionalInfo->isLocked);

    // What is scrolled out of sight takes its title along as late as it can.
    timeline->scrollTo(2);
    screen.wait(0.1);
    // The bar now begins 120 points left of the screen. Its title does not go with it but stops 8
    // points from the left edge, measured in the window.
    const auto words = screen.find("guess who is home");
    EXPECT_EQ(words->convertTo(nullptr, CGPoint()).x, 8);
}

TEST_F(Bars, LongListsGoByWholeRows) {
    for (int i = 0; i < 6; ++i)
        add({50.0 + 40 * i, 100}, 0, 4);
    show();
    const auto firstRow = [&] { return timeline->bars->contentOffset().y / row; };
    struct Case {
        const char* what;
        CGPoint way;
        int row;
    };
    // The drags add up. 12 points are 0.44 of a row and fall back to 0, 30 are 1.11 and settle on
    // 1. The far pull ends with row 4 on top, which leaves rows 4 and 5 whole in view.
    for (const Case& each : {Case{"less than half a row", {0, -12}, 0},
                             {"more", {0, -30}, 1},
                             {"the last one is in full sight", {0, -200}, 4},
                             {"back", {0, 300}, 0}}) {
        screen.drag(at(2, 1), each.way, 0.5);
        screen.wait(1);
        EXPECT_NEAR(firstRow(), each.row, 0.01) << each.what;
    }
    // Across, the timeline moves.
    const double before = timeline->scrollView->contentOffset().x;
    screen.drag(at(2, 1), {-60, 0}, 0.5);
    EXPECT_GT(timeline->scrollView->contentOffset().x, before);
    EXPECT_NEAR(firstRow(), 0, 0.01);

    // The third row is cut off, and nobody means what is not to be seen.
    screen.tap({200, top + 68});
    EXPECT_TRUE(screen.selected());
    screen.wait(1);
    screen.tap({200, top + 76});
    EXPECT_FALSE(screen.selected());
}

TEST_F(Bars, ThoseOfElementsThatHideOneAnotherShareAColor) {
    // Writes colors as numbers in order of first appearance, so the checks speak of who shares
    // with whom and not of shades: red, blue, red gives 0, 1, 0.
    const auto colors = [&](std::vector<Ref<EditorPreviewModel>> elements) {
        std::vector<int> groups;
        std::vector<UIColor> known;
        for (const UIColor& color : componentColors(elements)) {
            const auto found = std::ranges::find(known, color);
            groups.push_back(int(found - known.begin()));
            if (found == known.end()) known.push_back(color);
        }
        return groups;
    };
    using Groups = std::vector<int>;
    const CGPoint left{80, 100}, right{250, 100};
    EXPECT_EQ(colors({add(left, 0, 3), add(left, 2, 5)}), Groups({0, 0}));
    EXPECT_EQ(colors({add(left, 0, 3), add(right, 2, 5)}), Groups({0, 1}));
    EXPECT_EQ(colors({add(left, 0, 3), add(left, 3, 5)}), Groups({0, 1})) << "one after the other";
    const auto between = add({165, 100}, 2, 5);
    // A fifth of the page wider on each side, which is 72 points: it grows from 125–205 to 53–277
    // and overlaps both left and right. Those two do not touch, but share a color through it; the
    // one far below stays apart.
    between->normFrame = between->normFrame->insetBy(-0.2, 0);
    EXPECT_EQ(colors({add(left, 0, 6), add(right, 1, 6), between, add({80, 500}, 3, 6)}), Groups({0, 0, 0, 1}));
    // Turned by an eighth, it reaches what lies beside it.
    const auto turned = add({170, 100}, 1, 3);
    EXPECT_EQ(colors({add(left, 0, 3), turned}), Groups({0, 1}));
    // Upright it begins at 130 and misses the left one, which ends at 120. Turned by 45 degrees,
    // its corner reaches 40 × √2 = 56.6 from the middle, to 113.4.
    turned->transform = CATransform3D::rotation(std::numbers::pi / 4, 0, 0, 1);
    EXPECT_EQ(colors({add(left, 0, 3), turned}), Groups({0, 0}));
    std::vector<Ref<EditorPreviewModel>> many;
    // Each begins as the one before ends, so none overlap and each wants a color unlike the
    // others; there are nine.
    for (int i = 0; i < 10; ++i)
        many.push_back(add({180, 300}, i * 0.5, i * 0.5 + 0.5));
    EXPECT_EQ(colors(many), Groups({0, 1, 2, 3, 4, 5, 6, 7, 8, 0})) << "the tenth begins anew";
}

namespace {

// A bar for each word, with a time of its own.
class Words final : public Object, public ComponentsViewDataSource {
public:
    // models and segments grow together, and a word has the same place in both;
    // makeComponentView() relies on that. The segment takes a length where the model takes an end.
    Ref<SubtitleSegment> add(const char* word, double start, double end) {
        const auto model =
            make<EditorPreviewModel>(make<Font>(), make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1));
        model->additionalInfo->startTime = CMTime::fromSeconds(start, 1000);
        model->additionalInfo->endTime = CMTime::fromSeconds(end, 1000);
        models.modify([&](auto& all) { all.push_back(model); });
        segments.push_back(make<SubtitleSegment>(word, start, end - start, SubtitleSegmentBreakMode::noBreak));
        return segments.back();
    }

    const Published<std::vector<Ref<EditorPreviewModel>>>& previewModelsPublisher() const override { return models; }
    const Published<Ref<EditorGroupModel>>& rootGroupPublisher() const override { return group; }
    const Published<std::optional<QString>>& focusedModelIDPublisher() const override { return focused; }
    Ref<ComponentView> makeComponentView(const Ref<EditorPreviewModel>& model) override {
        const auto place = std::ranges::find(models.get(), model) - models->begin();
        return make<SubtitlesComponentView>(model, segments[std::size_t(place)]);
    }
    void selectComponent(const Ref<EditorPreviewModel>& model) override {
        focused = model ? std::optional(model->id) : std::nullopt;
    }
    void editComponent(const Ref<EditorPreviewModel>&) override {}
    Ref<UIContextMenuConfiguration> contextMenuConfiguration(const Ref<EditorPreviewModel>&) override {
        return nullptr;
    }

    Published<std::vector<Ref<EditorPreviewModel>>> models;

private:
    std::vector<Ref<SubtitleSegment>> segments;
    Published<Ref<EditorGroupModel>> group;
    Published<std::optional<QString>> focused;
};

} // namespace

TEST_F(Bars, WordsOfSubtitlesKeepClearOfOneAnother) {
    const auto words = make<Words>();
    words->add("guess", 0, 1);
    words->add("who", 1.2, 2.2)->emphasize = true;
    words->add("is", 2.5, 3.5)->breakMode = SubtitleSegmentBreakMode::breakLine;
    words->add("home", 4, 5)->supersize = true;
    show();
    timeline->bars->cellHeight = 40;
    timeline->bars->enableOverlaping = false;
    timeline->bars->overrideColor = UIColor::named("subtitlesCommonColor");
    timeline->bars->setDataSource(Weak<ComponentsViewDataSource>(words));
    screen.wait(0.1);
    const CGPoint who{2.7 * second, top + 20};
    screen.tap(who);
    screen.wait(0.4);
    screen.save("bars-words");
    // 40 points are 0.67 seconds. The end would reach 2.87 but stops at 2.5, where "is" begins;
    // the start would reach 0.53 but stops at 1, where "guess" ends.
    screen.drag("End", {40, 0}, 0.5);
    screen.drag("Start", {-40, 0}, 0.5);
    const auto& changed = words->models->at(1);
    EXPECT_NEAR(start(changed), 1, 0.001);
    EXPECT_NEAR(end(changed), 2.5, 0.001);

    // Its ends cover its neighbours.
    screen.wait(0.5);
    // Each place is a quarter of a second, or 15 points, outside the word selected just before:
    // from "who" to "is", back to "who", then to "guess". The order counts.
    for (const auto& [place, word] : {std::pair(2.75, 2u), {2.25, 1u}, {0.75, 0u}}) {
        ASSERT_TRUE(screen.shows("End"));
        screen.tap({(place + 1) * second, top + 20});
        screen.wait(0.5);
        EXPECT_EQ(words->focusedModelIDPublisher().get(), words->models->at(word)->id) << place;
    }
    EXPECT_NEAR(start(changed), 1, 0.001) << "a click pulls at nothing";
    EXPECT_NEAR(end(changed), 2.5, 0.001);
}

TEST_F(Bars, CaptionsLieOnTheFramesOfTheSmallerTimeline) {
    const auto page = make<EditorModel>();
    page->projectURL = QUrl::fromLocalFile(inSourceTree("resources/clips"));
    const auto film = make<VideoItem>(u"evening.mov"_s);
    film->projectURL = page->projectURL;
    page->setBackground(
        make<EditorPreviewModel>(film, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1)));
    const auto words = make<Words>();
    words->add("guess", 0, 0.4);
    words->add("who", 0.5, 0.9);
    words->add("is home", 1, 1.8);
    for (const auto& word : words->models.get())
        word->additionalInfo->timeInitialized = true;

    const auto strip = make<VideoEditorView>(VideoEditorView::Form::words);
    strip->setFrame({0, 700, 390, VideoEditorView::wordsHeight});
    strip->setBackgroundColor(UIColor::named("toolbarBackgroundColor"));
    screen.canvas->superview()->addSubview(strip);
    strip->bindModel(page, make<AVPlayer>(make<AVPlayerItem>(page->playbackAsset())),
                     Weak<ComponentsViewDataSource>(words));
    int changes = 0;
    strip->stateUpdated = [&] { ++changes; };
    screen.wait(0.5);
    // A second is as long as the screen is wide.
    screen.tap({195 + 0.3 * 390, 740});
    screen.wait(0.5);
    screen.save("bars-captions");
    EXPECT_NEAR(page->currentTime->seconds(), 0.2, 0.01) << "the middle of the word";
    EXPECT_GT(changes, 0);
    // Half a screen to the left is half a second on: 0.2 + 0.5 = 0.7.
    screen.drag({370, 745}, {-195, 0});
    screen.wait(0.5);
    EXPECT_NEAR(page->currentTime->seconds(), 0.7, 0.1);
    EXPECT_FALSE(screen.shows("Show clips"));
}
