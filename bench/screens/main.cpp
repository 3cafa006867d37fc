/*
 * Runs the measurements of the user interface in one process and returns whether all aims were
 * met. The functions here cover a screen full of views, scrolling controls, typing, and sheets and
 * alerts that move; the ones for lists, cards, first run and the resting window are called from
 * here too. Several of them divide the cost of a frame on a display that is kept by the cost of
 * painting with a new one, so the result depends less on the speed of the machine.
 */
#include "bench/screens/Lists.h"
#include "bench/support/Bench.h"
#include "platform/foundation/Clock.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UISheetPresentationController.h"
#include "platform/ui/UITextView.h"
#include "platform/ui/UIWindow.h"
#include "tests/ui/Gallery.h"

#include <QGuiApplication>

#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

// What a screen full of rows costs the main loop: 400 rows of a picture, three texts and a button.
void twoThousandViews() {
    const auto window = make<UIWindow>();
    const auto page = make<UIScrollView>(window->bounds());
    window->addSubview(page);
    // Each row is one view with four parts in it, so 400 rows make the 2,000 views.
    for (int row = 0; row < 400; ++row) {
        const auto cell = make<UIView>(CGRect(0, row * 50.0, 390, 50));
        page->addSubview(cell);
        for (int part = 0; part < 4; ++part)
            cell->addSubview(make<UIView>(CGRect(part * 90.0, 5, 80, 40)));
    }
    page->setContentSize({390, 400 * 50});
    window->layoutIfNeeded();

    constexpr int rounds = 200;
    const double hits = milliseconds([&] {
        // The points go from left to right along y 800, where row 16 begins.
        for (int i = 0; i < rounds; ++i)
            (void)window->hitTest({double(i), 800});
    });
    // From milliseconds for all rounds to microseconds for one: 4 ms for 200 rounds are 20 us
    // each.
    report("finding the view under a finger among 2,000", hits * 1000 / rounds, 100, "us");

    // The third part of row 200, halfway down the page.
    const auto one = page->subviews()[200]->subviews()[2];
    double width = 80;
    const double layouts = milliseconds([&] {
        for (int i = 0; i < rounds; ++i) {
            // The width changes between 80 and 81 so that every round brings a real change; the
            // same bounds again could leave nothing to lay out.
            one->setBounds({0, 0, width = width == 80 ? 81 : 80, 40});
            window->layoutIfNeeded();
        }
    });
    report("laying out one of 2,000 views", layouts * 1000 / rounds, 20, "us");
}

// A frame of the gallery of controls that scrolls, beside the same things painted anew.
void scrollControls() {
    const auto window = make<UIWindow>();
    const auto page = make<UIScrollView>(window->bounds());
    window->addSubview(page);
    page->addSubview(make<Gallery>());
    page->setContentSize(Gallery::size);
    window->layoutIfNeeded();
    constexpr int frames = 20;
    // Both ways scroll through the same offsets and differ in the display alone: a new one for
    // each frame has nothing from earlier frames, the other is kept through all runs. Its first
    // full painting falls into the run that milliseconds does not time.
    const auto paint = [&](bool isAnew) {
        LayerDisplay display;
        return milliseconds([&] {
                   for (int frame = 0; frame < frames; ++frame) {
                       // The offsets go from 1 to 134, so the first frame of a run has moved as
                       // well.
                       page->setContentOffset({0, frame * 7.0 + 1});
                       if (isAnew) {
                           LayerDisplay().update(snapshot(*window->layer()), 0, 2);
                       } else {
                           display.update(snapshot(*window->layer()), 0, 2);
                       }
                   }
               }) /
               frames;
    };
    const double anew = paint(true), frame = paint(false);
    std::printf("a frame of the controls %.2f ms, painted anew %.2f ms\n", frame, anew);
    report("a frame of the gallery of controls that scrolls / painting it", frame / anew, 2, "x");
}

