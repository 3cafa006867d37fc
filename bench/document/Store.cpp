/*
 * Measures listing, opening and saving of projects in temporary folders. Projects are made and
 * saved through the shared ProjectManager, then copied a thousand times for the listing and opened
 * again from their folder for the rest. The root folder, the shared manager and the standard
 * UserDefaults are global state, so the order in which they are replaced matters. Saving is
 * asynchronous, and its tasks are waited for by running the event loop on this thread.
 */
#include "bench/document/Store.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/store/Project.h"
#include "Vantile/store/ProjectManager.h"
#include "Vantile/store/ProjectRecord.h"
#include "bench/support/Bench.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UserDefaults.h"

#include <QCoreApplication>
#include <QTemporaryDir>

#include <chrono>
#include <ctime>
#include <thread>

namespace {

constexpr int projectCount = 1000;
constexpr int pageCount = 50;

// Sleeps until an event arrives and then asks again. Whatever makes the condition true therefore
// has to come with an event for this thread, and an application object must exist.
void runUntil(const std::function<bool()>& condition) {
    while (!condition())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

// Takes the task over and returns once it is done. The flag is shared between the coroutine and
// the waiting loop.
void finish(Task<> task) {
    const auto isDone = std::make_shared<bool>(false);
    Task<>::start([isDone, task = std::make_shared<Task<>>(std::move(task))]() -> Task<> {
        co_await std::move(*task);
        *isDone = true;
    });
    runUntil([&] { return *isDone; });
}

Ref<Project> makeProject(int pages, int elementCount = 30) {
    const auto project = ProjectManager::shared()->createProject();
    for (int page = 0; page < pages; ++page) {
        // The first page is there from the start. The elements go into currentModel, so this
        // counts on addPage making the new page the current one.
        if (page > 0) project->addPage();
        for (int i = 0; i < elementCount; ++i) {
            const auto settings = make<ItemAdditionalInfo>();
            settings->currentText = QString("Text %1 of page %2").arg(i).arg(page);
            project->currentModel->addModel(make<EditorPreviewModel>(make<Font>(), settings, CATransform3D(),
                                                                     CGRect(i / 40.0, page / 60.0, 0.2, 0.1)));
        }
    }
    finish(project->save());
    return project;
}

// Until the browser has all projects.
double listing(const QUrl& source) {
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    // Asked for after the root has changed, so the copies land in the new home. The source has to
    // lie in another folder that still exists.
    const QUrl projects = ProjectManager::projectsDirectory();
    for (int i = 0; i < projectCount; ++i)
        FileManager::copyItem(source, appendingPathComponent(projects, QString::number(i)));
    return milliseconds([&] {
        // Drops the manager within the measured time, so the list has to be gathered anew from the
        // copied folders.
        ProjectManager::replaceShared(nullptr);
        runUntil([] { return ProjectManager::shared()->allProjects->size() == projectCount; });
    });
}

// Processor time of the calling thread alone: waiting and the work of other threads don't count.
double mainThreadSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// The best of a few saves, in percent.
double mainThreadShare(Project& project) {
    // Starts at the whole, and each run can only lower it. If this thread is busy for 4 ms of a
    // save of 50 ms, the share is 0.08 and the result 8.
    double share = 1;
    for (int run = 0; run < 7; ++run) {
        // As between two saves of a person: the last one is tidied up by then.
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        const auto begin = std::chrono::steady_clock::now();
        const double busy = mainThreadSeconds();
        finish(project.save());
        const std::chrono::duration<double> whole = std::chrono::steady_clock::now() - begin;
        share = std::min(share, (mainThreadSeconds() - busy) / whole.count());
    }
    return share * 100;
}

} // namespace

void measureStore() {
    const QTemporaryDir home;
    FileManager::useRoot(home.path());
    // Must outlive its time as the standard defaults, which is why the former ones are put back
    // before it goes.
    UserDefaults settings;
    UserDefaults* const former = UserDefaults::replaceStandard(&settings);

    const auto small = makeProject(1), large = makeProject(pageCount);
    // Kept before listing() moves the root elsewhere.
    const QUrl smallFolder = small->url(), largeFolder = large->url();
    const double ofSmall = listing(smallFolder), ofLarge = listing(largeFolder);
    report("listing 1,000 projects of one page", ofSmall, 200, "ms");
    report("listing 1,000 projects, fifty pages / one page", ofLarge / ofSmall, 2, "x");

    // The home that listing() used is deleted when it returns, so the root has to come back here,
    // and the manager of that home has to go.
    FileManager::useRoot(home.path());
    ProjectManager::replaceShared(nullptr);
    // A new Project for the same folder each time, so that neither measurement profits from pages
    // the other has already made.
    const auto reopened = [&] {
        return make<Project>(large->id, ProjectRecord{large->id, large->name, large->createdDate, {}});
    };
    const double firstPage = milliseconds([&] { reopened()->loadModels(); });
    const double allPages = milliseconds([&] { reopened()->models(); });
    report("opening a project of fifty pages", firstPage, 50, "ms");
    report("opening it / making all its pages", firstPage / allPages, 0.5, "x");

    const auto project = reopened();
    project->loadModels();
    report("main thread's share of a save", mainThreadShare(*project), 10, "%");
    // Makes the remaining pages, so that the second share is that of a project with all pages in
    // memory.
    project->models();
    report("main thread's share of a save, all pages seen", mainThreadShare(*project), 10, "%");
    report("main thread's share of a save, 100 elements on the screen", mainThreadShare(*makeProject(1, 100)), 10, "%");
    ProjectManager::replaceShared(nullptr);
    UserDefaults::replaceStandard(former);
}
