// How long a picture of the whole window takes while something moves in it, on a full HD and a 4K desktop.

#include "Vantile/canvas/EditorView.h"
#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/editor/EditorViewController.h"
#include "Vantile/launch/MainCoordinator.h"
#include "Vantile/rendering/TextPictures.h"
#include "Vantile/store/ProjectManager.h"
#include "bench/support/Bench.h"
#include "platform/layers/LayerDisplay.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

#include <QGuiApplication>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>

using namespace Qt::StringLiterals;

namespace {

// In points. At scale 2 the same window has 3840 x 2160 pixels.
constexpr CGSize size{1920, 1080};

// The main screen of the program in a driven window, with the means to time its pictures. The
// scale changes the number of pixels painted, not the layout.
class Window {
public:
    explicit Window(double scale)
        : scale(scale) {
        make<MainCoordinator>(Ref(&screen.window()))->showMainScreen();
        // The wall of projects is complete only after loading, so nothing is measured before.
        screen.until([] { return ProjectManager::shared()->isLoaded.get(); });
        screen.wait(1);
    }
    // Takes the controllers out while the screen that they are shown on still exists.
    ~Window() { screen.window().setRootViewController(nullptr); }

    // The middle one of all pictures while `move` goes on, step by step, and the slowest of them. Of three rounds the
    // one that the rest of the machine disturbed least.
    void measure(const char* what, double aim, const std::function<void(int step)>& move, int steps = 30,
                 const std::function<void()>& back = {}) {
        double middle = 1e9, slowest = 1e9;
        for (int round = 0; round < 3; ++round) {
            LayerDisplay display;
            // The new display paints everything once here, outside the times, so that the steps
            // show what a change costs.
            paint(display);
            std::vector<double> times;
            for (int step = 0; step < steps; ++step) {
                const auto begin = std::chrono::steady_clock::now();
                move(step);
                paint(display);
                const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - begin;
                times.push_back(passed.count());
            }
            std::sort(times.begin(), times.end());
            // Of 30 sorted times this is the sixteenth. The smallest middle and the smallest
            // maximum are kept separately and may come from different rounds.
            middle = std::min(middle, times[times.size() / 2]);
            slowest = std::min(slowest, times.back());
            if (back) back();
        }
        std::printf("%s: the slowest picture %.1f ms\n", what, slowest);
        report(what + std::string(scale > 1 ? ", 3840 x 2160" : ", 1920 x 1080"), middle, aim, "ms");
        // If KEEP names a folder, the last state is saved there as a picture, which shows what was
        // really measured.
        if (const char* kept = std::getenv("KEEP"))
            screen.picture(1).save(u"%1/%2-%3.png"_s.arg(kept, what).arg(scale));
    }

    ScreenDriver screen{size};
    const double scale;

private:
    void paint(LayerDisplay& display) {
        screen.window().layoutIfNeeded();
        display.update(snapshot(*screen.window().layer()), screen.clock().mediaTime(), scale);
    }
};

void useWindow(double scale) {
    // Four times the pixels get about twice the time, 33 ms instead of 16.
    const double usual = scale > 1 ? 33 : 16;
    Window window(scale);
    ScreenDriver& screen = window.screen;
    window.measure("main wall scrolled", usual, [&](int) { screen.wheel(CGPoint{960, 600}, {0, 30}); });
    window.measure("edge of the window dragged", usual,
                   [&](int step) { screen.resize({size.width - 4.0 * (step % 20), size.height - 2.0 * (step % 20)}); });
    // The steps end at a smaller size, 1884 x 1062, and the places used below need the full
    // window.
    screen.resize(size);

    screen.tap("New project");
    screen.wait(1);
    const auto editor = as<EditorViewController>(screen.window().rootViewController()->presentedViewController());
    // Without the editor the rest would measure the wrong screen, so the program stops at once.
    if (!editor) std::abort();
    editor->addTextItem(as<FontModel>(ItemsManager::shared()->item("Montserrat-ExtraBold")), "Sea and wind");
    screen.wait(0.5);
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    const CGRect page = editor->page()->editorFrame;
    // From the coordinates of the editor's view to those of the window, where touches are given.
    const CGPoint middle = editor->baseEditorView->convertTo(nullptr, {page.midX(), page.midY()});
    // The finger stays down through all three rounds and is lifted after the measurement.
    screen.touchDown(middle);
    window.measure("text dragged", 16, [&](int step) {
        // Swings up to 100 points to either side and sinks 3 points a step, 87 by the last one.
        // Each round begins at the middle again.
        screen.moveTo({middle.x + 100 * std::sin(step * 0.2), middle.y + 3.0 * step});
        screen.wait(0);
    });
    screen.touchUp();
    screen.wait(1);

    // What opens and closes by a click, with all pictures until the screen rests.
    const auto thereAndBack = [&](const char* what, CGPoint open, CGPoint close) {
        constexpr int pictures = 20;
        window.measure(
            what, usual,
            [&](int step) {
                if (step % pictures == 0) screen.touchDown(step == 0 ? open : close), screen.touchUp();
                // Lets a sixtieth of a second pass, so each picture shows the movement a little
                // further on.
                screen.wait(1.0 / 60);
            },
            2 * pictures);
    };
    screen.tap("Color");
    // Both places are looked up in advance, because each is needed again later, when the panel has
    // already changed.
    const CGPoint wheel = screen.placeOf("color wheel");
    screen.tap(wheel);
    if (!editor->presentedViewController()) std::abort();
    const CGPoint cross = screen.placeOf("Close");
    // Closed again, since the measurement starts with the click that opens.
    screen.tap(cross);
    thereAndBack("panel sliding in and out", wheel, cross);

    editor->page()->restoreCanvas(CanvasType::canvas16x9, {});
    screen.wait(1);
    // Here the panel is open at the start, so the order is reversed: the first click closes it,
    // the second opens it.
    thereAndBack("page making room for the panel", screen.placeOf("Close"), screen.placeOf("Color"));
}

} // namespace

int main(int count, char** arguments) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(count, arguments);
    const TemporaryHome home;
    // The shared manager and the text pictures have to be in place before the first window is
    // built.
    ItemsManager::replaceShared(make<ItemsManager>());
    ElementPictures::install(std::make_shared<TextPictures>());
    for (const double scale : {1.0, 2.0})
        useWindow(scale);
    // _Exit writes out no buffers and runs no destructors, so the printed lines are flushed by
    // hand first.
    std::fflush(nullptr);
    std::_Exit(benchResult());
}