// One keystroke in the middle of 10,000 letters, up to the finished picture.
void typing() {
    const auto window = make<UIWindow>();
    const auto text = make<UITextView>(window->bounds());
    // The sentence has 45 letters with its comma and spaces, which makes 10,035 in all.
    text->setText(u"The quick brown fox jumps over the lazy dog, "_s.repeated(223));
    window->addSubview(text);
    // Keys are sent to the window, which needs a first responder to pass them to.
    text->becomeFirstResponder();
    window->layoutIfNeeded();
    // The range is empty, so a letter is inserted there and replaces nothing.
    text->setSelectedRange({700, 0});
    LayerDisplay display;
    const auto type = [&] {
        window->sendKey({.characters = u"x"_s});
        window->layoutIfNeeded();
        display.update(snapshot(*window->layer()), 0, 2);
    };
    // The first picture paints the whole window, so one letter is typed before the timing.
    type();
    constexpr int letters = 20;
    const double time = milliseconds([&] {
        for (int letter = 0; letter < letters; ++letter)
            type();
    });
    report("typing a letter into 10,000", time / letters, 16, "ms");
}

// Over the gallery, a sheet is dragged up and an alert arrives, beside the same screen painted anew.
void movingScreens() {
    const auto window = make<UIWindow>();
    const auto root = make<UIViewController>();
    root->view()->addSubview(make<Gallery>());
    window->setRootViewController(root);
    window->layer()->beginShowing([] {});
    constexpr int frames = 20;
    LayerDisplay display;
    // The caller says at which time the layers are shown, so an animation can be stepped through
    // without waiting for it.
    const auto show = [&](double time) {
        window->layoutIfNeeded();
        display.update(snapshot(*window->layer()), time, 2);
    };

    const auto tool = make<UIViewController>();
    tool->view()->setBackgroundColor(UIColor::gray(0.1));
    root->present(tool, false);
    // A drag is imitated by giving the sheet a new height each frame, from 220 up to 360 points.
    const auto drag = [&](int frame) {
        tool->sheetPresentationController()->setDetents(
            {UISheetPresentationControllerDetent::custom(220 + frame * 7.0)});
        show(0);
    };
    drag(0);
    const double dragged = milliseconds([&] {
        for (int frame = 1; frame <= frames; ++frame)
            drag(frame);
    });
    // Paints as many frames as the timed movements do, so the two sums can be divided without a
    // division by frames.
    const auto anew = [&](double time) {
        return milliseconds([&] {
            for (int frame = 0; frame < frames; ++frame)
                LayerDisplay().update(snapshot(*window->layer()), time, 2);
        });
    };
    report("a frame of a sheet that is dragged / painting the screen", dragged / anew(0), 2, "x");
    // The sheet has to go before the alert is presented from the same controller.
    root->dismiss(false);

    const auto alert =
        make<UIAlertController>(u"Delete this page?"_s, u"It cannot come back."_s, UIAlertController::Style::alert);
    alert->addAction(make<UIAlertAction>(u"Delete"_s, UIAlertAction::Style::destructive));
    alert->addAction(make<UIAlertAction>(u"Keep"_s, UIAlertAction::Style::cancel));
    show(0);
    root->present(alert, true);
    // The alert is presented with animation, so its frames are counted from the clock's time at
    // this moment.
    const double start = Clock::current().mediaTime();
    show(start);
    const double arriving = milliseconds([&] {
        // Twenty frames over 0.3 s, 15 ms apart. As the times are computed, every run replays the
        // same stretch.
        for (int frame = 1; frame <= frames; ++frame)
            show(start + frame * 0.3 / frames);
    });
    // The comparison is painted at the end of that stretch, with the alert over the gallery.
    report("a frame of an alert that arrives / painting the screen", arriving / anew(start + 0.3), 2, "x");
    window->layer()->endShowing();
}

} // namespace

int main(int count, char** arguments) {
    // Needs no display.
    if (qEnvironmentVariableIsEmpty("DISPLAY")) qputenv("QT_QPA_PLATFORM", "offscreen");
    // Qt chooses its platform while this is constructed, so the variable has to be set before.
    const QGuiApplication application(count, arguments);
    twoThousandViews();
    scrollControls();
    typing();
    movingScreens();
    measureLists();
    measureCards();
    measureFirstRun();
    measureIdleWindow();
    // Comes last, because it answers for the reports made up to here.
    return benchResult();
}
