/*
 * Measures three uses of the canvas: dragging a sticker, scrolling a crowded timeline and playing
 * a film with subtitles. Each drives a CanvasScreen by touches, offsets or film time, takes a
 * snapshot of the window's layers and gives it to a LayerDisplay that stays from frame to frame.
 * The first picture is made before the clock starts, so the times are those of changes to a
 * picture that is already there. The figures go to report, and main returns benchResult after the
 * last of them.
 */
#include "PellamFoundation/Rects.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/SubtitleStyleInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/video/AVAssetTimeSelector.h"
#include "Vantile/video/ComponentsView.h"
#include "bench/support/Bench.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/media/AVAsset.h"
#include "tests/canvas/CanvasScreen.h"
#include "tests/support/SourceTree.h"

#include <QGuiApplication>
#include <QPainter>
#include <QTemporaryDir>

#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

constexpr double scale = 2;

// The same pictures in their places, and nothing else.
double plainPainter(const CanvasScreen& screen, const QImage& background) {
    // The yardstick for dragging: a target of 390 by 844 points at scale 2, painted anew in each
    // run, without layers or views.
    QImage target(780, 1688, QImage::Format_ARGB32_Premultiplied);
    return milliseconds([&] {
        target.fill(Qt::black);
        QPainter painter(&target);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
        painter.scale(scale, scale);
        // Follows the scaling, so it counts in points: the canvas begins at pixel 30, 180.
        painter.translate(15, 90);
        painter.drawImage(QRectF(0, 0, 360, 640), background);
        for (const auto& view : screen.canvas->previews.get()) {
            // The normalised frame is brought to the 360 by 640 points that the background fills.
            const CGRect frame = scaled(view->model->normFrame, 360, 640);
            painter.drawImage(QRectF(frame.minX(), frame.minY(), frame.width(), frame.height()),
                              view->realtimePreviewImage()->cgImage()->pixels());
        }
    });
}

// A finger that drags one of 30 stickers over a photo, from the touch to the finished picture.
void dragAmongThirtyElements() {
    CanvasScreen screen;
    const QImage background = CanvasScreen::landscape();
    screen.setBackground(background);
    // Five columns and six rows. Number 12 is in column 2 and row 2, so it lies at 180, 268, which
    // is where the finger goes down below.
    for (int i = 0; i < 30; ++i)
        screen.add(CanvasScreen::ring(), {50.0 + i % 5 * 65, 60.0 + double(i / 5) * 104}, 110);
    screen.wait(1);
    const double painter = plainPainter(screen, background);

    LayerDisplay display;
    const auto show = [&](LayerDisplay& on) {
        on.update(snapshot(*screen.window().layer()), screen.clock().mediaTime(), scale);
    };
    // Fills the display once, outside the timing.
    show(display);
    const CGPoint start = CanvasScreen::at(180, 268);
    double time = screen.clock().mediaTime(), way = 0;
    // The finger swings sideways by up to 60 points and goes down by 0.15 with each call, so no
    // two touches are at the same place. The first move after the touch is 3 points to the right.
    // Touches are 16 ms apart in their own time, however long the work takes.
    const auto move = [&](UITouch::Phase phase) {
        const CGPoint finger{start.x + 60 * std::sin(way), start.y + way * 3};
        screen.window().sendTouches({{1, phase, finger}}, time += 0.016);
        way += 0.05;
    };
    move(UITouch::Phase::began);
    constexpr int frames = 20;
    const double dragged = milliseconds([&] {
                               for (int frame = 0; frame < frames; ++frame) {
                                   move(UITouch::Phase::moved);
                                   show(display);
                               }
                           }) /
                           frames;
    // A new display in each run has no earlier picture to build on, so this is the price of the
    // whole screen.
    const double whole = milliseconds([&] {
        move(UITouch::Phase::moved);
        LayerDisplay anew;
        show(anew);
    });
    // The same moves without snapshot and display, which leaves the work of the touch itself.
    const double hand = milliseconds([&] {
                            for (int frame = 0; frame < frames; ++frame)
                                move(UITouch::Phase::moved);
                        }) /
                        frames;
    // Lifts the finger only after the last measurement, as all of them continue one drag.
    move(UITouch::Phase::ended);
    std::printf("a frame %.2f ms, of the whole screen %.2f ms, without its picture %.3f ms, plain painter %.2f ms\n",
                dragged, whole, hand, painter);
    report("dragging one of 30 elements / painting their pictures", dragged / painter, 1.5, "x");
}

