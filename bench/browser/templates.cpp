// A wall of 500 templates, as it scrolls, and the way from one of them to its project.

#include "bench/browser/templates.h"

#include "Vantile/store/ProjectManager.h"
#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/TemplateUse.h"
#include "Vantile/templates/TemplatesGrid.h"
#include "bench/support/Bench.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/MainLoop.h"
#include "platform/graphics/CGImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/layers/draw.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIWindow.h"
#include "tests/support/BackendProcess.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QTemporaryDir>

#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

// The wall repeats what the backend sends until it holds this many.
constexpr std::size_t count = 500;
// Offsets are in points: 60 frames of 17 points begin at 0 and end at 1003.
constexpr double scale = 2, step = 17;
constexpr int frames = 60;

// Handles events between two looks at the condition, so tasks and timers go on while it waits. It
// has no time limit and returns only when the condition holds.
void runLoop(const std::function<bool()>& condition) {
    while (!condition())
        QCoreApplication::processEvents(QEventLoop::AllEvents, 5);
}
void runLoop(int milliseconds) {
    QElapsedTimer waited;
    waited.start();
    runLoop([&] { return waited.elapsed() > milliseconds; });
}

// Megabytes that the program takes.
double memory() {
    // The second field of statm counts resident pages. With pages of 4096 bytes, 50,000 of them
    // come to 204.8 MB. The result is 0 if the file can't be opened.
    QFile file(u"/proc/self/statm"_s);
    if (!file.open(QIODevice::ReadOnly)) return 0;
    return file.readAll().split(' ').value(1).toDouble() * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

// The same records again and again, as so many templates with pictures of their own.
class Wall final : public TemplatesList {
public:
    // Adds nothing, so the wall keeps its length however far it scrolls.
    Task<> loadMore() override { co_return; }
    Task<> reload() override {
        const auto some = co_await TemplatesNetworkManager::shared()->fetchRandomProjects(100, true);
        std::vector<TemplateProject> all;
        for (std::size_t i = 0; i < count; ++i) {
            // With 100 fetched projects, number 250 is a copy of number 50, with 250 at the end of
            // its id and ?copy=250 at the end of its picture's address.
            TemplateProject project = some[i % some.size()];
            const QString number = QString::number(i);
            project.id += number;
            project.imageUrl += u"?copy="_s + number;
            all.push_back(std::move(project));
        }
        // The list is replaced in one go, so measureTemplates, which waits until it isn't empty,
        // sees the full wall and not a part of it.
        projects = std::move(all);
    }
};

// Searches depth first and takes the outermost scroll view on the way, or null if there is none.
Ref<UIScrollView> gridIn(const Ref<UIView>& view) {
    if (const auto grid = as<UIScrollView>(view)) return grid;
    for (const Ref<UIView>& child : view->subviews()) {
        if (const auto grid = gridIn(child)) return grid;
    }
    return nullptr;
}

void measureWall(const Ref<Wall>& wall) {
    const auto window = make<UIWindow>();
    window->setRootViewController(make<UIHostingController>(NavigationStack(onBlack(TemplatesGrid{wall}))));
    // The screen gets time and a layout before gridIn searches it, as everything below needs the
    // grid.
    runLoop(300);
    window->layoutIfNeeded();
    const Ref<UIScrollView> grid = gridIn(window);
    const auto walkThrough = [&] {
        // Steps of 400 are less than the 844 points of the screen, so no row is skipped. A content
        // of 2000 points is seen at 0, 400 and 800. The pause at each stop lets pictures arrive.
        for (double offset = 0; offset < grid->contentSize().height - 844; offset += 400) {
            grid->setContentOffset({0, offset});
            window->layoutIfNeeded();
            runLoop(40);
        }
        return memory();
    };
    // The comma runs the second walk for its effect only; the value is the memory after the third.
    const double once = walkThrough(), thrice = (walkThrough(), walkThrough());

    QImage target(780, 1688, QImage::Format_ARGB32_Premultiplied);
    const auto scrollTo = [&](double offset) {
        const MainLoop::Turn turn;
        grid->setContentOffset({0, offset});
    };
    const auto perFrame = [&](const std::function<void(const LayerTree&)>& show) {
        // Back at the top, and half a second of rest, so that work left over from earlier
        // scrolling isn't timed. Offsets follow from the frame's number, so both ways of showing
        // get the same ones.
        scrollTo(0);
        runLoop(500);
        return milliseconds([&] {
                   for (int frame = 0; frame < frames; ++frame) {
                       scrollTo(step * frame);
                       window->layoutIfNeeded();
                       show(snapshot(*window->layer()));
                   }
               }) /
               frames;
    };
    // One display stays for all frames and gets each new tree, while draw paints into the target
    // from the whole tree. Both are timed on the same machine, so its speed largely cancels out of
    // the ratio.
    LayerDisplay display;
    const double scrolling = perFrame([&](const LayerTree& tree) { display.update(tree, 0, scale); });
    const double whole = perFrame([&](const LayerTree& tree) { draw(tree, 0, target, scale, window->bounds()); });
    std::printf(
        "500 templates that scroll: a frame takes %.2f ms; %.0f MB after one walk through them, %.0f after three\n",
        scrolling, once, thrice);
    report("a frame of 500 templates that scroll / painting all of the screen", scrolling / whole, 1.2, "x");
    report("memory after three walks through them / after one", thrice / once, 1.15, "x");
    window->setRootViewController(nullptr);
}

void measureUse(const TemplateProject& project) {
    // Starts without a shared manager, so setting one up is part of the measured time if the way
    // to a project needs it.
    ProjectManager::replaceShared(nullptr);
    const auto use = make<TemplateUse>();
    Ref<Project> made;
    QElapsedTimer waited;
    waited.start();
    Task<>::start([&] { return use->start(project, [&](const Ref<Project>& next) { made = next; }); });
    // The callback sets made while events are handled here, so the time ends with the project's
    // arrival and not with the return of start.
    runLoop([&] { return made != nullptr; });
    report("from a tap on a template to its project", double(waited.elapsed()) / 1000, 0.5, "s");
    made = nullptr;
    ProjectManager::replaceShared(nullptr);
}

} // namespace

void measureTemplates() {
    // Declared before the backend, so the directory is removed after the backend is gone.
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    const BackendProcess backend;
    // The settings have to be in the environment before reload sends its first request.
    for (const char* name : {"VANTILE_API_GE", "VANTILE_API_KEY", "VANTILE_ASSETS"})
        qputenv(name, backend.setting(QString::fromLatin1(name)).toUtf8());
    const auto wall = make<Wall>();
    Task<>::start([wall] { return wall->reload(); });
    runLoop([&] { return !wall->projects->empty(); });
    measureWall(wall);
    // A copy, so that measureUse doesn't hold on to an element of the wall's list.
    TemplateProject first = wall->projects->front();
    measureUse(first);
}
