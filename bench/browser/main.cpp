#include "Vantile/browser/ProjectsViewController.h"
#include "Vantile/store/ProjectManager.h"
#include "bench/browser/templates.h"
#include "bench/support/Bench.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIWindow.h"

#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QTemporaryDir>

#include <chrono>

using namespace Qt::StringLiterals;

namespace {

using Clock = std::chrono::steady_clock;

double secondsSince(Clock::time_point begin) {
    return std::chrono::duration<double>(Clock::now() - begin).count();
}

void writeProjects(int count) {
    for (int number = 0; number < count; ++number) {
        const QString id = u"project-%1"_s.arg(number);
        const QUrl folder = appendingPathComponent(ProjectManager::projectsDirectory(), id);
        FileManager::createDirectory(folder);
        FileManager::write(uR"({"id":"%1","name":"Project %2","createdDate":%2,"modificationDate":%2,)"
                           R"("models":[{"canvasType":"%3","previewModels":[]}]})"_s.arg(id)
                               .arg(number)
                               .arg(QLatin1String(number % 3 ? "canvas9x16" : "canvas4x5"))
                               .toUtf8(),
                           appendingPathComponent(folder, u"project.plist"_s));
        QImage picture(338, 600, QImage::Format_RGB32);
        picture.fill(QColor::fromHsv(number * 37 % 360, 150, 200));
        QPainter(&picture).drawText(40, 40, id);
        picture.save(appendingPathComponent(folder, u"thumbnail.png"_s).toLocalFile(), "PNG");
    }
}

UIScrollView* gridIn(const UIView& view) {
    for (const auto& each : view.subviews()) {
        if (auto* grid = dynamic_cast<UICollectionView*>(each.get())) return grid;
        if (auto* grid = gridIn(*each)) return grid;
    }
    return nullptr;
}

struct Figures {
    double opening; // seconds until the projects are seen
    double frame;   // milliseconds
};

Figures scroll(int projects) {
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    ProjectManager::replaceShared(nullptr);
    writeProjects(projects);
    const auto window = make<UIWindow>();
    const auto begin = Clock::now();
    window->setRootViewController(make<UINavigationController>(make<ProjectsViewController>()));
    UIScrollView* grid = gridIn(*window);
    while (grid->contentSize().height < 500)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 1);
    const double opening = secondsSince(begin);

    // There and back, so that the pictures are known and both lists scroll as far.
    constexpr int frames = 60;
    constexpr double way = 400;
    LayerDisplay display;
    const double all = milliseconds([&] {
        for (int frame = 0; frame < frames; ++frame) {
            grid->setContentOffset({0, way * std::abs(frame - frames / 2) / (frames / 2)});
            window->layoutIfNeeded();
            display.update(snapshot(*window->layer()), 0, 2);
        }
        QCoreApplication::processEvents();
    });
    window->setRootViewController(nullptr);
    ProjectManager::replaceShared(nullptr);
    return {opening, all / frames};
}

} // namespace

int main(int count, char** arguments) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(count, arguments);
    static UserDefaults settings;
    UserDefaults::replaceStandard(&settings);
    // Its addresses are read once.
    measureTemplates();
    scroll(20);
    const Figures few = scroll(20), many = scroll(1000);
    std::printf("a frame of the projects that scroll: %.2f ms of 20, %.2f ms of 1,000\n", few.frame, many.frame);
    report("a frame of 1,000 projects that scroll / of 20", many.frame / few.frame, 1.5, "x");
    report("opening the list of 1,000 projects", many.opening, 0.5, "s");
    return benchResult();
}