// A finger that moves the timeline, on which 50 elements lie in as many rows.
void scrollFiftyBars() {
    constexpr int count = 50;
    constexpr double width = 1200, height = 179;
    CanvasScreen screen;
    for (int i = 0; i < count; ++i) {
        const auto element = screen.add(CanvasScreen::ring(), {50.0 + i % 5 * 65, 60.0 + double(i / 5) * 50}, 60);
        element->additionalInfo->animationIn = AnimationEffect::fadeIn;
        // The starts are 40 ms apart and the end is shared: number 49 begins at 1.96 s, and from
        // there to 6 s all 50 overlap. Bars that overlap can't share a row.
        element->additionalInfo->startTime = CMTime(i * 40, 1000);
        element->additionalInfo->endTime = CMTime(6000, 1000);
    }
    const auto film = make<AVAssetTimeSelector>(CGRect(0, 0, width, 46));
    film->setAsset(make<AVURLAsset>(QUrl::fromLocalFile(inSourceTree("resources/clips/evening.mov"))));
    const auto scrollView = make<UIScrollView>(CGRect(0, 600, 390, height));
    const auto bars = make<ComponentsView>(CGRect(0, 0, width, height));
    bars->assetView = film;
    // The reference is weak: the canvas stays owned by the screen, which outlives the bars' use
    // here.
    bars->setDataSource(Weak<ComponentsViewDataSource>(screen.canvas));
    scrollView->addSubview(bars);
    // As high as the scroll view itself, so there is only sideways scrolling.
    scrollView->setContentSize({width, height});
    screen.canvas->superview()->addSubview(scrollView);
    screen.wait(1);

    LayerDisplay display;
    double x = 0;
    const auto scroll = [&] {
        // Goes from 0 in steps of 7 up to 504, the first value over 500, and then begins again at
        // 0. So the timeline moves with every call, however many runs are timed.
        x = x > 500 ? 0 : x + 7;
        scrollView->setContentOffset({x, 0});
        // The bars are told the offset as well, since moving the scroll view and telling the bars
        // are two separate steps.
        bars->setOffset(x);
        screen.wait(0);
    };
    const auto show = [&] {
        scroll();
        display.update(snapshot(*screen.window().layer()), screen.clock().mediaTime(), scale);
    };
    show();
    constexpr int frames = 20;
    // Takes the mean over 20 steps, so one slow step counts for a twentieth of a run.
    const auto each = [](const std::function<void()>& step) {
        return milliseconds([&] {
                   for (int frame = 0; frame < frames; ++frame)
                       step();
               }) /
               frames;
    };
    std::printf("a frame %.2f ms, without its picture %.3f ms\n", each(show), each(scroll));
    // Measured anew, so this figure can differ a little from the printed one.
    report("scrolling a timeline with 50 elements", each(show), 4, "ms");
}

// A frame of a playing film with so many words, in milliseconds. Some of them are seen in each.
double playedFrame(CanvasScreen& screen, SubtitlesAnimationEffect effect, int words) {
    // About 0.43 s for each word: 700 words last 300 s, and 30 words about 12.9 s. Words come
    // equally fast in both films, and only the length differs.
    constexpr double each = 300.0 / 700;
    std::vector<Ref<SubtitleSegment>> segments;
    for (int i = 0; i < words; ++i)
        segments.push_back(
            make<SubtitleSegment>(u"word%1"_s.arg(i % 300), i * each, each, SubtitleSegmentBreakMode::auto_));
    const auto subtitles = make<Subtitles>(std::move(segments), words * each);
    // The segments are made with automatic breaks, which are resolved before the page gets the
    // subtitles.
    subtitles->resolveBreakModes();
    subtitles->style->animationEffect = effect;
    screen.page().setSubtitles(subtitles);
    screen.wait(0.1);

    // Behind them, the film shows another picture each time.
    const Ref<CGImage> pictures[]{make<CGImage>(CanvasScreen::landscape()),
                                  make<CGImage>(CanvasScreen::landscape().mirrored())};
    int picture = 0;
    LayerDisplay display;
    // Starts in the middle, at 150 s of 300 or at 6.4 s of 12.9. Ninety frames of a thirtieth of a
    // second are 3 s, so even the short film still has words at the end.
    double time = words * each / 2;
    const auto play = [&] {
        screen.canvas->backgroundAssetView->contentLayer->setContents(pictures[++picture % 2]);
        screen.page().currentTime = CMTime::fromSeconds(time += 1.0 / 30, 600);
        display.update(snapshot(*screen.window().layer()), screen.clock().mediaTime(), scale);
    };
    play();
    const double shown = milliseconds(play, 90);
    // The screen is used again for the next film, so it is left without subtitles.
    screen.page().setSubtitles(nullptr);
    return shown;
}

void playWords() {
    CanvasScreen screen;
    screen.setBackground(CanvasScreen::landscape());
    double few = 0, many = 0;
    using enum SubtitlesAnimationEffect;
    // Both lengths are played with the same effect on the same screen. The sums are compared, so
    // an effect with slow frames weighs more in the ratio than a quick one.
    for (const auto effect : {word, lyrics_extended, words, twoLines, creepingLine}) {
        const double ofFew = playedFrame(screen, effect, 30), ofMany = playedFrame(screen, effect, 700);
        // The enum's value is the index of its text, so the texts have to stay in the order of the
        // enumerators.
        std::printf("%-16s 30 words %.2f ms, 700 words %.2f ms\n", rawTexts(effect)[std::size_t(effect)], ofFew,
                    ofMany);
        few += ofFew;
        many += ofMany;
    }
    report("a frame with 700 words of subtitles / with 30", many / few, 1.3, "x");
}

} // namespace

int main(int count, char** arguments) {
    // Needs no display.
    if (qEnvironmentVariableIsEmpty("DISPLAY")) qputenv("QT_QPA_PLATFORM", "offscreen");
    // Qt reads the platform's name when the application is made, so the variable has to be set by
    // then.
    const QGuiApplication application(count, arguments);
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    dragAmongThirtyElements();
    scrollFiftyBars();
    playWords();
    return benchResult();
}
